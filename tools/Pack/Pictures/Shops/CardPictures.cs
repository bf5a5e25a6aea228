using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The pictures of the month cards: a seat for each, 220 x 372 around its middle, and both as small cards.</summary>
internal static class CardPictures
{
    private static readonly SKRect s_Frame = new(-104, -178, 104, 150);

    /// <summary>A moon with a light for each day of the month.</summary>
    public static void Moon(SKCanvas canvas)
    {
        Recess(canvas, Wall.Lighten(0.2f), Colors.Rgb(0x35427F), Colors.Rgb(0x7A78C6), Colors.Rgb(0xE9B3CC));
        Inside(
            canvas,
            () =>
            {
                for (int i = 0; i < 26; i++)
                {
                    var (x, y) = ScatteredPoint(i);
                    canvas.DrawPath(
                        Star(x * 200 - 100, y * 240 - 168, 2.4f + i % 3 * 1.6f, 0.3f, 4, 0),
                        Fill(White.Fade(0.6f + i % 2 * 0.4f))
                    );
                }

                canvas.DrawCircle(6, -24, 128, RadialGradient(6, -24, 128, Lamp.Lighten(0.4f).Fade(0.75f), Lamp.Fade(0.2f), Lamp.Fade(0)));
                using var disc = Oval(0, -26, 92, 92);
                using var bite = Oval(30, -50, 76, 76);
                using var moon = disc.Op(bite, SKPathOp.Difference);
                canvas.DrawShaded(moon, Lamp.Lighten(0.2f), 2.8f, 6);
                canvas.DrawOval(-64, -8, 8, 10, Fill(Lamp.Darken(0.1f).Fade(0.7f)));
                canvas.DrawOval(-46, 30, 11, 8, Fill(Lamp.Darken(0.1f).Fade(0.7f)));
                foreach (var (x, drop, color) in ((float, float, SKColor)[])[(44, 62, Gold), (70, 104, Pink), (84, 44, Mint)])
                {
                    canvas.DrawLine(x, -180, x, -160 + drop, Line(White.Fade(0.6f), 2));
                    canvas.DrawShaded(Star(x, -150 + drop, 11), color, 2, 2.4f);
                }

                canvas.DrawShaded(
                    OvalUnion(-80, 132, 54, 30, -20, 142, 60, 28, 44, 136, 50, 30, 92, 146, 46, 34),
                    Colors.Rgb(0xF4F1FF),
                    2.6f,
                    7
                );
            }
        );
        Rim(canvas, Blue);
    }

    /// <summary>A seat at a window with a view of Cloudrow.</summary>
    public static void Window(SKCanvas canvas)
    {
        Recess(canvas, Colors.Rgb(0xD98E5F), Colors.Rgb(0x7CCBEF), Colors.Rgb(0xC9EEF6), Colors.Rgb(0xFFF5DA));
        Inside(
            canvas,
            () =>
            {
                canvas.DrawCircle(-58, -130, 104, RadialGradient(-58, -130, 104, White, Lamp.Lighten(0.5f).Fade(0.6f), White.Fade(0)));
                foreach (
                    var (x, y, size, thing) in ((float, float, float, Action<SKCanvas>)[])
                        [(-52, -44, 0.62f, Buildings.Cottage), (48, -78, 0.56f, Buildings.Mill)]
                )
                {
                    foreach (int side in (int[])[-1, 1])
                    {
                        canvas.DrawLine(x + side * 36, y + 4, x + side * 36, -200, Line(White.Fade(0.8f), 2));
                    }

                    canvas.DrawShaded(RoundedPolygon(12, x - 44, y, x + 44, y, x + 24, y + 22, x - 24, y + 22), Soil, 2, 3);
                    canvas.DrawShaded(Box(x - 46, y - 5, 92, 12, 6), GrassA, 2, 3);
                    canvas.DrawScaled(x, y, size, thing);
                }

                canvas.DrawPath(OvalUnion(-74, 56, 54, 26, -20, 66, 58, 22, 62, 58, 60, 28), Fill(White.Fade(0.9f)));
                canvas.DrawPath(OvalUnion(70, -20, 30, 12, 92, -26, 30, 15), Fill(White.Fade(0.8f)));
                foreach (int side in (int[])[-1, 1])
                {
                    // Tied curtains
                    using var cloth = Shape(b =>
                    {
                        b.MoveTo(side * 110, -190);
                        b.LineTo(side * 34, -190);
                        b.CubicTo(side * 46, -96, side * 66, -52, side * 84, -20);
                        b.CubicTo(side * 76, 30, side * 70, 70, side * 66, 110);
                        b.LineTo(side * 112, 110);
                        b.Close();
                    });
                    canvas.DrawShaded(cloth, Coral.Lighten(0.12f), 2.4f, 5);
                    canvas.DrawLine(side * 60, -172, side * 92, -30, Line(Coral.Darken(0.16f).Fade(0.7f), 4));
                    canvas.DrawLine(side * 88, -8, side * 84, 96, Line(Coral.Darken(0.16f).Fade(0.7f), 4));
                    canvas.DrawShaded(Box(side * 92 - 20, -28, 40, 13, 6), Gold, 2.2f, 2);
                }
            }
        );
        Rim(canvas, Gold);
        canvas.DrawShaded(Box(-98, 98, 196, 40, 18), Title.Lighten(0.12f), 2.8f, 5);
        foreach (int x in (int[])[-50, 0, 50])
        {
            canvas.DrawCircle(x, 117, 4.4f, Fill(Title.Darken(0.28f)));
        }

        canvas.DrawShaded(Box(-110, 130, 220, 26, 10), Theme.Wood.Lighten(0.1f), 2.8f, 4);
    }

