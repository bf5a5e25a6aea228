using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The pictures of the pools for draws, each standing on (0, 0) and about 100 high.</summary>
internal static class PoolThings
{
    /// <summary>A sketchbook with a half-coloured island.</summary>
    public static void Sketchbook(SKCanvas canvas)
    {
        canvas.DrawOval(6, 0, 84, 10, Fill(Plum.Fade(0.2f)));
        canvas.DrawShaded(RoundedPolygon(7, -78, -104, 78, -104, 84, 0, -84, 0), Title.Darken(0.08f), 2.6f, 3);
        using var page = RoundedPolygon(5, -70, -98, 70, -98, 75, -8, -75, -8);
        canvas.DrawPath(page, VerticalGradient(page.Bounds, White, Cream));
        canvas.Save();
        canvas.ClipPath(page, SKClipOperation.Intersect, antialias: true);
        using var hill = Shape(b =>
        {
            b.MoveTo(-64, -26);
            b.CubicTo(-44, -62, 18, -66, 62, -26);
            b.Close();
        });
        canvas.Save();
        canvas.ClipRect(new SKRect(-80, -100, 12, 0));
        canvas.DrawRect(-70, -92, 96, 68, VerticalGradient(new SKRect(0, -92, 0, -24), Calm.Lighten(0.2f), Cream));
        canvas.DrawPath(hill, VerticalGradient(hill.Bounds, GrassA, Green));
        canvas.DrawRect(-70, -26, 96, 11, Fill(Sea));
        canvas.DrawScaled(-32, -44, 0.42f, Plants.AppleTree);
        canvas.Restore();
        canvas.DrawPath(hill, Line(Ink.Fade(0.75f), 2));
        canvas.DrawLine(-62, -15, 66, -15, Line(Ink.Fade(0.5f), 1.8f));
        canvas.DrawPath(RoundedPolygon(3, 18, -48, 18, -62, 30, -73, 42, -62, 42, -44), Line(Ink.Fade(0.75f), 2));
        canvas.DrawOval(50, -80, 9, 9, Line(Ink.Fade(0.6f), 2));
        canvas.Restore();
        for (int i = 0; i < 9; i++)
        {
            canvas.DrawArc(SKRect.Create(-66 + i * 15.4f, -114, 8, 18), 150, 240, useCenter: false, Line(Plum.Lighten(0.25f), 3));
        }

        canvas.DrawTurned(
            36,
            -20,
            -52,
            () =>
            {
                canvas.DrawShaded(Box(10, -6, 72, 12, 3), Coral, 2.2f, 3);
                canvas.DrawShaded(RoundedPolygon(2, 11, -6, 11, 6, -8, 0), Cream, 2, 1);
                canvas.DrawShaded(Box(80, -6, 12, 12, 5), Pink, 2, 2);
                canvas.DrawCircle(-5, 0, 2.4f, Fill(Ink));
            }
        );
    }

    public static void Drawer(SKCanvas canvas)
    {
        canvas.DrawOval(6, 0, 84, 10, Fill(Plum.Fade(0.22f)));
        canvas.DrawShaded(RoundedPolygon(4, -62, -58, 62, -58, 78, -34, -78, -34), SoilDeep, 2.4f, 0);
        canvas.DrawScaled(-38, -34, 0.68f, DrawerThings.Sock);
        canvas.DrawScaled(6, -36, 0.62f, DrawerThings.Spool);
        canvas.DrawScaled(
            42,
            -34,
            0.6f,
            static sock =>
            {
                sock.Scale(-1, 1);
                DrawerThings.Sock(sock);
            }
        );
        canvas.DrawShaded(RoundedPolygon(6, -80, -40, 80, -40, 76, 0, -76, 0), Wood.Lighten(0.08f), 2.8f, 5);
        canvas.DrawRoundRect(-64, -31, 128, 22, 5, 5, Line(Wood.Darken(0.24f), 2.4f));
        canvas.DrawShaded(Box(-17, -27, 34, 14, 7), Gold, 2.2f, 3);
        canvas.DrawTurned(
            60,
            -38,
            8,
            () =>
            {
                canvas.DrawLine(0, 0, 0, 14, Line(Stop, 2.6f));
                canvas.DrawShaded(Oval(0, 22, 10, 10), Mint, 2, 2.4f);
                canvas.DrawCircle(-3, 20, 1.8f, Fill(Ink));
                canvas.DrawCircle(3, 20, 1.8f, Fill(Ink));
            }
        );
    }

