/*
 * Keeps the dated side of the draws: whether a pool or store is open, which tasks a pool offers,
 * and how the points of one season end. The schedule set up in the constructor runs BeginDay,
 * which clears the daily counts, replaces the tasks of pools whose period has changed, and then
 * calls BeginSeason. NextOf turns the rows of PrizePoolTimes into a run, on which IsOpen, BeginDay
 * and BeginSeason depend. Players read and claim the tasks through the two handlers added here.
 */
using GameExpand;

namespace Vantry.Server;

// What depends on the calendar: pools that are open for a time, daily limits, tasks, and the points of a season.
internal sealed partial class Draws
{
    /// <summary>When an exchange store is open; null if it always is.</summary>
    public static Run? RunOf(DRStoreLabel store) => NextOf(times => times.Store == store.ID);

    private static Run? RunOf(DRPrizePool pool) => NextOf(times => times.Pool == pool.ID);

    /// <summary>
    /// A pool without a run counts as open, so only a run that isn't on closes it.
    /// </summary>
    private static bool IsOpen(DRPrizePool pool) => RunOf(pool) is null or { IsOn: true };

    /// <summary>
    /// Each matching row gives one entry per week, so a row with three weeks offers Calendar.Next
    /// three candidates.
    /// </summary>
    private static Run? NextOf(Func<PrizePoolTimes, bool> matches) =>
        Calendar.Next(
            World
                .Rows<PrizePoolTimes>()
                .Where(matches)
                .SelectMany(static times => times.Weeks.Select(week => (week, times.Day, times.Days, new List<int>())))
        );

    /// <summary>
    /// The dates aren't checked here, so callers must test IsOpen themselves.
    /// </summary>
    private static IEnumerable<PrizePoolPack> PacksOf(DRPrizePool pool) =>
        World.Rows<PrizePoolTimes>().Where(times => times.Pool == pool.ID).SelectMany(static times => times.Packs);

    private static void BeginDay(Player player)
    {
        // The schedule works out the next daily time from this value.
        player.Get<DrawsData>().Day = player.Today;
        int monday = World.StartOf(player.Monday);
        List<TaskData> left = [];
        foreach (var pool in World.Tables.DTPrizePool.DataList)
        {
            var data = PoolDataOf(player, pool);
            var run = RunOf(pool);
            data.Today = 0;
            data.FreeToday = 0;
            // A closed run gives 0, an open run its own start, and a pool without a run the start
            // of this week. So tasks of a permanent pool change weekly, and those of a timed pool
            // with each run.
            int since = run is { IsOn: false } ? 0 : run?.Start ?? monday;
            if (!Run.IsSameStart(data.TasksSince, since))
            {
                data.TasksSince = since;
                // The old tasks are collected before the list is cleared, or they would be lost to
                // SendUnclaimed.
                left.AddRange(data.Tasks);
                data.Tasks.Clear();
                data.Tasks.AddRange((since == 0 ? [] : pool.MissionList).Select(id => new TaskData { TaskId = id, PrizePoolId = pool.ID }));
            }
        }

        Tasks.SendUnclaimed(player, left);
        BeginSeason(player);
    }

    // Points that are left from the last season are replaced by the same number of points for the permanent store.
    private static void BeginSeason(Player player)
    {
        var data = player.Get<DrawsData>();
        int left = player[CurrencyType.PrizeLimit1Points];
        if (
            World.Tables.DTStoreLabel.DataList.Find(static store => store.CurrencyDisplay.Contains((int)CurrencyType.PrizeLimit1Points))
                is not { } store
            || RunOf(store) is not { IsOn: true } run
            || run.HasStart(data.Season)
        )
        {
            return;
        }

        // With no earlier season recorded (0), points are kept. Otherwise 30 left points are
        // taken, and a letter brings 30 normal ones.
        if (data.Season != 0 && left > 0)
        {
            var taken = new RESOURCE();
            player.Pay(CurrencyType.PrizeLimit1Points, left, taken);
            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = taken });
            Mail.Send(player, LetterId.SeasonPoints, [new Goods((int)CurrencyType.PrizeNormalPoints, left)], null, left);
        }

        // Once this start is stored, HasStart ends the method early on later days, so the exchange
        // happens once per season.
        data.Season = run.Start;
    }

    private static void AddTaskHandlers()
    {
        Tasks.AddOwner(TaskOwner.DrawCard, static player => player.Get<DrawsData>().Pools.Values.SelectMany(static data => data.Tasks));
        OnQuery<C_PRIZE_POOL_TASK_DATA, S_PRIZE_POOL_TASK_DATA>(GetPoolTasks, GameFunctionType.DrawCard);
        OnCommand<C_PRIZE_POOL_TASK_FINISH, S_PRIZE_POOL_TASK_FINISH>(ClaimPoolTask, GameFunctionType.DrawCard);
    }

    private static S_PRIZE_POOL_TASK_DATA GetPoolTasks(Player player, C_PRIZE_POOL_TASK_DATA request) =>
        new()
        {
            PrizePoolId = request.PrizePoolId,
            List =
            {
                PoolDataOf(player, Find(request.PrizePoolId))
                    .Tasks.Select(task => new PRIZE_POOL_TASK_INFO
                    {
                        TaskId = task.TaskId,
                        ConditionParam = Tasks.GoalOf(task.TaskId),
                        Completed = Tasks.CountOf(player, task),
                        Status = Tasks.StatusOf(player, task),
                    }),
            },
        };

    private static S_PRIZE_POOL_TASK_FINISH ClaimPoolTask(Player player, C_PRIZE_POOL_TASK_FINISH request)
    {
        var task = PoolDataOf(player, Find(request.PrizePoolId)).Tasks.FirstOrDefault(task => task.TaskId == request.TaskId);
        // An unknown task is null and fails the pattern, so it is refused like a claimed one.
        Refused.Unless(
            task is { IsClaimed: false } && Tasks.IsDone(player, task),
            Refusal.NotNow,
            $"Task {request.TaskId} isn't done, or was claimed."
        );
        task.IsClaimed = true;
        return new S_PRIZE_POOL_TASK_FINISH
        {
            PrizePoolId = request.PrizePoolId,
            TaskId = task.TaskId,
            Resource = Tasks.GiveReward(player, task.TaskId),
        };
    }
}
