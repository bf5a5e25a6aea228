/*
 * Runs a pass that a player gets once, for a fixed time. NewcomerData holds its state: Pass is
 * null before the start, and IsOver is set at the end while Pass is kept. The schedule calls Begin
 * and later End; in between, given experience raises the level, purchases raise the tier, and
 * rewards and tasks are claimed through Passes. End settles what is left, including orders that
 * weren't delivered in time.
 */
using Activity;

namespace Vantry.Server;

/// <summary>The pass for a player's first weeks. It begins when the function opens.</summary>
internal sealed class NewcomerPass : Feature
{
    /// <summary>
    /// The order counts: End takes everything after the first entry as products that bring the
    /// luxury levels.
    /// </summary>
    private static readonly int[] s_Products = [Product.NewcomerPass, Product.NewcomerPassInGold, Product.NewcomerToGold];

    public NewcomerPass()
    {
        OnQuery<C_ACTIVITY_BP_NEW_INFO, S_ACTIVITY_BP_NEW_INFO>(GetPass);
        OnCommand<C_ACTIVITY_BP_NEW_GET_REWARD, S_ACTIVITY_BP_NEW_GET_REWARD>(ClaimRewards);
        OnGive(
            CurrencyType.NewBPExp,
            static (player, id, count, resource) =>
            {
                // Experience that arrives outside the pass moves no level, but it is still added
                // to the player's currency and reported in the resource.
                if (IsOn(player))
                {
                    var pass = RequirePass(player);
                    (pass.Level, pass.Exp) = PassRules.AddSteps(World.Tables, pass.Level, pass.Exp, count, MaxLevel);
                }

                player[(CurrencyType)id] += count;
                resource.ChangeProps.Add(new PROP { PropId = id, Quantity = count });
            }
        );
        AddProducts(
            ProductType.BPPack,
            static (player, product) => IsOn(player) && Passes.IsOffered(player, RequirePass(player), s_Products, product.ID),
            static (player, product, _) =>
            {
                // A purchase that is delivered after the end changes nothing here, since End has
                // already looked at undelivered orders.
                if (IsOn(player) && s_Products.Contains(product.ID))
                {
                    Passes.UpgradeTier(RequirePass(player), s_Products, product.ID);
                    // The tier is read after UpgradeTier, so the levels come with the purchase
                    // that makes the pass a luxury one. For a lower tier nothing is added.
                    AddLuxuryLevels(RequirePass(player), RequirePass(player).Tier == PassRules.Luxury);
                }
            }
        );
        Tasks.AddOwner(TaskOwner.NewBattlePass, static player => IsOn(player) ? RequirePass(player).Tasks : []);
        // The result is the time of the next change: 1 is long past and starts the pass at once,
        // and 0 means that there is nothing to do. Once IsOver is set the result stays 0, so End
        // doesn't run twice.
        Schedule(
            static player =>
                player.Get<NewcomerData>() switch
                {
                    { Pass: null } => Conditions.IsOpen(player, GameFunctionType.NewBattlePass) ? 1 : 0,
                    { IsOver: true } => 0,
                    _ => EndOf(player),
                },
            static player =>
            {
                if (player.Get<NewcomerData>().Pass == null)
                {
                    Begin(player);
                }
                else
                {
                    End(player);
                }
            }
        );
    }

    private static S_ACTIVITY_BP_NEW_INFO GetPass(Player player, C_ACTIVITY_BP_NEW_INFO _)
    {
        // This reads Pass directly and not through RequirePass, so the client can still see a pass
        // that is over. Only a player whose pass hasn't begun gets an empty reply.
        var pass = player.Get<NewcomerData>().Pass;
        return pass == null
            ? new S_ACTIVITY_BP_NEW_INFO()
            : new S_ACTIVITY_BP_NEW_INFO
            {
                BpNewFreeRewardLevel = pass.FreeTaken,
                BpNewPayRewardLevel = pass.PaidTaken,
                BpNewPayType = pass.Tier,
                BpNewExp = pass.Exp,
                BpNewLevel = pass.Level,
                BpNewEndAt = EndOf(player),
                ChallengeTaskList = { Passes.Describe(player, TasksOf(player, pass)) },
            };
    }

