using CommonMap;
using Home;
using Merge;

namespace Vantry.Game;

/// <summary>The server's data of a map.</summary>
internal sealed record MapRecords(IEnumerable<MAP> Tiles, IEnumerable<ITEM> MergeItems, IEnumerable<FLY_ITEM> FlyItems)
{
    public IEnumerable<ITEM> MockItems { get; init; } = [];
    public IEnumerable<uint> UnlockCloudAreaIds { get; init; } = [];
    public IEnumerable<int> UnlockFogAreaIds { get; init; } = [];
    public IEnumerable<FOG_UNLOCK_APPLY_FOR_LISE> FogUnlockApplyForList { get; init; } = [];
    public IEnumerable<ELF> Elfs { get; init; } = [];
    public IEnumerable<BUBBLE> Bubbles { get; init; } = [];
    public IEnumerable<ELF_SORT_LIST> PriorityElfs { get; init; } = [];

    /// <summary>The buildings of a friend's street. The player's own ones are known already.</summary>
    public BUILD_INFO? Buildings { get; init; }
}

// Loads maps in two steps: first the data of everything, at once, and then the entities, from the middle of the screen outwards.
public partial class MapMgr
{
    private const float c_RetrySeconds = 1;

    private int m_MinCoordX = int.MaxValue;
    private int m_MaxCoordX = int.MinValue;
    private int m_MinCoordY = int.MaxValue;
    private int m_MaxCoordY = int.MinValue;
    private Action? m_OnLoadedMap;
    private Action? m_OnLoadedVisualMap;
    private Action? m_WaitMapDataLoadCompleteNotifyNewUserGuideAction;

    // How many changes to the board were sent.
    private int m_SentChanges;

    /// <summary>Puts the houses of a friend's street on the map, or removes all. The feature for the home sets this.</summary>
    public static Action<BUILD_INFO?> SetHouses { private get; set; } = static _ => { };

    /// <summary>The table of the present map.</summary>
    public DTMap? MapData { get; private set; }
    public int MapWidth => MapData == null ? 0 : m_MaxCoordX - m_MinCoordX + 1;
    public int MapHeight => MapData == null ? 0 : m_MaxCoordY - m_MinCoordY + 1;
    public bool IsLoading { get; private set; }

    /// <summary>Whether the data of tiles, fog and items is complete. Their entities may still be loading.</summary>
    public bool MapDataLoadComplete { get; set; }

    /// <summary>Whether the board is being loaded again. Nothing on it can be touched until then.</summary>
    public bool IsOutOfDate { get; private set; }

    /// <summary>Asks the server for the map, or loads a friend's map from the data that came with the visit.</summary>
    /// <param name="onLoadedVisualMap">Called when the visible part of the map has appeared.</param>
    /// <param name="onLoadedMap">Called when everything has appeared.</param>
    public void LoadMap(Action? onLoadedVisualMap, Action? onLoadedMap)
    {
        m_OnLoadedVisualMap = onLoadedVisualMap;
        m_OnLoadedMap = onLoadedMap;
        if (isFriendMap && CurfriendMap is { } friend)
        {
            LoadMap(
                new MapRecords(friend.Map, friend.Items, friend.FlyItems)
                {
                    MockItems = friend.HomeItems,
                    UnlockCloudAreaIds = friend.UnlockCloudAreaIds,
                    UnlockFogAreaIds = friend.UnlockFogAreaIds,
                    Elfs = friend.Elfs,
                    Buildings = friend.BuildInfo,
                }
            );

            return;
        }

        Listen();
        RequestMap();
    }

    /// <summary>Asks the server for the board again, because it may differ from the one that the player sees.</summary>
    public void ReloadMap()
    {
        if (MapDataLoadComplete && IsInSelfMap)
        {
            IsOutOfDate = true;

            // Changes that were sent before need no confirmation any more, because the new board will show their results.
            UnconfirmedScope.Restart();
            ProtocolQueueManager.Instance.ClearQueue();
            RequestMap();
        }
    }

    /// <summary>Whether a message changes the items on the board. Reading them doesn't.</summary>
    internal static bool ChangesBoard(int protoId) =>
        protoId / 10000 is 1002 or 1003 or 1007 && protoId is not (ProtoDef.MERGE_MAP_INFO or ProtoDef.HOME_MAP_INFO);

    /// <summary>Sets what the tutorial does each time the data of a map is complete.</summary>
    public void AddNewUserGuideCheck(Action action) => m_WaitMapDataLoadCompleteNotifyNewUserGuideAction = action;

