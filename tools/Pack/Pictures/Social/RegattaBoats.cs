using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>
/// The clubs' boats in the regatta, one for each league: a paper boat, a walnut, a teacup and a gravy boat. They look to the right, and the water is at 0.
/// </summary>
internal static class RegattaBoats
{
    private static readonly SKColor s_Pink = Hearts.Pink;

    /// <summary>The parts of the boats for the leagues D to A, each around its joint: the foot of the mast, the helm, and the tip of the mast.</summary>
    public static IEnumerable<(string Name, Action<SKCanvas> Draw)> Parts()
    {
        (string League, SKColor Flag, Action<SKCanvas> Hull, Action<SKCanvas> Sail, Action<SKCanvas> Crew)[] boats =
        [
            ("D", Calm, PaperHull, PaperSail, RegattaCrew.Snail),
            ("C", Stop, WalnutHull, LeafSail, RegattaCrew.Beetle),
            ("B", Buy, CupHull, NapkinSail, RegattaCrew.Frog),
            ("A", Stop, SauceHull, SilkSails, RegattaCrew.Duckling),
        ];
        foreach (var (league, flag, hull, sail, crew) in boats)
        {
            yield return ($"{league}/hull", hull);
            yield return ($"{league}/sail", sail);
            yield return (
                $"{league}/crew",
                canvas =>
                {
                    canvas.Translate(0, league == "D" ? 0 : -11);
                    crew(canvas);
                }
            );
            yield return ($"{league}/flag", canvas => canvas.DrawShaded(RoundedPolygon(2, 0, -9, -32, 1, 0, 11), flag, 2.4f, 2));
        }

        yield return ("wake", Wake);
    }

    /// <summary>Draws the whole boat of a league, for still pictures.</summary>
    public static void DrawWhole(SKCanvas canvas, string league)
    {
        var parts = Parts().ToDictionary(static part => part.Name, static part => part.Draw);
        foreach (var (part, x, y) in ((string, float, float)[])[("sail", 0, -14), ("crew", -22, -30), ("hull", 0, 0)])
        {
            canvas.DrawTurned(x, y, 0, () => parts[$"{league}/{part}"](canvas));
        }
    }

    private static void Wake(SKCanvas canvas)
    {
        for (int i = 0; i < 3; i++)
        {
            float x = -44 - i * 26;
            float r = 15 - i * 3;
            canvas.DrawOval(x, 5 + i % 2 * 3, r * 1.7f, r * 0.46f, Fill(Foam.Fade(0.85f - i * 0.2f)));
        }

        canvas.DrawOval(4, 7, 66, 9, Fill(Foam.Fade(0.75f)));
        canvas.DrawOval(4, 10, 52, 5, Fill(SeaDeep.Fade(0.3f)));
    }

