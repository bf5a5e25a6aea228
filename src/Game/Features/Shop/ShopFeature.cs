/*
 * Connects the mall and the stores to login, to arriving user data and to the opening of their
 * forms. Login initialises both managers, and arriving user data passes on the state of the daily
 * VIP reward and calls the payment manager. A form is opened either at once or from a callback,
 * after its data has been asked for.
 */
namespace Vantry.Game;

internal sealed class ShopFeature : Feature
{
    public ShopFeature()
    {
        OnLogin(nameof(ShopManager), static _ => ShopManager.Instance.Initialization());
        OnLogin(nameof(StoreManager), static _ => StoreManager.Instance.Initialization());
        UserDataManager.DataReceived += static player =>
        {
            ShopManager.Instance.SetUserPrivilegeVipLevelDailyReceivedStatus(player.IsGetVipDailyReward);
            PaymentManager.Instance.C_WAIT_DELIVER_ORDER_LIST();
        };
        AddFormOpener(UIFormId.StoreForm, static (data, open) => OpenAlone(UIFormId.StoreForm, data, open));
        // The form opens from the reply's callback, when m_Labels already holds the new
        // description.
        AddFormOpener(
            UIFormId.ShopForm,
            static (data, open) => ShopManager.Instance.C_ACTIVITY_MALL_INFO(() => OpenAlone(UIFormId.ShopForm, data, open))
        );
        // Entrances and jumps pass only the type of the stores.
        AddFormOpener(
            UIFormId.ExchangeShopForm,
            static (data, open) => ExchangeMgr.Instance.C_GET_STORE_SHOP(data as int? ?? 0, () => open(UIFormId.ExchangeShopForm, data))
        );
    }

    // Pop-ups are held back while the player looks at the goods.
    private static void OpenAlone(UIFormId form, object? data, Action<UIFormId, object?> open)
    {
        GameEntry.UIPopupMgr.SetPopupStatus(false);
        open(form, data);
    }
}
