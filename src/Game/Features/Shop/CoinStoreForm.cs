/*
 * Shows the stores of one type as tabs above a shelf of products, and keeps them current while the
 * form is open. OnOpen dresses the scene from the type's row and calls Show, either at once or
 * after requesting the goods. Show copies the unexpired Stores into m_Stores, rebuilds the tabs
 * and calls ShowStore, which fills the sign, the shelves and the countdown. Store updates lead
 * back to Show, while a passed time or a reconnect leads to ReadStores. Subclasses can replace
 * where the stores come from and how a product is bought.
 */
namespace Vantry.Game;

/// <summary>
/// The base class of forms with stores for the coins of one feature. The row of their type says how the place looks. Each store has a tab,
/// its currencies, a countdown and shelves.
/// </summary>
public abstract class CoinStoreForm : UGuiForm
{
    private const float c_SheetHeight = 890;

    private ScenePage m_Page = null!;
    private UINode m_Scene = null!;
    private UINode m_Keeper = null!;
    private UINode m_Tabs = null!;
    private Text m_Time = null!;
    private Shelves m_Goods = null!;
    /// <summary>
    /// The unexpired stores as Show last found them. OnClose empties the list, which makes
    /// SelectedStore null, so the next Show counts as a first one.
    /// </summary>
    private List<ExchangeShopInfo> m_Stores = [];

    // The item to which the shelves still have to scroll; 0 for none.
    private int m_Sought;

    /// <summary>The type of the stores, as in the table.</summary>
    protected abstract int Type { get; }

    /// <summary>The stores that are open now.</summary>
    protected virtual IEnumerable<ExchangeShopInfo> Stores =>
        (ExchangeMgr.Instance.ShopInfo.GetValueOrDefault(Type) ?? []).Select(ExchangeShopInfo.Of);

    /// <summary>The id of the store that is shown.</summary>
    protected int SelectedIndex { get; set; }

    /// <summary>
    /// SelectedIndex is a position in m_Stores, not the Id of a store. The result is null before
    /// the first Show and after closing.
    /// </summary>
    private ExchangeShopInfo? SelectedStore => m_Stores.ElementAtOrDefault(SelectedIndex);

