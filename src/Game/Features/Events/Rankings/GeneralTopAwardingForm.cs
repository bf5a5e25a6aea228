/*
 * Shows a podium with a title picture, a text and a burst of sparks. Build makes the controls, and
 * OnOpen fills them from a GeneralTopAwardingFormParam. The close button and the applaud button
 * both only close the form, so the parameter's callback has one place to run, OnClose.
 */
namespace Vantry.Game;

/// <summary>Shows the first three players of a ranking that has ended.</summary>
public sealed class GeneralTopAwardingForm : UGuiForm
{
    private const float c_SheetHeight = 250;

    private readonly RankPodium m_Roles = new();
    private ScenePage m_Page = null!;
    private UINode m_Bg = null!;
    private Image m_Title = null!;
    private Text m_DescTxt = null!;
    /// <summary>
    /// Replaced at each opening, even by null, so a callback from an earlier opening can't run
    /// again.
    /// </summary>
    private Action? m_OnClose;

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("UI/RankActivity/PrizeGiving"), new UINode("Bg").As(out m_Bg).Stretched(), c_SheetHeight)
        {
            Close = Close,
        };
        m_Page.Scene.With(new Image().As(out m_Title).FromTopLeft(285, 140, 180, 180), m_Roles.AtAnchor(0.5f, 0, 0, c_SheetHeight + 70));
        m_Roles.LocalScale = new Vector3(1.24f);
        m_Page.SetContent(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_DescTxt));
        m_Page.SetButtons(Ui.Button(Texts.Get("UI/RankActivity/Applaud"), Theme.Go, Close).Named("Bravo"));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (GeneralTopAwardingFormParam)userData!;
        m_OnClose = param.OnClose;
        m_Title.Sprite = Sprites.Get(param.TitlePath);
        m_DescTxt.Value = param.Desc;
        // Add would put the new scenery beside the former one, so that goes first.
        m_Bg.DestroyChildren();
        m_Bg.Add(EventScenes.Above(param.BgPath, c_SheetHeight));
        m_Roles.Show(param.Data);
        Effects.PlayInForm("Part/Sparks", m_Page.Scene, new Vector2(0, 80));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        // The callback is skipped at shutdown, when nothing should follow the form.
        if (!isShutdown)
        {
            m_OnClose?.Invoke();
        }
    }
}
