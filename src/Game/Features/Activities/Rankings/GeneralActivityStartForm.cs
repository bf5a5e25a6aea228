namespace Vantry.Game;

/// <summary>Something begins, and this is what it is about.</summary>
public sealed class GeneralActivityStartForm : UGuiForm
{
    private const float c_Sheet = 380;

    private Place m_Place = null!;
    private UINode m_CenterBg = null!;
    private Text m_DescTxt = null!;
    private GeneralActivityStartFormParam m_FormParam = null!;
    private bool m_NoBgClose;

    protected override UINode Build()
    {
        m_Place = new Place(" ", new UINode("CenterBg").As(out m_CenterBg).Over(), c_Sheet) { Close = Close };
        m_Place.Lay(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_DescTxt));
        m_Place.Act(Ui.Button(Texts.Say("去看看"), Theme.Go, Event_ClickBtn).Named("ClickBtn"));
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        (m_FormParam, m_NoBgClose) = ((GeneralActivityStartFormParam)userData!, false);
        m_Place.Sign.Set(m_FormParam.Title);
        m_DescTxt.Value = m_FormParam.Desc;
        m_Place.CloseButton.ActiveSelf = !m_FormParam.NeedHideTopRightCloseBtn;
        m_CenterBg.DestroyChildren();
        m_CenterBg.Add(Backdrops.Above(m_FormParam.CenterBgPath, c_Sheet, Colors.Rgb(0x7E5670)));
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
