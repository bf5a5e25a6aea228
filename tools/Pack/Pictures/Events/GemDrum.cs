using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The drum that is turned after a purchase of diamonds, in parts around their joints.</summary>
internal static class GemDrum
{
    private const float c_AxleY = -226;
    private const float c_Radius = 172;

    private static readonly SKColor s_Rim = Colors.Rgb(0xF2797E);

    public static readonly Dictionary<string, Action<SKCanvas>> Parts = new()
    {
        ["legs"] = Legs,
        ["wheel"] = Wheel,
        ["gleam"] = Gleam,
        ["crank"] = Crank,
        ["step"] = Step,
    };

    public static void Draw(SKCanvas canvas)
    {
        Legs(canvas);
        foreach (var part in (Action<SKCanvas>[])[Wheel, Gleam])
        {
            canvas.DrawScaled(0, c_AxleY, 1, part);
        }

        canvas.DrawScaled(0, c_AxleY, 1, Crank);
        Step(canvas);
    }

    private static void Legs(SKCanvas canvas)
    {
        canvas.DrawOval(10, 0, 214, 20, Fill(Plum.Fade(0.24f)));
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(
                RoundedPolygon(8, side * 148, -6, side * 192, -6, side * 60, c_AxleY - 26, side * 18, c_AxleY - 26),
                Wood,
                3.2f,
                6
            );
        }
    }

    private static void Wheel(SKCanvas canvas)
    {
        canvas.DrawShaded(Oval(0, 0, c_Radius, c_Radius), s_Rim, 3.6f, 9);
        for (int i = 0; i < 12; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            canvas.DrawShaded(Oval(sin * 156, cos * 156, 8.5f, 8.5f), i % 2 == 0 ? Lamp : Cream, 2, 3);
        }

        using var glass = Oval(0, 0, 138, 138);
        canvas.DrawPath(glass, Line(s_Rim.Darken(0.5f), 7));
        canvas.DrawPath(glass, RadialGradient(0, 0, 138, White, Colors.Rgb(0xD9F1FA), Colors.Rgb(0x9CD3EE)));
        canvas.Save();
        canvas.ClipPath(glass, SKClipOperation.Intersect, antialias: true);
        for (int i = 0; i < 6; i++)
        {
            canvas.DrawTurned(0, 0, i * 60, () => canvas.DrawPath(RoundedPolygon(1, 0, 0, -40, -150, 40, -150), Fill(White.Fade(0.36f))));
        }

        // The content of the drum
        SKColor[] colors = [Gold, Coral, Mint, Lilac, Pink];
        for (int i = 0; i < 13; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            float reach = 34 + i * 7.4f;
            float x = sin * reach;
            float y = cos * reach;
            if (i % 3 == 0)
            {
                Gems.Gem(canvas, x, y, 27, i * 40);
                continue;
            }

            canvas.DrawTurned(
                x,
                y,
                i * 50,
                () =>
                {
                    canvas.DrawShaded(Oval(0, 0, 22, 22), colors[i % 5], 2.4f, 4);
                    canvas.DrawRect(-20, -4, 40, 8, Fill(White.Fade(0.8f)));
                    canvas.DrawOval(-8, -11, 6, 4, Fill(White.Fade(0.75f)));
                }
            );
        }

        canvas.Restore();
    }

    private static void Gleam(SKCanvas canvas)
    {
        canvas.Arc(0, 0, 118, 200, 56, White.Fade(0.72f), 13);
        canvas.Arc(0, 0, 118, 268, 12, White.Fade(0.72f), 13);
        canvas.Arc(0, 0, 124, 30, 70, Plum.Fade(0.1f), 15);
    }

    private static void Crank(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(6, -9, 0, 9, 0, 9, -96, -9, -96), Gold, 2.8f, 4);
        canvas.DrawShaded(Box(-16, -128, 32, 40, 14), Coral.Lighten(0.1f), 2.8f, 5);
        canvas.DrawShaded(Oval(0, 0, 27, 27), Gold, 3, 6);
        canvas.DrawShaded(Star(0, 0, 14), White, 0, 0);
    }

    private static void Step(SKCanvas canvas)
    {
        canvas.DrawShaded(Box(-206, -34, 412, 34, 12), Wood.Lighten(0.14f), 3.2f, 6);
        canvas.DrawShaded(RoundedPolygon(12, -58, -62, 58, -62, 74, -20, -74, -20), s_Rim, 3, 5);
        canvas.DrawShaded(RoundedPolygon(8, -42, -52, 42, -52, 52, -30, -52, -30), SoilDeep, 2, 0);
        for (int i = -3; i <= 3; i++)
        {
            if (Math.Abs(i) > 1)
            {
                canvas.DrawShaded(Star(i * 52, -17, 9), Cream, 1.8f, 2);
            }
        }
    }
}
