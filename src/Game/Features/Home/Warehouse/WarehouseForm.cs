/*
 * Shows two pages, one with the goods on shelves and one with the currencies, of which only one is
 * active at a time. RefreshAll sorts the stock into m_HomePropInfos, from which RefreshItems picks
 * the goods of the chosen tab and RefreshResources builds the cells of the chosen map. Events of
 * the stock, the capacity and the currencies run these steps again while the form is open. A click
 * on a good opens a panel, through which the controller of the warehouse sells it.
 */
namespace Vantry.Game;

/// <summary>The form of the warehouse: the goods, which can be sold, and the currencies of the street.</summary>
public sealed class WarehouseForm : BuildForm
{
    /// <summary>
    /// The fewest places on the shelves: 6 rows of 5, so that a small stock still shows a full
    /// cupboard.
    /// </summary>
    private const int c_AdapterItemBaseCount = 30;
    private const int c_Columns = 5;
    private const int c_CropsTab = 1;
    private const int c_GoodsTab = 2;
    private const float c_Height = 880;

    /// <summary>
    /// The whole stock in display order. RefreshAll alone fills it, and both pages read from it.
    /// </summary>
    private readonly List<HomePropInfo> m_HomePropInfos = [];
    /// <summary>
    /// The goods that pass the filter of the current tab. The index of a cell in the list view is
    /// an index into this list.
    /// </summary>
    private readonly List<HomePropInfo> m_CurrItemModels = [];
    private Toggle[] m_ToggleItemSorts = [];
    private Toggle[] m_ToggleResourcesSorts = [];
    private UINode m_TravellingBagObj = null!;
    private UINode m_ResourcesObj = null!;
    private LinearBox m_Panels = null!;
    private Bar m_ImgUsedSpaceProgress = null!;
    private ListView m_Adapter = null!;
    private CommonEntityUIItemGridAdapter m_ResourcesAdapter = null!;
    private int m_ItemSortIndex;
    private MapType m_ResourcesSort = MapType.Mock;

    /// <summary>
    /// Read anew at each use, and null when there is no warehouse record; the refresh methods then
    /// show no goods and a capacity of 0.
    /// </summary>
    private static WarehouseBuildingInfo? Cupboard => BuildingMgr.Instance.WarehouseInfo;

    protected override UINode Build()
    {
        CreatePage(c_Height, Theme.Buy);
        Page.SetContent(
            Ui.Stack(
                Ui.Row(
                        Ui.Picture("MainUI/Function/Warehouse", 52),
                        new Bar(Theme.Go).As(out m_ImgUsedSpaceProgress).Flexible().Sized(300, 38),
                        Ui.Button(
                                Texts.Get("UI/Backpack/MoreRoom"),
                                Theme.Go,
                                static () => GameEntry.UI.OpenUIForm(UIFormId.WarehouseCapacityExplainForm)
                            )
                            .Named("BtnTip")
                            .Sized(200, 58)
                    )
                    .Sized(690, 60)
                    .AtAnchor(0.5f, 1),
                BuildGoods(),
                BuildPurse()
            )
        );
        // The order of these tabs matters: OnBtnWarehouseSort takes index 0 for the goods, and
        // OnOpen puts a red dot on child 1, the purse.
        m_Panels = Page.Overlay.Add(
            Ui.SheetTabs(
                    0,
                    OnBtnWarehouseSort,
                    ("MainUI/Function/Warehouse", Texts.Get("UI/Backpack/Things")),
                    (CurrencyType.Gold.Picture, Texts.Get("UI/Backpack/Purse"))
                )
                .AtAnchor(0.5f, 0, 0, c_Height - 6)
        );
        return Page;
    }

