namespace Vantry.Game;

/// <summary>Something in an exchange store: how many are left, and what it costs there.</summary>
public class ExChangeItemBase : Ware
{
    private int m_max, m_purchaseQuantity, m_configid, m_price, m_CostCurrency;

    public ExChangeItemBase() : base(nameof(ExChangeItemBase))
    {
        Clicked += () => OnBuyItem();
        Scope.Subscribe<ExchangeStoreUpdatePureEventArgs>(OnExchangeStoreUpdatePure);
        Scope.Subscribe<CurrencyUpdateEventArgs>(e =>
        {
            if (Active && (int)e.CurrencyType == m_CostCurrency)
            {
                Refresh();
            }
        });
    }

    /// <summary>The number of the goods.</summary>
    public int ID { get; private set; }

    private int Left => ShopRules.Left(m_max, m_purchaseQuantity);

    /// <param name="max">Below 1 there is no end of them.</param>
    /// <param name="num">So many at once.</param>
    public void Init(string name, int configId, int max, int purchaseQuantity, int price, int id, int costCurrency, int num, bool isShape = false)
    {
        (m_configid, m_max, m_purchaseQuantity, m_price, ID, m_CostCurrency) = (configId, max, purchaseQuantity, price, id, costCurrency);
        Show(new CommonRewardInfo(configId, num), name, isShape);
        Refresh();
    }

    /// <summary>Asks how many.</summary>
    protected override void OnBuyItem()
    {
        if (m_LockTxt.Value != "")
        {
            return;
        }
        if (Left < 1)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(c_SoldOut);
            return;
        }
        // While the player thinks about it, something else may come onto the shelf.
        var (id, price, coin) = (ID, m_price, m_CostCurrency);
        int most = price > 0 ? UserDataManager.Instance.GetCurrencyOrProps(coin) / price : 0;
        GameEntry.UI.OpenUIForm(UIFormId.ItemInterfaceForm, new ItemInterfaceFormParam(m_configid, ItemInterfaceFormParam.Buys, CurrencyConfigId: coin,
            ExchangeBuyUnitPrice: price, MaxExchangeBuyNum: Math.Min(most, Left), OnExchangeBuy: count =>
            {
                // Whoever can't pay for any has chosen none.
                if (Prices.CanPay(coin, Math.Max(1, count) * price) && count > 0)
                {
                    Send(id, count);
                }
            }));
    }

    /// <summary>Asks whoever has it.</summary>
    protected virtual void Send(int id, int count) => ExchangeMgr.Instance.C_GET_STORE_SHOP_BUY(id, count);

    private void OnExchangeStoreUpdatePure(ExchangeStoreUpdatePureEventArgs e)
    {
        if (e.m_CurrentStoreGoodsId == ID)
        {
            m_purchaseQuantity += e.m_CurrentStoreGoodsIdPure;
            Refresh();
        }
    }

    private void Refresh()
    {
        ShowQuota(Left, m_max);
        if (Left < 1)
        {
            ShowLabel(Texts.Say("售罄"), Theme.Off);
        }
        else
        {
            ShowPrice(m_CostCurrency, m_price);
        }
    }
}
