/*
 * Gives the player the daily tasks, their rewards and one extra reward for claiming enough of
 * them. The handlers and the task owner all reach the data through Of, which starts a new list
 * when the saved day is over. No other code here resets the day, so a handler that read the saved
 * data directly could work with yesterday's tasks.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>The daily tasks. All are sent every day, because the client takes missing ones for claimed.</summary>
internal sealed class TasksDaily : Feature
{
    public TasksDaily()
    {
        OnQuery<C_DAY_TASK_INFO, S_DAY_TASK_INFO>(GetDailyTasks);
        OnCommand<C_GET_DAY_TASK_REWARD, S_GET_DAY_TASK_REWARD>(ClaimDailyTask, GameFunctionType.DailyTask);
        OnCommand<C_GET_DAY_TASK_PROGRESS_REWARD, S_GET_DAY_TASK_PROGRESS_REWARD>(ClaimDailyChest, GameFunctionType.DailyTask);
        Tasks.AddOwner(TaskOwner.DailyTask, static player => Of(player).Tasks);
    }

    private static S_GET_DAY_TASK_REWARD ClaimDailyTask(Player player, C_GET_DAY_TASK_REWARD request)
    {
        // A task that was done yesterday isn't found in the same state today, because Of has
        // already replaced the list. An unknown id gives null, which the check below refuses.
        var task = Of(player).Tasks.FirstOrDefault(task => task.TaskId == request.TaskId);
        Refused.Unless(
            task is { IsClaimed: false } && Tasks.IsDone(player, task),
            Refusal.NotNow,
            $"Task {request.TaskId} isn't one of today's, isn't done, or its reward was claimed."
        );
        // Marked before the deed is reported and the reward given, so that whatever follows
        // already sees the task as claimed.
        task!.IsClaimed = true;
        player.ReportDeed(Condition.FinishDailyMission, task.TaskId);
        return new S_GET_DAY_TASK_REWARD { TaskId = task.TaskId, Resource = Tasks.GiveReward(player, task.TaskId) };
    }

    private static S_GET_DAY_TASK_PROGRESS_REWARD ClaimDailyChest(Player player, C_GET_DAY_TASK_PROGRESS_REWARD _)
    {
        var data = Of(player);
        var constants = World.Tables.DTGlobalConstant.Data;
        // Counts claimed tasks, not done ones. With a DailyMissionCount of 5, five done tasks of
        // which four are claimed aren't enough.
        Refused.Unless(
            !data.IsExtraClaimed && data.Tasks.Count(static task => task.IsClaimed) >= constants.DailyMissionCount,
            Refusal.NotNow,
            $"The extra reward needs {constants.DailyMissionCount} claimed tasks, and is given once a day."
        );
        data.IsExtraClaimed = true;
        var reply = new S_GET_DAY_TASK_PROGRESS_REWARD { Resource = new RESOURCE() };
        player.Give(constants.DailyMissionReward, 1, reply.Resource);
        return reply;
    }

    /// <summary>
    /// Status and Completed are worked out at each request and not saved. The next refresh is taken
    /// from the day that Of has saved, so it belongs to the list that is sent.
    /// </summary>
    private static S_DAY_TASK_INFO GetDailyTasks(Player player, C_DAY_TASK_INFO _) =>
        new()
        {
            DayTaskList =
            {
                Of(player)
                    .Tasks.Select(task => new DAY_TASK
                    {
                        TaskId = task.TaskId,
                        ConditionParam = Tasks.GoalOf(task.TaskId),
                        Completed = Tasks.CountOf(player, task),
                        Status = Tasks.StatusOf(player, task),
                    }),
            },
            ExtraRewardStatus = Of(player).IsExtraClaimed ? 1 : 0,
            NextRefreshAt = player.NextDailyTime(Of(player).Day),
        };

    private static DailyTasksData Of(Player player)
    {
        var data = player.Get<DailyTasksData>();
        // Clearing drops the old tasks with their counts and claims, and nothing is given here for
        // those done but unclaimed. Day and IsExtraClaimed must change together with the list, or
        // the list would be cleared again at the next call or the extra reward would stay closed.
        if (player.IsDayOver(data.Day))
        {
            data.Day = player.Today;
            data.IsExtraClaimed = false;
            data.Tasks.Clear();
            data.Tasks.AddRange(World.Tables.DTDailyMission.DataList.Select(static row => new TaskData { TaskId = row.DailyMission }));
        }

        return data;
    }
}
