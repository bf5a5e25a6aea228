namespace Vantry.Game;

/// <summary>The player's bag: the items, which a tap puts back onto the map, and on another page the currencies.</summary>
public sealed class BackpackForm : UGuiForm
{
    private const float c_SlideTime = 0.3f;

    private static readonly string[] s_Kinds =
    [
        "MainUI/Function/Backpack",
        "Item/210405",
        "Thing/Cottage",
        "Item/200201",
        "Item/400500",
        "Item/330301",
    ];

    private readonly List<TravellingBagItemInfo> m_Things = [];
    private readonly List<Tab> m_KindTabs = [];
    private Toggle[] m_MapTabs = [];
    private Surface m_Content = null!;
    private UINode m_BagPanel = null!;
    private UINode m_ResourcesPanel = null!;
    private Bar m_UsedSpace = null!;
    private TextButton m_BtnOrder = null!;
    private ListView m_Grid = null!;
    private CommonEntityUIItemGridAdapter m_ResourcesGrid = null!;
    private LinearBox m_Bookmarks = null!;
    private LinearBox m_TxtPurseEmpty = null!;
    private UINode m_OnlyPockets = null!;
    private int m_ItemSortIndex;
    private MapType m_MapType = MapType.Merge;
    private bool m_IsAnimPlaying;

    private static BackpackMgr Bag => BackpackMgr.Instance;

    public override void Close() => Slide(-m_Content.SizeDelta.Y - 200, base.Close);

    protected override UINode Build()
    {
        m_Content = new Surface("Satchel", BagSurfaces.Satchel, 120) { Color = Colors.Rgb(0xE8836A), IsPressTarget = true };
        m_Content.With(
            new Surface("Lining", BagSurfaces.Lining) { Color = Colors.Rgb(0xE8836A) }.FromTopLeft(36, 168, 622, 836),
            BuildBag().As(out m_BagPanel).Stretched(),
            BuildResources().As(out m_ResourcesPanel).Stretched().Hidden(),
            new CloseButton().OnClicked(Close).AtAnchor(1, 1, 4, 60)
        );
        m_Bookmarks = m_Content.Add(
            Ui.SheetTabs(
                    0,
                    OnBtnBackpackSort,
                    ("MainUI/Function/Backpack", Texts.Get("UI/Backpack/Things")),
                    (CurrencyType.Gold.Picture, Texts.Get("UI/Backpack/Purse"))
                )
                .AtAnchor(0.5f, 1, 0, 78)
        );
        return m_Content.Sized(694, 1004).AtAnchor(0.5f, 0);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_ItemSortIndex = 0;
        m_MapType = MapType.Merge;
        m_MapTabs[0].SetSilently(true);
        m_Bookmarks.Children.OfType<Toggle>().First().SetSilently(true);
        RefreshTravellingBagModels();
        RefreshResourcesModels();
        OnBtnBackpackSort(0);
        Follow<CurrencyUpdateEventArgs>(() => RefreshResourcesModels(true));
        Follow<BackpackTravellingBagUpdateEventArgs>(() => RefreshTravellingBagModels(true));
        Follow<BackpackTravellingBagUpperLimitUpdateEventArgs>(() => RefreshTravellingBagModels(true));
        ShowRedDot(m_Bookmarks.Children.Last(), "Backpack");
        ShowRedDot(m_MapTabs[0], "Backpack.Merge");
        ShowRedDot(m_MapTabs[1], "Backpack.Mock");
        m_Content.AnchoredPosition = new Vector2(0, -m_Content.SizeDelta.Y);
        Slide(0, static () => { });
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_IsAnimPlaying = false;
        m_Grid.SetCount(0);
        m_ResourcesGrid.SetItems([]);
        base.OnClose(isShutdown, userData);
    }

