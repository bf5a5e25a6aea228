/*
 * Holds the state of the first-week tasks, their chests and the bought packs, as the server last
 * reported it and as later claims and pushes changed it. A full reply replaces everything through
 * OnUSER_7DAY_TASK_INFO; it is asked for at the start, on a new day and after a reconnect. Claims
 * go through one shared helper, which applies the reply to the lists and then recalculates the red
 * dots. A check on every timer tick empties the tasks and locks the function once the end time has
 * passed.
 */
using GameExpand;
using Google.Protobuf;

namespace Vantry.Game;

/// <summary>The tasks and packs of the player's first week.</summary>
public sealed class SevenDaysTaskMgr : MonoSingLeton<SevenDaysTaskMgr>
{
    private const string c_RedDot = nameof(GameFunctionType.SevenDaysTask);
    private const string c_TaskDot = c_RedDot + ".task";
    private const string c_ExtraDot = c_RedDot + ".extra";
    /// <summary>
    /// Set only by UpdateRewardRedTip, so it is as fresh as the last call of that method.
    /// </summary>
    private bool m_ShowRewardRedTip;

    /// <summary>The unclaimed tasks of each open day.</summary>
    public Dictionary<int, List<S_USER_7DAY_TASK_INFO_DAY_TASK>> SevenDaysTaskDicts { get; } = [];
    /// <summary>
    /// Taken from the server on a full reply and raised by one in Remove for each claimed task, so
    /// that chests become claimable without another request.
    /// </summary>
    public int FinishTaskCount { get; private set; }
    /// <summary>
    /// Compared directly with the client's epoch timestamp, so both have to be in the same unit.
    /// </summary>
    public int EndTime { get; private set; }

    /// <summary>The chests that were claimed.</summary>
    public List<int> ProcessIds { get; } = [];
    public List<int> ProductIds { get; } = [];
    /// <summary>
    /// True from the first full reply until CheckEnd finds the week over. Refresh and
    /// VerifyTaskByServer depend on it.
    /// </summary>
    public bool IsUnlocked { get; private set; }
    /// <summary>
    /// Also true while the stored setting is below 1, even if there is nothing to claim.
    /// </summary>
    public bool IsHaveRedTip => m_ShowRewardRedTip || SettingManager.SevenDaysTaskRedTipInfo < 1;

    /// <summary>
    /// True before the first reply too, because no days are known then. While the week runs, empty
    /// task lists aren't enough: each chest in the table must have been claimed as well.
    /// </summary>
    public bool IsCompleteAllTask =>
        SevenDaysTaskDicts.Count == 0
        || TimeUtility.GetClientEpochTimestamp() >= EndTime
        || SevenDaysTaskDicts.Values.All(static tasks => tasks.Count == 0)
            && Tables.DTSevenDaysTotal.DataList.TrueForAll(row => ProcessIds.Contains(row.ID));

