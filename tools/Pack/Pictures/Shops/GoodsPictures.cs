using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The large pictures of shops and offers: crates, displays for the labels of the mall, and the subjects of offers. Each stands on (0, 0).</summary>
internal static class GoodsPictures
{
    /// <summary>An open crate.</summary>
    public static void Crate(SKCanvas canvas)
    {
        canvas.DrawOval(8, 0, 104, 15, Fill(Plum.Fade(0.24f)));
        canvas.DrawTurned(
            74,
            -62,
            24,
            () =>
            {
                canvas.DrawShaded(Box(-12, -74, 17, 128, 5), Wood.Lighten(0.12f), 2.6f, 4);
                canvas.DrawCircle(-4, -62, 2.6f, Fill(SoilDeep));
                canvas.DrawCircle(-4, 42, 2.6f, Fill(SoilDeep));
            }
        );
        canvas.DrawShaded(RoundedPolygon(5, -88, -78, 88, -78, 74, -104, -74, -104), SoilDeep, 2.6f, 0);
        canvas.DrawCircle(0, -104, 96, RadialGradient(0, -104, 96, Lamp.Lighten(0.6f), Lamp.Fade(0.6f), Lamp.Fade(0)));
        canvas.DrawScaled(-44, -72, 0.72f, SillThings.Teapot);
        Gems.Gem(canvas, 46, -112, 27, 12);
        canvas.DrawScaled(8, -82, 0.56f, DrawerThings.RedSpool);
        canvas.DrawTurned(64, -74, 14, () => canvas.DrawScaled(0, 0, 0.4f, DrawerThings.Tickets));
        for (int i = 0; i < 22; i++)
        {
            // Straw
            float x = -84 + i * 8;
            float lean = i * 37 % 24 - 12;
            canvas.DrawLine(x, -74, x + lean, -92 - i * 13 % 12, Line(Gold.Darken(0.3f), 5));
            canvas.DrawLine(x, -74, x + lean, -92 - i * 13 % 12, Line(Gold.Lighten(0.3f), 2.8f));
        }

        canvas.DrawShaded(Box(-92, -82, 184, 82, 6), Wood, 3, 5);
        for (int i = 0; i < 3; i++)
        {
            canvas.DrawShaded(Box(-88, -78 + i * 26, 176, 24, 5), Wood.Lighten(0.12f + i % 2 * 0.08f), 1.6f, 3);
        }

        foreach (int x in (int[])[-92, 72])
        {
            canvas.DrawShaded(Box(x, -84, 20, 86, 5), Wood.Lighten(0.02f), 2.4f, 4);
            foreach (int y in (int[])[-72, -44, -14])
            {
                canvas.DrawCircle(x + 10, y, 2.6f, Fill(SoilDeep));
            }
        }

        canvas.DrawTurned(
            -2,
            -38,
            -5,
            () =>
            {
                canvas.DrawShaded(Box(-34, -24, 68, 46, 5), Cream, 2.2f, 2);
                canvas.DrawRoundRect(-28, -18, 56, 34, 3, 3, Line(Stop, 2.6f));
                canvas.DrawScaled(0, 14, 0.3f, ShoreThings.Boat);
            }
        );
    }

    /// <summary>A guest book, which stands for the VIP levels.</summary>
    public static void GuestBook(SKCanvas canvas)
    {
        canvas.DrawOval(6, 0, 96, 12, Fill(Plum.Fade(0.22f)));
        canvas.DrawShaded(RoundedPolygon(8, -90, -54, 90, -54, 100, -4, -100, -4), Colors.Rgb(0x8C6FB8), 2.8f, 4);
        foreach (int side in (int[])[-1, 1])
        {
            using var page = Shape(b =>
            {
                b.MoveTo(0, -12);
                b.CubicTo(side * 26, -30, side * 62, -22, side * 88, -14);
                b.LineTo(side * 80, -66);
                b.CubicTo(side * 56, -76, side * 24, -80, 0, -62);
                b.Close();
            });
            canvas.DrawShaded(page, Cream, 2.2f, 3);
            for (int i = 0; i < 3; i++)
            {
                using var writing = Shape(b =>
                {
                    b.MoveTo(side * 16, -58 + i * 13);
                    b.QuadTo(side * 44, -68 + i * 13, side * (70 - i * 7), -58 + i * 14);
                });
                canvas.DrawPath(writing, Line(i == 1 ? Title.Fade(0.8f) : InkPale, 3.6f));
            }
        }

        canvas.DrawLine(0, -62, 0, -12, Line(InkPale, 3));
        canvas.DrawShaded(RoundedPolygon(3, 20, -60, 36, -62, 34, -26, 27, -33, 19, -25), Stop, 2, 2);
        canvas.DrawTurned(
            46,
            -34,
            -58,
            () =>
            {
                canvas.DrawLine(0, 0, 34, 0, Line(Ink, 4));
                canvas.DrawShaded(Leaf(22, 0, 92, 25, 0), Colors.Rgb(0xF4F1FF), 2.4f, 4);
                canvas.DrawLine(30, 0, 104, 0, Line(Lilac, 2.6f));
            }
        );
        canvas.DrawShaded(Box(-92, -28, 30, 26, 8), Dusk.Darken(0.1f), 2.4f, 3);
        canvas.DrawShaded(Box(-86, -36, 18, 10, 4), Gold, 2, 2);
    }

