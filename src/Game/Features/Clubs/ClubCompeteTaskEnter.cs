using Club;

namespace Vantry.Game;

/// <summary>Shows the player's task in the club contest on the main form, and opens the contest.</summary>
public sealed class ClubCompeteTaskEnter : HudPart
{
    private const float c_DistanceFromBottom = 318;
    private const float c_LeftMargin = 4;
    private const float c_Size = 76;

    private readonly Button m_Enter = new("ClubCompeteEnter") { ActiveSelf = false };
    private UINode normalBg = null!;
    private UINode taskBg = null!;
    private UINode m_Target = null!;
    private Text m_TxtTaskProgress = null!;
    private Text timeText = null!;
    private int _endTime;

    protected override void OnBuild()
    {
        Hud.Bottom.Add(
            m_Enter
                .OnClicked(ClubCompeteRankItem.OpenCompeteForm)
                .Sized(c_Size + 24, c_Size + 20)
                .AtAnchor(0, 0, c_LeftMargin, c_DistanceFromBottom)
        );
        m_Enter.With(
            Ui.Box(
                    c_Size,
                    c_Size,
                    new Surface("Disc", PageSurfaces.Disc, 14) { Color = Theme.Calm }.Stretched(),
                    RegattaBoat.Create("C", "Rank2", c_Size * 0.7f).AtAnchor(0.5f, 0.5f)
                )
                .As(out normalBg)
                .AtAnchor(0.5f, 0),
            new Surface("Slip", PageSurfaces.Slip, 24)
                .As(out taskBg)
                .Stretched(0, 0, 0, 0)
                .With(
                    new UINode("Target", 50, 50).As(out m_Target).AtAnchor(0.5f, 1, 0, 2),
                    Ui.Text("", Role.Note, 0.5f).As(out m_TxtTaskProgress).Sized(c_Size + 12, 26).AtAnchor(0.5f, 0, 0, 24),
                    Ui.Text("", Role.Tiny, 0.5f).As(out timeText).Sized(c_Size + 12, 22).AtAnchor(0.5f, 0, 0, 6)
                )
        );
        m_Enter.WithRedDot(4, 4, SocialClubMgr.Instance.StartNode, "ClubCompeteTask");
    }

    protected internal override void OnOpen()
    {
        WhileOpen.OnEnd(HideEnter);
        WhileOpen.Subscribe<ClubCompeteSelfTaskRefreshEventArgs>(e => RefreshTaskInfo(e.message));
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => SetTimeText());
        RefreshTaskInfo(SocialClubMgr.Instance.CurSelfTask);
    }

    private void RefreshTaskInfo(S_CLUB_COMPETE_TASK_MESSAGE? task)
    {
        m_Enter.ActiveSelf =
            UserDataManager.Instance.GetSocialClubID() != 0
            && SocialClubMgr.Instance.SelfClubInfo is { CompetitionStatus: ClubRules.ContestRunning };
        _endTime = 0;
        if (m_Enter.ActiveSelf && task is { TaskId: not 0 } && GameEntry.ConfigTable.Tables.DTTaskDef.GetOrDefault(task.TaskId) is { } row)
        {
            _endTime = task.ExpirationAt;
            m_Target.DestroyChildren();
            m_Target.Add(Ui.Picture(TaskRewards.PictureOf(row)).Stretched());
            m_TxtTaskProgress.Value = $"{task.TaskCompleted}/{SocialClubMgr.GoalOf(task)}";
        }

        SetTimeText();
    }

    // When the task's time is over, the plain button shows again.
    private void SetTimeText()
    {
        bool isRunning = TimeUtility.JudgeTime(_endTime);
        normalBg.ActiveSelf = !isRunning;
        taskBg.ActiveSelf = isRunning;
        timeText.Value = isRunning ? TimeUtility.FormatNowLeftTime_DayCh(_endTime) : "";
    }

    private void HideEnter() => m_Enter.ActiveSelf = false;
}