    private void ShowRedDot(Node tab, string path) =>
        WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam((UINode)tab, path) { Corner = new Vector2(-6, -8) });

    private UINode BuildBag()
    {
        var kinds = new LinearBox(true) { Gap = 6 };
        var group = new ToggleGroup();
        for (int i = 0; i < s_Kinds.Length; i++)
        {
            int index = i;
            var tab = new Tab("") { Group = group }.Sized(66, 60);
            tab.Add(Ui.Picture(s_Kinds[i]).Stretched(10, 8, 10, 8));
            tab.Changed += isOn => OnToggleItemSortChanged(index, isOn);
            m_KindTabs.Add(kinds.Add(tab));
        }

        return Ui.Stack(
            Ui.Row(
                    Ui.Picture("MainUI/Function/Backpack", 60),
                    new Bar(Theme.Buy).As(out m_UsedSpace).Flexible().Sized(300, 38),
                    Ui.Button(Texts.Get("UI/Backpack/MoreRoom"), Theme.Go, OnBtnExpansion).Named("BtnExpansion").Sized(190, 62)
                )
                .FromTopLeft(64, 40, 566, 68),
            kinds.FromTopLeft(54, 190, 440, 62),
            Ui.Button("", Theme.Calm, OnBtnOrder).As(out m_BtnOrder).FromTopLeft(500, 192, 140, 56),
            new ListView(static () => new BagCell(), BindCell)
            {
                Columns = 5,
                CellSize = new Vector2(108, 106),
                Gap = 10,
                ContentPadding = new Padding(4, 4),
                Recycled = static cell => ((BagCell)cell).Clear(),
            }
                .As(out m_Grid)
                .FromTopLeft(54, 266, 596, 720),
            Ui.Card()
                .With(Ui.Paragraph(Texts.Get("UI/Backpack/Empty"), Role.Body, 0.5f).Stretched(24, 12, 24, 12))
                .As(out m_OnlyPockets)
                .FromTopLeft(97, 440, 500, 130)
        );
    }

    private UINode BuildResources()
    {
        var maps = Ui.Tabs(
            index => OnToggleResourcesSortChanged((MapType)(index + 1)),
            Texts.Get("Function/MainMap"),
            Texts.Get("Function/OperateMap")
        );
        m_MapTabs = [.. maps.Children.OfType<Toggle>()];
        return Ui.Stack(
            Ui.Picture(CurrencyType.Gold.Picture, 60).FromTopLeft(64, 44, 60),
            Ui.Paragraph(Texts.Get("UI/Backpack/PurseHint"), Role.Label).FromTopLeft(140, 36, 490, 76),
            maps.FromTopLeft(54, 190, 586, 60),
            new CommonEntityUIItemGridAdapter { ContentPadding = new Padding(4, 4) }
                .As(out m_ResourcesGrid)
                .FromTopLeft(54, 266, 596, 720),
            Ui.EmptyState(Ui.Picture("MainUI/Function/Backpack", 150), Texts.Get("UI/Backpack/PurseEmpty"))
                .As(out m_TxtPurseEmpty)
                .FromTopLeft(54, 360, 596, 280)
        );
    }

    private void OnBtnBackpackSort(int index)
    {
        m_BagPanel.ActiveSelf = index == 0;
        m_ResourcesPanel.ActiveSelf = index == 1;
        if (index == 0)
        {
            m_KindTabs[m_ItemSortIndex].SetSilently(true);
        }
    }

    private void OnToggleItemSortChanged(int index, bool isOn)
    {
        if (isOn)
        {
            m_ItemSortIndex = index;
            RefreshTravellingBagModels();
        }
    }

    private void OnToggleResourcesSortChanged(MapType map)
    {
        if (map == MapType.Mock && !FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap, isShowTip: true))
        {
            m_MapTabs[0].SetSilently(true);
            return;
        }

        m_MapType = map;
        RefreshResourcesModels();
    }

    // The button shows the current order, and a tap changes it.
    private void OnBtnOrder()
    {
        Bag.SortByQuality = !Bag.SortByQuality;
        RefreshTravellingBagModels();
    }

    private static void OnBtnExpansion() =>
        GameEntry.UI.OpenUIForm(
            UIFormId.CommonExpansionForm,
            new CommonExpansionFormParams(Bag.TravellingBagItemUpperLimit, CurrencyType.BagExpansionItem)
        );

    private void RefreshTravellingBagModels(bool keepsPlace = false)
    {
        m_Things.Clear();
        var shown = Bag.TravellingBagDic.Values.Where(item => m_ItemSortIndex == 0 || (int)item.ItemDef.HandbookType == m_ItemSortIndex);
        m_Things.AddRange(
            Bag.SortByQuality
                ? shown.OrderByDescending(static item => item.ItemDef.Quality).ThenBy(static item => item.ItemDef.ID)
                : shown.OrderByDescending(static item => item.PutInTime)
        );
        m_BtnOrder.Label = Texts.Get(Bag.SortByQuality ? "UI/Backpack/Best" : "UI/Backpack/New");
        m_OnlyPockets.ActiveSelf = m_Things.Count == 0;
        m_Grid.SetCount(Math.Max(m_Things.Count, Bag.TravellingBagItemUpperLimit), keepsPlace);
        int used = Bag.GetItemTotalCount();
        int limit = Bag.TravellingBagItemUpperLimit;
        m_UsedSpace.FillAmount = limit > 0 ? Math.Min(1, used / (float)limit) : 1;
        m_UsedSpace.Color = Bag.TravellingBagIsFull ? Theme.Stop : Theme.Buy;
        m_UsedSpace.Caption = $"{used}/{limit}";
    }

    private void BindCell(UINode cell, int index) => ((BagCell)cell).Show(m_Things.ElementAtOrDefault(index), OnTravellingBagItemClick);

    private static void OnTravellingBagItemClick(TravellingBagItemInfo item) => Bag.TakeOutOfTravellingBag(item.ItemId, isShowTips: true);

    private void RefreshResourcesModels(bool keepsPlace = false)
    {
        var cells = PurseCells.Of(
            m_MapType,
            BuildingMgr.Instance.WarehouseInfo is { } warehouse
                ? warehouse
                    .Props.Values.OrderBy(static prop => prop.HomeItemDef.Quality)
                    .ThenBy(static prop => prop.ConfigId)
                    .Select(static prop => (prop.ConfigId, prop.Num))
                : []
        );
        m_ResourcesGrid.SetItems(cells, keepsPlace);
        m_TxtPurseEmpty.ActiveSelf = !cells.Any();
    }

    // Another call during the animation is ignored.
    private void Slide(float height, Action onDone)
    {
        if (m_IsAnimPlaying)
        {
            return;
        }

        m_IsAnimPlaying = true;
        WhileOpen
            .Tween(() => m_Content.AnchoredPosition.Y, y => m_Content.AnchoredPosition = new Vector2(0, y), height, c_SlideTime)
            .SetEase(Eases.InCubic)
            .OnComplete(() =>
            {
                m_IsAnimPlaying = false;
                onDone();
            });
    }
}
