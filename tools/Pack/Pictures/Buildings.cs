using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Houses of the island and their parts. Walls stand on a diamond whose near corner is (0, 0).</summary>
internal static class Buildings
{
    public static void BirdHouse(SKCanvas canvas)
    {
        canvas.DrawShaded(Box(-3, -58, 6, 62, 3), Wood);
        canvas.DrawShaded(RoundedPolygon(5, -13, -58, 13, -58, 10, -82, -10, -82), Lamp);
        canvas.DrawShaded(RoundedPolygon(3, -16, -80, 16, -80, 0, -96), Title);
    }

    /// <summary>A paper lantern on a bent stick, for the shore.</summary>
    public static void Lantern(SKCanvas canvas)
    {
        using var stick = Shape(b =>
        {
            b.MoveTo(-10, 2);
            b.CubicTo(-12, -40, -14, -72, 6, -70);
            b.CubicTo(13, -69, 13, -62, 12, -58);
        });
        canvas.DrawPath(stick, Line(Wood.Darken(0.6f), 8));
        canvas.DrawPath(stick, Line(Wood, 4.4f));
        canvas.DrawShaded(RoundedPolygon(9, 2, -57, 22, -57, 27, -42, 22, -27, 2, -27, -3, -42), Colors.Rgb(0xFFB25C), 2, 3);
        canvas.DrawOval(12, -41, 7, 9, Fill(Lamp.Lighten(0.5f)));
        foreach (float y in (float[])[-58, -29])
        {
            canvas.DrawShaded(Box(4, y, 16, 5, 2), Stop, 1.8f, 1);
        }

        canvas.DrawLine(12, -23, 12, -15, Line(Stop, 2.6f));
    }

    public static void Cottage(SKCanvas canvas)
    {
        Block(canvas, 50, 44, Wall);
        On(canvas, -50, -25, left: true, () => Door(canvas, 18, Title));
        On(canvas, 0, 0, left: false, () => Window(canvas, 14, -36, 22));
        Gable(canvas, 50, -42, 34, Colors.Rgb(0xF58A6E), Wall);
        canvas.DrawShaded(Box(-32, -124, 13, 26, 3), Stone.Darken(0.1f), 2, 2);
    }

    public static void Mill(SKCanvas canvas)
    {
        MillHouse(canvas);
        canvas.DrawTurned(0, -74, 0, () => MillSails(canvas));
    }

