using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The parts of the pop-up book for offers: a sky at the back, the subject of the offer, and trees and a hedge in front.</summary>
internal static class PopUpBook
{
    /// <summary>The open pages at both sides of the fold.</summary>
    public static void Pages(SKCanvas canvas)
    {
        canvas.DrawOval(8, 40, 300, 34, Fill(Plum.Fade(0.24f)));
        canvas.DrawShaded(RoundedPolygon(14, -260, -56, 260, -56, 300, 44, -300, 44), Coral, 3.2f, 6);
        foreach (int side in (int[])[-1, 1])
        {
            using var page = Shape(b =>
            {
                b.MoveTo(0, 22);
                b.CubicTo(side * 80, -4, side * 190, 10, side * 280, 26);
                b.LineTo(side * 244, -54);
                b.CubicTo(side * 160, -72, side * 70, -72, 0, -54);
                b.Close();
            });
            canvas.DrawShaded(page, Cream, 2.6f, 5);
            canvas.Save();
            canvas.ClipPath(page, SKClipOperation.Intersect, antialias: true);
            canvas.DrawOval(side * 130, -18, 116, 32, Fill(GrassA));
            canvas.DrawOval(side * 110, -22, 70, 16, Fill(GrassA.Lighten(0.3f)));
            canvas.Restore();
        }

        canvas.DrawLine(0, -54, 0, 22, Line(InkPale, 4));
    }

    /// <summary>The back: a sky cut out of card, with the subject of the offer in front.</summary>
    public static void Far(SKCanvas canvas, SKColor sky, Action<SKCanvas> draw)
    {
        using var card = OvalUnion(0, -150, 190, 150, -130, -96, 96, 96, 130, -96, 96, 96);
        using var cut = Box(-240, -320, 480, 320, 4);
        using var whole = card.Op(cut, SKPathOp.Intersect);
        canvas.DrawPath(whole, Line(sky.Darken(0.45f), 12));
        canvas.DrawPath(whole, Line(White, 8));
        canvas.DrawPath(whole, VerticalGradient(whole.Bounds, sky, sky.Lighten(0.6f), Cream));
        canvas.Save();
        canvas.ClipPath(whole, SKClipOperation.Intersect, antialias: true);
        for (int i = -4; i <= 4; i++)
        {
            canvas.DrawTurned(
                0,
                -20,
                i * 20,
                () => canvas.DrawPath(RoundedPolygon(1, -3, 0, 3, 0, 34, -330, -34, -330), Fill(White.Fade(0.4f)))
            );
        }

        canvas.DrawOval(0, 6, 250, 46, Fill(GrassB));
        draw(canvas);
        canvas.Restore();
    }

    public static void Hills(SKCanvas canvas)
    {
        canvas.DrawShaded(Star(96, -196, 50, 0.72f, 12, 0.2f), Gold, 2.6f, 4);
        canvas.DrawShaded(Oval(96, -196, 27, 27), Lamp.Lighten(0.3f), 2, 3);
        DrawClouds(canvas, (-92, -206, 1), (20, -258, 0.7f));
        canvas.DrawShaded(Oval(-130, 10, 150, 104), Green.Lighten(0.24f), 2.6f, 5);
        canvas.DrawShaded(Oval(130, 16, 160, 92), GrassB, 2.6f, 5);
        canvas.DrawScaled(-150, -76, 0.9f, Buildings.Mill);
        canvas.DrawShaded(Oval(0, 40, 260, 84), GrassA, 2.6f, 5);
    }

    public static void Clouds(SKCanvas canvas) =>
        DrawClouds(
            canvas,
            (-20, -262, 0.8f),
            (-124, -190, 1.3f),
            (112, -206, 1.5f),
            (-10, -120, 1.6f),
            (-160, -60, 2.2f),
            (150, -70, 2.4f)
        );

    public static void Night(SKCanvas canvas)
    {
        canvas.DrawShaded(Oval(104, -204, 38, 38), Lamp.Lighten(0.3f), 2.6f, 4);
        foreach (
            var (x, y, size) in ((float, float, float)[])
                [(-20, -268, 13), (-128, -202, 17), (30, -190, 10), (-58, -150, 12), (160, -130, 11), (-184, -126, 9)]
        )
        {
            canvas.DrawShaded(Star(x, y, size, 0.5f, 5, 0.2f), Gold, 2, 2);
        }

        canvas.DrawShaded(Oval(-120, 16, 170, 90), Calm.Darken(0.3f), 2.6f, 5);
        canvas.DrawShaded(Oval(130, 24, 180, 84), Mint.Darken(0.3f), 2.6f, 5);
    }

