using CommonMap;

namespace Vantry.Game;

/// <summary>The tiles of the map that is up, by their coordinates, and what each of them is good for.</summary>
public sealed partial class TileMgr : SingLeton<TileMgr>
{
    private readonly List<Action> m_CreateTileCtrlCompleteActions = [];
    private TileCtrl?[,]? m_Tiles;
    private int m_CenterXIndex, m_CenterYIndex;
    private bool m_IsCreateTileCtrlComplete;

    /// <summary>
    /// Living land; with <see cref="EmptyTiles"/> and the others kept up as things come and go, so that nobody searches the map.
    /// </summary>
    public List<TileCtrl> LivingTiles { get; } = [];
    public List<TileCtrl> EmptyTiles { get; } = [];
    public List<TileCtrl> EmptyLivingTiles { get; } = [];
    public List<TileCtrl> DeadTiles { get; } = [];
    public List<TileCtrl> WalkableTiles { get; } = [];

    /// <summary>Where one may fly: also over dead land and fog.</summary>
    public List<TileCtrl> FlyableTiles { get; } = [];

    /// <summary>The merge map's land, free and in all, as it is known at home.</summary>
    public int MergeEmptyLivingTileCount { get; set; }
    public int MergeLivingTileCount { get; set; }

    public int GetMergeLivingTileCount => MapMgr.Instance.MapId == MapMgr.HomeMapId ? MergeLivingTileCount : LivingTiles.Count;

    private int MapWidth => m_Tiles?.GetLength(0) ?? 0;
    private int MapHeight => m_Tiles?.GetLength(1) ?? 0;

    public void Init(int width, int height, int centerXIndex, int centerYIndex) =>
        (m_Tiles, m_CenterXIndex, m_CenterYIndex) = (new TileCtrl?[width, height], centerXIndex, centerYIndex);

    public TileCtrl? CreateTile(TileInfo? tileInfo, bool isShowEntity = false, Action<TileEntity>? onShow = null)
    {
        if (tileInfo == null)
        {
            Log.Error("CreateTile方法传入的itemInfo为空");
            return null;
        }
        if (HasTile(tileInfo.X, tileInfo.Y))
        {
            Log.Error($"地块[{tileInfo.X},{tileInfo.Y}]已存在");
            return null;
        }
        var tile = TileCtrl.Create(tileInfo);
        m_Tiles![tileInfo.X + m_CenterXIndex, tileInfo.Y + m_CenterYIndex] = tile;
        OnNewTile(tile);
        if (isShowEntity)
        {
            tile.ShowEntity(onShow);
        }
        return tile;
    }

    public void SetAllTileDirectionalLinks()
    {
        if (m_Tiles == null)
        {
            Log.Error("地块未加载，无法设置定向连接");
            return;
        }
        foreach (var tile in All)
        {
            tile.SetDirectionalLink(Beside(tile, -1, 0), Beside(tile, 1, 0), Beside(tile, 0, 1), Beside(tile, 0, -1));
        }
    }

    /// <summary>All tiles exist; whoever waited for them goes on.</summary>
    public void SetCreateTileCtrlComplete()
    {
        m_IsCreateTileCtrlComplete = true;
        Action[] waiting = [.. m_CreateTileCtrlCompleteActions];
        m_CreateTileCtrlCompleteActions.Clear();
        Array.ForEach(waiting, static action => action());
    }

    /// <summary>Runs when the tiles exist.</summary>
    public void NotifySetScreenMask(Action action)
    {
        if (m_IsCreateTileCtrlComplete)
        {
            action();
        }
        else
        {
            m_CreateTileCtrlCompleteActions.Add(action);
        }
    }

    /// <param name="coordX">Its column.</param>
    /// <param name="coordY">Its row.</param>
    /// <param name="errorOnOutofBounds">Nobody should ask for a place beyond the map.</param>
    /// <param name="errorOnInternalNull">Nor for one without a tile.</param>
    /// <param name="ignorePierced">A hole is no tile.</param>
    public TileCtrl? GetTile(int coordX, int coordY, bool errorOnOutofBounds = false, bool errorOnInternalNull = false,
        bool ignorePierced = true)
    {
        int x = coordX + m_CenterXIndex, y = coordY + m_CenterYIndex;
        if (m_Tiles == null || GameUtility.CheckCoordOutofBounds(MapWidth, MapHeight, x, y, errorOnOutofBounds))
        {
            return null;
        }
        if (m_Tiles[x, y] is not { } tile)
        {
            if (errorOnInternalNull)
            {
                Log.Error($"坐标({coordX},{coordY})上没有地块");
            }
            return null;
        }
        return ignorePierced && tile.IsPierced ? null : tile;
    }

