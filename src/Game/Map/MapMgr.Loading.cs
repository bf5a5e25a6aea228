/*
 * Requests the board and turns the server's answer into tiles, fog, things and pictures.
 * OnMERGE_MAP_INFO decides between three ways: ask again if the answer is stale, correct the
 * standing map in place, or clear everything and build it. A build makes all data in one go, sets
 * MapDataLoadComplete, and leaves the pictures to the routine ShowMap, which works over many
 * frames. The managers of tiles, items, fog, clouds and bubbles hold the state, so Clear must
 * empty them together.
 */
using CommonMap;
using Merge;

namespace Vantry.Game;

// A map is built in two steps: first everything that can be asked for, at once, then what is seen of it, from the middle of the screen outwards.
public partial class MapMgr
{
    /// <summary>
    /// Rings of cells that must be seen before the caller is told, and cells shown between two
    /// pauses.
    /// </summary>
    private const int c_VisualRadius = 5, c_CellsPerFrame = 24;
    /// <summary>
    /// Values of an item's Location: the first and last stand on the board, the middle one still
    /// needs a place.
    /// </summary>
    private const int c_OnLand = 1, c_Waiting = 4, c_OnDeadLand = 6;
    private Routine? m_Loading;
    private Action? m_OnLoadedVisualMap;

    public bool IsLoading { get; private set; }

    /// <summary>Tiles, fog and things exist, seen or not.</summary>
    public bool MapDataLoadComplete { get; private set; }

    /// <summary>The board is being read anew; until then nothing on it can be taken.</summary>
    public bool IsOutOfDate { get; private set; }

    /// <summary>Asks for the map, and tells when what is near the middle of the screen has appeared.</summary>
    public void LoadMap(Action onLoadedVisualMap)
    {
        // Stored before the request, because the answer leads to OnVisible, which reads it.
        m_OnLoadedVisualMap = onLoadedVisualMap;
        RequestMap();
    }

    /// <summary>Reads the board anew: the server may know more than this client was told.</summary>
    public void ReloadMap()
    {
        // Without complete data there is no board to read anew, so the call does nothing.
        if (MapDataLoadComplete)
        {
            IsOutOfDate = true;
            // The answer tells what became of all that was asked before.
            ProtocolQueueManager.Instance.ClearQueue();
            // Also needed so that the coming answer isn't taken for stale by OnMERGE_MAP_INFO,
            // which would ask again.
            CheckProtosManager.Instance.Forget(IsOfBoard);
            RequestMap();
        }
    }

    /// <summary>Whether a message is about what stands on the board.</summary>
    public static bool IsOfBoard(int protoId) => protoId / 10000 is 1002 or 1003;

    public void RemoveMap()
    {
        Clear();
        WeatherMgr.Instance.CloseWeather();
        MapId = 0;
        m_OnLoadedVisualMap = null;
    }

    // Again and again, until it is answered.
    private static void RequestMap() =>
        GameEntry.WebSocket.SendAsync(ProtoDef.MERGE_MAP_INFO, new C_MERGE_MAP_INFO { Token = UserDataManager.Instance.GetToken() },
            ProtoCheckType.CallBackType, RequestMap);

    private void Clear()
    {
        // The routine goes first; otherwise it would go on showing cells of a map whose tiles are
        // gone.
        m_Loading?.End();
        IsLoading = MapDataLoadComplete = IsOutOfDate = false;
        ItemMgr.Instance.RemoveAllItem();
        CloudMgr.Instance.RemoveAllCloud();
        FogMgr.Instance.RemoveAllFog();
        TileMgr.Instance.RemoveAllTile();
        BubbleMgr.Instance.RemoveAllBubble();
        // Takes with it what hangs on the root, such as clouds, fog and signs. The new root isn't
        // in the world until the next build adds it.
        Root.Destroy();
        Root = new Node("Map");
    }

    private void OnMERGE_MAP_INFO(S_MERGE_MAP_INFO info)
    {
        // A message about the board is still unanswered, so this answer may not include it.
        // ReloadMap forgets such messages, so the next answer passes unless new ones were sent
        // meanwhile.
        if (MapDataLoadComplete && CheckProtosManager.Instance.IsWaitingFor(IsOfBoard))
        {
            // The board has changed since this was written.
            ReloadMap();
            return;
        }
        ITEM[] standing = [.. info.Items.Where(static item => item.Location is c_OnLand or c_OnDeadLand)],
            waiting = [.. info.Items.Where(static item => item.Location == c_Waiting)];
        // Correcting in place needs a finished map and no area that the server calls open but that
        // is still in fog here. Such an area, or an answer in the middle of loading, leads to a
        // full build.
        if (MapDataLoadComplete && !IsLoading && info.UnlockFogAreaIds.All(static id => !FogMgr.Instance.HasFogArea(id)))
        {
            IsOutOfDate = false;
            TileMgr.Instance.UpdateTile(info.Map);
            ItemMgr.Instance.Correct(standing);
            BubbleMgr.Instance.Correct(info.Bubbles);
            ItemMgr.Instance.DealWithUnoccupiedAddItems(waiting, GetScenePoint_Item(), null);
            return;
        }
        Clear();
        Roots.World.Add(Root);
        IsLoading = true;
        WeatherMgr.Instance.LoadWeather();
        GameEntry.Event.Fire(this, MapLoadingStatusEventArgs.Create(1));
        // Tiles come before the things that stand on them.
        CreateTiles(info);
        foreach (var item in standing)
        {
            ItemMgr.Instance.CreateItem(item, null, false);
        }
        // Set before any picture is made: from here on the data may be used, though ShowMap has
        // yet to run.
        MapDataLoadComplete = true;
        GameEntry.Event.Fire(this, MapLoadingStatusEventArgs.Create(2));
        m_Loading = Scope.Run(ShowMap([.. info.Bubbles], waiting));
    }

