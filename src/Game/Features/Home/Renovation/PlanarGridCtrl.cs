/*
 * Keeps the cell records of one grid and links them to the entity that places them in the world.
 * Callers run Init first, then SetTileInfo for each cell, then ShowEntity. Entity and Grid stay
 * null until the entity is shown, so code that needs world positions belongs in the onComplete
 * callback. Clear returns the cells to the pool and hides the entity.
 */
namespace Vantry.Game;

public enum PlanarGridType
{
    None = 0,

    /// <summary>The grid of the whole scene.</summary>
    Map = 1,

    /// <summary>The floor of a room.</summary>
    Floor = 2,
    Furniture = 3,
}

/// <summary>A grid of cells. The places of its cells are known once its entity is loaded.</summary>
public sealed class PlanarGridCtrl : IReference
{
    private readonly List<int> m_EntityIDList = [];
    private RenovateTileInfo[,] m_RenovateTileInfos = new RenovateTileInfo[0, 0];

    public Vector2 cellSize { get; private set; }
    public int W { get; private set; }
    public int H { get; private set; }
    public PlanarGridType GridType { get; private set; }
    public PlanarGridEntity? Entity { get; private set; }
    public PlanarGridLayout? Grid { get; private set; }

    public void Init(Vector2 cellSize, int width, int height, PlanarGridType type)
    {
        this.cellSize = cellSize;
        W = width;
        H = height;
        GridType = type;
        // The new array holds only nulls, so each cell must be set before GetTile or Clear reaches
        // it.
        m_RenovateTileInfos = new RenovateTileInfo[width, height];
    }

    public void SetTileInfo(int x, int y)
    {
        var tile = ReferencePool.Acquire<RenovateTileInfo>();
        tile.Init(x, y);
        m_RenovateTileInfos[x, y] = tile;
    }

    /// <summary>The cell at these coordinates; null outside the grid.</summary>
    public RenovateTileInfo? GetTile(int x, int y) =>
        GameUtility.CheckCoordOutofBounds(W, H, x, y, error: true) ? null : m_RenovateTileInfos[x, y];

    public void ShowEntity(Vector3 position, Action<PlanarGridEntity>? onComplete)
    {
        int id = GameEntry.Entity.GenerateSerialId();
        // Noted before the entity is requested, so Clear has the id even if OnShow has not run
        // yet.
        m_EntityIDList.Add(id);
        GameEntry.Entity.ShowEntity<PlanarGridEntity>(
            "Renovate/RenovateTileGrid",
            "Tile",
            110,
            new PlanarGridData(id, position)
            {
                cellSize = cellSize.ToVector3(),
                W = W,
                H = H,
                OnShow = entity =>
                {
                    // Entity and Grid are set before onComplete because callbacks rely on them:
                    // the one for the scene's grid shows the rooms, which read Grid at once.
                    Entity = entity;
                    Grid = entity.Grid;
                    entity.SetCtrl(this);
                    onComplete?.Invoke(entity);
                },
            }
        );
    }

    public void Release() => ReferencePool.Release(this);

    public void Clear()
    {
        foreach (var tile in m_RenovateTileInfos)
        {
            ReferencePool.Release(tile);
        }

        // The old array is dropped so that GetTile can't hand out cells that have gone back to the
        // pool.
        m_RenovateTileInfos = new RenovateTileInfo[0, 0];
        Entity = null;
        Grid = null;
        W = 0;
        H = 0;
        m_EntityIDList.ForEach(static id => GameEntry.Entity.TryHideEntity(id));
        m_EntityIDList.Clear();
    }
}