    // The cupboard with the goods, and tabs for their kinds.
    private UINode BuildGoods()
    {
        // The order of the labels must match Filter, which gets the index of the tab: 1 for crops,
        // 2 for goods, and the rest for the first tab.
        var kinds = Ui.Tabs(
            OnToggleItemSortChanged,
            Texts.Get("UI/Warehouse/All"),
            Texts.Get("UI/Warehouse/Crops"),
            Texts.Get("UI/Warehouse/Goods")
        );
        m_ToggleItemSorts = [.. kinds.Children.OfType<Toggle>()];
        m_Adapter = new ListView(static () => new WarehouseCell(), BindCell)
        {
            Columns = c_Columns,
            CellSize = new Vector2(125, 142),
            Gap = 0,
            ContentPadding = new Padding(6, 8),
        };
        return Ui.Stack(
                kinds.Sized(690, 64).AtAnchor(0.5f, 1),
                new Surface("Cupboard", PageSurfaces.Cupboard, 24).Stretched(0, 0, 0, 74).With(m_Adapter.Stretched(22, 22, 22, 22))
            )
            .As(out m_TravellingBagObj)
            .Stretched(0, 0, 0, 72);
    }

    // The currencies, and tabs for the maps where they are used.
    private UINode BuildPurse()
    {
        // The index of a tab plus 1 is cast to MapType, so the tabs must follow the values of that
        // enum. OnOpen relies on this too when it pairs MapType.Mock with the second toggle.
        var maps = Ui.Tabs(
            index => OnToggleResourcesSortChanged((MapType)(index + 1)),
            Texts.Get("Function/MainMap"),
            Texts.Get("Function/OperateMap")
        );
        m_ToggleResourcesSorts = [.. maps.Children.OfType<Toggle>()];
        return Ui.Stack(
                maps.Sized(690, 64).AtAnchor(0.5f, 1),
                new CommonEntityUIItemGridAdapter { ContentPadding = new Padding(4, 4) }
                    .As(out m_ResourcesAdapter)
                    .Stretched(40, 0, 40, 80)
            )
            .As(out m_ResourcesObj)
            .Stretched(0, 0, 0, 72);
    }

    protected override void OnOpen(object? userData)
    {
        // The controller known to BuildingMgr comes before userData, which counts only when there
        // is none.
        base.OnOpen(BuildingMgr.Instance.GetBuild<WarehouseBuildItemCtrl>(BuildType.Warehouse) ?? userData);
        // Every opening starts from the same state: the goods page, the first kind of goods and
        // the Mock tab of the purse, whatever was chosen before.
        m_ItemSortIndex = 0;
        m_ResourcesSort = MapType.Mock;
        ((Toggle)m_Panels.Children[0]).SetSilently(true);
        m_ToggleResourcesSorts[1].SetSilently(true);
        // Fills both pages, the hidden one too, so that OnBtnWarehouseSort only has to switch
        // which of them is active.
        RefreshAll();
        OnBtnWarehouseSort(0);
        ShowRedDot((UINode)m_Panels.Children[1], "Warehouse");
        ShowRedDot(m_ToggleResourcesSorts[1], "Warehouse.Mock");
        ShowRedDot(m_ToggleResourcesSorts[0], "Warehouse.Merge");
        CheckBuildGuide();
        // A change of the stock affects the shelves, the purse and the bar, so it refreshes all of
        // them. A change of a currency affects the purse alone.
        Follow<WarehouseCapacityUpdateEventArgs>(RefreshAll);
        Follow<HomePropUpdateEventArgs>(RefreshAll);
        Follow<CurrencyUpdateEventArgs>(() => RefreshResources(true));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // Empties the grids and the lists, so that the closed form keeps no goods. OnOpen fills
        // them again through RefreshAll.
        m_Adapter.SetCount(0);
        m_ResourcesAdapter.SetItems([]);
        m_HomePropInfos.Clear();
        m_CurrItemModels.Clear();
        base.OnClose(isShutdown, userData);
    }

    // The elf that works there raises the capacity.
    protected override void OnBuildWorkElfUpdate()
    {
        base.OnBuildWorkElfUpdate();
        RefreshCapacity();
    }

    protected override void OnBuildLevelUpdate()
    {
        base.OnBuildLevelUpdate();
        RefreshCapacity();
    }

