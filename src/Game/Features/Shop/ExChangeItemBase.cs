namespace Vantry.Game;

/// <summary>A product on the shelf of an exchange store, with its price and how many are left.</summary>
public class ExChangeItemBase : Ware
{
    private int m_max;
    private int m_purchaseQuantity;
    private int m_configid;
    private int m_price;
    private int m_CostCurrency;
    private int m_Pieces;

    public ExChangeItemBase()
        : base(nameof(ExChangeItemBase))
    {
        Clicked += () => OnBuyItem();
        m_BtnBuy.LeadingAway();
        Scope.Subscribe<ExchangeStoreUpdatePureEventArgs>(OnExchangeStoreUpdatePure);
    }

    /// <summary>The id of the product.</summary>
    public int ID { get; private set; }

    private int Left => ShopRules.PurchasesLeft(m_max, m_purchaseQuantity);

    /// <param name="max">The limit of purchases; below 1 there is none.</param>
    /// <param name="num">How many things one purchase brings.</param>
    public void Init(
        string name,
        int configId,
        int max,
        int purchaseQuantity,
        int price,
        int id,
        int costCurrency,
        int num,
        bool isPale = false
    )
    {
        m_configid = configId;
        m_max = max;
        m_purchaseQuantity = purchaseQuantity;
        m_price = price;
        ID = id;
        m_CostCurrency = costCurrency;
        m_Pieces = num;
        Show(new CommonRewardInfo(configId, num), name, isPale);
        Refresh();
    }

    /// <summary>Asks the player how many to buy.</summary>
    protected override void OnBuyItem()
    {
        if (m_LockTxt.Value != "")
        {
            return;
        }

        if (Left < 1)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.SoldOut);
            return;
        }

        // The shelf may show another product by the time the player has decided, so the values are kept here.
        int id = ID;
        int price = m_price;
        int currency = m_CostCurrency;
        int affordable = price > 0 ? UserDataManager.Instance.GetCurrencyOrProps(currency) / price : 0;
        GameEntry.UI.OpenUIForm(
            UIFormId.ItemInterfaceForm,
            new ItemInterfaceFormParam(
                m_configid,
                ItemInterfaceFormParam.Buys,
                CurrencyConfigId: currency,
                ExchangeBuyUnitPrice: price,
                MaxExchangeBuyNum: Math.Min(affordable, Left),
                Pieces: m_Pieces,
                OnExchangeBuy: count =>
                {
                    // If the player can't pay for one, the count is 0, and the form that shows ways to get the currency opens.
                    if (Prices.EnsureCanPay(currency, Math.Max(1, count) * price) && count > 0)
                    {
                        Send(id, count);
                    }
                }
            )
        );
    }

    /// <summary>Sends the purchase to the server.</summary>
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
            ShowLabel(Texts.Get("Common/SoldOut"), Theme.Off);
        }
        else
        {
            ShowPrice(m_CostCurrency, m_price);
        }
    }
}
