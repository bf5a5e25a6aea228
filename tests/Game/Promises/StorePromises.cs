using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>The market and its stalls.</summary>
internal sealed class StorePromises : Promises
{
    public StorePromises()
    {
        Follows(UIFormId.StoreForm, static (player, gains) => player.Give((int)CurrencyType.Gold, -player[CurrencyType.Gold], gains));
        // What lies there is fetched with the form, and stays there.
        Retries(UIFormId.ItemInterfaceForm, "Buy", static () => UserDataManager.Instance.GetDiamond(), new ItemInterfaceFormParam((int)CurrencyType.StoreRefreshTicket,
            ItemInterfaceFormParam.Buys, CurrencyConfigId: (int)CurrencyType.Diamond, ExchangeBuyUnitPrice: 20, MaxExchangeBuyNum: 1,
            OnExchangeBuy: static _ => StoreManager.Instance.C_USER_SHOP_REFRESH(StallRules.ForDiamonds, MapType.Merge)));
    }
}
