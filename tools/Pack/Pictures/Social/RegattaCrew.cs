using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The crews of the boats. Each is drawn around its seat and looks to the right.</summary>
internal static class RegattaCrew
{
    private static void Face(SKCanvas canvas, float x, float y, float apart)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawOval(x + side * apart, y, 2.8f, 3.8f, Fill(Ink.Darken(0.3f)));
            canvas.DrawCircle(x + side * apart - 0.8f, y - 1.4f, 1.2f, Fill(White));
            canvas.DrawOval(x + side * (apart + 4.4f), y + 5, 3.2f, 2, Fill(Stop.Fade(0.5f)));
        }

        canvas.DrawArc(new SKRect(x - 3.6f, y, x + 3.6f, y + 6.4f), 20, 140, useCenter: false, Line(Ink.Darken(0.3f), 1.9f));
    }

    public static void Snail(SKCanvas canvas)
    {
        canvas.DrawShaded(Oval(-13, -13, 15, 15), Wood.Lighten(0.15f), 2.4f, 3);
        canvas.Arc(-12, -12, 7, 0, 300, Wood.Darken(0.25f), 2.8f);
        foreach (int x in (int[])[4, 13])
        {
            canvas.DrawLine(x, -20, x + 1, -32, Line(Lamp.Darken(0.45f), 5));
            canvas.DrawLine(x, -20, x + 1, -32, Line(Lamp, 2.4f));
            canvas.DrawShaded(Oval(x + 1, -33, 3, 3), Lamp, 1.6f, 0);
        }

        canvas.DrawShaded(RoundedPolygon(9, -12, 3, -4, -6, -4, -26, 20, -26, 20, 3), Lamp, 2.4f, 3);
        Face(canvas, 9, -14, 4.6f);
    }

    public static void Beetle(SKCanvas canvas)
    {
        canvas.DrawShaded(OvalUnion(-10, -10, 17, 15, -4, -6, 16, 10), Stop, 2.4f, 3);
        foreach (var (x, y) in ((float, float)[])[(-18, -12), (-9, -18), (-8, -6)])
        {
            canvas.DrawCircle(x, y, 3.2f, Fill(Plum.Fade(0.8f)));
        }

        canvas.DrawArc(new SKRect(2, -38, 16, -16), 180, 110, useCenter: false, Line(Plum, 2.2f));
        canvas.DrawShaded(Oval(8, -13, 12, 12), Lamp.Lighten(0.25f), 2.4f, 3);
        canvas.DrawShaded(RoundedPolygon(8, -6, -17, 0, -28, 16, -28, 22, -17, 8, -20), Plum.Lighten(0.25f), 2, 1);
        Face(canvas, 9, -13, 4.4f);
    }

    public static void Frog(SKCanvas canvas)
    {
        canvas.DrawShaded(OvalUnion(0, -10, 20, 15, -10, -23, 8, 8, 11, -23, 8, 8), Green.Lighten(0.2f), 2.4f, 4);
        foreach (int x in (int[])[-10, 11])
        {
            canvas.DrawCircle(x + 1, -24, 4.6f, Fill(White));
            canvas.DrawCircle(x + 2, -24, 2.8f, Fill(Ink.Darken(0.3f)));
            canvas.DrawOval(x * 1.3f, -9, 3.4f, 2.2f, Fill(Stop.Fade(0.5f)));
        }

        canvas.DrawArc(new SKRect(-8, -16, 10, -6), 20, 140, useCenter: false, Line(Green.Darken(0.6f), 2.2f));
    }

    public static void Duckling(SKCanvas canvas)
    {
        canvas.DrawShaded(OvalUnion(-8, -4, 18, 12, 3, -18, 15, 15), Gold.Lighten(0.3f), 2.4f, 4);
        canvas.DrawShaded(RoundedPolygon(4, 12, -18, 27, -14, 12, -9), Colors.Rgb(0xF58F3C), 2, 1.4f);
        canvas.DrawOval(7, -21, 2.8f, 3.8f, Fill(Ink.Darken(0.3f)));
        canvas.DrawCircle(6.2f, -22.4f, 1.2f, Fill(White));
        canvas.DrawOval(4, -14, 3.6f, 2.2f, Fill(Stop.Fade(0.45f)));
        canvas.DrawShaded(RoundedPolygon(5, -12, -27, -14, -39, 16, -39, 16, -27), White, 2.2f, 2);
        canvas.DrawShaded(RoundedPolygon(3, -13, -30, 17, -30, 21, -25, -13, -25), Dusk, 2, 1);
        canvas.DrawCircle(3, -34, 2.8f, Fill(Gold));
    }
}
