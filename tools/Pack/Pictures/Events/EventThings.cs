using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The furniture of scenes for events. The foot is at (0, 0).</summary>
internal static class EventThings
{
    private static readonly SKColor s_Ink = ElfFaces.Lashes;
    private static readonly SKColor s_Red = Colors.Rgb(0xF2797E);

    /// <summary>A stall under a lamp, with folded clothes on its counter.</summary>
    public static void NightStall(SKCanvas canvas) => Stall(canvas, Fittings.Lilac, Colors.Rgb(0x6A4A78), Colors.Rgb(0xB9778A));

    public static void DayStall(SKCanvas canvas) => Stall(canvas, s_Red, Colors.Rgb(0xBFE3EE), Cream);

    private static void Stall(SKCanvas canvas, SKColor awning, SKColor high, SKColor low)
    {
        canvas.DrawRect(-74, -124, 148, 90, VerticalGradient(new SKRect(0, -124, 0, -34), high, low));
        canvas.DrawCircle(0, -96, 78, RadialGradient(0, -96, 78, Lamp.Lighten(0.4f).Fade(0.95f), Lamp.Fade(0.4f), Lamp.Fade(0)));
        foreach (int x in (int[])[-76, 68])
        {
            canvas.DrawShaded(Box(x, -130, 9, 130, 3), Wood, 2.2f, 2);
        }

        foreach (var (x, color) in ((int, SKColor)[])[(-48, Title), (-24, s_Red), (24, Colors.Rgb(0x8FB4F0)), (48, Lamp)])
        {
            canvas.DrawLine(x, -122, x, -104, Line(s_Ink, 2.4f));
            canvas.DrawShaded(
                RoundedPolygon(4, x - 5, -104, x + 5, -104, x + 13, -92, x + 8, -87, x + 9, -62, x - 9, -62, x - 8, -87, x - 13, -92),
                color,
                2,
                3
            );
        }

        canvas.DrawLine(0, -124, 0, -106, Line(s_Ink, 2.4f));
        canvas.DrawShaded(RoundedPolygon(4, -8, -108, 8, -108, 12, -88, -12, -88), Lamp.Lighten(0.5f), 2, 2);
        canvas.DrawShaded(Box(-84, -48, 168, 14, 5), Wood.Lighten(0.24f), 2.4f, 3);
        canvas.DrawShaded(Box(-78, -35, 156, 36, 4), Wood, 2.4f, 4);
        for (int x = -52; x <= 52; x += 26)
        {
            canvas.DrawLine(x, -32, x, -3, Line(Wood.Darken(0.28f), 2.4f));
        }

        foreach (
            var (x, y, color) in ((int, int, SKColor)[])
                [(-56, -56, s_Red), (-56, -64, Cream), (-56, -72, Fittings.Lilac), (44, -56, Calm), (44, -64, Lamp)]
        )
        {
            canvas.DrawShaded(Box(x - 18, y, 40, 9, 4), color, 1.8f, 2);
        }

        for (int i = 0; i < 7; i++)
        {
            float x = -91 + i * 26;
            canvas.DrawShaded(
                Shape(b =>
                {
                    b.MoveTo(x + 6, -152);
                    b.LineTo(x + 24, -152);
                    b.LineTo(x + 26, -122);
                    b.CubicTo(x + 26, -106, x, -106, x, -122);
                    b.Close();
                }),
                i % 2 == 0 ? awning : Cream,
                2,
                3
            );
        }

        canvas.DrawShaded(Box(-88, -160, 176, 12, 5), Wood, 2.2f, 3);
    }

    /// <summary>A high pile of cushions.</summary>
    public static void Cushions(SKCanvas canvas)
    {
        float y = 0;
        float half = 84;
        foreach (var color in (SKColor[])[Colors.Rgb(0x8FB4F0), Colors.Rgb(0xFFC46B), Fittings.Lilac])
        {
            canvas.DrawScaled(
                half > 70 ? 0
                    : half > 60 ? -8
                    : 6,
                y,
                1,
                cushion => Souvenirs.Cushion(cushion, half, color)
            );
            y = y - 33;
            half = half - 15;
        }
    }

