/*
 * Runs the season's pass through handlers that the constructor registers for queries, claims, the
 * shop, purchases, tasks and the daily schedule. They share the player's SeasonData, which
 * RequireData prepares on first use by storing the season's ID and a new PassData. Levels rise
 * when BPExp is given, or when unclaimed tasks are counted at a day's start or at the end.
 * SeasonOf, ProductsOf, LevelRewardsOf and TasksOf turn the stored season and the tables into the
 * arguments of Passes, which holds the rules for claiming, offering and settling.
 */
using Activity;

namespace Vantry.Server;

/// <summary>The pass of a season: four weeks of tasks, levels with rewards, and a shop for the coins among them.</summary>
internal sealed partial class SeasonPass : Event<SeasonData>
{
    public SeasonPass()
        : base(GameFunctionType.BattlePass)
    {
        OnQuery<C_ACTIVITY_BP_INFO, S_ACTIVITY_BP_INFO>(
            (player, _) => new S_ACTIVITY_BP_INFO { Bp1 = IsOn(player) ? Describe(player, RequireData(player)) : null }
        );
        OnCommand<C_ACTIVITY_BP_GET_REWARD, S_ACTIVITY_BP_GET_REWARD>(
            (player, _) =>
            {
                var data = RequireData(player);
                // Must come before the reply is built: Claim moves FreeTaken and PaidTaken up to
                // the reached level, and the reply reports the new values.
                var resource = Passes.Claim(player, data.Pass, LevelRewardsOf(data));
                return new S_ACTIVITY_BP_GET_REWARD
                {
                    Resource = resource,
                    GetFreeRewardLevel = data.Pass.FreeTaken,
                    GetPayRewardLevel = data.Pass.PaidTaken,
                };
            }
        );
        // Both passes share this request. A BpType of Newcomer goes to the other pass, and any
        // other value is handled as the season's.
        OnCommand<C_ACTIVITY_BP_GET_TASK_REWARD, S_ACTIVITY_BP_GET_TASK_REWARD>(
            (player, request) =>
                request.BpType == PassRules.Newcomer
                    ? NewcomerPass.ClaimTasks(player, request)
                    : Passes.Claim(player, request, RequireData(player).Pass, TasksOf(player, RequireData(player), request.TaskType))
        );
        OnCommand<C_ACTIVITY_BP_SHOP_BUY, S_ACTIVITY_BP_SHOP_BUY>(Exchange);
        // Claimed task rewards reach the level through this handler, by way of player.Give. That
        // is why Passes.Claim reads level and steps only after giving.
        OnGive(
            CurrencyType.BPExp,
            (player, id, count, resource) =>
            {
                if (IsOn(player))
                {
                    var pass = RequireData(player).Pass;
                    (pass.Level, pass.Exp) = PassRules.AddSteps(World.Tables, pass.Level, pass.Exp, count, MaxLevel);
                }

                // The currency is booked and reported even when no season is on; only the level
                // depends on IsOn.
                player[(CurrencyType)id] += count;
                resource.ChangeProps.Add(new PROP { PropId = id, Quantity = count });
            }
        );
        AddProducts(
            ProductType.BPPack,
            (player, product) =>
                IsOn(player) && Passes.IsOffered(player, RequireData(player).Pass, ProductsOf(RequireData(player)), product.ID),
            (player, product, _) =>
            {
                // If the pass is delivered after its season, Passes.Settle has already sent the rewards.
                if (IsOn(player) && ProductsOf(RequireData(player)).Contains(product.ID))
                {
                    Passes.UpgradeTier(RequireData(player).Pass, ProductsOf(RequireData(player)), product.ID);
                }
            }
        );
        AddProducts(
            ProductType.BPShopPack,
            (player, product) => IsOn(player) && SeasonOf(RequireData(player)).Packs.Exists(pack => pack.Product == product.ID)
        );
        // Without a period the comparison with null is false, so the player has no tasks here,
        // just as after the period's end.
        Tasks.AddOwner(
            TaskOwner.BattlePass,
            static player => player.PeriodOf<SeasonData>()?.End > World.Now ? player.Get<SeasonData>().Pass.Tasks : []
        );

        // Begins each day of a season at midnight. The first one also begins the season.
        Schedule(NextDayOf, player => BeginDay(player, RequireData(player)));
    }

    /// <summary>
    /// Each entry in a season's Weeks becomes a candidate run of its own with the same day, length
    /// and season ID. Two seasons with three and one weeks give four candidates.
    /// </summary>
    protected override Run? Run =>
        Calendar.Next(
            World
                .Rows<Season>()
                .SelectMany(static season => season.Weeks.Select(week => (week, season.Day, season.Days, new List<int> { season.ID })))
        );

    /// <summary>
    /// One more than there are rows, for the level that is paid from the season's Last: 49 rows
    /// make 50 levels. LevelRewardsOf relies on the rows being numbered from 1 without gaps, as any
    /// level without a row gets the Last rewards.
    /// </summary>
    private static int MaxLevel => World.Rows<SeasonLevel>().Count + 1;

