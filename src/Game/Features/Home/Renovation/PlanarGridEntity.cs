/*
 * Shows a grid in the world and converts cell coordinates into positions. Build makes a node tree
 * with a PlanarGridLayout for the geometry and a PlanarGridPreview for the drawing, and OnInit
 * finds both again. OnShow sets the cell size and calls back to PlanarGridCtrl, which then hands
 * itself over through SetCtrl. The preview reads the cells from that controller whenever it
 * paints, and paints only grids of type Floor. After cells change, Refresh must be called.
 */
namespace Vantry.Game;

public sealed class PlanarGridData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public Vector3 cellSize { get; init; }
    public int W { get; init; }
    public int H { get; init; }
    public Action<PlanarGridEntity>? OnShow { get; init; }
}

/// <summary>Draws a grid, and knows where its cells are in the world.</summary>
public sealed class PlanarGridEntity : Entity
{
    private PlanarGridPreview m_Preview = null!;

    public PlanarGridLayout Grid { get; private set; } = null!;

    internal static Node Build()
    {
        var root = new Node();
        root.Add(new Node("Grid")).Attach(new PlanarGridLayout());
        root.Add(new PlanarGridPreview());
        return root;
    }

    public void SetCtrl(PlanarGridCtrl ctrl) => m_Preview.Ctrl = ctrl;

    /// <summary>Redraws the grid after cells were occupied or freed.</summary>
    public void Refresh() => m_Preview.Refresh();

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        Grid = Node.GetInChildren<PlanarGridLayout>()!;
        // The lookup relies on the preview giving its own class name to its node.
        m_Preview = (PlanarGridPreview)Node.Find(nameof(PlanarGridPreview))!;
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (PlanarGridData)userData!;
        // The size must be set before the callback, which may already ask for positions. With the
        // size still at zero, all cells would lie on one point.
        Grid.CellSize = data.cellSize.ToVector2();
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        // Without a controller the preview paints nothing and keeps no hold on a released grid.
        m_Preview.Ctrl = null;
        base.OnHide(isShutdown, userData);
    }
}

/// <summary>The places of a grid's cells: x grows to the upper right, y to the upper left, and the lower corner of cell (0, 0) is at the node.</summary>
public sealed class PlanarGridLayout : Behaviour
{
    /// <summary>
    /// With cells 2 wide and 1 high, cell (3, 1) lies at ((3 - 1) * 2 / 2, (3 + 1) * 1 / 2) = (2,
    /// 2) from the node.
    /// </summary>
    public Vector2 CellSize { get; set; }

    /// <summary>The lower corner of a cell in the world.</summary>
    public Vector2 CellToWorld(int x, int y) => Node.ToWorld(new Vector2((x - y) * CellSize.X / 2, (x + y) * CellSize.Y / 2));
}

/// <summary>Draws fine lines between the cells of a floor, and tints those that are occupied.</summary>
internal sealed class PlanarGridPreview() : WorldPainter(nameof(PlanarGridPreview))
{
    private const float c_LineWidth = 0.04f;

    private static readonly SKColor s_LineColor = Theme.Plum.Fade(0.13f);
    private static readonly SKColor s_TakenColor = Theme.Go.Fade(0.45f);

    private PlanarGridCtrl? m_Ctrl;

    public PlanarGridCtrl? Ctrl
    {
        get => m_Ctrl;
        set => Set(ref m_Ctrl, value);
    }

    /// <summary>
    /// The leftmost corner is (0, H), the rightmost (W, 0) and the highest (W, H). For 3 x 2 cells
    /// of size 2 x 1, the bounds run from -2 to 3 across and from 0 to 2.5 up. Other grid types get
    /// empty bounds, as nothing is painted for them.
    /// </summary>
    public override SKRect LocalBounds =>
        Ctrl is { GridType: PlanarGridType.Floor } grid
            ? new SKRect(-grid.H * grid.cellSize.X / 2, 0, grid.W * grid.cellSize.X / 2, (grid.W + grid.H) * grid.cellSize.Y / 2)
            : default;

    public void Refresh() => MarkChanged();

    protected override void Paint(SKCanvas canvas)
    {
        if (Ctrl is not { GridType: PlanarGridType.Floor, Grid: { } layout } grid)
        {
            return;
        }

        // Corner (x, y) is the lower corner of cell (x, y), so the cell's outline also uses
        // corners of its neighbours, up to W and H at the edges.
        SKPoint Corner(int x, int y)
        {
            var corner = layout.CellToWorld(x, y);
            return new SKPoint(corner.X, corner.Y);
        }

        // Tints are painted first so that the lines stay visible on top of them.
        var taken = Pen.Fill(s_TakenColor);
        for (int x = 0; x < grid.W; x++)
        {
            for (int y = 0; y < grid.H; y++)
            {
                if (grid.GetTile(x, y) is { Occupied: true })
                {
                    using var cell = Pen.Shape(b =>
                        b.AddPoly([Corner(x, y), Corner(x + 1, y), Corner(x + 1, y + 1), Corner(x, y + 1)], close: true)
                    );
                    canvas.DrawPath(cell, taken);
                }
            }
        }

        var line = Pen.Line(s_LineColor, c_LineWidth);
        // Runs to W inclusive, because 24 cells need 25 lines to close the last one.
        for (int x = 0; x <= grid.W; x++)
        {
            canvas.DrawLine(Corner(x, 0), Corner(x, grid.H), line);
        }

        for (int y = 0; y <= grid.H; y++)
        {
            canvas.DrawLine(Corner(0, y), Corner(grid.W, y), line);
        }
    }
}
