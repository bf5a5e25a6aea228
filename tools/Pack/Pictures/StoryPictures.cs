using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Pictures that a story shows beside its lines, like pages of a picture book: 620 x 420 about their middle.</summary>
internal static class StoryPictures
{
    public static readonly SKRect Area = new(-330, -230, 330, 230);

    private static readonly SKRect s_Page = new(-310, -210, 310, 210);

    public static readonly Dictionary<string, Action<SKCanvas>> All = new()
    {
        ["PlotStory/opening1"] = canvas => Page(canvas, Bathtub),
        ["PlotStory/opening2"] = canvas => Page(canvas, Departure),
        ["PlotStory/opening3"] = canvas => Page(canvas, Post),
    };

    private static void Page(SKCanvas canvas, Action<SKCanvas> draw)
    {
        using var page = Box(s_Page.Left, s_Page.Top, s_Page.Width, s_Page.Height, 30);
        canvas.DrawPath(page.Moved(0, 7), Fill(Frame.Dark(0.3f).Fade(0.5f)));
        canvas.Save();
        canvas.ClipPath(page, SKClipOperation.Intersect, true);
        draw(canvas);
        canvas.Restore();
        canvas.DrawPath(page, Line(White, 9));
        canvas.DrawPath(page, Line(PaperLine, 2.5f));
    }

    // The island is afloat, and brush and saw still lie beside it.
    private static void Bathtub(SKCanvas canvas)
    {
        canvas.DrawPaint(Down(s_Page, Lamp.Light(0.45f), Cream));
        for (int i = -6; i < 7; i++)
        {
            canvas.DrawLine(i * 52, -210, i * 52, 10, Line(White.Fade(0.5f), 3));
        }
        canvas.DrawLine(-310, -120, 310, -120, Line(White.Fade(0.5f), 3));
        canvas.DrawCircle(190, -140, 90, Around(190, -140, 90, White, Lamp.Light(0.4f).Fade(0.7f), Lamp.Fade(0)));
        canvas.DrawRect(-310, -62, 620, 280, Down(new SKRect(0, -62, 0, 210), Sea.Light(0.55f), Sea, SeaDeep));
        Ripples(canvas, -50, 150, Foam.Fade(0.7f));
        Isle(canvas, -10, 40, 1.15f);
        foreach (var (x, y, r) in ((int, int, int)[])[(-236, 70, 15), (-214, 92, 9), (232, 34, 12), (214, 58, 18), (250, 66, 8)])
        {
            canvas.DrawCircle(x, y, r, Around(x, y, r, White.Fade(0.1f), White.Fade(0.35f), White.Fade(0.9f)));
            canvas.DrawCircle(x - r * 0.35f, y - r * 0.4f, r * 0.22f, Fill(White));
        }
        using (var rim = Shape(b => { b.MoveTo(-340, 120); b.QuadTo(0, 206, 340, 120); b.LineTo(340, 260); b.LineTo(-340, 260); b.Close(); }))
        {
            canvas.Toy(rim, White.Mix(Calm, 0.12f), 3, 8);
        }
        canvas.At(-150, 168, -14, () =>
        {
            canvas.Toy(Box(-58, -6, 86, 12, 6), Wood, 2.4f, 3);
            canvas.Toy(Box(26, -8, 16, 16, 4), Stone, 2, 2);
            canvas.Toy(Leaf(42, 0, 34, 13, 0), Title, 2.4f, 3);
        });
        canvas.At(150, 172, 9, () =>
        {
            using var blade = Soft(1, -76, -12, 40, -12, 40, 14, 27, 5, 21, 13, 8, 3, 2, 11, -11, 1, -17, 9, -30, -1, -36, 7, -49, -2, -55, 5, -76, -4);
            canvas.Toy(blade, Stone.Light(0.2f), 2.4f, 2);
            canvas.Toy(Soft(8, 36, -20, 76, -16, 78, 16, 38, 20), Stop, 2.4f, 3);
        });
    }