    private static void PaperHull(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(4, -64, -30, 0, -16, 64, -30, 38, 8, -38, 8), Cream, 2.6f, 4);
        canvas.DrawPath(RoundedPolygon(2, -60, -28, 0, -15, 0, 7, -37, 7), Fill(PaperLine.Fade(0.45f)));
        canvas.DrawLine(0, -15, 0, 6, Line(PaperLine.Darken(0.2f), 2.2f));
        canvas.DrawLine(-46, -14, -30, -10, Line(Calm.Fade(0.8f), 3));
        canvas.DrawLine(-42, -7, -26, -3, Line(Calm.Fade(0.8f), 3));
    }

    private static void PaperSail(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(4, -34, -6, 0, -66, 34, -6, 0, 6), White, 2.6f, 3);
        canvas.DrawPath(RoundedPolygon(2, -31, -6, 0, -62, 0, 4), Fill(PaperLine.Fade(0.5f)));
        canvas.DrawShaded(Star(14, -17, 8), Calm.Lighten(0.2f), 1.4f, 0);
    }

    private static void WalnutHull(SKCanvas canvas)
    {
        var shell = Colors.Rgb(0xC48A52);
        canvas.DrawOval(0, -24, 55, 11, Fill(shell.Darken(0.6f)));
        canvas.DrawOval(0, -23, 49, 7.5f, Fill(shell.Darken(0.38f)));
        using var hull = Shape(b =>
        {
            b.MoveTo(-58, -25);
            b.CubicTo(-58, 16, -20, 18, 0, 16);
            b.CubicTo(24, 18, 56, 12, 60, -27);
            b.CubicTo(36, -12, -34, -12, -58, -25);
            b.Close();
        });
        canvas.DrawShaded(hull, shell, 2.8f, 4);
        canvas.Save();
        canvas.ClipPath(hull, SKClipOperation.Intersect, antialias: true);
        for (int i = -3; i <= 3; i++)
        {
            canvas.DrawArc(
                new SKRect(i * 15 - 10, -30, i * 15 + 12, 24),
                i < 0 ? 90 : -90,
                170,
                useCenter: false,
                Line(shell.Darken(0.3f), 2.6f)
            );
        }

        canvas.Restore();
        canvas.DrawLine(-50, -18, 50, -18, Line(shell.Lighten(0.4f).Fade(0.6f), 3));
    }

    private static void LeafSail(SKCanvas canvas)
    {
        canvas.DrawShaded(Box(-2.6f, -84, 5.2f, 86, 2), Lamp, 2.2f, 1);
        canvas.DrawShaded(Oval(0, -84, 5, 6.5f), Stop, 2, 1);
        using var leaf = Shape(b =>
        {
            b.MoveTo(2, -80);
            b.CubicTo(66, -74, 60, -22, 4, -14);
            b.CubicTo(20, -34, 20, -60, 2, -80);
            b.Close();
        });
        canvas.DrawShaded(leaf, Green.Lighten(0.15f), 2.6f, 4);
        foreach (var (x, y) in ((float, float)[])[(45, -62), (50, -45), (38, -28)])
        {
            canvas.DrawLine(15, -46, x, y, Line(Green.Lighten(0.5f), 2.6f));
        }
    }

    private static void CupHull(SKCanvas canvas)
    {
        canvas.DrawShaded(Oval(-58, -16, 17, 17), White, 2.8f, 3);
        canvas.DrawCircle(-58, -16, 8.5f, Fill(Sea.Lighten(0.5f)));
        canvas.DrawCircle(-58, -16, 8.5f, Line(White.Darken(0.55f).BlendRgb(Plum, 0.2f), 2.4f));
        canvas.DrawShaded(Oval(0, -34, 55, 12), White.BlendRgb(PaperLine, 0.3f), 2.8f, 0);
        canvas.DrawOval(0, -32, 47, 7.6f, Fill(Wood.Lighten(0.1f)));
        using var cup = Shape(b =>
        {
            b.MoveTo(-55, -35);
            b.CubicTo(-52, 4, -32, 17, 0, 17);
            b.CubicTo(32, 17, 52, 4, 55, -35);
            b.CubicTo(40, -21, -40, -21, -55, -35);
            b.Close();
        });
        canvas.DrawShaded(cup, White.BlendRgb(Calm, 0.05f), 2.8f, 5);
        canvas.DrawArc(new SKRect(-54, -50, 54, -16), 22, 136, useCenter: false, Line(Gold, 3.4f));
        foreach (int x in (int[])[-28, 0, 28])
        {
            canvas.DrawShaded(Star(x, x == 0 ? -4 : -9, 9, 0.6f, 5, 0.5f), Calm, 1.4f, 1);
            canvas.DrawCircle(x, x == 0 ? -4 : -9, 2.6f, Fill(Gold));
        }
    }

    private static void NapkinSail(SKCanvas canvas)
    {
        canvas.DrawShaded(Box(-2.8f, -98, 5.6f, 98, 2), Stone, 2.2f, 1);
        using var sail = Shape(b =>
        {
            b.MoveTo(3, -94);
            b.LineTo(58, -84);
            b.CubicTo(70, -58, 64, -36, 54, -20);
            b.LineTo(3, -14);
            b.CubicTo(16, -40, 16, -70, 3, -94);
            b.Close();
        });
        canvas.DrawShaded(sail, Stop.Lighten(0.3f), 2.8f, 4);
        canvas.Save();
        canvas.ClipPath(sail, SKClipOperation.Intersect, antialias: true);
        for (int i = 0; i < 3; i++)
        {
            canvas.DrawLine(18 + i * 17, -110, 18 + i * 17, 0, Line(White.Fade(0.62f), 6));
            canvas.DrawLine(-10, -76 + i * 23, 90, -72 + i * 23, Line(White.Fade(0.62f), 6));
        }

        canvas.Restore();
    }

    private static void SauceHull(SKCanvas canvas)
    {
        using var handle = Shape(b =>
        {
            b.MoveTo(-56, -20);
            b.CubicTo(-96, -34, -92, -66, -66, -58);
            b.CubicTo(-58, -54, -62, -44, -70, -46);
            b.CubicTo(-78, -46, -72, -30, -52, -30);
            b.Close();
        });
        canvas.DrawShaded(handle, Gold.Darken(0.06f), 2.8f, 3);
        canvas.DrawOval(2, -30, 60, 12, Fill(Gold.Darken(0.55f)));
        canvas.DrawOval(2, -29, 54, 8, Fill(Gold.Darken(0.35f)));
        using var hull = Shape(b =>
        {
            b.MoveTo(-62, -32);
            b.CubicTo(-58, 8, -34, 18, 2, 18);
            b.CubicTo(40, 18, 62, -4, 88, -46);
            b.CubicTo(70, -38, 60, -28, 52, -25);
            b.CubicTo(24, -15, -36, -16, -62, -32);
            b.Close();
        });
        canvas.DrawShaded(hull, Gold, 3, 5);
        canvas.DrawArc(new SKRect(-58, -42, 60, -2), 24, 130, useCenter: false, Line(Gold.Lighten(0.6f), 4));
        SKColor[] gems = [Stop, Calm, s_Pink, Title];
        for (int i = 0; i < 4; i++)
        {
            canvas.DrawShaded(Oval(-34 + i * 22, 1 - i % 3 * 1.5f, 6.4f, 6.4f), gems[i], 2, 2);
        }
    }

    private static void SilkSails(SKCanvas canvas)
    {
        canvas.DrawShaded(Box(-3, -118, 6, 118, 3), Wood, 2.2f, 1);
        foreach (var (top, foot, width, color) in ((float, float, float, SKColor)[])[(-66, -16, 62, White), (-108, -70, 46, s_Pink)])
        {
            using var sail = Shape(b =>
            {
                b.MoveTo(-width * 0.5f, top);
                b.LineTo(width * 0.7f, top);
                b.CubicTo(width * 1.06f, top * 0.6f + foot * 0.4f, width, foot - 6, width * 0.78f, foot);
                b.LineTo(-width * 0.52f, foot);
                b.CubicTo(-width * 0.2f, foot - 12, -width * 0.2f, top + 14, -width * 0.5f, top);
                b.Close();
            });
            canvas.DrawShaded(sail, color, 2.8f, 4);
            canvas.Save();
            canvas.ClipPath(sail, SKClipOperation.Intersect, antialias: true);
            for (float x = -width * 0.2f; x < width; x += 22)
            {
                canvas.DrawLine(x, top, x + 8, foot, Line((color == White ? Stop : White).Fade(0.6f), 8));
            }

            canvas.Restore();
            canvas.DrawShaded(Box(-width * 0.58f, top - 4, width * 1.36f, 6, 3), Wood, 2, 1);
        }

        canvas.DrawShaded(Star(22, -40, 13), Gold, 2, 2);
    }
}
