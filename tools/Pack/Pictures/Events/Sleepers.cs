using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The balls of the ball game: animals rolled up in a coloured blanket. They are round, so that they look right at any angle.</summary>
internal static class Sleepers
{
    public const float Radius = 86;

    private static readonly SKColor s_Ink = ElfFaces.Lashes;
    private static readonly SKColor s_Pink = Colors.Rgb(0xFF9FA8);
    private static readonly SKColor s_Night = Colors.Rgb(0x57465E);

    /// <summary>All balls, from the smallest to the largest.</summary>
    public static readonly Action<SKCanvas>[] All = [Mouse, Chick, Rabbit, Puppy, Pig, Monkey, Koala, Panda, Cow, Tiger, Dragon];

    private static void Mouse(SKCanvas canvas) =>
        Roll(
            canvas,
            0xD3DAEA,
            0xB7B3CC,
            ".",
            () => Ears(canvas, 44, -45, 25, 0xB7B3CC),
            () =>
            {
                Eyes(canvas, 25, -10);
                canvas.DrawShaded(Oval(0, 5, 9, 7), s_Pink, 2, 2);
                foreach (int side in (int[])[-1, 1])
                {
                    canvas.DrawLine(side * 18, 9, side * 44, 5, Line(s_Ink.Fade(0.5f), 2.6f));
                    canvas.DrawLine(side * 18, 15, side * 42, 17, Line(s_Ink.Fade(0.5f), 2.6f));
                }
            }
        );

    private static void Chick(SKCanvas canvas) =>
        Roll(
            canvas,
            0xFFD04F,
            0xFFE98F,
            "egg",
            () =>
            {
                foreach (var (turn, length) in ((int, int)[])[(-128, 27), (-90, 33), (-54, 27)])
                {
                    canvas.DrawShaded(Leaf(0, -48, length, 15, turn), Colors.Rgb(0xFFA94D), 2.4f, 3);
                }
            },
            () =>
            {
                Eyes(canvas, 26, -12);
                canvas.DrawShaded(RoundedPolygon(5, -15, 0, 15, 0, 0, 18), Colors.Rgb(0xFF9A4D), 2.4f, 3);
            }
        );

    private static void Rabbit(SKCanvas canvas) =>
        Roll(
            canvas,
            0xB68AE8,
            0xFFF4EC,
            "*",
            () =>
            {
                foreach (int side in (int[])[-1, 1])
                {
                    void Way(SKPathBuilder b)
                    {
                        b.MoveTo(side * 15, -44);
                        b.CubicTo(side * 18, -84, side * 58, -74, side * 66, -20);
                    }

                    canvas.DrawTube(Colors.Rgb(0xFFF4EC), 25, Way);
                    canvas.DrawPath(Shape(Way), Line(s_Pink.Fade(0.65f), 9));
                }
            },
            () =>
            {
                Eyes(canvas, 25, -10);
                canvas.DrawShaded(RoundedPolygon(4, -8, 1, 8, 1, 0, 10), s_Pink, 2, 2);
                Smile(canvas, 14);
            }
        );

    private static void Puppy(SKCanvas canvas) =>
        Roll(
            canvas,
            0xC08A62,
            0xFBE3C2,
            ".",
            () => { },
            () =>
            {
                canvas.DrawOval(22, -14, 23, 25, Fill(Colors.Rgb(0xC08A62).Fade(0.6f)));
                Eyes(canvas, 23, -10);
                canvas.DrawShaded(Oval(0, 4, 12, 8), s_Night, 0, 2);
                Smile(canvas, 14);
                foreach (int side in (int[])[-1, 1])
                {
                    canvas.DrawShaded(
                        RoundedPolygon(16, side * 30, -52, side * 62, -46, side * 70, 10, side * 46, 16),
                        Colors.Rgb(0x8F5C40),
                        2.8f,
                        5
                    );
                }
            }
        );

    private static void Pig(SKCanvas canvas) =>
        Roll(
            canvas,
            0xF06E6E,
            0xFFC4CC,
            ".",
            () => Pointed(canvas, 0xFFA9B6),
            () =>
            {
                Eyes(canvas, 29, -14);
                canvas.DrawShaded(Oval(0, 4, 21, 15), s_Pink, 2.6f, 4);
                foreach (int x in (int[])[-7, 7])
                {
                    canvas.DrawOval(x, 4, 3.4f, 5, Fill(s_Ink.Fade(0.75f)));
                }
            }
        );

    private static void Monkey(SKCanvas canvas) =>
        Roll(
            canvas,
            0xF89A48,
            0x9A6244,
            "-",
            () => Ears(canvas, 58, -20, 21, 0x9A6244),
            () =>
            {
                using var mask = OvalUnion(-18, -12, 25, 24, 18, -12, 25, 24, 0, 14, 38, 26);
                canvas.DrawShaded(mask, Colors.Rgb(0xFFE0C0), 0, 4);
                Eyes(canvas, 20, -12);
                canvas.DrawOval(-5, 3, 2.6f, 2.2f, Fill(s_Ink));
                canvas.DrawOval(5, 3, 2.6f, 2.2f, Fill(s_Ink));
                Smile(canvas, 12);
            }
        );

