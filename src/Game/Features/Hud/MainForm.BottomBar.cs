namespace Vantry.Game;

// The entrances along the bottom, the main task, and messages of other players.
public abstract partial class MainForm
{
    private UINode m_BottomBtnCanvasGroup = null!;
    private UINode m_Dock = null!;
    private LinearBox m_BottomBtnGroup = null!;
    private LinearBox m_LeftDownBtnGroup = null!;
    private LinearBox m_RightDowmBtnGroup = null!;

    private void BuildBottomBar()
    {
        // The background stays when the info bar replaces the entrances.
        m_Bottom.Add(Ui.Panel(false).As(out m_Dock).Sized(790, 190).AtAnchor(0.5f, 0, 0, InfoPanel.Top - 190));
        m_Bottom.Add(
            Ui.Stack(Ui.Row().As(out m_BottomBtnGroup).Sized(720, 100).AtAnchor(0.5f, 0, 0, 12)).As(out m_BottomBtnCanvasGroup).Stretched()
        );
        m_BottomBtnGroup.Gap = 24;
        m_BottomBtnGroup.MainAlign = Align.Center;
        m_Left.Add(DownList().As(out m_LeftDownBtnGroup).AtAnchor(0, 0, 4, 340));
        m_Right.Add(DownList().As(out m_RightDowmBtnGroup).AtAnchor(1, 0, -8, InfoPanel.Top + 12));
    }

    // The bar is hidden if there are no entrances.
    private void CheckDock() => m_Dock.ActiveSelf = m_BottomBtnGroup.ChildCount > 0;

    private void BottomBtnGroupOpen()
    {
        UpdateUIMainTaskPartShow();
        Bottom_ClickMainTaskBtnShowDetail();
    }

    private void BottomBtnGroupClose()
    {
        Bottom_ClearMainTaskTargetUI();
    }

    private void ShowBottomBtnGroup()
    {
        m_BottomBtnCanvasGroup.ActiveSelf = true;
        m_LeftDownBtnGroup.ActiveSelf = true;
        m_Parts.ForEach(static part => part.OnFold(false));
    }

    private void HideBottomBtnGroup()
    {
        m_BottomBtnCanvasGroup.ActiveSelf = false;
        m_LeftDownBtnGroup.ActiveSelf = false;
        m_Parts.ForEach(static part => part.OnFold(true));
    }

    // Further entrances appear above the first one.
    private static LinearBox DownList() => new(false) { Gap = 6 };
}