    public static void SmallMoon(SKCanvas canvas) => Small(canvas, Blue, Moon);

    public static void SmallWindow(SKCanvas canvas) => Small(canvas, Buy, Window);

    private static void Small(SKCanvas canvas, SKColor color, Action<SKCanvas> draw)
    {
        canvas.RotateDegrees(-6);
        canvas.DrawShaded(Box(-64, -42, 128, 84, 13), color, 2.6f, 4);
        var page = new SKRect(-56, -34, 56, 34);
        canvas.Save();
        canvas.ClipRoundRect(new SKRoundRect(page, 8), SKClipOperation.Intersect, antialias: true);
        canvas.DrawScaled(-2, 18, 0.62f, draw);
        canvas.Restore();
        canvas.DrawRoundRect(page, 8, 8, Line(Cream, 3));
        canvas.DrawShaded(Star(54, 32, 15), Gold, 2.2f, 3);
    }

    private static SKPath Arc(float inset) =>
        Shape(b =>
        {
            float w = s_Frame.Width / 2 - inset;
            float top = s_Frame.Top + inset;
            float foot = s_Frame.Bottom - inset * 0.4f;
            b.MoveTo(-w, foot);
            b.LineTo(-w, top + w);
            b.ArcTo(new SKRect(-w, top, w, top + w * 2), 180, 180, forceMoveTo: false);
            b.LineTo(w, foot);
            b.Close();
        });

    private static void Recess(SKCanvas canvas, SKColor frame, params SKColor[] air)
    {
        canvas.DrawOval(4, 156, 112, 15, Fill(Plum.Fade(0.22f)));
        canvas.DrawShaded(Arc(0), frame, 3, 6);
        using var hollow = Arc(13);
        canvas.DrawPath(hollow, VerticalGradient(s_Frame, air));
    }

    private static void Inside(SKCanvas canvas, Action draw)
    {
        using var hollow = Arc(13);
        canvas.Save();
        canvas.ClipPath(hollow, SKClipOperation.Intersect, antialias: true);
        draw();
        canvas.DrawPath(hollow, Line(Plum.Fade(0.22f), 9));
        canvas.Restore();
    }

    // A frame with thirty lamps
    private static void Rim(SKCanvas canvas, SKColor color)
    {
        using var hollow = Arc(13);
        canvas.DrawPath(hollow, Line(color.Darken(0.4f), 2.4f));
        using var way = Arc(6.5f);
        using var measure = new SKPathMeasure(way, forceClosed: false);
        for (int i = 0; i < 30; i++)
        {
            if (measure.GetPosition(measure.Length * (i + 0.5f) / 34, out var at))
            {
                canvas.DrawCircle(at.X, at.Y, 7, Fill(Lamp.Fade(0.5f)));
                canvas.DrawCircle(at.X, at.Y, 3.8f, Fill(Lamp.Darken(0.3f)));
                canvas.DrawCircle(at.X, at.Y, 2.9f, Fill(Lamp.Lighten(0.5f)));
            }
        }
    }
}