    private static void CreateTiles(S_MERGE_MAP_INFO info)
    {
        // Both sets of ids must be in before the tiles, because TileAddToFogArea passes over areas
        // that are open.
        foreach (uint id in info.UnlockCloudAreaIds)
        {
            CloudMgr.Instance.AddUnlockedCloudAreaId((int)id);
        }
        foreach (int id in info.UnlockFogAreaIds)
        {
            FogMgr.Instance.AddUnlockedFogAreaId(id);
        }
        var cells = GameEntry.ConfigTable.Tables.DTMap.DataList;
        int minX = cells.Min(static cell => cell.CoordX), minY = cells.Min(static cell => cell.CoordY);
        // The size counts both ends: from -3 to 6 is 6 + 3 + 1 = 10 cells.
        TileMgr.Instance.Init(minX, minY, cells.Max(static cell => cell.CoordX) - minX + 1, cells.Max(static cell => cell.CoordY) - minY + 1);
        Dictionary<(int, int), MAP> servers = [];
        foreach (var server in info.Map)
        {
            // The first entry for a place wins; a repeated one is only logged. A missing
            // coordinate becomes int.MinValue.
            if (!servers.TryAdd((server.X ?? int.MinValue, server.Y ?? int.MinValue), server))
            {
                Log.Warning($"增加重复地块坐标 ({server.X}, {server.Y})");
            }
        }
        foreach (var cell in cells)
        {
            // A cell goes without a tile only if it is pierced, not walkable and unknown to the
            // server. A tile that the server didn't mention is made with null for its data.
            if (servers.TryGetValue((cell.CoordX, cell.CoordY), out var server) || !cell.IsPierced || cell.Walkable)
            {
                FogMgr.Instance.TileAddToFogArea(TileMgr.Instance.CreateTile(cell, server));
            }
        }
        // Links need all neighbours to exist, and an area's list of tiles is final only now.
        TileMgr.Instance.SetAllTileDirectionalLinks();
        FogMgr.Instance.SetCreateFogAreaComplete();
    }

    private IEnumerator<Wait> ShowMap(List<BUBBLE> bubbles, ITEM[] waiting)
    {
        // Groups cells into square rings by the larger of the two distances: 3 across and 5 down
        // is ring 5. The middle is taken once, so moving the camera meanwhile doesn't change the
        // order.
        var (centerX, centerY) = GameUtility.GetCoordByTilePos(GameEntry.CameraManager.Position);
        var cells = GameEntry.ConfigTable.Tables.DTMap.DataList
            .GroupBy(cell => Math.Max(Math.Abs(cell.CoordX - centerX), Math.Abs(cell.CoordY - centerY))).OrderBy(static ring => ring.Key);
        int shown = 0;
        foreach (var ring in cells)
        {
            if (ring.Key > c_VisualRadius)
            {
                // Rings 0 to 5 are done when the first farther ring begins. The calls for later
                // rings find nothing to do.
                OnVisible();
            }
            foreach (var cell in ring)
            {
                ShowCell(cell);
                // Pauses for a frame after every 24 cells, counted across rings, so that a large
                // map doesn't stop the game.
                if (++shown % c_CellsPerFrame == 0)
                {
                    yield return Wait.Frame;
                }
            }
        }
        // For a map that ends within the radius, where the loop never made this call.
        OnVisible();
        BubbleMgr.Instance.CreateBubble(bubbles);
        FogMgr.Instance.ShowFogUnlockSignUI();
        ItemMgr.Instance.DealWithUnoccupiedAddItems(waiting, GetScenePoint_Item(), null);
        IsLoading = false;
        GameEntry.Event.Fire(this, MapLoadingStatusEventArgs.Create(4));
    }

    private void OnVisible()
    {
        if (m_OnLoadedVisualMap is { } onLoaded)
        {
            // Emptied before the call, so the caller is told once. A rebuild after ReloadMap
            // normally finds it empty, and then status 3 isn't fired either.
            m_OnLoadedVisualMap = null;
            GameEntry.Event.Fire(this, MapLoadingStatusEventArgs.Create(3));
            onLoaded();
        }
    }

    private void ShowCell(DRMap cell)
    {
        if (TileMgr.Instance.GetTile(cell.CoordX, cell.CoordY) is { } tile)
        {
            tile.ShowEntity();
            // A thing that already has its entity is passed over, so one met again on another cell
            // isn't shown twice.
            if (tile.Occupant is { Entity: null } item)
            {
                item.ShowEntity();
            }
        }
        if (cell.Decorate != "")
        {
            Root.Add(new SpriteNode(Sprites.Get("Thing/" + cell.Decorate))
            {
                Layer = SortingLayers.ItemAndElf, LocalPosition = GameUtility.GetTileV3PosByCoord(cell.CoordX, cell.CoordY, true)
            });
        }
        // CreateFog leaves out cells under a closed cloud, so a cell gets fog or a cloud, not
        // both.
        FogMgr.Instance.CreateFog(cell);
        CloudMgr.Instance.CreateCloud(cell);
    }
}
