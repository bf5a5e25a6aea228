namespace Vantry.Game;

/// <summary>The shop of a stage: items that are put onto the board at once, and packed ones for the bag.</summary>
public sealed class StageStoreForm : CoinStoreForm
{
    private static readonly int[] s_Purse = [(int)CurrencyType.Gold, (int)CurrencyType.Wood, (int)CurrencyType.Diamond];

    private static StageStoreMgr Store => StageStoreMgr.Instance;

    // The id of the stage's shop among the types of stores.
    protected override int Type => StoreId.Stages;

    protected override IEnumerable<ExchangeShopInfo> Stores =>
        [StoreOf(Texts.Get("UI/Backpack/Things"), StageStoreMgr.Things), StoreOf(Texts.Get("Stage/Store/FromBag"), BagProps)];

    private static IEnumerable<DRStageItemDef> BagProps => StageStoreMgr.Props.OrderByDescending(Store.IsUnlocked);

    private int Kind => StageWareKind.Thing + SelectedIndex;

    protected override void OnOpen(object? userData)
    {
        SelectedIndex = (userData as int? ?? StageWareKind.Thing) - StageWareKind.Thing;
        base.OnOpen(userData);
        Follow<StageStoreUpdateEventArgs>(Show);
    }

    protected override Ware CreateWare() => new StageWare();

    protected override void BindWare(Ware ware, int index) =>
        ((StageWare)ware).Show(Kind, (Kind == StageWareKind.Thing ? StageStoreMgr.Things : BagProps).ElementAt(index));

    protected override void ReadStores()
    {
        if (Store.IsGetDataComplete)
        {
            Store.InitData();
        }
    }

    private static ExchangeShopInfo StoreOf(string title, IEnumerable<DRStageItemDef> items) =>
        new()
        {
            Title = title,
            Purse = s_Purse,
            RefreshTime = Store.RefreshTime,
            ProductInfos = [.. items.Select(static item => new ExchangeShopProductInfo(item.ID, item.ID, 1, 0, 0))],
        };
}

/// <summary>A product of the stage's shop. The first ones are cheap, and each further one costs diamonds.</summary>
public sealed class StageWare : Ware
{
    private DRStageItemDef? m_Item;
    private int m_Type;

    public StageWare()
        : base(nameof(StageWare)) => m_BtnBuy.WithoutDoubleClick();

    public void Show(int type, DRStageItemDef item)
    {
        m_Type = type;
        m_Item = item;
        Name = $"Goods{item.ID}";
        int sold = StageStoreMgr.Instance.SoldOf(type, item);
        var price = type == StageWareKind.Thing || StageStoreMgr.Instance.IsUnlocked(item) ? StageRules.PriceOf(item, sold) : null;
        Show(Ui.Picture("Item/" + item.Prefab, c_ThingSize), item.Name, price == null);
        m_QuotaText.Value =
            price != null && item.BuyValueA != null && sold < item.ValueACount
                ? Texts.Get("Stage/Store/Left", item.ValueACount - sold)
                : "";
        if (price is { } asked)
        {
            ShowPrice((int)asked.Type, asked.Price);
        }
        else
        {
            Lock(Texts.Get("Stage/Store/Locked"));
        }
    }

    protected override void OnBuyItem()
    {
        if (m_Item is not { } item || m_LockTxt.Value != "")
        {
            return;
        }

        int type = m_Type;
        // The price rises with each purchase, so the player confirms each one that costs diamonds.
        if (StageRules.PriceOf(item, StageStoreMgr.Instance.SoldOf(type, item)) is (CurrencyType.Diamond, var price))
        {
            GameEntry.UI.OpenDialog(
                new DialogParams
                {
                    ContentMode = DialogContent.Price,
                    Title = item.Name,
                    Amount = $"{price}",
                    Message = Texts.Get("Common/BuyThisCommodity"),
                    ItemEntityID = (int)CurrencyType.Diamond,
                    OnClickConfirm = _ => StageStoreMgr.Instance.Buy(type, item),
                }
            );
            return;
        }

        StageStoreMgr.Instance.Buy(type, item);
    }
}