    public void CheckMapDataLoadCompleteNotifyNewUserGuide() => m_WaitMapDataLoadCompleteNotifyNewUserGuideAction?.Invoke();

    /// <param name="isChangeMap">Whether the player goes to another map. Otherwise the same one is loaded again.</param>
    public void RemoveMap(bool isChangeMap)
    {
        RoleMgr.Instance.RemoveAll();
        WeatherMgr.Instance.CloseWeather();
        isFriendMap = false;
        RemoveListener();
        Clear();
        if (isChangeMap)
        {
            MapId = 0;
        }

        m_OnLoadedMap = null;
    }

    // Stages are loaded elsewhere.
    private void RequestMap()
    {
        if (IsInHomeMap)
        {
            UnconfirmedScope.Ask<S_HOME_MAP_INFO>(new C_HOME_MAP_INFO(), OnHOME_MAP_INFO, RequestLater, ProtoCheckType.Retry);
        }
        else if (IsInGardenMap)
        {
            int changes = m_SentChanges;
            UnconfirmedScope.Ask<S_MERGE_MAP_INFO>(
                new C_MERGE_MAP_INFO(),
                info =>
                {
                    if (changes != m_SentChanges && MapDataLoadComplete)
                    {
                        // The board has changed since the request, so the answer is out of date.
                        ReloadMap();
                    }
                    else
                    {
                        OnMERGE_MAP_INFO(info);
                    }
                },
                RequestLater,
                ProtoCheckType.Retry
            );
        }
    }

    private void RequestLater() => UnconfirmedScope.Delay(c_RetrySeconds, RequestMap);

    private void Clear()
    {
        Replacing?.Invoke();
        m_Showing.Restart();

        IsLoading = false;
        MapDataLoadComplete = false;
        IsOutOfDate = false;
        m_IsStartCreateElf = false;

        ElfMgr.Instance.RemoveAllElf();
        FlyItemMgr.Instance.RemoveAllFlyItem();
        ItemMgr.Instance.RemoveAllItem();
        RemoveAllDecorate();
        CloudMgr.Instance.RemoveAllCloud();
        FogMgr.Instance.RemoveAllFog();
        TileMgr.Instance.RemoveAllTile();
        BubbleMgr.Instance.RemoveAllBubble();

        SetHouses(null);
        MapData = null;

        foreach (int id in m_EntranceEntityIdDic.Values)
        {
            GameEntry.Entity.TryHideEntity(id);
        }

        ForgetEntrances();
        Root.Destroy();
        Root = new Node("Map");
    }

    /// <summary>Makes the island match the server's data.</summary>
    public void OnMERGE_MAP_INFO(S_MERGE_MAP_INFO info)
    {
        var records = new MapRecords(info.Map, info.Items, info.FlyItems)
        {
            MockItems = info.HomeItems,
            UnlockCloudAreaIds = info.UnlockCloudAreaIds,
            UnlockFogAreaIds = info.UnlockFogAreaIds,
            Elfs = info.Elfs,
            Bubbles = info.Bubbles,
            PriorityElfs = info.ElfPriorityDisplayElfIds,
        };
        if (!TryReconcile(records))
        {
            LoadMap(records);
            ThinkingAnalyticsMgr.MainMap();
        }
    }

    private void OnHOME_MAP_INFO(S_HOME_MAP_INFO info)
    {
        Replacing?.Invoke();
        TileMgr.Instance.MergeEmptyLivingTileCount = info.MergePlotNum;
        TileMgr.Instance.MergeLivingTileCount = info.MergeValidPlotNum;
        var records = new MapRecords(info.Map, info.MailItems, info.FlyItems)
        {
            MockItems = info.Items,
            UnlockCloudAreaIds = info.UnlockCloudAreaIds,
            UnlockFogAreaIds = info.UnlockFogAreaIds,
            FogUnlockApplyForList = info.FogUnlockApplyForList,
            Elfs = info.Elfs,
            Bubbles = info.Bubbles,
        };
        if (!TryReconcile(records))
        {
            LoadMap(records);
        }
    }