    // An old man in a small boat, with a lantern, on his way to a colour.
    private static void Departure(SKCanvas canvas)
    {
        canvas.DrawPaint(Down(s_Page, Dusk, Colors.Rgb(0xE58FB0), Colors.Rgb(0xFFB96B), Colors.Rgb(0xFFDF9C)));
        canvas.DrawCircle(120, -2, 130, Around(120, -2, 130, Cream, Lamp.Fade(0.75f), Lamp.Fade(0)));
        canvas.DrawCircle(120, -2, 46, Fill(Cream));
        foreach (var (x, y, r) in ((int, int, int)[])[(-250, -170, 7), (-180, -120, 5), (-90, -176, 6), (20, -150, 5), (210, -180, 6)])
        {
            canvas.DrawPath(Star(x, y, r, 0.2f, 4, 0), Fill(White.Fade(0.9f)));
        }
        canvas.DrawPath(Blob(-230, -62, 70, 14, -180, -72, 46, 15, 250, -86, 66, 12), Fill(White.Fade(0.4f)));
        canvas.DrawRect(-310, 6, 620, 220, Down(new SKRect(0, 6, 0, 210), Colors.Rgb(0xE9909A), Dusk.Mix(Sea, 0.3f), Dusk.Dark(0.3f)));
        for (int i = 0; i < 9; i++)
        {
            float width = 62 - i * 3 + i % 3 * 16;
            canvas.DrawLine(120 - width, 16 + i * 17, 120 + width, 16 + i * 17, Line(Lamp.Fade(0.75f - i * 0.06f), 5));
        }
        Ripples(canvas, 30, 190, Cream.Fade(0.4f));
        canvas.At(-190, 24, 0, () => Isle(canvas, 0, 0, 0.5f));
        canvas.At(76, 96, -2, () =>
        {
            canvas.DrawOval(4, 34, 118, 14, Fill(Dusk.Dark(0.4f).Fade(0.5f)));
            canvas.DrawLine(-66, -34, -104, 40, Line(Wood.Dark(0.35f), 7));
            canvas.Toy(Soft(16, -34, 6, -30, -52, 0, -66, 26, -50, 32, 6), Title, 2.6f, 5);
            canvas.Toy(Soft(9, -18, -42, -62, -26, -64, -38, -14, -58), Title.Dark(0.1f), 2.4f, 3);
            canvas.Toy(Oval(0, -82, 24, 24), Colors.Rgb(0xF3C19C), 2.6f, 4);
            canvas.Toy(Blob(-2, -66, 22, 15, -12, -56, 13, 12, 6, -54, 12, 13), White, 2.4f, 4);
            canvas.Toy(Oval(-11, -80, 7, 5.5f), Colors.Rgb(0xF3AF8E), 1.8f, 1);
            canvas.DrawCircle(-9, -89, 2.6f, Fill(Ink));
            canvas.Toy(Soft(10, -30, -98, 26, -98, 18, -122, -18, -122), Stop, 2.6f, 4);
            canvas.Toy(Oval(-2, -98, 36, 7), Stop.Dark(0.15f), 2.4f, 2);
            canvas.Toy(Soft(18, -104, -8, 108, -8, 76, 34, -76, 34), Wood, 3, 6);
            canvas.DrawLine(-88, 6, 90, 6, Line(Wood.Dark(0.25f), 3));
            canvas.Toy(Box(76, -66, 5, 60, 2), Wood.Dark(0.3f), 2, 1);
            canvas.DrawCircle(94, -52, 44, Around(94, -52, 44, Lamp.Fade(0.9f), Lamp.Fade(0)));
            canvas.DrawLine(79, -64, 94, -64, Line(Wood.Dark(0.4f), 4));
            canvas.Toy(Box(85, -62, 18, 22, 6), Lamp.Light(0.5f), 2.2f, 2);
        });
    }

