using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;
using static Vantry.Packing.Solids;

namespace Vantry.Packing;

/// <summary>The pieces of land in packs, tied up like a present.</summary>
internal static class LandPictures
{
    private const float c_Half = 1.6f;
    private const float c_Thick = 40;

    public static void Meadow(SKCanvas canvas)
    {
        Piece(canvas, GrassA, GrassB, Coral);
        canvas.Put(-62, -20, 1.05f, Plants.AppleTree);
        canvas.Put(52, -44, 0.8f, Plants.PinkTree);
        Garden.Path(canvas, 0.2f, -1.5f, 0.2f, 1.2f);
        canvas.Put(66, 4, 1.2f, Plants.Flowers);
        canvas.Put(-24, 26, 1.1f, Plants.Flowers);
        Fittings.Bush(canvas, new SKPoint(-104, 8), 15, Green, Pink);
        Bow(canvas, Coral);
    }

    public static void Shore(SKCanvas canvas)
    {
        Piece(canvas, Colors.Rgb(0xFBE3B4), Colors.Rgb(0xF3D59E), Blue);
        using var pond = Blob(12, -14, 82, 36, -48, -6, 44, 22, 64, 2, 46, 22);
        canvas.Toy(pond, Sea, 2.4f, 0);
        canvas.DrawPath(pond, Line(Foam.Fade(0.9f), 4));
        foreach (var (x, y, width) in ((float, float, float)[])[(-30, -22, 14), (34, -30, 18), (56, 0, 13), (-4, 6, 16)])
        {
            canvas.DrawLine(x - width, y, x + width, y, Line(Foam.Fade(0.75f), 3));
        }

        canvas.Put(-58, -28, 0.95f, static c => Props.Palm(c, default));
        canvas.Put(34, -6, 0.5f, ShoreThings.Boat);
        canvas.Put(-82, 22, 0.34f, PoolThings.Shell);
        canvas.Toy(Star(10, 44, 12, 0.5f, 5, 0.3f), Coral, 2, 2.4f);
        Bow(canvas, Blue);
    }

    public static void Heights(SKCanvas canvas)
    {
        Piece(canvas, GrassB.Mix(Stone, 0.4f), GrassB.Mix(Stone, 0.24f), Gold);
        var rock = Stone.Dark(0.1f);
        canvas.Toy(Soft(14, -112, 4, -84, -74, -44, -128, -8, -92, 14, -18, 6, 14), rock, 2.6f, 6);
        canvas.Toy(Soft(10, -78, -78, -44, -128, -14, -98, -30, -82, -46, -92, -58, -74), White, 2, 3);
        canvas.Toy(Soft(12, -10, 18, 12, -50, 44, -80, 76, -44, 102, 6, 60, 22), rock.Light(0.16f), 2.6f, 6);
        canvas.DrawLine(40, -58, 30, -22, Line(rock.Dark(0.2f), 3));
        canvas.DrawLine(-40, -70, -52, -26, Line(rock.Dark(0.2f), 3));
        canvas.Toy(Blob(46, -74, 26, 10, 46, -70, 22, 9), Wood, 2.2f, 3);
        foreach (var (x, color) in ((float, SKColor)[])[(36, Mint), (48, Cream), (59, Pink)])
        {
            canvas.Toy(Oval(x, -83, 8, 10), color, 1.8f, 2.4f);
        }

        canvas.Put(-96, 12, 0.6f, Plants.FirTree);
        canvas.Put(2, 36, 1, Plants.Flowers);
        Bow(canvas, Gold);
    }