    /// <summary>A plant with diamonds, for funds.</summary>
    public static void Savings(SKCanvas canvas)
    {
        canvas.DrawOval(5, 0, 62, 10, Fill(Plum.Fade(0.22f)));
        canvas.DrawTube(
            Green,
            10,
            b =>
            {
                b.MoveTo(0, -40);
                b.CubicTo(-12, -80, 12, -106, 2, -150);
            }
        );
        foreach (
            var (x, y, turn, size) in ((float, float, float, float)[])
                [(-4, -76, -160, 44), (4, -90, -16, 50), (2, -116, -150, 46), (3, -126, -34, 42), (2, -148, -92, 34)]
        )
        {
            canvas.DrawShaded(Leaf(x, y, size, size * 0.42f, turn), Green.Lighten(0.1f), 2.4f, 4);
        }

        Gems.Gem(canvas, -50, -84, 17, -12);
        Gems.Gem(canvas, 58, -100, 20, 10);
        Gems.Gem(canvas, -42, -136, 15, -6);
        Gems.Gem(canvas, 44, -152, 14, 8);
        canvas.DrawShaded(RoundedPolygon(7, -44, -46, 44, -46, 33, 0, -33, 0), Coral, 2.8f, 5);
        canvas.DrawShaded(Box(-50, -56, 100, 17, 7), Coral.Lighten(0.16f), 2.6f, 3);
        canvas.DrawPath(Star(0, -20, 12), Fill(Cream.Fade(0.9f)));
    }

    public static void Today(SKCanvas canvas)
    {
        canvas.DrawOval(6, 0, 76, 12, Fill(Plum.Fade(0.22f)));
        canvas.DrawCircle(0, -74, 104, RadialGradient(0, -74, 104, Lamp.Lighten(0.6f), Lamp.Fade(0.4f), Lamp.Fade(0)));
        var card = Colors.Rgb(0xDDA96F);
        canvas.DrawShaded(Box(-66, -92, 132, 92, 8), card, 2.8f, 6);
        canvas.DrawShaded(Box(-72, -106, 144, 30, 8), card.Lighten(0.16f), 2.8f, 4);
        canvas.DrawShaded(Box(-13, -106, 26, 106, 3), Stop, 2.2f, 3);
        canvas.DrawScaled(0, -106, 1, static bow => Bow(bow, Stop));
        canvas.DrawTurned(
            42,
            -40,
            8,
            () =>
            {
                canvas.DrawShaded(Box(-17, -20, 34, 40, 3), Cream, 2, 2);
                canvas.DrawShaded(Oval(0, 0, 9, 9), Gold, 1.8f, 2);
            }
        );
    }

    /// <summary>A bow for the top of a present.</summary>
    public static void Bow(SKCanvas canvas, SKColor ribbon)
    {
        canvas.DrawShaded(RoundedPolygon(13, 0, 0, -58, -40, -64, 2), ribbon.Lighten(0.08f), 2.6f, 4);
        canvas.DrawShaded(RoundedPolygon(13, 0, 0, 58, -40, 64, 2), ribbon.Lighten(0.08f), 2.6f, 4);
        canvas.DrawShaded(Oval(0, -2, 14, 12), ribbon, 2.6f, 3);
    }

    /// <summary>A plant beside a tape measure, for funds that grow.</summary>
    public static void Growing(SKCanvas canvas, int step)
    {
        float height = 60 + step * 34;
        canvas.DrawOval(4, 0, 72, 10, Fill(Plum.Fade(0.22f)));
        canvas.DrawShaded(Box(42, -height - 14, 24, height + 14, 4), Gold, 2.4f, 3);
        for (float y = -8; y > -height - 6; y -= 11)
        {
            canvas.DrawLine(43, y, (int)(-y / 11) % 3 == 0 ? 57 : 51, y, Line(Ink.Fade(0.8f), 2.4f));
        }

        switch (step)
        {
            case 1:
                canvas.DrawTube(
                    Green,
                    8,
                    b =>
                    {
                        b.MoveTo(-14, -34);
                        b.QuadTo(-18, -54, -14, -72);
                    }
                );
                canvas.DrawShaded(Leaf(-14, -70, 44, 20, -28), Green.Lighten(0.12f), 2.4f, 4);
                canvas.DrawShaded(Leaf(-14, -70, 44, 20, -152), Green.Lighten(0.2f), 2.4f, 4);
                break;
            case 2:
                canvas.DrawScaled(-14, -30, 1.5f, Plants.Bush);
                canvas.DrawScaled(-14, -66, 1.2f, Plants.Flowers);
                break;
            default:
                canvas.DrawScaled(-14, -30, 1.34f, Plants.AppleTree);
                break;
        }

        canvas.DrawShaded(RoundedPolygon(7, -56, -40, 28, -40, 19, 0, -47, 0), Coral, 2.6f, 5);
        canvas.DrawShaded(Box(-62, -50, 96, 16, 7), Coral.Lighten(0.16f), 2.4f, 3);
    }

