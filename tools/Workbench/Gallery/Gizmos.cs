using System.Numerics;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    /// <summary>Shows the grid of the map with its occupied tiles, and the origins of all entities.</summary>
    [OverMap("gizmos")]
    private static void Gizmos()
    {
        GameEntry.CameraManager.UpdateMainCameraOrthographicSize(24);
        var tiles = TileMgr.Instance.LivingTiles.ToArray();
        int x = tiles.Min(static tile => tile.X);
        int y = tiles.Min(static tile => tile.Y);
        Roots.World.Add(
            new IsoMetricGrid_Editor(
                2 * new Vector2(GameUtility.GetTileXMargins(), GameUtility.GetTileYMargins()),
                GameUtility.GetTileV2PosByCoord(x, y),
                tiles.Max(static tile => tile.X) - x + 1,
                tiles.Max(static tile => tile.Y) - y + 1,
                cell => TileMgr.Instance.GetTile(cell.X + x, cell.Y + y) is not { Occupied: false, Dead: false }
            )
        );
        foreach (var item in ItemMgr.Instance.ItemDic.Values.Where(static item => item.Entity != null))
        {
            Roots.World.Add(new PivotDebugger(item.Entity!.Node));
        }
    }
}

/// <summary>Shows the cells of a grid: free ones in green, blocked ones in red, and the corners of the area.</summary>
/// <param name="cellSize">The size of a cell, which is a diamond.</param>
/// <param name="origin">The middle of cell (0, 0).</param>
internal sealed class IsoMetricGrid_Editor(Vector2 cellSize, Vector2 origin, int width, int height, Predicate<(int X, int Y)> isBlocked)
    : WorldPainter(nameof(IsoMetricGrid_Editor))
{
    private const float c_LineWidth = 0.08f;
    private const float c_PointRadius = 0.35f;
    private const float c_DepthPerUnit = -0.1f;

    private static readonly SKColor s_FreeColor = new(0, 200, 0, 76);
    private static readonly SKColor s_BlockedColor = new(255, 0, 0, 76);
    private static readonly SKColor s_EdgeColor = new(255, 76, 76, 130);

    public override SKRect LocalBounds =>
        new(GridToWorld(0, height).X, GridToWorld(0, 0).Y - cellSize.Y, GridToWorld(width, 0).X, GridToWorld(width, height).Y);

    public Vector2 GridToWorld(int x, int y) => origin + new Vector2((x - y) * cellSize.X, (x + y) * cellSize.Y) / 2;

    public (int X, int Y) WorldToGrid(Vector2 world)
    {
        var cells = (world - origin) / cellSize;
        return ((int)MathF.Round(cells.X + cells.Y), (int)MathF.Round(cells.Y - cells.X));
    }

    /// <param name="snap">Whether to return the middle of the cell.</param>
    public Vector2 GetMouseWorldPos(bool snap)
    {
        var world = GameEntry.InputManager.MouseFingerPositionWorldSpace.ToVector2();
        return snap && WorldToGrid(world) is var (x, y) ? GridToWorld(x, y) : world;
    }

    public static float GetSortingZ(Vector2 world) => c_DepthPerUnit * world.Y;

    public bool IsCellPlaceable(int x, int y) => x >= 0 && y >= 0 && x < width && y < height && !isBlocked((x, y));

    protected override void Paint(SKCanvas canvas)
    {
        for (int x = 0; x < width; x++)
        {
            for (int y = 0; y < height; y++)
            {
                var middle = GridToWorld(x, y);
                var half = cellSize / 2;
                using var diamond = Pen.Shape(path =>
                {
                    path.MoveTo(middle.X, middle.Y + half.Y);
                    path.LineTo(middle.X + half.X, middle.Y);
                    path.LineTo(middle.X, middle.Y - half.Y);
                    path.LineTo(middle.X - half.X, middle.Y);
                    path.Close();
                });
                canvas.DrawPath(diamond, Pen.Fill(IsCellPlaceable(x, y) ? s_FreeColor : s_BlockedColor));
                canvas.DrawPath(diamond, Pen.Line(s_EdgeColor, c_LineWidth));
            }
        }

        Mark(GridToWorld(0, 0), Theme.Buy);
        Mark(GridToWorld(width - 1, height - 1), SKColors.White);
        Mark(GridToWorld(0, height - 1), SKColors.Red);
        Mark(GridToWorld(width - 1, 0), SKColors.Green);
        Mark((GridToWorld(0, 0) + GridToWorld(width - 1, height - 1)) / 2, SKColors.Black);

        void Mark(Vector2 point, SKColor color) => canvas.DrawCircle(point.X, point.Y, c_PointRadius, Pen.Fill(color));
    }
}

/// <summary>Shows the origin of an entity, which decides the drawing order: lower entities are drawn later.</summary>
internal sealed class PivotDebugger(Node owner) : WorldPainter(nameof(PivotDebugger))
{
    private const float c_Radius = 0.2f;
    private const float c_Width = 1;
    private const float c_Height = 0.5f;

    public override SKRect LocalBounds =>
        SKRect.Create(owner.LocalPosition.X - c_Width / 2, owner.LocalPosition.Y - c_Height / 2, c_Width, c_Height);

    protected override void Paint(SKCanvas canvas)
    {
        canvas.DrawCircle(owner.LocalPosition.X, owner.LocalPosition.Y, c_Radius, Pen.Fill(SKColors.Red));
        canvas.DrawRect(LocalBounds, Pen.Line(SKColors.Lime, 0.08f));
    }
}
