using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The signs of the activities' booths, which show what is played there. Each stands on (0, 0) and is about 110 high.</summary>
internal static class FairSigns
{
    /// <summary>A twig in a bottle, with a blossom for each day.</summary>
    public static void Blossoms(SKCanvas canvas)
    {
        canvas.DrawTube(
            Wood.Darken(0.1f),
            7,
            static b =>
            {
                b.MoveTo(0, -30);
                b.CubicTo(-4, -60, 14, -76, 2, -112);
            }
        );
        canvas.DrawTube(
            Wood.Darken(0.1f),
            5,
            static b =>
            {
                b.MoveTo(1, -58);
                b.QuadTo(-22, -66, -38, -88);
            }
        );
        canvas.DrawTube(
            Wood.Darken(0.1f),
            5,
            static b =>
            {
                b.MoveTo(6, -72);
                b.QuadTo(30, -74, 42, -96);
            }
        );
        foreach (
            var (x, y, size) in ((float, float, float)[])
                [
                    (-40, -90, 1.1f),
                    (-20, -66, 0.8f),
                    (2, -114, 1.2f),
                    (43, -98, 1.1f),
                    (24, -74, 0.85f),
                    (-16, -104, 0.7f),
                    (24, -112, 0.7f),
                ]
        )
        {
            canvas.DrawScaled(
                x,
                y,
                size,
                static blossom =>
                {
                    for (int i = 0; i < 5; i++)
                    {
                        var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
                        blossom.DrawShaded(Oval(sin * 9, -cos * 9, 8.4f, 8.4f), Pink, 2, 2);
                    }

                    blossom.DrawCircle(0, 0, 8, Fill(Pink.Lighten(0.3f)));
                    blossom.DrawCircle(0, 0, 4.6f, Fill(Gold));
                }
            );
        }

        canvas.DrawTurnedBody(Mint, 0.2f, 0, 24, 12, 29, 30, 20, 40, 12, 48, 15);
        canvas.DrawLine(-14, -22, -10, -30, Line(White.Fade(0.7f), 5));
    }

