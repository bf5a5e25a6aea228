using GameExpand;

namespace Vantry.Game;

/// <summary>The daily tasks.</summary>
public sealed class DailyTaskMgr : MonoSingLeton<DailyTaskMgr>
{
    private const string SAVEREDTIPSTATUSKEY = "DAY_TASK_RedTipStatus";
    private const string c_RefreshTimer = "DAILYTASKREFRESH";
    private const string c_RedDot = nameof(GameFunctionType.DailyTask);
    private const string c_RewardDot = c_RedDot + ".dailytask";
    private const string c_NewDayDot = c_RedDot + ".ShowTime";
    private const int c_MinRefreshSeconds = 2;

    private bool m_ShowRewardRedTip;
    private bool m_ShowTimeRefreshRedTip;

    /// <summary>The tasks whose reward wasn't claimed yet.</summary>
    public Dictionary<int, DAY_TASK> DayTaskDicts { get; } = [];
    public bool IsExtraRewardReceived { get; private set; }
    public int DailyTaskNextRefreshTimeStamp { get; private set; }
    public bool IsCompleteAllTask => DayTaskDicts.Count == 0;
    public bool IsHaveRedTip => m_ShowRewardRedTip || m_ShowTimeRefreshRedTip;
    public bool IsUnlocked { get; private set; }

    /// <summary>The number of tasks that were claimed today.</summary>
    public int ClaimedCount => ConfigDataManager.Instance.DailyTaskList.Count - DayTaskDicts.Count;
    public static int NeededCount => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DailyMissionCount;
    public bool CanReceiveExtraReward => !IsExtraRewardReceived && ClaimedCount >= NeededCount;

    public void Initialization(Action onComplete) => Scope.KeepUpToDate(RequestSync, onComplete, GameFunctionType.DailyTask);

    /// <summary>Claims the reward of a task.</summary>
    /// <param name="complete">Called when the player has seen the reward, or when there is none.</param>
    public void Notify_GET_DAY_TASK_REWARD(int taskId, Action complete) =>
        Scope.Claim(
            new C_GET_DAY_TASK_REWARD { TaskId = taskId },
            (S_GET_DAY_TASK_REWARD reply) =>
            {
                DayTaskDicts.Remove(reply.TaskId);
                ConfigDataManager.Instance.RefreshDailyTask(DayTaskDicts);
                UpdateRewardRedTip();
                if (GameEntry.ConfigTable.Tables.DTTaskDef.GetOrDefault(reply.TaskId)?.TaskCondition is { } condition)
                {
                    ThinkingAnalyticsMgr.Task_Complete(reply.TaskId, condition.Condition);
                }
            },
            complete,
            complete
        );

    /// <summary>Claims the chest for a number of tasks on one day.</summary>
    public void Notify_GET_DAY_TASK_PROGRESS_REWARD(Action complete) =>
        Scope.Claim(
            new C_GET_DAY_TASK_PROGRESS_REWARD(),
            (S_GET_DAY_TASK_PROGRESS_REWARD _) =>
            {
                IsExtraRewardReceived = true;
                UpdateRewardRedTip();
            },
            complete,
            complete
        );

    /// <summary>Notes that the player has seen the new tasks.</summary>
    public void OnCloseTimeRedTip()
    {
        if (m_ShowTimeRefreshRedTip)
        {
            m_ShowTimeRefreshRedTip = false;
            DataFolder.Preferences.Set(SAVEREDTIPSTATUSKEY, 1);
            SettingManager.DailyTaskSeenUntil = DailyTaskNextRefreshTimeStamp;
            GameEntry.RedDot.ChangeValue(c_NewDayDot, 0);
        }
    }

    public void UpdateRewardRedTip()
    {
        m_ShowRewardRedTip = CanReceiveExtraReward || DayTaskDicts.Values.Any(static task => task.Status == TaskState.Done);
        GameEntry.RedDot.ChangeValue(c_RewardDot, m_ShowRewardRedTip ? 1 : 0);
    }

    public void VerifyTaskByServer(int taskId, int completeCount)
    {
        if (!IsUnlocked || !DayTaskDicts.TryGetValue(taskId, out var task))
        {
            return;
        }

        bool hadRedTip = IsHaveRedTip;
        task.Completed = completeCount;
        task.Status = completeCount < task.ConditionParam ? TaskState.Open : TaskState.Done;
        if (task.Status == TaskState.Done)
        {
            GameEntry.UI.OpenTaskTipForm(new TaskTipParams(taskId, TaskTipEnum.DailyTask));
        }

        ConfigDataManager.Instance.RefreshDailyTask(DayTaskDicts);
        UpdateRewardRedTip();
        if (!hadRedTip && IsHaveRedTip)
        {
            // This updates the entrance on the main form.
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.DailyTask);
        }
    }

    private void RequestSync(Action? onComplete)
    {
        IsUnlocked = true;
        Scope.Ask(
            new C_DAY_TASK_INFO(),
            (S_DAY_TASK_INFO reply) =>
            {
                OnDAY_TASK_INFO(reply);
                onComplete?.Invoke();
                FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.DailyTask);
                ConfigDataManager.Instance.RefreshDailyTask(DayTaskDicts);
                GameEntry.Event.Fire(this, TasksCountedEventArgs.Create());
            },
            onComplete
        );
    }

    private void OnDAY_TASK_INFO(S_DAY_TASK_INFO reply)
    {
        GameEntry.RedDot.GetOrAddNode(c_RewardDot);
        GameEntry.RedDot.GetOrAddNode(c_NewDayDot);
        ShowNewDay(reply.NextRefreshAt);
        DayTaskDicts.Clear();
        foreach (var task in reply.DayTaskList.Where(static task => task.Status != TaskState.Claimed))
        {
            DayTaskDicts[task.TaskId] = task;
        }

        UIExtension.ForgetTaskTips(id => DayTaskDicts.GetValueOrDefault(id)?.Status == TaskState.Open);
        IsExtraRewardReceived = reply.ExtraRewardStatus == 1;
        UpdateRewardRedTip();
        DailyTaskNextRefreshTimeStamp = reply.NextRefreshAt;
        // The timer is set anew, since the server's clock may have been set back. If the client's clock is ahead of the server's, this time
        // has already passed here, and the minimum delay prevents endless requests.
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_RefreshTimer);
        GameEntry.SyncServerTimeMgr.AddTimer(
            new TimerData(
                c_RefreshTimer,
                Math.Max(reply.NextRefreshAt, (int)TimeUtility.GetClientEpochTimestamp() + c_MinRefreshSeconds),
                static () => Instance.DailyTaskRefresh()
            )
        );
    }

    // A new day may have begun while the game was closed. The first tasks of a player aren't news.
    private void ShowNewDay(int nextRefreshAt)
    {
        int seen = SettingManager.DailyTaskSeenUntil;
        if (seen == 0)
        {
            seen = nextRefreshAt;
            SettingManager.DailyTaskSeenUntil = nextRefreshAt;
        }

        bool isNewDay = nextRefreshAt > seen;
        if (isNewDay)
        {
            DataFolder.Preferences.Remove(SAVEREDTIPSTATUSKEY);
        }

        m_ShowTimeRefreshRedTip = !DataFolder.Preferences.Has(SAVEREDTIPSTATUSKEY);
        GameEntry.RedDot.ChangeValue(c_NewDayDot, isNewDay ? 1 : 0);
    }

    private void DailyTaskRefresh()
    {
        if (GameEntry.UI.GetUIForm(UIFormId.DailyTaskForm) is UGuiForm form)
        {
            form.Close();
        }

        RequestSync(null);
    }
}
