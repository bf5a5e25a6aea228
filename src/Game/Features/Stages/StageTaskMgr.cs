using Stage;

namespace Vantry.Game;

/// <summary>Story events of the current stage. Each is shown once.</summary>
public sealed class StageTaskMgr : SingLeton<StageTaskMgr>
{
    private readonly List<DRStageMission> m_CurMissions = [];

    // Events whose condition is met, but whose story wasn't shown yet. The server is told only when the story is shown, so a player who
    // leaves before sees it at the next visit.
    private readonly List<DRStageMission> m_PendingMissions = [];

    private Action? m_OnAllShown;
    private bool m_IsStoryShown;

    /// <param name="finished">The ids of the events that the player has seen.</param>
    public void InitStageTask(DRStageList stage, ICollection<int> finished)
    {
        m_CurMissions.Clear();
        m_CurMissions.AddRange(stage.MissionList_Ref.OfType<DRStageMission>().Where(mission => !finished.Contains(mission.ID)));
    }

    /// <summary>Checks the events, because an item was made for the first time or fog has lifted.</summary>
    public void StageTaskEvent()
    {
        foreach (var mission in m_CurMissions.FindAll(mission => IsDone(mission) && !m_PendingMissions.Contains(mission)))
        {
            m_PendingMissions.Add(mission);
            StageMapMgr.Instance.RunIfIdleSoon(() =>
            {
                // Shown at once, so that the next story waits until this one has ended.
                PlayStory(mission);
                StageMapMgr.Instance.Ask<S_STAGE_TASK_FINISH>(new C_STAGE_TASK_FINISH { TaskId = mission.ID }, static _ => { });
            });
        }
    }

    /// <summary>Shows the remaining stories one after the other, because the stage is won and can't be entered again.</summary>
    public void PlayPendingStories(Action onAllShown)
    {
        m_OnAllShown = onAllShown;
        // If a story was closed while it loaded, its end isn't reported.
        if (!m_IsStoryShown || !GameEntry.UI.IsOpenOrLoading(UIFormId.PlotStoryForm))
        {
            PlayNextStory();
        }
    }

    private void PlayStory(DRStageMission mission)
    {
        m_CurMissions.Remove(mission);
        m_PendingMissions.Remove(mission);
        m_IsStoryShown = true;
        if (
            GameEntry.UI.OpenUIForm(
                UIFormId.PlotStoryForm,
                new PlotStoryParams(PlotStoryMode.OnItsOwn, mission.Plot) { OnCloseComplete = PlayNextStory }
            ) == null
        )
        {
            PlayNextStory();
        }
    }

    private void PlayNextStory()
    {
        m_IsStoryShown = false;
        if (m_OnAllShown != null && m_PendingMissions.Count > 0)
        {
            PlayStory(m_PendingMissions[0]);
        }
        else
        {
            m_OnAllShown?.Invoke();
        }
    }

    private static bool IsDone(DRStageMission mission)
    {
        int asked = mission.TaskCondition.GetConditionParamA;
        return mission.TaskCondition.Condition switch
        {
            Condition.StageGet => StageLevelIllustratedMgr.Instance.IsFound(asked),
            Condition.StageLandUnlock => !StageFogMgr.Instance.HasFogArea(asked),
            _ => false,
        };
    }
}