    public static void Forest(SKCanvas canvas)
    {
        Piece(canvas, Green.Light(0.16f), Green.Light(0.06f), Lilac);
        foreach (var (x, y, size) in ((float, float, float)[])[(0, -58, 1), (-62, -30, 1.2f), (58, -34, 1.05f), (-108, -2, 0.8f), (104, -6, 0.85f)])
        {
            canvas.DrawOval(x + 8, y, 34 * size, 11 * size, Fill(Plum.Fade(0.2f)));
            canvas.Put(x, y, size, Plants.FirTree);
        }

        canvas.Put(2, -2, 0.95f, Buildings.BirdHouse);
        foreach (var (x, y, size) in ((float, float, float)[])[(-42, 22, 1), (-24, 30, 0.7f), (54, 16, 0.85f)])
        {
            canvas.Put(x, y, size, static canvas =>
            {
                canvas.Toy(Box(-6, -16, 12, 17, 5), Cream, 2, 2);
                canvas.Toy(Soft(9, -18, -13, 0, -38, 18, -13), Coral, 2.2f, 3);
                canvas.DrawCircle(-5, -19, 2.8f, Fill(Cream));
                canvas.DrawCircle(5, -22, 2.4f, Fill(Cream));
            });
        }

        Bow(canvas, Lilac);
    }

    private static void Piece(SKCanvas canvas, SKColor light, SKColor dark, SKColor ribbon)
    {
        Solids.Shade(canvas, -c_Half, -c_Half, c_Half * 2, c_Half * 2, 0.2f);
        Block(canvas, -c_Half, -c_Half, c_Half * 2, c_Half * 2, -c_Thick, c_Thick, Soil, 9, 3);
        var random = new Random(5);
        for (int i = 0; i < 18; i++)
        {
            float along = (random.NextSingle() * 2 - 1) * c_Half * 0.9f;
            float up = -8 - random.NextSingle() * (c_Thick - 14);
            var spot = i % 2 == 0 ? At(-c_Half, along, up) : At(along, -c_Half, up);
            canvas.DrawOval(spot.X, spot.Y, 5, 3.4f, Fill(i % 3 == 0 ? Stone.Dark(0.1f) : SoilDeep.Fade(0.5f)));
        }

        // A ribbon around the land, below the grass
        foreach (bool isLeft in (bool[])[true, false])
        {
            SKPoint Along(float t, float up) => isLeft ? At(-c_Half, t, up) : At(t, -c_Half, up);
            using var band = Polygon(0.1f, Along(-c_Half, -29), Along(c_Half, -29), Along(c_Half, -15), Along(-c_Half, -15));
            canvas.DrawPath(band, Fill(isLeft ? ribbon.Light(0.1f) : ribbon.Dark(0.1f)));
            canvas.DrawLine(Along(-c_Half, -18), Along(c_Half, -18), Line(White.Fade(0.45f), 2));
        }

        Block(canvas, -c_Half - 0.04f, -c_Half - 0.04f, c_Half * 2 + 0.08f, c_Half * 2 + 0.08f, -8, 10, light, 9, 3);
        const float cell = c_Half * 2 / 4;
        for (int i = 0; i < 16; i++)
        {
            float x = -c_Half + i % 4 * cell;
            float y = -c_Half + i / 4 * cell;
            using var tile = Polygon(3, At(x, y, 2), At(x + cell, y, 2), At(x + cell, y + cell, 2), At(x, y + cell, 2));
            canvas.DrawPath(tile, Fill((i + i / 4) % 2 == 0 ? light : dark));
        }
    }

    private static void Bow(SKCanvas canvas, SKColor color)
    {
        var knot = At(-c_Half, -c_Half, -22);
        canvas.At(knot.X, knot.Y, 0, () =>
        {
            canvas.Toy(Soft(4, -6, 2, 4, 4, -10, 34, -20, 26, -28, 30), color, 2.4f, 3);
            canvas.Toy(Soft(4, 6, 2, -4, 4, 12, 36, 21, 27, 30, 30), color, 2.4f, 3);
            foreach (int side in (int[])[-1, 1])
            {
                canvas.Toy(Soft(13, 0, 0, side * 42, -24, side * 48, 10), color.Light(0.1f), 2.6f, 4);
                canvas.DrawLine(side * 13, -1, side * 29, -5, Line(color.Dark(0.24f), 3));
            }

            canvas.Toy(Oval(0, 0, 11, 10), color, 2.4f, 3);
        });
    }
}
