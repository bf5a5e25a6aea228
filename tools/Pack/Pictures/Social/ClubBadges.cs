using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The badges of clubs: bottle caps with an emblem, and a plate for the level.</summary>
internal static class ClubBadges
{
    private static readonly SKColor s_Pink = Colors.Rgb(0xF28FB0);
    private static readonly SKColor s_Lilac = Colors.Rgb(0x8C7BE0);
    private static readonly SKColor s_LineColor = Plum.BlendRgb(SoilDeep, 0.5f);

    /// <summary>The badges. Their ids count from 1.</summary>
    public static readonly (SKColor Cap, Action<SKCanvas> Emblem)[] All =
    [
        (Colors.Rgb(0xF2A93B), Teapot),
        (s_Lilac, Moon),
        (Colors.Rgb(0xFF9E7A), Shell),
        (Colors.Rgb(0x8CCB4A), House),
        (s_Pink, Yarn),
        (Colors.Rgb(0xC58B5F), Chair),
        (Calm, Umbrella),
    ];

    public static void Badge(SKCanvas canvas, SKColor cap, Action<SKCanvas> emblem)
    {
        canvas.DrawOval(2, 6, 46, 45, Fill(Plum.Fade(0.22f)));
        canvas.DrawShaded(Star(0, 0, 50, 0.89f, 18, 0.2f), cap.Darken(0.1f), 2.4f, 4);
        for (int i = 0; i < 18; i++)
        {
            // The crimped edge
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 18);
            canvas.DrawLine(sin * 40, -cos * 40, sin * 43.5f, -cos * 43.5f, Line(cap.Darken(0.42f).Fade(0.55f), 2.6f));
        }

