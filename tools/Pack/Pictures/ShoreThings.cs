using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Things at the shore and in the water.</summary>
internal static class ShoreThings
{
    public static void Rocks(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(9, -26, 2, -20, -18, -2, -24, 12, -10, 14, 4), Stone.Darken(0.12f), 2, 4);
        canvas.DrawShaded(RoundedPolygon(7, 4, 5, 8, -9, 20, -11, 28, 4), Stone);
    }

    public static void Boat(SKCanvas canvas)
    {
        canvas.DrawOval(4, 8, 50, 9, Fill(Foam.Fade(0.6f)));
        canvas.DrawShaded(RoundedPolygon(10, -40, -12, 44, -12, 28, 10, -26, 10), Stop, 2, 4);
        canvas.DrawShaded(Box(-3, -84, 5, 74, 2), Wood, 2, 1);
        canvas.DrawShaded(RoundedPolygon(5, 5, -82, 36, -22, 5, -18), Cream);
        canvas.DrawShaded(RoundedPolygon(5, -6, -70, -6, -18, -32, -20), Calm);
    }

    /// <summary>A gull that looks to the right, with its wings up or down.</summary>
    public static void Gull(SKCanvas canvas, bool isUp)
    {
        float tip = isUp ? -34 : 14;
        canvas.DrawShaded(RoundedPolygon(5, -4, -4, 8, -5, -2, tip * 0.7f, -16, tip), Stone.Lighten(0.2f), 1.8f, 2);
        canvas.DrawShaded(RoundedPolygon(7, -28, -6, -6, -9, 14, -10, 22, -4, 14, 4, -8, 5), White, 1.8f, 3);
        canvas.DrawShaded(RoundedPolygon(3, 20, -6, 31, -2, 20, 0), Buy, 1.4f, 1);
        canvas.DrawCircle(15, -5, 1.8f, Fill(Ink.Darken(0.4f)));
        canvas.DrawShaded(RoundedPolygon(5, -8, -2, 8, -2, 2, tip * 0.8f + 2, -10, tip + 4), White, 1.8f, 3);
    }

    /// <summary>The reflection of the moon in the water, which breaks up towards the bottom.</summary>
    public static void Moon(SKCanvas canvas)
    {
        canvas.DrawCircle(0, 0, 105, RadialGradient(0, 0, 105, White.Fade(0.5f), White.Fade(0.16f), White.Fade(0)));
        canvas.DrawOval(0, -34, 34, 22, Fill(Cream));
        var random = new Random(6);
        for (int i = 0; i < 9; i++)
        {
            float y = -12 + i * 11;
            float half = 34 - i * 2.4f + random.Next(-6, 7);
            float x = random.Next(-8, 9);
            canvas.DrawLine(x - half, y, x + half, y, Line(Cream.Fade(0.9f - i * 0.08f), 5.4f - i * 0.3f));
        }
    }

    public static void SeaRock(SKCanvas canvas)
    {
        canvas.DrawOval(2, 6, 46, 13, Fill(Foam.Fade(0.75f)));
        canvas.DrawShaded(RoundedPolygon(10, -34, 4, -26, -20, -8, -36, 12, -16, 18, 8), Stone.Darken(0.2f), 2, 5);
        canvas.DrawShaded(RoundedPolygon(8, 4, 8, 10, -12, 24, -16, 36, 7), Stone.Darken(0.1f), 2, 4);
    }

    /// <summary>A jetty from the beach into the water.</summary>
    public static void Jetty(SKCanvas canvas)
    {
        foreach (var (x, y) in ((int, int)[])[(-54, 10), (-20, 27), (16, 45), (84, 40), (48, 58)])
        {
            canvas.DrawOval(x, y + 22, 9, 4, Fill(Foam.Fade(0.8f)));
            canvas.DrawShaded(Box(x - 4, y - 8, 8, 30, 3), Wood.Darken(0.25f), 2, 1);
        }

        canvas.DrawShaded(RoundedPolygon(3, -28, -16, 96, 46, 50, 69, -74, 7), Wood.Lighten(0.18f), 2.4f, 4);
        for (int i = 1; i < 9; i++)
        {
            float t = i / 9f;
            canvas.DrawLine(-28 + 124 * t, -16 + 62 * t, -74 + 124 * t, 7 + 62 * t, Line(Wood.Darken(0.22f), 2));
        }
    }

    /// <summary>The parcel in which the island arrived.</summary>
    public static void Parcel(SKCanvas canvas)
    {
        var card = Colors.Rgb(0xD9A56B);
        canvas.DrawShaded(RoundedPolygon(3, -34, -42, 0, -59, 34, -42, 0, -25), card.Darken(0.45f), 2, 0);
        Buildings.Block(canvas, 34, 25, card);
        canvas.DrawShaded(RoundedPolygon(4, -34, -42, 0, -25, -16, -10, -52, -28), card.Lighten(0.22f), 2, 2);
        canvas.DrawShaded(RoundedPolygon(4, 34, -42, 0, -25, 18, -9, 54, -27), card.Lighten(0.12f), 2, 2);
        canvas.DrawLine(-17, -9, -17, -18, Line(Stop, 3.4f));
        canvas.DrawLine(17, -9, 17, -16, Line(Stop, 3.4f));
        canvas.DrawShaded(RoundedPolygon(3, 24, 8, 40, 2, 50, 10, 34, 17), Cream, 1.8f, 1);
        canvas.DrawShaded(RoundedPolygon(2, 33, 8, 39, 6, 43, 9, 37, 11.5f), Title, 1.2f, 0);
        using var cord = Shape(b =>
        {
            b.MoveTo(-40, 6);
            b.CubicTo(-24, 20, -14, 0, -4, 12);
            b.CubicTo(2, 20, 12, 16, 14, 10);
        });
        canvas.DrawPath(cord, Line(Stop.Darken(0.2f), 3.4f));
    }
}