    /// <summary>Fog that is removed with a brush, or cut off along a line.</summary>
    public static void Fog(SKCanvas canvas, bool isCut)
    {
        canvas.DrawShaded(OvalUnion(-46, -40, 44, 30, 0, -60, 46, 38, 48, -42, 40, 30, 4, -30, 64, 24), Mist.Lighten(0.3f), 2.6f, 8);
        canvas.Arc(-40, -42, 12, 200, 250, Mist.Darken(0.22f), 3.4f);
        canvas.Arc(14, -62, 14, 180, 250, Mist.Darken(0.22f), 3.4f);
        canvas.DrawCircle(-14, -36, 3.6f, Fill(Ink));
        canvas.DrawCircle(14, -36, 3.6f, Fill(Ink));
        canvas.Arc(0, -34, 7, 20, 140, Ink, 2.8f);
        if (isCut)
        {
            using var cut = Dashed(Ink.Fade(0.7f), 3.4f, 9, 8);
            canvas.DrawLine(-78, -12, 40, -12, cut);
            canvas.DrawTurned(
                66,
                -14,
                -10,
                () =>
                {
                    canvas.DrawShaded(RoundedPolygon(3, -50, -3, 8, -13, 10, -4), Stone.Lighten(0.3f), 2.2f, 2);
                    canvas.DrawShaded(RoundedPolygon(3, -50, 5, 10, 4, 8, 13), Stone.Lighten(0.3f), 2.2f, 2);
                    foreach (int side in (int[])[-1, 1])
                    {
                        canvas.DrawOval(26, side * 13, 15, 10, Line(Stop.Darken(0.5f), 12));
                        canvas.DrawOval(26, side * 13, 15, 10, Line(Stop, 8));
                    }

                    canvas.DrawCircle(8, 0, 3.4f, Fill(Ink));
                }
            );
            return;
        }

        using var stroke = OvalUnion(36, -20, 40, 13, 62, -26, 26, 10, 10, -14, 26, 8);
        canvas.DrawShaded(stroke, GrassA, 2.2f, 3);
        canvas.DrawTurned(
            54,
            -22,
            -52,
            () =>
            {
                canvas.DrawShaded(Leaf(-6, 0, 42, 17, 0), GrassA.Lighten(0.1f), 2.4f, 3);
                canvas.DrawShaded(Box(24, -10, 22, 20, 4), Stone, 2.2f, 3);
                canvas.DrawShaded(Box(44, -7, 62, 14, 7), Coral, 2.4f, 3);
            }
        );
    }

    public static void Luck(SKCanvas canvas)
    {
        canvas.DrawTurned(44, -46, 16, () => canvas.DrawScaled(0, 46, 0.62f, DrawerThings.Tickets));
        canvas.DrawTube(
            Green.Darken(0.06f),
            9,
            b =>
            {
                b.MoveTo(-14, -62);
                b.CubicTo(-10, -34, -26, -20, -18, -2);
            }
        );
        for (int i = 0; i < 4; i++)
        {
            canvas.DrawTurned(
                -14,
                -70,
                i * 90 + 45,
                () =>
                {
                    canvas.DrawShaded(
                        OvalUnion(-13, -30, 18, 17, 13, -30, 18, 17, 0, -16, 13, 15),
                        Green.Lighten(0.06f + i % 2 * 0.1f),
                        2.6f,
                        4
                    );
                    canvas.DrawLine(0, -4, 0, -28, Line(Green.Lighten(0.5f), 3));
                }
            );
        }

        canvas.DrawPath(Star(-44, -112, 10, 0.25f, 4, 0), Fill(White));
    }

    public static void Coins(SKCanvas canvas, bool isRich)
    {
        SKPoint[] places = [new(-40, -18), new(40, -16), new(0, -10), new(-20, -44), new(22, -42), new(0, -74)];
        foreach (var at in isRich ? places : places[..3])
        {
            canvas.DrawShaded(Oval(at.X, at.Y, 30, 26), Copper, 2.6f, 4);
            canvas.DrawShaded(Box(at.X - 7, at.Y - 7, 14, 14, 3), Copper.Darken(0.35f), 1.8f, 0);
        }

        if (isRich)
        {
            canvas.DrawScaled(66, 6, 0.34f, Today);
        }
    }

    /// <summary>Combines several pictures, each at its own position and size.</summary>
    public static Action<SKCanvas> Group(params (float X, float Y, float Size, Action<SKCanvas> Draw)[] things) =>
        canvas =>
        {
            foreach (var (x, y, size, draw) in things)
            {
                canvas.DrawScaled(x, y, size, draw);
            }
        };
}
