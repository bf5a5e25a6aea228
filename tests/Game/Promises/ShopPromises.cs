using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class ShopPromises : Promises
{
    private const int c_Supplies = 6, c_Island = 601, c_Hour = 20601;

    public ShopPromises()
    {
        Begins(static player => player[CurrencyType.Diamond] = 900);
        Follows(UIFormId.ShopForm, static (player, gains) => player.Give((int)CurrencyType.Diamond, 500, gains), tab: "Looks");
        Retries(UIFormId.ShopForm, "BtnTake", static () => ShopManager.Instance.UserPrivilegeVipLevelReceivedList.Count, tab: "VIP", isNextShown: true);
        Retries(UIFormId.ShopForm, "BtnDaily", static () => ShopManager.Instance.UserPrivilegeVipLevelDailyReceivedStatus, tab: "VIP");
        Does(static () => ShopManager.Instance.C_ACTIVITY_MALL_BUY_PRODUCT(c_Hour, 0, 1));
        Keeps("what was bought in the mall", static () =>
        {
            (ShopManager.Instance.CurrentTog, ShopManager.Instance.CurrentTab) = (c_Supplies, c_Island);
            return ShopManager.Instance.GetTabData().Select(static pack => (pack.Product.ProductId, pack.Product.BuyCount, pack.IsUnLock));
        });
    }
}
