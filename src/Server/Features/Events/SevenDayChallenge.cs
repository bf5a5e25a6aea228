/*
 * Opens tasks day by day and rewards each claimed task, and besides that a number of claimed tasks
 * in steps. Begin notes the row of the run and opens the days so far; a schedule calls OpenDays
 * again whenever a further day has come. Row and CurrentDay follow the present run, while
 * UnclaimedSteps uses the row noted in the data, so that Settle still works after the run has
 * changed. Packs are sold through Purchases and become available with their day.
 */
using Activity;

namespace Vantry.Server;

/// <summary>Seven days with their own tasks and packs. A day opens each morning, and its tasks count from then on.</summary>
internal sealed class SevenDayChallenge : TaskEvent<SevenDayChallengeData>
{
    public SevenDayChallenge()
        : base(GameFunctionType.SevenDaysTaskActivity, TaskOwner.SevenDaysTaskActivity, static data => data.Tasks)
    {
        // The last task tells the last day opened, because OpenDays adds days in rising order.
        // This relies on each day having tasks. With no tasks at all the comparison with null is
        // false, and nothing is due.
        Schedule(
            player => HasBegun(player) && player.Get<SevenDayChallengeData>().Tasks.LastOrDefault()?.DayId < CurrentDay ? 1 : 0,
            player => OpenDays(player, player.Get<SevenDayChallengeData>())
        );
        OnQuery<C_ACTIVITY_SEVEN_DAY_TASK_INFO, S_ACTIVITY_SEVEN_DAY_TASK_INFO>((player, _) => Describe(player));
        OnCommand<C_ACTIVITY_SEVEN_DAY_TASK_REWARD, S_ACTIVITY_SEVEN_DAY_TASK_REWARD>(
            (player, request) =>
            {
                var reply = new S_ACTIVITY_SEVEN_DAY_TASK_REWARD
                {
                    DayId = request.DayId,
                    TaskId = request.TaskId,
                    Resource = new RESOURCE(),
                };
                Claim(
                    player,
                    RequireData(player).Tasks.Where(task => task.DayId == request.DayId && task.TaskId == request.TaskId),
                    reply.Resource
                );
                return reply;
            }
        );
        OnCommand<C_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD, S_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD>(
            (player, request) =>
            {
                var reply = new S_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD { DayId = request.DayId, Resource = new RESOURCE() };
                // Takes in all tasks of the day, and the reply names those that Claim returns.
                reply.TaskIds.AddRange(Claim(player, RequireData(player).Tasks.Where(task => task.DayId == request.DayId), reply.Resource));
                return reply;
            }
        );
        OnCommand<C_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD, S_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD>(ClaimStep);
        // A pack can be had from the day it belongs to until the end, as Take covers the present
        // day and those before it.
        AddProducts(
            ProductType.SevenSignPack,
            (player, product) => HasBegun(player) && Row.Days.Take(CurrentDay).Any(day => day.Packs.Contains(product.ID))
        );
        OnCommand<C_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT, S_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT>(BuyPack);
    }

    /// <summary>
    /// A step is known by the number of tasks it asks for, both in the request and in Taken. So two
    /// steps of a row must not ask for the same number.
    /// </summary>
    private S_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD ClaimStep(Player player, C_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD request)
    {
        var data = RequireData(player);
        var step = UnclaimedSteps(data).FirstOrDefault(step => step.Count == request.ProcessId);
        Refused.Unless(step != null, Refusal.NotNow, $"The reward for {request.ProcessId} tasks isn't reached, or was claimed.");
        data.Taken.Add(step!.Count);
        var reply = new S_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD { ProcessId = step.Count, Resource = new RESOURCE() };
        player.Give(step.Thing, step.Number, reply.Resource);
        return reply;
    }

    private S_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT BuyPack(Player player, C_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT request)
    {
        // An unknown product gives null here and is refused as well. Only the type is checked; the
        // rule about the day is the one handed to AddProducts.
        Refused.Unless(
            World.Tables.DTProduct.GetOrDefault(request.ProductId)?.Type == ProductType.SevenSignPack,
            Refusal.Mismatch,
            $"Product {request.ProductId} isn't a pack of this event."
        );
        var reply = new S_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT { ProductId = request.ProductId, Resource = new RESOURCE() };
        Purchases.Buy(player, request.ProductId, 1, reply.Resource);
        reply.PurchasedProductList.AddRange(BoughtBy(player));
        return reply;
    }

    /// <summary>
    /// Needs a run, and follows it: once the next run is the current one, this is its row and no
    /// longer the one the player began with.
    /// </summary>
    private SevenDaysRow Row => World.Rows<SevenDaysRow>().First(row => row.ID == Run!.RowId);

