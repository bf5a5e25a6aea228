using Stage;

namespace Vantry.Game;

/// <summary>Story events of the current stage. Each is shown once.</summary>
public sealed class StageTaskMgr : SingLeton<StageTaskMgr>
{
    private readonly List<DRStageMission> m_CurMissions = [];

    // Done, but not told yet. The server hears of an event when it is told, so whoever leaves before finds it at the next visit.
    private readonly List<DRStageMission> m_Untold = [];

    private Action? m_OnAllTold;
    private bool m_IsTelling;

    /// <param name="finished">The ids of the events that the player has seen.</param>
    public void InitStageTask(DRStageList stage, ICollection<int> finished)
    {
        m_CurMissions.Clear();
        m_CurMissions.AddRange(stage.MissionList_Ref.OfType<DRStageMission>().Where(mission => !finished.Contains(mission.ID)));
    }

    /// <summary>Checks the events, because an item was made for the first time or fog has lifted.</summary>
    public void StageTaskEvent()
    {
        foreach (var mission in m_CurMissions.FindAll(mission => IsDone(mission) && !m_Untold.Contains(mission)))
        {
            m_Untold.Add(mission);
            StageMapMgr.Instance.RunIfIdleSoon(() =>
            {
                // At once, so that another one that is due waits for its end.
                PlayStory(mission);
                StageMapMgr.Instance.Ask<S_STAGE_TASK_FINISH>(new C_STAGE_TASK_FINISH { TaskId = mission.ID }, static _ => { });
            });
        }
    }

    /// <summary>Tells the stories that haven't been told yet, one after the other, because the stage is won and doesn't come back.</summary>
    public void PlayPendingStories(Action onTold)
    {
        m_OnAllTold = onTold;
        // A story that was closed while it loaded doesn't tell of its end.
        if (!m_IsTelling || !GameEntry.UI.IsOpenOrLoading(UIFormId.PlotStoryForm))
        {
            PlayNextStory();
        }
    }

    private void PlayStory(DRStageMission mission)
    {
        m_CurMissions.Remove(mission);
        m_Untold.Remove(mission);
        m_IsTelling = true;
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
        m_IsTelling = false;
        if (m_OnAllTold != null && m_Untold.Count > 0)
        {
            PlayStory(m_Untold[0]);
        }
        else
        {
            m_OnAllTold?.Invoke();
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
