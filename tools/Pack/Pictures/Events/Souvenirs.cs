using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>A souvenir for each week of events. It appears in the week's scene, on its title and later on Cloudrow. The foot is at (0, 0).</summary>
internal static class Souvenirs
{
    private static readonly SKColor s_Ink = ElfFaces.Lashes;
    private static readonly SKColor s_Lilac = Fittings.Lilac;
    private static readonly SKColor s_Red = Colors.Rgb(0xF2797E);

    /// <summary>A robe with holes, and one of the moths that made them.</summary>
    public static void Robe(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(6, -30, 0, 30, 0, 20, -9, -20, -9), Wood, 2.2f, 3);
        canvas.DrawShaded(Box(-4, -118, 8, 112, 3), Wood, 2.2f, 2);
        canvas.DrawShaded(Box(-66, -112, 132, 8, 4), Wood.Lighten(0.15f), 2.2f, 2);
        using var robe = RoundedPolygon(7, -68, -110, 68, -110, 70, -58, 38, -60, 46, -14, -46, -14, -38, -60, -70, -58);
        canvas.DrawShaded(robe, s_Lilac, 2.6f, 6);
        canvas.Save();
        canvas.ClipPath(robe, antialias: true);
        canvas.DrawRect(-80, -68, 44, 14, Fill(Gold));
        canvas.DrawRect(36, -68, 44, 14, Fill(Gold));
        canvas.DrawRect(-60, -28, 120, 16, Fill(Gold));
        foreach (var (x, y) in ((int, int)[])[(-22, -40), (26, -46), (-52, -84), (50, -82), (-24, -84), (27, -88)])
        {
            canvas.DrawPath(Star(x, y, 6, 0.5f, 4), Fill(Lamp.Lighten(0.4f)));
        }

        canvas.Restore();
        canvas.DrawShaded(RoundedPolygon(4, -15, -112, -3, -112, 6, -62, -4, -58), Cream, 2, 2);
        canvas.DrawShaded(RoundedPolygon(4, 15, -112, 3, -112, -8, -58, 3, -54), Cream, 2, 2);
        canvas.DrawShaded(Box(-39, -70, 78, 15, 5), s_Red, 2.2f, 3);
        foreach (var (x, y, r) in ((int, int, int)[])[(28, -30, 7), (-56, -72, 6), (-30, -20, 5)])
        {
            canvas.DrawPath(OvalUnion(x, y, r, r, x + r * 0.8f, y - r * 0.5f, r * 0.7f, r * 0.7f), Fill(Plum.Lighten(0.12f)));
        }