    public static void Wardrobe(SKCanvas canvas)
    {
        canvas.DrawShaded(Box(-92, -250, 184, 236, 12), Wood, 3, 6);
        canvas.DrawShaded(Box(-102, -264, 204, 24, 10), Wood.Lighten(0.18f), 3, 4);
        canvas.DrawRoundRect(-76, -232, 152, 204, 8, 8, Fill(SoilDeep));
        canvas.DrawLine(-74, -214, 74, -214, Line(Gold, 6));
        foreach (var (x, color) in ((float, SKColor)[])[(-46, Coral), (-4, Blue), (40, Lilac)])
        {
            canvas.DrawShaded(RoundedPolygon(12, x - 13, -204, x + 13, -204, x + 29, -88, x - 29, -88), color, 2.4f, 4);
            canvas.DrawLine(x, -214, x, -204, Line(Gold, 3));
        }

        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(
                RoundedPolygon(8, side * 92, -248, side * 150, -228, side * 150, -2, side * 92, -18),
                Wood.Lighten(0.1f),
                2.8f,
                5
            );
            canvas.DrawCircle(side * 104, -128, 5, Fill(Gold));
        }
    }

    // Steps with a present on each, for endless packs.
    public static void Steps(SKCanvas canvas)
    {
        SKColor[] colors = [Coral, Blue, Mint, Lilac];
        for (int i = 3; i >= 0; i--)
        {
            float x = -132 + i * 82;
            float height = 52 + i * 54;
            canvas.DrawShaded(Box(x - 40, -height, 82, height + 10, 7), Cream.Darken(i * 0.02f), 2.8f, 5);
            canvas.DrawShaded(Box(x - 44, -height - 6, 90, 16, 7), colors[i].Lighten(0.2f), 2.4f, 3);
            canvas.DrawScaled(x, -height - 8, 0.6f, gift => PackFigureParts.Gift(gift, colors[i]));
        }
    }

    private static void DrawClouds(SKCanvas canvas, params (float X, float Y, float Size)[] clouds)
    {
        foreach (var (x, y, size) in clouds)
        {
            using var cloud = OvalUnion(
                x - 30 * size,
                y,
                26 * size,
                15 * size,
                x,
                y - 12 * size,
                28 * size,
                22 * size,
                x + 30 * size,
                y,
                28 * size,
                15 * size
            );
            canvas.DrawShaded(cloud, White, 2.4f, 4);
        }
    }

    public static void PaperTree(SKCanvas canvas, SKColor color)
    {
        canvas.DrawShaded(Box(-11, -70, 22, 72, 4), Wood.Lighten(0.1f), 2.6f, 4);
        using var crown = OvalUnion(-30, -96, 34, 32, 30, -94, 34, 32, 0, -130, 38, 38, 0, -86, 34, 26);
        canvas.DrawPath(crown, Line(color.Darken(0.45f), 11));
        canvas.DrawPath(crown, Line(White, 7));
        canvas.DrawShaded(crown, color.Lighten(0.08f), 0, 6);
        foreach (var (x, y) in ((float, float)[])[(-30, -98), (2, -132), (28, -90), (-6, -88)])
        {
            canvas.DrawShaded(Oval(x, y, 7, 7), color == Green ? Stop : Cream, 1.8f, 2);
        }
    }

    public static void Hedge(SKCanvas canvas)
    {
        for (int i = -3; i <= 3; i++)
        {
            using var bush = OvalUnion(i * 58 - 14, -12, 22, 18, i * 58 + 14, -12, 22, 18, i * 58, -24, 22, 18);
            canvas.DrawPath(bush, Line(Green.Darken(0.45f), 9));
            canvas.DrawPath(bush, Line(White, 5.4f));
            canvas.DrawShaded(bush, Green.Lighten(0.1f + (i & 1) * 0.14f), 0, 4);
            canvas.DrawCircle(i * 58 - 8, -20, 4.6f, Fill(i % 2 == 0 ? Pink : Cream));
            canvas.DrawCircle(i * 58 + 12, -12, 4.6f, Fill(Gold));
        }
    }
}
