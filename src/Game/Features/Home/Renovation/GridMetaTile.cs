/*
 * Claims a rectangle of cells on a PlanarGridCtrl and answers who occupies them. The constructor
 * looks up the cells, fills them with placeholders and computes the rectangle's corners in the
 * world. OccupyTile and Vacate then change the occupants, and the queries read them from the cells
 * each time. The cells belong to the grid, so two rectangles over the same cells see each other's
 * changes.
 */
namespace Vantry.Game;

/// <summary>A rectangle of cells of one grid, occupied by an item or a room.</summary>
public sealed class GridMetaTile
{
    private readonly RenovateTileInfo[][] m_Nodes = [];

    /// <summary>Occupies the cells. They must lie in the grid, and the grid's entity must be loaded.</summary>
    public GridMetaTile(PlanarGridCtrl grid, int coordX, int coordY, int width, int height)
    {
        // Leaving here keeps the size at 0 and the cell list empty, so Occupied is false while the
        // checks built on All are true.
        if (width < 1 || height < 1)
        {
            Log.Error("元地块的宽或者高不能小于1");
            return;
        }

        Width = width;
        Height = height;
        CoordXLowerLeft = coordX;
        CoordYLowerLeft = coordY;
        // GetTile returns null for a cell outside the grid, and the loop below would throw on it.
        m_Nodes =
        [
            .. Enumerable.Range(coordX, width).Select(x => Enumerable.Range(coordY, height).Select(y => grid.GetTile(x, y)!).ToArray()),
        ];
        foreach (var tile in Tiles)
        {
            // Each cell gets a placeholder of its own, so no item spans the rectangle until
            // OccupyTile is called.
            tile.SetOccupant(new RenovateItemCtrl());
        }

        float w = grid.cellSize.X;
        float h = grid.cellSize.Y;
        // Cells are diamonds, and CellToWorld gives their lower corner, so the other corners need
        // an offset. For 3 x 2 cells at (0, 0), each 2 wide and 1 high, with the grid at the
        // origin, bottom is (0, 0), top (1, 2.5), left (-2, 1), right (3, 1.5) and the centre
        // (0.5, 1.25).
        Vector3 CornerOf(int x, int y, float right, float up) => (grid.Grid!.CellToWorld(x, y) + new Vector2(right, up)).ToVector3();
        BottomPoint = CornerOf(coordX, coordY, 0, 0);
        TopPoint = CornerOf(coordX + width - 1, coordY + height - 1, 0, h);
        LeftPoint = CornerOf(coordX, coordY + height - 1, -w / 2, h / 2);
        RightPoint = CornerOf(coordX + width - 1, coordY, w / 2, h / 2);
        MetaTileGridPoint = CornerOf(coordX, coordY, 0, h / 2);
        Center = new Vector3((LeftPoint.X + RightPoint.X) / 2, (BottomPoint.Y + TopPoint.Y) / 2, 0);
    }

    public int Width { get; }
    public int Height { get; }
    public int CoordXLowerLeft { get; }
    public int CoordYLowerLeft { get; }
    public int CoordXLowerRight => CoordXLowerLeft + Width - 1;

    /// <summary>The outer corners in the world, the centre, and the centre of the lowest cell.</summary>
    public Vector3 BottomPoint { get; }
    public Vector3 TopPoint { get; }
    public Vector3 LeftPoint { get; }
    public Vector3 RightPoint { get; }
    public Vector3 Center { get; }
    public Vector3 MetaTileGridPoint { get; }

    public bool Occupied => Tiles.Any(static tile => tile.Occupied);
    public bool OverlapOccupied => Tiles.Any(static tile => tile.OverlapOccupied);

    private IEnumerable<RenovateTileInfo> Tiles => m_Nodes.SelectMany(static column => column);

    /// <summary>
    /// Setting the flag widens the test: a cell then also counts when the item is only its overlap
    /// occupant.
    /// </summary>
    public bool IsFullyOccupiedBy(RenovateItemCtrl item, bool requireOverlapOccupiedCheck = false) =>
        Tiles.All(tile => tile.Occupant == item || requireOverlapOccupiedCheck && tile.OverlapOccupant == item);

    public bool CanBeOccupiedBy(RenovateItemCtrl item) => Tiles.All(tile => tile.CanBeOccupiedBy(item));

    public void OccupyTile(RenovateItemCtrl item)
    {
        foreach (var tile in Tiles)
        {
            tile.SetOccupant(item);
        }
    }

    /// <summary>Removes an item from these cells, whether it owns them or overlaps their owner.</summary>
    public void Vacate(RenovateItemCtrl item, bool isShowError)
    {
        // Free cells are skipped, so they cause no error message.
        foreach (var tile in Tiles.Where(static tile => tile.Occupied || tile.OverlapOccupied))
        {
            if (tile.Occupant == item)
            {
                tile.ClearOccupant();
            }
            else if (tile.OverlapOccupant == item)
            {
                tile.ClearOverlapOccupant();
            }
            else if (isShowError)
            {
                Log.Error($"[GridMetaTile] {item} 尝试清空 {this}，但实际占用者为 {tile.Occupant}");
            }
        }
    }

    /// <summary>
    /// OfType drops the null of free cells, and Distinct lists an item once however many cells it
    /// covers. Overlap occupants are not included.
    /// </summary>
    public List<RenovateItemCtrl> GetOccupants() => [.. Tiles.Select(static tile => tile.Occupant).OfType<RenovateItemCtrl>().Distinct()];

    /// <summary>
    /// The upper bounds are exclusive: a width of 5 from x = 1 covers 1 to 5.
    /// </summary>
    public bool IsCoordInMetaTile(int x, int y) =>
        x >= CoordXLowerLeft && x < CoordXLowerLeft + Width && y >= CoordYLowerLeft && y < CoordYLowerLeft + Height;

    public override string ToString() => $"-=GridMetaTile=- 大小({Width} x {Height}) 左下角坐标: [{CoordXLowerLeft}, {CoordYLowerLeft}]";
}
