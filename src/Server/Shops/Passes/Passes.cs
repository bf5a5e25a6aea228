using Activity;

namespace Vantry.Server;

/// <summary>What the passes have in common: a road of gifts, one side for everybody and one for those who bought it, and tasks that lead along it.</summary>
internal static class Passes
{
    private const int c_Letter = 41, c_Open = 1, c_Claimed = 2;

    /// <param name="At">What a level gives, on one side or on the other.</param>
    public delegate IEnumerable<Goods> Road(int level, bool isPaid);

    /// <summary>Everything that was reached and not taken; from now on it is.</summary>
    public static Goods[] Take(PassData pass, Road road)
    {
        Goods[] gifts = [.. Between(pass.FreeTaken, false), .. pass.Tier > PassRules.Free ? Between(pass.PaidTaken, true) : []];
        (pass.FreeTaken, pass.PaidTaken) = (pass.Level, pass.Tier > PassRules.Free ? pass.Level : pass.PaidTaken);
        return gifts;

        IEnumerable<Goods> Between(int taken, bool isPaid) => Enumerable.Range(taken + 1, Math.Max(0, pass.Level - taken)).SelectMany(level => road(level, isPaid));
    }

    public static RESOURCE Claim(Player player, PassData pass, Road road)
    {
        var gifts = Take(pass, road);
        Refused.Unless(gifts.Length > 0, Refused.NotNow, "The pass has nothing to give now.");
        var resource = new RESOURCE();
        foreach (var gift in gifts)
        {
            player.Give(gift.ID, gift.Count, resource);
        }
        return resource;
    }

    /// <summary>The road ends here: steps of tasks that are done still count, and what lies on it comes by letter.</summary>
    /// <param name="products">What its tiers cost. Paid is paid, even if it hasn't arrived yet.</param>
    public static void Settle(Player player, PassData pass, IEnumerable<TaskData> tasks, CurrencyType steps, Road road, int top, int[] products, string name)
    {
        Walk(player, pass, tasks, steps, top);
        pass.Tier = Math.Max(pass.Tier, IsOnItsWay(player, products) ? PassRules.Paid : PassRules.Free);
        Mail.SendLeft(player, c_Letter, Take(pass, road), null, player.Say(name));
    }

    /// <summary>Steps of tasks that are done and weren't claimed in time.</summary>
    public static void Walk(Player player, PassData pass, IEnumerable<TaskData> tasks, CurrencyType steps, int top)
    {
        TaskData[] done = [.. tasks.Where(task => !task.IsClaimed && Tasks.IsDone(player, task))];
        (pass.Level, pass.Exp) = PassRules.Walk(World.Tables, pass.Level, pass.Exp, done.SelectMany(static task => Tasks.RowOf(task.TaskId)!.TaskReward)
            .SelectMany(static group => World.Tables.DTRewardGroup[group].RewardList).SelectMany(static draw => draw).Where(gift => gift.ID == (int)steps).Sum(static gift => gift.Num), top);
    }

    /// <param name="products">The pass, the same in gold, and what lies between the two.</param>
    public static bool IsOffered(Player player, PassData pass, int[] products, int product) => !IsOnItsWay(player, products) && Array.IndexOf(products, product) switch
    {
        0 or 1 => pass.Tier == PassRules.Free,
        2 => pass.Tier == PassRules.Paid,
        _ => false
    };

    public static void Raise(PassData pass, int[] products, int product)
    {
        pass.Tier = Math.Max(pass.Tier, product == products[0] ? PassRules.Paid : PassRules.Luxury);
        pass.Exp = product == products[0] ? pass.Exp : 0;
    }

    /// <summary>The tasks that can be done now: each after the one before it, and none whose part of the game is closed.</summary>
    /// <param name="rows">All of them, each with the one before it, or 0.</param>
    public static IEnumerable<TaskData> Shown(Player player, PassData pass, IEnumerable<(int Task, int Front)> rows) =>
        from row in rows
        where row.Front == 0 || pass.Tasks.Any(task => task.TaskId == row.Front && task.IsClaimed)
        let task = pass.Tasks.FirstOrDefault(task => task.TaskId == row.Task)
        where task != null && Tasks.CanDo(player, task.TaskId)
        select task;

    public static IEnumerable<ACTIVITY_BP_TASK> Describe(Player player, IEnumerable<TaskData> tasks) => tasks.Select(task => new ACTIVITY_BP_TASK
    {
        TaskId = task.TaskId, Completed = Math.Min(Tasks.GoalOf(task.TaskId), Tasks.CountOf(player, task)), Status = task.IsClaimed ? c_Claimed : c_Open
    });

    /// <summary>Pays all that are done.</summary>
    public static S_ACTIVITY_BP_GET_TASK_REWARD Claim(Player player, C_ACTIVITY_BP_GET_TASK_REWARD request, PassData pass, IEnumerable<TaskData> tasks)
    {
        TaskData[] done = [.. tasks.Where(task => !task.IsClaimed && Tasks.IsDone(player, task))];
        Refused.Unless(done.Length > 0, Refused.NotNow, "No task is done.");
        var reply = new S_ACTIVITY_BP_GET_TASK_REWARD { BpType = request.BpType, TaskType = request.TaskType, Resource = new RESOURCE() };
        foreach (var task in done)
        {
            task.IsClaimed = true;
            reply.TaskIds.Add(task.TaskId);
            Tasks.RowOf(task.TaskId)!.TaskReward.ForEach(group => player.Give(group, 1, reply.Resource));
        }
        (reply.Level, reply.BpExp) = (pass.Level, pass.Exp);
        return reply;
    }

    /// <summary>One of them is paid and hasn't arrived: another would be paid for nothing.</summary>
    public static bool IsOnItsWay(Player player, int[] products) =>
        player.Of<OrdersData>().Orders.Any(order => order.IsPaid && order.Delivery.IsEmpty && products.Contains(order.ProductId));
}