    private static S_ACTIVITY_BP_NEW_GET_REWARD ClaimRewards(Player player, C_ACTIVITY_BP_NEW_GET_REWARD _)
    {
        var pass = RequirePass(player);
        // The claim comes before the reply, which reads the taken levels from the same pass.
        var resource = Passes.Claim(player, pass, RewardsAt);
        return new S_ACTIVITY_BP_NEW_GET_REWARD
        {
            Resource = resource,
            GetNewFreeRewardLevel = pass.FreeTaken,
            GetNewPayRewardLevel = pass.PaidTaken,
        };
    }

    public static S_ACTIVITY_BP_GET_TASK_REWARD ClaimTasks(Player player, C_ACTIVITY_BP_GET_TASK_REWARD request) =>
        Passes.Claim(player, request, RequirePass(player), TasksOf(player, RequirePass(player)));

    /// <summary>
    /// The number of rows is the highest level, and RewardsAt finds a level by its position. The
    /// table must therefore be in order of level, starting at 1 and without gaps.
    /// </summary>
    private static int MaxLevel => World.Tables.DTNewBPPack.DataList.Count;

    /// <summary>
    /// A start in the future is treated as now. With a NewPlayerBPTime of 500, a start at 1000
    /// gives an end at 1500, but if the clock has gone back to 700 the end is 1200.
    /// </summary>
    private static int EndOf(Player player) =>
        World.CapAtNow(player.Get<NewcomerData>().BegunAt) + World.Tables.DTGlobalConstant.Data.NewPlayerBPTime;

    private static bool IsOn(Player player) => player.Get<NewcomerData>() is { Pass: not null, IsOver: false };

    private static PassData RequirePass(Player player)
    {
        Refused.Unless(IsOn(player), Refusal.NotNow, "The newcomers' pass hasn't begun for the player, or is over.");
        return player.Get<NewcomerData>().Pass;
    }

    // The luxury pass adds some levels at once. Any pass keeps the level within the table, which may have become shorter.
    private static void AddLuxuryLevels(PassData pass, bool isLuxury)
    {
        int added = isLuxury ? World.Tables.DTGlobalConstant.Data.NewPlayerBPDeluxePackLevel : 0;
        // With a MaxLevel of 60, a pass at level 58 that gains 5 levels stops at 60.
        pass.Level = Math.Min(MaxLevel, pass.Level + added);
    }

    private static void Begin(Player player)
    {
        var data = player.Get<NewcomerData>();
        data.BegunAt = World.Now;
        data.Pass = new PassData();
        // All missions get their entry at the start, even those that wait for a FrontTask. TasksOf
        // picks the ones that are available.
        data.Pass.Tasks.AddRange(
            World.Tables.DTNewBPMission.DataList.Select(static row => new TaskData
            {
                // Today's login counts for tasks about logins.
                TaskId = row.NewBPMission,
                Count = Tasks.RowOf(row.NewBPMission)?.TaskCondition?.Condition == Condition.DayLogin ? 1 : 0,
            })
        );
    }

    private static void End(Player player)
    {
        var data = player.Get<NewcomerData>();
        // From here on RequirePass refuses, so the lines below have to use data.Pass.
        data.IsOver = true;
        // Luxury levels from undelivered orders are added before Settle, so that it works with the
        // final level.
        AddLuxuryLevels(data.Pass, Passes.HasUndelivered(player, s_Products[1..]));
        Passes.Settle(
            player,
            data.Pass,
            TasksOf(player, data.Pass),
            CurrencyType.NewBPExp,
            RewardsAt,
            MaxLevel,
            s_Products,
            "Function/NewBattlePass"
        );
    }

    private static IEnumerable<Goods> RewardsAt(int level, bool isPaid)
    {
        // Levels count from 1 and rows from 0, so level 1 is the first row. A level of 0 would be
        // out of range.
        var row = World.Tables.DTNewBPPack.DataList[level - 1];
        return (isPaid ? row.FundReward : row.FreeRewardType)
            .SelectMany(static group => World.Tables.DTRewardGroup[group].RewardList)
            .Select(static draw => new Goods(draw[0].ID, draw[0].Num));
    }

    /// <summary>
    /// Each mission is paired with its FrontTask, from which Passes.AvailableTasks can tell what
    /// comes before it.
    /// </summary>
    private static IEnumerable<TaskData> TasksOf(Player player, PassData pass) =>
        Passes.AvailableTasks(player, pass, World.Tables.DTNewBPMission.DataList.Select(static row => (row.NewBPMission, row.FrontTask)));
}
