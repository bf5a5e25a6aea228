/*
 * Runs goals whose tasks bring points, and pays rewards when the points reach certain numbers. Of
 * is the way in for the handlers: it adds missing goals, updates whether each is won, and fills
 * the open tasks of each kind. Claim pays a task and opens the next one, while ClaimProgress pays
 * the rewards for points. Claimed tasks stay in the goal's list, which is how the code knows which
 * rows were already used.
 */
using Activity;

namespace Vantry.Server;

/// <summary>Two large goals. Their tasks bring points, and points bring rewards. Of each kind of task a few are open at a time.</summary>
internal sealed class TasksGoalPlan : Feature
{
    /// <summary>
    /// Holds for each kind of task in a goal, and counts only unclaimed tasks. A task that is done
    /// but not claimed still takes a place.
    /// </summary>
    private const int c_MaxOpenTasks = 3;

    public TasksGoalPlan()
    {
        OnQuery<C_ACTIVITY_GOAL_PLAN_INFO, S_ACTIVITY_GOAL_PLAN_INFO>(
            static (player, _) => new S_ACTIVITY_GOAL_PLAN_INFO { TagList = { Of(player).Select(goal => Describe(player, goal)) } }
        );
        OnCommand<C_ACTIVITY_GOAL_PLAN_REWARD, S_ACTIVITY_GOAL_PLAN_REWARD>(Claim);
        OnCommand<C_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD, S_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD>(ClaimProgress);
        // Reads the saved goals without Of, so counting opens no tasks.
        Tasks.AddOwner(TaskOwner.GoalPlan, static player => player.Get<GoalPlanData>().Goals.SelectMany(static goal => goal.Tasks));
    }

    /// <summary>
    /// Gives nothing while the function is closed, which makes the claims fail too, but saved goals
    /// are kept. The work is done at the call and not when the result is enumerated.
    /// </summary>
    private static IEnumerable<GoalData> Of(Player player)
    {
        var goals = player.Get<GoalPlanData>().Goals;
        if (!Conditions.IsOpen(player, GameFunctionType.GoalPlan))
        {
            return [];
        }

        // The client identifies a goal by its position in the list, so the order matters.
        foreach (
            var row in World
                .Tables.DTGoalPlanType.DataList.OrderBy(static row => row.TableID)
                .Where(row => goals.All(goal => goal.TableId != row.TableID))
        )
        {
            // Added at the end, so goals that the player already has keep their positions.
            goals.Add(new GoalData { TableId = row.TableID, CreatedAt = World.Now });
        }

        foreach (var goal in goals)
        {
            // Comes before UpdateIsWon, which measures the time from CreatedAt.
            goal.CreatedAt = World.CapAtNow(goal.CreatedAt);
            UpdateIsWon(player, goal);
            foreach (var rows in RowsOf(goal))
            {
                // Ends because each round adds a task for a row that had none, until three are
                // open or no row is left that the player can do.
                while (OpenNextTask(player, goal, rows) != null) { }
            }
        }

        return goals;
    }

    /// <summary>
    /// Once true, IsWon stays true, even if the points fall or the time runs out later. It
    /// therefore has to be checked whenever points may have come in, as in Of and after a claimed
    /// task.
    /// </summary>
    private static void UpdateIsWon(Player player, GoalData goal) =>
        goal.IsWon |=
            World.Tables.DTGoalPlanType.GetOrDefault(goal.TableId) is { } row
            && GoalRules.IsWon(row, player[(CurrencyType)row.TaskPoint], goal.CreatedAt, World.Now);

    /// <summary>
    /// Groups come in the order in which their kinds first appear in the table, and Describe keeps
    /// that order.
    /// </summary>
    private static IEnumerable<IGrouping<int, DRGoalPlanTask>> RowsOf(GoalData goal) =>
        World.Tables.DTGoalPlanTask.DataList.Where(row => row.TableID == goal.TableId).GroupBy(static row => row.TaskType);

    // Opens the next task of a kind that the player can do; null if enough are open.
    private static TaskData? OpenNextTask(Player player, GoalData goal, IEnumerable<DRGoalPlanTask> rows)
    {
        // Takes the lowest Order among rows that have no task yet. With two open and four claimed
        // tasks of a kind, a third is opened from the rows that are left. A row that the player
        // can't do yet is passed over but not lost, because later calls look at it again.
        if (
            goal.Tasks.Count(task => !task.IsClaimed && rows.Any(row => row.ID == task.RowId)) >= c_MaxOpenTasks
            || rows.OrderBy(static row => row.Order)
                .FirstOrDefault(row => goal.Tasks.All(task => task.RowId != row.ID) && Tasks.CanDo(player, row.Task))
                is not { } next
        )
        {
            return null;
        }

        var task = Tasks.CreateTask(player, next.Task);
        // The row id, not the task id, ties a task to its kind and is what the client sends to
        // claim it. Without it the row would look unused and be opened again.
        task.RowId = next.ID;
        goal.Tasks.Add(task);
        return task;
    }

