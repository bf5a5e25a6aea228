using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;
using static Vantry.Packing.Solids;

namespace Vantry.Packing;

/// <summary>The pieces of land in packs, tied up like a present.</summary>
internal static class LandPictures
{
    private const float c_HalfSize = 1.6f;
    private const float c_Thickness = 40;

    public static void Meadow(SKCanvas canvas)
    {
        Piece(canvas, GrassA, GrassB, Coral);
        canvas.DrawScaled(-62, -20, 1.05f, Plants.AppleTree);
        canvas.DrawScaled(52, -44, 0.8f, Plants.PinkTree);
        Garden.Path(canvas, 0.2f, -1.5f, 0.2f, 1.2f);
        canvas.DrawScaled(66, 4, 1.2f, Plants.Flowers);
        canvas.DrawScaled(-24, 26, 1.1f, Plants.Flowers);
        Fittings.Bush(canvas, new SKPoint(-104, 8), 15, Green, Pink);
        Bow(canvas, Coral);
    }

    public static void Shore(SKCanvas canvas)
    {
        Piece(canvas, Colors.Rgb(0xFBE3B4), Colors.Rgb(0xF3D59E), Blue);
        using var pond = OvalUnion(12, -14, 82, 36, -48, -6, 44, 22, 64, 2, 46, 22);
        canvas.DrawShaded(pond, Sea, 2.4f, 0);
        canvas.DrawPath(pond, Line(Foam.Fade(0.9f), 4));
        foreach (var (x, y, width) in ((float, float, float)[])[(-30, -22, 14), (34, -30, 18), (56, 0, 13), (-4, 6, 16)])
        {
            canvas.DrawLine(x - width, y, x + width, y, Line(Foam.Fade(0.75f), 3));
        }

        canvas.DrawScaled(-58, -28, 0.95f, static c => Props.Palm(c, default));
        canvas.DrawScaled(34, -6, 0.5f, ShoreThings.Boat);
        canvas.DrawScaled(-82, 22, 0.34f, PoolThings.Shell);
        canvas.DrawShaded(Star(10, 44, 12, 0.5f, 5, 0.3f), Coral, 2, 2.4f);
        Bow(canvas, Blue);
    }

    public static void Heights(SKCanvas canvas)
    {
        Piece(canvas, GrassB.BlendRgb(Stone, 0.4f), GrassB.BlendRgb(Stone, 0.24f), Gold);
        var rock = Stone.Darken(0.1f);
        canvas.DrawShaded(RoundedPolygon(14, -112, 4, -84, -74, -44, -128, -8, -92, 14, -18, 6, 14), rock, 2.6f, 6);
        canvas.DrawShaded(RoundedPolygon(10, -78, -78, -44, -128, -14, -98, -30, -82, -46, -92, -58, -74), White, 2, 3);
        canvas.DrawShaded(RoundedPolygon(12, -10, 18, 12, -50, 44, -80, 76, -44, 102, 6, 60, 22), rock.Lighten(0.16f), 2.6f, 6);
        canvas.DrawLine(40, -58, 30, -22, Line(rock.Darken(0.2f), 3));
        canvas.DrawLine(-40, -70, -52, -26, Line(rock.Darken(0.2f), 3));
        canvas.DrawShaded(OvalUnion(46, -74, 26, 10, 46, -70, 22, 9), Wood, 2.2f, 3);
        foreach (var (x, color) in ((float, SKColor)[])[(36, Mint), (48, Cream), (59, Pink)])
        {
            canvas.DrawShaded(Oval(x, -83, 8, 10), color, 1.8f, 2.4f);
        }

        canvas.DrawScaled(-96, 12, 0.6f, Plants.FirTree);
        canvas.DrawScaled(2, 36, 1, Plants.Flowers);
        Bow(canvas, Gold);
    }

