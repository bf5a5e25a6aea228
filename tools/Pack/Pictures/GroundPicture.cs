/*
 * Turns a set of tile coordinates into a WebP picture of an island. Paint projects the tiles to
 * pixels and sizes the surface, then has Mask build two silhouettes of them, a wide one for the
 * land and a tight one for the lawn. Sea, land and trees are painted in that order, since each
 * covers parts of the one before. Tint does most of the work: it stamps a silhouette in a colour,
 * shifted down by some pixels. Fixed random seeds make the same tiles give the same waves and
 * trees.
 */
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>
/// Paints a map's island in its sea. The land is the blurred shape of all its tiles, cut at half its strength: stairs become a coast. Trees stand
/// where it has a rim.
/// </summary>
internal static class GroundPicture
{
    /// <summary>Pixels for a world unit, and the sea around the land in units.</summary>
    private const float c_Density = 14, c_SeaX = 26, c_SeaY = 34;
    private const float c_HalfWidth = 2.88f * c_Density, c_HalfHeight = 1.44f * c_Density;

    /// <summary>
    /// A name that stands twice is picked twice as often: a bush in 2 of 9 cases, rocks in 1 of 9.
    /// Each must be a key of ThingPictures.All.
    /// </summary>
    private static readonly string[] s_Trees = ["AppleTree", "PinkTree", "FirTree", "AppleTree", "Bush", "FirTree", "Flowers", "Rocks", "Bush"];

    public static byte[] Paint(IReadOnlyCollection<(int X, int Y)> tiles)
    {
        var area = SKRect.Empty;
        foreach (var (x, y) in tiles)
        {
            // The small size keeps the first tile from counting as empty, even at (0, 0). A larger
            // x + y lies higher in the picture.
            var tile = SKRect.Create(2.88f * (x - y), -1.44f * (x + y), 0.1f, 0.1f);
            area = area.IsEmpty ? tile : SKRect.Union(area, tile);
        }
        // Without tiles the area is only this margin, so the result is bare sea of 728 by 952
        // pixels.
        area.Inflate(c_SeaX, c_SeaY);
        int width = (int)(area.Width * c_Density), height = (int)(area.Height * c_Density);
        SKPoint[] places = [.. tiles.Select(tile => new SKPoint((2.88f * (tile.X - tile.Y) - area.Left) * c_Density, (-1.44f * (tile.X + tile.Y) - area.Top) * c_Density))];
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        using var land = Mask(width, height, places, 62, 20);
        using var lawn = Mask(width, height, places, 5, 4);
        var canvas = surface.Canvas;
        PaintSea(canvas, width, height, land);
        PaintLand(canvas, land, lawn);
        PaintTrees(canvas, places, land);
        using var picture = surface.Snapshot();
        using var data = picture.Encode(SKEncodedImageFormat.Webp, 88);
        return data.ToArray();
    }

