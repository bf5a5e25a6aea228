namespace Vantry.Game;

internal sealed class ShopFeature : Feature
{
    public ShopFeature()
    {
        AtLogin(nameof(ShopManager), static _ => ShopManager.Instance.Initialization());
        AtLogin(nameof(StoreManager), static _ => StoreManager.Instance.Initialization());
        UserDataManager.Read += static player =>
        {
            ShopManager.Instance.SetUserPrivilegeVipLevelDailyReceivedStatus(player.IsGetVipDailyReward);
            PaymentManager.Instance.C_WAIT_DELIVER_ORDER_LIST();
        };
        Opens(UIFormId.StoreForm, static (data, open) => OpenAlone(UIFormId.StoreForm, data, open));
        Opens(UIFormId.ShopForm, static (data, open) =>
            ShopManager.Instance.C_ACTIVITY_MALL_INFO(() => OpenAlone(UIFormId.ShopForm, data, open)));
        // Entrances and jumps pass only the type of the stores.
        Opens(UIFormId.ExchangeShopForm, static (data, open) =>
            ExchangeMgr.Instance.C_GET_STORE_SHOP(data as int? ?? 0, () => open(UIFormId.ExchangeShopForm, data)));
    }

    // Pop-ups are held back while the player looks at the goods.
    private static void OpenAlone(UIFormId form, object? data, Action<UIFormId, object?> open)
    {
        GameEntry.UIPopupMgr.SetPopupStatus(false);
        open(form, data);
    }
}
