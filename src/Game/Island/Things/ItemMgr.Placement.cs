using CommonMap;
using MergeItem;

namespace Vantry.Game;

// Adds the server's new items to the map. Some come with a place. For the others one is found here, and the server is told.
// If <c>startPos</c> is zero, an item appears at its own place.
public partial class ItemMgr
{
    private const uint c_PlaceFound = 1;
    private const uint c_NoPlace = 2;

    private readonly List<string> m_NotNeedUIPromptAfterCreationOrUnlockingItem = [];

    /// <summary>Creates an item's data from a message; null if its kind isn't in the tables.</summary>
    public static ItemInfo? AnalysisServerItemData(ITEM server, GameActionType action = GameActionType.None)
    {
        if (GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault((int)server.ConfigId) is not { } row)
        {
            Log.Error($"物品配置表不存在配置id为 {server.ConfigId} 的配置信息");
            return null;
        }

        var info = new ItemInfo(server.ItemId, row) { CreateGameActionType = action };
        info.UpdateInfo(server);
        return info;
    }

    public static List<ItemInfo> AnalysisServerItemData(IEnumerable<ITEM>? servers, GameActionType action = GameActionType.None) =>
        [.. (servers ?? []).Select(server => AnalysisServerItemData(server, action)).OfType<ItemInfo>()];

    public static Vector3 CalculateItemPos(ItemInfo info) =>
        GameUtility.GetTileV3PosByCoord(info.CoordX + (info.W - 1) * 0.5f, info.CoordY + (info.H - 1) * 0.5f, needPrecise: true);

    public void DealwithOccupiedAddItems(
        IEnumerable<ITEM>? servers,
        Action? onComplete = null,
        bool notNew = false,
        GameActionType action = GameActionType.None
    ) => DealwithOccupiedAddItems(servers, Vector3.Zero, Vector3.One, onComplete, notNew, action);

    /// <param name="onComplete">Called when all items are visible.</param>
    public void DealwithOccupiedAddItems(
        IEnumerable<ITEM>? servers,
        Vector3 startPos,
        Vector3 startScale,
        Action? onComplete = null,
        bool notNew = false,
        GameActionType action = GameActionType.None
    )
    {
        // Items that the player gains during a visit are on the own island later.
        var infos = MapMgr.Instance.isFriendMap ? [] : AnalysisServerItemData(servers?.Where(IsUnknown), action);
        int waiting = infos.Count;
        if (waiting == 0)
        {
            onComplete?.Invoke();
        }

        foreach (var info in infos)
        {
            DealwithOccupiedAddItem(
                info,
                startPos,
                startScale,
                _ =>
                {
                    if (--waiting == 0)
                    {
                        onComplete?.Invoke();
                    }
                },
                notNew
            );
        }
    }

    public void DealwithOccupiedAddItem(ITEM? server, Action<ItemEntity>? onComplete = null, GameActionType action = GameActionType.None)
    {
        if (server != null && AnalysisServerItemData(server, action) is { } info)
        {
            DealwithOccupiedAddItem(info, Vector3.Zero, Vector3.One, onComplete);
        }
    }

    public void DealwithOccupiedAddItem(
        ItemInfo info,
        Vector3 startPos,
        Vector3 startScale,
        Action<ItemEntity>? onComplete = null,
        bool notNew = false
    )
    {
        info.Pos = startPos == Vector3.Zero ? CalculateItemPos(info) : startPos;
        info.Scale = startScale;
        if (CreateItem(info, isShowEntity: true, onComplete, notNew) == null)
        {
            // The server has the item on the board, so the client's board is wrong.
            MapMgr.Instance.ReloadMap();
        }
    }

    public void DealWithUnoccupiedAddItems(
        IEnumerable<ITEM>? servers,
        MetaTile? searchAnchor,
        Vector3 startPos,
        Vector3 startScale,
        GameActionType action = GameActionType.None
    ) =>
        DealWithUnoccupiedAddItems(
            AnalysisServerItemData(servers?.Where(server => GetItem(server.ItemId) == null), action),
            searchAnchor,
            startPos,
            startScale,
            action
        );

    /// <summary>Puts each item onto the nearest free place. Those that find none come back in a bubble.</summary>
    public void DealWithUnoccupiedAddItems(
        List<ItemInfo> infos,
        MetaTile? searchAnchor,
        Vector3 startPos,
        Vector3 startScale,
        GameActionType action = GameActionType.None
    )
    {
        if (infos.Count == 0 || MapMgr.Instance.isFriendMap)
        {
            return;
        }

        int mapId = MapMgr.Instance.MapId;
        List<MetaTile> reserved = [];
        HashSet<(int W, int H)> homeless = [];
        var withoutPlace = infos.FindAll(info =>
            info.MapId == mapId && !TryFindPlace(info, searchAnchor, startPos, startScale, reserved, homeless)
        );
        reserved.ForEach(static place => place.UnsubscribeMetaTile());
        List<C_ITEM_WAIT_FOR_PLACE_RESULT> places =
        [
            .. withoutPlace.Select(static info => new C_ITEM_WAIT_FOR_PLACE_RESULT { ItemId = info.ItemId, Type = c_NoPlace }),
        ];
        foreach (var info in infos.Except(withoutPlace))
        {
            if (info.MapId == mapId)
            {
                var (x, y) = info.Coord;
                places.Add(
                    new C_ITEM_WAIT_FOR_PLACE_RESULT
                    {
                        ItemId = info.ItemId,
                        Type = c_PlaceFound,
                        X = x,
                        Y = y,
                    }
                );

                info.SetPlaced();
            }

            CreateItem(info, isShowEntity: true, _ => RaiseGenerated(info, action));
            TakeFromMergeMap(info);
        }

        SendPlaces(places, mapId, startPos);
    }