    public bool HasTile(int coordX, int coordY, bool ignorePierced = true) => GetTile(coordX, coordY, ignorePierced: ignorePierced) != null;

    public bool TileCanWalkable(int coordX, int coordY) => GetTile(coordX, coordY, ignorePierced: false) is { Walkable: true };

    /// <summary>Living land with nothing on it that must stay: nothing locked and, if asked, not the last home of the elves.</summary>
    public bool CheckIsLivingAndUnlockTile(int coordX, int coordY, bool checkOnlyOneHouse) =>
        GetTile(coordX, coordY) is { Info.IsNormalStatus: true } tile
        && (tile.Occupant is not { } item || !item.Info.IsLock
            && !(checkOnlyOneHouse && ItemMgr.Instance.IsLastOneElfHouse(item.Info.ItemId)));

    public bool CheckIsLivingAndUnlockTile(int coordX, int coordY, int w, int h, bool checkOnlyOneHouse) =>
        Enumerable.Range(0, w * h).All(i => CheckIsLivingAndUnlockTile(coordX + i / h, coordY + i % h, checkOnlyOneHouse));

    public int GetOccupantItemConfigId(int coordX, int coordY) => GetTile(coordX, coordY)?.Occupant?.Info.DefId ?? 0;

    /// <summary>The fog area that still covers a cell of the garden.</summary>
    public static int GetNewUserGuideCheckFogAreaId(int coordX, int coordY)
    {
        int id = GameEntry.ConfigTable.Tables.DTMap.Get(coordX, coordY)?.FogAreaId ?? 0;
        return FogMgr.Instance.IsUnlockedFogArea(id) ? 0 : id;
    }

    /// <param name="serverTileInfo">What the server says.</param>
    /// <param name="drMap">The tile's cell; looked up when it isn't given.</param>
    public static TileInfo? AnalysisServerTileData(MAP? serverTileInfo, DRMap? drMap = null)
    {
        if (serverTileInfo == null)
        {
            return null;
        }
        var info = TileInfo.Create(drMap ?? MapMgr.Instance.MapData?.Get(serverTileInfo.X ?? int.MaxValue,
            serverTileInfo.Y ?? int.MaxValue));
        info.UpdateInfo(serverTileInfo);
        return info;
    }

    public static List<TileInfo> AnalysisServerTileData(IEnumerable<MAP>? serverTileInfos) =>
        [.. (serverTileInfos ?? []).Select(static server => AnalysisServerTileData(server)!)];

    /// <summary>The server's record of a tile that changed or opened.</summary>
    public void UpdateTile(MAP serverTileInfo)
    {
        if (GetTile(serverTileInfo.X ?? int.MaxValue, serverTileInfo.Y ?? int.MaxValue) is { } tile)
        {
            var (isNew, wasDead) = (tile.Info.IsLocation, tile.Dead);
            tile.UpdateInfo(serverTileInfo);
            if (isNew || wasDead != tile.Dead)
            {
                RemoveFromLists(tile);
                OnNewTile(tile);
            }
        }
    }

    public void UpdateTile(IEnumerable<MAP> serverTileInfos)
    {
        foreach (var server in serverTileInfos)
        {
            UpdateTile(server);
        }
    }

    public void OccupyTile(TileCtrl? tile, ItemCtrl? newOccupant)
    {
        if (tile == null || newOccupant == null)
        {
            Log.Error(tile == null ? "传入的地块为空" : "传入的物品为空");
            return;
        }
        if (tile.Occupant is { } occupant)
        {
            Log.Error($"地块[{tile.X},{tile.Y}]已经被占用了，占用者：{occupant}，试图占用地块的：{newOccupant}");
            return;
        }
        tile.SetOccupant(newOccupant);
        EmptyTiles.Remove(tile);
        if (EmptyLivingTiles.Remove(tile) && EmptyLivingTiles.Count == 0)
        {
            GameEntry.UIPopupMgr.AddPopup(GuideID.Trigger_TileOverflow);
        }
    }