    public static void Forest(SKCanvas canvas)
    {
        Piece(canvas, Green.Lighten(0.16f), Green.Lighten(0.06f), Lilac);
        foreach (
            var (x, y, size) in ((float, float, float)[])
                [(0, -58, 1), (-62, -30, 1.2f), (58, -34, 1.05f), (-108, -2, 0.8f), (104, -6, 0.85f)]
        )
        {
            canvas.DrawOval(x + 8, y, 34 * size, 11 * size, Fill(Plum.Fade(0.2f)));
            canvas.DrawScaled(x, y, size, Plants.FirTree);
        }

        canvas.DrawScaled(2, -2, 0.95f, Buildings.BirdHouse);
        foreach (var (x, y, size) in ((float, float, float)[])[(-42, 22, 1), (-24, 30, 0.7f), (54, 16, 0.85f)])
        {
            canvas.DrawScaled(
                x,
                y,
                size,
                static canvas =>
                {
                    canvas.DrawShaded(Box(-6, -16, 12, 17, 5), Cream, 2, 2);
                    canvas.DrawShaded(RoundedPolygon(9, -18, -13, 0, -38, 18, -13), Coral, 2.2f, 3);
                    canvas.DrawCircle(-5, -19, 2.8f, Fill(Cream));
                    canvas.DrawCircle(5, -22, 2.4f, Fill(Cream));
                }
            );
        }

        Bow(canvas, Lilac);
    }

    private static void Piece(SKCanvas canvas, SKColor light, SKColor dark, SKColor ribbon)
    {
        Solids.DrawShadow(canvas, -c_HalfSize, -c_HalfSize, c_HalfSize * 2, c_HalfSize * 2, 0.2f);
        Block(canvas, -c_HalfSize, -c_HalfSize, c_HalfSize * 2, c_HalfSize * 2, -c_Thickness, c_Thickness, Soil, 9, 3);
        var random = new Random(5);
        for (int i = 0; i < 18; i++)
        {
            float along = (random.NextSingle() * 2 - 1) * c_HalfSize * 0.9f;
            float up = -8 - random.NextSingle() * (c_Thickness - 14);
            var spot = i % 2 == 0 ? At(-c_HalfSize, along, up) : At(along, -c_HalfSize, up);
            canvas.DrawOval(spot.X, spot.Y, 5, 3.4f, Fill(i % 3 == 0 ? Stone.Darken(0.1f) : SoilDeep.Fade(0.5f)));
        }

        // A ribbon around the land, below the grass
        foreach (bool isLeft in (bool[])[true, false])
        {
            SKPoint Along(float t, float up) => isLeft ? At(-c_HalfSize, t, up) : At(t, -c_HalfSize, up);
            using var band = Polygon(
                0.1f,
                Along(-c_HalfSize, -29),
                Along(c_HalfSize, -29),
                Along(c_HalfSize, -15),
                Along(-c_HalfSize, -15)
            );
            canvas.DrawPath(band, Fill(isLeft ? ribbon.Lighten(0.1f) : ribbon.Darken(0.1f)));
            canvas.DrawLine(Along(-c_HalfSize, -18), Along(c_HalfSize, -18), Line(White.Fade(0.45f), 2));
        }

        Block(canvas, -c_HalfSize - 0.04f, -c_HalfSize - 0.04f, c_HalfSize * 2 + 0.08f, c_HalfSize * 2 + 0.08f, -8, 10, light, 9, 3);
        const float cell = c_HalfSize * 2 / 4;
        for (int i = 0; i < 16; i++)
        {
            float x = -c_HalfSize + i % 4 * cell;
            float y = -c_HalfSize + i / 4 * cell;
            using var tile = Polygon(3, At(x, y, 2), At(x + cell, y, 2), At(x + cell, y + cell, 2), At(x, y + cell, 2));
            canvas.DrawPath(tile, Fill((i + i / 4) % 2 == 0 ? light : dark));
        }
    }

    private static void Bow(SKCanvas canvas, SKColor color)
    {
        var knot = At(-c_HalfSize, -c_HalfSize, -22);
        canvas.DrawTurned(
            knot.X,
            knot.Y,
            0,
            () =>
            {
                canvas.DrawShaded(RoundedPolygon(4, -6, 2, 4, 4, -10, 34, -20, 26, -28, 30), color, 2.4f, 3);
                canvas.DrawShaded(RoundedPolygon(4, 6, 2, -4, 4, 12, 36, 21, 27, 30, 30), color, 2.4f, 3);
                foreach (int side in (int[])[-1, 1])
                {
                    canvas.DrawShaded(RoundedPolygon(13, 0, 0, side * 42, -24, side * 48, 10), color.Lighten(0.1f), 2.6f, 4);
                    canvas.DrawLine(side * 13, -1, side * 29, -5, Line(color.Darken(0.24f), 3));
                }

                canvas.DrawShaded(Oval(0, 0, 11, 10), color, 2.4f, 3);
            }
        );
    }
}