    /// <summary>A seashell.</summary>
    public static void Shell(SKCanvas canvas)
    {
        var sand = Colors.Rgb(0xFFD9C2);
        canvas.DrawOval(4, 0, 78, 11, Fill(Plum.Fade(0.2f)));
        canvas.DrawShaded(OvalUnion(0, -5, 74, 12, -40, -8, 30, 11, 44, -7, 30, 10), Calm.Lighten(0.25f), 2.2f, 3);
        using var upper = Fan(0, -16, 66, 84);
        canvas.DrawShaded(upper, Pink, 2.6f, 5);
        canvas.Save();
        canvas.ClipPath(upper, SKClipOperation.Intersect, antialias: true);
        for (int i = -3; i <= 3; i++)
        {
            canvas.DrawLine(0, -10, i * 25, -110, Line(Pink.Darken(0.2f), 3.4f));
            canvas.DrawLine(3, -10, i * 25 + 8, -110, Line(White.Fade(0.4f), 4));
        }

        canvas.Restore();
        canvas.DrawOval(0, -20, 48, 13, Fill(Pink.Darken(0.42f)));
        canvas.DrawCircle(0, -34, 38, RadialGradient(0, -34, 38, White.Fade(0.95f), Lamp.Lighten(0.4f).Fade(0.5f), Lamp.Fade(0)));
        canvas.DrawShaded(Oval(0, -31, 16, 16), Colors.Rgb(0xFFF4F7), 2.2f, 4);
        canvas.DrawCircle(-5, -37, 4, Fill(White));
        canvas.DrawShaded(RoundedPolygon(12, -54, -22, 54, -22, 42, -3, -42, -3), sand, 2.6f, 4);
        for (int i = -2; i <= 2; i++)
        {
            canvas.DrawLine(i * 15, -7, i * 19, -18, Line(sand.Darken(0.2f), 2.6f));
        }

        canvas.DrawScaled(56, -2, 0.6f, Crab);
    }

    public static void Crab(SKCanvas canvas)
    {
        foreach (int side in (int[])[-1, 1])
        {
            for (int i = 0; i < 3; i++)
            {
                canvas.DrawLine(side * 20, -14, side * (38 + i % 2 * 5), -2 - i * 7, Line(Coral.Darken(0.5f), 7));
                canvas.DrawLine(side * 20, -14, side * (38 + i % 2 * 5), -2 - i * 7, Line(Coral, 4));
            }

            canvas.DrawShaded(OvalUnion(side * 39, -36, 10, 12, side * 33, -28, 7, 7), Coral, 2.2f, 3);
            canvas.DrawLine(side * 9, -28, side * 10, -41, Line(Coral.Darken(0.4f), 4));
            canvas.DrawCircle(side * 10, -43, 6.5f, Fill(Ink));
            canvas.DrawCircle(side * 10 - 1.6f, -45, 2.2f, Fill(White));
        }

        canvas.DrawShaded(Oval(0, -18, 29, 19), Coral, 2.4f, 5);
        canvas.Arc(0, -19, 8, 30, 120, Ink, 2.6f);
    }

    public static void Kite(SKCanvas canvas)
    {
        using var tail = Shape(b =>
        {
            b.MoveTo(-2, -46);
            b.CubicTo(-46, -40, -10, -16, -44, -12);
            b.CubicTo(-70, -8, -60, 2, -80, 0);
        });
        canvas.DrawPath(tail, Line(Ink.Fade(0.8f), 2.6f));
        foreach (
            var (x, y, turn, color) in ((float, float, float, SKColor)[])[(-24, -37, 30, Gold), (-30, -17, -20, Mint), (-60, -7, 20, Coral)]
        )
        {
            canvas.DrawTurned(
                x,
                y,
                turn,
                () =>
                {
                    canvas.DrawShaded(Leaf(0, 0, 15, 8, 0), color, 1.8f, 2);
                    canvas.DrawShaded(Leaf(0, 0, 15, 8, 180), color, 1.8f, 2);
                }
            );
        }

        canvas.DrawTurned(
            22,
            -66,
            34,
            () =>
            {
                using var cloth = RoundedPolygon(4, 0, -50, 37, -8, 0, 52, -37, -8);
                canvas.DrawShaded(cloth, Calm, 2.6f, 4);
                canvas.Save();
                canvas.ClipPath(cloth, SKClipOperation.Intersect, antialias: true);
                canvas.DrawPath(RoundedPolygon(0.1f, 0, -60, 50, -60, 50, -8, 0, -8), Fill(Gold));
                canvas.DrawPath(RoundedPolygon(0.1f, 0, 60, -50, 60, -50, -8, 0, -8), Fill(Coral));
                canvas.DrawPath(cloth, Line(White.Fade(0.5f), 5));
                canvas.Restore();
                canvas.DrawLine(0, -46, 0, 48, Line(Wood.Darken(0.3f), 3));
                canvas.DrawLine(-34, -8, 34, -8, Line(Wood.Darken(0.3f), 3));
                canvas.DrawCircle(-12, 5, 3.2f, Fill(Ink));
                canvas.DrawCircle(12, 5, 3.2f, Fill(Ink));
                canvas.Arc(0, 8, 7, 20, 140, Ink, 2.6f);
            }
        );
        foreach (var (x, y, width) in ((float, float, float)[])[(-62, -78, 36), (-48, -62, 24), (30, -8, 34)])
        {
            using var gust = Shape(b =>
            {
                b.MoveTo(x - width, y);
                b.LineTo(x, y);
                b.CubicTo(x + 15, y, x + 15, y - 15, x + 3, y - 15);
            });
            canvas.DrawPath(gust, Line(Calm.Darken(0.3f), 7.4f));
            canvas.DrawPath(gust, Line(White, 4));
        }
    }