    /// <summary>
    /// Includes tasks that are done but not yet claimed, since only claiming removes them from the
    /// lists.
    /// </summary>
    internal IEnumerable<(int TaskId, int DayId)> Open =>
        IsUnlocked && !IsCompleteAllTask
            ? SevenDaysTaskDicts.SelectMany(static day => day.Value.Select(task => (task.TaskId, day.Key)))
            : [];

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void Init()
    {
        // Runs on each tick, but locks only once, because CheckEnd resets IsUnlocked, which it
        // tests first.
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => CheckEnd());
        // The next day opens at midnight.
        Scope.Subscribe<GameTimerNewDayEventArgs>(_ => Refresh());
        // An answer may have been lost with the old connection.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => Refresh());
        // A pack may have been paid before this login.
        Scope.Subscribe<PaymentSuccessResourceEventArgs>(args => AddProductIds(args.Clean.ProductId));
    }

    public void Initialization(Action onComplete) =>
        FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.SevenDaysTask, RequestSync, onComplete);

    /// <summary>Whether a day has a task to claim. Days count from 0 here.</summary>
    public bool isDayHaveReward(int day) =>
        SevenDaysTaskDicts.GetValueOrDefault(day + 1)?.Exists(static task => task.Status == TaskState.Done) ?? false;

    /// <summary>Claims all finished tasks of a day. Days count from 1 here.</summary>
    public void Notify_GET_USER_7DAY_ALL_TASK_REWARD(int dayId, Action complete) =>
        Claim(
            new C_GET_USER_7DAY_ALL_TASK_REWARD { DayId = dayId },
            (S_GET_USER_7DAY_ALL_TASK_REWARD reply) =>
            {
                // The reply decides which tasks were claimed, not the local list. Three ids raise
                // FinishTaskCount by 3.
                foreach (int id in reply.TaskIds)
                {
                    Remove(reply.DayId, id);
                }
            },
            complete
        );

    public void Notify_GET_USER_7DAY_TASK_REWARD(int dayId, int taskId, Action complete) =>
        Claim(
            new C_GET_USER_7DAY_TASK_REWARD { DayId = dayId, TaskId = taskId },
            (S_GET_USER_7DAY_TASK_REWARD reply) => Remove(reply.DayId, reply.TaskId),
            complete
        );

    /// <summary>Claims the chest for a number of tasks.</summary>
    public void Notify_GET_USER_7DAY_TASK_PROCESS_REWARD(int processId, Action complete) =>
        Claim(
            new C_GET_USER_7DAY_TASK_PROCESS_REWARD { ProcessId = processId },
            (S_GET_USER_7DAY_TASK_PROCESS_REWARD reply) => ProcessIds.Add(reply.ProcessId),
            complete
        );

    /// <summary>Buys a pack that is paid with a currency.</summary>
    public void C_USER_7DAY_TASK_PRODUCT(int productId, Action complete) =>
        Claim(
            new C_USER_7DAY_TASK_PRODUCT { ProductId = productId },
            (S_USER_7DAY_TASK_PRODUCT reply) => AddProductIds(reply.ProductId),
            complete
        );

    /// <summary>
    /// The same pack can be reported more than once, by a payment event and by a full reply, so a
    /// known id is ignored.
    /// </summary>
    public void AddProductIds(int productId)
    {
        if (!ProductIds.Contains(productId))
        {
            ProductIds.Add(productId);
        }
    }

    public void VerifyTaskByServer(int taskId, int dayId, int count)
    {
        if (!IsUnlocked || IsCompleteAllTask)
        {
            Log.Error("服务器下发新手七日任务失败");
            return;
        }

        // An unknown day or task changes nothing and logs no error.
        foreach (var task in SevenDaysTaskDicts.GetValueOrDefault(dayId, []).Where(task => task.TaskId == taskId))
        {
            task.Completed = Math.Min(count, task.ConditionParam);
            // With a target of 5, a count of 7 is stored as 5 and the task is done. If a count of
            // 3 follows, a done task opens again; any other status stays as it is.
            task.Status =
                task.Completed >= task.ConditionParam ? TaskState.Done
                : task.Status == TaskState.Done ? TaskState.Open
                : task.Status;
        }

        UpdateRewardRedTip();
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.SevenDaysTask, isUnlockEntrance: false);
    }

    public void OnUSER_7DAY_TASK_INFO(S_USER_7DAY_TASK_INFO reply)
    {
        // The nodes have to exist before UpdateRewardRedTip writes their values below.
        GameEntry.RedDot.GetOrAddNode(c_TaskDot);
        GameEntry.RedDot.GetOrAddNode(c_ExtraDot);
        IsUnlocked = true;
        FinishTaskCount = reply.FinishTaskCount;
        EndTime = reply.EndTime;
        ProcessIds.Clear();
        ProcessIds.AddRange(reply.ProcessIds);
        ProductIds.Clear();
        ProductIds.AddRange(reply.PurchasedProductList.Select(static id => (int)id));
        SevenDaysTaskDicts.Clear();
        foreach (var day in reply.DayList)
        {
            // A day whose tasks are all claimed keeps its key with an empty list, so it still
            // counts as a day in the checks of Count.
            SevenDaysTaskDicts[day.DayId] = [.. day.DayTaskList.Where(static task => task.Status != TaskState.Claimed)];
        }

        UpdateRewardRedTip();
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.SevenDaysTask);
        // Without any days there is nothing to show. This has to follow UnlockFunction, so that
        // the lock is applied last.
        if (SevenDaysTaskDicts.Count == 0)
        {
            EntranceMgr.Instance.LockEntrance(GameFunctionType.SevenDaysTask, forcedLock: true);
        }
    }

    private void RequestSync(Action? onComplete) =>
        Scope.Ask(
            new C_USER_7DAY_TASK_INFO(),
            (S_USER_7DAY_TASK_INFO reply) =>
            {
                // The new state is stored first, so that the callback and the listeners of the
                // event already read it.
                OnUSER_7DAY_TASK_INFO(reply);
                onComplete?.Invoke();
                GameEntry.Event.Fire(this, TasksCountedEventArgs.Create());
            },
            onComplete
        );

    private void Refresh()
    {
        if (IsUnlocked)
        {
            RequestSync(null);
        }
    }

    private void UpdateRewardRedTip()
    {
        // The keys count from 1 but isDayHaveReward counts from 0 and adds 1 again: key 3 is
        // passed as 2 and looked up as 3.
        bool hasTask = SevenDaysTaskDicts.Keys.Any(day => isDayHaveReward(day - 1));
        // A chest for 10 tasks is claimable at a count of 10 or more, until its id is in
        // ProcessIds.
        bool hasExtra = Tables.DTSevenDaysTotal.DataList.Exists(row => FinishTaskCount >= row.DaysCount && !ProcessIds.Contains(row.ID));
        m_ShowRewardRedTip = hasTask || hasExtra;
        GameEntry.RedDot.ChangeValue(c_TaskDot, hasTask ? 1 : 0);
        GameEntry.RedDot.ChangeValue(c_ExtraDot, hasExtra ? 1 : 0);
    }

    private void Remove(int dayId, int taskId)
    {
        FinishTaskCount++;
        SevenDaysTaskDicts.GetValueOrDefault(dayId)?.RemoveAll(task => task.TaskId == taskId);
        if (Tables.DTTaskDef.GetOrDefault(taskId)?.TaskCondition is { } condition)
        {
            ThinkingAnalyticsMgr.Task_Complete(taskId, condition.Condition);
        }
    }

    /// <summary>
    /// Applies the reply before it updates the red dots, since these are calculated from the
    /// changed lists. Both callbacks after that call complete, and the last one also reports the
    /// function as unlocked.
    /// </summary>
    private void Claim<TReply>(IMessage request, Action<TReply> onReply, Action complete)
        where TReply : IMessage<TReply>, new() =>
        Scope.Claim(
            request,
            (TReply reply) =>
            {
                onReply(reply);
                UpdateRewardRedTip();
            },
            complete,
            () =>
            {
                complete();
                FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.SevenDaysTask, isUnlockEntrance: false);
            }
        );

    private void CheckEnd()
    {
        if (IsUnlocked && TimeUtility.GetClientEpochTimestamp() >= EndTime)
        {
            IsUnlocked = false;
            // With no days left, IsCompleteAllTask is true and Open yields nothing.
            SevenDaysTaskDicts.Clear();
            GameEntry.RedDot.ChangeValue(c_TaskDot, 0);
            GameEntry.RedDot.ChangeValue(c_ExtraDot, 0);
            FunctionUnlockMgr.Instance.LockFunction(GameFunctionType.SevenDaysTask, isLockEntrance: true, forcedLock: true);
        }
    }
}
