using GameExpand;

namespace Vantry.Game;

/// <summary>The main tasks. The island and the home have one series each.</summary>
public sealed class MainTaskMgr : MonoSingLeton<MainTaskMgr>
{
    /// <summary>The current task of each map that has one.</summary>
    public Dictionary<MapType, MainTaskInfo> MainTaskInfos { get; } = [];

    public override void Init()
    {
        Scope.Subscribe<PlayerInfoInitCompleteEventArgs>(_ => QueueGuides());
        if (!FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap))
        {
            Scope.Subscribe<GameFunctionLockStateUpdateEventArgs>(OnGameFunctionLockStateUpdate);
        }
    }

    /// <summary>Asks for the tasks, as soon as the function is open.</summary>
    public void Initialization(Action onComplete) => Scope.KeepUpToDate(RequestSync, onComplete, GameFunctionType.Task);

    /// <summary>The task of a map, by default the current one; null if all are done.</summary>
    public MainTaskInfo? GetTaskInfo(MapType mapType = 0) =>
        MainTaskInfos.GetValueOrDefault(mapType == 0 ? MapMgr.Instance.MapDef?.MapType ?? 0 : mapType);

    /// <summary>Whether all tasks of a map are done; without a map, those of all maps.</summary>
    public bool IsCompleteAllTask(MapType mapType = 0) => mapType == 0 ? MainTaskInfos.Count == 0 : !MainTaskInfos.ContainsKey(mapType);

    /// <summary>Claims the reward of a finished task.</summary>
    /// <param name="onComplete">Called when the player has seen the reward, or when there is none.</param>
    public void Notify_GET_CHAPTER_REWARD(MapType mapType, Action onComplete) =>
        Scope.Claim(
            new C_GET_CHAPTER_REWARD { MapId = (int)mapType },
            (S_GET_CHAPTER_REWARD reply) => OnGET_CHAPTER_REWARD(reply, onComplete),
            onComplete,
            isShown: false
        );

    /// <summary>Measures the tasks that depend on this condition anew.</summary>
    public static void VerifyTask(Condition condition) => GameTaskMgr.Verify(TaskOwner.MainTask, condition);

    public void VerifyTaskByServer(int taskId, int completeCount)
    {
        if (!FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Task) || IsCompleteAllTask())
        {
            Log.Error("服务器下发主线任务失败");
            return;
        }

        if (MainTaskInfos.Values.FirstOrDefault(info => info.TaskDef.ID == taskId) is not { } info)
        {
            Log.Error($"MainTaskMgr.VerifyTaskByServer()方法报错，服务器下发的主线任务Id不匹配 taskId:{taskId}");
            return;
        }

        info.UpdateInfo(completeCount);
        if (info.TaskCompleteCheck)
        {
            GameEntry.UI.OpenTaskTipForm(new TaskTipParams(taskId, TaskTipEnum.MainTask));
        }
    }

    /// <summary>Replaces the task of a map by the one that the server names.</summary>
    public void JumpTask(int mapType, int taskId, int taskCompletedNum, bool taskCompleteCheck)
    {
        if (MainTaskInfos.TryGetValue((MapType)mapType, out var info))
        {
            info.JumpTask(taskId, taskCompletedNum, taskCompleteCheck);
        }
        else
        {
            MainTaskInfos[(MapType)mapType] = new MainTaskInfo((MapType)mapType, taskId, taskCompletedNum, taskCompleteCheck);
        }
    }

    private void RequestSync(Action? onComplete) =>
        Scope.Ask(
            new C_CHAPTER_INFO(),
            (S_CHAPTER_INFO reply) =>
            {
                UpdateTask(MapType.Merge, reply.MergeChapterTaskInfo);
                UpdateTask(MapType.Mock, reply.HomeChapterTaskInfo);
                onComplete?.Invoke();
                FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Task, isUnlockEntrance: false);
            },
            onComplete
        );

    // Queues the guides of all finished tasks, in case the player left before one had ended. If the current task isn't part of the series,
    // it doesn't tell which tasks are finished.
    private void QueueGuides()
    {
        var series = GameEntry.ConfigTable.Tables.DTChapterMission;
        int current = GetTaskInfo(MapType.Merge)?.TaskDef.ID ?? 0;
        if (!FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Task) || current != 0 && series.GetOrDefault(current) == null)
        {
            return;
        }

        HashSet<int> ahead = [.. TasksFrom(current).Select(static row => row.ID)];
        foreach (var row in TasksFrom(series.DataList[0].ID).TakeWhile(row => !ahead.Contains(row.ID)))
        {
            GameEntry.UIPopupMgr.AddPopup(row.ID_Ref!.UnlockGuide, isLowPriority: true, isCheck: false);
        }

        IEnumerable<DRChapterMission> TasksFrom(int id)
        {
            for (var row = series.GetOrDefault(id); row != null; row = series.GetOrDefault(row.NextTask))
            {
                yield return row;
            }
        }
    }

    private void UpdateTask(MapType mapType, CHAPTER_INFO? server)
    {
        if (server == null)
        {
            End(mapType);
        }
        else if (MainTaskInfos.GetValueOrDefault(mapType) is { } info && info.TaskDef.ID == server.TaskId)
        {
            info.UpdateInfo(server.Completed, server.Check);
        }
        else
        {
            JumpTask((int)mapType, server.TaskId, server.Completed, server.Check);
        }
    }

    private void End(MapType mapType)
    {
        if (MainTaskInfos.Remove(mapType))
        {
            GameEntry.Event.Fire(this, MainTaskUpdateEventArgs.Create(mapType, null));
        }
    }

    // When the home opens, its own series of tasks begins.
    private void OnGameFunctionLockStateUpdate(GameFunctionLockStateUpdateEventArgs e)
    {
        if (e is { IsUnlock: true, FunctionType: GameFunctionType.OperateMap })
        {
            RequestSync(null);
        }
    }

    private void OnGET_CHAPTER_REWARD(S_GET_CHAPTER_REWARD reply, Action onComplete)
    {
        var mapType = (MapType)reply.MapId;
        if (!MainTaskInfos.TryGetValue(mapType, out var info))
        {
            Log.Error($"MainTaskMgr.OnGET_CHAPTER_REWARD()方法报错，没有任务id为 {reply.TaskId} 的{mapType}地图主线任务");
            onComplete();
            return;
        }

        var done = info.TaskDef;
        ThinkingAnalyticsMgr.Task_Complete(done.ID, done.TaskCondition?.Condition ?? 0);
        // Some tasks are repeated later, and their banner has to appear again.
        UIExtension.ForgetTaskTips(id => id == done.ID);
        RewardInfoManager.Show(reply.Resource, onComplete, new ParamReward_MainTask(done.UnlockGuide));
        if (reply.TaskId != 0)
        {
            info.JumpTask(reply.TaskId, reply.NextTaskCompleted);
        }
        else
        {
            End(mapType);
        }

        // The condition of the next task may already be met.
        foreach (
            var condition in MainTaskInfos
                .Values.Select(static each => each.TaskDef.TaskCondition?.Condition ?? 0)
                .Where(TaskRules.IsState)
                .ToArray()
        )
        {
            VerifyTask(condition);
        }
    }
}
