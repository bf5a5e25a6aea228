using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Trees, stones and buildings, each put together from small parts. The bottom corner stands at (0, 0).</summary>
internal static class ThingPictures
{
    public static readonly Dictionary<string, Action<SKCanvas>> All = new()
    {
        ["AppleTree"] = AppleTree,
        ["PinkTree"] = PinkTree,
        ["FirTree"] = FirTree,
        ["Bush"] = Bush,
        ["Flowers"] = Flowers,
        ["Rocks"] = Rocks,
        ["BirdHouse"] = BirdHouse,
        ["Boat"] = Boat,
        ["Cottage"] = Cottage,
        ["Mill"] = Mill,
    };

    private static void AppleTree(SKCanvas canvas)
    {
        Tree(canvas, 41, Green, Stop);
    }

    private static void PinkTree(SKCanvas canvas)
    {
        Tree(canvas, 36, Colors.Rgb(0xF9A9C4), Colors.Rgb(0xFFE3EC));
    }

    private static void FirTree(SKCanvas canvas)
    {
        Block(canvas, 6, 18, Wood);
        for (int i = 0; i < 3; i++)
        {
            canvas.Toy(Soft(7, i * 8 - 36, -14 - i * 24, 36 - i * 8, -14 - i * 24, 0, -60 - i * 24), Pine.Light(i * 0.1f), 2, 4);
        }
    }

    private static void Bush(SKCanvas canvas)
    {
        canvas.Toy(Blob(-17, -10, 17, 13, 16, -9, 18, 13, 0, -19, 18, 15), Green, 2, 4);
        for (int i = 0; i < 4; i++)
        {
            canvas.DrawCircle(i * 11 - 17, -12 - i % 2 * 9, 3, Fill(Cream));
        }
    }

    private static void Flowers(SKCanvas canvas)
    {
        Flower(canvas, -18, -12, 4.6f, Colors.Rgb(0xFFA4C0));
        Flower(canvas, 2, -18, 5.4f, White);
        Flower(canvas, 18, -9, 4.4f, Buy);
        Flower(canvas, -3, -4, 3.8f, Colors.Rgb(0xB79CF2));
    }

    private static void Rocks(SKCanvas canvas)
    {
        canvas.Toy(Soft(9, -26, 2, -20, -18, -2, -24, 12, -10, 14, 4), Stone.Dark(0.12f), 2, 4);
        canvas.Toy(Soft(7, 4, 5, 8, -9, 20, -11, 28, 4), Stone);
    }

    private static void BirdHouse(SKCanvas canvas)
    {
        canvas.Toy(Box(-3, -58, 6, 62, 3), Wood);
        canvas.Toy(Soft(5, -13, -58, 13, -58, 10, -82, -10, -82), Lamp);
        canvas.Toy(Soft(3, -16, -80, 16, -80, 0, -96), Title);
    }

    private static void Boat(SKCanvas canvas)
    {
        canvas.DrawOval(4, 8, 50, 9, Fill(Foam.Fade(0.6f)));
        canvas.Toy(Soft(10, -40, -12, 44, -12, 28, 10, -26, 10), Stop, 2, 4);
        canvas.Toy(Box(-3, -84, 5, 74, 2), Wood, 2, 1);
        canvas.Toy(Soft(5, 5, -82, 36, -22, 5, -18), Cream);
        canvas.Toy(Soft(5, -6, -70, -6, -18, -32, -20), Calm);
    }

    private static void Cottage(SKCanvas canvas)
    {
        Block(canvas, 50, 44, Wall);
        On(canvas, -50, -25, true, () => Door(canvas, 18, Title));
        On(canvas, 0, 0, false, () => Window(canvas, 14, -36, 22));
        Gable(canvas, 50, -42, 34, Colors.Rgb(0xF58A6E), Wall);
        canvas.Toy(Box(-32, -124, 13, 26, 3), Stone.Dark(0.1f), 2, 2);
    }

    private static void Mill(SKCanvas canvas)
    {
        canvas.Toy(Soft(14, -32, 2, 0, 14, 32, 2, 25, -78, -25, -78), Wall, 2, 5);
        canvas.Toy(Soft(8, -34, -74, 0, -62, 34, -74, 0, -122), Colors.Rgb(0x6FA8E8), 2, 5);
        Door(canvas, -11, Wood);
        for (int i = 0; i < 4; i++)
        {
            canvas.At(0, -74, 24 + i * 90, () => { canvas.Toy(Box(4, -9, 46, 15, 3), Cream, 2, 2); canvas.DrawLine(0, 0, 52, 0, Line(Wood.Dark(0.2f), 4)); });
        }
        canvas.Toy(Oval(0, -74, 7, 7), Gold, 2, 2);
    }

