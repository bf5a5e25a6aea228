using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Engine;

/// <summary>Paints the interface's surfaces: cream paper in a caramel frame, buttons with a thick lower lip.</summary>
public static class Surfaces
{
    public static SKRect Inset(this SKRect rect, float by) => new(rect.Left + by, rect.Top + by, rect.Right - by, rect.Bottom - by);

    public static void DrawPlate(
        this SKCanvas canvas,
        SKRect rect,
        float radius,
        SKColor top,
        SKColor bottom,
        SKColor edge = default,
        float width = 3
    )
    {
        canvas.DrawRoundRect(rect, radius, radius, VerticalGradient(rect, top, bottom));
        if (edge != default)
        {
            canvas.DrawRoundRect(rect.Inset(width / 2), radius - width / 2, radius - width / 2, Line(edge, width));
        }
    }

    /// <summary>A sheet of paper in a caramel frame, with a stitched seam in variant 1.</summary>
    public static void Panel(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        for (int i = 0; i < 3; i++)
        {
            var shadow = rect.Inset(10 - 3 * i);
            shadow.Offset(0, 13);
            canvas.DrawRoundRect(shadow, 36 + 3 * i, 36 + 3 * i, Line(Veil.Fade(0.2f - i * 0.05f), 20));
        }

        canvas.DrawPlate(rect.Inset(11), 34, Paper, PaperDeep.Lighten(0.35f));
        canvas.DrawRoundRect(rect.Inset(8), 38, 38, Line(Frame, 13));
        canvas.DrawRoundRect(rect.Inset(6), 39, 39, Line(Frame.Lighten(0.4f), 3));
        canvas.DrawRoundRect(rect.Inset(14), 32, 32, Line(Frame.Darken(0.14f), 2.5f));
        canvas.DrawRoundRect(rect.Inset(2), 42, 42, Line(FrameDark, 4));
        if (key.Variant == 1)
        {
            using var stitch = Dashed(PaperLine, 2.5f, 11, 9);
            canvas.DrawRoundRect(rect.Inset(24), 24, 24, stitch);
        }
    }

    /// <summary>A white card on the paper. Variant 1 is lit, to show that something waits for the player.</summary>
    public static void Card(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        bool isLit = key.Variant == 1;
        canvas.DrawRoundRect(rect.Left, rect.Top + 5, rect.Width, rect.Height, 22, 22, Fill(Frame.Darken(0.2f).Fade(0.5f)));
        canvas.DrawPlate(
            rect,
            22,
            isLit ? Lamp.Lighten(0.7f) : White,
            isLit ? Lamp.Lighten(0.1f) : PaperDeep.Lighten(0.55f),
            isLit ? Buy.Darken(0.1f) : PaperLine,
            2.5f
        );
    }

    /// <summary>A button with face, gloss and lip. In variant 1 it is pressed: the face sinks onto the lip.</summary>
    public static void Button(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        var color = key.Color;
        float radius = MathF.Min(rect.Height * 0.42f, 26);
        float lip = LipOf(rect.Height);
        var outer = rect.Inset(-2.5f);
        canvas.DrawRoundRect(outer, radius + 2.5f, radius + 2.5f, Fill(color.Darken(0.55f)));
        canvas.DrawRoundRect(rect, radius, radius, Fill(color.Darken(0.24f)));
        var face = SKRect.Create(rect.Left, rect.Top + (key.Variant == 1 ? lip - 1 : 0), rect.Width, rect.Height - lip);
        canvas.DrawPlate(face, radius, color.Lighten(0.3f), color);
        var gloss = SKRect.Create(face.Left + 7, face.Top + 4, face.Width - 14, face.Height * 0.36f);
        canvas.DrawPlate(gloss, radius * 0.6f, White.Fade(0.5f), White.Fade(0.12f));
    }

    public static float LipOf(float height) => Math.Clamp(height * 0.1f, 4, 7);

    /// <summary>The title's ribbon with leaves at its ends.</summary>
    public static void Ribbon(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float x = rect.MidX;
        float y = rect.MidY + 2;
        float w = rect.Width - 60;
        canvas.Translate(x, y);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            float end = side * w / 2;
            foreach (var (turn, size) in ((int, int)[])[(-64, 40), (-36, 46), (-8, 36)])
            {
                canvas.DrawShaded(Leaf(end - side * 14, -8, size, 19, side > 0 ? turn : 180 - turn), Green, 2.4f);
            }

            var tail = RoundedPolygon(
                4,
                end - side * 26,
                -16,
                end + side * 30,
                -16,
                end + side * 14,
                10,
                end + side * 30,
                36,
                end - side * 26,
                36
            );
            canvas.DrawShaded(tail, key.Color.Darken(0.14f), 3);
            canvas.DrawPath(RoundedPolygon(1, end - side * 26, 36, end, 25, end - side * 26, 25), Fill(key.Color.Darken(0.5f)));
        }