    private static void Koala(SKCanvas canvas) =>
        Roll(
            canvas,
            0x68A6EA,
            0xB9C3D2,
            "-",
            () =>
            {
                foreach (int side in (int[])[-1, 1])
                {
                    canvas.DrawShaded(
                        OvalUnion(side * 50, -40, 25, 24, side * 60, -26, 17, 17, side * 38, -52, 17, 16),
                        Colors.Rgb(0xB9C3D2),
                        2.6f,
                        5
                    );
                    canvas.DrawOval(side * 51, -38, 13, 13, Fill(White.Fade(0.75f)));
                }
            },
            () =>
            {
                Eyes(canvas, 31, -10);
                canvas.DrawShaded(Oval(0, 0, 13, 19), s_Night, 2, 4);
            }
        );

    private static void Panda(SKCanvas canvas) =>
        Roll(
            canvas,
            0x7CC46A,
            0xFFFDF6,
            "leaf",
            () => Ears(canvas, 46, -44, 22, 0x57465E),
            () =>
            {
                foreach (int side in (int[])[-1, 1])
                {
                    canvas.DrawTurned(side * 26, -7, side * 34, () => canvas.DrawOval(0, 0, 14, 20, Fill(s_Night)));
                    canvas.Arc(side * 25, -11, 8, 20, 140, White, 4);
                }

                canvas.DrawShaded(Oval(0, 6, 9, 6.5f), s_Night, 0, 2);
                Smile(canvas, 14);
            }
        );

    private static void Cow(SKCanvas canvas) =>
        Roll(
            canvas,
            0xEDEAF4,
            0xFFFBF4,
            "patch",
            () =>
            {
                foreach (int side in (int[])[-1, 1])
                {
                    canvas.DrawShaded(
                        RoundedPolygon(6, side * 16, -50, side * 20, -78, side * 38, -70, side * 34, -44),
                        Gold.Lighten(0.45f),
                        2.6f,
                        3
                    );
                    canvas.DrawShaded(Leaf(side * 40, -34, 38, 17, side > 0 ? -12 : -168), Colors.Rgb(0x8A6A72), 2.6f, 4);
                }
            },
            () =>
            {
                canvas.DrawPath(OvalUnion(-32, -26, 24, 24, -42, -4, 15, 16), Fill(Colors.Rgb(0x8A6A72)));
                Eyes(canvas, 26, -16, -1);
                canvas.DrawShaded(Oval(0, 14, 37, 21), Colors.Rgb(0xFFC4C8), 2.4f, 4);
                canvas.DrawOval(-12, 10, 4, 5, Fill(s_Ink.Fade(0.7f)));
                canvas.DrawOval(12, 10, 4, 5, Fill(s_Ink.Fade(0.7f)));
            }
        );

    private static void Tiger(SKCanvas canvas) =>
        Roll(
            canvas,
            0xFFB53C,
            0xFFC866,
            "tiger",
            () => Ears(canvas, 44, -44, 21, 0xFFB53C),
            () =>
            {
                foreach (int x in (int[])[-14, 0, 14])
                {
                    canvas.DrawPath(Leaf(x, -52, x == 0 ? 30 : 22, 7, 90), Fill(s_Night));
                }

                foreach (int side in (int[])[-1, 1])
                {
                    canvas.DrawPath(Leaf(side * 57, -12, 22, 6, side > 0 ? 176 : 4), Fill(s_Night));
                    canvas.DrawPath(Leaf(side * 57, 4, 20, 6, side > 0 ? 186 : -6), Fill(s_Night));
                }

                canvas.DrawPath(OvalUnion(-12, 12, 17, 14, 12, 12, 17, 14), Fill(White));
                Eyes(canvas, 25, -12);
                canvas.DrawShaded(RoundedPolygon(4, -9, 0, 9, 0, 0, 10), s_Pink.Darken(0.1f), 2, 2);
                Smile(canvas, 14);
            }
        );

    private static void Dragon(SKCanvas canvas) =>
        Roll(
            canvas,
            0x8E68D2,
            0x9BE0B4,
            "*",
            () =>
            {
                foreach (int side in (int[])[-1, 1])
                {
                    canvas.DrawTube(
                        Gold,
                        12,
                        b =>
                        {
                            b.MoveTo(side * 24, -46);
                            b.QuadTo(side * 30, -68, side * 50, -62);
                        }
                    );
                    canvas.DrawShaded(
                        RoundedPolygon(7, side * 44, -28, side * 76, -34, side * 66, -14, side * 74, 2, side * 46, -4),
                        Colors.Rgb(0x64C292),
                        2.6f,
                        4
                    );
                }

                canvas.DrawShaded(RoundedPolygon(5, -13, -46, 0, -78, 13, -46), Colors.Rgb(0xFF9E7A), 2.6f, 4);
            },
            () =>
            {
                Eyes(canvas, 27, -16);
                canvas.DrawShaded(Oval(0, 10, 34, 20), Colors.Rgb(0xCFF5D4), 2.4f, 4);
                canvas.DrawOval(-11, 3, 4, 3.4f, Fill(s_Ink.Fade(0.8f)));
                canvas.DrawOval(11, 3, 4, 3.4f, Fill(s_Ink.Fade(0.8f)));
                canvas.DrawPath(RoundedPolygon(2, 15, 20, 23, 20, 19, 29), Fill(White));
            }
        );

