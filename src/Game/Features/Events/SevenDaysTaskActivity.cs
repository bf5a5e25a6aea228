/*
 * Keeps the state of the seven-day challenge, claims its rewards and connects its tasks to
 * GameTaskMgr. SevenDaysFeature registers the activity and passes progress counts to
 * VerifyTaskByServer. The info record wraps the server's answer: task states are changed in place
 * inside Told, while the finished count and the taken steps and products are kept beside it. The
 * handlers change this data first and then call OnChanged, directly or through AddProductIds.
 */
using Activity;

namespace Vantry.Game;

internal sealed class SevenDaysFeature : Feature
{
    public SevenDaysFeature()
    {
        AddActivity(static () => new SevenDaysTaskActivity());
        // A task is identified by its id together with its day, and the key taken from a sent
        // message has to have the same form. The tasks come from a delegate because they exist
        // only once the activity has data.
        GameTaskMgr.AddOwner(
            TaskOwner.SevenDaysTaskActivity,
            static () =>
                Activity.AllTasks.Select(static each => (GameTaskMgr.ConditionOf(each.Task.TaskId), (each.Task.TaskId, DayId: each.Day))),
            static sent => (sent.TaskId, sent.DayId),
            static (task, count) => Activity.VerifyTaskByServer(task.TaskId, task.DayId, count)
        );
    }

    private static SevenDaysTaskActivity Activity => ActivityMgr.Instance.Get<SevenDaysTaskActivity>();
}

/// <summary>The data of the challenge: the server's answer, and the changes since then.</summary>
public sealed record SevenDaysTaskActivityInfo_Activity(S_ACTIVITY_SEVEN_DAY_TASK_INFO Told) : ActivityInfoBase(Told.StartAt, Told.EndAt)
{
    /// <summary>
    /// Starts from the server's count and grows with each claimed task. Told.FinishTaskCount keeps
    /// the old number, so readers should use this one.
    /// </summary>
    public int FinishTaskCount { get; set; } = Told.FinishTaskCount;

    /// <summary>The rewards for the total number of tasks that were taken.</summary>
    public HashSet<int> ProcessIds { get; } = [.. Told.ProcessIds];
    /// <summary>
    /// Cast to int to match the ids that the page looks up. As a set, it holds a purchase once even
    /// if it is reported twice.
    /// </summary>
    public HashSet<int> ProductIds { get; } = [.. Told.PurchasedProductList.Select(static id => (int)id)];

    /// <summary>The tasks of a day, from 1; null if the day isn't open yet.</summary>
    public ACTIVITY_SEVEN_DAY_TASK_LIST? Day(int day) => Told.DayList.FirstOrDefault(each => each.DayId == day);
}

/// <summary>A challenge of seven days, each with its own tasks and packs.</summary>
public sealed class SevenDaysTaskActivity()
    : ActivityBase<SevenDaysTaskActivityInfo_Activity, S_ACTIVITY_SEVEN_DAY_TASK_INFO>(
        GameFunctionType.SevenDaysTaskActivity,
        static () => new C_ACTIVITY_SEVEN_DAY_TASK_INFO()
    )
{
    private static Tables Tables => GameEntry.ConfigTable.Tables;
    /// <summary>
    /// Empty without data, so callers can go through it without a null check.
    /// </summary>
    internal IEnumerable<(int Day, ACTIVITY_SEVEN_DAY_TASK_ITEM Task)> AllTasks =>
        ActivityInfo?.Told.DayList.SelectMany(static day => day.DayTaskList.Select(task => (day.DayId, task))) ?? [];

    public bool isDayHaveReward(int day) => ActivityInfo?.Day(day)?.DayTaskList.Any(static task => task.Status == TaskState.Done) == true;

    /// <summary>Claims the rewards of all finished tasks of a day.</summary>
    public void C_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD(int day) =>
        Scope.Claim(
            new C_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD { DayId = day },
            (S_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD reply) =>
            {
                // Only tasks named in the reply change, and a task enters the total when it is
                // claimed, not when it is finished. A count of 10 and three matching tasks give
                // 13.
                foreach (var task in ActivityInfo!.Day(reply.DayId)?.DayTaskList.Where(task => reply.TaskIds.Contains(task.TaskId)) ?? [])
                {
                    task.Status = TaskState.Claimed;
                    ActivityInfo.FinishTaskCount++;
                }

                OnChanged();
            }
        );

    /// <summary>
    /// The id of a step is its required number of tasks, which is also what the page and the red
    /// dot look up in ProcessIds.
    /// </summary>
    public void C_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD(int processId) =>
        Scope.Claim(
            new C_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD { ProcessId = processId },
            (S_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD reply) =>
            {
                ActivityInfo!.ProcessIds.Add(reply.ProcessId);
                OnChanged();
            }
        );

    /// <summary>Buys a pack that costs game currency.</summary>
    public void C_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT(int productID) =>
        Scope.Claim(
            new C_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT { ProductId = productID },
            (S_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT reply) => AddProductIds(reply.ProductId)
        );

    /// <summary>
    /// Reached from the reply to a purchase with game currency and from the payment event. Without
    /// data the id is dropped, but OnChanged is still called.
    /// </summary>
    public void AddProductIds(int id)
    {
        ActivityInfo?.ProductIds.Add(id);
        OnChanged();
    }

    /// <summary>
    /// Claimed tasks are left out, because a late count would otherwise make them claimable again.
    /// </summary>
    public void VerifyTaskByServer(int taskId, int dayId, int completeCount)
    {
        foreach (
            var (_, task) in AllTasks.Where(each =>
                each.Day == dayId && each.Task.TaskId == taskId && each.Task.Status != TaskState.Claimed
            )
        )
        {
            // With a ConditionParam of 5, a count of 7 is stored as 5 and gives Done, while a
            // count of 3 gives Open.
            task.Completed = Math.Min(completeCount, task.ConditionParam);
            task.Status = task.Completed >= task.ConditionParam ? TaskState.Done : TaskState.Open;
        }

        OnChanged();
    }

    // A pack may have been paid before this login.
    protected internal override void Init() =>
        Scope.Subscribe<PaymentSuccessResourceEventArgs>(args => AddProductIds(args.Clean.ProductId));

    /// <summary>
    /// An end time of 0 is treated as no challenge, so there is no info at all.
    /// </summary>
    protected override SevenDaysTaskActivityInfo_Activity? ParseInfo(S_ACTIVITY_SEVEN_DAY_TASK_INFO reply) =>
        reply.EndAt == 0 ? null : new(reply) { ReskinType = reply.SevenDaySkinType };

    protected override void RefreshRedDot()
    {
        var info = ActivityInfo!;
        RedDot!.GetOrAddChild("task").ChangeValue(AllTasks.Any(static each => each.Task.Status == TaskState.Done) ? 1 : 0);
        // A step lights the dot if it is reached and not yet taken. With 12 tasks finished and
        // only step 5 taken, a step at 10 counts and one at 15 doesn't.
        RedDot
            .GetOrAddChild("extra")
            .ChangeValue(
                info
                    .Told.CumulativeList.Select(static step => step.SevenDayTaskCumulativeDayCount)
                    .Any(count => info.FinishTaskCount >= count && !info.ProcessIds.Contains(count))
                    ? 1
                    : 0
            );
    }
}