    /// <summary>A gilt frame with a star.</summary>
    public static void GiltFrame(SKCanvas canvas)
    {
        EmptyFrame(canvas);
        // The star has one foot outside the frame.
        canvas.DrawShaded(Star(4, -36, 31), Gold.Lighten(0.25f), 2.6f, 4);
        canvas.DrawCircle(-4, -39, 3.2f, Fill(Ink));
        canvas.DrawCircle(12, -39, 3.2f, Fill(Ink));
        canvas.Arc(4, -36, 6, 20, 140, Ink, 2.6f);
    }

    public static void EmptyFrame(SKCanvas canvas)
    {
        canvas.DrawOval(6, 0, 76, 9, Fill(Plum.Fade(0.24f)));
        canvas.DrawShaded(OvalUnion(0, -108, 20, 13, -22, -104, 14, 9, 22, -104, 14, 9), Gold, 2.6f, 3);
        canvas.DrawShaded(Box(-72, -104, 144, 104, 12), Gold, 3, 6);
        canvas.DrawRoundRect(-63, -95, 126, 86, 8, 8, Line(Gold.Darken(0.26f), 3));
        canvas.DrawRoundRect(-60, -92, 120, 80, 7, 7, Line(Lamp.Lighten(0.5f), 2));
        var picture = new SKRect(-54, -86, 54, -18);
        canvas.Save();
        canvas.ClipRoundRect(new SKRoundRect(picture, 5), SKClipOperation.Intersect, antialias: true);
        canvas.DrawRect(picture, VerticalGradient(picture, Colors.Rgb(0x3D4A9A), Colors.Rgb(0xA77BC8), Colors.Rgb(0xFFB9A0)));
        canvas.DrawCircle(0, -44, 50, RadialGradient(0, -44, 50, Lamp.Lighten(0.4f).Fade(0.9f), Lamp.Fade(0)));
        foreach (var (x, y) in ((float, float)[])[(-42, -74), (-28, -58), (30, -76), (45, -56), (8, -80)])
        {
            canvas.DrawPath(Star(x, y, 5, 0.3f, 4, 0), Fill(White));
        }

        canvas.DrawOval(-30, -14, 56, 18, Fill(Colors.Rgb(0x5B6BB0)));
        canvas.DrawOval(40, -12, 50, 16, Fill(Colors.Rgb(0x6F7FC0)));
        canvas.Restore();
        canvas.DrawRoundRect(picture, 5, 5, Line(Gold.Darken(0.5f), 2.4f));
        foreach (var (x, y) in ((float, float)[])[(-72, -104), (72, -104), (-72, 0), (72, 0)])
        {
            canvas.DrawShaded(Oval(x * 0.95f, y * 0.96f - 2, 11, 11), Gold.Lighten(0.15f), 2.2f, 3);
        }
    }

