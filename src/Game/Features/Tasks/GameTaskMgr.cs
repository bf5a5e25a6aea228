using GameExpand;

namespace Vantry.Game;

/// <summary>
/// Tells the owners of tasks when a condition may have changed, in the client or by the server's count. Features register their tasks with
/// <see cref="AddOwner"/>, and conditions that only they can measure with <see cref="AddMeasure"/>.
/// </summary>
public sealed partial class GameTaskMgr : MonoSingLeton<GameTaskMgr>
{
    private const int c_LastKnownKind = (int)Condition.WorldChat;

    private static readonly SortedDictionary<
        TaskOwner,
        (Action<Condition>? Verify, Action<S_TASK_COMPLETED_COUNT> VerifyByServer)
    > s_Owners = [];
    private bool m_IsListening;

    /// <summary>Announces the tasks of a feature, once for the whole program.</summary>
    /// <param name="open">The ids of its current tasks.</param>
    /// <param name="count">Takes the new count of a task, whether it was measured here or sent by the server.</param>
    public static void AddOwner(TaskOwner owner, Func<IEnumerable<int>> open, Action<int, int> count) =>
        AddOwner(owner, () => open().Select(static id => (ConditionOf(id), id)), static sent => sent.TaskId, count);

    /// <summary>The same for tasks that have more than an id, or a condition that isn't in the table of tasks.</summary>
    /// <param name="named">Which task the server means.</param>
    public static void AddOwner<TTask>(
        TaskOwner owner,
        Func<IEnumerable<(ConditionParam? Asked, TTask Task)>> open,
        Func<S_TASK_COMPLETED_COUNT, TTask> named,
        Action<TTask, int> count
    ) =>
        AddOwner(
            owner,
            sent => count(named(sent), sent.Count),
            kind =>
            {
                foreach (var (asked, task) in open().Where(each => each.Asked?.Condition == kind).ToArray())
                {
                    Instance.VerifyTask(asked, (_, number) => count(task, number));
                }
            }
        );

    /// <summary>The same for tasks that only the server counts, or that aren't counted but met.</summary>
    /// <param name="verify">Called when something about a kind of condition has changed.</param>
    public static void AddOwner(TaskOwner owner, Action<S_TASK_COMPLETED_COUNT> verifyByServer, Action<Condition>? verify = null) =>
        s_Owners[owner] = (verify, verifyByServer);

    public static ConditionParam? ConditionOf(int taskId) => GameEntry.ConfigTable.Tables.DTTaskDef.GetOrDefault(taskId)?.TaskCondition;

    /// <summary>Measures the tasks of one owner anew.</summary>
    public static void Verify(TaskOwner owner, Condition kind) => s_Owners[owner].Verify?.Invoke(kind);

    /// <summary>
    /// Starts to listen for changes. Before the end of the login, everything that the player already has would count as a change.
    /// </summary>
    public void EnableTaskListener()
    {
        if (!m_IsListening)
        {
            m_IsListening = true;
            Scope.Handle<S_TASK_COMPLETED_COUNT_PACKAGE>(OnGET_TASK_COMPLETED_COUNT);
            Scope.Subscribe<GameTaskEventArgs>(VerifyTask);
        }
    }

    /// <summary>Whether only the server counts this condition.</summary>
    public bool GetConditionIsServer(Condition condition)
    {
        if (
            condition
                is < Condition.Power
                    or > (Condition)c_LastKnownKind
                    or Condition.KitchenLevel
                    or Condition.KitchenLevel1
                    or Condition.FoodDevelop
                    or Condition.FinishDailyMission
            || !Enum.IsDefined(condition)
        )
        {
            Log.Error("任务逻辑未处理");
        }

        return !TaskRules.IsState(condition);
    }

    private void VerifyTask(GameTaskEventArgs e)
    {
        if (GetConditionIsServer(e.ConditionType))
        {
            // The server sends the count of this condition.
            Log.Info($"Test 在服务器接收处处理 {e.ConditionType}");
            return;
        }

        // On a friend's map the items are the friend's, and in a stage only a few elves are present, so neither counts.
        if (e.ConditionType is Condition.Have or Condition.HaveHealedLand or Condition.LandUnlock && !MapMgr.Instance.IsInSelfMap)
        {
            return;
        }

        foreach (var (owner, (verify, _)) in s_Owners)
        {
            if (verify != null)
            {
                Guard.Run((verify, e.ConditionType), static call => call.verify(call.ConditionType), $"{owner}");
            }
        }

        EndHintsWhenDone(e.ConditionType);
        GameEntry.Event.Fire(this, TasksCountedEventArgs.Create());
    }

    private static void OnGET_TASK_COMPLETED_COUNT(S_TASK_COMPLETED_COUNT_PACKAGE package)
    {
        foreach (var count in package.List)
        {
            if (s_Owners.TryGetValue((TaskOwner)count.Type, out var owner))
            {
                Guard.Run((owner.VerifyByServer, count), static call => call.VerifyByServer(call.count), $"{(TaskOwner)count.Type}");
            }
            else
            {
                Log.Error($"No feature has registered the tasks of {(TaskOwner)count.Type}, so {count.TaskId} doesn't count.");
            }

            Instance.EndHintsWhenDone(count);
        }

        GameEntry.Event.Fire(Instance, TasksCountedEventArgs.Create());
    }
}
