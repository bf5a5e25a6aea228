using static Vantry.Engine.Colors;
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Engine;

/// <summary>
/// The ground between a picture's lower edge and the viewer, as it shows beside the sheet of a wide window. Everything begins a little above the
/// rectangle, so that the picture's edge isn't seen, and is larger nearer to the viewer.
/// </summary>
public static class Foregrounds
{
    // How far everything begins above the rectangle.
    private const float c_TopOverlap = 50;

    // The width in the middle that the sheet hides.
    private const float c_HiddenWidth = 690;

    // The width beside the sheet in a window of 16 : 9.
    private const float c_ReferenceWidth = 1680;

    /// <summary>Grass or sand, with a few plants.</summary>
    public static void Meadow(SKCanvas canvas, SKRect rect, SKColor color)
    {
        foreach (var (x, y, size) in Places(rect, 8))
        {
            canvas.DrawOval(x, y, 150 * size, 26 * size, Fill(color.Lighten(0.14f).Fade(0.55f)));
        }

        int i = 0;
        foreach (var (x, y, size) in Places(rect, 90))
        {
            foreach (int degrees in (ReadOnlySpan<int>)[-116, -88, -60])
            {
                canvas.DrawPath(Leaf(x, y, 13 * size, 4.5f * size, degrees), Fill(color.Darken(0.15f).Fade(0.7f)));
            }

            if (i++ % 4 == 0)
            {
                canvas.DrawShaded(Star(x + 15 * size, y - 4 * size, 7 * size, 0.6f), i % 8 == 1 ? White : Rgb(0xFF9EC0), 1.2f, 1);
                canvas.DrawCircle(x + 15 * size, y - 4 * size, 2.2f * size, Fill(Gold));
            }
        }

        DrawThings(
            canvas,
            rect,
            color,
            ("Bush", -610, 0.2f),
            ("Flowers", -900, 0.34f),
            ("Flowers", 640, 0.27f),
            ("Bush", 960, 0.4f),
            ("Flowers", -560, 0.62f),
            ("Bush", -1060, 0.72f),
            ("Flowers", 880, 0.74f),
            ("Bush", 590, 0.86f)
        );
    }

    /// <summary>Water, with ripples and a few rocks.</summary>
    public static void Water(SKCanvas canvas, SKRect rect, SKColor color)
    {
        int i = 0;
        foreach (var (x, y, size) in Places(rect, 110))
        {
            var foam = color.Lighten(0.5f).Fade(0.3f + i++ % 3 * 0.1f);
            canvas.Arc(x, y, 14 * size, 205, 130, foam, 2.4f * size);
            canvas.Arc(x + 24 * size, y, 14 * size, 205, 130, foam, 2.4f * size);
        }

        DrawThings(
            canvas,
            rect,
            color,
            ("Boat", 800, 0.14f),
            ("Boat", -960, 0.2f),
            ("SeaRock", -620, 0.4f),
            ("SeaRock", 1010, 0.5f),
            ("SeaRock", -1060, 0.8f)
        );
    }

    /// <summary>Clouds, seen from above.</summary>
    public static void Clouds(SKCanvas canvas, SKRect rect, SKColor color)
    {
        // They are lighter than the picture's lower edge.
        var light = color.Lighten(0.7f);
        var begin = rect with { Top = rect.Top - c_TopOverlap };
        canvas.DrawRect(begin, VerticalGradient(begin with { Bottom = rect.Top }, light.Fade(0), light));
        foreach (var (x, y, size) in Places(rect, 26).OrderBy(static place => place.Y))
        {
            using var cloud = OvalUnion(
                x - 70 * size,
                y,
                62 * size,
                26 * size,
                x,
                y - 20 * size,
                70 * size,
                40 * size,
                x + 74 * size,
                y,
                58 * size,
                24 * size
            );
            canvas.DrawPath(cloud, VerticalGradient(cloud.Bounds, White, color.Fade(0)));
        }
    }

