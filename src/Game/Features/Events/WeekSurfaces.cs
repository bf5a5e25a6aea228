/*
 * Draws each surface straight from the rectangle and key it is given, with no state kept between
 * calls. Cot is the largest and relies on its order, as later parts cover the rough ends of
 * earlier ones. Limit and Aim are dashed lines, Order picks its look from the key's variant, and
 * Rainbow stacks arcs around the middle of the lower edge.
 */
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Game;

/// <summary>Paints surfaces that only the weekly games use: a cot, a card of orders and a rainbow.</summary>
public static class WeekSurfaces
{
    /// <summary>The thickness of the cot's sides, and of its base.</summary>
    public const float Post = 34;
    /// <summary>
    /// The space inside the cot runs from Post within each side down to Bed above the bottom.
    /// Whatever is placed in the cot has to use the same two values.
    /// </summary>
    public const float Bed = 92;

    /// <summary>An open cot. The elves lie between its posts, on the mattress.</summary>
    public static void Cot(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float left = rect.Left + Post;
        float right = rect.Right - Post;
        float floor = rect.Bottom - Bed;
        float top = rect.Top + 40;
        canvas.DrawOval(rect.MidX + 8, rect.Bottom - 4, rect.Width * 0.54f, 22, Fill(Plum.Fade(0.28f)));
        // The back reaches 8 behind each post and 20 below the top of the mattress, so that no gap
        // shows once those are painted over it.
        using var back = Shape(b =>
        {
            b.MoveTo(left - 8, floor + 20);
            b.LineTo(left - 8, top + 46);
            b.CubicTo(left + 90, top + 40, rect.MidX - 150, rect.Top, rect.MidX, rect.Top);
            b.CubicTo(rect.MidX + 150, rect.Top, right - 90, top + 40, right + 8, top + 46);
            b.LineTo(right + 8, floor + 20);
            b.Close();
        });
        canvas.DrawShaded(back, Wood.Lighten(0.12f), 4, 8);
        canvas.Save();
        canvas.ClipPath(back, SKClipOperation.Intersect, antialias: true);
        // Scales around the middle of the floor line and clips to the same outline again. The
        // smaller cloth leaves a rim of wood: about 14 at the top where the back is 500 high, and
        // 10.5 at a side 300 from the middle.
        canvas.Translate(rect.MidX, floor);
        canvas.Scale(0.965f, 0.972f);
        canvas.Translate(-rect.MidX, -floor);
        canvas.ClipPath(back, SKClipOperation.Intersect, antialias: true);
        canvas.DrawPaint(VerticalGradient(rect, key.Color.Darken(0.34f), key.Color.Darken(0.08f), key.Color.Lighten(0.36f)));
        // The quilt, with a button in every corner.
        for (float y = rect.Top - 20, row = 0; y < floor + 40; y += 62, row++)
        {
            // Odd rows shift by half a cell. As 341 is 5.5 cells, even rows have buttons 31 to
            // either side of the middle and odd rows have one right on it.
            for (float x = rect.MidX - 341 + row % 2 * 31; x < rect.Right + 40; x += 62)
            {
                // Both lines end at buttons of the next row, 31 to the side and 62 down, which
                // makes the diamonds.
                canvas.DrawLine(x, y, x + 31, y + 62, Line(key.Color.Darken(0.32f).Fade(0.28f), 3));
                canvas.DrawLine(x, y, x - 31, y + 62, Line(key.Color.Darken(0.32f).Fade(0.28f), 3));
                canvas.DrawPath(Star(x, y, 6, 0.3f, 4, 0), Fill(Lamp.Lighten(0.4f).Fade(0.6f)));
            }
        }

        // Ends the clips and the scaling together; otherwise the posts and the mattress would be
        // cut off and shrunk.
        canvas.Restore();
        foreach (float x in (ReadOnlySpan<float>)[rect.Left, right])
        {
            canvas.DrawShaded(Box(x, top + 26, Post, rect.Bottom - top - 26, 10), Wood, 3.4f, 6);
            canvas.DrawShaded(Oval(x + Post / 2, top + 12, 21, 21), Gold, 3.4f, 5);
        }

        canvas.DrawShaded(RoundedPolygon(20, left - 2, floor, right + 2, floor, right + 2, floor + 54, left - 2, floor + 54), Cream, 3, 6);
        // The limit keeps a stripe of 14 from running past the right end of the mattress.
        for (float x = left + 22; x < right - 14; x += 44)
        {
            canvas.DrawRect(x, floor + 8, 14, 40, Fill(key.Color.Lighten(0.3f).Fade(0.75f)));
        }

        // Painted after the mattress, it hides the lower 14 of it and the ends of the stripes.
        canvas.DrawShaded(Box(rect.Left + 6, floor + 40, rect.Width - 12, 44, 12), Wood.Lighten(0.1f), 3.4f, 6);
        for (int i = -3; i <= 3; i++)
        {
            // The remainder of a negative odd number is -1, so comparing with 0 alternates the
            // colours correctly on both sides: gold at -2, 0 and 2.
            canvas.DrawShaded(Star(rect.MidX + i * 82, floor + 62, 11), i % 2 == 0 ? Gold : Cream, 2, 2);
        }
    }

