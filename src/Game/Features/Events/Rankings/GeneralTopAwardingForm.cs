namespace Vantry.Game;

/// <summary>Shows the first three players of a ranking that has ended.</summary>
public sealed class GeneralTopAwardingForm : UGuiForm
{
    private const float c_Sheet = 250;

    private readonly RankPodium m_Roles = new();
    private Place m_Place = null!;
    private UINode m_Bg = null!;
    private Image m_Title = null!;
    private Text m_DescTxt = null!;
    private Action? m_OnClose;

    protected override UINode Build()
    {
        m_Place = new Place(Texts.Say("颁奖"), new UINode("Bg").As(out m_Bg).Over(), c_Sheet) { Close = Close };
        m_Place.Stage.With(new Image().As(out m_Title).Put(285, 140, 180, 180), m_Roles.At(0.5f, 0, 0, c_Sheet + 70));
        m_Roles.LocalScale = new Vector3(1.24f);
        m_Place.Lay(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_DescTxt));
        m_Place.Act(Ui.Button(Texts.Say("鼓掌"), Theme.Go, Close).Named("Bravo"));
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (GeneralTopAwardingFormParam)userData!;
        m_OnClose = param.OnClose;
        m_Title.Sprite = Sprites.Get(param.TitlePath);
        m_DescTxt.Value = param.Desc;
        m_Bg.DestroyChildren();
        m_Bg.Add(EventScenes.Above(param.BgPath, c_Sheet));
        m_Roles.Show(param.Data);
        Effects.PlayInForm("Part/Sparks", m_Place.Stage, new Vector2(0, 80));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        if (!isShutdown)
        {
            m_OnClose?.Invoke();
        }
    }
}