    /// <summary>Boards from side to side.</summary>
    public static void Planks(SKCanvas canvas, SKRect rect, SKColor color)
    {
        int row = 0;
        for (float y = rect.Top - c_TopOverlap / 2, height = 76; y < rect.Bottom; y += height, height += 9, row++)
        {
            canvas.DrawRect(rect.Left, y, rect.Width, 2.6f, Fill(color.Darken(0.3f).Fade(0.6f)));
            canvas.DrawRect(rect.Left, y + 2.6f, rect.Width, 2.4f, Fill(White.Fade(0.2f)));
            for (float x = rect.MidX - 1800 + row * 190 % 480; x < rect.Right; x += 480)
            {
                canvas.DrawLine(x, y + 2, x - height * 0.2f, y + height, Line(color.Darken(0.3f).Fade(0.55f), 2.6f));
                canvas.DrawLine(x + 90, y + height * 0.55f, x + 210, y + height * 0.5f, Line(color.Darken(0.25f).Fade(0.3f), 3));
            }
        }
    }

    /// <summary>Boards that run towards the viewer.</summary>
    /// <param name="breadth">The breadth of a board at the upper edge.</param>
    /// <param name="growth">How much broader it is one pixel further down.</param>
    /// <param name="isBetween">Whether the middle is between two boards.</param>
    public static Action<SKCanvas, SKRect, SKColor> Boards(float breadth, float growth, bool isBetween) =>
        (canvas, rect, color) =>
        {
            float first = isBetween ? 0 : 0.5f;
            float top = rect.Top - c_TopOverlap;
            int count = (int)(rect.Width / 2 / (breadth - c_TopOverlap * growth)) + 2;
            float At(float board, float y) => rect.MidX + board * (breadth + (y - rect.Top) * growth);
            for (int i = -count; i <= count; i++)
            {
                float board = i + first;
                if (i % 2 == 0)
                {
                    canvas.DrawPath(
                        RoundedPolygon(
                            0.5f,
                            At(board, top),
                            top,
                            At(board + 1, top),
                            top,
                            At(board + 1, rect.Bottom),
                            rect.Bottom,
                            At(board, rect.Bottom),
                            rect.Bottom
                        ),
                        VerticalGradient(rect, White.Fade(0), White.Fade(0.1f))
                    );
                }

                canvas.DrawLine(At(board, top), top, At(board, rect.Bottom), rect.Bottom, Line(color.Darken(0.16f), 3));
                // The end of a board.
                float end = rect.Top + ScatteredPoint(i + count).Y * rect.Height;
                canvas.DrawLine(At(board, end), end, At(board + 1, end), end, Line(color.Darken(0.16f), 3));
            }
        };

    // Things that stand on the ground: their distance from the middle, and from the upper edge as a part of the height.
    private static void DrawThings(
        SKCanvas canvas,
        SKRect rect,
        SKColor color,
        params ReadOnlySpan<(string Thing, float X, float Y)> things
    )
    {
        foreach (var (thing, dx, down) in things)
        {
            float x = rect.MidX + dx;
            float y = rect.Top + down * rect.Height;
            float size = 1.2f + down * 1.4f;
            canvas.DrawOval(x + 8, y + 2, 30 * size, 9 * size, Fill(color.Darken(0.35f).Fade(0.3f)));
            Sprites.Get("Thing/" + thing).Draw(canvas, x, y, size);
        }
    }

    // Scattered places beside the sheet, with the size of what is there. The count is that of a window of 16 : 9.
    private static IEnumerable<(float X, float Y, float Size)> Places(SKRect rect, int count)
    {
        var random = new Random(count);
        for (int i = 0; i < count * (rect.Width - c_HiddenWidth) / c_ReferenceWidth; i++)
        {
            float x = (ScatteredPoint(i).X - 0.5f) * (rect.Width - c_HiddenWidth);
            float down = random.NextSingle();
            yield return (
                rect.MidX + x + MathF.CopySign(c_HiddenWidth / 2, x),
                rect.Top - c_TopOverlap + down * (rect.Height + c_TopOverlap),
                1 + down * 1.2f
            );
        }
    }
}
