/*
 * Builds a player's tasks from the groups of the current run, shows them, and takes claims group
 * by group. Begin puts the tasks into the player's data and stamps each with its group in RowId;
 * GetTasks and the claim command find a group again by that RowId alone. Progress and the claiming
 * itself are left to Tasks and the base class.
 */
using Activity;

namespace Vantry.Server;

/// <summary>A few lists of tasks that are open for some days.</summary>
internal sealed class LimitTasks : TaskEvent<LimitTasksData>
{
    public LimitTasks()
        : base(GameFunctionType.LimitTask, TaskOwner.LimitTask, static data => data.Tasks)
    {
        OnQuery<C_ACTIVITY_LIMITED_TIME_QUALIFY_INFO, S_ACTIVITY_LIMITED_TIME_QUALIFY_INFO>(GetTasks);
        OnCommand<C_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD, S_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD>(
            (player, request) =>
            {
                var reply = new S_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD { TaskGroupId = request.TaskGroupId, Resource = new RESOURCE() };
                // RequireData refuses the claim if the event isn't on. The filter only narrows the
                // tasks to the group that was asked for; Claim decides among them and returns the
                // ids for the reply.
                reply.CompletedTaskIds.AddRange(
                    Claim(player, RequireData(player).Tasks.Where(task => task.RowId == request.TaskGroupId), reply.Resource)
                        .Select(static id => (uint)id)
                );
                return reply;
            }
        );
    }

    /// <summary>
    /// Both times are 0 if RunFor finds no run for the player. Tasks whose group is no longer in
    /// the table are left out.
    /// </summary>
    private S_ACTIVITY_LIMITED_TIME_QUALIFY_INFO GetTasks(Player player, C_ACTIVITY_LIMITED_TIME_QUALIFY_INFO _) =>
        new()
        {
            StartAt = RunFor(player)?.Start ?? 0,
            EndAt = RunFor(player)?.End ?? 0,
            LimitedTimeQualifyTaskInfo =
            {
                (HasBegun(player) ? Known(player.Get<LimitTasksData>()) : [])
                    .GroupBy(static task => task.RowId)
                    .Where(static group => World.Tables.DTLimitTask.GetOrDefault(group.Key) != null)
                    .Select(group => new LIMITED_TIME_QUALIFY_TASK_LIST
                    {
                        TaskGroupId = group.Key,
                        TaskInfo =
                        {
                            group.Select(task => new LIMITED_TIME_QUALIFY_TASK_INFO
                            {
                                TaskId = task.TaskId,
                                Count = Tasks.CountOf(player, task),
                                Status = task.IsClaimed ? 1 : 0,
                            }),
                        },
                    }),
            },
        };

    protected override void Begin(Player player, LimitTasksData data)
    {
        // Needs a run, as Run is used without a check. Tasks that the player can't do at this
        // moment are skipped, so a group may hold fewer tasks than its row names.
        foreach (var group in Run!.RowIds.Select(static id => World.Tables.DTLimitTask[id]))
        {
            data.Tasks.AddRange(
                group
                    .LabelTask.Where(id => Tasks.CanDo(player, id))
                    .Select(id =>
                    {
                        var task = Tasks.CreateTask(player, id);
                        task.RowId = group.ID;
                        return task;
                    })
            );
        }
    }
}