    private static SKImage Mask(int width, int height, SKPoint[] places, float grow, float blur)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        // Alpha up to 118 becomes 0 and from 140 on 255. The short ramp between them keeps the
        // coast smooth.
        byte[] cut = [.. Enumerable.Range(0, 256).Select(i => (byte)Math.Clamp((i - 118) * 12, 0, 255))];
        using var melt = new SKPaint { ImageFilter = SKImageFilter.CreateColorFilter(SKColorFilter.CreateTable(cut), SKImageFilter.CreateBlur(blur, blur)) };
        // The layer gathers all tiles first; Restore then blurs them as one shape and cuts the
        // result. Filtering tile by tile would leave the stairs.
        surface.Canvas.SaveLayer(melt);
        foreach (var place in places)
        {
            using var tile = Soft(4, place.X, place.Y - c_HalfHeight - grow / 2, place.X + c_HalfWidth + grow, place.Y, place.X, place.Y + c_HalfHeight + grow / 2, place.X - c_HalfWidth - grow, place.Y);
            surface.Canvas.DrawPath(tile, Fill(White));
        }
        surface.Canvas.Restore();
        return surface.Snapshot();
    }

    private static void PaintSea(SKCanvas canvas, int width, int height, SKImage land)
    {
        canvas.DrawPaint(Down(new SKRect(0, 0, width, height), Sea, SeaDeep));
        // The offsets of 37 to 44 are larger than the cliff's 33, so that these rims still show
        // below its foot.
        Tint(canvas, land, 40, Sea.Light(0.35f), 26);
        Tint(canvas, land, 44, Foam.Fade(0.55f), 8);
        var random = new Random(7);
        // One wave for 9000 pixels. Those that fall on the land vanish under it later.
        for (int i = 0; i < width * height / 9000; i++)
        {
            float x = random.Next(width), y = random.Next(height), length = random.Next(8, 20);
            using var wave = Shape(b =>
            {
                b.MoveTo(x, y);
                b.QuadTo(x + length / 2, y - 4, x + length, y);
                b.QuadTo(x + length * 1.4f, y + 3, x + length * 1.9f, y);
            });
            canvas.DrawPath(wave, Line(Foam.Fade(0.34f), 2));
        }
        Tint(canvas, land, 41, Foam);
        Tint(canvas, land, 37, Sea.Dark(0.15f));
    }

    // The cliff is the land's own shape, drawn again and again a pixel higher; then its lip of grass and the dappled meadow.
    private static void PaintLand(SKCanvas canvas, SKImage land, SKImage lawn)
    {
        // Each pass leaves one pixel row of the pass before visible at the lower edge, so the
        // shade chosen for a step becomes a stripe of the cliff.
        for (int down = 33; down > 0; down--)
        {
            Tint(canvas, land, down, down > 26 ? SoilDeep : down is > 14 and < 18 ? Soil.Dark(0.22f) : Soil.Mix(SoilDeep, down / 40f));
        }
        Tint(canvas, land, 8, Green.Dark(0.25f));
        Tint(canvas, land, 4, Green);
        Tint(canvas, land, 0, Margin.Light(0.18f));
        // SrcATop needs a layer that holds only the meadow; on the canvas itself the dapple would
        // also colour the sea.
        canvas.SaveLayer();
        Tint(canvas, land, 3, Margin);
        using (var dapple = new SKPaint { BlendMode = SKBlendMode.SrcATop, Shader = SKShader.CreatePerlinNoiseFractalNoise(0.014f, 0.024f, 2, 3) })
        {
            // The colour is constant and the alpha is 1.9 * red - 0.72: noise of 0.5 gives 0.23,
            // and below about 0.38 nothing shows.
            dapple.ColorFilter = SKColorFilter.CreateColorMatrix([0, 0, 0, 0, 0.42f, 0, 0, 0, 0, 0.68f, 0, 0, 0, 0, 0.24f, 1.9f, 0, 0, 0, -0.72f]);
            canvas.DrawPaint(dapple);
        }
        canvas.Restore();
        Tint(canvas, lawn, 3, Green.Dark(0.12f));
        Tint(canvas, lawn, 0, GrassB.Light(0.25f));
    }

    // Only where there is grass, but no tile.
    private static void PaintTrees(SKCanvas canvas, SKPoint[] places, SKImage land)
    {
        using var pixels = SKBitmap.FromImage(land);
        var random = new Random(11);
        List<SKPoint> spots = [];
        for (float y = 0; y < pixels.Height; y += c_HalfHeight * 0.9f)
        {
            for (float x = random.Next(30); x < pixels.Width; x += c_HalfWidth * 1.05f)
            {
                // Y is clamped to the picture, X is tested in the next step; both keep GetPixel in
                // range.
                var spot = new SKPoint(x + random.Next(-9, 10), Math.Clamp(y + random.Next(-6, 7), 0, pixels.Height - 1));
                bool isGrass = spot.X >= 0 && spot.X < pixels.Width && pixels.GetPixel((int)spot.X, (int)spot.Y).Alpha > 200;
                // The sum is below 1 inside a tile's diamond grown by 12 and 8 pixels. A spot 30
                // aside and 10 below gives 0.57 + 0.36 and is dropped.
                if (isGrass && !places.Any(tile => Math.Abs(tile.X - spot.X) / (c_HalfWidth + 12) + Math.Abs(tile.Y - spot.Y) / (c_HalfHeight + 8) < 1))
                {
                    spots.Add(spot);
                }
            }
        }
        // From back to front, so that nearer trees overlap those behind.
        foreach (var spot in spots.OrderBy(spot => spot.Y))
        {
            canvas.Save();
            canvas.Translate(spot.X, spot.Y);
            canvas.Scale(c_Density / 20 * (0.85f + 0.3f * random.NextSingle()));
            ThingPictures.All[s_Trees[random.Next(s_Trees.Length)]](canvas);
            canvas.Restore();
        }
    }

    private static void Tint(SKCanvas canvas, SKImage mask, float down, SKColor color, float blur = 0)
    {
        // SrcIn keeps the mask's alpha and replaces its colour.
        using var paint = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(color, SKBlendMode.SrcIn) };
        if (blur > 0)
        {
            paint.ImageFilter = SKImageFilter.CreateBlur(blur, blur);
        }
        canvas.DrawImage(mask, 0, down, SKSamplingOptions.Default, paint);
    }
}
