namespace Vantry.Game;

/// <summary>
/// An achievement in the list: its steps as stars, which glow if they can be claimed, and the condition and reward of the next one.
/// </summary>
internal sealed class AchievementTaskCell : Surface
{
    public const float c_Height = 162;
    private readonly Image m_ImageAchievementTaskIcon;
    private readonly Text m_TxtAchievementTaskTargetName;
    private readonly Text m_TxtAchievementTaskTargetDesc;
    private readonly Text m_TxtAchievementTaskRewardNum;
    private readonly UINode m_Layout;
    private readonly UINode m_ImageReceivedSign;
    private readonly Button m_ObjShowReward;
    private readonly Image m_Reward;
    private readonly TextButton m_ObjReceiveBtn;
    private readonly TextButton m_ObjJumpGoBtn;
    private readonly Action m_OnClaimed;
    private int m_AchievementId;
    private int m_RewardId;
    private DRTaskDef? m_ShownStep;

    public AchievementTaskCell(Action onClaimed)
        : base("Card", Surfaces.Card)
    {
        m_OnClaimed = onClaimed;
        m_ImageAchievementTaskIcon = Add(new Image().Sized(104).FromTopLeft(10, 14, 104));
        m_TxtAchievementTaskTargetName = Add(Ui.Text("", Role.Body).FromTopLeft(124, 10, 268, 36));
        m_TxtAchievementTaskTargetDesc = Add(Ui.Paragraph("", Role.Note).FromTopLeft(124, 46, 268, 56));
        m_Layout = Add(new UINode("Steps").FromTopLeft(124, 108, 268, 40));
        m_ObjShowReward = Add(new Button("Reward").OnClicked(OnClickReward).FromTopLeft(404, 14, 130, 58));
        m_Reward = m_ObjShowReward.Add(new Image().Sized(50).FromTopLeft(8, 4, 50));
        m_TxtAchievementTaskRewardNum = m_ObjShowReward.Add(Ui.Text("", Role.Body).FromTopLeft(64, 8, 64, 44));
        m_ObjReceiveBtn = Add(
            Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, OnClickReceiveBtn).Named("BtnReceive").FromTopLeft(402, 84, 130, 60)
        );
        m_ObjReceiveBtn.Add(new RedDot().AtAnchor(1, 1, 6, 6));
        m_ObjJumpGoBtn = Add(
            Ui.Button(Texts.Get("Common/Btn/Go"), Theme.Go, OnClickJumpGoBtn).Named("BtnJumpGo").FromTopLeft(402, 84, 130, 60)
        );
        m_ImageReceivedSign = Add(Ui.Tick(52).FromTopLeft(440, 54, 52));
    }

    public void Init(int achievementId)
    {
        var tables = GameEntry.ConfigTable.Tables;
        var row = tables.DTAchievementMission[achievementId];
        var state = AchievementMgr.Instance.AchievementDataDicts.GetValueOrDefault(achievementId);
        var claimable = AchievementMgr.Instance.ClaimableSteps(achievementId);
        m_AchievementId = achievementId;
        m_ImageAchievementTaskIcon.Sprite = Sprites.Get("TaskAndAchieve/" + row.AchievementIcon);
        m_TxtAchievementTaskTargetName.Value = Texts.Get(row.AchievementName);
        // Shows the first step that can be claimed, else the current one, else the last.
        int shown =
            claimable.Count > 0 ? claimable[0]
            : state is { TaskId: not 0 } ? state.TaskId
            : row.AchievementMission[^1];
        m_ShownStep = tables.DTTaskDef[shown];
        bool isReached = state == null || claimable.Count > 0 || state.TaskId == 0;
        m_TxtAchievementTaskTargetDesc.Value = TaskRewards.Describe(m_ShownStep, isReached ? null : state!.Completed);
        int steps = row.AchievementMission.Count;
        m_Layout.DestroyChildren();
        float size = MathF.Min(38, 250f / steps);
        int claimed = state?.GetRewardTaskId.Count ?? steps;
        var stars = m_Layout.Add(Ui.Stars(claimed + claimable.Count, steps, size).AtAnchor(0, 0.5f));
        for (int i = claimed; i < claimed + claimable.Count; i++)
        {
            // The star that the button claims is the first of those that glow, and larger.
            var star = (UINode)stars.Children[i];
            star.Add(Ui.Glow(size * 1.7f, Theme.Buy).AtAnchor(0.5f, 0.5f));
            star.Add(Ui.Picture(CurrencyType.Exp.Picture, i == claimed ? size * 1.2f : size).AtAnchor(0.5f, 0.5f));
        }

        m_ObjShowReward.ActiveSelf = state != null;
        if (TaskRewards.Of(m_ShownStep.TaskReward).FirstOrDefault() is { } reward)
        {
            m_RewardId = reward.ID;
            m_Reward.Sprite = Sprites.Get(UIExtension.GetUIEntityAssetName(reward.ID));
            m_TxtAchievementTaskRewardNum.Value = $"x{reward.Num}";
        }

        m_ObjReceiveBtn.ActiveSelf = claimable.Count > 0;
        m_ObjJumpGoBtn.ActiveSelf = claimable.Count == 0 && state != null && m_ShownStep.JumpID > 0;
        m_ImageReceivedSign.ActiveSelf = state == null;
        Variant = claimable.Count > 0 ? 1 : 0;
        Alpha = state == null ? 0.7f : 1;
    }

    private void OnClickReward()
    {
        if (m_ObjReceiveBtn.ActiveSelf)
        {
            OnClickReceiveBtn();
        }
        else if (ClaimStreak.IsOver)
        {
            GameEntry.UI.OpenItemAccessForm(m_RewardId);
        }
    }

    private void OnClickReceiveBtn()
    {
        var start = Roots.UI.ToLocal(m_ObjReceiveBtn.Position.ToVector2());
        AchievementMgr.Instance.Notify_GET_ACHIEVEMENT_REWARD(
            m_AchievementId,
            gains =>
            {
                TaskRewards.Fly(gains, start);
                m_OnClaimed();
            }
        );
    }

    private void OnClickJumpGoBtn()
    {
        if (m_ShownStep != null && ClaimStreak.IsOver)
        {
            GameTaskMgr.Instance.TaskJump(m_ShownStep);
        }
    }
}