    /// <summary>Draws on a wall of an isometric block as if it were flat: x runs along the wall, up is negative. Left walls face the light.</summary>
    private static void On(SKCanvas canvas, float x, float y, bool left, Action draw)
    {
        canvas.At(x, y, 0, () =>
        {
            canvas.Skew(0, left ? 0.5f : -0.5f);
            draw();
        });
    }

    private static void Block(SKCanvas canvas, float w, float h, SKColor col)
    {
        canvas.Toy(Soft(3, -w, -w / 2, 0, 0, 0, -h, -w, -h - w / 2), col, 2, 0);
        canvas.Toy(Soft(3, w, -w / 2, 0, 0, 0, -h, w, -h - w / 2), col.Dark(0.16f), 2, 0);
    }

    /// <summary>A ridged roof with its near eave at height y, h high, over a block w wide.</summary>
    private static void Gable(SKCanvas canvas, float w, float y, float h, SKColor col, SKColor wall)
    {
        float o = 9, top = y - w / 4 - h;
        canvas.Toy(Soft(2, w, y - w / 2, 0, y, w / 2, top), wall.Dark(0.16f), 2, 0);
        canvas.Toy(Soft(5, -w - o, y - w / 2 + 2, 2, y + 7, w / 2 + 4, top - 2, -w / 2 - o, top - w / 2 - 6), col, 2, 4);
        for (float t = 0.25f; t < 1; t += 0.25f)
        {
            float along = w / 2 * t, up = (w / 4 + h + 8) * t;
            canvas.DrawLine(-w - o + along, y - w / 2 + 2 - up, 2 + along, y + 7 - up, Line(col.Dark(0.22f), 2));
        }
        canvas.Toy(Soft(3, 2, y + 7, w / 2 + 4, top - 2, w + o, y - w / 2 + 1, w + o, y - w / 2 - 7, w / 2 + 4, top - 13, -2, y - 2), col.Light(0.25f), 2, 2);
    }

    private static void Door(SKCanvas canvas, float x, SKColor col)
    {
        canvas.Toy(Box(x, -34, 22, 36, 10), col, 2, 2);
        canvas.DrawCircle(x + 16, -15, 2, Fill(Gold));
    }

    private static void Window(SKCanvas canvas, float x, float y, float s)
    {
        canvas.Toy(Box(x, y, s, s, 5), Cream, 2, 0);
        canvas.DrawRoundRect(x + 3, y + 3, s - 6, s - 6, 3, 3, Fill(Lamp.Mix(Sea, 0.35f)));
        canvas.DrawLine(x + s / 2, y + 2, x + s / 2, y + s - 2, Line(Cream, 2.4f));
        canvas.DrawLine(x + 2, y + s / 2, x + s - 2, y + s / 2, Line(Cream, 2.4f));
    }

    private static void Tree(SKCanvas canvas, float h, SKColor col, SKColor fruit)
    {
        canvas.Toy(Soft(5, -6, -h, 6, -h, 8, -4, 14, 3, 0, 6, -13, 3, -8, -4), Wood.Dark(0.12f));
        float y = -h - 21;
        var rnd = new Random(1);
        using var crown = Blob(-21, y, 22, 20, 21, y + 2, 22, 20, 0, y - 18, 26, 24, 0, y + 8, 25, 18);
        canvas.Toy(crown, col, 2, 5);
        canvas.Save();
        canvas.ClipPath(crown, SKClipOperation.Intersect, true);
        foreach (var tone in (SKColor[])[col.Light(0.28f), col.Dark(0.13f)])
        {
            for (int i = 0; i < 7; i++)
            {
                canvas.DrawPath(Leaf(rnd.Next(-36, 32), y + rnd.Next(-36, 20), 8, 3.4f, 40 + rnd.Next(80)), Fill(tone));
            }
        }
        canvas.Restore();
        foreach (var (fx, fy) in ((int, int)[])[(-26, 4), (-9, -22), (-3, 8), (15, -12), (27, 9)])
        {
            canvas.Toy(Oval(fx, y + fy, 4.8f, 4.8f), fruit, 1.3f, 1.5f);
        }
    }

    private static void Flower(SKCanvas canvas, float x, float y, float r, SKColor col)
    {
        canvas.DrawLine(x, y, x, y + r * 2.4f, Line(Green.Dark(0.2f), 2));
        for (int i = 0; i < 5; i++)
        {
            var (s, k) = MathF.SinCos(i * MathF.Tau / 5);
            canvas.DrawCircle(x + s * r, y - k * r, r * 0.78f, Fill(col));
        }
        canvas.DrawCircle(x, y, r * 0.62f, Fill(Gold));
    }
}
