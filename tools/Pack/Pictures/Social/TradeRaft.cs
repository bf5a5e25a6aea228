using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;
using static Vantry.Packing.Solids;

namespace Vantry.Packing;

/// <summary>The market's raft under a striped awning. The merchant stands in the middle of the deck, at (0, 0).</summary>
internal static class TradeRaft
{
    private static readonly SKColor s_Cream = Cream.Darken(0.04f);

    /// <summary>The pennant, drawn around its foot.</summary>
    public static void Pennant(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(3, 0, -10, 40, 2, 0, 14), Blue, 2, 3);
        canvas.DrawCircle(10, 2, 3.6f, Fill(White.Fade(0.9f)));
    }

    public static void Draw(SKCanvas canvas)
    {
        canvas.DrawOval(0, 14, 118, 50, Fill(Foam.Fade(0.5f)));
        canvas.DrawOval(4, 22, 102, 42, Fill(SeaDeep.Fade(0.35f)));
        DrawAlone(canvas);
    }

    /// <summary>The raft without the water.</summary>
    public static void DrawAlone(SKCanvas canvas)
    {
        // The barrels under the deck
        foreach (var (x, y) in ((float, float)[])[(-0.78f, 0.46f), (-0.78f, -0.1f), (-0.5f, -0.8f), (0.1f, -0.8f), (0.66f, -0.8f)])
        {
            var p = At(x, y, -9);
            canvas.DrawShaded(Oval(p.X, p.Y, 15, 12), Coral.BlendRgb(Wood, 0.4f), 2, 3);
            canvas.DrawOval(p.X, p.Y, 8, 6, Fill(Wood.Darken(0.3f)));
        }

        Block(canvas, -0.85f, -0.85f, 1.7f, 1.6f, 0, 9, Wood, 6);
        for (int i = 1; i < 8; i++)
        {
            float x = -0.85f + i * 1.7f / 8;
            canvas.DrawLine(At(x, -0.83f, 9), At(x, 0.73f, 9), Line(Wood.Darken(0.18f), 2));
        }

        canvas.DrawShaded(
            Polygon(8, At(-0.5f, -0.5f, 9), At(0.3f, -0.5f, 9), At(0.3f, 0.28f, 9), At(-0.5f, 0.28f, 9)),
            Coral.Lighten(0.25f),
            1.6f,
            0
        );
        canvas.DrawPath(Polygon(6, At(-0.4f, -0.4f, 9), At(0.2f, -0.4f, 9), At(0.2f, 0.18f, 9), At(-0.4f, 0.18f, 9)), Line(Cream, 2.6f));
        Counters(canvas);
        SKPoint peak = At(0.8f, 0.7f, 102);
        canvas.DrawShaded(Box(peak.X - 3, peak.Y - 10, 6, 112, 3), Wood.Darken(0.12f), 2, 1.4f);
        foreach (var (x, y) in ((float, float)[])[(-0.76f, 0.7f), (0.8f, -0.74f)])
        {
            var foot = At(x, y, 9);
            canvas.DrawShaded(Box(foot.X - 3, foot.Y - 92, 6, 94, 3), Wood.Darken(0.12f), 2, 1.4f);
        }

        Roofs.Awning(
            canvas,
            new Sheet(At(-0.86f, 0.34f, 74), At(0.46f, 0.34f, 74), At(-0.86f, 0.78f, 98), At(0.84f, 0.78f, 100), 3),
            7,
            Coral,
            s_Cream
        );
        Roofs.Awning(
            canvas,
            new Sheet(At(0.46f, 0.34f, 74), At(0.46f, -0.84f, 74), At(0.84f, 0.78f, 100), At(0.84f, -0.84f, 98), 3),
            7,
            Coral.Darken(0.08f),
            s_Cream.Darken(0.06f)
        );
        canvas.DrawShaded(Oval(peak.X, peak.Y - 11, 5.4f, 5.4f), Gold, 2, 2);
        Lamps(canvas);
        Props.BreadBasket(canvas, At(-0.72f, -0.28f, 9), 13);
        Props.Sack(canvas, At(0.14f, -0.74f, 9), 10);
        foreach (var (dx, dy, color) in ((float, float, SKColor)[])[(-8, -2, Pink), (7, -3, Gold), (0, -11, Blue)])
        {
            var at = At(0.52f, -0.78f, 9);
            canvas.DrawShaded(Oval(at.X + dx, at.Y + dy - 4, 8, 8), color, 1.8f, 2);
            canvas.Arc(at.X + dx, at.Y + dy - 4, 4.6f, 200, 150, color.Lighten(0.5f), 1.6f);
        }
    }

    // A counter along each of the far sides.
    private static void Counters(SKCanvas canvas)
    {
        Block(canvas, -0.74f, 0.44f, 1.46f, 0.26f, 9, 26, Title, 3);
        Block(canvas, -0.78f, 0.4f, 1.56f, 0.34f, 34, 5, Wood.Lighten(0.3f), 3);
        Block(canvas, 0.5f, -0.72f, 0.26f, 1.1f, 9, 26, Title, 3);
        Block(canvas, 0.46f, -0.76f, 0.34f, 1.16f, 34, 5, Wood.Lighten(0.3f), 3);
        SKColor[] fruit = [Stop, Gold, Green.Lighten(0.15f), Colors.Rgb(0xF79A4B), Lilac];
        for (int i = 0; i < 4; i++)
        {
            Crate(canvas, At(-0.56f + i * 0.3f, 0.54f, 39), fruit[i]);
        }

        for (int i = 0; i < 3; i++)
        {
            Crate(canvas, At(0.64f, 0.14f - i * 0.34f, 39), fruit[(i + 3) % 5]);
        }
    }

    private static void Crate(SKCanvas canvas, SKPoint foot, SKColor fruit)
    {
        foreach (var (x, y) in ((float, float)[])[(-5, -12), (5, -12), (0, -17)])
        {
            canvas.DrawShaded(Oval(foot.X + x, foot.Y + y, 5.6f, 5.4f), fruit, 1.6f, 1.6f);
        }

        canvas.DrawShaded(Box(foot.X - 11, foot.Y - 10, 22, 12, 2), Lamp.Darken(0.08f), 1.8f, 1.6f);
        canvas.DrawLine(foot.X - 9, foot.Y - 4, foot.X + 9, foot.Y - 4, Line(Wood.Darken(0.1f), 1.6f));
    }

    private static void Lamps(SKCanvas canvas)
    {
        foreach (var (x, y, color) in ((float, float, SKColor)[])[(-0.86f, 0.34f, Lamp), (0.46f, 0.34f, Stop), (0.46f, -0.84f, Lamp)])
        {
            var top = At(x, y, 66);
            canvas.DrawCircle(top.X, top.Y + 10, 20, RadialGradient(top.X, top.Y + 10, 20, Lamp.Fade(0.7f), Lamp.Fade(0)));
            canvas.DrawLine(top.X, top.Y - 8, top.X, top.Y + 2, Line(SoilDeep, 2));
            canvas.DrawShaded(Oval(top.X, top.Y + 10, 8, 9), color.Lighten(0.15f), 1.8f, 2);
        }
    }

    /// <summary>The picture behind the form of the market: the raft on the sea, 640 x 400 around its middle.</summary>
    public static void Voyage(SKCanvas canvas)
    {
        var page = new SKRect(-320, -200, 320, 200);
        using var frame = Box(page.Left, page.Top, page.Width, page.Height, 34);
        canvas.Save();
        canvas.ClipPath(frame, SKClipOperation.Intersect, antialias: true);
        canvas.DrawRect(page, VerticalGradient(page, Colors.Rgb(0x9BE0EA), Colors.Rgb(0xFFF4D6), Sea.Lighten(0.3f)));
        canvas.DrawCircle(-210, -130, 190, RadialGradient(-210, -130, 190, White, Lamp.Lighten(0.5f).Fade(0.6f), Lamp.Fade(0)));
        foreach (var (x, y, size) in ((float, float, float)[])[(190, -140, 1), (-90, -108, 0.6f)])
        {
            using var cloud = OvalUnion(
                x - 50 * size,
                y,
                34 * size,
                17 * size,
                x,
                y - 12 * size,
                40 * size,
                26 * size,
                x + 48 * size,
                y,
                36 * size,
                18 * size
            );
            canvas.DrawPath(cloud, VerticalGradient(cloud.Bounds, White, White.Fade(0.5f)));
        }

        // Other islands with houses
        foreach (var (x, w, color) in ((float, float, SKColor)[])[(-232, 74, Stop), (246, 62, Blue), (104, 40, Gold)])
        {
            canvas.DrawShaded(Oval(x, -18, w, 20), Green.Lighten(0.3f), 2, 4);
            canvas.DrawShaded(Box(x - w * 0.2f, -58, w * 0.4f, 28, 3), Wall, 2, 2);
            canvas.DrawShaded(RoundedPolygon(4, x - w * 0.32f, -54, x, -78, x + w * 0.32f, -54), color, 2, 3);
            canvas.DrawShaded(Oval(x + w * 0.5f, -42, w * 0.24f, w * 0.22f), Green, 2, 3);
        }

        canvas.DrawRect(-320, -18, 640, 240, VerticalGradient(new SKRect(0, -18, 0, 200), Sea.Lighten(0.42f), Sea, SeaDeep.Lighten(0.1f)));
        for (int i = 0; i < 44; i++)
        {
            var (across, down) = ScatteredPoint(i, 2.3f);
            float x = across * 640 - 320;
            float y = -6 + down * 200;
            float r = 8 + (y + 20) * 0.06f;
            canvas.Arc(x, y, r, 205, 130, White.Fade(0.34f), 3);
            canvas.Arc(x + r * 1.7f, y, r, 205, 130, White.Fade(0.34f), 3);
        }

        canvas.Save();
        canvas.Translate(14, 92);
        canvas.Scale(1.5f);
        Draw(canvas);
        var mast = At(0.8f, 0.7f, 98);
        canvas.Translate(mast.X, mast.Y);
        Pennant(canvas);
        canvas.Restore();
        canvas.Restore();
        canvas.DrawPath(frame, Line(White, 8));
        canvas.DrawPath(frame, Line(PaperLine, 2.4f));
    }
}