    public static void Clearance(SKCanvas canvas)
    {
        canvas.DrawOval(4, 0, 92, 10, Fill(Plum.Fade(0.22f)));
        canvas.DrawScaled(68, -2, 0.72f, HouseThings.FloorLamp);
        foreach (int x in (int[])[-62, 36])
        {
            canvas.DrawShaded(Box(x - 5, -12, 10, 13, 3), Wood, 2, 2);
        }

        canvas.DrawShaded(Box(-70, -72, 112, 58, 20), Lilac, 2.6f, 5);
        canvas.DrawLine(-14, -64, -14, -34, Line(Lilac.Darken(0.2f), 2.6f));
        canvas.DrawShaded(Box(-62, -38, 96, 24, 9), Lilac.Lighten(0.2f), 2.4f, 4);
        canvas.DrawShaded(Box(-80, -50, 24, 42, 11), Lilac.Darken(0.06f), 2.4f, 4);
        canvas.DrawShaded(Box(28, -50, 24, 42, 11), Lilac.Darken(0.06f), 2.4f, 4);
        canvas.DrawTurned(-34, -46, -14, () => canvas.DrawShaded(Box(-14, -12, 28, 26, 7), Gold, 2.2f, 3));
        canvas.DrawTurned(
            14,
            -68,
            12,
            () =>
            {
                canvas.DrawLine(0, 0, 3, 14, Line(Ink, 2.2f));
                canvas.DrawShaded(RoundedPolygon(4, -13, 24, 3, 12, 19, 24, 19, 54, -13, 54), Stop, 2.2f, 3);
                canvas.DrawCircle(3, 22, 3, Fill(Cream));
                canvas.DrawLine(-5, 46, 11, 32, Line(Cream, 3));
                canvas.DrawCircle(-4, 34, 3.2f, Fill(Cream));
                canvas.DrawCircle(10, 45, 3.2f, Fill(Cream));
            }
        );
    }

    /// <summary>An open umbrella.</summary>
    public static void Umbrella(SKCanvas canvas) =>
        canvas.DrawTurned(
            0,
            -4,
            -12,
            () =>
            {
                canvas.DrawTube(
                    Wood.Lighten(0.1f),
                    7,
                    b =>
                    {
                        b.MoveTo(0, -92);
                        b.LineTo(0, -14);
                        b.CubicTo(0, 6, 26, 6, 24, -10);
                    }
                );
                using var roof = Shape(b =>
                {
                    b.MoveTo(-78, -58);
                    b.CubicTo(-70, -122, 70, -122, 78, -58);
                    for (int i = 3; i >= 0; i--)
                    {
                        b.QuadTo(-78 + i * 39 + 19.5f, -76, -78 + i * 39, -58);
                    }

                    b.Close();
                });
                canvas.DrawShaded(roof, Gold, 2.8f, 5);
                canvas.Save();
                canvas.ClipPath(roof, SKClipOperation.Intersect, antialias: true);
                foreach (int side in (int[])[-1, 1])
                {
                    using var panel = Shape(b =>
                    {
                        b.MoveTo(0, -110);
                        b.QuadTo(side * 34, -96, side * 39, -50);
                        b.LineTo(side * 84, -50);
                        b.QuadTo(side * 76, -112, 0, -110);
                        b.Close();
                    });
                    canvas.DrawPath(panel, Fill(side < 0 ? White.Fade(0.24f) : Coral.Fade(0.3f)));
                }

                canvas.Restore();
                canvas.DrawShaded(Box(-4, -120, 8, 16, 4), Coral, 2, 2);
            }
        );

    /// <summary>A puddle with a paper boat.</summary>
    public static void Puddle(SKCanvas canvas)
    {
        using var water = OvalUnion(0, 0, 92, 22, -58, 4, 44, 15, 62, -3, 42, 14);
        canvas.DrawShaded(water, Calm.Lighten(0.16f), 2.4f, 3);
        canvas.DrawOval(20, 1, 46, 9, Line(White.Fade(0.75f), 2.6f));
        canvas.DrawOval(20, 1, 24, 4.6f, Line(White.Fade(0.85f), 2.4f));
        canvas.DrawShaded(RoundedPolygon(3, -62, -17, -12, -17, -22, 2, -50, 2), Cream, 2.2f, 3);
        canvas.DrawShaded(RoundedPolygon(3, -52, -17, -37, -42, -21, -17), White, 2.2f, 3);
    }

    private static SKPath Fan(float x, float y, float rx, float ry) =>
        Shape(b =>
        {
            const int scallops = 7;
            b.MoveTo(x - rx * 0.3f, y + 4);
            for (int i = 0; i <= scallops; i++)
            {
                float turn = MathF.PI * (1.06f - 1.12f * i / scallops);
                var tip = new SKPoint(x + MathF.Cos(turn) * rx, y - MathF.Sin(turn) * ry);
                if (i == 0)
                {
                    b.LineTo(tip);
                    continue;
                }

                float before = MathF.PI * (1.06f - 1.12f * (i - 0.5f) / scallops);
                b.QuadTo(x + MathF.Cos(before) * rx * 1.16f, y - MathF.Sin(before) * ry * 1.16f, tip.X, tip.Y);
            }

            b.LineTo(x + rx * 0.3f, y + 4);
            b.Close();
        });
}
