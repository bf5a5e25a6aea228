/*
 * Tracks the goals of one building and the rewards for reaching them, combining table rows with
 * what the server reports. The page holds its tasks by number and counts the completed ones, and
 * that count decides whether the next page reward can be taken. Changes go through the page, which
 * passes them to the task concerned. Each change ends by refreshing a red dot, so the dots follow
 * the state without polling.
 */
using HomeBuild;

namespace Vantry.Game;

/// <summary>The page of one house in the book of goals.</summary>
public sealed class ProductionManualBuildInfo
{
    /// <param name="server">None while nothing was done there.</param>
    /// <param name="tasks">What the server knows of the tasks, by their numbers.</param>
    public ProductionManualBuildInfo(
        DRBuildDef build, RedDotNode redDot, TARGET_MANUAL_SMALL_PROGRESS_LIST? server, IReadOnlyDictionary<int, TARGET_MANUAL_TASK_LIST>? tasks)
    {
        (BuildDef, RedDot, TaskCompleteNum) = (build, redDot, server?.Count ?? 0);
        // Task numbers must start at 1 and have no gaps, because the loop ends at the first
        // missing row. With rows 1, 2 and 4, only 1 and 2 are loaded.
        for (int id = 1; GameEntry.ConfigTable.Tables.DTProductTask.Get(build.BuildID, id) is { } row; id++)
        {
            TaskInfos.Add(id, new ProductionManualTaskInfo(row, redDot.GetOrAddChild(id.ToString(CultureInfo.InvariantCulture)), tasks?.GetValueOrDefault(id)));
        }
        // Needs BuildDef, RedDot and TaskCompleteNum to be set already, as it looks up the reward
        // row and refreshes the dot from them.
        SetProgressRewardSortId(server?.RewardSortID ?? 0);
    }

    public DRBuildDef BuildDef { get; }

    /// <summary>The last reward that was taken for the whole page; 0 when none.</summary>
    public int ProgressRewardSortId { get; private set; }

    /// <summary>The next one, or the last of all.</summary>
    public DRProductBook? DRProductBook { get; private set; }
    public int TaskCompleteNum { get; private set; }
    public SortedDictionary<int, ProductionManualTaskInfo> TaskInfos { get; } = [];
    public RedDotNode RedDot { get; }
    public bool IsCompleteAllTask => TaskCompleteNum >= TaskInfos.Count;

    /// <summary>Enough tasks are done for the next reward of the page.</summary>
    public bool CanReceiveProgressReward => DRProductBook is { } next && ProgressRewardSortId < next.SortID && TaskCompleteNum >= next.ProductTaskNum;

    public void SetProgressRewardSortId(int sortId)
    {
        ProgressRewardSortId = sortId;
        // Once the last reward is taken, say number 3, the row stays at 3.
        // CanReceiveProgressReward then compares 3 < 3 and is false.
        DRProductBook = HomeRules.NextOrLast(id => GameEntry.ConfigTable.Tables.DTProductBook.Get(BuildDef.BuildID, id), sortId);
        RefreshProgressRewardRedDot();
    }

    public ProductionManualTaskInfo? GetTaskInfo(int sortId) => TaskInfos.GetValueOrDefault(sortId);

    /// <returns>Whether that has completed the task.</returns>
    public bool SetTaskProgress(int sortId, int progress)
    {
        if (GetTaskInfo(sortId) is not { } task)
        {
            Log.Error($"ProductionManualMgr.VerifyTaskByServer()方法报错，生产手册建筑{BuildDef.BuildID}不存在id为{sortId}的任务信息");
            return false;
        }
        // Read before the update, so that only the step from open to complete raises the count. A
        // repeated report for a completed task adds nothing.
        bool wasComplete = task.IsComplete;
        // Progress is capped at the target: a report of 12 for a target of 10 is stored as 10.
        task.SetTaskProgress(Math.Min(progress, task.Target));
        bool isCompletedNow = !wasComplete && task.IsComplete;
        TaskCompleteNum += isCompletedNow ? 1 : 0;
        RefreshProgressRewardRedDot();
        return isCompletedNow;
    }

    public void OnReceiveTaskReward(int sortId) => GetTaskInfo(sortId)?.OnReceiveTaskReward();

    public void RefreshProgressRewardRedDot() => RedDot.GetOrAddChild("ProgressReward").ChangeValue(CanReceiveProgressReward ? 1 : 0);
}

/// <summary>One goal on such a page.</summary>
public sealed class ProductionManualTaskInfo
{
    public ProductionManualTaskInfo(DRProductTask row, RedDotNode redDot, TARGET_MANUAL_TASK_LIST? server)
    {
        // Without a server entry the status is null, which doesn't equal 1, so the task starts at
        // progress 0 with its reward not received.
        const int received = 1;
        (DRProductTask, RedDot, Progress, IsReceivedReward) = (row, redDot, server?.Count ?? 0, server?.Status == received);
        RefreshRedDot();
    }

    public DRProductTask DRProductTask { get; }
    public int Progress { get; private set; }
    public bool IsReceivedReward { get; private set; }
    public RedDotNode RedDot { get; }
    /// <summary>
    /// A row without a condition has target 0, so its task counts as complete from the start.
    /// </summary>
    public int Target => DRProductTask.TaskCondition?.C ?? 0;
    public bool IsComplete => Progress >= Target;

    public void SetTaskProgress(int progress)
    {
        Progress = progress;
        RefreshRedDot();
    }

    public void OnReceiveTaskReward()
    {
        IsReceivedReward = true;
        RefreshRedDot();
    }

    public void RefreshRedDot() => RedDot.ChangeValue(IsComplete && !IsReceivedReward ? 1 : 0);
}
