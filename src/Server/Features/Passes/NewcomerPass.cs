using Activity;

namespace Vantry.Server;

/// <summary>The pass for a player's first weeks. It begins when the function opens.</summary>
internal sealed class NewcomerPass : Feature
{
    private static readonly int[] s_Products = [Product.NewcomerPass, Product.NewcomerPassInGold, Product.NewcomerToGold];

    public NewcomerPass()
    {
        Tells<C_ACTIVITY_BP_NEW_INFO, S_ACTIVITY_BP_NEW_INFO>(static (player, _) => player.Of<NewcomerData>().Pass is not { } pass ? new S_ACTIVITY_BP_NEW_INFO() : new S_ACTIVITY_BP_NEW_INFO
        {
            BpNewFreeRewardLevel = pass.FreeTaken, BpNewPayRewardLevel = pass.PaidTaken, BpNewPayType = pass.Tier, BpNewExp = pass.Exp, BpNewLevel = pass.Level,
            BpNewEndAt = EndOf(player), ChallengeTaskList = { Passes.Describe(player, TasksOf(player, pass)) }
        });
        Answers<C_ACTIVITY_BP_NEW_GET_REWARD, S_ACTIVITY_BP_NEW_GET_REWARD>(static (player, _) =>
        {
            var pass = Of(player);
            var resource = Passes.Claim(player, pass, At);
            return new S_ACTIVITY_BP_NEW_GET_REWARD { Resource = resource, GetNewFreeRewardLevel = pass.FreeTaken, GetNewPayRewardLevel = pass.PaidTaken };
        });
        Gives(CurrencyType.NewBPExp, static (player, id, count, resource) =>
        {
            if (IsOn(player))
            {
                var pass = Of(player);
                (pass.Level, pass.Exp) = PassRules.Walk(World.Tables, pass.Level, pass.Exp, count, Top);
            }

            player[(CurrencyType)id] += count;
            resource.ChangeProps.Add(new PROP { PropId = id, Quantity = count });
        });
        Sells(ProductType.BPPack, static (player, product) => IsOn(player) && Passes.IsOffered(player, Of(player), s_Products, product.ID), static (player, product, _) =>
        {
            if (IsOn(player) && s_Products.Contains(product.ID))
            {
                Passes.Raise(Of(player), s_Products, product.ID);
                Jump(Of(player), Of(player).Tier == PassRules.Luxury);
            }
        });
        Tasks.Counts(TaskOwner.NewBattlePass, static player => IsOn(player) ? Of(player).Tasks : []);
        Due(static player => player.Of<NewcomerData>() switch
        {
            { Pass: null } => Conditions.IsOpen(player, GameFunctionType.NewBattlePass) ? 1 : 0,
            { IsOver: true } => 0,
            _ => EndOf(player)
        }, static player =>
        {
            if (player.Of<NewcomerData>() is { Pass: { } pass } data)
            {
                data.IsOver = true;
                Jump(pass, Passes.IsOnItsWay(player, s_Products[1..]));
                Passes.Settle(player, pass, TasksOf(player, pass), CurrencyType.NewBPExp, At, Top, s_Products, "Function/NewBattlePass");
            }
            else
            {
                Begin(player);
            }
        });
    }

    public static S_ACTIVITY_BP_GET_TASK_REWARD ClaimTasks(Player player, C_ACTIVITY_BP_GET_TASK_REWARD request) =>
        Passes.Claim(player, request, Of(player), TasksOf(player, Of(player)));

    private static int Top => World.Tables.DTNewBPPack.DataList.Count;

    private static int EndOf(Player player) => World.Past(player.Of<NewcomerData>().BegunAt) + World.Tables.DTGlobalConstant.Data.NewPlayerBPTime;

    private static bool IsOn(Player player) => player.Of<NewcomerData>() is { Pass: not null, IsOver: false };

    private static PassData Of(Player player)
    {
        Refused.Unless(IsOn(player), Refusal.NotNow, "The newcomer's pass isn't on.");
        return player.Of<NewcomerData>().Pass;
    }

    // The luxury pass adds some levels at once.
    private static void Jump(PassData pass, bool isGolden) =>
        pass.Level = Math.Min(Top, pass.Level + (isGolden ? World.Tables.DTGlobalConstant.Data.NewPlayerBPDeluxePackLevel : 0));

    private static void Begin(Player player)
    {
        var data = player.Of<NewcomerData>();
        data.BegunAt = World.Now;
        data.Pass = new PassData();
        data.Pass.Tasks.AddRange(World.Tables.DTNewBPMission.DataList.Select(static row => new TaskData
        {
            // Today's login counts for tasks about logins.
            TaskId = row.NewBPMission, Count = Tasks.RowOf(row.NewBPMission)?.TaskCondition?.Condition == Condition.DayLogin ? 1 : 0
        }));
    }

    private static IEnumerable<Goods> At(int level, bool isPaid) => World.Tables.DTNewBPPack.DataList[level - 1] is var row
        ? (isPaid ? row.FundReward : row.FreeRewardType).SelectMany(static group => World.Tables.DTRewardGroup[group].RewardList).Select(static draw => new Goods(draw[0].ID, draw[0].Num)) : [];

    private static IEnumerable<TaskData> TasksOf(Player player, PassData pass) =>
        Passes.Shown(player, pass, World.Tables.DTNewBPMission.DataList.Select(static row => (row.NewBPMission, row.FrontTask)));
}