    /// <summary>
    /// The sorted list has to be rebuilt first, since RefreshItems and RefreshResources select from
    /// it. Goods are ordered by SortID, then the higher quality first, and ConfigId settles ties,
    /// so that goods don't swap places between refreshes.
    /// </summary>
    private void RefreshAll()
    {
        m_HomePropInfos.Clear();
        m_HomePropInfos.AddRange(
            (Cupboard?.Props.Values ?? Enumerable.Empty<HomePropInfo>())
                .OrderBy(static prop => prop.HomeItemDef.SortID)
                .ThenByDescending(static prop => prop.HomeItemDef.Quality)
                .ThenBy(static prop => prop.ConfigId)
        );
        RefreshItems(true);
        RefreshResources(true);
        RefreshCapacity();
    }

    private void RefreshCapacity()
    {
        int used = Cupboard?.CurrCapacity ?? 0;
        int max = Cupboard?.MaxCapacity ?? 0;
        // Without a warehouse or any capacity the bar is full rather than the result of a division
        // by zero. It has the Stop color then as well, because 0 >= 0.
        m_ImgUsedSpaceProgress.FillAmount = max > 0 ? Math.Min(1, used / (float)max) : 1;
        m_ImgUsedSpaceProgress.Color = used >= max ? Theme.Stop : Theme.Go;
        m_ImgUsedSpaceProgress.Caption = $"{used}/{max}";
    }

    private void RefreshItems(bool keepsPlace)
    {
        m_CurrItemModels.Clear();
        m_CurrItemModels.AddRange(m_HomePropInfos.Where(prop => Filter(m_ItemSortIndex, prop.HomeItemDef)));
        // Rounds the number of goods up to whole rows, with at least 30 places: 7 goods round to
        // 10 and get 30 places, while 32 goods give (32 + 4) / 5 * 5 = 35. BindCell leaves the
        // places after the last good empty.
        m_Adapter.SetCount(Math.Max(c_AdapterItemBaseCount, (m_CurrItemModels.Count + c_Columns - 1) / c_Columns * c_Columns), keepsPlace);
        // The count often stays the same, such as 30, while the goods behind it change, so the
        // cells have to be bound again in any case.
        m_Adapter.Rebind();
    }

    /// <summary>
    /// Builds the cells of the chosen map from the ids and numbers of the stock. Switching the map
    /// passes false for keepsPlace, and refreshes of the same map pass true.
    /// </summary>
    private void RefreshResources(bool keepsPlace)
    {
        CommonEntityUIItemParams[] cells =
        [
            .. PurseCells.Of(m_ResourcesSort, m_HomePropInfos.Select(static prop => (prop.ConfigId, prop.Num))),
        ];
        foreach (var cell in cells)
        {
            // Only a cell whose id is in the stock with a price above 0 gets the sale panel as its
            // click. Other cells keep what PurseCells gave them.
            if (m_HomePropInfos.Find(prop => prop.ConfigId == cell.ConfigId && PriceOf(prop) > 0) is { } spare)
            {
                cell.OnClick = _ => OnItemClick(spare);
            }
        }

        m_ResourcesAdapter.SetItems(cells, keepsPlace);
    }

    /// <summary>
    /// The price can depend on the stars of the recipe with the same id; goods without one count as
    /// 0 stars.
    /// </summary>
    private static int PriceOf(HomePropInfo prop) =>
        KitchenRules.PriceOf(GameEntry.ConfigTable.Tables, prop.HomeItemDef, CookingMgr.Instance.GetCookbook(prop.ConfigId)?.Star ?? 0);

    /// <summary>
    /// The first tab takes goods by TakeUpSpace and not by type, so goods that need no room are
    /// missing there. The other two tabs go by type alone and ignore the room.
    /// </summary>
    private static bool Filter(int index, DRHomeItemDef item) =>
        index switch
        {
            c_CropsTab => item.HomeItemType == HomeItemType.Crop,
            c_GoodsTab => item.HomeItemType is HomeItemType.Product or HomeItemType.Materials,
            _ => item.TakeUpSpace,
        };

    /// <summary>
    /// An index past the last good gives null, which Show draws as an empty shelf.
    /// </summary>
    private void BindCell(UINode cell, int index) => ((WarehouseCell)cell).Show(m_CurrItemModels.ElementAtOrDefault(index), OnItemClick);