        canvas.DrawShaded(Box(-w / 2, -32, w, 60, 14), key.Color, 3, 4);
    }

    public static void Back(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        DrawCorner(canvas, rect, Calm, key.Variant);
        canvas.DrawLine(-11, key.Variant, 11, key.Variant, Line(White, 7));
        canvas.DrawLine(-11, key.Variant, -2, -9 + key.Variant, Line(White, 7));
        canvas.DrawLine(-11, key.Variant, -2, 9 + key.Variant, Line(White, 7));
    }

    public static void Close(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        DrawCorner(canvas, rect, Stop, key.Variant);
        foreach (int slope in (ReadOnlySpan<int>)[-9, 9])
        {
            canvas.DrawLine(-9, -slope + key.Variant, 9, slope + key.Variant, Line(White, 7));
        }
    }

    // The round button in the corner of a page, without its sign. From here on, its middle is the origin.
    private static void DrawCorner(SKCanvas canvas, SKRect rect, SKColor color, int depth)
    {
        canvas.Translate(rect.MidX, rect.MidY);
        canvas.DrawShaded(Oval(0, 3, 27, 27), color.Darken(0.2f), 3, 0);
        canvas.DrawShaded(Oval(0, depth, 26, 26), color, 0, 4);
    }

    public static void Tab(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        bool isOn = key.Variant == 1;
        canvas.DrawPlate(
            rect,
            20,
            isOn ? Buy.Lighten(0.45f) : PaperDeep,
            isOn ? Buy : PaperLine.Darken(0.06f),
            isOn ? Buy.Darken(0.45f) : Frame.Darken(0.1f)
        );
    }

    /// <summary>The frame of an item's tile. The variant is the quality. S has a gilt edge, SS a rainbow.</summary>
    public static void Slot(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        int quality = Math.Clamp(key.Variant, 0, 4);
        var color = Quality[quality];
        float k = rect.Width / 136;
        float round = 26 * k;
        float edge = 6 * k;
        canvas.DrawRoundRect(rect.Left, rect.Top + 4 * k, rect.Width, rect.Height, round, round, Fill(color.Darken(0.42f)));
        canvas.DrawPlate(rect, round, color.Lighten(0.25f), color.Darken(0.05f));
        if (quality >= 3)
        {
            SKColor[] shine =
                quality == 3
                    ? [Lamp.Lighten(0.6f), Buy, Lamp.Lighten(0.6f), Buy, Lamp.Lighten(0.6f)]
                    : [Gold, Colors.Rgb(0xFF8BC4), Colors.Rgb(0x9AA8FF), Colors.Rgb(0x7FE6D0), Gold];
            using var rim = Line(White, 3.4f * k).Clone();
            rim.Shader = SKShader.CreateSweepGradient(new SKPoint(rect.MidX, rect.MidY), shine);
            canvas.DrawRoundRect(rect.Inset(1.7f * k), round, round, rim);
        }

        canvas.DrawPlate(rect.Inset(edge), round - edge, Paper, color.Lighten(0.62f), color.Darken(0.12f), 1.6f);
        canvas.DrawRoundRect(
            rect.Inset(edge + 2),
            round - edge,
            round - edge,
            RadialGradient(rect.MidX, rect.MidY, rect.Width * 0.46f, White, White.Fade(0))
        );
    }

    public static void Dot(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.Translate(rect.MidX, rect.MidY);
        canvas.DrawCircle(0, 0, 12, Fill(White));
        canvas.DrawCircle(0, 0, 9.4f, Fill(Alarm));
        canvas.DrawCircle(-2.5f, -3, 3, Fill(White.Fade(0.6f)));
    }

    public static void Knob(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawShaded(Oval(rect.MidX, rect.MidY, 20, 20), Cream, 2.5f);

    public static void Check(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.Translate(rect.MidX, rect.MidY);
        bool isOn = key.Variant == 1;
        canvas.DrawShaded(Box(-16, -16, 32, 32, 9), isOn ? Go : Cream, 2.4f, 2);
        if (isOn)
        {
            canvas.DrawLine(-8, 0, -2, 7, Line(White, 6));
            canvas.DrawLine(-2, 7, 9, -7, Line(White, 6));
        }
    }

    public static void Badge(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawShaded(Box(rect.Left, rect.Top, rect.Width, rect.Height, 10), key.Color, 2.4f, 2);

    public static void Tag(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float w = rect.Width;
        float h = rect.Height;
        canvas.DrawShaded(RoundedPolygon(5, 0, 0, w, 0, w - 9, h / 2, w, h, 0, h), key.Color, 2.4f, 2);
    }

    /// <summary>The dark plate over the map that shows an amount of a currency.</summary>
    public static void Purse(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawPlate(rect, rect.Height / 2, Ink.Fade(0.72f), Ink.Fade(0.58f), Cream.Fade(0.85f), 2.4f);

    public static void Plus(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.Translate(rect.MidX, rect.MidY);
        canvas.DrawShaded(Oval(0, 0, 14, 14), Go, 2, 2);
        canvas.DrawLine(-7, 0, 7, 0, Line(White, 4.5f));
        canvas.DrawLine(0, -7, 0, 7, Line(White, 4.5f));
    }

    /// <summary>An arrow that leads to another place or page.</summary>
    public static void Arrow(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.Translate(rect.MidX, rect.MidY);
        canvas.DrawShaded(Oval(0, 0, 18, 18), Go, 2, 2);
        canvas.DrawLine(-3, -7, 4, 0, Line(White, 5));
        canvas.DrawLine(4, 0, -3, 7, Line(White, 5));
    }

    public static void Input(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawPlate(rect, 18, White, Paper, key.Variant == 1 ? Buy : PaperLine, 3);
}
