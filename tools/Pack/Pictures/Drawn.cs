using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Drawn replacements for emoji that look flat at a large size, 60 high around (0, 0). Recipes name them like emoji.</summary>
internal static class Drawn
{
    private static readonly SKColor s_Red = Colors.Rgb(0xF58A7E);
    private static readonly SKColor s_Water = Colors.Rgb(0x62C4E6);
    private static readonly SKColor s_Orange = Colors.Rgb(0xF7A54B);

    public static readonly Dictionary<string, Action<SKCanvas>> All = new()
    {
        ["🛒"] = MarketCart,
        ["📊"] = Tally,
        ["🎬"] = PuppetStage,
        ["👀"] = Eyes,
        ["🐟"] = Carp,
        ["🌊"] = Wave,
        ["🎮"] = GameCase,
        ["🦾"] = BrassArm,
        ["🎒"] = Satchel,
        ["💍"] = GoldRing,
        ["🦤"] = FeatherFan,
        ["Mallet"] = Mallet,
        ["Tack"] = Tack,
        ["Boulder"] = Boulder,
        ["Night"] = Night,
        ["Firefly"] = Firefly,
        ["Tile"] = Tile,
    };

    // Unlike hammers and picks, it has a pale head with two faces.
    private static void Mallet(SKCanvas canvas) =>
        canvas.DrawTurned(
            0,
            0,
            -24,
            () =>
            {
                canvas.DrawShaded(Box(-4.5f, -8, 9, 38, 4), Wood, 2.2f, 2);
                canvas.DrawShaded(Box(-25, -28, 50, 25, 6), s_Red.Lighten(0.25f), 2.2f, 3);
                foreach (float x in (ReadOnlySpan<float>)[-17, 12])
                {
                    canvas.DrawRect(x, -26, 5, 21, Fill(Cream));
                }
            }
        );

    // A drawing pin that lies on its head.
    private static void Tack(SKCanvas canvas)
    {
        canvas.DrawShaded(Oval(0, 17, 27, 11), s_Water.Lighten(0.1f), 2.2f, 3);
        canvas.DrawOval(0, 15, 13, 5, Fill(s_Water.Lighten(0.45f)));
        canvas.DrawShaded(RoundedPolygon(3, 0, -32, 5, 14, -5, 14), Stone.Lighten(0.25f), 2.2f, 2);
    }

    // Pale, so that at night it isn't taken for a hole.
    private static void Boulder(SKCanvas canvas)
    {
        var stone = Stone.Darken(0.1f);
        canvas.DrawShaded(RoundedPolygon(5, -29, 22, -26, 2, -11, -19, 9, -22, 26, -3, 30, 22), stone, 2.2f, 4);
        canvas.DrawPath(RoundedPolygon(2, -25, 2, -11, -18, 8, -20, 1, -3, -14, 6), Fill(White.Fade(0.45f)));
        canvas.DrawPath(RoundedPolygon(2, 1, -3, 25, -2, 28, 20, 10, 20), Fill(stone.Darken(0.3f).Fade(0.5f)));
    }

    // One of the island's, 60 wide. Those that share an edge touch.
    private static void Tile(SKCanvas canvas)
    {
        canvas.Scale(30 / MapPictures.HalfWidth);
        canvas.DrawPath(MapPictures.Diamond(0, 0, 0, 1), Fill(GrassB.Darken(0.15f)));
        canvas.DrawPath(MapPictures.Diamond(0, 0, -9, 3), Fill(GrassA));
    }

    // Seen from above, with the light at its end.
    private static void Firefly(SKCanvas canvas) =>
        canvas.DrawTurned(
            0,
            0,
            24,
            () =>
            {
                foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                {
                    canvas.DrawLine(side * 3, -22, side * 9, -30, Line(Ink.Darken(0.2f), 2.6f));
                    canvas.DrawShaded(Leaf(side * 4, -8, 32, 17, side > 0 ? 28 : 152), s_Water.Lighten(0.62f), 2, 2);
                }

                canvas.DrawShaded(Oval(0, 12, 12, 18), Gold.Lighten(0.2f), 2.2f, 3);
                canvas.DrawOval(0, 15, 6, 9, Fill(White.Fade(0.5f)));
                canvas.DrawShaded(Oval(0, -5, 10, 10), Ink, 2, 2);
                canvas.DrawShaded(Oval(0, -17, 9, 8), Stop, 2, 2);
                canvas.DrawCircle(-4, -19, 2.2f, Fill(White));
                canvas.DrawCircle(4, -19, 2.2f, Fill(White));
            }
        );

