using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class PassesPromises : Promises
{
    private static BattlePassMgr Passes => BattlePassMgr.Instance;

    public PassesPromises()
    {
        Follows(UIFormId.BattlePassForm, static (player, gains) => player.Give((int)CurrencyType.BPExp, 130, gains));
        Follows(UIFormId.BattlePassForm, static (player, _) => player.Did(Condition.HarvestFrom), tab: "Tasks");
        Follows(UIFormId.NewBattlePassForm, static (player, _) => player.Did(Condition.HarvestFrom), tab: "Tasks");
        Follows(UIFormId.BattlePassExchangeForm, static (player, gains) => player.Give((int)CurrencyType.BPCoin, 500, gains));
        Follows(UIFormId.BattlePassExchangeForm, static () => Passes.C_ACTIVITY_BP_SHOP_BUY(5, 2));
        Retries(UIFormId.BattlePassForm, "BtnTake", static () => Passes.BPData!.Bp1FreeRewardLevel);
        Does(static () => Passes.C_ACTIVITY_BP_SHOP_BUY(5, 1));
        Does(static () => Passes.C_ACTIVITY_BP_SHOP_BUY(5, 2));
        Happens(static (player, gains) => player.Give((int)CurrencyType.BPExp, 40, gains));
        Happens(static (player, _) => player.Did(Condition.HarvestFrom, 0, 3));
        Keeps("the road of the season", static () => new[] { Passes.BPData!.Bp1Level, Passes.BPData.Bp1Exp, Passes.BPData.Bp1FreeRewardLevel }.Select(static (value, i) => (i, value)));
        Keeps("what pass coins have bought", static () => Passes.BPData!.Bp1ShopList.Select(static ware => (ware.Id, ware.BuyQuantity)));
        Keeps("the tasks of a newcomer", static () => Passes.NewBPData!.taskList.Select(static task => (task.TaskId, task.Completed, task.Status)));
    }
}
