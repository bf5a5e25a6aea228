/*
 * Holds the tiles in a grid indexed by coordinate minus the map's smallest coordinate, and sorts
 * those the server has told of into living and dead. Init sizes the grid, CreateTile fills it, and
 * SetAllTileDirectionalLinks follows once the tiles exist. Later changes come through UpdateTile
 * and ImmediateHealingDeadTile, which both use Sort to keep the two sets in step with IsDead.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>The tiles of the map that is up, by their coordinates.</summary>
public sealed partial class TileMgr : SingLeton<TileMgr>
{
    /// <summary>
    /// A tile known from the table alone is in neither set.
    /// </summary>
    private readonly HashSet<TileCtrl> m_Living = [], m_Dead = [];
    private TileCtrl?[,] m_Tiles = new TileCtrl?[0, 0];
    private int m_MinX, m_MinY;

    /// <summary>
    /// This is the live set, not a copy: healing a tile while walking it changes the set
    /// underneath.
    /// </summary>
    public IReadOnlyCollection<TileCtrl> DeadTiles => m_Dead;
    public IReadOnlyCollection<TileCtrl> LivingTiles => m_Living;

    public IEnumerable<TileCtrl> All => m_Tiles.Cast<TileCtrl?>().OfType<TileCtrl>();

    public void Init(int minX, int minY, int width, int height) => (m_MinX, m_MinY, m_Tiles) = (minX, minY, new TileCtrl?[width, height]);

    public TileCtrl CreateTile(DRMap row, MAP? server)
    {
        var tile = new TileCtrl(row);
        m_Tiles[row.CoordX - m_MinX, row.CoordY - m_MinY] = tile;
        if (server != null)
        {
            tile.UpdateInfo(server);
            Sort(tile);
        }
        return tile;
    }

    /// <summary>
    /// Run before the grid is full, this would leave null links to the tiles created later.
    /// </summary>
    public void SetAllTileDirectionalLinks()
    {
        foreach (var tile in All)
        {
            tile.SetDirectionalLink(GetTile(tile.X - 1, tile.Y), GetTile(tile.X + 1, tile.Y), GetTile(tile.X, tile.Y + 1), GetTile(tile.X, tile.Y - 1));
        }
    }

    public TileCtrl? GetTile(int coordX, int coordY)
    {
        int x = coordX - m_MinX, y = coordY - m_MinY;
        return x >= 0 && y >= 0 && x < m_Tiles.GetLength(0) && y < m_Tiles.GetLength(1) ? m_Tiles[x, y] : null;
    }

    /// <summary>The server's records of tiles that changed or opened.</summary>
    public void UpdateTile(IEnumerable<MAP> serverTiles)
    {
        foreach (var server in serverTiles)
        {
            // A record without a coordinate falls outside the grid and is skipped.
            if (GetTile(server.X ?? int.MinValue, server.Y ?? int.MinValue) is { } tile)
            {
                // UpdateInfo comes first: it ends the fogged state that ShowEntity checks, and
                // sets IsDead, by which Sort chooses the set.
                tile.UpdateInfo(server);
                tile.ShowEntity();
                Sort(tile);
            }
        }
    }

    public void UpdateCheckerboard()
    {
        foreach (var tile in All)
        {
            tile.Entity?.UpdateInfo();
        }
    }

    public void OccupyTile(TileCtrl tile, ItemCtrl newOccupant)
    {
        // The first occupant keeps the tile; occupying it again with the same thing is allowed.
        if (tile.Occupant != null && tile.Occupant != newOccupant)
        {
            Log.Error($"{tile}已经被占用了，占用者：{tile.Occupant}，试图占用地块的：{newOccupant}");
            return;
        }
        tile.Occupant = newOccupant;
    }

    public void ClearTileOccupant(TileCtrl tile) => tile.Occupant = null;

    public void ImmediateHealingDeadTile(TileCtrl tile)
    {
        if (!tile.IsDead)
        {
            return;
        }
        tile.Heal();
        Sort(tile);
        if (tile.Entity != null)
        {
            Effects.Play("HaveHealedEff", MapMgr.Instance.Root, tile.Pos);
        }
    }

    /// <summary>Where something new may appear; the middle of the map when there is no living land.</summary>
    public Vector3 GetRandomLivingPos() => m_Living.Count > 0 ? m_Living.ElementAt(Random.Shared.Next(m_Living.Count)).Pos : Vector3.Zero;

    /// <summary>
    /// Init leaves the two sets alone, so this must run before the next map is set up, or tiles of
    /// the old one would stay in them.
    /// </summary>
    public void RemoveAllTile()
    {
        m_Tiles = new TileCtrl?[0, 0];
        m_Living.Clear();
        m_Dead.Clear();
    }

    private void Sort(TileCtrl tile)
    {
        (tile.IsDead ? m_Dead : m_Living).Add(tile);
        (tile.IsDead ? m_Living : m_Dead).Remove(tile);
    }
}
