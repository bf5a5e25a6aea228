/*
 * Registers what must hold for the season's pass and the newcomer's pass. Form updates give points
 * or coins, report a harvest or buy in the exchange, each with the form open. Two purchases and
 * two server changes come before the new login, so that levels, wares and tasks have something to
 * keep.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class PassesPromises : Promises
{
    private static BattlePassMgr Passes => BattlePassMgr.Instance;

    public PassesPromises()
    {
        ExpectFormUpdate(UIFormId.BattlePassForm, static (player, gains) => player.Give((int)CurrencyType.BPExp, 130, gains));
        ExpectFormUpdate(UIFormId.BattlePassForm, static (player, _) => player.ReportDeed(Condition.HarvestFrom), tab: "Tasks");
        ExpectFormUpdate(UIFormId.NewBattlePassForm, static (player, _) => player.ReportDeed(Condition.HarvestFrom), tab: "Tasks");
        ExpectFormUpdate(UIFormId.BattlePassExchangeForm, static (player, gains) => player.Give((int)CurrencyType.BPCoin, 500, gains));
        // Here the player buys while the form is open, so the form must follow a deed as well as
        // the gain checked above.
        ExpectFormUpdate(UIFormId.BattlePassExchangeForm, static () => Passes.C_ACTIVITY_BP_SHOP_BUY(5, 2));
        ExpectRetryWorks(UIFormId.BattlePassForm, "BtnTake", static () => Passes.BPData!.Bp1FreeRewardLevel);
        AddPlayerAction(static () => Passes.C_ACTIVITY_BP_SHOP_BUY(5, 1));
        AddPlayerAction(static () => Passes.C_ACTIVITY_BP_SHOP_BUY(5, 2));
        AddServerChange(static (player, gains) => player.Give((int)CurrencyType.BPExp, 40, gains));
        AddServerChange(static (player, _) => player.ReportDeed(Condition.HarvestFrom, 0, 3));
        // Each value is paired with its place, so that equal numbers stay apart: level 2, points
        // 30 and reward level 2 become (0, 2), (1, 30) and (2, 2).
        ExpectStateKept(
            "the road of the season",
            static () =>
                new[] { Passes.BPData!.Bp1Level, Passes.BPData.Bp1Exp, Passes.BPData.Bp1FreeRewardLevel }.Select(
                    static (value, i) => (i, value)
                )
        );
        ExpectStateKept(
            "what pass coins have bought",
            static () => Passes.BPData!.Bp1ShopList.Select(static ware => (ware.Id, ware.BuyQuantity))
        );
        ExpectStateKept(
            "the tasks of a newcomer",
            static () => Passes.NewBPData!.taskList.Select(static task => (task.TaskId, task.Completed, task.Status))
        );
    }
}
