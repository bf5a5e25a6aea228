namespace Vantry.Game;

/// <summary>Lists everything that produces for the player: the machines and helpers of Vantry, and the buildings of Cloudrow.</summary>
public sealed class ProductionOverViewForm : UGuiForm
{
    private const int c_MachineHeight = 190;
    private const int c_HelperHeight = 132;
    private const int c_PriorityElfHeight = 220;
    private const int c_FoldedHeight = 220;
    private const int c_UnfoldedHeight = 340;
    private const float c_SheetHeight = 1010;

    private readonly List<OverViewItemModel> m_Models = [];
    private readonly Dictionary<SubItemType, Stack<ProductionOverViewFormSubItem>> m_Parked = [];
    private readonly List<Toggle> m_Toggles = [];
    private ScenePage m_Page = null!;
    private ListView m_Adapter = null!;
    private Text m_TxtNothing = null!;
    private OverViewSort m_CurrSort;

    public enum SubItemType : byte
    {
        AutoMachine,
        FocusHarvest,
        Magnet,
        PriorityElf,
        ProductBuild,
    }

    private IEnumerable<ProductionOverViewFormSubItem> VisiblePanels =>
        m_Adapter
            .Cells.Values.Select(static cell => cell.ChildCount > 0 ? cell.Children[0] as ProductionOverViewFormSubItem : null)
            .OfType<ProductionOverViewFormSubItem>();

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("Function/Overview"), Scenery.Garden, c_SheetHeight)
        {
            MinHeight = 420,
            MaxZoom = 1.8f,
            Close = Close,
        };
        m_Page.Scene.Add(Ui.Picture("Item/221004", 180).StandingAt(482, 322));
        m_Page.Scene.Add(new ElfView(Species.Petalpip, ElfBody.Cute, 190).StandingAt(318, 326));
        var tabs = m_Page.AddTabs(
            0,
            index => Show((OverViewSort)index),
            ("MainUI/Function/MainMap", Texts.Get("Function/MainMap")),
            ("MainUI/Function/OperateMap", Texts.Get("Function/OperateMap"))
        );
        m_Toggles.AddRange(tabs.Children.OfType<Toggle>());
        m_Page.SetContent(
            Ui.Column(
                new ListView(static () => new UINode("Row"), Bind)
                {
                    Gap = 12,
                    ContentPadding = new Padding(0, 6, 14, 6),
                    HeightOf = HeightOf,
                    Recycled = ParkPanel,
                }
                    .As(out m_Adapter)
                    .Flexible(),
                Ui.Paragraph(Texts.Get("UI/Overview/Nothing"), Role.Soft, 0.5f).As(out m_TxtNothing)
            )
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_CurrSort = MapMgr.Instance switch
        {
            { IsInGardenMap: true } => OverViewSort.Merge,
            { IsInHomeMap: true } => OverViewSort.Mock,
            _ => m_CurrSort,
        };
        m_Toggles[(int)m_CurrSort].SetSilently(true);
        Show(m_CurrSort);
        WhileOpen.Subscribe<AutoMachineUpdateEntityEventArgs>(e =>
            ForEachPanel<ProductionOverViewFormAutoMachine>(OverViewSort.Merge, panel => panel.AutoMachineUpdateEntity(e))
        );
        WhileOpen.Subscribe<PriorityElfUpdateEntityEventArgs>(_ =>
            ForEachPanel<ProductionOverViewFormPriorityElf>(OverViewSort.Merge, static panel => panel.UpdateSelectedCount())
        );
        WhileOpen.Subscribe<FocusHarvestUpdateEeventArgs>(_ =>
            ForEachPanel<ProductionOverViewFormFocusHarvest>(OverViewSort.Merge, static panel => panel.SelectCollect())
        );
        WhileOpen.Subscribe<RightsUpdateEventArgs>(OnRightsUpdate);
        Follow<CurrencyUpdateEventArgs>(m_Adapter.Rebind, e => e.CurrencyType == CurrencyType.Magnet && m_CurrSort == OverViewSort.Merge);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => OnSecond());
        WhileOpen.Subscribe<ProductBuildUpdateEventArgs>(e => ForBuildingPanel(e.BuildCtrl, static panel => panel.OnProductBuildUpdate()));
        WhileOpen.Subscribe<BuildWorkElfUpdateEventArgs>(e =>
            ForBuildingPanel(e.BuildItemCtrl, static panel => panel.OnBuildWorkElfUpdate())
        );
        WhileOpen.Subscribe<ProductBuildProductionCompletionEventArgs>(e =>
            ForBuildingPanel(e.BuildCtrl, panel => panel.OnProductionCompletion(e.ProductQueueItem))
        );
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Adapter.SetCount(0);
        m_Models.Clear();
        base.OnClose(isShutdown, userData);
    }

    private void OnSecond()
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        foreach (var panel in VisiblePanels)
        {
            panel.Refresh(now);
        }
    }

    private void Show(OverViewSort sort)
    {
        if (sort == OverViewSort.Mock && !FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap))
        {
            FunctionUnlockMgr.Instance.ShowUnlockConditionUnmetTip(GameFunctionType.OperateMap);
            m_Toggles[0].SetSilently(true);
            return;
        }

        m_CurrSort = sort;
        RefreshAdapter();
    }

    private void RefreshAdapter()
    {
        // Returns the contents of the old rows, so that they can be reused.
        m_Adapter.SetCount(0);
        m_Models.Clear();
        m_Models.AddRange(
            m_CurrSort == OverViewSort.Merge
                ? MergeRows()
                : BuildingMgr
                    .Instance.GetBuilds(BuildType.ProductBuild)
                    .OfType<ProductBuildItemCtrl>()
                    .Where(static build => !build.BuildInfo.IsBuildingToBeRepaired)
                    .OrderBy(static build => build.BuildDef.BuildID)
                    .Select(static build => new OverViewItemModel(SubItemType.ProductBuild, BuildCtrl: build))
        );
        m_Adapter.SetCount(m_Models.Count);
        m_TxtNothing.ActiveSelf = m_Models.Count == 0;
    }

    // The rows of Vantry: first the helpers, then all machines.
    private static IEnumerable<OverViewItemModel> MergeRows()
    {
        yield return new OverViewItemModel(SubItemType.FocusHarvest);
        if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Magnet))
        {
            yield return new OverViewItemModel(SubItemType.Magnet);
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Magnet);
        }

        if (MapMgr.Instance.IsInGardenMap)
        {
            yield return new OverViewItemModel(SubItemType.PriorityElf);
        }

        var machines = ItemMgr
            .Instance.ItemConfigDic.Where(static kind => kind.Key.Categories.Exists(MachineRules.IsMachine))
            .SelectMany(static kind => kind.Value)
            .OfType<AutoMachineItemCtrl>()
            .Where(static machine => machine.Info is { Dead: false, MapId: Map.Island })
            .OrderBy(static machine => machine.Info.DefId.ToString(CultureInfo.InvariantCulture), StringComparer.Ordinal)
            .ThenBy(static machine => machine.Info.CreateTime);
        foreach (var machine in machines)
        {
            yield return new OverViewItemModel(SubItemType.AutoMachine, machine);
        }
    }

    private float HeightOf(int index) =>
        m_Models[index] switch
        {
            { SubItemType: SubItemType.AutoMachine } => c_MachineHeight,
            { SubItemType: SubItemType.PriorityElf } => c_PriorityElfHeight,
            { SubItemType: SubItemType.ProductBuild, IsExpand: var isExpand } => isExpand ? c_UnfoldedHeight : c_FoldedHeight,
            _ => c_HelperHeight,
        };

    private void Bind(UINode row, int index)
    {
        var model = m_Models[index];
        ParkPanel(row);
        var panel =
            m_Parked.GetValueOrDefault(model.SubItemType)?.TryPop(out var parked) == true ? parked : CreateSubItem(model.SubItemType);
        row.Add(panel);
        panel.Stretched();
        panel.Open(model);
    }

    private ProductionOverViewFormSubItem CreateSubItem(SubItemType kind) =>
        kind switch
        {
            SubItemType.AutoMachine => new ProductionOverViewFormAutoMachine(),
            SubItemType.FocusHarvest => new ProductionOverViewFormFocusHarvest(),
            SubItemType.Magnet => new ProductionOverViewFormMagnet(),
            SubItemType.PriorityElf => new ProductionOverViewFormPriorityElf(),
            _ => new ProductionOverViewFormProductBuild(OnProductBuildUnfoldFormula),
        };

    // Keeps the content of a row that is scrolled out of sight, so that another row of the same kind can use it.
    private void ParkPanel(UINode row)
    {
        if (row.ChildCount == 0 || row.Children[0] is not ProductionOverViewFormSubItem { Model: { } model } panel)
        {
            return;
        }

        panel.Close();
        m_Page.Add(panel);
        if (!m_Parked.TryGetValue(model.SubItemType, out var parkedPanels))
        {
            parkedPanels = [];
            m_Parked.Add(model.SubItemType, parkedPanels);
        }

        parkedPanels.Push(panel);
    }

    // Only one building at a time shows what it can make.
    private void OnProductBuildUnfoldFormula(OverViewItemModel changed, bool isShow)
    {
        foreach (var model in m_Models.Where(model => model.IsExpand != (isShow && model == changed)))
        {
            int index = m_Models.IndexOf(model);
            model.IsExpand = !model.IsExpand;
            m_Adapter.Resize(index, HeightOf(index));
            VisiblePanels
                .OfType<ProductionOverViewFormProductBuild>()
                .FirstOrDefault(panel => panel.Model == model)
                ?.SetShowFormula(model.IsExpand);
        }
    }

    private void OnRightsUpdate(RightsUpdateEventArgs e)
    {
        if (m_CurrSort == OverViewSort.Merge && e.RightsType is RightsType.FocusHarvest or RightsType.MagnetFreeTimePerDay)
        {
            m_Adapter.Rebind();
        }
    }

    private void ForBuildingPanel(BuildItemCtrl? build, Action<ProductionOverViewFormProductBuild> action) =>
        ForEachPanel<ProductionOverViewFormProductBuild>(
            OverViewSort.Mock,
            panel =>
            {
                if (panel.Model?.BuildCtrl == build)
                {
                    action(panel);
                }
            }
        );

    private void ForEachPanel<T>(OverViewSort sort, Action<T> action)
        where T : ProductionOverViewFormSubItem
    {
        if (m_CurrSort == sort)
        {
            foreach (var panel in VisiblePanels.OfType<T>().ToArray())
            {
                action(panel);
            }
        }
    }
}