    // Corrects the present board. Returns false if the whole map has to be loaded, because the server has cleared fog that is still there.
    private bool TryReconcile(MapRecords records)
    {
        if (!MapDataLoadComplete || IsLoading || records.UnlockFogAreaIds.Any(FogMgr.Instance.HasFogArea))
        {
            return false;
        }

        IsOutOfDate = false;
        FogMgr.Instance.Reconcile(records.FogUnlockApplyForList);
        TileMgr.Instance.UpdateTile(records.Tiles);
        TileMgr.Instance.UnsubscribeAll();
        ItemMgr.Instance.Reconcile([.. GetPlacedItems(records)]);
        BubbleMgr.Instance.Reconcile([.. records.Bubbles]);
        FlyItemMgr.Instance.Reconcile([.. records.FlyItems]);
        ElfMgr.Instance.Reconcile([.. records.Elfs]);
        ItemMgr.Instance.DealWithUnoccupiedAddItems(GetWaitingItems(records), UIExtension.GetScenePoint_Item(), Vector3.Zero, Vector3.One);
        return true;
    }

    private static IEnumerable<ITEM> GetPlacedItems(MapRecords records) =>
        records
            .MergeItems.Where(static item => item.Location is ItemLocation.OnLand or ItemLocation.OnDeadLand)
            .Concat(records.MockItems.Where(static item => item.Location is ItemLocation.OnLand or ItemLocation.ToBeRepaired));

    private static IEnumerable<ITEM> GetWaitingItems(MapRecords records) =>
        records.MergeItems.Concat(records.MockItems).Where(static item => item.Location == ItemLocation.Waiting);

    private void LoadMap(MapRecords records)
    {
        // Removed before the elves, because elves open the bubbles that they carry when they are hidden.
        BubbleMgr.Instance.RemoveAllBubble();
        Clear();
        SetHouses(records.Buildings);
        Roots.World.Add(Root);
        IsLoading = true;

        WeatherMgr.Instance.LoadWeather();
        foreach (uint id in records.UnlockCloudAreaIds)
        {
            CloudMgr.Instance.AddUnlockedCloudAreaId((int)id);
        }

        foreach (int id in records.UnlockFogAreaIds)
        {
            FogMgr.Instance.AddUnlockedFogAreaId(id);
        }

        FogMgr.Instance.CreateFogArea(records.FogUnlockApplyForList);

        GameEntry.Event.Fire(this, MapLoadingStatusEventArgs.Create(1));
        MapData = MapDef!.Name == "GardenMap" ? GameEntry.ConfigTable.Tables.DTMap : GameEntry.ConfigTable.LoadOtherMapData(MapDef.Name);
        CreateTiles(records.Tiles);
        ElfMgr.Instance.InitGetElfData(ElfMgr.Instance.AnalysisServerElfData(records.Elfs), [.. records.PriorityElfs]);

        // Bubbles count against their limit before they are visible.
        var bubbles = BubbleMgr.Instance.AnalysisServerBubbleData(records.Bubbles);
        BubbleMgr.Instance.AddBubbleInfo(bubbles);
        foreach (var item in ItemMgr.AnalysisServerItemData(GetPlacedItems(records)))
        {
            ItemMgr.Instance.CreateItem(item, isShowEntity: false, notNew: true);
        }

        MapDataLoadComplete = true;
        CheckMapDataLoadCompleteNotifyNewUserGuide();
        ElfListManager.Instance.UpdateElfAllList();
        TileMgr.Instance.SetCreateTileCtrlComplete();
        ShowMap(records, bubbles);
    }

    private void CreateTiles(IEnumerable<MAP> serverTileInfos)
    {
        var cells = MapData!.DataList;
        m_MinCoordX = cells.Min(static cell => cell.CoordX);
        m_MaxCoordX = cells.Max(static cell => cell.CoordX);
        m_MinCoordY = cells.Min(static cell => cell.CoordY);
        m_MaxCoordY = cells.Max(static cell => cell.CoordY);
        TileMgr.Instance.Init(MapWidth, MapHeight, -m_MinCoordX, -m_MinCoordY);
        Dictionary<(int, int), MAP> servers = [];
        foreach (var server in serverTileInfos)
        {
            if (!servers.TryAdd((server.X ?? int.MaxValue, server.Y ?? int.MaxValue), server))
            {
                Log.Warning($"增加重复地块坐标 ({server.X}, {server.Y})");
            }
        }

        foreach (var cell in cells)
        {
            bool isKnown = servers.TryGetValue((cell.CoordX, cell.CoordY), out var server);
            if (isKnown || !cell.IsPierced || cell.Walkable)
            {
                FogMgr.Instance.TileAddToFogArea(
                    TileMgr.Instance.CreateTile(isKnown ? TileMgr.AnalysisServerTileData(server, cell) : TileInfo.Create(cell))
                );
            }
        }

        TileMgr.Instance.SetAllTileDirectionalLinks();
        FogMgr.Instance.SetCreateFogAreaComplete();
    }
}
