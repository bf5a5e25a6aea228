using CommonMap;

namespace Vantry.Game;

/// <summary>The tiles of the merge map or of the home, whichever is up.</summary>
public sealed class TileMgr : Board
{
    private const int c_Plenty = 60;
    private const float c_Part = 0.4f;

    public static TileMgr Instance => Only<TileMgr>.Instance;
    public static bool HasInstance => Only<TileMgr>.HasInstance;

    /// <summary>The merge map's land, free and in all, as it is known at home.</summary>
    public int MergeEmptyLivingTileCount { get; set; }
    public int MergeLivingTileCount { get; set; }

    /// <summary>There is enough free land to lay things out. Where there isn't, nothing is made that the player hasn't asked for.</summary>
    public bool HasRoomToSpare => EmptyLivingTiles.Count > MathF.Min(LivingTiles.Count * c_Part, c_Plenty);

    /// <summary>Open land of the home island was tapped.</summary>
    public event Action<TileCtrl>? Tapped;

    /// <summary>At home the edges of the tiles show only while it is furnished.</summary>
    public bool IsHomeBordered { get; set; }

    /// <summary><see cref="Board.DeadTiles"/>, each with its record.</summary>
    public IEnumerable<TileCtrl> DeadLand => DeadTiles.Cast<TileCtrl>();

    public int GetMergeLivingTileCount => MapMgr.Instance.MapId == MapMgr.HomeMapId ? MergeLivingTileCount : LivingTiles.Count;

    public void Tap(TileCtrl tile) => Tapped?.Invoke(tile);

    public TileCtrl? CreateTile(TileInfo? tileInfo, bool isShowEntity = false, Action<TileEntity>? onShow = null)
    {
        if (tileInfo == null)
        {
            Log.Error("CreateTile方法传入的itemInfo为空");
            return null;
        }
        var tile = TileCtrl.Create(tileInfo);
        if (!Add(tile))
        {
            return null;
        }
        if (isShowEntity)
        {
            tile.ShowEntity(onShow);
        }
        return tile;
    }

    public override TileCtrl? GetTile(int coordX, int coordY, bool errorOnOutofBounds = false, bool errorOnInternalNull = false,
        bool ignorePierced = true) => (TileCtrl?)base.GetTile(coordX, coordY, errorOnOutofBounds, errorOnInternalNull, ignorePierced);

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
                Sort(tile);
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

    /// <summary>The land lives from now on; what is seen of it follows a moment later.</summary>
    public void ImmediateHealingDeadTile(TileCtrl? tile)
    {
        if (tile is not { Info.Status: TileInfo.Dead })
        {
            return;
        }
        tile.Info.Status = TileInfo.Normal;
        SortAsLiving(tile);
        ThinkingAnalyticsMgr.SetHealLand(LivingTiles.Count);
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.HaveHealedLand));
        tile.Entity?.PlayHealed();
    }

    public void UpdateCheckerboard()
    {
        foreach (var tile in All.OfType<TileCtrl>())
        {
            tile.Entity?.TryUpdateCheckerboard();
        }
    }
}
