using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The parts of the piggy bank for diamonds.</summary>
internal static class PiggyBank
{
    public static void Tail(SKCanvas canvas) =>
        canvas.DrawTube(
            Pink.Darken(0.1f),
            13,
            b =>
            {
                b.MoveTo(0, 0);
                b.CubicTo(34, -12, 40, 22, 22, 18);
                b.CubicTo(6, 12, 26, -16, 50, -6);
            }
        );

    public static void Trotters(SKCanvas canvas)
    {
        canvas.DrawOval(10, 4, 158, 22, Fill(Plum.Fade(0.24f)));
        foreach (int x in (int[])[-84, -34, 44, 92])
        {
            canvas.DrawShaded(RoundedPolygon(10, x - 22, -58, x + 22, -58, x + 18, 2, x - 18, 2), Pink.Darken(0.06f), 2.8f, 4);
            canvas.DrawShaded(Box(x - 19, -12, 38, 15, 6), Coral.Lighten(0.1f), 2.2f, 2);
        }
    }

    /// <summary>The body, made of china with painted flowers and a mended crack.</summary>
    public static void Body(SKCanvas canvas)
    {
        using var body = OvalUnion(12, -122, 148, 104, -56, -122, 96, 88);
        canvas.DrawRoundBody(body, Pink.Lighten(0.12f), 3.2f, 9);
        canvas.DrawShaded(Box(-18, -226, 78, 17, 8), Pink.Darken(0.12f), 2.6f, 2);
        canvas.DrawRoundRect(-9, -221, 60, 8, 4, 4, Fill(Plum.Lighten(0.1f)));
        foreach (var (x, y, size) in ((float, float, float)[])[(60, -112, 1.2f), (106, -150, 0.8f), (24, -72, 0.85f), (112, -88, 0.7f)])
        {
            canvas.DrawScaled(
                x,
                y,
                size,
                static flower =>
                {
                    for (int i = 0; i < 5; i++)
                    {
                        var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
                        flower.DrawCircle(sin * 12, -cos * 12, 9.5f, Fill(Cream));
                    }

                    flower.DrawCircle(0, 0, 7, Fill(Gold));
                }
            );
        }

        using var mended = Shape(b =>
        {
            b.MoveTo(150, -150);
            b.LineTo(130, -134);
            b.LineTo(138, -116);
            b.LineTo(118, -100);
        });
        canvas.DrawPath(mended, Line(Gold.Darken(0.06f), 5));
        foreach (int x in (int[])[-112, -42])
        {
            canvas.DrawOval(x, -138, 9, 12, Fill(Ink));
            canvas.DrawCircle(x - 3, -143, 3.6f, Fill(White));
            canvas.DrawOval(x + (x < -80 ? -14 : 20), -108, 16, 9, Fill(Coral.Fade(0.45f)));
        }

        canvas.DrawShaded(Oval(-82, -108, 31, 23), Pink.Darken(0.04f), 2.8f, 4);
        canvas.DrawOval(-92, -108, 4.6f, 7, Fill(Pink.Darken(0.5f)));
        canvas.DrawOval(-72, -108, 4.6f, 7, Fill(Pink.Darken(0.5f)));
        canvas.Arc(-80, -84, 15, 30, 120, Ink, 4);
    }

    public static void Ear(SKCanvas canvas, int side)
    {
        canvas.DrawShaded(RoundedPolygon(13, -24, 6, side * 12, -56, 26, 6), Pink, 3, 5);
        canvas.DrawPath(RoundedPolygon(8, -11, 0, side * 8, -34, 13, 0), Fill(Coral.Lighten(0.2f)));
    }
}