    /// <param name="pattern">The pattern on the hem of the blanket: dots, stars, stripes, or a special one.</param>
    private static void Roll(SKCanvas canvas, uint blanket, uint fur, string pattern, Action behind, Action face)
    {
        SKColor color = Colors.Rgb(blanket);
        using var ball = Oval(0, 0, Radius, Radius);
        canvas.DrawShaded(ball, color, 3, 9);
        canvas.Save();
        canvas.ClipPath(ball, antialias: true);
        canvas.DrawOval(0, -4, 68, 62, Fill(color.Darken(0.22f)));
        behind();
        using (var head = Oval(0, -4, 60, 54))
        {
            canvas.DrawShaded(head, Colors.Rgb(fur), 2.8f, 6);
            canvas.Save();
            canvas.ClipPath(head, antialias: true);
            foreach (int side in (int[])[-1, 1])
            {
                canvas.DrawOval(side * 41, 9, 13, 9, Fill(s_Pink.Fade(0.7f)));
            }

            canvas.Restore();
        }

        face();
        Hem(canvas, color, pattern);
        canvas.Restore();
        canvas.DrawTurned(-47, -55, -42, () => canvas.DrawOval(0, 0, 17, 7, Fill(White.Fade(0.6f))));
    }

    // Draws the hem of the blanket below the chin.
    private static void Hem(SKCanvas canvas, SKColor color, string pattern)
    {
        if (pattern == "egg")
        {
            canvas.DrawShaded(
                RoundedPolygon(3, -96, 8, -72, 34, -50, 16, -26, 40, 0, 20, 26, 40, 50, 16, 72, 34, 96, 8, 96, 100, -96, 100),
                Cream,
                2.8f,
                5
            );
            return;
        }

        using var hem = Shape(b =>
        {
            b.MoveTo(-100, 2);
            b.CubicTo(-52, 44, 36, 44, 100, 6);
            b.LineTo(100, 100);
            b.LineTo(-100, 100);
            b.Close();
        });
        canvas.DrawShaded(hem, color.Lighten(0.1f), 2.8f, 6);
        canvas.Save();
        canvas.ClipPath(hem, antialias: true);
        for (int i = -3; i <= 3; i++)
        {
            float x = i * 25;
            float y = 58 - x * x * 0.0042f;
            switch (pattern)
            {
                case ".":
                    canvas.DrawCircle(x, y, 5.4f, Fill(White.Fade(0.8f)));
                    canvas.DrawCircle(x + 12, y + 17, 4.4f, Fill(White.Fade(0.6f)));
                    break;
                case "*":
                    canvas.DrawPath(Star(x, y + i % 2 * 7, 9), Fill(Lamp.Lighten(0.2f)));
                    break;
                case "leaf":
                    canvas.DrawPath(Leaf(x - 6, y + 4, 19, 7, i % 2 == 0 ? -40 : 30), Fill(White.Fade(0.7f)));
                    break;
                case "patch":
                    canvas.DrawOval(x * 1.2f, y + i % 2 * 12, 15, 11, Fill(Colors.Rgb(0x8A6A72)));
                    break;
                case "tiger":
                    canvas.DrawPath(Leaf(x, y - 18, 36, 8, 90 + i * 6), Fill(s_Night));
                    break;
            }
        }

        if (pattern == "-")
        {
            canvas.DrawPath(hem.Moved(0, 16), Line(White.Fade(0.7f), 7));
            canvas.DrawPath(hem.Moved(0, 32), Line(White.Fade(0.4f), 5));
        }

        canvas.Restore();
    }

    private static void Eyes(SKCanvas canvas, float x, float y, int pale = 0)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.Arc(side * x, y, 9.5f, 18, 144, side == pale ? White : s_Ink, 4.8f);
        }
    }

    private static void Smile(SKCanvas canvas, float y)
    {
        canvas.Arc(-5, y, 5, 10, 160, s_Ink, 3);
        canvas.Arc(5, y, 5, 10, 160, s_Ink, 3);
    }

    private static void Ears(SKCanvas canvas, float x, float y, float r, uint fur)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(Oval(side * x, y, r, r), Colors.Rgb(fur), 2.8f, 5);
            canvas.DrawCircle(side * x, y + 2, r * 0.55f, Fill(s_Pink.Fade(0.75f)));
        }
    }

    private static void Pointed(SKCanvas canvas, uint fur)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(RoundedPolygon(7, side * 18, -46, side * 44, -74, side * 56, -28), Colors.Rgb(fur), 2.8f, 5);
        }
    }
}
