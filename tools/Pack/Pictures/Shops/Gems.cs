using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>Diamonds, from a single one to a bathtub full of them. Each heap stands on (0, 0).</summary>
internal static class Gems
{
    private static readonly SKColor s_Stone = Colors.Rgb(0x62C8F2);

    public static void One(SKCanvas canvas) =>
        canvas.DrawScaled(
            0,
            -50,
            1.15f,
            static canvas =>
            {
                canvas.DrawOval(5, 44, 40, 7, Fill(Plum.Fade(0.2f)));
                Gem(canvas, 0, 0, 44);
            }
        );

    public static void Two(SKCanvas canvas)
    {
        canvas.DrawOval(5, 2, 66, 9, Fill(Plum.Fade(0.2f)));
        Gem(canvas, 30, -52, 32, 14);
        Gem(canvas, -26, -40, 40, -8);
    }

    public static void Purse(SKCanvas canvas)
    {
        canvas.DrawOval(5, 0, 64, 9, Fill(Plum.Fade(0.22f)));
        Heap(canvas, 0, -66, 3, 40);
        canvas.DrawShaded(OvalUnion(0, -26, 56, 29, 0, -44, 42, 22), Colors.Rgb(0xF58AA8), 2.6f, 6);
        canvas.DrawShaded(Box(-44, -64, 88, 14, 7), Gold, 2.4f, 3);
        canvas.Arc(0, -38, 16, 20, 140, White.Fade(0.55f), 4);
        canvas.DrawPath(Star(0, -25, 14, 0.5f), Fill(Cream.Fade(0.9f)));
        Gem(canvas, 58, -13, 17, 10);
    }

    public static void Barrow(SKCanvas canvas)
    {
        canvas.DrawOval(5, 1, 80, 9, Fill(Plum.Fade(0.22f)));
        Heap(canvas, -2, -62, 5, 62);
        canvas.DrawLine(-80, -58, 52, -22, Line(Wood.Darken(0.5f), 11));
        canvas.DrawLine(-80, -58, 52, -22, Line(Wood, 7));
        canvas.DrawLine(-40, -30, -46, -3, Line(Wood.Darken(0.5f), 11));
        canvas.DrawLine(-40, -30, -46, -3, Line(Wood, 7));
        canvas.DrawShaded(RoundedPolygon(9, -64, -60, 70, -60, 46, -18, -40, -18), Coral, 2.8f, 5);
        canvas.DrawLine(-56, -49, 60, -49, Line(Coral.Lighten(0.4f), 3));
        canvas.DrawShaded(Oval(52, -16, 18, 18), SoilDeep, 2.4f, 3);
        canvas.DrawShaded(Oval(52, -16, 9, 9), Gold, 2, 2);
        Gem(canvas, -70, -12, 16, -12);
    }

    public static void Bathtub(SKCanvas canvas)
    {
        var china = Colors.Rgb(0xFFFBF4);
        canvas.DrawOval(5, 1, 86, 10, Fill(Plum.Fade(0.22f)));
        Heap(canvas, 0, -62, 7, 74);
        foreach (int x in (int[])[-46, 46])
        {
            canvas.DrawShaded(Oval(x, -5, 11, 8), Gold, 2.2f, 2);
        }

        canvas.DrawShaded(RoundedPolygon(26, -82, -58, 82, -58, 66, -6, -66, -6), china, 2.8f, 6);
        canvas.DrawShaded(Box(-90, -66, 180, 15, 8), china, 2.6f, 3);
        canvas.DrawTube(
            Gold,
            9,
            b =>
            {
                b.MoveTo(78, -66);
                b.LineTo(78, -98);
                b.CubicTo(78, -112, 56, -112, 56, -98);
            }
        );
        canvas.DrawOval(-34, -34, 24, 8, Fill(White));
        Gem(canvas, -88, -13, 17, -10);
        Gem(canvas, 94, -11, 14, 14);
    }

    /// <summary>A diamond with a flat top and a point below.</summary>
    public static void Gem(SKCanvas canvas, float x, float y, float r, float turn = 0) =>
        canvas.DrawTurned(
            x,
            y,
            turn,
            () =>
            {
                float edge = MathF.Max(1.6f, r * 0.07f);
                float top = -r * 0.78f;
                float girdle = -r * 0.22f;
                float foot = r * 0.95f;
                using var stone = RoundedPolygon(r * 0.1f, -r * 0.62f, top, r * 0.62f, top, r * 1.05f, girdle, 0, foot, -r * 1.05f, girdle);
                canvas.DrawPath(stone, Line(s_Stone.Darken(0.62f), edge * 2));
                canvas.DrawPath(stone, VerticalGradient(stone.Bounds, s_Stone.Lighten(0.4f), s_Stone, s_Stone.Darken(0.16f)));
                canvas.Save();
                canvas.ClipPath(stone, SKClipOperation.Intersect, antialias: true);
                void Facet(SKColor color, params float[] xy) => canvas.DrawPath(RoundedPolygon(0.01f, xy), Fill(color));
                Facet(White.Fade(0.75f), -r * 0.62f, top, 0, top, -r * 0.38f, girdle);
                Facet(White.Fade(0.4f), -r * 0.62f, top, -r * 0.38f, girdle, -r * 1.1f, girdle);
                Facet(s_Stone.Darken(0.1f).Fade(0.55f), r * 0.62f, top, r * 0.38f, girdle, r * 1.1f, girdle);
                Facet(White.Fade(0.3f), -r * 1.1f, girdle, -r * 0.38f, girdle, 0, foot);
                Facet(White.Fade(0.55f), -r * 0.38f, girdle, r * 0.06f, girdle, 0, foot);
                Facet(s_Stone.Darken(0.34f).Fade(0.5f), r * 0.38f, girdle, r * 1.1f, girdle, 0, foot);
                canvas.DrawLine(-r * 1.1f, girdle, r * 1.1f, girdle, Line(White.Fade(0.8f), edge * 0.8f));
                canvas.Restore();
                canvas.DrawPath(Star(-r * 0.5f, top + r * 0.16f, r * 0.3f, 0.2f, 4, 0), Fill(White));
            }
        );

    // Draws the rear diamonds first, with the highest in the middle.
    private static void Heap(SKCanvas canvas, float x, float y, int count, float reach)
    {
        canvas.DrawCircle(
            x,
            y - 8,
            reach * 1.1f,
            RadialGradient(x, y - 8, reach * 1.1f, White.Fade(0.85f), s_Stone.Lighten(0.6f).Fade(0.4f), White.Fade(0))
        );
        for (int row = 1; row >= 0; row--)
        {
            int here = count - row * 2;
            for (int i = 0; i < here; i++)
            {
                float t = here == 1 ? 0 : i * 2f / (here - 1) - 1;
                Gem(
                    canvas,
                    x + t * reach * (1 - row * 0.34f) * 0.86f,
                    y - row * reach * 0.3f + t * t * 6,
                    reach * (0.3f + 0.5f / count),
                    t * 22 + (i % 2 * 12 - 6)
                );
            }
        }
    }
}
