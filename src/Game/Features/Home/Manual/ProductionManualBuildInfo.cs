using HomeBuild;

namespace Vantry.Game;

/// <summary>The tasks of one building in the production manual.</summary>
public sealed class ProductionManualBuildInfo
{
    /// <param name="server">The page's data; null if nothing was done there.</param>
    /// <param name="tasks">The progress of the tasks, by their numbers.</param>
    public ProductionManualBuildInfo(
        DRBuildDef build,
        RedDotNode redDot,
        TARGET_MANUAL_SMALL_PROGRESS_LIST? server,
        IReadOnlyDictionary<int, TARGET_MANUAL_TASK_LIST>? tasks
    )
    {
        BuildDef = build;
        RedDot = redDot;
        TaskCompleteNum = server?.Count ?? 0;
        foreach (var row in ManualRules.TasksOf(GameEntry.ConfigTable.Tables, build.BuildID))
        {
            TaskInfos.Add(
                row.SortID,
                new ProductionManualTaskInfo(
                    row,
                    redDot.GetOrAddChild(row.SortID.ToString(CultureInfo.InvariantCulture)),
                    tasks?.GetValueOrDefault(row.SortID)
                )
            );
        }

        SetProgressRewardSortId(server?.RewardSortID ?? 0);
    }

    public DRBuildDef BuildDef { get; }

    /// <summary>The last progress reward that was taken; 0 for none.</summary>
    public int ProgressRewardSortId { get; private set; }

    /// <summary>The next progress reward, or the last one if all were taken.</summary>
    public DRProductBook? DRProductBook { get; private set; }
    public int TaskCompleteNum { get; private set; }
    public SortedDictionary<int, ProductionManualTaskInfo> TaskInfos { get; } = [];
    public RedDotNode RedDot { get; }
    public bool IsCompleteAllTask => TaskCompleteNum >= TaskInfos.Count;

    /// <summary>Whether enough tasks are complete for the next progress reward.</summary>
    public bool CanReceiveProgressReward => ManualRules.CanTake(DRProductBook, ProgressRewardSortId, TaskCompleteNum);

    public void SetProgressRewardSortId(int sortId)
    {
        ProgressRewardSortId = sortId;
        DRProductBook = ManualRules.Next(GameEntry.ConfigTable.Tables, BuildDef.BuildID, sortId);
        RefreshProgressRewardRedDot();
    }

    public ProductionManualTaskInfo? GetTaskInfo(int sortId) => TaskInfos.GetValueOrDefault(sortId);

    /// <returns>Whether this has completed the task. A task completes only once, even if its progress falls and rises again.</returns>
    public bool SetTaskProgress(int sortId, int progress)
    {
        if (GetTaskInfo(sortId) is not { } task)
        {
            Log.Error($"ProductionManualMgr.VerifyTaskByServer()方法报错，生产手册建筑{BuildDef.BuildID}不存在id为{sortId}的任务信息");
            return false;
        }

        bool wasReached = task.WasReached;
        task.SetTaskProgress(Math.Min(progress, task.Target));
        bool isCompletedNow = !wasReached && task.WasReached;
        TaskCompleteNum += isCompletedNow ? 1 : 0;
        RefreshProgressRewardRedDot();
        return isCompletedNow;
    }

    public void OnReceiveTaskReward(int sortId) => GetTaskInfo(sortId)?.OnReceiveTaskReward();

    public void RefreshProgressRewardRedDot() => RedDot.GetOrAddChild("ProgressReward").ChangeValue(CanReceiveProgressReward ? 1 : 0);
}

/// <summary>One task of the production manual.</summary>
public sealed class ProductionManualTaskInfo
{
    public ProductionManualTaskInfo(DRProductTask row, RedDotNode redDot, TARGET_MANUAL_TASK_LIST? server)
    {
        const int received = 1;
        DRProductTask = row;
        RedDot = redDot;
        IsReceivedReward = server?.Status == received;
        WasReached = IsReceivedReward;
        SetTaskProgress(server?.Count ?? 0);
    }

    public DRProductTask DRProductTask { get; }
    public int Progress { get; private set; }
    public bool IsReceivedReward { get; private set; }
    public RedDotNode RedDot { get; }
    public int Target => DRProductTask.TaskCondition?.C ?? 0;
    public bool IsComplete => Progress >= Target;

    /// <summary>Whether the task was ever complete, even if its progress has fallen since.</summary>
    public bool WasReached { get; private set; }

    public void SetTaskProgress(int progress)
    {
        Progress = progress;
        WasReached |= IsComplete;
        RefreshRedDot();
    }

    public void OnReceiveTaskReward()
    {
        IsReceivedReward = true;
        RefreshRedDot();
    }

    public void RefreshRedDot() => RedDot.ChangeValue(IsComplete && !IsReceivedReward ? 1 : 0);
}