    /// <summary>
    /// Claimed tasks are left out. OrderBy is stable and puts false before true, so kinds that have
    /// tasks keep their order and the empty ones follow.
    /// </summary>
    private static ACTIVITY_GOAL_PLAN_INFO_TAG Describe(Player player, GoalData goal)
    {
        // The client offers the grand prize for some time after CreatedAt. If the player has won it, it must stay on offer.
        var info = new ACTIVITY_GOAL_PLAN_INFO_TAG
        {
            TableId = goal.TableId,
            CreatedAt = goal.IsWon ? World.Now : goal.CreatedAt,
            GetRewards = { goal.ClaimedRewards },
        };
        // The form opens on the first kind, so those without a task come last.
        info.TaskTypeList.AddRange(
            RowsOf(goal)
                .Select(rows => new ACTIVITY_GOAL_PLAN_INFO_TAG_TASK_TYPE
                {
                    TaskType = rows.Key,
                    TaskList =
                    {
                        goal
                            .Tasks.Where(task => !task.IsClaimed && rows.Any(row => row.ID == task.RowId))
                            .Select(task => Describe(player, task)),
                    },
                })
                .OrderBy(static kind => kind.TaskList.Count == 0)
        );
        return info;
    }

    private static ACTIVITY_GOAL_PLAN_INFO_TAG_TASK Describe(Player player, TaskData task) =>
        new()
        {
            TaskId = task.TaskId,
            GoalPlanTaskId = task.RowId,
            Completed = Math.Min(Tasks.CountOf(player, task), Tasks.GoalOf(task.TaskId)),
        };

    private static S_ACTIVITY_GOAL_PLAN_REWARD Claim(Player player, C_ACTIVITY_GOAL_PLAN_REWARD request)
    {
        // Of runs first, so tasks that have just become possible are already open. An unknown id
        // leaves goal and task null, and the check below refuses it.
        var goal = Of(player).FirstOrDefault(goal => goal.Tasks.Any(task => task.RowId == request.GoalPlanTaskId));
        var task = goal?.Tasks.First(task => task.RowId == request.GoalPlanTaskId);
        Refused.Unless(
            task is { IsClaimed: false } && Tasks.IsDone(player, task),
            Refusal.NotNow,
            $"Task {request.GoalPlanTaskId} isn't open, isn't done, or its reward was claimed."
        );
        // Must come before OpenNextTask, which would otherwise still count this task as open and
        // find no free place.
        task!.IsClaimed = true;
        var reply = new S_ACTIVITY_GOAL_PLAN_REWARD { GoalPlanTaskId = task.RowId, Resource = Tasks.GiveReward(player, task.TaskId) };
        // The reward may have brought the points that were missing, so the goal is checked now,
        // while the time still counts.
        UpdateIsWon(player, goal!);
        int type = World.Tables.DTGoalPlanTask[task.RowId].TaskType;
        // Looks only at the kind of the claimed task, where a place has become free. If nothing
        // can be opened, Task stays unset in the reply.
        if (OpenNextTask(player, goal!, RowsOf(goal!).First(rows => rows.Key == type)) is { } next)
        {
            reply.Task = Describe(player, next);
        }

        return reply;
    }

    private static S_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD ClaimProgress(Player player, C_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD request)
    {
        // Of has also just updated IsWon, on which the choice of the grand prize below depends.
        var goal = Of(player).FirstOrDefault(goal => goal.TableId == request.TableId);
        var row = World.Tables.DTGoalPlanType.GetOrDefault(request.TableId);
        // RewardIndex starts at 0 here, so in a list of five rewards the last is 4. An index
        // outside the list gives null and is refused.
        var step = row?.ProgressReward.ElementAtOrDefault(request.RewardIndex);
        // The points are compared and not spent, so one balance can serve several rewards, and
        // they can be claimed in any order.
        Refused.Unless(
            goal != null
                && step != null
                && !goal.ClaimedRewards.Contains(request.RewardIndex)
                && player[(CurrencyType)row!.TaskPoint] >= step.Num,
            Refusal.NotNow,
            $"Reward {request.RewardIndex} of goal {request.TableId} was claimed, or needs more points."
        );
        goal!.ClaimedRewards.Add(request.RewardIndex);
        // A player who has reached the last reward in time gets the grand prize instead.
        bool isGrand = request.RewardIndex == row!.ProgressReward.Count - 1 && goal.IsWon;
        var reply = new S_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD
        {
            TableId = request.TableId,
            RewardIndex = request.RewardIndex,
            Resource = new RESOURCE(),
        };
        // Gives one or the other, never both. A step's Num is the points it needs, and its ID is
        // the reward.
        player.Give(isGrand ? row.GrandPrizeReward : step!.ID, 1, reply.Resource);
        return reply;
    }
}
