using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The emoticons of things with faces for the chat. Each is about 120 high around (0, 0).</summary>
internal static class IslandMoods
{
    private const string c_EmojiPrefix = "Emoji/8102";

    private static readonly Action<SKCanvas>[] s_All =
    [
        Listening,
        Sideways,
        Snail,
        Tea,
        Cupcake,
        GoodNight,
        Raining,
        Clover,
        Working,
        Patience,
        Leaving,
        Letter,
    ];

    public static Album Album =>
        Album.Of(
            "islandmoods",
            [],
            s_All
                .Select(static (draw, i) => Sticker($"{c_EmojiPrefix}{i + 1:00}", 1, draw))
                .Append(Sticker("Chat/EmojiGroup/Island", 0.8f, Listening))
        );

    public static void Listening(SKCanvas canvas)
    {
        for (int i = 0; i < 2; i++)
        {
            float r = 46 + i * 17;
            Sign(canvas, Calm, b => b.AddArc(new SKRect(-r, 6 - r, r, 6 + r), 156, 48));
        }

        canvas.DrawScaled(14, 0, 1, Conch);
    }

    public static void Conch(SKCanvas canvas)
    {
        canvas.DrawTurned(
            4,
            4,
            20,
            () =>
            {
                foreach (var (y, half, light) in ((float, float, float)[])[(-50, 11, 0.4f), (-35, 22, 0.24f), (-14, 34, 0.12f)])
                {
                    canvas.DrawShaded(Oval(0, y, half, half * 0.66f), Pink.Lighten(light), 2.6f, 4);
                }

                canvas.DrawShaded(OvalUnion(0, 18, 44, 34, -8, 34, 26, 24), Pink, 2.8f, 6);
                canvas.Arc(6, 14, 38, 286, 60, White.Fade(0.6f), 5);
                canvas.DrawShaded(Leaf(-32, 40, 58, 15, -24), Cream, 2.2f, 2);
            }
        );
        Face(canvas, -2, 12, 1, Eyes.Shut);
    }

    public static void Sideways(SKCanvas canvas)
    {
        canvas.DrawScaled(0, 42, 1.5f, PoolThings.Crab);
        foreach (int side in (int[])[-1, 1])
        {
            Sign(
                canvas,
                Gold,
                b =>
                {
                    b.MoveTo(side * 28, -50);
                    b.LineTo(side * 62, -50);
                    b.MoveTo(side * 52, -60);
                    b.LineTo(side * 63, -50);
                    b.LineTo(side * 52, -40);
                }
            );
        }
    }

    /// <summary>A snail with a knapsack.</summary>
    public static void Snail(SKCanvas canvas)
    {
        var skin = Colors.Rgb(0xF6D9A6);
        foreach (int x in (int[])[-48, -28])
        {
            canvas.DrawLine(x + 4, -10, x, -42, Line(skin.Darken(0.55f), 9));
            canvas.DrawLine(x + 4, -10, x, -42, Line(skin, 5));
            canvas.DrawShaded(Oval(x, -44, 9, 9), White, 2.2f, 2);
            canvas.DrawCircle(x - 2, -43, 4.4f, Fill(Ink));
        }

        canvas.DrawShaded(RoundedPolygon(18, -66, 8, -52, -20, -20, -20, -8, 16, 74, 30, 70, 46, -50, 46), skin, 2.8f, 5);
        canvas.DrawOval(-48, 18, 7, 5, Fill(Coral.Fade(0.5f)));
        canvas.Arc(-44, 8, 8, 30, 120, Ink, 3);
        canvas.DrawShaded(Oval(18, 0, 40, 38), Coral, 2.8f, 6);
        using var spiral = Shape(b =>
        {
            for (int i = 0; i <= 44; i++)
            {
                var (sin, cos) = MathF.SinCos(i * 0.27f);
                var at = new SKPoint(18 + cos * (29 - i * 0.6f), sin * (27 - i * 0.56f));
                if (i == 0)
                {
                    b.MoveTo(at);
                }
                else
                {
                    b.LineTo(at);
                }
            }
        });
        canvas.DrawPath(spiral, Line(Cream, 5));
        canvas.DrawTurned(
            38,
            -38,
            18,
            () =>
            {
                canvas.DrawShaded(Oval(0, 0, 16, 14), Blue, 2.4f, 3);
                canvas.DrawShaded(RoundedPolygon(3, -6, -11, 6, -11, 13, -22, -13, -22), Blue.Lighten(0.2f), 2, 2);
            }
        );
    }

