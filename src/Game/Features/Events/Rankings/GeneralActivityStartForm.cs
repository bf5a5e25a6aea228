namespace Vantry.Game;

/// <summary>Announces an activity that begins, and describes it.</summary>
public sealed class GeneralActivityStartForm : UGuiForm
{
    private const float c_Sheet = 530;
    private const float c_Gift = 92;

    private Place m_Place = null!;
    private UINode m_CenterBg = null!;
    private Text m_DescTxt = null!;
    private Text m_Condition = null!;
    private LinearBox m_Prizes = null!;
    private FaceButton m_ClickBtn = null!;
    private GeneralActivityStartFormParam m_FormParam = null!;
    private bool m_NoBgClose;

    protected override UINode Build()
    {
        m_Place = new Place(" ", new UINode("CenterBg").As(out m_CenterBg).Over(), c_Sheet) { Close = Close };
        var prizes = Ui.Row().As(out m_Prizes).Sized(0, c_Gift);
        prizes.Main = Align.Center;
        m_Place.Lay(Ui.Column(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_DescTxt), Ui.Paragraph("", Role.Body, 0.5f).As(out m_Condition), prizes));
        m_Place.Act(Ui.Button(Texts.Say("去看看"), Theme.Go, Event_ClickBtn).As(out m_ClickBtn).Named("ClickBtn"));
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_FormParam = (GeneralActivityStartFormParam)userData!;
        m_NoBgClose = false;
        m_Place.Sign.Set(m_FormParam.Title);
        m_DescTxt.Value = m_FormParam.Desc;
        m_Condition.Value = m_FormParam.Condition;
        m_Condition.ActiveSelf = m_FormParam.Condition != "";
        m_ClickBtn.Label = Texts.Say(m_FormParam.Condition == "" ? "去看看" : "知道了");
        m_Prizes.DestroyChildren();
        m_Prizes.With([Ui.Text(Texts.Say("头奖"), Role.Body), .. m_FormParam.FirstPrize.Select(static gift => UIExtension.Gift(gift, c_Gift))]);
        m_Prizes.ActiveSelf = m_FormParam.FirstPrize.Count > 0;
        m_Place.CloseButton.ActiveSelf = !m_FormParam.NeedHideTopRightCloseBtn;
        m_CenterBg.DestroyChildren();
        m_CenterBg.Add(EventScenes.Above(m_FormParam.CenterBgPath, c_Sheet));
        m_FormParam.OnOpen?.Invoke();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        if (!m_NoBgClose && !isShutdown)
        {
            m_FormParam.OnClose?.Invoke(false);
        }
    }

    private void Event_ClickBtn()
    {
        m_NoBgClose = true;
        Close();
        m_FormParam.OnClose?.Invoke(true);
    }
}