    /// <summary>A television made of a matchbox, for adverts.</summary>
    public static void Television(SKCanvas canvas)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawLine(0, -80, side * 24, -112, Line(Ink, 7));
            canvas.DrawLine(0, -80, side * 24, -112, Line(Stone, 3.4f));
            canvas.DrawShaded(Oval(side * 24, -112, 6, 6), Stop, 2, 2);
            canvas.DrawShaded(Box(side * 36 - 6, -10, 12, 12, 4), Wood.Darken(0.1f), 2.2f, 2);
        }

        canvas.DrawShaded(Box(-60, -84, 120, 80, 16), Coral, 3, 6);
        var glass = new SKRect(-48, -73, 26, -15);
        canvas.DrawRoundRect(glass, 13, 13, VerticalGradient(glass, Colors.Rgb(0x5A69BC), Colors.Rgb(0x9FB6F2)));
        canvas.DrawRoundRect(glass, 13, 13, Line(Coral.Darken(0.5f), 3));
        canvas.DrawCircle(-11, -42, 27, RadialGradient(-11, -42, 27, Lamp, Lamp.Fade(0)));
        canvas.DrawScaled(-11, -22, 0.38f, GoodsPictures.Today);
        canvas.Arc(-24, -50, 24, 190, 60, White.Fade(0.6f), 4);
        foreach (int y in (int[])[-60, -40])
        {
            canvas.DrawShaded(Oval(43, y, 8, 8), Gold, 2.2f, 2.4f);
        }

        canvas.DrawLine(37, -22, 49, -22, Line(Coral.Darken(0.35f), 3.4f));
        canvas.DrawLine(37, -15, 49, -15, Line(Coral.Darken(0.35f), 3.4f));
    }

    /// <summary>A barbell made of two apples, with a ribbon.</summary>
    public static void Barbell(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(5, -40, -14, 40, -14, 48, 2, -48, 2), Wood, 2.6f, 4);
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(
                RoundedPolygon(3, side * 24 - 6, -12, side * 24 + 6, -12, side * 24 + 4, -56, side * 24 - 4, -56),
                Wood.Lighten(0.1f),
                2.4f,
                3
            );
        }

        canvas.DrawShaded(Box(-70, -66, 140, 12, 6), Stone, 2.6f, 4);
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(OvalUnion(side * 56 - 10, -60, 24, 28, side * 56 + 10, -60, 24, 28), Stop, 2.8f, 6);
            canvas.DrawLine(side * 56, -84, side * 56 + 4, -96, Line(SoilDeep, 5));
            canvas.DrawShaded(Leaf(side * 56 + 3, -91, 22, 10, -20), Green, 2, 2);
        }

        canvas.DrawScaled(0, -58, 0.42f, static bow => GoodsPictures.Bow(bow, Gold));
    }

    public static void CloverPot(SKCanvas canvas)
    {
        canvas.DrawTube(
            Green.Darken(0.08f),
            8,
            static b =>
            {
                b.MoveTo(0, -36);
                b.QuadTo(-7, -52, 0, -72);
            }
        );
        for (int i = 0; i < 4; i++)
        {
            canvas.DrawTurned(
                0,
                -76,
                i * 90 + 45,
                () => canvas.DrawShaded(Hearts.Shape(0, -21, 20), Green.Lighten(0.08f + i % 2 * 0.1f), 2.6f, 4)
            );
        }

        canvas.DrawShaded(RoundedPolygon(7, -34, -38, 34, -38, 26, 0, -26, 0), Coral, 2.8f, 5);
        canvas.DrawShaded(Box(-40, -46, 80, 15, 6), Coral.Lighten(0.16f), 2.6f, 3);
        canvas.DrawPath(Star(0, -16, 10), Fill(Cream));
    }

    /// <summary>A medal for seven days in a row.</summary>
    public static void Medal(SKCanvas canvas)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(
                RoundedPolygon(3, side * 6, -52, side * 20, -112, side * 46, -112, side * 28, -48),
                side < 0 ? Blue : Blue.Darken(0.08f),
                2.6f,
                4
            );
            canvas.DrawLine(side * 16, -56, side * 33, -108, Line(Cream, 5));
        }

        canvas.DrawShaded(Star(0, -38, 40, 0.9f, 14, 0.2f), Gold, 2.8f, 5);
        canvas.DrawShaded(Oval(0, -38, 28, 28), Gold.Lighten(0.35f), 2, 3);
        for (int i = 0; i < 7; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 7);
            canvas.DrawCircle(sin * 20, -38 - cos * 20, 3.4f, Fill(i == 6 ? PaperLine : Stop));
        }

        canvas.DrawShaded(Star(0, -38, 12), Stop, 2, 2);
    }

    public static void Dice(SKCanvas canvas)
    {
        canvas.DrawShaded(Oval(46, -8, 22, 8), Calm.Darken(0.06f), 2.4f, 3);
        canvas.DrawShaded(RoundedPolygon(7, 32, -10, 60, -10, 52, -44, 40, -44), Calm, 2.6f, 4);
        canvas.DrawShaded(Oval(46, -52, 15, 15), Calm, 2.6f, 4);
        canvas.DrawTurned(
            -16,
            -44,
            -9,
            () =>
            {
                canvas.DrawShaded(RoundedPolygon(8, -40, -24, -8, -48, 48, -40, 20, -16), White, 2.8f, 2);
                canvas.DrawShaded(RoundedPolygon(8, 20, -18, 48, -42, 46, 14, 18, 44), Cream.Darken(0.08f), 2.8f, 3);
                canvas.DrawShaded(Box(-42, -22, 64, 64, 11), White, 2.8f, 5);
                foreach (var (x, y) in ((int, int)[])[(-28, -8), (8, -8), (-10, 10), (-28, 28), (8, 28)])
                {
                    canvas.DrawCircle(x, y, 6, Fill(Stop));
                }

                canvas.DrawOval(4, -32, 8, 4.4f, Fill(Stop));
                canvas.DrawOval(35, -14, 4, 6.4f, Fill(Stop));
                canvas.DrawOval(31, 18, 4, 6.4f, Fill(Stop));
            }
        );
    }

    public static void Rainbow(SKCanvas canvas)
    {
        SKColor[] colors = [Stop, Gold, Green, Calm, Lilac];
        canvas.DrawArc(new SKRect(-50, -92, 50, 8), 180, 180, useCenter: false, Line(Plum.Lighten(0.3f), 50));
        for (int i = 0; i < colors.Length; i++)
        {
            float r = 69 - i * 9;
            canvas.DrawArc(new SKRect(-r, -42 - r, r, -42 + r), 180, 180, useCenter: false, Line(colors[i], 9.6f));
        }

        foreach (var (x, size) in ((float, float)[])[(-48, 1), (48, 0.94f)])
        {
            canvas.DrawScaled(
                x,
                -22,
                size,
                static cloud =>
                {
                    cloud.DrawShaded(OvalUnion(-22, 0, 20, 16, 0, -10, 24, 20, 22, 0, 20, 16), White, 2.6f, 5);
                    cloud.DrawCircle(-8, -4, 2.8f, Fill(Ink));
                    cloud.DrawCircle(8, -4, 2.8f, Fill(Ink));
                    cloud.Arc(0, -2, 5, 20, 140, Ink, 2.6f);
                }
            );
        }
    }

    public static void Sunflower(SKCanvas canvas)
    {
        canvas.DrawTube(
            Green.Darken(0.06f),
            9,
            static b =>
            {
                b.MoveTo(0, -30);
                b.QuadTo(6, -46, 0, -64);
            }
        );
        canvas.DrawShaded(Leaf(2, -44, 34, 14, -24), Green, 2.2f, 3);
        canvas.DrawShaded(Leaf(0, -42, 32, 13, -154), Green, 2.2f, 3);
        for (int i = 0; i < 14; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 14);
            canvas.DrawShaded(Leaf(sin * 16, -78 - cos * 16, 28, 11, i * 360 / 14f - 90), i % 2 == 0 ? Gold : Gold.Lighten(0.25f), 2.2f, 2);
        }

        canvas.DrawShaded(Oval(0, -78, 22, 22), Wood.Darken(0.14f), 2.4f, 4);
        canvas.DrawCircle(-7, -81, 2.8f, Fill(Cream));
        canvas.DrawCircle(7, -81, 2.8f, Fill(Cream));
        canvas.Arc(0, -78, 7, 20, 140, Cream, 2.8f);
        canvas.DrawShaded(RoundedPolygon(7, -32, -34, 32, -34, 25, 0, -25, 0), Blue, 2.8f, 5);
        canvas.DrawShaded(Box(-37, -41, 74, 14, 6), Blue.Lighten(0.2f), 2.6f, 3);
    }

    public static void Checklist(SKCanvas canvas)
    {
        canvas.DrawTurned(
            -8,
            0,
            -4,
            () =>
            {
                canvas.DrawShaded(Box(-44, -106, 88, 106, 10), Wood, 2.8f, 5);
                canvas.DrawShaded(Box(-36, -94, 72, 86, 5), Cream, 2, 2);
                canvas.DrawShaded(Box(-17, -113, 34, 17, 6), Gold, 2.4f, 3);
                for (int i = 0; i < 3; i++)
                {
                    float y = -76 + i * 24;
                    canvas.DrawLine(-8, y, 26, y, Line(InkPale, 5));
                    canvas.DrawPath(
                        Shape(b =>
                        {
                            b.MoveTo(-28, y);
                            b.LineTo(-23, y + 5);
                            b.LineTo(-15, y - 6);
                        }),
                        Line(i < 2 ? Green : PaperLine, 5)
                    );
                }
            }
        );
        canvas.DrawShaded(Box(35, -52, 8, 10, 3), Gold, 2.2f, 1);
        canvas.DrawShaded(Oval(39, -22, 26, 26), Stop, 2.8f, 4);
        canvas.DrawShaded(Oval(39, -22, 18, 18), Cream, 1.8f, 2);
        canvas.DrawPath(
            Shape(static b =>
            {
                b.MoveTo(39, -33);
                b.LineTo(39, -22);
                b.LineTo(47, -18);
            }),
            Line(Ink, 4)
        );
    }

    /// <summary>The drum for diamonds in a smaller size.</summary>
    public static void Drum(SKCanvas canvas) => canvas.DrawScaled(0, 0, 0.25f, GemDrum.Draw);
}
