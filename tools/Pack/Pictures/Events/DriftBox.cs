using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The box that the tide brings, and the parts of its figure. Except for the shadow, they are drawn around the middle of the upper edge.</summary>
internal static class DriftBox
{
    private const float c_Height = 62;

    private static readonly SKColor s_Ink = ElfFaces.Lashes;

    public static readonly Dictionary<string, Action<SKCanvas>> Parts = new()
    {
        ["shadow"] = static canvas => canvas.DrawOval(4, 0, 84, 13, Fill(Soil.Darken(0.4f).Fade(0.35f))),
        ["inside"] = Inside,
        ["light"] = static canvas =>
            canvas.DrawCircle(
                0,
                0,
                84,
                RadialGradient(0, 0, 84, Lamp.Lighten(0.5f).Fade(0.9f), Lamp.Lighten(0.2f).Fade(0.4f), Lamp.Fade(0))
            ),
        ["goods"] = Goods,
        ["front"] = Front,
        ["lid"] = Lid,
    };

    /// <summary>The closed box with seaweed. Its foot is at (0, 0).</summary>
    public static void Draw(SKCanvas canvas) =>
        canvas.DrawScaled(
            0,
            -c_Height,
            1,
            box =>
            {
                Front(box);
                Lid(box);
            }
        );

    private static void Lid(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(30, -70, 4, -66, -46, 66, -46, 70, 4), Wood.Lighten(0.08f), 2.8f, 6);
        canvas.DrawLine(-58, -20, 58, -20, Line(Wood.Darken(0.32f), 3));
        Bands(canvas, -46, 2);
        canvas.DrawShaded(Box(-73, -6, 146, 13, 5), Gold, 2.4f, 3);
        canvas.DrawShaded(Star(0, 8, 22, 0.82f, 9, 0.3f), Gold.Lighten(0.25f), 2.4f, 3);
        canvas.DrawCircle(0, 5, 4.6f, Fill(s_Ink));
        canvas.DrawLine(0, 7, 0, 16, Line(s_Ink, 4.6f));
    }

    // The inside of the lid.
    private static void Inside(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(24, -66, 10, -62, -64, 62, -64, 66, 10), Wood.Darken(0.12f), 2.8f, 5);
        using var lining = RoundedPolygon(18, -54, 8, -50, -52, 50, -52, 54, 8);
        canvas.DrawPath(lining, VerticalGradient(lining.Bounds, Title.Darken(0.28f), Title.Darken(0.04f)));
        foreach (var (x, y) in ((int, int)[])[(-30, -36), (0, -28), (30, -36), (-16, -12), (16, -12)])
        {
            canvas.DrawPath(Star(x, y, 5, 0.4f, 4), Fill(Title.Lighten(0.4f)));
        }
    }

    private static void Goods(SKCanvas canvas)
    {
        canvas.DrawShaded(OvalUnion(-34, 2, 26, 20, 0, -4, 30, 24, 34, 2, 26, 20), Gold, 2.4f, 4);
        foreach (var (x, y) in ((int, int)[])[(-46, -8), (-26, -14), (-8, -24), (16, -22), (34, -12), (48, -4), (2, -8), (-14, -2)])
        {
            canvas.DrawShaded(Oval(x, y, 10, 9), Gold.Lighten(0.18f), 2, 2);
            canvas.DrawOval(x, y, 5, 4.4f, Line(Gold.Darken(0.25f), 1.8f));
        }

        canvas.DrawTurned(
            -34,
            -24,
            -14,
            () =>
            {
                canvas.DrawShaded(RoundedPolygon(3, -17, -5, -9, -17, 9, -17, 17, -5, 0, 17), Calm, 2.2f, 3);
                canvas.DrawPath(RoundedPolygon(1, -9, -15, 0, -5, 9, -15), Fill(White.Fade(0.6f)));
            }
        );
        canvas.DrawScaled(34, -14, 0.4f, Cushions.All[3]);
        canvas.DrawShaded(OvalUnion(4, -34, 12, 11, 4, -42, 8, 8), Colors.Rgb(0xFFB3C4), 2.2f, 3);
        canvas.DrawPath(
            Shape(b =>
            {
                b.MoveTo(4, -26);
                b.QuadTo(-3, -36, 4, -48);
                b.QuadTo(11, -36, 4, -26);
            }),
            Line(Colors.Rgb(0xE77F9A), 2.2f)
        );
    }

    private static void Front(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(9, -70, 0, 70, 0, 62, 64, -62, 64), Wood, 2.8f, 6);
        foreach (int y in (int[])[24, 45])
        {
            canvas.DrawLine(-62, y, 62, y, Line(Wood.Darken(0.32f), 3));
        }

        Bands(canvas, 0, 64);
        canvas.DrawShaded(Box(-13, -3, 26, 22, 6), Gold, 2.2f, 3);
        foreach (var (x, length, turn) in ((int, int, int)[])[(-66, 44, -104), (-60, 34, -68), (64, 40, -78)])
        {
            canvas.DrawShaded(Leaf(x, 67, length, 9, turn), Pine, 2.2f, 2);
        }

        canvas.DrawShaded(Star(42, 60, 15, 0.5f, 5, 0.3f), Colors.Rgb(0xF2797E), 2.2f, 3);
    }

    private static void Bands(SKCanvas canvas, float from, float to)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(RoundedPolygon(5, side * 34, from, side * 50, from, side * 49, to, side * 34, to), Gold, 2.2f, 3);
            canvas.DrawCircle(side * 42, (from + to) / 2, 3.4f, Fill(Cream));
        }
    }
}