    /// <summary>The line over which no elf may lie.</summary>
    public static void Limit(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        using var dashes = Dashed(Plum.Fade(0.35f), 9, 18, 16);
        canvas.DrawLine(rect.Left + 8, rect.MidY + 2, rect.Right - 8, rect.MidY + 2, dashes);
        // The same paint serves twice, so the light dashes lie exactly over the wider, darker ones
        // 2 below, which act as their shadow.
        dashes.Color = Stop.Lighten(0.3f);
        dashes.StrokeWidth = 5.5f;
        canvas.DrawLine(rect.Left + 8, rect.MidY, rect.Right - 8, rect.MidY, dashes);
    }

    /// <summary>The line that shows where the next elf will fall.</summary>
    public static void Aim(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        using var dashes = Dashed(White.Fade(0.6f), 5, 14, 16);
        canvas.DrawLine(rect.MidX, rect.Top, rect.MidX, rect.Bottom, dashes);
    }

    /// <summary>
    /// A cell of the card of orders. Variant 0: not enough items, 1: can be delivered, 2: delivered, 3: part of a complete row.
    /// </summary>
    public static void Order(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        // A delivered cell, variant 2, gets only its colour: the star below is for 3 and the
        // stitched seam for 0 and 1.
        var color = key.Variant switch
        {
            1 => Lamp.Lighten(0.35f),
            2 => Green.Lighten(0.6f),
            3 => Gold,
            _ => Cream.Lighten(0.4f),
        };
        // The shadow reaches 2 to the right of the rectangle and 6 below it.
        canvas.DrawRoundRect(rect.Left + 2, rect.Top + 6, rect.Width, rect.Height, 18, 18, Fill(Plum.Fade(0.16f)));
        canvas.DrawShaded(Box(rect.Left, rect.Top, rect.Width, rect.Height, 18), color, 2.4f, 4);
        if (key.Variant == 3)
        {
            canvas.DrawPath(Star(rect.MidX, rect.MidY, rect.Height * 0.46f, 0.8f, 12, 0.2f), Fill(White.Fade(0.5f)));
        }
        else if (key.Variant < 2)
        {
            using var seam = Dashed(color.Darken(0.14f), 2.4f, 8, 7);
            canvas.DrawRoundRect(rect.Inset(8), 12, 12, seam);
        }
    }

    /// <summary>A rainbow from edge to edge, pale enough for items in front of it.</summary>
    public static void Rainbow(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        SKColor[] colors = [Stop, Colors.Rgb(0xFFB067), Lamp, Go, Calm, Colors.Rgb(0xB79CF2)];
        float width = rect.Height * 0.07f;
        for (int i = 0; i < colors.Length; i++)
        {
            // Half a band is taken off the first radius, so its outer edge meets the sides. At 600
            // by 300 a band is 21 and the radii run from 289.5 down to 184.5. The extra 1 in the
            // stroke makes neighbours overlap, so no gaps show. The rectangle must be at least
            // half as high as it is wide to hold the arch.
            canvas.Arc(
                rect.MidX,
                rect.Bottom,
                rect.Width / 2 - width * (i + 0.5f),
                180,
                180,
                colors[i].Lighten(0.3f).Fade(0.62f),
                width + 1
            );
        }
    }
}
