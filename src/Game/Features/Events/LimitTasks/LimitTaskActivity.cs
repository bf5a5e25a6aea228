/*
 * Keeps the state of the timed task lists and connects them to the game's task system. The feature
 * registers the activity and passes progress from GameTaskMgr to VerifyTaskByServer. Each task's
 * Status is worked out by StatusOf when the lists arrive and when its count changes, and becomes
 * Claimed when a claim is answered. RefreshRedDot derives the marks from these states, and
 * LimitTaskView reads the same task objects.
 */
using Activity;

namespace Vantry.Game;

internal sealed class LimitTaskFeature : Feature
{
    public LimitTaskFeature()
    {
        AddActivity(static () => new LimitTaskActivity());
        GameTaskMgr.AddOwner(
            TaskOwner.LimitTask,
            static () => Activity.AllTasks.Select(static task => task.TaskId),
            static (task, count) => Activity.VerifyTaskByServer(task, count)
        );
    }

    private static LimitTaskActivity Activity => ActivityMgr.Instance.Get<LimitTaskActivity>();
}

/// <param name="LotteryInfo">The lists with their tasks.</param>
public sealed record LimitTaskActivityInfo(int StartTime, int EndTime, IReadOnlyList<LIMITED_TIME_QUALIFY_TASK_LIST> LotteryInfo)
    : ActivityInfoBase(StartTime, EndTime);

/// <summary>Lists of tasks that are open for a few days.</summary>
public sealed class LimitTaskActivity()
    : ActivityBase<LimitTaskActivityInfo, S_ACTIVITY_LIMITED_TIME_QUALIFY_INFO>(
        GameFunctionType.LimitTask,
        static () => new C_ACTIVITY_LIMITED_TIME_QUALIFY_INFO()
    )
{
    /// <summary>The states of a task.</summary>
    public const int Done = 0;
    public const int Claimed = 1;
    public const int Open = 2;

    private const string c_UnlockDot = "Unlock";

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    /// <summary>
    /// Empty while the activity is locked, so callers needn't check ActivityInfo themselves.
    /// </summary>
    internal IEnumerable<LIMITED_TIME_QUALIFY_TASK_INFO> AllTasks =>
        IsUnlock ? ActivityInfo!.LotteryInfo.SelectMany(static group => group.TaskInfo) : [];

    /// <summary>Called when the player has opened the page, to remove the mark of a new activity.</summary>
    public void SetSeen()
    {
        // The stored time never goes back, even if the clock does. RefreshRedDot compares it with
        // the start: seen at 500, an activity that began at 400 has no mark, but one that begins
        // at 900 gets it again.
        SettingManager.LimitTaskStartTime = Math.Max(SettingManager.LimitTaskStartTime, (int)TimeUtility.GetClientEpochTimestamp());
        RedDot?.GetOrAddChild(c_UnlockDot).ChangeValue(0);
    }

    /// <summary>Claims the rewards of all finished tasks of a list.</summary>
    public void C_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD(int taskGroupId) =>
        Scope.Claim(
            new C_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD { TaskGroupId = taskGroupId },
            (S_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD reply) =>
            {
                // Goes by the ids in the reply, not by what looked finished here, so tasks that
                // the server left out keep their state.
                foreach (
                    var task in ActivityInfo!
                        .LotteryInfo.Where(group => group.TaskGroupId == reply.TaskGroupId)
                        .SelectMany(static group => group.TaskInfo)
                        .Where(task => reply.CompletedTaskIds.Contains((uint)task.TaskId))
                )
                {
                    task.Status = Claimed;
                    ThinkingAnalyticsMgr.LimitTaskResult(task.TaskId);
                }

                OnChanged();
            }
        );

    public void VerifyTaskByServer(int taskId, int completeCount)
    {
        // Takes counts for open tasks alone; one that is done or claimed can't fall back to open
        // through a later, lower count.
        foreach (var task in AllTasks.Where(task => task.TaskId == taskId && task.Status == Open))
        {
            task.Count = completeCount;
            task.Status = StatusOf(task);
        }

        OnChanged();
    }

    protected override LimitTaskActivityInfo? ParseInfo(S_ACTIVITY_LIMITED_TIME_QUALIFY_INFO reply)
    {
        // The states are set before the info is handed over, since red dots and page rely on them.
        // An EndAt of 0 gives null, which means no activity.
        foreach (var task in reply.LimitedTimeQualifyTaskInfo.SelectMany(static group => group.TaskInfo))
        {
            task.Status = StatusOf(task);
        }

        return reply.EndAt == 0 ? null : new LimitTaskActivityInfo(reply.StartAt, reply.EndAt, reply.LimitedTimeQualifyTaskInfo);
    }

    protected override void RefreshRedDot()
    {
        RedDot!.GetOrAddChild(c_UnlockDot).ChangeValue(SettingManager.LimitTaskStartTime < ActivityInfo!.StartTime ? 1 : 0);
        foreach (var group in ActivityInfo.LotteryInfo)
        {
            // The child is named by the list's id; LimitTaskView attaches the dot of a tab under
            // the same name.
            RedDot.GetOrAddChild($"{group.TaskGroupId}").ChangeValue(group.TaskInfo.Any(static task => task.Status == Done) ? 1 : 0);
        }
    }

    /// <summary>
    /// Claimed is final; otherwise the count decides: with a condition of 5, a count of 5 is done
    /// and 4 is open. If the task or its condition is missing from the tables, the comparison with
    /// null is false and the task stays open.
    /// </summary>
    private static int StatusOf(LIMITED_TIME_QUALIFY_TASK_INFO task) =>
        task.Status == Claimed ? Claimed
        : task.Count >= Tables.DTTaskDef.GetOrDefault(task.TaskId)?.TaskCondition?.C ? Done
        : Open;
}
