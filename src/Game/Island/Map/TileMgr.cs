using CommonMap;

namespace Vantry.Game;

/// <summary>The tiles of the present map, which is the merge map or the home.</summary>
public sealed class TileMgr : Board
{
    public static TileMgr Instance => SingletonHolder<TileMgr>.Instance;
    public static bool HasInstance => SingletonHolder<TileMgr>.HasInstance;

    /// <summary>On the home island, the number of free and of all living tiles of the merge map.</summary>
    public int MergeEmptyLivingTileCount { get; set; }
    public int MergeLivingTileCount { get; set; }

    /// <summary>Raised when the player taps open land of the home island.</summary>
    public event Action<TileCtrl>? Tapped;

    /// <summary>Whether the edges of the tiles are visible at home, as they are while it is furnished.</summary>
    public bool IsHomeBordered { get; set; }

    /// <summary><see cref="Board.DeadTiles"/> with their data.</summary>
    public IEnumerable<TileCtrl> DeadLand => DeadTiles.Cast<TileCtrl>();

    public int GetMergeLivingTileCount => MapMgr.Instance.MapId == Map.Cloudrow ? MergeLivingTileCount : LivingTiles.Count;

    internal void RaiseTapped(TileCtrl tile) => Tapped?.Invoke(tile);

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

    public override TileCtrl? GetTile(
        int coordX,
        int coordY,
        bool errorOnOutofBounds = false,
        bool errorOnInternalNull = false,
        bool ignorePierced = true
    ) => (TileCtrl?)base.GetTile(coordX, coordY, errorOnOutofBounds, errorOnInternalNull, ignorePierced);

    /// <summary>Whether a tile is living and its item can be moved. With <c>checkOnlyOneHouse</c> the only elf house can't.</summary>
    public bool CheckIsLivingAndUnlockTile(int coordX, int coordY, bool checkOnlyOneHouse) =>
        GetTile(coordX, coordY) is { Info.IsNormalStatus: true } tile
        && (
            tile.Occupant is not { } item
            || !item.Info.IsLock && !(checkOnlyOneHouse && ItemMgr.Instance.IsLastOneElfHouse(item.Info.ItemId))
        );

    public bool CheckIsLivingAndUnlockTile(int coordX, int coordY, int w, int h, bool checkOnlyOneHouse) =>
        Enumerable.Range(0, w * h).All(i => CheckIsLivingAndUnlockTile(coordX + i / h, coordY + i % h, checkOnlyOneHouse));

    public int GetOccupantItemConfigId(int coordX, int coordY) => GetTile(coordX, coordY)?.Occupant?.Info.DefId ?? 0;

    /// <summary>The uncleared fog area of a tile in the garden.</summary>
    public static int GetNewUserGuideCheckFogAreaId(int coordX, int coordY)
    {
        int id = GameEntry.ConfigTable.Tables.DTMap.Get(coordX, coordY)?.FogAreaId ?? 0;
        return FogMgr.Instance.IsUnlockedFogArea(id) ? 0 : id;
    }

    /// <param name="serverTileInfo">The server's data.</param>
    /// <param name="drMap">The tile's cell in the table; null to look it up.</param>
    public static TileInfo? AnalysisServerTileData(MAP? serverTileInfo, DRMap? drMap = null)
    {
        if (serverTileInfo == null)
        {
            return null;
        }

        var info = TileInfo.Create(
            drMap ?? MapMgr.Instance.MapData?.Get(serverTileInfo.X ?? int.MaxValue, serverTileInfo.Y ?? int.MaxValue)
        );
        info.UpdateInfo(serverTileInfo);
        return info;
    }

    public static List<TileInfo> AnalysisServerTileData(IEnumerable<MAP>? serverTileInfos) =>
        [.. (serverTileInfos ?? []).Select(static server => AnalysisServerTileData(server)!)];

    /// <summary>Takes over the server's data of a tile that has changed or was opened.</summary>
    public void UpdateTile(MAP serverTileInfo)
    {
        if (GetTile(serverTileInfo.X ?? int.MaxValue, serverTileInfo.Y ?? int.MaxValue) is { } tile)
        {
            bool isNew = tile.Info.IsLocation;
            bool wasDead = tile.Dead;
            tile.UpdateInfo(serverTileInfo);
            if (isNew || wasDead != tile.Dead)
            {
                IndexTile(tile);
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

    /// <summary>Makes the land living at once. The animation follows a moment later.</summary>
    public void ImmediateHealingDeadTile(TileCtrl? tile)
    {
        if (tile is not { Info.Status: TileInfo.Dead })
        {
            return;
        }

        tile.Info.Status = TileInfo.Normal;
        IndexAsLiving(tile);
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