    public static void MillHouse(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(14, -32, 2, 0, 14, 32, 2, 25, -78, -25, -78), Wall, 2, 5);
        canvas.DrawShaded(RoundedPolygon(8, -34, -74, 0, -62, 34, -74, 0, -122), Colors.Rgb(0x6FA8E8), 2, 5);
        Door(canvas, -11, Wood);
    }

    /// <summary>The sails of a mill, around their hub.</summary>
    public static void MillSails(SKCanvas canvas)
    {
        for (int i = 0; i < 4; i++)
        {
            canvas.DrawTurned(
                0,
                0,
                24 + i * 90,
                () =>
                {
                    canvas.DrawShaded(Box(4, -9, 46, 15, 3), Cream, 2, 2);
                    canvas.DrawLine(0, 0, 52, 0, Line(Wood.Darken(0.2f), 4));
                }
            );
        }

        canvas.DrawShaded(Oval(0, 0, 7, 7), Gold, 2, 2);
    }

    public static void Lighthouse(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(12, -40, 2, -34, -16, -8, -24, 28, -18, 42, 4, 0, 14), Stone.Darken(0.14f), 2, 5);
        canvas.DrawShaded(RoundedPolygon(6, -20, -12, 0, -4, 20, -12, 13, -112, -13, -112), Wall, 2, 4);
        foreach (float y in (float[])[-30, -66])
        {
            float low = 20 - (-12 - y) * 0.07f;
            float high = low - 1.3f;
            canvas.DrawPath(RoundedPolygon(2, -low, y, 0, y + 8, low, y, high, y - 19, 0, y - 12, -high, y - 19), Fill(Stop));
        }

        canvas.DrawShaded(Box(-18, -118, 36, 8, 4), Stone, 2, 2);
        canvas.DrawShaded(Box(-10, -136, 20, 19, 4), Lamp.Lighten(0.3f), 2, 2);
        canvas.DrawShaded(RoundedPolygon(4, -16, -134, 16, -134, 0, -156), Title, 2, 3);
        Door(canvas, -11, Wood);
    }

    public static void Fence(SKCanvas canvas)
    {
        canvas.DrawLine(-44, -24, 44, 20, Line(Wood.Darken(0.5f), 9));
        canvas.DrawLine(-44, -24, 44, 20, Line(Cream.Darken(0.08f), 5));
        for (int i = -2; i <= 2; i++)
        {
            canvas.DrawShaded(
                RoundedPolygon(
                    4,
                    i * 20 - 5,
                    i * 10 + 6,
                    i * 20 - 5,
                    i * 10 - 20,
                    i * 20,
                    i * 10 - 28,
                    i * 20 + 5,
                    i * 10 - 20,
                    i * 20 + 5,
                    i * 10 + 6
                ),
                Cream,
                2,
                2
            );
        }
    }

    /// <summary>A washing line with clothes.</summary>
    public static void Laundry(SKCanvas canvas)
    {
        foreach (int x in (int[])[-52, 48])
        {
            canvas.DrawShaded(Box(x, -62, 6, 66, 3), Wood, 2, 2);
        }

        using var rope = Shape(b =>
        {
            b.MoveTo(-49, -58);
            b.QuadTo(0, -44, 51, -58);
        });
        canvas.DrawPath(rope, Line(SoilDeep, 2.4f));
        canvas.DrawShaded(
            RoundedPolygon(4, -38, -54, -30, -57, -24, -50, -18, -52, -12, -42, -19, -39, -19, -26, -35, -28, -34, -42, -40, -43),
            Calm,
            2,
            3
        );
        canvas.DrawShaded(RoundedPolygon(3, -4, -51, 8, -51, 8, -36, 16, -31, 12, -25, 0, -28), Stop, 2, 2);
        canvas.DrawShaded(RoundedPolygon(4, 22, -52, 38, -54, 42, -30, 18, -28), Lamp, 2, 3);
    }

    /// <summary>Draws on a wall of an isometric block as if it were flat: x runs along the wall, and up is negative. Left walls are lit.</summary>
    private static void On(SKCanvas canvas, float x, float y, bool left, Action draw)
    {
        canvas.DrawTurned(
            x,
            y,
            0,
            () =>
            {
                canvas.Skew(0, left ? 0.5f : -0.5f);
                draw();
            }
        );
    }

    public static void Block(SKCanvas canvas, float w, float h, SKColor col)
    {
        canvas.DrawShaded(RoundedPolygon(3, -w, -w / 2, 0, 0, 0, -h, -w, -h - w / 2), col, 2, 0);
        canvas.DrawShaded(RoundedPolygon(3, w, -w / 2, 0, 0, 0, -h, w, -h - w / 2), col.Darken(0.16f), 2, 0);
    }

    /// <summary>A ridged roof with its near eave at height y, h high, over a block w wide.</summary>
    private static void Gable(SKCanvas canvas, float w, float y, float h, SKColor col, SKColor wall)
    {
        float o = 9;
        float top = y - w / 4 - h;
        canvas.DrawShaded(RoundedPolygon(2, w, y - w / 2, 0, y, w / 2, top), wall.Darken(0.16f), 2, 0);
        canvas.DrawShaded(RoundedPolygon(5, -w - o, y - w / 2 + 2, 2, y + 7, w / 2 + 4, top - 2, -w / 2 - o, top - w / 2 - 6), col, 2, 4);
        for (float t = 0.25f; t < 1; t += 0.25f)
        {
            float along = w / 2 * t;
            float up = (w / 4 + h + 8) * t;
            canvas.DrawLine(-w - o + along, y - w / 2 + 2 - up, 2 + along, y + 7 - up, Line(col.Darken(0.22f), 2));
        }

        canvas.DrawShaded(
            RoundedPolygon(3, 2, y + 7, w / 2 + 4, top - 2, w + o, y - w / 2 + 1, w + o, y - w / 2 - 7, w / 2 + 4, top - 13, -2, y - 2),
            col.Lighten(0.25f),
            2,
            2
        );
    }

    private static void Door(SKCanvas canvas, float x, SKColor col)
    {
        canvas.DrawShaded(Box(x, -34, 22, 36, 10), col, 2, 2);
        canvas.DrawCircle(x + 16, -15, 2, Fill(Gold));
    }

    private static void Window(SKCanvas canvas, float x, float y, float s)
    {
        canvas.DrawShaded(Box(x, y, s, s, 5), Cream, 2, 0);
        canvas.DrawRoundRect(x + 3, y + 3, s - 6, s - 6, 3, 3, Fill(Lamp.BlendRgb(Sea, 0.35f)));
        canvas.DrawLine(x + s / 2, y + 2, x + s / 2, y + s - 2, Line(Cream, 2.4f));
        canvas.DrawLine(x + 2, y + s / 2, x + s - 2, y + s / 2, Line(Cream, 2.4f));
    }
}
