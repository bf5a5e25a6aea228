using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Paper lanterns for wishes: plain, with a face, leaves, blossoms or stars. They hang from (0, 0) and are 440 long.</summary>
internal static class Lanterns
{
    private static readonly SKColor[] s_Colors = [Stop, Colors.Rgb(0xFFA94D), Go, Colors.Rgb(0xFF8FB0), Buy];

    public static int Count => s_Colors.Length;

    public static void Draw(SKCanvas canvas, int kind)
    {
        var color = s_Colors[kind];
        foreach (int x in (int[])[-22, 0, 22])
        {
            canvas.DrawLine(x, 352, x * 1.2f, 424 - Math.Abs(x), Line(color.Darken(0.45f), 9));
            canvas.DrawLine(x, 352, x * 1.2f, 424 - Math.Abs(x), Line(Gold, 5));
        }

        canvas.Arc(0, 22, 15, 140, 260, Gold.Darken(0.35f), 7);
        canvas.DrawShaded(Box(-50, 326, 100, 32, 11), Wood.Darken(0.2f), 4, 4);
        using var body = OvalUnion(0, 190, 138, 142, 0, 150, 118, 104, 0, 232, 118, 104);
        canvas.DrawShaded(body, color, 5, 9);
        canvas.Save();
        canvas.ClipPath(body, antialias: true);
        canvas.DrawPath(body, RadialGradient(0, 220, 150, Lamp.Lighten(0.75f), Lamp.Fade(0.75f), color.Fade(0)));
        for (int i = -3; i <= 3; i++)
        {
            float y = 192 + i * 42;
            float sag = 11 + i * 4;
            canvas.DrawPath(
                Shape(b =>
                {
                    b.MoveTo(-150, y - sag);
                    b.QuadTo(0, y + sag, 150, y - sag);
                }),
                Line(color.Darken(0.24f).Fade(0.5f), 4)
            );
        }

        canvas.DrawOval(-66, 112, 34, 22, Fill(White.Fade(0.45f)));
        canvas.Restore();
        canvas.DrawShaded(Box(-58, 36, 116, 34, 12), Wood.Darken(0.2f), 4, 4);
        Dress(canvas, kind);
    }

    /// <summary>A lantern on its stand, as an item of the board. The foot is at (0, 0).</summary>
    public static void OnHook(SKCanvas canvas, int kind)
    {
        canvas.DrawShaded(Oval(0, 2, 30 + kind * 3, 12 + kind), Stone.Lighten(0.2f), 2, 3);
        canvas.DrawTube(
            Wood,
            6,
            b =>
            {
                b.MoveTo(0, 0);
                b.LineTo(0, -98);
            }
        );
        float size = 0.19f + kind * 0.013f;
        canvas.DrawCircle(0, -58, 58, RadialGradient(0, -58, 58, Lamp.Fade(0.7f), Lamp.Fade(0)));
        canvas.DrawScaled(0, -8 - 440 * size, size, lantern => Draw(lantern, kind));
    }

    private static void Dress(SKCanvas canvas, int kind)
    {
        switch (kind)
        {
            case 1:
                foreach (int side in (int[])[-1, 1])
                {
                    canvas.DrawOval(side * 46, 176, 13, 18, Fill(Ink));
                    canvas.DrawCircle(side * 46 - 4, 170, 5, Fill(White));
                    canvas.DrawOval(side * 78, 214, 17, 10, Fill(Stop.Fade(0.5f)));
                }

                canvas.Arc(0, 206, 26, 20, 140, Ink, 8);
                break;
            case 2:
                for (int i = 0; i < 7; i++)
                {
                    canvas.DrawShaded(Leaf(-104 + i * 34, 300 - i % 2 * 20, 78, 15, -120 + i * 20), Green, 3, 3);
                }

                break;
            case 3:
                foreach (
                    var (x, y, r) in ((float, float, float)[])
                        [(-92, 284, 50), (-8, 316, 40), (84, 280, 56), (112, 208, 30), (-122, 218, 27)]
                )
                {
                    canvas.DrawShaded(Star(x, y, r, 0.62f, 5, 0.42f), Colors.Rgb(0xFFC3D6), 3.5f, 4);
                    canvas.DrawShaded(Oval(x, y, r * 0.2f, r * 0.2f), Gold, 2, 1);
                }

                break;
            case 4:
                foreach (
                    var (x, y, r) in ((float, float, float)[])[(0, 196, 52), (-82, 262, 25), (80, 132, 27), (86, 258, 19), (-74, 130, 17)]
                )
                {
                    canvas.DrawShaded(Star(x, y, r), Lamp.Lighten(0.55f), 3, 3);
                }

                break;
        }
    }
}
