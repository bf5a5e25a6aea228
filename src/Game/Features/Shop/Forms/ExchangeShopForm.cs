/*
 * Gives the base form one of two sources of stores. Opened with a type, it shows and buys what
 * ExchangeMgr offers for that type. Opened with an ExchangeShopFormParam, it uses the stores and
 * actions of that parameter. m_FormParam is null in the first case, and the overrides for stores,
 * buying and reading branch on it.
 */
namespace Vantry.Game;

/// <summary>Shows the stores of the given type, or those that a feature describes in an <see cref="ExchangeShopFormParam"/>.</summary>
public sealed class ExchangeShopForm : CoinStoreForm
{
    private ExchangeShopFormParam? m_FormParam;
    private int m_Type;

    protected override int Type => m_Type;

    protected override IEnumerable<ExchangeShopInfo> Stores => m_FormParam?.StoreInfos ?? base.Stores;

    protected override void OnOpen(object? userData)
    {
        // The parameter, the type and SelectedIndex are set before base.OnOpen, because that reads
        // Type and Stores and may call Show at once.
        m_FormParam = userData as ExchangeShopFormParam;
        m_Type = userData as int? ?? m_FormParam?.StoreInfos.FirstOrDefault()?.Label?.Type ?? StoreId.Rankings;
        // Whoever comes with a coin sees the store that takes it.
        SelectedIndex = Math.Max(
            0,
            Stores.ToList().FindIndex(static store => store.Purse.Contains(ChannelListManager.Instance.SoughtItem))
        );
        base.OnOpen(userData);
        WhileOpen.Subscribe<ExchangeStoreUpdatePureEventArgs>(OnExchangeStoreUpdatePure);
        if (m_FormParam != null)
        {
            // After a reconnect, only the feature that has described these stores can update them.
            WhileOpen.Subscribe<WebSocketConnectSuccessEventArgs>(_ => Close());
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        var onClose = m_FormParam?.OnClose;
        // Cleared before the callback runs, so that a callback that opens this form again doesn't
        // lose the new parameter.
        m_FormParam = null;
        onClose?.Invoke();
    }

    protected override void Buy(int product, int count)
    {
        if (m_FormParam == null)
        {
            base.Buy(product, count);
        }
        else
        {
            m_FormParam.OnBuy?.Invoke(product, count, Show);
        }
    }

    protected override void ReadStores()
    {
        if (m_FormParam == null)
        {
            base.ReadStores();
            return;
        }

        // The form itself requests nothing here. Expired stores are removed from the feature's own
        // list, and Show runs only if one was removed. It closes the form if none is left.
        m_FormParam.StoreInfos.ForEach(static store => store.RefreshAction?.Invoke());
        if (m_FormParam.StoreInfos.RemoveAll(static store => store.EndTime > 0 && !TimeUtility.JudgeTime(store.EndTime)) > 0)
        {
            Show();
        }
    }

    private void OnExchangeStoreUpdatePure(ExchangeStoreUpdatePureEventArgs e)
    {
        // An unknown product gives -1, which matches no store here, whereas 0 would match the
        // stores without a label.
        int shop = GameEntry.ConfigTable.Tables.DTStoreProduct.GetOrDefault(e.m_CurrentStoreGoodsId)?.ShopID ?? -1;
        foreach (
            var product in m_FormParam
                ?.StoreInfos.Where(store => store.Id == shop)
                .SelectMany(static store => store.ProductInfos)
                .Where(product => product.Id == e.m_CurrentStoreGoodsId)
                ?? []
        )
        {
            product.PurchaseNum += e.m_CurrentStoreGoodsIdPure;
        }
    }
}
