using Google.Protobuf.Collections;

namespace Vantry.Server;

/// <summary>An event with tasks, which count from its beginning on. What was done and not claimed comes by letter.</summary>
/// <param name="type">Its number in the message that tells of tasks.</param>
internal abstract class TaskEvent<T> : Event<T> where T : class, IMessage<T>, new()
{
    protected const int c_Letter = 61;
    private readonly Func<T, RepeatedField<TaskData>> m_TasksOf;

    protected TaskEvent(GameFunctionType kind, int type, Func<T, RepeatedField<TaskData>> tasksOf) : base(kind)
    {
        m_TasksOf = tasksOf;
        Due(player => IsOn(player) && player.PeriodOf<T>()?.Start != Run!.Start ? 1 : 0, player => Begin(player, Of(player)));
        Tasks.Counts(type, player => HasBegun(player) ? tasksOf(player.Of<T>()) : []);
    }

    protected bool HasBegun(Player player) => IsOn(player) && player.PeriodOf<T>()?.Start == Run!.Start;

    /// <summary>Sets the tasks.</summary>
    protected abstract void Begin(Player player, T data);

    /// <summary>Pays everything that is done, or refuses.</summary>
    protected static IEnumerable<int> Claim(Player player, IEnumerable<TaskData> tasks, RESOURCE resource)
    {
        TaskData[] done = [.. Done(player, tasks)];
        Refused.Unless(done.Length > 0, Refused.NotNow, "Nothing is done yet.");
        foreach (var task in done)
        {
            task.IsClaimed = true;
            Tasks.RowOf(task.TaskId)!.TaskReward.ForEach(group => player.Give(group, 1, resource));
        }
        return done.Select(static task => task.TaskId);
    }

    /// <summary>What is sent is claimed by that.</summary>
    protected override void Settle(Player player, T data)
    {
        TaskData[] done = [.. Done(player, m_TasksOf(data))];
        Mail.SendLeft(player, c_Letter, Mail.GoodsOf([.. done.SelectMany(static task => Tasks.RowOf(task.TaskId)!.TaskReward)]));
        Array.ForEach(done, static task => task.IsClaimed = true);
    }

    private static IEnumerable<TaskData> Done(Player player, IEnumerable<TaskData> tasks) =>
        tasks.Where(task => !task.IsClaimed && Tasks.RowOf(task.TaskId) != null && Tasks.IsDone(player, task));
}
