using System.Numerics;
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Engine;

/// <summary>Paints the furniture of places, besides the panels, cards and buttons of <see cref="Surfaces"/>.</summary>
public static class PageSurfaces
{
    /// <summary>Paper that rises from the lower edge of the screen.</summary>
    public static void Sheet(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        Surfaces.Panel(
            canvas,
            new SKRect(rect.Left, rect.Top, rect.Right, rect.Bottom + 90),
            new PaintCache.Key("Panel", rect.Width, rect.Height + 90)
        );

    /// <summary>The counter at the front of a place: paper below a wooden edge, under an awning in the key's colour. Variant 1 has no awning.</summary>
    public static void Counter(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        for (int i = 0; i < 4; i++)
        {
            canvas.DrawRoundRect(rect.Left - 20, rect.Top - 14 - i * 5, rect.Width + 40, 70, 30, 30, Fill(Plum.Fade(0.06f)));
        }

        canvas.DrawRect(
            rect.Left - 20,
            rect.Top,
            rect.Width + 40,
            rect.Height + 40,
            VerticalGradient(rect, Paper, PaperDeep.Lighten(0.25f))
        );
        Boards(canvas, rect);
        if (key.Variant == 0)
        {
            Awning(canvas, new SKRect(rect.Left - 6, rect.Top, rect.Right + 6, rect.Top + 46), key);
        }

        canvas.DrawShaded(Box(rect.Left - 20, rect.Top - 12, rect.Width + 40, 26, 9), Frame, 3, 4);
        canvas.DrawLine(rect.Left, rect.Top - 4, rect.Right, rect.Top - 4, Line(Frame.Lighten(0.45f), 3));
    }

    // The boards of a counter's front, at both sides of what lies on it.
    private static void Boards(SKCanvas canvas, SKRect rect)
    {
        const float breadth = 74;
        for (float x = Screen.DesignSize.X / 2 + breadth / 2; x < rect.Width / 2; x += breadth)
        {
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            {
                canvas.DrawLine(rect.MidX + side * x, rect.Top, rect.MidX + side * x, rect.Bottom, Line(PaperLine.Fade(0.75f), 4));
                canvas.DrawLine(rect.MidX + side * x + 4, rect.Top, rect.MidX + side * x + 4, rect.Bottom, Line(White.Fade(0.8f), 3));
            }
        }
    }

    /// <summary>A striped awning in the key's colour, seen from the front.</summary>
    public static void Awning(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        int count = (int)MathF.Round(rect.Width / 62) | 1;
        float width = rect.Width / count;
        float drop = rect.Height * 0.72f;
        var shade = SKRect.Create(rect.Left + 9, rect.Top + 20, rect.Width - 18, rect.Height);
        canvas.DrawRoundRect(shade, 16, 16, VerticalGradient(shade, Frame.Darken(0.3f).Fade(0.4f), Frame.Darken(0.3f).Fade(0.12f)));
        for (int i = 0; i < count; i++)
        {
            var color = i % 2 == 0 ? key.Color : Cream;
            float x = rect.Left + i * width;
            canvas.DrawShaded(
                Shape(b =>
                {
                    b.MoveTo(x, rect.Top);
                    b.LineTo(x + width, rect.Top);
                    b.LineTo(x + width, rect.Top + drop);
                    b.CubicTo(x + width, rect.Bottom + 6, x, rect.Bottom + 6, x, rect.Top + drop);
                    b.Close();
                }),
                color,
                2,
                0
            );
            canvas.DrawRect(
                x,
                rect.Top,
                width,
                20,
                VerticalGradient(SKRect.Create(x, rect.Top, width, 20), White.Fade(0.4f), White.Fade(0))
            );
            canvas.DrawRect(
                x + 1,
                rect.Top + drop - 12,
                width - 2,
                12,
                VerticalGradient(SKRect.Create(x, rect.Top + drop - 12, width, 12), Plum.Fade(0), Plum.Fade(0.14f))
            );
        }

        canvas.DrawShaded(Box(rect.Left - 8, rect.Top - 12, rect.Width + 16, 20, 9), Frame, 3, 4);
    }

    /// <summary>A ribbon for the title, on two strings.</summary>
    public static void Sign(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        foreach (float x in (ReadOnlySpan<float>)[rect.Left + 74, rect.Right - 74])
        {
            canvas.DrawLine(x, rect.Top - 60, x, rect.Top + 8, Line(FrameDark, 9));
            canvas.DrawLine(x, rect.Top - 60, x, rect.Top + 8, Line(Frame.Lighten(0.3f), 4));
        }

        Surfaces.Ribbon(canvas, rect, key);
    }

    /// <summary>The star with many points behind a level.</summary>
    public static void LevelStar(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawShaded(Star(rect.MidX, rect.MidY, rect.Width * 0.56f, 0.84f, 9, 0.3f), key.Color, 3, 4);

    public static void SheetTab(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        bool isOn = key.Variant == 1;
        float top = rect.Top + (isOn ? 0 : 14);
        using var shape = RoundedPolygon(
            24,
            rect.Left + 3,
            top + 3,
            rect.Right - 3,
            top + 3,
            rect.Right - 3,
            rect.Bottom + 40,
            rect.Left + 3,
            rect.Bottom + 40
        );
        canvas.Save();
        canvas.ClipRect(new SKRect(rect.Left - 6, rect.Top - 6, rect.Right + 6, rect.Bottom));
        canvas.DrawPath(shape, Line(FrameDark, 6));
        canvas.DrawPath(
            shape,
            isOn ? VerticalGradient(rect, White, Paper) : VerticalGradient(rect, Frame.Lighten(0.16f), Frame.Darken(0.12f))
        );
        using var inner = RoundedPolygon(
            18,
            rect.Left + 8,
            top + 8,
            rect.Right - 8,
            top + 8,
            rect.Right - 8,
            rect.Bottom + 40,
            rect.Left + 8,
            rect.Bottom + 40
        );
        canvas.DrawPath(inner, Line(isOn ? PaperLine : Frame.Lighten(0.4f), 2.5f));
        canvas.Restore();
    }

    /// <summary>A speech bubble. Its tail is at the left, in variant 1 at the right, in 2 in the middle, in higher ones that far from the left.</summary>
    public static void SpeechBubble(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float x = key.Variant switch
        {
            0 => rect.Left + 60,
            1 => rect.Right - 60,
            2 => rect.MidX,
            var at => rect.Left + at,
        };
        float lean = key.Variant switch
        {
            0 => -22,
            1 => 22,
            _ => 0,
        };
        using var tail = RoundedPolygon(4, x - 18, rect.Bottom - 16, x + 18, rect.Bottom - 16, x + lean, rect.Bottom + 22);
        using var box = Box(rect.Left, rect.Top, rect.Width, rect.Height, MathF.Min(28, rect.Height * 0.46f));
        using var whole = tail.Op(box, SKPathOp.Union);
        canvas.DrawPath(whole.Moved(0, 6), Fill(Plum.Fade(0.2f)));
        canvas.DrawPath(whole, Line(Frame, 8));
        canvas.DrawPath(whole, VerticalGradient(rect, White, Paper));
    }

    /// <summary>A small pill for a number beside its picture.</summary>
    public static void Pill(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawPlate(rect, rect.Height / 2, White.Fade(0.96f), Paper.Fade(0.92f), Frame, 3);

    /// <summary>A round button with a lip. Its face has the key's colour.</summary>
    public static void Disc(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float r = rect.Width / 2;
        canvas.DrawCircle(rect.MidX + 2, rect.MidY + 9, r, Fill(Plum.Fade(0.2f)));
        canvas.DrawCircle(rect.MidX, rect.MidY + 2, r + 2, Fill(key.Color.Darken(0.55f)));
        canvas.DrawCircle(rect.MidX, rect.MidY + 3, r - 1, Fill(key.Color.Darken(0.22f)));
        float sink = key.Variant == 1 ? 2 : -2;
        canvas.DrawCircle(rect.MidX, rect.MidY + sink, r - 1, VerticalGradient(rect, key.Color.Lighten(0.35f), key.Color));
        canvas.DrawCircle(rect.MidX, rect.MidY + sink, r - 8, VerticalGradient(rect, White, Paper));
    }

    /// <summary>An arrow from an old value to a new one.</summary>
    public static void ChangeArrow(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float h = rect.Height;
        float y = rect.MidY;
        float neck = rect.Right - h * 0.56f;
        canvas.DrawShaded(
            RoundedPolygon(
                h * 0.1f,
                rect.Left,
                y - h * 0.16f,
                neck,
                y - h * 0.16f,
                neck,
                y - h * 0.44f,
                rect.Right,
                y,
                neck,
                y + h * 0.44f,
                neck,
                y + h * 0.16f,
                rect.Left,
                y + h * 0.16f
            ),
            key.Color,
            2,
            2
        );
    }

    /// <summary>An arrow for foldable content. It points to the right while the content is hidden, and in variant 1 down.</summary>
    public static void FoldArrow(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float r = rect.Width / 2;
        float reach = r * 0.42f;
        float tip = r * 0.24f;
        canvas.Translate(rect.MidX, rect.MidY);
        canvas.DrawShaded(Oval(0, 0, r, r), Cream, 2.4f, 3);
        canvas.RotateDegrees(key.Variant == 1 ? 90 : 0);
        canvas.DrawLine(-tip * 0.7f, -reach, tip, 0, Line(FrameDark, r * 0.28f));
        canvas.DrawLine(tip, 0, -tip * 0.7f, reach, Line(FrameDark, r * 0.28f));
    }

    /// <summary>The light in the middle of rays.</summary>
    public static void Rays(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float x = rect.MidX;
        float y = rect.MidY;
        float r = MathF.Min(rect.Width, rect.Height) * 0.35f;
        canvas.DrawCircle(x, y, r, RadialGradient(x, y, r, White.Fade(0.85f), key.Color.Fade(0.4f), key.Color.Fade(0)));
    }

    /// <summary>A glow around something. It is painted once, which is much faster than a tinted particle of this size.</summary>
    public static void Glow(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawOval(
            rect.MidX,
            rect.MidY,
            rect.Width / 2,
            rect.Height / 2,
            RadialGradient(rect.MidX, rect.MidY, rect.Width / 2, key.Color.Fade(0.85f), key.Color.Fade(0.4f), key.Color.Fade(0))
        );

    /// <summary>A soft shadow under somebody's feet.</summary>
    public static void Shadow(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawOval(rect.MidX, rect.MidY, rect.Width / 2, rect.Height / 2, Fill(Plum.Fade(0.18f)));

    /// <summary>A plinth on which something is shown: a round piece of lawn on a base in the colour of its quality.</summary>
    public static void Plinth(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float x = rect.MidX;
        float rx = rect.Width / 2;
        float ry = rect.Height * 0.33f;
        float top = rect.Top + ry;
        float foot = rect.Bottom - ry;
        canvas.DrawOval(x + 12, foot + 9, rx, ry, Fill(Plum.Fade(0.22f)));
        using var side = Shape(b =>
        {
            b.MoveTo(x - rx, top);
            b.LineTo(x - rx * 0.97f, foot);
            b.CubicTo(x - rx * 0.97f, foot + ry * 1.33f, x + rx * 0.97f, foot + ry * 1.33f, x + rx * 0.97f, foot);
            b.LineTo(x + rx, top);
            b.Close();
        });
        canvas.DrawShaded(side, key.Color, 3, 4);
        canvas.DrawShaded(Oval(x, top, rx, ry), Cream, 3, 3);
        canvas.DrawShaded(Oval(x, top - 2, rx * 0.9f, ry * 0.84f), GrassB, 0, 4);
        canvas.DrawOval(x, top - 2, rx * 0.6f, ry * 0.5f, Fill(GrassA.Lighten(0.3f)));
    }

    /// <summary>An arched recess with its own light, in the colour of the quality of the figure in it.</summary>
    public static void Niche(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        var color = key.Color;
        float round = MathF.Min(rect.Width * 0.46f, 84);
        using var arch = Arch(rect, round);
        using var hollow = Arch(rect.Inset(8), round - 8);
        canvas.DrawPath(arch.Moved(0, 6), Fill(color.Darken(0.5f).Fade(0.6f)));
        canvas.DrawShaded(arch, color, 2.4f, 3);
        canvas.DrawPath(hollow, VerticalGradient(rect, White, color.Lighten(0.66f), color.Lighten(0.3f)));
        canvas.Save();
        canvas.ClipPath(hollow, SKClipOperation.Intersect, antialias: true);
        canvas.DrawOval(
            rect.MidX,
            rect.Bottom - 10,
            rect.Width * 0.6f,
            46,
            VerticalGradient(new SKRect(0, rect.Bottom - 56, 1, rect.Bottom), GrassA, GrassB)
        );
        canvas.Restore();
        canvas.DrawPath(hollow, Line(color.Darken(0.2f), 2));
    }

    /// <summary>A china plate, seen from the front, for a dish that is being made. Variant 1 is still empty.</summary>
    public static void Dish(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        var color = key.Color == default ? White : key.Color;
        canvas.DrawOval(rect.MidX, rect.MidY + 7, rect.Width / 2, rect.Height / 2, Fill(Plum.Fade(0.18f)));
        canvas.DrawShaded(Oval(rect.MidX, rect.MidY, rect.Width / 2, rect.Height / 2), color, 2.4f, 4);
        canvas.DrawOval(
            rect.MidX,
            rect.MidY - 1,
            rect.Width * 0.37f,
            rect.Height * 0.36f,
            Fill(color.Darken(key.Variant == 1 ? 0.12f : 0.06f))
        );
        if (key.Variant == 1)
        {
            using var dashes = Dashed(color.Darken(0.28f), 3, 8, 8);
            canvas.DrawOval(rect.MidX, rect.MidY, rect.Width * 0.42f, rect.Height * 0.41f, dashes);
        }
    }

    /// <summary>A shelf. Things stand on its upper edge.</summary>
    public static void Shelf(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        var wood = key.Color == default ? Wood : key.Color;
        canvas.DrawRect(
            rect.Left + 4,
            rect.Bottom,
            rect.Width - 8,
            14,
            VerticalGradient(SKRect.Create(rect.Left, rect.Bottom, rect.Width, 14), Plum.Fade(0.2f), Plum.Fade(0))
        );
        if (rect.Height < 30)
        {
            canvas.DrawShaded(Box(rect.Left, rect.Top, rect.Width, rect.Height, 7), wood.Lighten(0.12f), 2.5f, 4);
            canvas.DrawLine(rect.Left + 8, rect.Top + 5, rect.Right - 8, rect.Top + 5, Line(White.Fade(0.4f), 3));
            return;
        }

        canvas.DrawShaded(Box(rect.Left + 4, rect.Top + 12, rect.Width - 8, rect.Height - 12, 12), wood, 3, 4);
        canvas.DrawShaded(Box(rect.Left, rect.Top, rect.Width, MathF.Min(26, rect.Height * 0.46f), 10), wood.Lighten(0.22f), 3, 3);
    }

    /// <summary>The back of a cupboard, behind its shelves.</summary>
    public static void Cupboard(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawRoundRect(rect.Left - 4, rect.Top + 12, rect.Width + 8, rect.Height + 4, 26, 26, Fill(Plum.Fade(0.25f)));
        canvas.DrawShaded(Box(rect.Left, rect.Top, rect.Width, rect.Height, 24), Wood.Lighten(0.1f), 4, 6);
        var inner = rect.Inset(20);
        canvas.DrawPlate(inner, 12, Wood.Darken(0.16f), Wood.Lighten(0.04f), Wood.Darken(0.5f));
        for (float x = inner.Left + 66; x < inner.Right - 20; x += 66)
        {
            canvas.DrawLine(x, inner.Top + 4, x, inner.Bottom - 4, Line(Wood.Darken(0.34f).Fade(0.45f), 2.5f));
        }

        canvas.DrawRect(
            inner.Left,
            inner.Top,
            inner.Width,
            26,
            VerticalGradient(SKRect.Create(inner.Left, inner.Top, inner.Width, 26), Plum.Fade(0.35f), Plum.Fade(0))
        );
    }

    /// <summary>A slip of paper under a pin, torn off at the lower edge.</summary>
    public static void Slip(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        int teeth = (int)(rect.Width / 22);
        float step = rect.Width / teeth;
        using var paper = Shape(b =>
        {
            b.MoveTo(rect.Left, rect.Top + 10);
            b.QuadTo(rect.Left, rect.Top, rect.Left + 10, rect.Top);
            b.LineTo(rect.Right - 10, rect.Top);
            b.QuadTo(rect.Right, rect.Top, rect.Right, rect.Top + 10);
            b.LineTo(rect.Right, rect.Bottom - 8);
            for (int i = teeth - 1; i >= 0; i--)
            {
                b.QuadTo(rect.Left + (i + 0.5f) * step, rect.Bottom + 8, rect.Left + i * step, rect.Bottom - 8);
            }

            b.Close();
        });
        canvas.DrawPath(paper.Moved(3, 8), Fill(Plum.Fade(0.2f)));
        canvas.DrawShaded(paper, key.Color == default ? Cream.Lighten(0.4f) : key.Color, 2.4f, 0);
        // The pin is of brass, because a red one would look like a red dot.
        canvas.DrawShaded(Oval(rect.MidX, rect.Top + 2, 10, 10), Gold, 2, 3);
    }

    /// <summary>A treasure chest: closed in variant 0, open and full in 1, open and empty in 2. The key's colour is that of its bands.</summary>
    public static void Chest(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.Translate(rect.MidX, rect.Bottom);
        canvas.Scale(rect.Width / 120);
        bool isOpen = key.Variant > 0;
        canvas.DrawOval(6, -6, 58, 12, Fill(Plum.Fade(0.25f)));
        if (isOpen)
        {
            canvas.DrawShaded(RoundedPolygon(12, -54, -54, -48, -96, 48, -96, 54, -54), Wood.Darken(0.1f), 3, 4);
            canvas.DrawShaded(RoundedPolygon(8, -44, -54, -40, -86, 40, -86, 44, -54), SoilDeep, 0, 0);
            if (key.Variant == 1)
            {
                canvas.DrawCircle(0, -60, 62, RadialGradient(0, -60, 62, Lamp.Lighten(0.5f), Lamp.Fade(0)));
                canvas.DrawShaded(OvalUnion(-28, -54, 20, 16, 0, -60, 24, 20, 28, -54, 20, 16), Gold, 2.4f, 3);
                foreach (var (x, y) in ((float, float)[])[(-24, -60), (2, -70), (25, -60)])
                {
                    canvas.DrawShaded(Oval(x, y, 10, 10), Gold.Lighten(0.2f), 2, 2);
                }

                canvas.DrawShaded(RoundedPolygon(2, -12, -66, -4, -78, 6, -78, 13, -66, 0, -52), Calm.Lighten(0.2f), 2, 2);
            }
        }
        else
        {
            canvas.DrawShaded(RoundedPolygon(26, -54, -46, -52, -88, 52, -88, 54, -46), Wood.Lighten(0.08f), 3, 5);
        }

        canvas.DrawShaded(Box(-54, -54, 108, 50, 10), Wood, 3, 4);
        foreach (float x in (ReadOnlySpan<float>)[-42, 28])
        {
            canvas.DrawShaded(Box(x, isOpen ? -54 : -86, 14, isOpen ? 50 : 82, 4), key.Color, 2, 2);
        }

        canvas.DrawShaded(Box(-56, -58, 112, 12, 5), key.Color, 2.4f, 2);
        canvas.DrawShaded(Box(-13, -60, 26, 28, 7), key.Color.Lighten(0.3f), 2.4f, 2);
        canvas.DrawCircle(0, -48, 4.4f, Fill(key.Color.Darken(0.6f)));
        canvas.DrawLine(0, -48, 0, -40, Line(key.Color.Darken(0.6f), 4));
    }

    /// <summary>A smooth line through all points.</summary>
    public static SKPath SmoothPath(Vector2[] points) =>
        Shape(b =>
        {
            b.MoveTo(points[0].X, points[0].Y);
            for (int i = 0; i + 1 < points.Length; i++)
            {
                Vector2 before = points[Math.Max(i - 1, 0)];
                Vector2 from = points[i];
                Vector2 to = points[i + 1];
                Vector2 after = points[Math.Min(i + 2, points.Length - 1)];
                Vector2 one = from + (to - before) / 6;
                Vector2 two = to - (after - from) / 6;
                b.CubicTo(one.X, one.Y, two.X, two.Y, to.X, to.Y);
            }
        });

    /// <summary>A shape with a round top and soft lower corners.</summary>
    public static SKPath Arch(SKRect r, float round) =>
        Shape(b =>
        {
            b.MoveTo(r.Left, r.Bottom - 18);
            b.LineTo(r.Left, r.Top + round);
            b.QuadTo(r.Left, r.Top, r.MidX, r.Top);
            b.QuadTo(r.Right, r.Top, r.Right, r.Top + round);
            b.LineTo(r.Right, r.Bottom - 18);
            b.QuadTo(r.Right, r.Bottom, r.Right - 18, r.Bottom);
            b.LineTo(r.Left + 18, r.Bottom);
            b.QuadTo(r.Left, r.Bottom, r.Left, r.Bottom - 18);
            b.Close();
        });
}
