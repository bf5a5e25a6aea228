using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>
/// The shape of a map's land, in pixels of the design about the map's origin. It is the blurred shape of all tiles, cut at half its strength: stairs
/// become a coast. Behind the tiles it reaches further than before them, so that tall things find room where they hide nothing.
/// </summary>
internal sealed class Island
{
    private const float c_Behind = 120, c_Beside = 84, c_Before = 62, c_Shallows = 150;

    private readonly SKPoint[] m_Tiles;
    private readonly Patch[] m_Patches;

    /// <param name="patches">Land and sand beyond the tiles.</param>
    public Island(IEnumerable<(int X, int Y)> tiles, IEnumerable<Patch> patches)
    {
        m_Tiles = [.. tiles.Select(tile => PlaceOf(tile.X, tile.Y))];
        m_Patches = [.. patches];
        var area = new SKRect(m_Tiles.Min(tile => tile.X), m_Tiles.Min(tile => tile.Y), m_Tiles.Max(tile => tile.X), m_Tiles.Max(tile => tile.Y));
        foreach (var patch in m_Patches)
        {
            area.Union(new SKRect(patch.X - patch.Size, patch.Y - patch.Size / 2, patch.X + patch.Size, patch.Y + patch.Size / 2));
        }
        Area = area.Inside(-c_Shallows);
    }

    /// <summary>More land around a place, or a beach at the foot of the cliff.</summary>
    public readonly record struct Patch(bool IsSand, float X, float Y, float Size);

    /// <summary>The land with its shallows.</summary>
    public SKRect Area { get; }

    public IReadOnlyList<SKPoint> Tiles => m_Tiles;

    public static SKPoint PlaceOf(float x, float y) => new(MapPictures.HalfWidth * (x - y), -MapPictures.HalfHeight * (x + y));

    /// <summary>All that its shape comes from.</summary>
    public override string ToString() => $"{string.Join(' ', m_Tiles)} {string.Join(' ', m_Patches)}";

    /// <summary>The land in white.</summary>
    public SKImage Land(float density) => Mask(density, 26, canvas =>
    {
        foreach (var tile in m_Tiles)
        {
            using var shape = Soft(
                4, tile.X, tile.Y - MapPictures.HalfHeight - c_Behind, tile.X + MapPictures.HalfWidth + c_Beside, tile.Y,
                tile.X, tile.Y + MapPictures.HalfHeight + c_Before,
                tile.X - MapPictures.HalfWidth - c_Beside, tile.Y);
            canvas.DrawPath(shape, Fill(White));
        }
        DrawPatches(canvas, false);
    });

    public SKImage Beach(float density) => Mask(density, 18, canvas => DrawPatches(canvas, true));

    /// <summary>The lawn under the tiles.</summary>
    public SKImage Lawn(float density) => Mask(density, 5, canvas =>
    {
        foreach (var tile in m_Tiles)
        {
            using var shape = MapPictures.Diamond(tile.X, tile.Y, 9, 4);
            canvas.DrawPath(shape, Fill(White));
        }
    });

    private void DrawPatches(SKCanvas canvas, bool isSand)
    {
        foreach (var patch in m_Patches.Where(patch => patch.IsSand == isSand))
        {
            // Not quite round, each in its own way.
            var random = new Random((int)(patch.X + patch.Y * 3));
            for (int i = 0; i < 7; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 7);
                float size = patch.Size * (0.45f + random.NextSingle() * 0.2f);
                canvas.DrawOval(patch.X + cos * patch.Size * 0.42f, patch.Y + sin * patch.Size * 0.21f, size, size / 2, Fill(White));
            }
        }
    }

    private SKImage Mask(float density, float blur, Action<SKCanvas> draw)
    {
        using var surface = SKSurface.Create(new SKImageInfo((int)(Area.Width * density), (int)(Area.Height * density)));
        byte[] cut = [.. Enumerable.Range(0, 256).Select(i => (byte)Math.Clamp((i - 118) * 12, 0, 255))];
        blur *= density;
        using var melt = new SKPaint { ImageFilter = SKImageFilter.CreateColorFilter(SKColorFilter.CreateTable(cut), SKImageFilter.CreateBlur(blur, blur)) };
        surface.Canvas.SaveLayer(melt);
        surface.Canvas.Scale(density);
        surface.Canvas.Translate(-Area.Left, -Area.Top);
        draw(surface.Canvas);
        surface.Canvas.Restore();
        return surface.Snapshot();
    }
}