    protected override void Settle(Player player, SeasonData data)
    {
        // Pass is null if RequireData never ran for this data, and then there is nothing to
        // settle.
        if (data.Pass != null)
        {
            // The task list is lazy, so claiming a task can open a later row while the list is
            // being read. If row 11 has front task 10 and follows it, both are counted in one
            // pass.
            Passes.Settle(
                player,
                data.Pass,
                TasksOf(player, data, PassRules.Daily).Concat(TasksOf(player, data, PassRules.Challenge)),
                CurrencyType.BPExp,
                LevelRewardsOf(data),
                MaxLevel,
                ProductsOf(data),
                SeasonOf(data).KeyTitle[0]
            );
        }
    }

    /// <summary>
    /// Hides the base method so that callers in this class get a Pass that isn't null. The first
    /// call for new data needs a current Run. The season's ID is stored because Run is worked out
    /// anew on each access and may name another season by the time this one is settled.
    /// </summary>
    private new SeasonData RequireData(Player player)
    {
        var data = base.RequireData(player);
        if (data.Pass == null)
        {
            data.Season = Run!.RowId;
            data.Pass = new PassData();
        }

        return data;
    }

    // When the next day of the season begins for the player; 0 if none does.
    private int NextDayOf(Player player)
    {
        if (!Conditions.IsOpen(player, GameFunctionType.BattlePass))
        {
            return 0;
        }

        // Read with Get, because RequireData needs a current Run to create a pass and this method
        // is also asked between seasons.
        int day = player.Get<SeasonData>().Day;
        if (!player.IsDayOver(day))
        {
            return player.NextDailyTime(day);
        }

        // The day is over, so the next one is due at once: times are Unix seconds, and 1 is long
        // past.
        return IsOn(player) ? 1 : 0;
    }

    private static void BeginDay(Player player, SeasonData data)
    {
        // Must come before the loop, which clears the count and the claim of daily tasks; steps
        // that were earned but not claimed would be lost.
        Passes.AddUnclaimedSteps(player, data.Pass, TasksOf(player, data, PassRules.Daily), CurrencyType.BPExp, MaxLevel);
        // Makes NextDayOf wait for the next daily time instead of returning 1 again.
        data.Day = player.Today;
        foreach (var row in World.Tables.DTNormalBPMission.DataList)
        {
            // Tasks are added at the beginning of a season, and when a new version brings more.
            var task = data.Pass.Tasks.FirstOrDefault(task => task.TaskId == row.NormalBPMission);
            if (task == null)
            {
                data.Pass.Tasks.Add(new TaskData { TaskId = row.NormalBPMission });
            }
            else if (row.MissionType == PassRules.Daily)
            {
                // Challenge tasks keep their count and claim through the season. Clearing the
                // claim of a daily task also closes the tasks that have it as their front task.
                task.Count = 0;
                task.IsClaimed = false;
            }
        }
    }

    // If a player comes back after years, their last season may no longer be in the file.
    private static Season SeasonOf(SeasonData data) =>
        World.Rows<Season>().FirstOrDefault(season => season.ID == data.Season) ?? World.Rows<Season>()[0];

    /// <summary>
    /// The order matters, as Passes goes by position: the first product leads to the Paid tier and
    /// the others to Luxury, and the third is offered only to players in the Paid tier.
    /// </summary>
    private static int[] ProductsOf(SeasonData data)
    {
        var season = SeasonOf(data);
        return [season.Upgrade.Product, season.Luxury.Product, season.Luxury.PriceDiff];
    }

    // The highest level has no row of its own: its rewards are those of the season.
    private static Passes.LevelRewards LevelRewardsOf(SeasonData data) =>
        (level, isPaid) =>
        {
            if (World.Rows<SeasonLevel>().FirstOrDefault(row => row.Level == level) is { } row)
            {
                return isPaid ? row.Paid : row.Free;
            }

            var last = SeasonOf(data).Last;
            return isPaid ? last.Paid : last.Free;
        };

    /// <summary>
    /// Evaluated anew each time it is enumerated, in table order, so it reflects claims made in the
    /// meantime.
    /// </summary>
    private static IEnumerable<TaskData> TasksOf(Player player, SeasonData data, int type) =>
        Passes.AvailableTasks(
            player,
            data.Pass,
            World
                .Tables.DTNormalBPMission.DataList.Where(row => row.MissionType == type)
                .Select(static row => (row.NormalBPMission, row.FrontTask))
        );

    private S_ACTIVITY_BP_SHOP_BUY Exchange(Player player, C_ACTIVITY_BP_SHOP_BUY request)
    {
        var data = RequireData(player);
        var row = World.Rows<SeasonWare>().FirstOrDefault(row => row.ID == request.GoodsId);
        Refused.Unless(
            row != null && request.BpType == PassRules.Season,
            Refusal.Mismatch,
            $"The season's shop has no ware {request.GoodsId}."
        );
        // The counts in Exchanged are kept by ware ID, and Describe reads the bought quantity from
        // the same dictionary.
        return new S_ACTIVITY_BP_SHOP_BUY
        {
            BpType = request.BpType,
            GoodsId = row.ID,
            Quantity = request.Quantity,
            Resource = Exchanges.Sell(player, row.Ware, row.ID, request.Quantity, row.PriceType, data.Exchanged),
        };
    }
}