    public void DealWithUnoccupiedAddItem(
        ITEM? server,
        MetaTile? searchAnchor,
        Vector3 startPos,
        Vector3 startScale,
        GameActionType action = GameActionType.None
    )
    {
        if (server != null && GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault((int)server.ConfigId) is { } row)
        {
            var metaTile =
                server.MapId == MapMgr.Instance.MapId ? TileMgr.Instance.GetNearbyEmptyMetaTile(searchAnchor, -1, row.W, row.H) : null;
            DealWithUnoccupiedAddItem_HasTargetMetaTile(server, metaTile, startPos, startScale, action);
        }
    }

    /// <summary>Puts an item onto the given place. If that is null, it comes back in a bubble.</summary>
    public void DealWithUnoccupiedAddItem_HasTargetMetaTile(
        ITEM? server,
        MetaTile? metaTile,
        Vector3 startPos,
        Vector3 startScale,
        GameActionType action = GameActionType.None
    )
    {
        if (server == null || MapMgr.Instance.isFriendMap || AnalysisServerItemData(server, action) is not { } info)
        {
            return;
        }

        if (info.MapId != MapMgr.Instance.MapId)
        {
            CreateItem(info, isShowEntity: true);
            TakeFromMergeMap(info);
            return;
        }

        var place = new C_ITEM_WAIT_FOR_PLACE_RESULT { ItemId = info.ItemId, Type = c_NoPlace };
        if (metaTile != null)
        {
            SetStartPlace(info, metaTile, startPos, startScale);
            info.SetPlaced();
            place.Type = c_PlaceFound;
            place.X = info.CoordX;
            place.Y = info.CoordY;
            CreateItem(info, isShowEntity: true);
        }

        SendPlaces([place], info.MapId, startPos);
    }

    /// <summary>Returns whether an item appears without its message, and forgets that.</summary>
    public bool TryRemoveNotNeedUIPromptAfterCreationOrUnlockingItem(string itemId) =>
        m_NotNeedUIPromptAfterCreationOrUnlockingItem.Remove(itemId);

    // If the board was loaded in the meantime, it has the item already.
    private bool IsUnknown(ITEM server)
    {
        UpdateItem(server);
        return GetItem(server.ItemId) == null;
    }

    /// <param name="homeless">The sizes for which there was no place. Thousands of things needn't search the whole map each.</param>
    private static bool TryFindPlace(
        ItemInfo info,
        MetaTile? searchAnchor,
        Vector3 startPos,
        Vector3 startScale,
        List<MetaTile> reserved,
        HashSet<(int W, int H)> homeless
    )
    {
        if (
            homeless.Contains((info.W, info.H))
            || TileMgr.Instance.GetNearbyEmptyMetaTile(searchAnchor, -1, info.W, info.H) is not { } metaTile
        )
        {
            homeless.Add((info.W, info.H));
            return false;
        }

        metaTile.SubscribeMetaTile();
        reserved.Add(metaTile);
        SetStartPlace(info, metaTile, startPos, startScale);
        return true;
    }

    private static void SetStartPlace(ItemInfo info, MetaTile metaTile, Vector3 startPos, Vector3 startScale)
    {
        info.CoordX = metaTile.CoordXLowerLeft;
        info.CoordY = metaTile.CoordYLowerLeft;
        info.Pos = startPos == Vector3.Zero ? metaTile.Center : startPos;
        info.Scale = startScale;
    }

    private static void SendPlaces(List<C_ITEM_WAIT_FOR_PLACE_RESULT> places, int mapId, Vector3 startPos)
    {
        if (places.Count > 0)
        {
            SendOptimistic(RequestPlaces(places, mapId, new BubbleStart(startPos)));
        }
    }

    /// <summary>Tells the server where things have been put.</summary>
    /// <param name="start">Where the bubble with those that have found no place comes from; null if it just appears.</param>
    public static C_ITEM_WAIT_FOR_PLACE RequestPlaces(List<C_ITEM_WAIT_FOR_PLACE_RESULT> places, int mapId, BubbleStart? start)
    {
        var request = new C_ITEM_WAIT_FOR_PLACE { MapId = mapId, Places = { places } };
        if (start != null && places.Exists(static place => place.Type == c_NoPlace))
        {
            request.OperationCode = GameEntry.Operation.Store(start);
        }

        return request;
    }

    // The home island shows how much land is free on the merge map.
    private static void TakeFromMergeMap(ItemInfo info)
    {
        if (info.MapId == Map.Island && MapMgr.Instance.MapId != Map.Island)
        {
            TileMgr.Instance.MergeEmptyLivingTileCount -= info.ItemDef.OccupiedTileCount;
        }
    }

    // For new products of items the event is raised again when they are visible.
    private void RaiseGenerated(ItemInfo info, GameActionType action)
    {
        if (action is GameActionType.ItemNearbyCreate or GameActionType.ItemClickGenerate && GetItem(info.ItemId) is { } item)
        {
            GameEntry.Event.Fire(this, CreatItemDefEventArgs.Create(item));
        }
    }

    private static void OnITEM_WAIT_FOR_PLACE(S_ITEM_WAIT_FOR_PLACE reply)
    {
        if (reply.Bubble != null)
        {
            BubbleMgr.Instance.CreateBubble(reply.Bubble, GameEntry.Operation.Take<BubbleStart>(reply.OperationCode)?.Position ?? default);
            if (!GameEntry.UI.IsIdle(UIGroupId.Default))
            {
                // A player who buys something in a form doesn't see the bubble.
                TipsForm.ShowMessage(Texts.Get("Tips/WaitsInBubble"));
            }
        }
    }
}
