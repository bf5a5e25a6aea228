/*
 * Shows an announcement with its prizes and one button. Build makes the controls, and each OnOpen
 * fills them from a GeneralActivityStartFormParam. The parameter's OnClose callback gets true if
 * the button was pressed and false if the form closed in another way. The two paths are kept apart
 * by m_NoBgClose.
 */
namespace Vantry.Game;

/// <summary>Announces an activity that begins, and describes it.</summary>
public sealed class GeneralActivityStartForm : UGuiForm
{
    private const float c_SheetHeight = 530;
    private const float c_GiftSize = 92;

    private ScenePage m_Page = null!;
    private UINode m_CenterBg = null!;
    private Text m_DescTxt = null!;
    private Text m_Condition = null!;
    private LinearBox m_Prizes = null!;
    private TextButton m_ClickBtn = null!;
    private GeneralActivityStartFormParam m_FormParam = null!;
    /// <summary>
    /// True once the button was pressed, which tells OnClose to leave the callback to
    /// Event_ClickBtn.
    /// </summary>
    private bool m_NoBgClose;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", new UINode("CenterBg").As(out m_CenterBg).Stretched(), c_SheetHeight) { Close = Close };
        var prizes = Ui.Row().As(out m_Prizes).Sized(0, c_GiftSize);
        prizes.MainAlign = Align.Center;
        m_Page.SetContent(
            Ui.Column(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_DescTxt), Ui.Paragraph("", Role.Body, 0.5f).As(out m_Condition), prizes)
        );
        m_Page.SetButtons(Ui.Button(Texts.Get("Common/Btn/HaveALook"), Theme.Go, Event_ClickBtn).As(out m_ClickBtn).Named("ClickBtn"));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_FormParam = (GeneralActivityStartFormParam)userData!;
        // A value left from an earlier opening would suppress the callback with false.
        m_NoBgClose = false;
        m_Page.Sign.SetTitle(m_FormParam.Title);
        m_DescTxt.Value = m_FormParam.Desc;
        m_Condition.Value = m_FormParam.Condition;
        m_Condition.ActiveSelf = m_FormParam.Condition != "";
        // Only a condition without a way to meet it gives "GotIt". An empty condition or HasWay
        // gives "HaveALook".
        m_ClickBtn.Label = Texts.Get(m_FormParam.Condition == "" || m_FormParam.HasWay ? "Common/Btn/HaveALook" : "Common/Btn/GotIt");
        m_Prizes.DestroyChildren();
        m_Prizes.With([
            Ui.Text(Texts.Get("UI/RankActivity/FirstPrize"), Role.Body),
            .. m_FormParam.FirstPrize.Select(static gift => UIExtension.Gift(gift, c_GiftSize)),
        ]);
        m_Prizes.ActiveSelf = m_FormParam.FirstPrize.Count > 0;
        m_Page.CloseButton.ActiveSelf = !m_FormParam.NeedHideTopRightCloseBtn;
        m_CenterBg.DestroyChildren();
        m_CenterBg.Add(EventScenes.Above(m_FormParam.CenterBgPath, c_SheetHeight));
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
        // Has to be set before Close, because OnClose reads it and would otherwise report false as
        // well.
        m_NoBgClose = true;
        Close();
        m_FormParam.OnClose?.Invoke(true);
    }
}