        canvas.DrawCircle(0, 1, 39.5f, Fill(cap.Darken(0.42f)));
        canvas.DrawCircle(0, 0, 38, VerticalGradient(new SKRect(0, -38, 0, 38), cap.Lighten(0.78f), cap.Lighten(0.52f)));
        canvas.DrawCircle(0, 0, 34.6f, Line(cap.Fade(0.5f), 2));
        emblem(canvas);
        canvas.DrawArc(new SKRect(-35, -35, 35, 35), 196, 62, useCenter: false, Line(White.Fade(0.8f), 4));
    }

    private static void Teapot(SKCanvas canvas)
    {
        canvas.DrawOval(17, 3, 11, 12, Line(Stop.Darken(0.5f), 9));
        canvas.DrawOval(17, 3, 11, 12, Line(Stop, 4.4f));
        canvas.DrawShaded(RoundedPolygon(5, -12, 12, -33, -9, -26, -14, -10, -6), Stop, 2.2f, 2);
        canvas.DrawShaded(Oval(0, 5, 20, 17), Stop, 2.4f, 4);
        canvas.DrawShaded(Oval(0, -10, 12, 5), Stop.Lighten(0.15f), 2.2f, 2);
        canvas.DrawShaded(Oval(0, -17, 4.4f, 4.4f), Gold, 2, 1);
        canvas.DrawShaded(Star(0, 6, 7.4f, 0.6f, 5, 0.5f), White, 1.2f, 0);
    }

    private static void Moon(SKCanvas canvas)
    {
        using var disc = Oval(-1, 3, 23, 23);
        using var bite = Oval(12, -5, 20, 20);
        using var moon = disc.Op(bite, SKPathOp.Difference);
        canvas.DrawShaded(moon, Gold.Lighten(0.15f), 2.4f, 4);
        canvas.DrawArc(new SKRect(-17, -1, -7, 7), 20, 140, useCenter: false, Line(s_LineColor, 2.4f));
        canvas.DrawOval(-10, 11, 4, 2.4f, Fill(Stop.Fade(0.5f)));
        canvas.DrawShaded(RoundedPolygon(7, -24, -8, -14, -27, 15, -22, 2, -13, -8, -16), Stop.Lighten(0.1f), 2.4f, 3);
        canvas.DrawShaded(Oval(16, -20, 5, 5), White, 2, 1);
        canvas.DrawShaded(Star(14, 8, 7), White, 1.6f, 1);
    }

    private static void Shell(SKCanvas canvas)
    {
        var color = Colors.Rgb(0xFF9E8A);
        canvas.DrawShaded(RoundedPolygon(4, -13, 14, 13, 14, 9, 25, -9, 25), color.Darken(0.08f), 2.4f, 2);
        canvas.DrawShaded(
            OvalUnion(-19, 0, 8, 9, -12, -12, 9, 10, 0, -17, 10, 10, 12, -12, 9, 10, 19, 0, 8, 9, 0, 2, 20, 17),
            color,
            2.4f,
            4
        );
        for (int i = -2; i <= 2; i++)
        {
            canvas.DrawLine(i * 3, 16, i * 8.4f, -13 + i * i * 3, Line(color.Darken(0.3f), 2.6f));
        }

        canvas.DrawShaded(Oval(0, 19, 5, 5), White, 1.8f, 1);
    }

    private static void House(SKCanvas canvas)
    {
        canvas.DrawShaded(Box(9, -26, 8, 16, 2), Fittings.Brick, 2, 1);
        canvas.DrawShaded(Box(-19, -7, 38, 31, 4), Wall, 2.4f, 3);
        canvas.DrawShaded(RoundedPolygon(5, -28, -4, 0, -28, 28, -4), Stop, 2.4f, 4);
        canvas.DrawShaded(Box(-6, 6, 12, 18, 6), Title, 2, 2);
        // The eyes
        foreach (int x in (int[])[-13, 13])
        {
            canvas.DrawShaded(Oval(x, 5, 5, 5), Gold.Lighten(0.2f), 2, 0);
            canvas.DrawCircle(x - 1.6f, 5, 1.1f, Fill(s_LineColor));
            canvas.DrawCircle(x + 1.6f, 5, 1.1f, Fill(s_LineColor));
        }
    }

    private static void Yarn(SKCanvas canvas)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawLine(side * 21, -25, side * -14, 20, Line(s_LineColor, 6));
            canvas.DrawLine(side * 21, -25, side * -14, 20, Line(Lamp, 3));
            canvas.DrawShaded(Oval(side * 21, -25, 4.4f, 4.4f), Stop, 2, 1);
        }

        var wool = Colors.Rgb(0xE2557F);
        using var ball = Oval(0, 4, 20, 19);
        canvas.DrawShaded(ball, wool, 2.4f, 4);
        canvas.Save();
        canvas.ClipPath(ball, SKClipOperation.Intersect, antialias: true);
        for (int i = 0; i < 4; i++)
        {
            canvas.DrawCircle(-22, -14, 16 + i * 8, Line(wool.Lighten(0.4f), 2.6f));
        }

        canvas.DrawCircle(24, 24, 15, Line(wool.Darken(0.3f), 2.6f));
        canvas.DrawCircle(24, 24, 22, Line(wool.Darken(0.3f), 2.6f));
        canvas.Restore();
    }

    private static void Chair(SKCanvas canvas)
    {
        foreach (int x in (int[])[-16, 11])
        {
            canvas.DrawShaded(Box(x, 5, 6, 21, 2), Wood, 2, 1);
        }

        canvas.DrawShaded(RoundedPolygon(8, -17, 4, -15, -27, 15, -27, 17, 4), Wood.Lighten(0.1f), 2.4f, 3);
        using (var heart = OvalUnion(-4, -17, 4.6f, 4.4f, 4, -17, 4.6f, 4.4f))
        {
            canvas.DrawPath(heart, Fill(Wood.Darken(0.5f)));
            canvas.DrawPath(RoundedPolygon(1, -8, -15, 8, -15, 0, -6), Fill(Wood.Darken(0.5f)));
        }

        canvas.DrawShaded(Box(-21, 0, 42, 10, 5), Title, 2.4f, 3);
    }

    private static void Umbrella(SKCanvas canvas)
    {
        canvas.DrawLine(0, -4, 0, 19, Line(s_LineColor, 6));
        canvas.DrawArc(new SKRect(0, 12, 11, 25), 0, 180, useCenter: false, Line(s_LineColor, 6));
        canvas.DrawLine(0, -4, 0, 19, Line(Lamp, 2.6f));
        canvas.DrawArc(new SKRect(0, 12, 11, 25), 0, 180, useCenter: false, Line(Lamp, 2.6f));
        SKColor[] panels = [Stop, Buy, Stop];
        using var whole = Shape(b =>
        {
            b.MoveTo(-28, 2);
            b.CubicTo(-24, -32, 24, -32, 28, 2);
            b.QuadTo(18, -6, 9, 2);
            b.QuadTo(0, -6, -9, 2);
            b.QuadTo(-18, -6, -28, 2);
            b.Close();
        });
        canvas.DrawShaded(whole, Stop, 2.4f, 4);
        canvas.Save();
        canvas.ClipPath(whole, SKClipOperation.Intersect, antialias: true);
        canvas.DrawPath(
            Shape(b =>
            {
                b.MoveTo(0, -26);
                b.QuadTo(-13, -14, -9, 4);
                b.LineTo(9, 4);
                b.QuadTo(13, -14, 0, -26);
                b.Close();
            }),
            Fill(Buy.Lighten(0.2f))
        );
        canvas.Restore();
        canvas.DrawShaded(Oval(0, -25, 3, 3.6f), Gold, 1.8f, 0);
        foreach (var (x, y) in ((float, float)[])[(-19, 14), (18, 12), (-10, 23)])
        {
            canvas.DrawShaded(RoundedPolygon(3, x, y - 6, x + 4, y + 2, x, y + 5, x - 4, y + 2), Calm, 1.4f, 1);
        }
    }

    /// <summary>The plate for a club's level: clay, leaves, wood, china or gold, like the ranks of items. The number is drawn over it.</summary>
    public static void Plate(SKCanvas canvas, int level)
    {
        switch (level)
        {
            case 1:
                canvas.DrawShaded(RoundedPolygon(8, -25, -15, 25, -15, 27, 14, -27, 14), Soil.Lighten(0.12f), 2.6f, 4);
                canvas.DrawCircle(-19, -8, 2.2f, Fill(Soil.Darken(0.4f)));
                canvas.DrawCircle(19, -8, 2.2f, Fill(Soil.Darken(0.4f)));
                break;
            case 2:
                foreach (int side in (int[])[-1, 1])
                {
                    for (int i = 0; i < 3; i++)
                    {
                        canvas.DrawShaded(
                            Leaf(side * 14, 6 - i * 4, 26, 9, side > 0 ? 24 - i * 30 : 156 + i * 30),
                            Green.Lighten(i * 0.08f),
                            2.2f,
                            2
                        );
                    }
                }

                canvas.DrawShaded(Oval(0, 0, 20, 18), Green.Lighten(0.12f), 2.6f, 4);
                break;
            case 3:
                canvas.DrawShaded(RoundedPolygon(6, -24, -19, 24, -19, 22, 9, 0, 23, -22, 9), Wood, 2.8f, 4);
                canvas.DrawLine(-19, -6, 19, -6, Line(Wood.Darken(0.25f), 2));
                canvas.DrawLine(-18, 6, 18, 6, Line(Wood.Darken(0.25f), 2));
                canvas.DrawShaded(Oval(-17, -13, 2.6f, 2.6f), Gold, 1.4f, 0);
                canvas.DrawShaded(Oval(17, -13, 2.6f, 2.6f), Gold, 1.4f, 0);
                break;
            case 4:
                canvas.DrawShaded(Leaf(2, 17, 26, 11, 28), s_Pink, 2.2f, 2);
                canvas.DrawShaded(Leaf(-2, 17, 26, 11, 152), s_Pink, 2.2f, 2);
                canvas.DrawShaded(Star(0, -1, 26, 0.9f, 10, 0.6f), White.BlendRgb(s_Lilac, 0.12f), 2.8f, 4);
                canvas.DrawCircle(0, -1, 18, Fill(s_Lilac.Lighten(0.12f)));
                canvas.DrawShaded(Oval(0, 18, 5.6f, 5), s_Pink.Lighten(0.2f), 2, 1);
                break;
            default:
                canvas.DrawShaded(RoundedPolygon(3, -24, -10, -27, -27, -12, -19, 0, -31, 12, -19, 27, -27, 24, -10), Gold, 2.8f, 3);
                foreach (var (x, y, gem) in ((float, float, SKColor)[])[(-26, -27, Stop), (0, -31, Calm), (26, -27, Stop)])
                {
                    canvas.DrawShaded(Oval(x, y, 4.4f, 4.4f), gem, 1.8f, 1);
                }

                canvas.DrawShaded(RoundedPolygon(8, -26, -15, 26, -15, 23, 9, 0, 25, -23, 9), Gold, 2.8f, 4);
                canvas.DrawPath(RoundedPolygon(6, -20, -10, 20, -10, 18, 6, 0, 18, -18, 6), Fill(Stop));
                break;
        }
    }
}