    // A round piece of the night sky with a falling star.
    private static void Night(SKCanvas canvas)
    {
        canvas.DrawShaded(Oval(0, 0, 28, 28), Dusk.Darken(0.3f), 2.2f, 3);
        foreach (var (x, y) in ((int, int)[])[(-14, -13), (-19, 3), (13, 15), (2, 20), (-4, -21)])
        {
            canvas.DrawCircle(x, y, 1.7f, Fill(Cream));
        }

        canvas.DrawPath(RoundedPolygon(1, 21, -19, 3, 10, -9, -2), Fill(Lamp.Fade(0.7f)));
        canvas.DrawShaded(Star(-5, 6, 14), Gold, 1.6f, 2);
    }

    // Five feathers, spread from a handle.
    private static void FeatherFan(SKCanvas canvas)
    {
        foreach (float turn in (ReadOnlySpan<float>)[-62, 62, -31, 31, 0])
        {
            canvas.Save();
            canvas.RotateDegrees(turn, 0, 17);
            canvas.DrawShaded(Oval(0, -8, 8.5f, 20), turn % 62 == 0 ? s_Water : s_Orange.Lighten(0.15f), 2, 2);
            canvas.DrawShaded(Oval(0, -17, 4, 5.5f), turn % 62 == 0 ? Gold : s_Red, 1.4f, 1);
            canvas.DrawLine(0, -10, 0, 12, Line(Cream, 1.8f));
            canvas.Restore();
        }

        canvas.DrawShaded(Box(-4.5f, 13, 9, 16, 4), Wood, 2, 2);
    }

    // A ring of gold with a stone.
    private static void GoldRing(SKCanvas canvas)
    {
        canvas.DrawOval(0, 9, 18, 18, Line(Gold.Darken(0.5f), 11));
        canvas.DrawOval(0, 9, 18, 18, Line(Gold, 7.5f));
        canvas.DrawArc(new SKRect(-19.5f, -10.5f, 19.5f, 28.5f), 150, 70, useCenter: false, Line(Gold.Lighten(0.65f), 2.4f));
        canvas.DrawShaded(RoundedPolygon(1.5f, -12, -26, 12, -26, 17, -18, 0, -4, -17, -18), s_Water.Lighten(0.35f), 2, 2);
        canvas.DrawPath(RoundedPolygon(0.5f, -7, -18, 7, -18, 0, -5), Fill(White.Fade(0.55f)));
        canvas.DrawLine(-16, -18, 16, -18, Line(s_Water.Darken(0.2f), 1.4f));
    }

    // A cart with two wheels, an awning and vegetables.
    private static void MarketCart(SKCanvas canvas)
    {
        foreach (float x in (ReadOnlySpan<float>)[-21, 18])
        {
            canvas.DrawShaded(Box(x, -18, 4, 26, 1), Wood.Darken(0.1f), 1.6f, 1);
        }

        canvas.DrawShaded(Oval(-10, -1, 7, 7), s_Red, 1.6f, 2);
        canvas.DrawShaded(Oval(1, -2, 7.5f, 7), Green.Lighten(0.15f), 1.6f, 2);
        canvas.DrawShaded(Oval(11, -1, 6.5f, 7), s_Orange, 1.6f, 2);
        canvas.DrawShaded(RoundedPolygon(4, -26, 2, 26, 2, 22, 19, -22, 19), Wood, 2, 3);
        canvas.DrawLine(-22, 10.5f, 22, 10.5f, Line(Wood.Darken(0.28f), 1.8f));
        canvas.DrawShaded(Box(22, 3, 9, 4, 2), Wood.Darken(0.1f), 1.6f, 1);
        foreach (float x in (ReadOnlySpan<float>)[-13, 13])
        {
            canvas.DrawShaded(Oval(x, 21, 8, 8), Wood.Lighten(0.2f), 2, 2);
            canvas.DrawCircle(x, 21, 2.6f, Fill(Wood.Darken(0.5f)));
        }

        canvas.DrawShaded(RoundedPolygon(4, -21, -29, 21, -29, 28, -14, -28, -14), Cream, 2, 0);
        for (int i = 0; i < 5; i++)
        {
            float top = -21 + i * 8.4f;
            float foot = -28 + i * 11.2f;
            var color = i % 2 == 0 ? s_Red : Cream;
            canvas.DrawPath(RoundedPolygon(0.5f, top, -28.2f, top + 8.4f, -28.2f, foot + 11.2f, -14, foot, -14), Fill(color));
            canvas.DrawShaded(RoundedPolygon(5, foot, -15, foot + 11.2f, -15, foot + 11.2f, -8, foot, -8), color, 1.4f, 1.5f);
        }
    }

