using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The lots of the daily sign-in: a picture in a beam of light, in a frame whose number of scallops is that of the hours.</summary>
internal static class Lots
{
    public static readonly SKRect Area = new(-210, -210, 210, 210);

    public static void Draw(SKCanvas canvas, SKColor color, Action<SKCanvas> things)
    {
        using var edge = Star(0, 0, 204, 0.93f, 24, 0.2f);
        using var page = Oval(0, 0, 174, 174);
        canvas.DrawShaded(edge, Gold, 3, 6);
        canvas.DrawCircle(0, 0, 181, Fill(Cream));
        for (int i = 0; i < 24; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 24);
            canvas.DrawCircle(sin * 187, cos * 187, 3.4f, Fill(Gold.Darken(0.35f)));
        }

        canvas.Save();
        canvas.ClipPath(page, antialias: true);
        canvas.DrawPath(page, RadialGradient(0, -20, 190, color.Lighten(0.82f), color.Lighten(0.5f), color.Lighten(0.12f)));
        for (int i = 0; i < 12; i++)
        {
            canvas.DrawTurned(
                0,
                -20,
                i * 30 + 8,
                () => canvas.DrawPath(RoundedPolygon(1, 0, 0, 300, -38, 300, 38), Fill(White.Fade(0.24f)))
            );
        }

        foreach (
            var (x, y, r) in ((int, int, int)[])
                [(-118, -62, 10), (-84, -118, 7), (112, -84, 11), (66, -136, 7), (134, -18, 7), (-140, 4, 6)]
        )
        {
            canvas.DrawPath(Star(x, y, r, 0.22f, 4, 0), Fill(White));
        }

        canvas.DrawShaded(Oval(0, 168, 230, 94), color.BlendRgb(Cream, 0.62f), 2.4f, 7);
        things(canvas);
        canvas.Restore();
        canvas.DrawPath(page, Line(color.Darken(0.45f), 3.4f));
    }
}