    private void OnToggleItemSortChanged(int index)
    {
        m_ItemSortIndex = index;
        RefreshItems(false);
    }

    private void OnToggleResourcesSortChanged(MapType map)
    {
        m_ResourcesSort = map;
        RefreshResources(false);
    }

    /// <summary>
    /// Only switches between the pages. Their contents come from the refresh methods, which don't
    /// depend on the page that is active.
    /// </summary>
    private void OnBtnWarehouseSort(int index)
    {
        m_TravellingBagObj.ActiveSelf = index == 0;
        m_ResourcesObj.ActiveSelf = index != 0;
        if (index == 0)
        {
            // Brings the toggle in line with m_ItemSortIndex, which stays as it is while the purse
            // is shown and which OnOpen sets back to 0.
            m_ToggleItemSorts[m_ItemSortIndex].SetSilently(true);
        }
    }

    /// <summary>
    /// Opens the panel of a good, with a sale in copper coins if it has a price. The limit is the
    /// number in stock at the time of the click, and the sale passes only the id and the chosen
    /// count to the controller.
    /// </summary>
    private void OnItemClick(HomePropInfo prop)
    {
        // Goods without a price can't be sold.
        int id = prop.ConfigId;
        int price = PriceOf(prop);
        GameEntry.UI.OpenUIForm(
            UIFormId.ItemInterfaceForm,
            new ItemInterfaceFormParam(
                id,
                price > 0 ? ItemInterfaceFormParam.Sells : ItemInterfaceFormParam.Tells,
                CurrencyConfigId: (int)CurrencyType.CopperCoin,
                ExchangeBuyUnitPrice: price,
                MaxExchangeBuyNum: prop.Num,
                OnSell: count => ((WarehouseBuildItemCtrl)m_BuildItemCtrl).SellProp(id, count)
            )
        );
    }

    private void ShowRedDot(UINode tab, string path) =>
        WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(tab, path) { Corner = new Vector2(-6, -8) });
}

/// <summary>A place on a shelf, with the number of goods of one kind.</summary>
internal sealed class WarehouseCell : Button
{
    /// <summary>
    /// Holds what depends on the good, apart from the shelf, so that Show can clear it and leave
    /// the shelf in place.
    /// </summary>
    private readonly UINode m_Content = new UINode("Content").Stretched();
    private Action? m_OnClick;

    public WarehouseCell()
        : base(nameof(WarehouseCell))
    {
        this.With(new Surface("Shelf", PageSurfaces.Shelf, 16).Sized(122, 18).AtAnchor(0.5f, 0, 0, 16), m_Content);
        // Added once, and looks up m_OnClick at each click. If Show added handlers instead, a cell
        // that is bound again would still call those of earlier goods.
        Clicked += () => m_OnClick?.Invoke();
    }

    /// <summary>
    /// Makes the cell anew for one good, or for an empty place when prop is null: then it has
    /// neither content nor a click action.
    /// </summary>
    public void Show(HomePropInfo? prop, Action<HomePropInfo> onClick)
    {
        m_Content.DestroyChildren();
        m_OnClick = prop == null ? null : () => onClick(prop);
        if (prop != null)
        {
            m_Content.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(prop.ConfigId), 100).AtAnchor(0.5f, 0, 0, 30));
            if (GameEntry.ConfigTable.Tables.DTHomeItemDef.GetOrDefault(prop.ConfigId) is { HomeItemType: HomeItemType.PerfectFood })
            {
                m_Content.Add(Ui.Picture("Common/jy_cp_wmgl_icon", 36).AtAnchor(1, 1, -8, -14));
            }

            m_Content
                .Add(
                    new Surface("ShelfTag", Surfaces.Badge, 4) { Color = Theme.Cream }
                        .Sized(58, 28)
                        .AtAnchor(0.5f, 0, 0, 2)
                )
                .Add(Ui.Text($"{prop.Num}", Role.Note, 0.5f).Stretched(4, 2, 4, 0));
        }
    }
}