    // A slate with a bar chart.
    private static void Tally(SKCanvas canvas)
    {
        canvas.DrawShaded(Box(-29, -25, 58, 50, 7), Wood.Lighten(0.08f), 2.2f, 3);
        canvas.DrawRoundRect(-23, -19, 46, 38, 3, 3, Fill(Title.Darken(0.35f)));
        int i = 0;
        foreach (var (color, height) in ((SKColor, float)[])[(s_Red, 13), (Gold, 22), (Green.Lighten(0.2f), 30)])
        {
            canvas.DrawShaded(Box(-18 + i * 13, 15 - height, 10, height, 3), color, 1.6f, 2);
            i++;
        }
    }

    // A puppet stage with an open curtain and a star.
    private static void PuppetStage(SKCanvas canvas)
    {
        canvas.DrawShaded(Box(-27, -20, 54, 44, 4), Title.Darken(0.25f), 2, 2);
        canvas.DrawCircle(0, 4, 19, RadialGradient(0, 4, 19, Lamp.Fade(0.9f), Lamp.Fade(0)));
        canvas.DrawShaded(Star(0, 5, 11), Gold, 1.8f, 2);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            canvas.DrawShaded(RoundedPolygon(6, side * 28, -18, side * 5, -18, side * 14, 2, side * 17, 22, side * 28, 22), s_Red, 2, 3);
            canvas.DrawLine(side * 21, -12, side * 22, 18, Line(s_Red.Darken(0.22f), 2));
        }

