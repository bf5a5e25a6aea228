using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The plants around the tiles.</summary>
internal static class Plants
{
    public static void AppleTree(SKCanvas canvas)
    {
        Tree(canvas, 41, Green, Stop);
    }

    public static void PinkTree(SKCanvas canvas)
    {
        Tree(canvas, 36, Colors.Rgb(0xF9A9C4), Colors.Rgb(0xFFE3EC));
    }

    public static void FirTree(SKCanvas canvas)
    {
        Buildings.Block(canvas, 6, 18, Wood);
        for (int i = 0; i < 3; i++)
        {
            canvas.DrawShaded(
                RoundedPolygon(7, i * 8 - 36, -14 - i * 24, 36 - i * 8, -14 - i * 24, 0, -60 - i * 24),
                Pine.Lighten(i * 0.1f),
                2,
                4
            );
        }
    }

    public static void Bush(SKCanvas canvas)
    {
        canvas.DrawShaded(OvalUnion(-17, -10, 17, 13, 16, -9, 18, 13, 0, -19, 18, 15), Green, 2, 4);
        for (int i = 0; i < 4; i++)
        {
            canvas.DrawCircle(i * 11 - 17, -12 - i % 2 * 9, 3, Fill(Cream));
        }
    }

    public static void Flowers(SKCanvas canvas)
    {
        Flower(canvas, -18, -12, 4.6f, Colors.Rgb(0xFFA4C0));
        Flower(canvas, 2, -18, 5.4f, White);
        Flower(canvas, 18, -9, 4.4f, Buy);
        Flower(canvas, -3, -4, 3.8f, Colors.Rgb(0xB79CF2));
    }

    /// <summary>A hill in the distance, with a path of flowers.</summary>
    public static void Hill(SKCanvas canvas)
    {
        using var hill = RoundedPolygon(44, -128, 8, -84, -62, -10, -88, 66, -66, 128, 8);
        canvas.DrawShaded(hill, MapMargin.Lighten(0.12f), 2, 8);
        canvas.Save();
        canvas.ClipPath(hill, SKClipOperation.Intersect, antialias: true);
        canvas.DrawOval(-34, -58, 60, 20, Fill(White.Fade(0.14f)));
        canvas.DrawOval(40, 4, 110, 24, Fill(Green.Fade(0.45f)));
        var random = new Random(4);
        for (int i = 0; i < 34; i++)
        {
            float x = random.Next(-110, 110);
            float y = random.Next(-76, 0);
            canvas.DrawLine(x, y, x, y - 6, Line(Green.Darken(0.06f), 2.2f));
            canvas.DrawLine(x, y, x + 4, y - 4, Line(Green.Darken(0.06f), 2.2f));
        }

        canvas.Restore();
        // The foot of the hill fades into the meadow.
        using var fade = VerticalGradient(new SKRect(0, -26, 0, 4), White.Fade(0), White).Clone();
        fade.BlendMode = SKBlendMode.DstOut;
        canvas.DrawRect(-140, -26, 280, 50, fade);
    }

    private static void Tree(SKCanvas canvas, float h, SKColor col, SKColor fruit)
    {
        canvas.DrawShaded(RoundedPolygon(5, -6, -h, 6, -h, 8, -4, 14, 3, 0, 6, -13, 3, -8, -4), Wood.Darken(0.12f));
        float y = -h - 21;
        var rnd = new Random(1);
        using var crown = OvalUnion(-21, y, 22, 20, 21, y + 2, 22, 20, 0, y - 18, 26, 24, 0, y + 8, 25, 18);
        canvas.DrawShaded(crown, col, 2, 5);
        canvas.Save();
        canvas.ClipPath(crown, SKClipOperation.Intersect, antialias: true);
        foreach (var tone in (SKColor[])[col.Lighten(0.28f), col.Darken(0.13f)])
        {
            for (int i = 0; i < 7; i++)
            {
                canvas.DrawPath(Leaf(rnd.Next(-36, 32), y + rnd.Next(-36, 20), 8, 3.4f, 40 + rnd.Next(80)), Fill(tone));
            }
        }

        canvas.Restore();
        foreach (var (fx, fy) in ((int, int)[])[(-26, 4), (-9, -22), (-3, 8), (15, -12), (27, 9)])
        {
            canvas.DrawShaded(Oval(fx, y + fy, 4.8f, 4.8f), fruit, 1.3f, 1.5f);
        }
    }

    private static void Flower(SKCanvas canvas, float x, float y, float r, SKColor col)
    {
        canvas.DrawLine(x, y, x, y + r * 2.4f, Line(Green.Darken(0.2f), 2));
        for (int i = 0; i < 5; i++)
        {
            var (s, k) = MathF.SinCos(i * MathF.Tau / 5);
            canvas.DrawCircle(x + s * r, y - k * r, r * 0.78f, Fill(col));
        }

        canvas.DrawCircle(x, y, r * 0.62f, Fill(Gold));
    }
}
