using GameExpand;

namespace Vantry.Game;

/// <summary>
/// Tells the owners of tasks when a condition may have changed, in the client or by the server's count. Features register their tasks with
/// <see cref="Owns"/>, and conditions that only they can measure with <see cref="Measures"/>.
/// </summary>
public sealed partial class GameTaskMgr : MonoSingLeton<GameTaskMgr>
{
    private const int c_LastKnownKind = (int)Condition.WorldChat;

    private static readonly SortedDictionary<TaskOwner, (Action<Condition>? Verify, Action<S_TASK_COMPLETED_COUNT> VerifyByServer)> s_Owners = [];
    private bool m_IsListening;

    /// <summary>Registers the tasks of a feature, once for the whole program.</summary>
    /// <param name="verify">
    /// Called when something about a kind of condition has changed. The owner checks its open tasks of that kind with
    /// <see cref="VerifyTask(ConditionParam?, Action{bool, int}?)"/>. Null if the server counts all its tasks.
    /// </param>
    /// <param name="verifyByServer">Called with the counts that the server sends.</param>
    public static void Owns(TaskOwner owner, Action<Condition>? verify, Action<S_TASK_COMPLETED_COUNT> verifyByServer) =>
        s_Owners[owner] = (verify, verifyByServer);

    /// <summary>Starts to listen for changes. Before the end of the login, everything that the player already has would count as a change.</summary>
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
        if (condition is < Condition.Power or > (Condition)c_LastKnownKind or Condition.KitchenLevel or Condition.KitchenLevel1
            or Condition.FoodDevelop or Condition.FinishDailyMission || !Enum.IsDefined(condition))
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
        GameEntry.Event.Fire(this, TasksCountedEventArgs.Create());
    }

    private static void OnGET_TASK_COMPLETED_COUNT(S_TASK_COMPLETED_COUNT_PACKAGE package)
    {
        foreach (var count in package.List)
        {
            if (s_Owners.TryGetValue((TaskOwner)count.Type, out var its))
            {
                Guard.Run((its.VerifyByServer, count), static call => call.VerifyByServer(call.count), $"{(TaskOwner)count.Type}");
            }
            else
            {
                Log.Error($"No feature has registered the tasks of {(TaskOwner)count.Type}, so {count.TaskId} doesn't count.");
            }
        }
        GameEntry.Event.Fire(Instance, TasksCountedEventArgs.Create());
    }
}