    /// <summary>A basket full of washing.</summary>
    public static void Washing(SKCanvas canvas)
    {
        var cane = Colors.Rgb(0xE3B27A);
        canvas.DrawShaded(OvalUnion(-34, -66, 30, 20, 4, -78, 32, 24, 38, -64, 26, 18), Colors.Rgb(0x8FC7E8), 2.6f, 5);
        canvas.DrawShaded(RoundedPolygon(11, -52, -60, -34, -92, -4, -74, -12, -52), Lamp, 2.4f, 4);
        canvas.DrawShaded(RoundedPolygon(11, 14, -56, 26, -92, 58, -78, 54, -54), Cream, 2.4f, 4);
        canvas.DrawTurned(-4, -60, -14, () => canvas.DrawScaled(0, 0, 0.42f, DrawerThings.Sock));
        canvas.DrawTurnedBody(cane, 0.2f, 0, 46, 30, 55, 54, 62);
        for (int row = 0; row < 3; row++)
        {
            for (int i = -4; i <= 4; i++)
            {
                float w = 10.6f + row * 1.4f;
                canvas.DrawRoundRect(
                    i * w - w * 0.4f + row % 2 * w * 0.5f,
                    -15 - row * 15 + MathF.Abs(i) * -0.8f,
                    w * 0.8f,
                    8,
                    4,
                    4,
                    Fill(cane.Darken(0.2f).Fade(0.75f))
                );
            }
        }

        canvas.DrawTube(
            cane.Lighten(0.15f),
            9,
            b =>
            {
                b.MoveTo(-62, -56);
                b.QuadTo(0, -42, 62, -56);
            }
        );
        BathThings.Bubbles(canvas, -62, -8, 1);
        BathThings.Bubbles(canvas, 60, -4, 1.2f);
    }