    public static void Tea(SKCanvas canvas)
    {
        canvas.DrawShaded(Oval(0, 50, 58, 10), Blue.Lighten(0.35f), 2.4f, 3);
        canvas.DrawTube(
            Blue.Lighten(0.1f),
            10,
            static b =>
            {
                b.MoveTo(38, 0);
                b.CubicTo(72, -6, 66, 34, 32, 28);
            }
        );
        canvas.DrawScaled(
            0,
            48,
            1,
            static cup =>
            {
                cup.DrawTurnedBody(Blue.Lighten(0.1f), 0.2f, 0, 26, 20, 41, 58, 45);
                cup.DrawOpening(58, 45, 0.2f, Blue.Lighten(0.45f), Colors.Rgb(0xD98E4A));
            }
        );
        Face(canvas, 0, 24, 1, Eyes.Open);
        // Steam in the shape of a question mark
        Sign(
            canvas,
            Cream,
            static b =>
            {
                b.MoveTo(-13, -46);
                b.CubicTo(-13, -72, 18, -70, 15, -50);
                b.CubicTo(13, -40, 2, -40, 2, -29);
            }
        );
        canvas.DrawCircle(2, -17, 5.6f, Fill(Ink));
        canvas.DrawCircle(2, -17, 3.2f, Fill(Cream));
    }

    public static void Cupcake(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(7, -42, 8, 42, 8, 31, 56, -31, 56), Gold, 2.8f, 4);
        for (int i = -2; i <= 2; i++)
        {
            canvas.DrawLine(i * 16, 12, i * 12.5f, 52, Line(Gold.Darken(0.2f), 3));
        }

        canvas.DrawShaded(OvalUnion(-26, 2, 28, 18, 26, 2, 28, 18, 0, -14, 36, 24, 0, -30, 22, 17), Pink, 2.8f, 6);
        foreach (var (x, y, color) in ((float, float, SKColor)[])[(-36, -2, Blue), (30, -14, Gold), (-18, -26, Mint), (40, 6, Mint)])
        {
            canvas.DrawTurned(x, y, x * 2, () => canvas.DrawLine(-3, 0, 3, 0, Line(color, 4)));
        }