        canvas.DrawShaded(Box(-31, 19, 62, 9, 4), Wood, 2, 2);
        canvas.DrawShaded(RoundedPolygon(5, -31, -28, 31, -28, 31, -13, 16, -9, 0, -15, -16, -9, -31, -13), s_Red.Darken(0.08f), 2, 3);
        canvas.DrawLine(-26, -23, 26, -23, Line(Gold, 2.6f));
    }

    // A pair of eyes that look to the side.
    private static void Eyes(SKCanvas canvas)
    {
        foreach (float x in (ReadOnlySpan<float>)[-14, 14])
        {
            canvas.DrawShaded(Oval(x, 0, 14, 18), Cream.Lighten(0.5f), 2.2f, 2);
            canvas.DrawOval(x + 3, 3, 8.5f, 11.5f, Fill(Ink.Darken(0.35f)));
            canvas.DrawOval(x + 3, 8, 5.5f, 5, Fill(Wood));
            canvas.DrawCircle(x, -3, 3.6f, Fill(White));
            canvas.DrawCircle(x + 6, 7, 1.7f, Fill(White));
        }
    }

    private static void Carp(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(5, 13, 0, 31, -15, 26, 1, 30, 16), s_Orange, 2, 2);
        canvas.DrawShaded(RoundedPolygon(5, -10, -13, 8, -24, 13, -10), s_Orange, 2, 2);
        using var body = Shape(static b =>
        {
            b.MoveTo(-30, 2);
            b.CubicTo(-24, -20, 4, -21, 20, -2);
            b.CubicTo(6, 20, -22, 20, -30, 2);
            b.Close();
        });
        canvas.DrawShaded(body, Cream.Lighten(0.4f), 2.2f, 3);
        canvas.Save();
        canvas.ClipPath(body, antialias: true);
        canvas.DrawOval(-1, -13, 11, 10, Fill(s_Orange));
        canvas.DrawOval(15, 4, 9, 9, Fill(s_Orange));
        canvas.DrawOval(-27, -6, 9, 7, Fill(s_Orange));
        canvas.Restore();
        canvas.DrawPath(body, Line(s_Orange.Darken(0.5f), 2.2f));
        canvas.DrawShaded(RoundedPolygon(4, -5, 6, 9, 9, 0, 17), s_Orange.Lighten(0.15f), 1.8f, 1);
        canvas.DrawOval(-17, -2, 3.4f, 4.2f, Fill(Ink.Darken(0.4f)));
        canvas.DrawCircle(-18, -3.6f, 1.3f, Fill(White));
        canvas.DrawOval(-15, 6, 3.4f, 2, Fill(s_Red.Fade(0.7f)));
        canvas.Arc(-25, 3, 3.4f, 20, 90, Ink, 1.6f);
    }

    private static void Wave(SKCanvas canvas)
    {
        canvas.DrawShaded(
            Shape(static b =>
            {
                b.MoveTo(-30, 24);
                b.CubicTo(-28, -12, -8, -32, 14, -27);
                b.CubicTo(28, -23, 31, -8, 21, -1);
                b.CubicTo(20, -10, 10, -13, 4, -7);
                b.CubicTo(-4, 2, 6, 16, 30, 15);
                b.LineTo(30, 24);
                b.Close();
            }),
            s_Water,
            2.4f,
            5
        );
        canvas.Arc(10, 8, 27, 172, 74, Foam, 3.4f);
        canvas.Arc(12, 8, 19, 168, 60, s_Water.Lighten(0.45f), 3);
        canvas.DrawShaded(OvalUnion(8, -27, 9, 7, 19, -23, 9, 8, 25, -13, 8, 8, 21, -3, 6, 6), Foam.Lighten(0.5f), 1.8f, 2);
        canvas.DrawShaded(OvalUnion(-26, 24, 9, 6, -12, 26, 10, 6, 3, 25, 10, 6, 18, 25, 11, 6, 27, 24, 6, 5), Foam.Lighten(0.5f), 1.8f, 2);
        canvas.DrawShaded(Oval(-19, -18, 3.6f, 4), s_Water.Lighten(0.3f), 1.4f, 1);
    }

    private static void Satchel(SKCanvas canvas)
    {
        canvas.Arc(0, -20, 8, 180, 180, Wood.Darken(0.3f), 5);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            canvas.DrawShaded(Box(side * 22 - 6, 2, 12, 21, 5), s_Red.Darken(0.16f), 2, 2);
        }

        canvas.DrawShaded(Box(-21, -20, 42, 47, 14), s_Red, 2.4f, 4);
        canvas.DrawShaded(RoundedPolygon(9, -20, -20, 20, -20, 20, 0, 0, 8, -20, 0), s_Red.Lighten(0.22f), 2.2f, 3);
        canvas.DrawShaded(Box(-14, 11, 28, 13, 5), s_Red.Lighten(0.12f), 2, 2);
        canvas.DrawShaded(Box(-3.5f, -6, 7, 15, 2.5f), Wood, 1.8f, 1);
        canvas.DrawShaded(Box(-5, 0, 10, 8, 3), Gold, 1.8f, 2);
        canvas.DrawPath(Star(0, 17.5f, 4), Fill(Gold));
    }

    // A brass arm with a white glove, which waves.
    private static void BrassArm(SKCanvas canvas)
    {
        var brass = Colors.Rgb(0xEDB84E);
        canvas.DrawShaded(Box(0, 17, 29, 11, 5), Title.Lighten(0.1f), 2.2f, 3);
        canvas.DrawTurned(14, 14, 203, () => canvas.DrawShaded(Box(-6, -7, 42, 14, 7), brass, 2.2f, 3));
        canvas.DrawTurned(-14, 2, -48, () => canvas.DrawShaded(Box(-6, -6, 36, 12, 6), brass.Lighten(0.2f), 2.2f, 3));
        foreach (var (x, y) in ((float, float)[])[(14, 14), (-14, 2)])
        {
            canvas.DrawShaded(Oval(x, y, 8.5f, 8.5f), brass.Darken(0.08f), 2, 2);
            canvas.DrawCircle(x, y, 2.8f, Fill(brass.Darken(0.5f)));
        }

        canvas.DrawTurned(
            7,
            -17,
            30,
            () =>
            {
                canvas.DrawShaded(Oval(12, -2, 4.5f, 3.6f), Cream.Lighten(0.6f), 1.6f, 1);
                for (int finger = -1; finger <= 1; finger++)
                {
                    canvas.DrawShaded(Oval(finger * 6.6f, -11, 3.8f, 6), Cream.Lighten(0.6f), 1.6f, 1);
                }

                canvas.DrawShaded(Box(-10.5f, -9, 21, 15, 7), Cream.Lighten(0.5f), 2, 2);
                canvas.DrawShaded(Box(-9, 4, 18, 5.5f, 2.5f), s_Red, 1.8f, 1);
            }
        );
    }

    private static void GameCase(SKCanvas canvas)
    {
        canvas.DrawShaded(OvalUnion(-16, 3, 15, 18, 16, 3, 15, 18, 0, -3, 22, 14), Title.Lighten(0.12f), 2.4f, 4);
        canvas.DrawShaded(Box(-8, -13, 16, 11, 3), Cream, 1.6f, 1);
        canvas.DrawPath(Star(0, -7.5f, 4.4f), Fill(Gold));
        canvas.DrawShaded(Box(-22.5f, -3, 15, 5, 2), Cream, 1.6f, 0);
        canvas.DrawShaded(Box(-17.5f, -8, 5, 15, 2), Cream, 1.6f, 0);
        canvas.DrawRect(-21, -2, 12, 3, Fill(Cream));
        foreach (
            var (x, y, color) in ((float, float, SKColor)[])
                [(15, -7, s_Red), (21, -0.5f, Gold), (9, -0.5f, s_Water), (15, 6, Green.Lighten(0.2f))]
        )
        {
            canvas.DrawShaded(Oval(x, y, 3.8f, 3.8f), color, 1.4f, 1);
        }
    }
}
