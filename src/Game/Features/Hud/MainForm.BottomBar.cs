namespace Vantry.Game;

// The entrances along the bottom, the main task, and what others have to say.
public abstract partial class MainForm
{
    private const int c_MergeMap = 1;

    private readonly ClubCompeteTaskEnter m_ClubCompeteEnter = new();
    private readonly StageUnlockEnter m_StageUnlockEnter = new();
    private UINode m_BottomBtnCanvasGroup = null!, m_Dock = null!;
    private LinearBox m_BottomBtnGroup = null!, m_LeftDownBtnGroup = null!, m_RightDowmBtnGroup = null!;

    private static bool IsChatOpen => FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.WorldChat);

    private void BuildBottomBar()
    {
        m_Bottom.Add(Ui.Stack(
            Ui.Panel(false).As(out m_Dock).Sized(790, 190).At(0.5f, 0, 0, -74),
            Ui.Row().As(out m_BottomBtnGroup).Sized(720, 100).At(0.5f, 0, 0, 8)).As(out m_BottomBtnCanvasGroup).Over());
        (m_BottomBtnGroup.Gap, m_BottomBtnGroup.Main) = (24, Align.Center);
        m_Left.Add(DownList().As(out m_LeftDownBtnGroup).At(0, 0, 4, 340));
        m_Right.Add(DownList().As(out m_RightDowmBtnGroup).At(1, 0, -12, 130));
        BuildMainTask();
        BuildChat();
        m_Bottom.Add(m_ClubCompeteEnter.At(0.5f, 0, 0, c_ClubEnterHeight));
        m_Bottom.Add(m_StageUnlockEnter.OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.GameLevelUnlockForm)).At(0, 0, 10, 240));
    }

    // Without entrances there is nothing to stand on.
    private void CheckDock() => m_Dock.ActiveSelf = m_BottomBtnGroup.ChildCount > 0;

    private void BottomBtnGroupOpen()
    {
        UpdateUIMainTaskPartShow();
        Bottom_ClickMainTaskBtnShowDetail();
        UpdateChatShow();
        m_ClubCompeteEnter.RefreshTaskInfo(SocialClubMgr.Instance.curSelfTask);
        OnStageUnlockUpdate();
    }

    private void BottomBtnGroupClose()
    {
        Bottom_ClearMainTaskTargetUI();
        m_ClubCompeteEnter.HideEnter();
        m_StageUnlockEnter.HideEnter();
        GameEntry.UISubView.TryCloseUISubView(ChatRedPoint_ID);
        ChatRedPoint_ID = 0;
    }

    private void ShowBottomBtnGroup()
    {
        m_BottomBtnCanvasGroup.ActiveSelf = m_LeftDownBtnGroup.ActiveSelf = true;
        m_LeftChatEnter.ActiveSelf = IsChatOpen;
        OnStageUnlockUpdate();
    }

    private void HideBottomBtnGroup()
    {
        m_BottomBtnCanvasGroup.ActiveSelf = m_LeftDownBtnGroup.ActiveSelf = m_LeftChatEnter.ActiveSelf = false;
        m_StageUnlockEnter.HideEnter();
    }

    private void OnStageUnlockUpdate()
    {
        if (MapMgr.Instance.MapId == c_MergeMap)
        {
            m_StageUnlockEnter.RefreshEnter();
        }
    }

    // Grows upwards from its foot.
    private static LinearBox DownList() => new(false) { Gap = 6 };
}
