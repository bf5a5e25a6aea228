/*
 * Runs the tasks, total rewards and product packs of a player's first eight days. Of begins the
 * week when the function is open and adds the tasks of each day that has come. IsRunning decides
 * whether tasks and rewards can be claimed and packs offered. When the week ends, the scheduled
 * Settle mails what was earned but not claimed, and marks the week as settled. Days are whole day
 * numbers, and BegunOn is 0 until the week begins.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>The tasks of a player's first week. Each midnight opens another day, and all end after the eighth day.</summary>
internal sealed class TasksFirstWeek : Feature
{
    /// <summary>
    /// Counts the first day as well. A week with BegunOn 100 has its eighth day on 107 and is over
    /// from the start of 108.
    /// </summary>
    private const int c_DaysInAll = 8;

    public TasksFirstWeek()
    {
        OnQuery<C_USER_7DAY_TASK_INFO, S_USER_7DAY_TASK_INFO>(static (player, _) => Describe(player));
        OnCommand<C_GET_USER_7DAY_TASK_REWARD, S_GET_USER_7DAY_TASK_REWARD>(ClaimTask);
        OnCommand<C_GET_USER_7DAY_ALL_TASK_REWARD, S_GET_USER_7DAY_ALL_TASK_REWARD>(ClaimDay);
        OnCommand<C_GET_USER_7DAY_TASK_PROCESS_REWARD, S_GET_USER_7DAY_TASK_PROCESS_REWARD>(ClaimChest);
        AddProducts(ProductType.Normal, IsOffered);
        OnCommand<C_USER_7DAY_TASK_PRODUCT, S_USER_7DAY_TASK_PRODUCT>(Buy);
        // Outside the week the list is empty, so the tasks take no further part in counting,
        // although they stay saved.
        Tasks.AddOwner(TaskOwner.SevenDaysTask, static player => IsRunning(player) ? Of(player).Tasks : []);
        // Settling is due once the eight days are over, for a week that has begun and isn't
        // settled. Settled holds the BegunOn of the settled week instead of a flag, so a week with
        // another first day is settled in its turn.
        Schedule(
            static player =>
                player.Get<FirstWeekData>() is { BegunOn: > 0 } data && data.Settled != data.BegunOn
                    ? player.AdjustDueTime(World.StartOf(data.BegunOn + c_DaysInAll))
                    : 0,
            Settle
        );
    }

    private static S_GET_USER_7DAY_TASK_REWARD ClaimTask(Player player, C_GET_USER_7DAY_TASK_REWARD request)
    {
        Refused.Unless(IsRunning(player), Refusal.NotNow, "The tasks of the first week aren't open to the player, or no longer.");
        // Both the day and the id must match, so the same task id on two days makes two separate
        // tasks.
        var task = Of(player).Tasks.FirstOrDefault(task => task.DayId == request.DayId && task.TaskId == request.TaskId);
        Refused.Unless(
            task is { IsClaimed: false } && Tasks.IsDone(player, task),
            Refusal.NotNow,
            $"Day {request.DayId} has no task {request.TaskId}, it isn't done, or its reward was claimed."
        );
        task!.IsClaimed = true;
        return new S_GET_USER_7DAY_TASK_REWARD
        {
            DayId = task.DayId,
            TaskId = task.TaskId,
            Resource = Tasks.GiveReward(player, task.TaskId),
        };
    }

    private static S_GET_USER_7DAY_TASK_PROCESS_REWARD ClaimChest(Player player, C_GET_USER_7DAY_TASK_PROCESS_REWARD request)
    {
        var data = Of(player);
        var row = World.Tables.DTSevenDaysTotal.GetOrDefault(request.ProcessId);
        // CanClaim counts the claimed tasks of all days together, so tasks that are done but
        // unclaimed don't help.
        Refused.Unless(
            IsRunning(player) && row != null && CanClaim(data, row),
            Refusal.NotNow,
            $"Reward {request.ProcessId} was claimed, needs more claimed tasks, or the week is over."
        );
        data.ClaimedRewards.Add(row!.ID);
        var reply = new S_GET_USER_7DAY_TASK_PROCESS_REWARD { ProcessId = row.ID, Resource = new RESOURCE() };
        row.TotalRewardItem.ForEach(group => player.Give(group, 1, reply.Resource));
        return reply;
    }

    /// <summary>
    /// Once the function is open, Of sets BegunOn if it was 0, so the comparison has a real first
    /// day. Of must not call this method, or the two would call each other without end; it works
    /// out the days itself.
    /// </summary>
    private static bool IsRunning(Player player) =>
        Conditions.IsOpen(player, GameFunctionType.SevenDaysTask) && player.Today < Of(player).BegunOn + c_DaysInAll;

    /// <summary>
    /// Gets the saved data, begins the week if it can begin, and adds the tasks of days that have
    /// come. A player who was away gets the tasks of the missed days at the next call, as long as
    /// the week isn't over.
    /// </summary>
    private static FirstWeekData Of(Player player)
    {
        var data = player.Get<FirstWeekData>();
        // A week that begins after the player's current day began while the clock was ahead.
        if (data.BegunOn > player.Today || data.BegunOn == 0 && Conditions.IsOpen(player, GameFunctionType.SevenDaysTask))
        {
            data.BegunOn = player.Today;
        }

        // The number of days open so far, with the first as 1. With BegunOn 100 it is 1 on day 100
        // and 8 on day 107. From 108 on, or before the week has begun, it is 0, and no day is
        // added.
        int days = data.BegunOn == 0 || player.Today >= data.BegunOn + c_DaysInAll ? 0 : player.Today - data.BegunOn + 1;
        // A row's ID is the number of its day. Rows whose day already has tasks are passed over,
        // which keeps the counts and claims of those tasks.
        foreach (
            var row in World.Tables.DTSevenDaysTask.DataList.Where(row => row.ID <= days && data.Tasks.All(task => task.DayId != row.ID))
        )
        {
            // The tasks of a day count from its beginning, except what can be done only once.
            data.Tasks.AddRange(
                row.DailyTask.Select(id => new TaskData
                {
                    TaskId = id,
                    DayId = row.ID,
                    Count = Tasks.RowOf(id)?.TaskCondition?.Condition is Condition.Stage or Condition.FoodDevelop
                        ? Tasks.CreateTask(player, id).Count
                        : 0,
                })
            );
        }

        return data;
    }

    // Whether a reward for a number of tasks was reached and not claimed.
    private static bool CanClaim(FirstWeekData data, DRSevenDaysTotal row) =>
        !data.ClaimedRewards.Contains(row.ID) && data.Tasks.Count(static task => task.IsClaimed) >= row.DaysCount;

    // Sends what was earned and not claimed.
    private static void Settle(Player player)
    {
        // Reads the saved data without Of, so tasks of days that were never opened for the player
        // aren't added now.
        var data = player.Get<FirstWeekData>();
        data.Settled = data.BegunOn;
        int[] left = Tasks.TakeUnclaimed(player, data.Tasks);
        // Made an array because it is used twice. CanClaim looks at ClaimedRewards, so a query run
        // again while that list grows would not give the same rows.
        DRSevenDaysTotal[] waiting = [.. World.Tables.DTSevenDaysTotal.DataList.Where(row => CanClaim(data, row))];
        Mail.SendUnclaimed(player, LetterId.EventTasks, Mail.GoodsOf([.. left, .. waiting.SelectMany(static row => row.TotalRewardItem)]));
        data.ClaimedRewards.AddRange(waiting.Select(static row => row.ID));
    }

    /// <summary>
    /// After the week the days are left out, but the number of claimed tasks, the claimed rewards
    /// and the bought products are still sent.
    /// </summary>
    private static S_USER_7DAY_TASK_INFO Describe(Player player)
    {
        var data = Of(player);
        var info = new S_USER_7DAY_TASK_INFO
        {
            FinishTaskCount = data.Tasks.Count(static task => task.IsClaimed),
            EndTime = World.StartOf(data.BegunOn + c_DaysInAll),
            ProcessIds = { data.ClaimedRewards },
            PurchasedProductList = { BoughtBy(player) },
        };
        foreach (var day in IsRunning(player) ? data.Tasks.GroupBy(static task => task.DayId) : [])
        {
            // Completed is capped at the goal, so a count of 7 for a goal of 5 is sent as 5.
            info.DayList.Add(
                new S_USER_7DAY_TASK_INFO_DAY
                {
                    DayId = day.Key,
                    DayTaskList =
                    {
                        day.Select(task => new S_USER_7DAY_TASK_INFO_DAY_TASK
                        {
                            TaskId = task.TaskId,
                            ConditionParam = Tasks.GoalOf(task.TaskId),
                            Completed = Math.Min(Tasks.CountOf(player, task), Tasks.GoalOf(task.TaskId)),
                            Status = Tasks.StatusOf(player, task),
                        }),
                    },
                }
            );
        }

        return info;
    }

    /// <summary>
    /// Joins the packs that have a purchase count with those in the saved Products. Union leaves
    /// out duplicates, so a pack known from both is sent once.
    /// </summary>
    private static IEnumerable<uint> BoughtBy(Player player) =>
        World
            .Tables.DTSevenDaysTask.DataList.SelectMany(static row => row.DailyPack)
            .Where(id => Purchases.ShownCountOf(player, World.Tables.DTProduct[id]) > 0)
            .Union(Of(player).Products)
            .Select(static id => (uint)id);

    private static S_GET_USER_7DAY_ALL_TASK_REWARD ClaimDay(Player player, C_GET_USER_7DAY_ALL_TASK_REWARD request)
    {
        Refused.Unless(IsRunning(player), Refusal.NotNow, "The tasks of the first week aren't open to the player, or no longer.");
        // Made an array before anything is marked. As a query it would run again below and find
        // nothing, because the tasks would be claimed by then.
        TaskData[] done = [.. Of(player).Tasks.Where(task => task.DayId == request.DayId && !task.IsClaimed && Tasks.IsDone(player, task))];
        Refused.Unless(done.Length > 0, Refusal.NotNow, $"Day {request.DayId} has no task that is done and not claimed.");
        var reply = new S_GET_USER_7DAY_ALL_TASK_REWARD { DayId = request.DayId, Resource = new RESOURCE() };
        foreach (var task in done)
        {
            task.IsClaimed = true;
            reply.TaskIds.Add(task.TaskId);
        }

        // The rewards go into one shared Resource, so the client gets one reply for the whole day.
        // A task that has no row or no reward adds nothing.
        foreach (int group in done.SelectMany(static task => Tasks.RowOf(task.TaskId)?.TaskReward ?? []))
        {
            player.Give(group, 1, reply.Resource);
        }

        return reply;
    }

    /// <summary>
    /// A pack is offered from the day it belongs to until the week ends, unless it is in Products.
    /// A day counts as open when the player has tasks of it.
    /// </summary>
    private static bool IsOffered(Player player, DRProduct product)
    {
        var data = Of(player);
        return IsRunning(player)
            && !data.Products.Contains(product.ID)
            && World.Tables.DTSevenDaysTask.DataList.Exists(row =>
                row.DailyPack.Contains(product.ID) && data.Tasks.Any(task => task.DayId == row.ID)
            );
    }

    private static S_USER_7DAY_TASK_PRODUCT Buy(Player player, C_USER_7DAY_TASK_PRODUCT request)
    {
        var reply = new S_USER_7DAY_TASK_PRODUCT { ProductId = request.ProductId, Resource = new RESOURCE() };
        Purchases.Buy(player, request.ProductId, 1, reply.Resource);
        // Read after the purchase, so that the list includes the new product.
        reply.PurchasedProductList.AddRange(BoughtBy(player));
        return reply;
    }
}
