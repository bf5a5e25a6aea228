namespace Vantry.Game;

/// <summary>Exchange stores of any feature, which does the buying itself.</summary>
public sealed class ExchangeShopForm : UGuiForm
{
    private Place m_Place = null!;
    private UINode m_ToggleParent = null!;
    private ListView m_Adapter = null!;
    private Text m_TxtCountdown = null!;
    private ExchangeShopFormParam m_FormParam = new();
    private int m_StoreIndex;

    private ExchangeShopInfo? Shown => m_FormParam.StoreInfos.ElementAtOrDefault(m_StoreIndex);

    public override void Close()
    {
        GameEntry.UI.CloseUIForm(UIFormId.ItemInterfaceForm);
        base.Close();
    }

    protected override UINode Build()
    {
        m_Place = new Place(Texts.Get("UI/DrawCard/ExChangeStore/Title"), Scenery.Shore, 800, Front.Awning, Theme.Title) { Least = 680, Nearest = 1.12f, Close = Close };
        m_Place.Stage.With(Ui.Hero(new ElfView("1008", ElfBody.Cute, 300), 2, 250).Stand(375, 540));
        m_Place.Lay(Ui.Column(new UINode("ToggleParent").As(out m_ToggleParent).Sized(0, 64), Ui.Text("", Role.Soft, 0.5f).As(out m_TxtCountdown).Sized(0, 30),
            new ListView(() => new ExchangeStoreFormItem(OnBtnBuy), (cell, i) => ((ExchangeStoreFormItem)cell).OnOpen(Shown!.ProductInfos[i], Shown.CurrencyType))
            {
                Columns = 4, Cell = new Vector2(ExChangeItemBase.c_Width, ExChangeItemBase.c_Height), Gap = 9, Inner = new Padding(8, 16, 8, 6),
                Nothing = Texts.Get("UI/StoreType/Nothing")
            }.As(out m_Adapter).Growing()));
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_FormParam = userData as ExchangeShopFormParam ?? new ExchangeShopFormParam();
        m_ToggleParent.DestroyChildren();
        m_ToggleParent.ActiveSelf = m_FormParam.StoreInfos.Count > 1;
        m_ToggleParent.Add(Ui.Tabs(Choose, [.. m_FormParam.StoreInfos.Select(TitleOf)]).Over());
        Choose(0);
        WhileOpen.Subscribe<ExchangeStoreUpdatePureEventArgs>(OnExchangeStoreUpdatePure);
        Follow<ExchangeStoreUpdatePureEventArgs>(Refresh);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => SetTimer());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Adapter.SetCount(0);
        var onClose = m_FormParam.OnClose;
        m_FormParam = new ExchangeShopFormParam();
        onClose?.Invoke();
        base.OnClose(isShutdown, userData);
    }

    private static string TitleOf(ExchangeShopInfo store) =>
        Texts.Get(GameEntry.ConfigTable.Tables.DTStoreLabel.GetOrDefault(store.Id)?.KeyName ?? "UI/DrawCard/ExChangeStore/Title");

    private void Choose(int index)
    {
        m_StoreIndex = index;
        if (Shown is not { } store)
        {
            return;
        }
        m_Place.Sign.Set(TitleOf(store));
        ClearCurrencyDisplay();
        SetCurrencyDisplay(GameEntry.ConfigTable.Tables.DTStoreLabel.GetOrDefault(store.Id)?.CurrencyDisplay ?? [(int)store.CurrencyType],
            DRUIForm.AnchorMin ?? default, DRUIForm.AnchorMax ?? default, DRUIForm.OffsetCoordinate ?? default);
        m_Adapter.SetCount(store.ProductInfos.Count);
        SetTimer();
    }

    private void Refresh()
    {
        if (Available && Shown is { } store)
        {
            m_Adapter.SetCount(store.ProductInfos.Count, true);
        }
    }

    private void OnBtnBuy(int product, int count) => m_FormParam.OnBuy?.Invoke(product, count, Refresh);

    private void SetTimer()
    {
        int end = Shown?.EndTime ?? 0;
        m_TxtCountdown.Value = end < 1 ? "" : TimeUtility.TellLeft(end);
        if (end > 0 && !TimeUtility.JudgeTime(end))
        {
            Close();
        }
    }

    private void OnExchangeStoreUpdatePure(ExchangeStoreUpdatePureEventArgs e)
    {
        int shop = GameEntry.ConfigTable.Tables.DTStoreProduct.GetOrDefault(e.m_CurrentStoreGoodsId)?.ShopID ?? -1;
        foreach (var product in m_FormParam.StoreInfos.Where(store => store.Id == shop).SelectMany(static store => store.ProductInfos).Where(product => product.Id == e.m_CurrentStoreGoodsId))
        {
            product.PurchaseNum += e.m_CurrentStoreGoodsIdPure;
        }
    }
}

/// <summary>A product there.</summary>
public sealed class ExchangeStoreFormItem(Action<int, int> onBtnBuy) : ExChangeItemBase
{
    public void OnOpen(ExchangeShopProductInfo product, CurrencyType currency)
    {
        var thing = GameEntry.ConfigTable.Tables.GetConfigIdType(product.ConfigId) == ConfigIdType.RewardGroupId
            ? RewardInfoManager.GetRewardInfoByRewardGroupId(product.ConfigId)[0] : new CommonRewardInfo(product.ConfigId, product.Num);
        Init(GameResourceMgr.GetResourceName(thing.configId), thing.configId, product.Limit, product.PurchaseNum, product.Price, product.Id, (int)currency, thing.Count);
    }

    protected override void Send(int id, int count) => onBtnBuy(id, count);
}