    // Out of the paper comes an island, and a note.
    private static void Post(SKCanvas canvas)
    {
        canvas.DrawPaint(Down(s_Page, Colors.Rgb(0xBFE3D4), Cream));
        for (int i = -5; i < 6; i++)
        {
            canvas.DrawOval(i * 66, -150 + i * i % 3 * 22, 9, 9, Fill(White.Fade(0.55f)));
            canvas.DrawOval(i * 66 + 33, -100 + i * i % 2 * 20, 9, 9, Fill(White.Fade(0.55f)));
        }
        canvas.DrawRect(-310, 46, 620, 200, Down(new SKRect(0, 46, 0, 210), Wood.Light(0.32f), Wood));
        foreach (int y in (int[])[46, 98, 156])
        {
            canvas.DrawLine(-310, y, 310, y, Line(Wood.Dark(0.18f), 4));
        }
        canvas.DrawCircle(-40, -40, 190, Around(-40, -40, 190, White, Lamp.Light(0.4f).Fade(0.6f), Lamp.Fade(0)));
        var card = Colors.Rgb(0xD9A56B);
        canvas.DrawOval(-36, 150, 190, 26, Fill(Wood.Dark(0.45f).Fade(0.45f)));
        canvas.Toy(Soft(6, -190, 10, 118, 10, 94, 60, -166, 60), card.Dark(0.4f), 3, 0);
        Isle(canvas, -38, 16, 0.98f, false);
        canvas.Toy(Soft(6, -190, 40, 118, 40, 104, 152, -176, 152), card, 3, 7);
        canvas.Toy(Soft(8, -190, 40, -36, 40, -50, 70, -238, 74), card.Light(0.24f), 2.6f, 4);
        canvas.Toy(Soft(8, -36, 40, 118, 40, 168, 74, -22, 70), card.Light(0.16f), 2.6f, 4);
        canvas.DrawLine(-36, 70, -36, 150, Line(Stop, 7));
        using (var cord = Shape(b => { b.MoveTo(-36, 152); b.CubicTo(-90, 200, -150, 150, -214, 182); }))
        {
            canvas.DrawPath(cord, Line(Stop, 6));
        }
        canvas.At(214, 104, 9, () =>
        {
            canvas.Toy(Box(-62, -52, 124, 104, 8), Paper, 2.6f, 4);
            for (int i = 0; i < 3; i++)
            {
                canvas.DrawLine(-44, -26 + i * 17, i == 2 ? 2 : 40 - i * 9, -26 + i * 17, Line(InkPale, 5));
            }
            canvas.DrawLine(18, 24, 42, 24, Line(Ink, 5));
            canvas.DrawLine(30, 24, 29, 43, Line(Ink, 5));
        });
    }

    private static void Isle(SKCanvas canvas, float x, float y, float size, bool isAfloat = true)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size);
        if (isAfloat)
        {
            canvas.DrawOval(0, 22, 176, 42, Fill(Foam.Fade(0.7f)));
        }
        canvas.Toy(Blob(0, 14, 150, 34, -60, 14, 84, 30, 66, 14, 84, 30), Soil, 3, 5);
        canvas.Toy(Blob(0, 0, 154, 36, -66, 2, 86, 32, 70, 2, 84, 32), GrassA, 3, 6);
        foreach (var (thing, atX, atY, k) in ((Action<SKCanvas>, float, float, float)[])
        [
            (Plants.FirTree, -104, -4, 0.85f), (Plants.PinkTree, 92, -8, 0.9f), (Plants.AppleTree, -60, -10, 0.9f), (Buildings.Mill, 44, 0, 0.85f),
            (Buildings.Cottage, -12, 12, 0.85f), (Plants.Bush, 112, 10, 0.8f), (Plants.Flowers, -76, 18, 0.9f), (Plants.Flowers, 70, 22, 0.8f)
        ])
        {
            canvas.Save();
            canvas.Translate(atX, atY);
            canvas.Scale(k);
            thing(canvas);
            canvas.Restore();
        }
        canvas.Restore();
    }

    private static void Ripples(SKCanvas canvas, float top, float bottom, SKColor color)
    {
        var random = new Random(6);
        for (int i = 0; i < 26; i++)
        {
            float x = random.Next(-300, 290), y = top + random.NextSingle() * (bottom - top), length = random.Next(12, 30);
            canvas.DrawLine(x, y, x + length, y, Line(color, 3));
        }
    }
}
