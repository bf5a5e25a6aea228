using Google.Protobuf.Collections;

namespace Vantry.Server;

/// <summary>An event with tasks, which count from its beginning. Rewards of tasks that are done and not claimed are sent by letter at the end.</summary>
internal abstract class TaskEvent<T> : Event<T>
    where T : class, IMessage<T>, new()
{
    private readonly Func<T, RepeatedField<TaskData>> m_TasksOf;

    protected TaskEvent(GameFunctionType kind, TaskOwner owner, Func<T, RepeatedField<TaskData>> tasksOf)
        : base(kind)
    {
        m_TasksOf = tasksOf;
        Schedule(player => IsOn(player) && !player.HasDataFrom<T>(Run) ? 1 : 0, player => Begin(player, RequireData(player)));
        Tasks.AddOwner(owner, player => HasBegun(player) ? tasksOf(player.Get<T>()) : []);
    }

    protected bool HasBegun(Player player) => IsOn(player) && player.HasDataFrom<T>(Run);

    /// <summary>The tasks that the client can show. An update may have removed some during the event.</summary>
    protected IEnumerable<TaskData> Known(T data) => m_TasksOf(data).Where(static task => Tasks.RowOf(task.TaskId) != null);

    /// <summary>Sets the tasks of a new run.</summary>
    protected abstract void Begin(Player player, T data);

    /// <summary>Gives the rewards of all tasks that are done, or refuses if there are none.</summary>
    protected static IEnumerable<int> Claim(Player player, IEnumerable<TaskData> tasks, RESOURCE resource)
    {
        TaskData[] done = [.. Done(player, tasks)];
        Refused.Unless(done.Length > 0, Refusal.NotNow, "No task is done, or all were claimed.");
        foreach (var task in done)
        {
            task.IsClaimed = true;
            Tasks.RowOf(task.TaskId)!.TaskReward.ForEach(group => player.Give(group, 1, resource));
        }

        return done.Select(static task => task.TaskId);
    }

    protected override void Settle(Player player, T data) => Tasks.SendUnclaimed(player, m_TasksOf(data));

    private static IEnumerable<TaskData> Done(Player player, IEnumerable<TaskData> tasks) =>
        tasks.Where(task => !task.IsClaimed && Tasks.IsDone(player, task));
}
