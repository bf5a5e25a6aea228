namespace Vantry.Game;

/// <summary>A grid of tiles with items on it. It knows where items stand, and finds places for others.</summary>
public abstract partial class Board : IManager
{
    private readonly List<Action> m_CreateTileCtrlCompleteActions = [];
    private BoardTile?[,]? m_Tiles;
    private int m_CenterXIndex;
    private int m_CenterYIndex;
    private bool m_IsCreateTileCtrlComplete;

    /// <summary>
    /// Tiles that are neither dead nor hidden. This list and the next ones are updated with every change, so that the map needn't be
    /// searched.
    /// </summary>
    public List<BoardTile> LivingTiles { get; } = [];
    public List<BoardTile> EmptyTiles { get; } = [];
    public List<BoardTile> EmptyLivingTiles { get; } = [];
    public List<BoardTile> DeadTiles { get; } = [];
    public List<BoardTile> WalkableTiles { get; } = [];

    /// <summary>Tiles over which elves can fly, including dead land and fog.</summary>
    public List<BoardTile> FlyableTiles { get; } = [];

    protected IEnumerable<BoardTile> All => m_Tiles?.Cast<BoardTile?>().OfType<BoardTile>() ?? [];

    private int MapWidth => m_Tiles?.GetLength(0) ?? 0;
    private int MapHeight => m_Tiles?.GetLength(1) ?? 0;

    private List<BoardTile>[] Lists => [LivingTiles, EmptyTiles, EmptyLivingTiles, DeadTiles, WalkableTiles, FlyableTiles];

    void IManager.Init() { }

    public void Init(int width, int height, int centerXIndex, int centerYIndex)
    {
        m_Tiles = new BoardTile?[width, height];
        m_CenterXIndex = centerXIndex;
        m_CenterYIndex = centerYIndex;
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
            tile.SetDirectionalLink(
                GetNeighbour(tile, -1, 0),
                GetNeighbour(tile, 1, 0),
                GetNeighbour(tile, 0, 1),
                GetNeighbour(tile, 0, -1)
            );
        }
    }

    /// <summary>Call it when all tiles exist. It runs the actions that were waiting for them.</summary>
    public void SetCreateTileCtrlComplete()
    {
        m_IsCreateTileCtrlComplete = true;
        Action[] waiting = [.. m_CreateTileCtrlCompleteActions];
        m_CreateTileCtrlCompleteActions.Clear();
        Array.ForEach(waiting, static action => action());
    }

    /// <summary>Runs an action as soon as all tiles exist.</summary>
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

    /// <param name="coordX">The column of the tile.</param>
    /// <param name="coordY">The row of the tile.</param>
    /// <param name="errorOnOutofBounds">Whether a place outside the map is logged as an error.</param>
    /// <param name="errorOnInternalNull">Whether a place without a tile is logged as an error.</param>
    /// <param name="ignorePierced">Whether null is returned for a hole.</param>
    public virtual BoardTile? GetTile(
        int coordX,
        int coordY,
        bool errorOnOutofBounds = false,
        bool errorOnInternalNull = false,
        bool ignorePierced = true
    )
    {
        int x = coordX + m_CenterXIndex;
        int y = coordY + m_CenterYIndex;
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

    public void OccupyTile(BoardTile? tile, BoardItem? newOccupant)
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
            OnFull();
        }
    }

    public void ClearTileOccupant(BoardTile tile)
    {
        tile.ClearOccupant();
        AddOnce(EmptyTiles, tile, belongs: true);
        AddRoom(tile, !tile.Dead);
    }

    /// <summary>All items of a kind on this board.</summary>
    public IEnumerable<BoardItem> GetItems(int itemTypeId) =>
        All.Select(static tile => tile.Occupant).OfType<BoardItem>().Where(item => item.ItemDef.ID == itemTypeId).Distinct();

    public BoardTile? GetRandomLivingTile() => RandomOf(LivingTiles);

    public BoardTile? GetRandomEmptyLivingTile() => RandomOf(EmptyLivingTiles);

    /// <summary>The middle of the map if there is no walkable tile.</summary>
    public Vector3 GetRandomWalkablePos() => RandomOf(WalkableTiles)?.Pos ?? Vector3.Zero;

    public Vector3 GetRandomFlyablePos() => RandomOf(FlyableTiles)?.Pos ?? Vector3.Zero;

    /// <summary>Gives back all tiles that were kept free for something.</summary>
    internal void UnsubscribeAll()
    {
        foreach (var tile in All)
        {
            tile.Unsubscribe();
        }
    }

    public void RemoveAllTile()
    {
        foreach (var tile in All)
        {
            tile.Release();
        }

        Reset();
    }

    public void Dispose()
    {
        Reset();
        GC.SuppressFinalize(this);
    }

    /// <summary>Adds a tile at its coordinates. Returns false if there is one already.</summary>
    protected bool Add(BoardTile tile)
    {
        if (HasTile(tile.X, tile.Y))
        {
            Log.Error($"地块[{tile.X},{tile.Y}]已存在");
            return false;
        }

        m_Tiles![tile.X + m_CenterXIndex, tile.Y + m_CenterYIndex] = tile;
        IndexTile(tile);
        return true;
    }

    /// <summary>Puts a new or changed tile into the lists that it belongs to.</summary>
    protected void IndexTile(BoardTile tile)
    {
        Array.ForEach(Lists, tiles => tiles.Remove(tile));
        if (tile.IsPierced)
        {
            return;
        }

        AddOnce(EmptyTiles, tile, !tile.Occupied);
        AddOnce(DeadTiles, tile, tile.Dead);
        AddOnce(LivingTiles, tile, tile.IsLiving);
        AddRoom(tile, tile.IsLiving && !tile.Occupied);
        AddOnce(WalkableTiles, tile, tile.IsLiving && tile.Walkable);
        AddOnce(FlyableTiles, tile, tile.Walkable);
    }

    /// <summary>Adds a tile to the lists of living land, even if the item on it is still dead.</summary>
    protected void IndexAsLiving(BoardTile tile)
    {
        DeadTiles.Remove(tile);
        AddOnce(LivingTiles, tile, belongs: true);
        AddRoom(tile, !tile.Occupied);
        AddOnce(WalkableTiles, tile, tile.Walkable);
    }

    /// <summary>Called when the last free tile was occupied.</summary>
    protected virtual void OnFull()
    {
        GameEntry.UIPopupMgr.AddPopup(GuideID.Trigger_TileOverflow);
    }

    // A lesson about full land that is still waiting would be wrong once there is room.
    private void AddRoom(BoardTile tile, bool isFree)
    {
        if (isFree && EmptyLivingTiles.Count == 0)
        {
            GameEntry.UIPopupMgr.RemovePopup(GuideID.Trigger_TileOverflow);
        }

        AddOnce(EmptyLivingTiles, tile, isFree);
    }

    private BoardTile? GetNeighbour(BoardTile tile, int x, int y) => GetTile(tile.X + x, tile.Y + y, ignorePierced: false);

    private static BoardTile? RandomOf(List<BoardTile> tiles) => tiles.Count > 0 ? tiles[Random.Shared.Next(tiles.Count)] : null;

    // A tile that was in a list twice would stay in it when it is occupied.
    private static void AddOnce(List<BoardTile> tiles, BoardTile tile, bool belongs)
    {
        if (belongs && !tiles.Contains(tile))
        {
            tiles.Add(tile);
        }
    }

    private void Reset()
    {
        m_Tiles = null;
        m_IsCreateTileCtrlComplete = false;
        Array.ForEach(Lists, static tiles => tiles.Clear());
        IdleFigures.Clear();
    }
}