    /// <summary>
    /// Counts from 1 and stops at the last day of the row. Two and a half days after the start, 2 +
    /// 1 gives day 3; exactly one day after it, day 2 begins.
    /// </summary>
    private int CurrentDay => Math.Min(Row.Days.Count, (World.Now - Run!.Start) / World.Day + 1);

    protected override void Begin(Player player, SevenDayChallengeData data)
    {
        // Noted for UnclaimedSteps, which can't rely on Run when an old challenge is settled.
        data.Row = Run!.RowId;
        // The packs of the last challenge can be bought again.
        foreach (int pack in Row.Days.SelectMany(static day => day.Packs))
        {
            player.Get<OrdersData>().Bought.Remove(pack);
        }

        // Whoever begins late gets the tasks of all earlier days at once.
        OpenDays(player, data);
    }

    protected override void Settle(Player player, SevenDayChallengeData data)
    {
        base.Settle(player, data);
        // Steps are worked out only after the base class has settled the tasks, and those that
        // were reached but not claimed go by letter.
        Mail.SendUnclaimed(player, LetterId.EventTasks, UnclaimedSteps(data).Select(static step => new Goods(step.Thing, step.Number)));
    }

    private void OpenDays(Player player, SevenDayChallengeData data)
    {
        // Goes on after the last day opened: with day 2 there and day 4 today, it adds 3 and 4.
        // Without tasks it starts at day 1, and a second call on the same day adds nothing. Days
        // counts from 0, hence the day - 1 below.
        for (int day = (data.Tasks.LastOrDefault()?.DayId ?? 0) + 1; day <= CurrentDay; day++)
        {
            foreach (int id in Row.Days[day - 1].Tasks)
            {
                var task = Tasks.CreateTask(player, id);
                task.DayId = day;
                data.Tasks.Add(task);
            }
        }
    }

    // Steps that were reached but not claimed. They are read from the player's own row, because the next challenge may have another.
    private static IEnumerable<SevenDaysStep> UnclaimedSteps(SevenDayChallengeData data) =>
        World
            .Rows<SevenDaysRow>()
            .Where(row => row.ID == data.Row)
            .SelectMany(static row => row.Steps)
            .Where(step => data.Tasks.Count(static task => task.IsClaimed) >= step.Count && !data.Taken.Contains(step.Count));

    /// <summary>
    /// Looks only at the packs of the present row, so other products bought by the player don't
    /// appear.
    /// </summary>
    private IEnumerable<uint> BoughtBy(Player player) =>
        Row
            .Days.SelectMany(static day => day.Packs)
            .Where(id => Purchases.ShownCountOf(player, World.Tables.DTProduct[id]) > 0)
            .Select(static id => (uint)id);

    private S_ACTIVITY_SEVEN_DAY_TASK_INFO Describe(Player player)
    {
        var reply = new S_ACTIVITY_SEVEN_DAY_TASK_INFO { StartAt = RunFor(player)?.Start ?? 0, EndAt = RunFor(player)?.End ?? 0 };
        // The times are sent even to a player who hasn't begun; the rest needs the player's data.
        if (!HasBegun(player))
        {
            return reply;
        }

        var row = Row;
        var data = player.Get<SevenDayChallengeData>();
        reply.SevenDaySkinType = row.Skin;
        reply.Describe = player.Text(row.Text);
        // Counts claimed tasks, not those merely done, just as UnclaimedSteps does, so the number
        // shown fits the steps.
        reply.FinishTaskCount = data.Tasks.Count(static task => task.IsClaimed);
        reply.ProcessIds.AddRange(data.Taken);
        reply.PurchasedProductList.AddRange(BoughtBy(player));
        reply.CumulativeList.AddRange(
            row.Steps.Select(static step => new ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_LIST
            {
                SevenDayTaskCumulativeDayCount = step.Count,
                SevenDayTaskCumulativeRewardItemId = step.Thing,
                SevenDayTaskCumulativeRewardItemQuantity = step.Number,
            })
        );
        // Days are built from the player's tasks, so a day that hasn't opened isn't in the list.
        // Progress is held at the goal: a count of 8 for a goal of 5 is shown as 5.
        reply.DayList.AddRange(
            Known(data)
                .GroupBy(static task => task.DayId)
                .Select(day => new ACTIVITY_SEVEN_DAY_TASK_LIST
                {
                    DayId = day.Key,
                    DailyPack = { row.Days[day.Key - 1].Packs },
                    Subtitles = { row.Days[day.Key - 1].Rebates },
                    DayTaskList =
                    {
                        day.Select(task => new ACTIVITY_SEVEN_DAY_TASK_ITEM
                        {
                            TaskId = task.TaskId,
                            ConditionParam = Tasks.GoalOf(task.TaskId),
                            Completed = Math.Min(Tasks.CountOf(player, task), Tasks.GoalOf(task.TaskId)),
                            Status = Tasks.StatusOf(player, task),
                        }),
                    },
                })
        );
        return reply;
    }
}