    public void ClearTileOccupant(TileCtrl tile)
    {
        tile.ClearOccupant();
        AddOnce(EmptyTiles, tile, true);
        AddOnce(EmptyLivingTiles, tile, !tile.Dead);
    }

    /// <summary>The land lives from now on; what is seen of it follows a moment later.</summary>
    public void ImmediateHealingDeadTile(TileCtrl? tile)
    {
        if (tile is not { Info.Status: TileInfo.Dead })
        {
            return;
        }
        tile.Info.Status = TileInfo.Normal;
        DeadTiles.Remove(tile);
        AddOnce(LivingTiles, tile, true);
        AddOnce(EmptyLivingTiles, tile, !tile.Occupied);
        AddOnce(WalkableTiles, tile, tile.Walkable);
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.HaveHealedLand));
        tile.Entity?.PlayHealed();
    }

    public TileCtrl? GetRandomLivingTile() => RandomOf(LivingTiles);
    public TileCtrl? GetRandomEmptyLivingTile() => RandomOf(EmptyLivingTiles);

    /// <summary>The middle of the map when there is nowhere to go.</summary>
    public Vector3 GetRandomWalkablePos() => RandomOf(WalkableTiles)?.Pos ?? Vector3.Zero;
    public Vector3 GetRandomFlyablePos() => RandomOf(FlyableTiles)?.Pos ?? Vector3.Zero;

    /// <summary>Nothing is on its way any more.</summary>
    public void UnsubscribeAll()
    {
        foreach (var tile in All)
        {
            tile.Unsubscribe();
        }
    }

    public void UpdateCheckerboard()
    {
        foreach (var tile in All)
        {
            tile.Entity?.TryUpdateCheckerboard();
        }
    }

    public void RemoveAllTile()
    {
        foreach (var tile in All)
        {
            tile.Release();
        }
        Forget();
    }

    public override void Dispose()
    {
        Forget();
        base.Dispose();
    }

    private IEnumerable<TileCtrl> All => m_Tiles?.Cast<TileCtrl?>().OfType<TileCtrl>() ?? [];

    private TileCtrl? Beside(TileCtrl tile, int x, int y) => GetTile(tile.X + x, tile.Y + y, ignorePierced: false);

    private static TileCtrl? RandomOf(List<TileCtrl> tiles) => tiles.Count > 0 ? tiles[Random.Shared.Next(tiles.Count)] : null;

    // Once only, or an occupied tile would still count as free.
    private static void AddOnce(List<TileCtrl> tiles, TileCtrl tile, bool belongs)
    {
        if (belongs && !tiles.Contains(tile))
        {
            tiles.Add(tile);
        }
    }

    private void OnNewTile(TileCtrl tile)
    {
        if (tile.IsPierced)
        {
            return;
        }
        bool isLiving = !tile.Dead && tile.Info.IsNormalStatus;
        AddIf(EmptyTiles, !tile.Occupied);
        AddIf(DeadTiles, tile.Dead);
        AddIf(LivingTiles, isLiving);
        AddIf(EmptyLivingTiles, isLiving && !tile.Occupied);
        AddIf(WalkableTiles, isLiving && tile.Walkable);
        AddIf(FlyableTiles, tile.Walkable);

        void AddIf(List<TileCtrl> tiles, bool belongs)
        {
            if (belongs)
            {
                tiles.Add(tile);
            }
        }
    }

    private void RemoveFromLists(TileCtrl tile) =>
        Array.ForEach([LivingTiles, EmptyTiles, EmptyLivingTiles, DeadTiles, WalkableTiles, FlyableTiles], tiles => tiles.Remove(tile));

    private void Forget()
    {
        (m_Tiles, m_IsCreateTileCtrlComplete) = (null, false);
        Array.ForEach([LivingTiles, EmptyTiles, EmptyLivingTiles, DeadTiles, WalkableTiles, FlyableTiles], static tiles => tiles.Clear());
    }
}
