namespace Vantry.Game;

/// <summary>Something in an exchange store: how many are left, and what it costs there.</summary>
public class ExChangeItemBase : Button
{
    public const float c_Width = 158, c_Height = 246;
    private const int c_SoldOut = 151002, c_Short = 151003;

    private readonly Text m_QuotaText;
    private int m_max, m_purchaseQuantity, m_configid, m_CostCurrency;

    public ExChangeItemBase() : base(nameof(ExChangeItemBase))
    {
        Preferred = SizeDelta = new Vector2(c_Width, c_Height);
        Add(new Surface("Slip", Furniture.Slip, 24).Over());
        Goods = Add(new UINode("Goods", 96, 96).At(0.5f, 1, 0, -18));
        Title = Add(Ui.Text("", Role.Tiny, 0.5f).Named("Name").Sized(c_Width - 18, 26).At(0.5f, 1, 0, -116));
        m_QuotaText = Add(Ui.Text("", Role.Tiny, 0.5f).Named("QuotaText").Sized(c_Width - 18, 26).At(0.5f, 1, 0, -142));
        m_BtnBuy = Add(Ui.Button("", Theme.Buy, () => OnBuyItem()).Named("BtnBuy").Sized(c_Width - 24, 54).At(0.5f, 0, 0, 22));
        Clicked += () => OnBuyItem();
        Scope.Subscribe<ExchangeStoreUpdatePureEventArgs>(OnExchangeStoreUpdatePure);
    }

    /// <summary>The number of the goods.</summary>
    public int ID { get; private set; }

    protected UINode Goods { get; }
    protected Text Title { get; }
    protected FaceButton m_BtnBuy { get; }
    protected int m_price { get; private set; }

    private int Left => m_max - m_purchaseQuantity;
    private bool IsSoldOut => m_max > 0 && Left < 1;

    /// <param name="max">Below 1 there is no end of them.</param>
    /// <param name="num">So many at once.</param>
    public void Init(string name, int configId, int max, int purchaseQuantity, int price, int id, int costCurrency, int num)
    {
        (m_configid, m_max, m_purchaseQuantity, m_price, ID, m_CostCurrency) = (configId, max, purchaseQuantity, price, id, costCurrency);
        Title.Value = name;
        Goods.DestroyChildren();
        Goods.Add(UIExtension.Gift(new CommonRewardInfo(configId, num), 96, showsOne: false).At(0.5f, 0.5f));
        m_BtnBuy.Icon = Sprites.Get(UIExtension.GetUIEntityAssetName(costCurrency));
        Refresh();
    }

    public void Init(DRStoreProduct row, int bought) =>
        Init(GameResourceMgr.GetResourceName(row.ItemID), row.ItemID, row.Max, bought, row.CostCount, row.ID, row.CostCurrency, 1);

    /// <summary>Asks how many.</summary>
    protected virtual void OnBuyItem()
    {
        if (IsSoldOut)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(c_SoldOut);
            return;
        }
        // While the player thinks about it, something else may come onto the card.
        var (id, price, coin) = (ID, m_price, m_CostCurrency);
        int purse = UserDataManager.Instance.GetCurrencyOrProps(m_CostCurrency), most = m_price > 0 ? purse / m_price : 0;
        GameEntry.UI.OpenUIForm(UIFormId.ItemInterfaceForm, new ItemInterfaceFormParam(m_configid, ItemInterfaceFormParam.Buys,
            CurrencyConfigId: m_CostCurrency,
            ExchangeBuyUnitPrice: m_price, MaxExchangeBuyNum: m_max > 0 ? Math.Min(most, Left) : most, OnExchangeBuy: count => Buy(id, price, coin, count)));
    }

    /// <summary>Asks whoever has it.</summary>
    protected virtual void Send(int id, int count) => ExchangeMgr.Instance.C_GET_STORE_SHOP_BUY(id, count);

    private void Buy(int id, int price, int coin, int count)
    {
        if (count > 0 && UserDataManager.Instance.GetCurrencyOrProps(coin) >= count * price)
        {
            Send(id, count);
            return;
        }
        GameEntry.UI.OpenItemAccessForm(coin);
        GameEntry.SystemPrompt.ShowSystemPrompt(c_Short, false, "", GameResourceMgr.GetResourceName(coin));
    }

    private void OnExchangeStoreUpdatePure(ExchangeStoreUpdatePureEventArgs e)
    {
        m_purchaseQuantity += e.m_CurrentStoreGoodsId == ID ? e.m_CurrentStoreGoodsIdPure : 0;
        Refresh();
    }

    private void Refresh()
    {
        m_QuotaText.ActiveSelf = m_max > 0;
        m_QuotaText.Value = Texts.Get("Common/Quota", Left < 1 ? "<color=#F55F46>0</color>" : $"{Left}", m_max);
        bool isShort = UserDataManager.Instance.GetCurrencyOrProps(m_CostCurrency) < m_price;
        (m_BtnBuy.Label, m_BtnBuy.Color) = IsSoldOut ? (Texts.Say("售罄"), Theme.Off)
            : (isShort ? $"<color=#FFD0C4>{m_price}</color>" : $"{m_price}", Theme.Buy);
    }
}