        canvas.DrawScaled(54, -116, 0.42f, Moth);
    }

    /// <summary>A moth, drawn around its middle.</summary>
    public static void Moth(SKCanvas canvas)
    {
        var wing = Colors.Rgb(0xF6DDB4);
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(RoundedPolygon(20, side * 8, 0, side * 54, 2, side * 46, 40, side * 14, 30), wing.Darken(0.12f), 2.6f, 4);
            canvas.DrawShaded(
                RoundedPolygon(26, side * 6, -6, side * 40, -56, side * 84, -46, side * 70, 10, side * 24, 14),
                wing,
                2.6f,
                6
            );
            canvas.DrawCircle(side * 50, -22, 14, Fill(s_Lilac));
            canvas.DrawCircle(side * 50, -22, 7, Fill(Plum.Lighten(0.2f)));
            canvas.DrawCircle(side * 47, -25, 2.6f, Fill(White));
            canvas.DrawPath(
                Shape(b =>
                {
                    b.MoveTo(side * 7, -32);
                    b.QuadTo(side * 12, -58, side * 32, -62);
                }),
                Line(s_Ink, 3.4f)
            );
            canvas.DrawCircle(side * 32, -62, 4.4f, Fill(Gold.Darken(0.2f)));
        }

        canvas.DrawShaded(Oval(0, 18, 15, 26), Colors.Rgb(0xC99A78), 2.6f, 4);
        canvas.DrawShaded(Oval(0, -20, 22, 20), Colors.Rgb(0xFFF0D8), 2.6f, 4);
        canvas.DrawShaded(OvalUnion(-13, 2, 12, 10, 13, 2, 12, 10, 0, 5, 14, 11), White, 2.2f, 3);
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawOval(side * 8.5f, -21, 3.8f, 5, Fill(s_Ink));
            canvas.DrawCircle(side * 8.5f - 1.2f, -23, 1.5f, Fill(White));
            canvas.DrawOval(side * 15, -13, 4, 2.6f, Fill(s_Red.Fade(0.55f)));
        }

        canvas.Arc(0, -15, 3.4f, 10, 160, s_Ink, 2.2f);
    }

    public static void SleepingPanda(SKCanvas canvas)
    {
        Cushion(canvas, 66, Colors.Rgb(0x8FB4F0));
        canvas.DrawScaled(0, -68, 0.62f, Sleepers.All[7]);
        Snore(canvas, 42, -106);
    }

    /// <summary>A cushion with a tassel at each corner.</summary>
    public static void Cushion(SKCanvas canvas, float half, SKColor color)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(
                RoundedPolygon(3, side * half, -6, side * (half + 15), -2, side * (half + 13), 9, side * (half + 3), 7),
                Gold,
                2,
                2
            );
        }

        canvas.DrawShaded(
            RoundedPolygon(17, -half - 6, -8, -half * 0.8f, -30, half * 0.8f, -30, half + 6, -8, half * 0.86f, 8, -half * 0.86f, 8),
            color,
            2.6f,
            6
        );
        canvas.DrawPath(
            Shape(b =>
            {
                b.MoveTo(-half, -9);
                b.QuadTo(0, 4, half, -9);
            }),
            Line(White.Fade(0.7f), 4)
        );
    }

    public static void Snore(SKCanvas canvas, float x, float y)
    {
        foreach (var (dx, dy, size) in ((float, float, float)[])[(0, 0, 8), (13, -14, 10), (28, -30, 13)])
        {
            void Letter(SKPaint paint) =>
                canvas.DrawPath(
                    Shape(b =>
                    {
                        b.MoveTo(x + dx, y + dy - size);
                        b.LineTo(x + dx + size, y + dy - size);
                        b.LineTo(x + dx, y + dy);
                        b.LineTo(x + dx + size, y + dy);
                    }),
                    paint
                );
            Letter(Line(Dusk.Darken(0.35f), size * 0.62f));
            Letter(Line(White, size * 0.3f));
        }
    }

    /// <summary>A pair of trousers on a line.</summary>
    public static void Trousers(SKCanvas canvas)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(RoundedPolygon(5, side * 62 - 10, 2, side * 62 + 10, 2, side * 62 + 6, -7, side * 62 - 6, -7), Wood, 2, 2);
            canvas.DrawShaded(Box(side * 62 - 4, -122, 8, 118, 3), Wood, 2.2f, 2);
        }

        canvas.DrawPath(
            Shape(b =>
            {
                b.MoveTo(-62, -116);
                b.QuadTo(0, -102, 62, -116);
            }),
            Line(s_Ink, 5)
        );
        canvas.DrawPath(
            Shape(b =>
            {
                b.MoveTo(-62, -116);
                b.QuadTo(0, -102, 62, -116);
            }),
            Line(Cream, 2.4f)
        );
        var blue = Colors.Rgb(0x6FB6E4);
        using var legs = RoundedPolygon(7, -37, -110, 37, -110, 46, -20, 10, -20, 0, -70, -10, -20, -46, -20);
        canvas.DrawShaded(legs, blue, 2.6f, 6);
        canvas.Save();
        canvas.ClipPath(legs, antialias: true);
        for (int i = 0; i < 14; i++)
        {
            canvas.DrawCircle(-44 + i * 37 % 92, -92 + i * 29 % 70, 5, Fill(Cream.Fade(0.85f)));
        }

        canvas.Restore();
        canvas.DrawShaded(Box(-38, -113, 76, 13, 5), Lamp, 2.2f, 2);
        canvas.DrawShaded(RoundedPolygon(5, 2, -62, 30, -60, 27, -36, 6, -36), s_Red, 2.2f, 2);
        foreach (int x in (int[])[-26, 26])
        {
            canvas.DrawShaded(Box(x - 4, -124, 8, 22, 3), Wood.Lighten(0.3f), 1.8f, 2);
        }

        BathThings.Bubbles(canvas, -56, -10, 0.8f);
        BathThings.Bubbles(canvas, 54, -44, 0.6f);
    }

    /// <summary>A book with boots.</summary>
    public static void WalkingBook(SKCanvas canvas) => Book(canvas, s_Red);

    public static void Book(SKCanvas canvas, SKColor color)
    {
        foreach (var (x, turn) in ((int, int)[])[(-17, 9), (17, -12)])
        {
            canvas.DrawTurned(
                x,
                -26,
                turn,
                () =>
                {
                    canvas.DrawLine(0, 0, 0, 16, Line(s_Ink, 7));
                    canvas.DrawShaded(RoundedPolygon(5, -7, 10, 7, 10, 7, 18, 15, 20, 15, 27, -7, 27), Lamp, 2.2f, 3);
                }
            );
        }

        canvas.DrawTurned(
            0,
            -24,
            -5,
            () =>
            {
                canvas.DrawShaded(Box(-36, -92, 82, 92, 6), color.Darken(0.16f), 2.6f, 3);
                canvas.DrawShaded(Box(-30, -88, 70, 84, 3), Cream, 1.6f, 2);
                foreach (int x in (int[])[30, 35])
                {
                    canvas.DrawLine(x, -84, x, -8, Line(PaperLine, 2));
                }

                canvas.DrawShaded(Box(-42, -94, 66, 94, 7), color, 2.6f, 6);
                canvas.DrawRoundRect(-34, -86, 50, 78, 5, 5, Line(Lamp, 3));
                foreach (int side in (int[])[-1, 1])
                {
                    canvas.DrawOval(-9 + side * 11, -52, 4.6f, 6.2f, Fill(s_Ink));
                    canvas.DrawCircle(-10.5f + side * 11, -54.5f, 1.8f, Fill(White));
                    canvas.DrawOval(-9 + side * 18, -41, 5, 3, Fill(White.Fade(0.5f)));
                }

                canvas.Arc(-9, -45, 5, 10, 160, s_Ink, 3);
                canvas.DrawShaded(RoundedPolygon(2, 26, -94, 37, -94, 37, -66, 31, -72, 26, -66), Title, 2, 2);
            }
        );
    }

    /// <summary>A half-painted moon on a stand.</summary>
    public static void StandInMoon(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(7, -28, 2, 28, 2, 17, -9, -17, -9), Wood, 2.2f, 3);
        canvas.DrawShaded(Box(-4.5f, -62, 9, 58, 3), Wood, 2.2f, 2);
        canvas.DrawCircle(0, -90, 66, RadialGradient(0, -90, 66, Lamp.Fade(0.75f), Lamp.Fade(0)));
        using var moon = Oval(0, -90, 45, 45);
        canvas.DrawShaded(moon, Stone.Lighten(0.3f), 2.6f, 6);
        canvas.Save();
        canvas.ClipPath(moon, antialias: true);
        canvas.DrawPath(
            Shape(b =>
            {
                b.MoveTo(-50, -140);
                b.LineTo(12, -140);
                b.QuadTo(-6, -110, 8, -92);
                b.QuadTo(16, -78, 10, -64);
                b.QuadTo(2, -52, 8, -40);
                b.LineTo(-50, -40);
                b.Close();
            }),
            VerticalGradient(moon.Bounds, Lamp.Lighten(0.45f), Gold)
        );
        foreach (var (x, y, r) in ((int, int, int)[])[(-24, -112, 7), (30, -106, 6), (26, -68, 8), (-30, -66, 5)])
        {
            canvas.DrawOval(x, y, r, r * 0.8f, Fill(Gold.Darken(0.25f).Fade(0.45f)));
        }

        canvas.Restore();
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawOval(side * 14, -92, 4.2f, 5.6f, Fill(s_Ink));
            canvas.DrawCircle(side * 14 - 1.4f, -94.2f, 1.7f, Fill(White));
            canvas.DrawOval(side * 24, -82, 6, 4, Fill(s_Red.Fade(0.5f)));
        }

        canvas.Arc(0, -86, 6, 10, 160, s_Ink, 3);
        canvas.DrawScaled(
            40,
            2,
            0.6f,
            pail =>
            {
                pail.DrawTurnedBody(Calm, 0.3f, 0, 19, 36, 25);
                pail.DrawOpening(36, 25, 0.3f, Calm.Lighten(0.4f), Gold);
                pail.DrawShaded(RoundedPolygon(4, -8, -36, 4, -34, 2, -14, -5, -12), Gold, 0, 2);
            }
        );
    }

    /// <summary>A paper boat under a jersey.</summary>
    public static void LastBoat(SKCanvas canvas)
    {
        canvas.DrawShaded(Box(-4, -126, 8, 106, 3), Wood, 2.2f, 2);
        canvas.DrawShaded(RoundedPolygon(3, 4, -128, 30, -120, 4, -112), s_Red, 2, 2);
        using var shirt = RoundedPolygon(
            7,
            -22,
            -108,
            22,
            -108,
            52,
            -92,
            43,
            -70,
            29,
            -77,
            29,
            -32,
            -29,
            -32,
            -29,
            -77,
            -43,
            -70,
            -52,
            -92
        );
        canvas.DrawShaded(shirt, Colors.Rgb(0x5BB9EA), 2.6f, 5);
        canvas.Save();
        canvas.ClipPath(shirt, antialias: true);
        canvas.DrawRect(-60, -80, 120, 13, Fill(White));
        canvas.DrawRect(-60, -48, 120, 9, Fill(White.Fade(0.8f)));
        canvas.Restore();
        canvas.DrawShaded(RoundedPolygon(5, -12, -110, 12, -110, 0, -98), Cream, 2, 1);
        PaperBoat(canvas, Cream);
    }

    public static void PaperBoat(SKCanvas canvas, SKColor color)
    {
        canvas.DrawShaded(RoundedPolygon(4, -34, -24, 0, -50, 34, -24, 0, -8), color.Darken(0.08f), 2.4f, 3);
        canvas.DrawShaded(RoundedPolygon(5, -72, -32, -26, -20, 26, -20, 72, -32, 42, 4, -42, 4), color, 2.6f, 5);
        canvas.DrawLine(0, -18, 0, 0, Line(color.Darken(0.16f), 2.4f));
    }

    /// <summary>The last slice of a melon, with a flag in it.</summary>
    public static void Melon(SKCanvas canvas)
    {
        var rind = Colors.Rgb(0x5FB05A);
        canvas.DrawShaded(Oval(0, -5, 76, 17), White, 2.4f, 4);
        canvas.DrawOval(0, -8, 54, 10, Fill(Calm.Fade(0.24f)));
        using var half = Shape(b =>
        {
            b.MoveTo(-58, -70);
            b.CubicTo(-56, -4, -30, -6, 0, -6);
            b.CubicTo(30, -6, 56, -4, 58, -70);
            b.Close();
        });
        canvas.DrawShaded(half, rind, 2.6f, 6);
        canvas.Save();
        canvas.ClipPath(half, antialias: true);
        foreach (int x in (int[])[-42, -21, 0, 21, 42])
        {
            canvas.DrawPath(
                Shape(b =>
                {
                    b.MoveTo(x * 1.15f, -72);
                    b.QuadTo(x, -30, x * 0.5f, 0);
                }),
                Line(rind.Darken(0.3f).Fade(0.7f), 6)
            );
        }

        canvas.Restore();
        canvas.DrawShaded(Oval(0, -70, 59, 22), Cream, 2.4f, 0);
        canvas.DrawShaded(Oval(0, -70, 52, 17), s_Red, 0, 4);
        foreach (var (x, y) in ((int, int)[])[(-32, -70), (-14, -62), (-10, -78), (14, -61), (33, -68), (17, -79)])
        {
            canvas.DrawOval(x, y, 3, 4, Fill(s_Ink));
        }

        canvas.DrawLine(4, -70, 4, -122, Line(s_Ink, 5));
        canvas.DrawLine(4, -70, 4, -122, Line(Cream, 2.4f));
        canvas.DrawShaded(RoundedPolygon(4, 5, -122, 42, -112, 5, -98), Title, 2.2f, 3);
        canvas.DrawScaled(-66, -4, 0.34f, Ant);
        canvas.DrawScaled(66, 0, 0.3f, Ant);
    }

    public static void Ant(SKCanvas canvas)
    {
        var brown = Colors.Rgb(0x8A5340);
        foreach (int x in (int[])[-30, -6, 18])
        {
            canvas.DrawLine(x, -24, x - 7, 0, Line(s_Ink, 6));
            canvas.DrawLine(x + 8, -24, x + 17, 0, Line(s_Ink, 6));
        }

        canvas.DrawShaded(Oval(-36, -34, 27, 21), brown, 3, 5);
        canvas.DrawShaded(Oval(-2, -32, 17, 15), brown, 3, 4);
        canvas.DrawPath(
            Shape(b =>
            {
                b.MoveTo(34, -64);
                b.QuadTo(40, -88, 60, -88);
            }),
            Line(s_Ink, 5)
        );
        canvas.DrawPath(
            Shape(b =>
            {
                b.MoveTo(24, -66);
                b.QuadTo(20, -90, 36, -98);
            }),
            Line(s_Ink, 5)
        );
        canvas.DrawShaded(Oval(30, -46, 27, 25), brown.Lighten(0.12f), 3, 5);
        canvas.DrawOval(38, -48, 5, 7, Fill(s_Ink));
        canvas.DrawCircle(36, -51, 2.4f, Fill(White));
        canvas.DrawOval(30, -36, 6, 4, Fill(s_Red.Fade(0.7f)));
    }

    /// <summary>An empty chair with a hat on it.</summary>
    public static void HisChair(SKCanvas canvas)
    {
        var cloth = Colors.Rgb(0x3FB8A4);
        foreach (int x in (int[])[-40, 40])
        {
            canvas.DrawShaded(RoundedPolygon(3, x - 7, -16, x + 7, -16, x + 4, 3, x - 4, 3), Wood.Darken(0.15f), 2.2f, 2);
        }

        using var back = RoundedPolygon(24, -42, -20, -46, -116, 0, -134, 46, -116, 42, -20);
        canvas.DrawShaded(back, cloth, 2.8f, 7);
        foreach (var (x, y) in ((int, int)[])[(-20, -96), (20, -96), (0, -80), (-20, -64), (20, -64)])
        {
            canvas.DrawCircle(x, y, 4.6f, Fill(cloth.Darken(0.35f)));
            canvas.DrawCircle(x - 1, y - 1.4f, 2.6f, Fill(Gold));
        }

        canvas.DrawShaded(RoundedPolygon(14, -44, -52, 44, -52, 46, -26, -46, -26), cloth.Lighten(0.22f), 2.6f, 5);
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(
                RoundedPolygon(14, side * 34, -66, side * 64, -68, side * 62, -10, side * 36, -10),
                cloth.Darken(0.06f),
                2.6f,
                5
            );
            canvas.DrawCircle(side * 49, -54, 6.4f, Fill(cloth.Darken(0.3f)));
            canvas.DrawCircle(side * 49, -54, 3, Fill(Gold));
        }

        canvas.DrawShaded(Box(-46, -28, 92, 16, 7), cloth.Darken(0.1f), 2.4f, 3);
        canvas.DrawTurned(34, -118, 18, () => canvas.DrawScaled(0, 0, 0.62f, TravelThings.Hat));
    }
}