        canvas.DrawShaded(Hearts.Shape(0, -51, 17), Stop, 2.6f, 4);
        Face(canvas, 0, 0, 0.95f, Eyes.Happy);
    }

    public static void GoodNight(SKCanvas canvas)
    {
        Crescent(canvas);
        canvas.DrawScaled(18, 8, 1.2f, static sign => Souvenirs.Snore(sign, 0, 0));
        canvas.DrawShaded(Star(44, 34, 12, 0.5f), Gold, 2, 2);
    }

    /// <summary>A moon in a nightcap.</summary>
    public static void Crescent(SKCanvas canvas)
    {
        using var whole = Oval(-6, 6, 52, 52);
        using var bite = Oval(26, -8, 42, 42);
        using var moon = whole.Op(bite, SKPathOp.Difference);
        canvas.DrawShaded(moon, Lamp.Lighten(0.2f), 2.8f, 6);
        canvas.Arc(-32, 8, 6.4f, 20, 140, Ink.Darken(0.2f), 3.4f);
        canvas.DrawOval(-30, 26, 7, 4.6f, Fill(Stop.Fade(0.42f)));
        canvas.Arc(-18, 22, 6, 10, 130, Ink.Darken(0.2f), 3.2f);
        canvas.DrawTurned(
            -26,
            -34,
            -24,
            () =>
            {
                canvas.DrawShaded(RoundedPolygon(9, -28, 2, 26, 2, 16, -30, -34, -34), Blue, 2.6f, 4);
                canvas.DrawShaded(Oval(-37, -32, 10, 10), White, 2.4f, 3);
                canvas.DrawShaded(Box(-33, -4, 64, 14, 7), White, 2.4f, 3);
            }
        );
    }

    public static void Raining(SKCanvas canvas)
    {
        canvas.DrawScaled(2, 52, 0.94f, PoolThings.Umbrella);
        Face(canvas, -8, -24, 0.86f, Eyes.Open);
        foreach (var (x, y) in ((float, float)[])[(-62, 26), (-34, 44), (44, 44), (66, 18)])
        {
            canvas.DrawShaded(RoundedPolygon(4, x, y - 14, x + 8, y + 2, x, y + 9, x - 8, y + 2), Calm, 2, 2);
        }
    }

    public static void Clover(SKCanvas canvas)
    {
        canvas.DrawTube(
            Green.Darken(0.08f),
            9,
            static b =>
            {
                b.MoveTo(4, 10);
                b.CubicTo(10, 34, -4, 40, 14, 60);
            }
        );
        for (int i = 0; i < 4; i++)
        {
            canvas.DrawTurned(
                0,
                -10,
                i * 90 + 45,
                () => canvas.DrawShaded(Hearts.Shape(0, -26, 25), Green.Lighten(0.08f + i % 2 * 0.1f), 2.6f, 5)
            );
        }

        canvas.DrawCircle(0, -10, 24, Fill(Green.Lighten(0.16f)));
        Face(canvas, 0, -10, 0.95f, Eyes.Wink);
    }

    public static void Working(SKCanvas canvas)
    {
        canvas.DrawTurned(
            -2,
            8,
            28,
            () =>
            {
                canvas.DrawShaded(Box(-9, -20, 18, 74, 8), Wood.Lighten(0.1f), 2.8f, 4);
                canvas.DrawShaded(RoundedPolygon(9, -50, -54, 34, -54, 44, -44, 44, -22, 34, -12, -50, -12), Colors.Rgb(0xB9C6DA), 2.8f, 6);
                canvas.DrawShaded(Box(-56, -58, 18, 50, 7), Colors.Rgb(0xB9C6DA).Lighten(0.2f), 2.6f, 3);
                Face(canvas, -1, -33, 0.9f, Eyes.Open);
            }
        );
        foreach (var (x, y, size) in ((float, float, float)[])[(-58, 20, 13), (-38, 44, 9), (-64, 48, 7)])
        {
            canvas.DrawShaded(Star(x, y, size, 0.5f), Gold, 2, 2);
        }
    }

    /// <summary>A fishing float with closed eyes.</summary>
    public static void Patience(SKCanvas canvas)
    {
        canvas.DrawTube(
            Wood.Lighten(0.1f),
            7,
            static b =>
            {
                b.MoveTo(64, 46);
                b.CubicTo(62, -10, 40, -48, 6, -60);
            }
        );
        canvas.DrawLine(6, -60, 0, -34, Line(Ink, 2.6f));
        canvas.DrawShaded(Box(-4, -42, 8, 18, 4), Gold, 2.2f, 2);
        using var ball = Oval(0, 6, 36, 34);
        canvas.DrawShaded(ball, White, 2.8f, 5);
        canvas.Save();
        canvas.ClipPath(ball, SKClipOperation.Intersect, antialias: true);
        canvas.DrawRect(-40, -34, 80, 34, VerticalGradient(new SKRect(0, -30, 0, 0), Stop.Lighten(0.2f), Stop));
        canvas.Restore();
        Face(canvas, 0, 10, 0.95f, Eyes.Shut);
        canvas.DrawShaded(OvalUnion(0, 44, 62, 12, -30, 40, 26, 9, 34, 40, 24, 9), Calm, 2.4f, 3);
        canvas.DrawLine(-34, 44, -6, 44, Line(White.Fade(0.8f), 3.4f));
    }

    public static void Leaving(SKCanvas canvas) => canvas.DrawScaled(10, 56, 1.02f, PoolThings.Kite);

    /// <summary>A sealed letter.</summary>
    public static void Letter(SKCanvas canvas)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(OvalUnion(side * 62, -10, 17, 9, side * 58, 2, 14, 8, side * 54, -20, 15, 9), White, 2.4f, 3);
        }

        canvas.DrawShaded(Box(-50, -30, 100, 72, 9), Cream, 2.8f, 5);
        canvas.DrawPath(
            Shape(static b =>
            {
                b.MoveTo(-46, 37);
                b.LineTo(-14, 8);
                b.MoveTo(46, 37);
                b.LineTo(14, 8);
            }),
            Line(PaperLine.Darken(0.12f), 3.4f)
        );
        canvas.DrawShaded(RoundedPolygon(9, -50, -30, 50, -30, 0, 16), PaperDeep, 2.6f, 4);
        canvas.DrawShaded(Hearts.Shape(0, 4, 22), Stop, 2.6f, 4);
        Face(canvas, 0, 0, 0.56f, Eyes.Open);
    }

    private enum Eyes
    {
        Open,
        Shut,
        Happy,
        Wink,
    }

    private static void Face(SKCanvas canvas, float x, float y, float size, Eyes eyes) =>
        canvas.DrawScaled(
            x,
            y,
            size,
            face =>
            {
                foreach (int side in (int[])[-1, 1])
                {
                    if (eyes == Eyes.Open || eyes == Eyes.Wink && side < 0)
                    {
                        face.DrawOval(side * 15, -3, 4.8f, 6.2f, Fill(Ink.Darken(0.2f)));
                        face.DrawCircle(side * 15 - 1.6f, -5.4f, 1.9f, Fill(White));
                    }
                    else
                    {
                        face.Arc(side * 15, eyes == Eyes.Shut ? -6 : 0, 6.4f, eyes == Eyes.Shut ? 20 : 200, 140, Ink.Darken(0.2f), 3.4f);
                    }

                    face.DrawOval(side * 25, 7, 6, 4, Fill(Stop.Fade(0.42f)));
                }

                face.Arc(0, 3, 6, 15, 150, Ink.Darken(0.2f), 3.2f);
            }
        );

    private static void Sign(SKCanvas canvas, SKColor color, Action<SKPathBuilder> way)
    {
        using var sign = Shape(way);
        canvas.DrawPath(sign, Line(Ink, 9));
        canvas.DrawPath(sign, Line(color, 4.6f));
    }

    private static Picture Sticker(string name, float size, Action<SKCanvas> draw) =>
        new(name, UiPictures.Area, canvas => UiPictures.Sticker(canvas, sticker => sticker.DrawScaled(0, 0, size, draw)));
}