    /// <summary>
    /// The dialog for buying is opened by a ware of this form, so it has to close along with the
    /// form.
    /// </summary>
    public override void Close()
    {
        GameEntry.UI.CloseUIForm(UIFormId.ItemInterfaceForm);
        base.Close();
    }

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", new UINode("Scene").As(out m_Scene).Stretched(0, c_SheetHeight - 70), c_SheetHeight)
        {
            MinHeight = 560,
            MaxZoom = 1.12f,
            Close = Close,
        };
        m_Page.Scene.Add(new UINode("Keeper").As(out m_Keeper).Stretched());
        m_Page.SetContent(
            Ui.Column(
                new UINode("Tabs").As(out m_Tabs).Sized(0, 64),
                Ui.Text("", Role.Soft, 0.5f).As(out m_Time).Sized(0, 30),
                new Shelves(CreateWare, BindWare)
                {
                    EmptyState = Ui.EmptyState(new ElfView(Species.Sootsel, ElfBody.Idle, 150), Texts.Get("UI/StoreType/Nothing")),
                }
                    .As(out m_Goods)
                    .Flexible()
            )
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Sought = ShopManager.SoldFor(ChannelListManager.Instance.SoughtItem);
        var row = GameEntry.ConfigTable.Tables.DTStoreType[Type];
        m_Scene.DestroyChildren();
        m_Scene.Add(StoreScenes.Of(row.Scene).Stretched());
        m_Keeper.DestroyChildren();
        m_Keeper.With(
            Ui.Hero(new ElfView(row.Keeper, ElfBody.Cute, 260), 2, 220).StandingAt(440, 426),
            Ui.SpeechBubble(Texts.Get(row.KeyWords), 240, 96, 1).FromTopLeft(84, 172)
        );
        if (Stores.Any())
        {
            Show();
        }
        else
        {
            // The goods haven't been requested yet. By the time they arrive, the form may show stores of another type.
            int type = Type;
            ExchangeMgr.Instance.C_GET_STORE_SHOP(
                type,
                () =>
                {
                    if (Type == type)
                    {
                        Show();
                    }
                }
            );
        }

        Follow<ExchangeStoreUpdatePureEventArgs>(Show);
        Follow<WebSocketConnectSuccessEventArgs>(ReadStores);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => SetTimer());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Stores = [];
        m_Goods.SetCount(0);
        base.OnClose(isShutdown, userData);
    }

    protected virtual Ware CreateWare() => new ExchangeStoreFormItem(Buy);

    /// <summary>
    /// The index counts within the chosen store. ShowStore gives the shelves the product count of
    /// that same store, so the two must not get out of step.
    /// </summary>
    protected virtual void BindWare(Ware ware, int index) => ((ExchangeStoreFormItem)ware).OnOpen(SelectedStore!.ProductInfos[index]);

    protected virtual void Buy(int product, int count) => ExchangeMgr.Instance.C_GET_STORE_SHOP_BUY(product, count);

    /// <summary>Reads the stores anew. Called when the time of one is over, because others may have begun.</summary>
    protected virtual void ReadStores() => ExchangeMgr.Instance.C_GET_STORE_SHOP(Type, Show);

    /// <summary>Shows the stores as they are now. The chosen one stays chosen if it still exists.</summary>
    protected void Show()
    {
        if (!Available)
        {
            return;
        }

        // Read before m_Stores is replaced, because SelectedStore is looked up in that list.
        var open = SelectedStore;
        m_Stores = [.. Stores.Where(static store => store.EndTime < 1 || TimeUtility.JudgeTime(store.EndTime))];
        if (m_Stores.Count == 0)
        {
            Close();
            return;
        }

        // On the first showing the index is only limited to the list: 2 becomes 1 if there are two
        // stores. Later the store is found by Id and Title, because the base Stores creates new
        // objects at each read, and stores without a label share the Id 0. If the store is gone,
        // FindIndex gives -1 and Math.Max turns that into the first tab.
        SelectedIndex = Math.Max(
            0,
            open == null
                ? Math.Min(SelectedIndex, m_Stores.Count - 1)
                : m_Stores.FindIndex(store => store.Id == open.Id && store.Title == open.Title)
        );
        m_Tabs.DestroyChildren();
        m_Tabs.ActiveSelf = m_Stores.Count > 1;
        var tabs = m_Tabs.Add(Ui.Tabs(Choose, [.. m_Stores.Select(static store => store.Title)]).Stretched());
        ((Toggle)tabs.Children[SelectedIndex]).SetSilently(true);
        ShowStore(open != null);
    }

    private void Choose(int index)
    {
        SelectedIndex = index;
        ShowStore(false);
    }

    private void ShowStore(bool keepsPlace)
    {
        var store = SelectedStore!;
        // A single store has no visible tab to name it, so the sign shows its title. With several,
        // the sign names the type.
        m_Page.Sign.SetTitle(m_Stores.Count > 1 ? Texts.Get(GameEntry.ConfigTable.Tables.DTStoreType[Type].KeyName) : store.Title);
        if (!keepsPlace)
        {
            SetCurrencyDisplay(
                store.Purse,
                DRUIForm.AnchorMin ?? default,
                DRUIForm.AnchorMax ?? default,
                DRUIForm.OffsetCoordinate ?? default
            );
        }

        m_Goods.SetCount(store.ProductInfos.Count, keepsPlace);
        // Comes after SetCount, so that the shelves already hold the product. One hit ends the
        // search, so later refreshes don't scroll again. Without a hit, m_Sought stays set for the
        // next tab.
        if (m_Sought > 0 && store.ProductInfos.FindIndex(product => product.Brings(m_Sought)) is >= 0 and var place)
        {
            m_Sought = 0;
            m_Goods.ShowProduct(place);
        }

        SetTimer();
    }

    private void SetTimer()
    {
        if (SelectedStore is not { } shown)
        {
            return;
        }

        if (shown.EndTime > 0)
        {
            m_Time.Value = Texts.Get("Common/RemainTime") + TimeUtility.FormatNowLeftTime_DayCh(shown.EndTime);
        }
        else if (shown.RefreshTime > 0)
        {
            m_Time.Value = Texts.Get("Common/RefreshTime") + TimeUtility.FormatNowLeftTime_DayCh(shown.RefreshTime);
        }
        else
        {
            m_Time.Value = "";
        }

        // The times of hidden tabs count too, because their stores also have to go or be refreshed
        // when the time is over.
        if (m_Stores.Exists(static store => HasPassed(store.EndTime) || HasPassed(store.RefreshTime)))
        {
            ReadStores();
        }
    }

    /// <summary>
    /// A time below 1 means that there is none, so it never passes. JudgeTime is true as long as
    /// the time is still ahead.
    /// </summary>
    private static bool HasPassed(int time) => time > 0 && !TimeUtility.JudgeTime(time);
}

/// <summary>A product in an exchange store.</summary>
public sealed class ExchangeStoreFormItem(Action<int, int> onBtnBuy) : ExChangeItemBase
{
    public void OnOpen(ExchangeShopProductInfo product)
    {
        // A reward group is shown by its first reward, so it needs at least one. The ware displays
        // that reward's id and count, but the purchase still goes by product.Id.
        var thing =
            GameEntry.ConfigTable.Tables.GetConfigIdType(product.ConfigId) == ConfigIdType.RewardGroupId
                ? RewardInfoManager.GetRewardInfoByRewardGroupId(product.ConfigId)[0]
                : new CommonRewardInfo(product.ConfigId, product.Num);
        Init(
            GameResourceMgr.GetResourceName(thing.configId),
            thing.configId,
            product.Limit,
            product.PurchaseNum,
            product.Price,
            product.Id,
            (int)product.CurrencyType,
            thing.Count
        );
    }

    protected override void Send(int id, int count) => onBtnBuy(id, count);
}
