using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Cushions, drawn around their middle: a cloud, a sock, a puddle and a sleeping star.</summary>
internal static class Cushions
{
    private static readonly SKColor s_Ink = ElfFaces.Lashes;
    private static readonly SKColor s_Blush = Colors.Rgb(0xFF9FA8);

    public static readonly Action<SKCanvas>[] All = [Cloud, Sock, Puddle, Star];

    /// <summary>The colours of a finished, an open and a closed level.</summary>
    public static readonly SKColor[] Levels = [Colors.Rgb(0x8ACB74), Gold, Colors.Rgb(0xC9C3E2)];

    /// <summary>The cushion for a level of a minigame, without its number.</summary>
    public static void Level(SKCanvas canvas, SKColor color)
    {
        using var cushion = Shape(b =>
        {
            b.MoveTo(-62, -62);
            b.QuadTo(0, -46, 62, -62);
            b.QuadTo(74, -62, 68, -46);
            b.QuadTo(56, 0, 68, 50);
            b.QuadTo(72, 66, 58, 64);
            b.QuadTo(0, 50, -58, 64);
            b.QuadTo(-72, 66, -68, 50);
            b.QuadTo(-56, 0, -68, -46);
            b.QuadTo(-74, -62, -62, -62);
            b.Close();
        });
        canvas.DrawPath(cushion.Moved(3, 8), Fill(Plum.Fade(0.18f)));
        Stuffed(canvas, cushion, color);
        canvas.DrawOval(0, 2, 37, 36, Fill(White.Fade(0.42f)));
    }

    private static void Cloud(SKCanvas canvas)
    {
        using var cloud = OvalUnion(-38, 12, 32, 28, 38, 12, 32, 28, -14, -18, 34, 32, 22, -12, 30, 28, 0, 20, 44, 26);
        Stuffed(canvas, cloud, Colors.Rgb(0xDDEBFF));
        Face(canvas, 0, 8, 1);
        canvas.DrawShaded(Pen.Star(-50, -34, 11, 0.55f, 5), Gold, 2.2f, 2);
    }

    private static void Sock(SKCanvas canvas)
    {
        var red = Colors.Rgb(0xF2797E);
        using var sock = Shape(b =>
        {
            b.MoveTo(-24, -58);
            b.LineTo(30, -58);
            b.CubicTo(26, -20, 22, 2, 34, 14);
            b.CubicTo(60, 30, 52, 64, 18, 60);
            b.CubicTo(-14, 58, -44, 44, -46, 22);
            b.CubicTo(-38, 0, -22, -24, -24, -58);
            b.Close();
        });
        canvas.DrawTurned(
            0,
            0,
            -8,
            () =>
            {
                Stuffed(canvas, sock, red);
                canvas.Save();
                canvas.ClipPath(sock, antialias: true);
                foreach (var (y, color) in ((int, SKColor)[])[(-30, Cream), (-12, Lamp)])
                {
                    canvas.DrawLine(-60, y + 3, 60, y - 3, Line(color.Fade(0.9f), 8));
                }

                canvas.DrawOval(38, 56, 26, 22, Fill(Cream));
                canvas.DrawOval(-48, 30, 18, 22, Fill(Cream));
                canvas.Restore();
                canvas.DrawShaded(Box(-31, -70, 66, 22, 10), Cream, 2.4f, 4);
                Face(canvas, 0, 24, 0.86f);
            }
        );
    }

    private static void Puddle(SKCanvas canvas)
    {
        var blue = Colors.Rgb(0x7CCBE8);
        using var puddle = OvalUnion(-20, 16, 58, 33, 28, 20, 50, 30, 44, 4, 34, 20, -48, 6, 28, 18);
        Stuffed(canvas, puddle, blue);
        canvas.DrawOval(2, 18, 50, 20, Line(White.Fade(0.5f), 3.4f));
        canvas.DrawOval(-40, 2, 15, 5, Fill(White.Fade(0.7f)));
        Face(canvas, 2, 18, 0.95f);
        canvas.DrawShaded(RoundedPolygon(9, 0, -66, 15, -40, 0, -26, -15, -40), blue.Lighten(0.15f), 2.6f, 4);
        canvas.DrawOval(-4, -40, 3, 5, Fill(White.Fade(0.8f)));
    }

    private static void Star(SKCanvas canvas)
    {
        using var star = Pen.Star(0, 4, 72, 0.58f, 5, 0.34f);
        Stuffed(canvas, star, Gold);
        Face(canvas, 0, 6, 1);
    }

    // Draws a stuffed shape with a seam along its edge.
    private static void Stuffed(SKCanvas canvas, SKPath shape, SKColor color)
    {
        canvas.DrawShaded(shape, color, 2.6f, 7);
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        using var seam = Dashed(color.Darken(0.24f).Fade(0.75f), 3, 8, 7);
        canvas.Translate(shape.Bounds.MidX, shape.Bounds.MidY);
        canvas.Scale(0.86f);
        canvas.Translate(-shape.Bounds.MidX, -shape.Bounds.MidY);
        canvas.DrawPath(shape, seam);
        canvas.Restore();
    }

    private static void Face(SKCanvas canvas, float x, float y, float size) =>
        canvas.DrawScaled(
            x,
            y,
            size,
            face =>
            {
                foreach (int side in (int[])[-1, 1])
                {
                    face.Arc(side * 17, -4, 7, 18, 144, s_Ink, 3.8f);
                    face.DrawOval(side * 28, 8, 7, 4.6f, Fill(s_Blush.Fade(0.75f)));
                }

                face.Arc(0, 5, 5, 10, 160, s_Ink, 3.2f);
            }
        );
}