    /// <summary>A free-standing ladder.</summary>
    public static void Ladder(SKCanvas canvas)
    {
        for (int i = 0; i < 8; i++)
        {
            float y = -14 - i * 21;
            float half = 27 - i * 1.3f;
            canvas.DrawShaded(Box(-half, y - 4, half * 2, 8, 3), Wood.Lighten(0.22f), 2, 2);
        }

        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(RoundedPolygon(4, side * 26, 2, side * 35, 2, side * 24, -180, side * 15, -180), Wood, 2.4f, 3);
        }
    }

    /// <summary>A sleeper in a paper boat.</summary>
    public static void Racer(SKCanvas canvas, int sleeper, SKColor color)
    {
        canvas.DrawLine(-40, -20, -40, -104, Line(s_Ink, 6));
        canvas.DrawLine(-40, -20, -40, -104, Line(Wood.Lighten(0.3f), 3));
        canvas.DrawShaded(RoundedPolygon(4, -39, -106, -4, -94, -39, -80), color, 2.2f, 3);
        canvas.DrawScaled(8, -50, 0.42f, Sleepers.All[sleeper]);
        Souvenirs.PaperBoat(canvas, color.Lighten(0.55f));
    }

    public static void Buoy(SKCanvas canvas)
    {
        canvas.DrawTurnedBody(s_Red, 0.3f, 0, 26, 14, 29, 30, 18, 62, 8);
        canvas.DrawShaded(RoundedPolygon(3, -23, -20, 23, -20, 17, -33, -17, -33), White, 0, 2);
        canvas.DrawShaded(Oval(0, -70, 9, 9), Lamp, 2.2f, 3);
    }

    /// <summary>A checked blanket on the grass, seen from its front edge.</summary>
    public static void Blanket(SKCanvas canvas)
    {
        using var cloth = RoundedPolygon(9, -148, 0, -108, -52, 108, -52, 148, 0);
        canvas.DrawPath(cloth.Moved(0, 7), Fill(Plum.Fade(0.2f)));
        canvas.DrawShaded(cloth, Cream, 2.6f, 4);
        canvas.Save();
        canvas.ClipPath(cloth, antialias: true);
        for (int i = -4; i <= 4; i += 2)
        {
            canvas.DrawPath(RoundedPolygon(1, i * 32 - 16, 4, i * 32 + 16, 4, i * 24 + 12, -56, i * 24 - 12, -56), Fill(s_Red.Fade(0.55f)));
        }

        canvas.DrawRect(-150, -14, 300, 16, Fill(s_Red.Fade(0.45f)));
        canvas.DrawRect(-150, -42, 300, 13, Fill(s_Red.Fade(0.45f)));
        canvas.Restore();
    }

    /// <summary>A bowl of salad.</summary>
    public static void Salad(SKCanvas canvas)
    {
        canvas.DrawShaded(OvalUnion(-28, -40, 20, 16, 0, -48, 24, 18, 28, -40, 20, 16), Green.Lighten(0.16f), 2.4f, 4);
        foreach (var (x, y, turn) in ((int, int, int)[])[(-30, -44, -130), (-8, -52, -100), (14, -52, -62), (32, -42, -30)])
        {
            canvas.DrawShaded(Leaf(x, y, 24, 13, turn), GrassA, 2, 3);
        }

        foreach (var (x, y) in ((int, int)[])[(-18, -45), (20, -44), (3, -56)])
        {
            canvas.DrawShaded(Oval(x, y, 9, 8), s_Red, 2, 3);
        }

        canvas.DrawTurnedBody(Colors.Rgb(0xFFE9C2), 0.2f, 0, 22, 16, 37, 36, 45);
        foreach (int x in (int[])[-24, -8, 8, 24])
        {
            canvas.DrawCircle(x, -19 + x * x * 0.006f, 4, Fill(Title));
        }
    }

    /// <summary>A string of flags. Its two ends are 150 from the middle.</summary>
    public static void Flags(SKCanvas canvas)
    {
        void Way(SKPathBuilder b)
        {
            b.MoveTo(-150, 0);
            b.QuadTo(0, 62, 150, 0);
        }

        canvas.DrawPath(Shape(Way), Line(s_Ink, 3.4f));
        SKColor[] colors = [s_Red, Lamp, Title, Calm, Fittings.Lilac];
        for (int i = 0; i < 10; i++)
        {
            float t = (i + 0.5f) / 10;
            float x = -150 + t * 300;
            float y = 2 * t * (1 - t) * 62;
            canvas.DrawShaded(RoundedPolygon(3, x - 11, y, x + 11, y + (0.5f - t) * 6, x, y + 27), colors[i % 5], 2, 2);
        }
    }

    /// <summary>A cake with three layers and a missing slice.</summary>
    public static void Cake(SKCanvas canvas)
    {
        canvas.DrawTurnedBody(White, 0.24f, 0, 24, 4, 12, 18, 12, 24, 62);
        canvas.DrawScaled(
            0,
            -24,
            1,
            cake =>
            {
                cake.DrawTurnedBody(Colors.Rgb(0xFFC9A0), 0.24f, 0, 50, 34, 50);
                cake.DrawShaded(Oval(0, -34, 50, 13), Colors.Rgb(0xFFB3C4), 2.2f, 3);
                cake.DrawShaded(
                    OvalUnion(-38, -26, 11, 12, -18, -22, 12, 14, 4, -21, 12, 12, 24, -23, 12, 15, 40, -28, 10, 10),
                    Colors.Rgb(0xFFB3C4),
                    0,
                    3
                );
                cake.DrawScaled(
                    0,
                    -34,
                    1,
                    top =>
                    {
                        top.DrawTurnedBody(Colors.Rgb(0xFFF3DC), 0.24f, 0, 31, 26, 31);
                        top.DrawShaded(Oval(0, -26, 31, 8), Colors.Rgb(0xFFB3C4), 2.2f, 2);
                        foreach (int x in (int[])[-16, 0, 16])
                        {
                            top.DrawShaded(Box(x - 3, -46, 6, 20, 2), x == 0 ? Title : Calm, 1.8f, 1);
                            top.DrawCircle(x, -53, 11, RadialGradient(x, -53, 11, Lamp.Fade(0.9f), Lamp.Fade(0)));
                            top.DrawShaded(Leaf(x, -47, 12, 5, -90), Gold, 1.6f, 1);
                        }
                    }
                );
            }
        );
    }

    /// <summary>A heap of sleepers from the ball game.</summary>
    public static void Heap(SKCanvas canvas)
    {
        foreach (
            var (kind, x, y, size) in ((int, float, float, float)[])
                [(7, 2, -96, 0.5f), (4, -44, -40, 0.46f), (2, 48, -36, 0.41f), (1, 2, -24, 0.28f)]
        )
        {
            canvas.DrawScaled(x, y, size, Sleepers.All[kind]);
        }
    }

    /// <summary>A single ball of the ball game, by its number from 0 on.</summary>
    public static void Sleeper(SKCanvas canvas, int kind) => canvas.DrawScaled(0, -58, 0.64f, Sleepers.All[kind]);

    /// <summary>A large coin. Only gold itself is golden.</summary>
    public static void SleepyCoin(SKCanvas canvas)
    {
        var lilac = Colors.Rgb(0xB08FEA);
        canvas.DrawShaded(Oval(0, -58, 56, 56), lilac, 4, 7);
        canvas.DrawCircle(0, -58, 42, Line(lilac.Darken(0.3f), 5));
        foreach (int side in (int[])[-1, 1])
        {
            canvas.Arc(side * 16, -64, 8, 18, 144, s_Ink, 6);
        }

        canvas.Arc(0, -50, 7, 10, 160, s_Ink, 5);
    }

    /// <summary>A bingo card with a complete row.</summary>
    public static void BingoCard(SKCanvas canvas) =>
        canvas.DrawTurned(
            0,
            -62,
            -6,
            () =>
            {
                canvas.DrawShaded(Box(-50, -60, 100, 122, 11), Title, 2.8f, 5);
                canvas.DrawShaded(Box(-42, -38, 84, 92, 6), Cream, 1.8f, 2);
                canvas.DrawShaded(Star(0, -49, 9), Gold, 1.8f, 1);
                SKColor[] colors = [Colors.Rgb(0x8FB4F0), Green, s_Red];
                for (int i = 0; i < 9; i++)
                {
                    float x = -27 + i % 3 * 27;
                    float y = -23 + i / 3 * 30;
                    canvas.DrawRoundRect(x - 11, y - 12, 22, 24, 5, 5, Fill(i / 3 == 1 ? Lamp : PaperDeep));
                    if (i / 3 == 1 || i is 0 or 8)
                    {
                        canvas.DrawShaded(Oval(x, y, 8, 8), colors[i % 3], 1.8f, 2);
                    }
                }
            }
        );

    /// <summary>A prize in the grip of the claw.</summary>
    public static void ClawPrize(SKCanvas canvas)
    {
        canvas.DrawShaded(Box(-5, -146, 10, 38, 4), Stone, 2.4f, 2);
        canvas.DrawScaled(0, -44, 0.68f, Packing.Cushions.All[3]);
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawTube(
                Stone,
                11,
                b =>
                {
                    b.MoveTo(side * 10, -106);
                    b.CubicTo(side * 62, -104, side * 66, -66, side * 50, -28);
                }
            );
        }

        canvas.DrawShaded(Oval(0, -107, 24, 16), Gold, 2.6f, 4);
        canvas.DrawShaded(Star(0, -107, 8), White, 0, 0);
    }

    /// <summary>A podium with three steps, the highest in the middle. They are 62, 100 and 46 high and 92 apart.</summary>
    public static void Podium(SKCanvas canvas)
    {
        foreach (
            var (x, height, color) in ((int, int, SKColor)[])
                [(-92, 62, Colors.Rgb(0xB9C6DA)), (92, 46, Colors.Rgb(0xE0A57C)), (0, 100, Gold)]
        )
        {
            canvas.DrawShaded(Box(x - 47, -height, 94, height, 7), color, 2.6f, 5);
            canvas.DrawRect(x - 41, 8 - height, 82, 8, Fill(White.Fade(0.45f)));
            canvas.DrawShaded(Star(x, 24 - height * 0.5f, 15), Cream, 2.2f, 2);
            canvas.DrawShaded(Box(x - 52, -height - 9, 104, 15, 6), color.Lighten(0.4f), 2.6f, 3);
        }
    }

    /// <summary>A cup between two twigs.</summary>
    public static void Trophy(SKCanvas canvas)
    {
        foreach (int side in (int[])[-1, 1])
        {
            for (int i = 0; i < 6; i++)
            {
                var (sin, cos) = MathF.SinCos(0.5f + i * 0.42f);
                canvas.DrawShaded(Leaf(side * sin * 60, -58 + cos * 56, 27, 9, side > 0 ? -20 - i * 22 : -160 + i * 22), Green, 2.2f, 2);
            }

            canvas.DrawTube(
                Gold,
                8,
                b =>
                {
                    b.MoveTo(side * 28, -94);
                    b.CubicTo(side * 56, -94, side * 50, -58, side * 22, -56);
                }
            );
        }

        canvas.DrawTurnedBody(Gold, 0.24f, 0, 25, 9, 22, 16, 8, 34, 8, 46, 22, 74, 33, 102, 35);
        canvas.DrawOpening(102, 35, 0.24f, Gold.Lighten(0.45f), Gold.Darken(0.2f));
        canvas.DrawShaded(Star(0, -72, 15), Cream, 2, 2);
    }
}
