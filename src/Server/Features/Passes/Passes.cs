using Activity;

namespace Vantry.Server;

/// <summary>What both passes have in common: levels with free and paid rewards, and tasks that raise the level.</summary>
internal static class Passes
{
    /// <summary>What a level gives, as its free or paid reward.</summary>
    public delegate IEnumerable<Goods> LevelRewards(int level, bool isPaid);

    /// <summary>Marks all rewards that were reached as claimed, and returns those that weren't before.</summary>
    public static Goods[] Take(PassData pass, LevelRewards road)
    {
        Goods[] gifts =
        [
            .. Between(pass.FreeTaken, isPaid: false),
            .. pass.Tier > PassRules.Free ? Between(pass.PaidTaken, isPaid: true) : [],
        ];
        pass.FreeTaken = pass.Level;
        pass.PaidTaken = pass.Tier > PassRules.Free ? pass.Level : pass.PaidTaken;
        return gifts;

        IEnumerable<Goods> Between(int taken, bool isPaid) =>
            Enumerable.Range(taken + 1, Math.Max(0, pass.Level - taken)).SelectMany(level => road(level, isPaid));
    }

    public static RESOURCE Claim(Player player, PassData pass, LevelRewards road)
    {
        var gifts = Take(pass, road);
        Refused.Unless(gifts.Length > 0, Refusal.NotNow, "All rewards of the levels that the player has reached were claimed.");
        var resource = new RESOURCE();
        foreach (var gift in gifts)
        {
            player.Give(gift.ID, gift.Count, resource);
        }

        return resource;
    }

    /// <summary>Ends a pass: tasks that are done still raise its level, and rewards that weren't claimed are sent by letter.</summary>
    /// <param name="steps">The currency in which tasks raise the level.</param>
    /// <param name="top">The highest level.</param>
    /// <param name="products">The products that sell this pass. If one is paid but not delivered yet, the player gets the paid rewards too.</param>
    /// <param name="name">The term of the pass's name, for the letter.</param>
    public static void Settle(
        Player player,
        PassData pass,
        IEnumerable<TaskData> tasks,
        CurrencyType steps,
        LevelRewards road,
        int top,
        int[] products,
        string name
    )
    {
        AddUnclaimedSteps(player, pass, tasks, steps, top);
        pass.Tier = Math.Max(pass.Tier, HasUndelivered(player, products) ? PassRules.Paid : PassRules.Free);
        Mail.SendUnclaimed(player, LetterId.PassOver, Take(pass, road), null, name);
    }

    /// <summary>Adds the steps of tasks that are done but weren't claimed, and marks them as claimed.</summary>
    /// <param name="tasks">The tasks that can be done now. They are asked for one by one, because each may lead to the next.</param>
    public static void AddUnclaimedSteps(Player player, PassData pass, IEnumerable<TaskData> tasks, CurrencyType steps, int top)
    {
        int sum = 0;
        foreach (var task in tasks.Where(task => !task.IsClaimed && Tasks.IsDone(player, task)))
        {
            task.IsClaimed = true;
            sum += Tasks
                .RowOf(task.TaskId)!
                .TaskReward.SelectMany(static group => World.Tables.DTRewardGroup[group].RewardList)
                .SelectMany(static draw => draw)
                .Where(gift => gift.ID == (int)steps)
                .Sum(static gift => gift.Num);
        }

        (pass.Level, pass.Exp) = PassRules.AddSteps(World.Tables, pass.Level, pass.Exp, sum, top);
    }

    /// <param name="products">The pass, the luxury pass, and the upgrade from the first to the second.</param>
    public static bool IsOffered(Player player, PassData pass, int[] products, int product) =>
        !HasUndelivered(player, products)
        && Array.IndexOf(products, product) switch
        {
            0 or 1 => pass.Tier == PassRules.Free,
            2 => pass.Tier == PassRules.Paid,
            _ => false,
        };

    public static void UpgradeTier(PassData pass, int[] products, int product) =>
        pass.Tier = Math.Max(pass.Tier, product == products[0] ? PassRules.Paid : PassRules.Luxury);

    /// <summary>The tasks that can be done now: the one before is claimed, and their feature is open to the player.</summary>
    /// <param name="rows">All tasks of the pass, each with the one before it, or 0.</param>
    public static IEnumerable<TaskData> AvailableTasks(Player player, PassData pass, IEnumerable<(int Task, int Front)> rows) =>
        from row in rows
        where row.Front == 0 || pass.Tasks.Any(task => task.TaskId == row.Front && task.IsClaimed)
        let task = pass.Tasks.FirstOrDefault(task => task.TaskId == row.Task)
        where task != null && Tasks.CanDo(player, task.TaskId)
        select task;

    public static IEnumerable<ACTIVITY_BP_TASK> Describe(Player player, IEnumerable<TaskData> tasks) =>
        tasks.Select(task => new ACTIVITY_BP_TASK
        {
            TaskId = task.TaskId,
            Completed = Math.Min(Tasks.GoalOf(task.TaskId), Tasks.CountOf(player, task)),
            Status = task.IsClaimed ? PassTaskState.Claimed : PassTaskState.Open,
        });

    /// <summary>Gives the rewards of all tasks that are done.</summary>
    public static S_ACTIVITY_BP_GET_TASK_REWARD Claim(
        Player player,
        C_ACTIVITY_BP_GET_TASK_REWARD request,
        PassData pass,
        IEnumerable<TaskData> tasks
    )
    {
        TaskData[] done = [.. tasks.Where(task => !task.IsClaimed && Tasks.IsDone(player, task))];
        Refused.Unless(done.Length > 0, Refusal.NotNow, "The player has done none of the pass's open tasks.");
        var reply = new S_ACTIVITY_BP_GET_TASK_REWARD
        {
            BpType = request.BpType,
            TaskType = request.TaskType,
            Resource = new RESOURCE(),
        };
        foreach (var task in done)
        {
            task.IsClaimed = true;
            reply.TaskIds.Add(task.TaskId);
            Tasks.RowOf(task.TaskId)!.TaskReward.ForEach(group => player.Give(group, 1, reply.Resource));
        }

        reply.Level = pass.Level;
        reply.BpExp = pass.Exp;
        return reply;
    }

    /// <summary>Whether one of the products is paid but not delivered yet. Then the player can't buy another.</summary>
    public static bool HasUndelivered(Player player, int[] products) =>
        player.Get<OrdersData>().Orders.Any(order => order.IsPaid && order.Delivery.IsEmpty && products.Contains(order.ProductId));
}
