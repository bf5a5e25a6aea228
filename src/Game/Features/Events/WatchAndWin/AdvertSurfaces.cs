/*
 * Paints the television in two layers with room for figures between them. Back fills the glass
 * with a lit stage and curtains, and Front draws the case with a hole where the glass is. Both get
 * the opening from Glass, so they line up only if they are painted with the same rectangle. The
 * colour of the case comes from the key, while the stage has fixed colours.
 */
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Game;

/// <summary>Paints a television without a picture. The figures of an advert stand between its back and its front.</summary>
public static class AdvertSurfaces
{
    /// <summary>
    /// Glass and Front take these margins from the rectangle: the aerial above the case, the feet
    /// below it, the frame around the glass and the knobs to its right.
    /// </summary>
    private const float c_Frame = 34;
    private const float c_Knobs = 92;
    private const float c_Feet = 22;
    private const float c_Aerial = 74;

    /// <summary>The inside of the television: a small lit stage.</summary>
    public static void Back(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        var glass = Glass(rect);
        canvas.DrawRect(glass, VerticalGradient(glass, Colors.Rgb(0x5864B8), Colors.Rgb(0x8E9BE0), Colors.Rgb(0xF3C9D8)));
        canvas.Save();
        // The beams, the floor and the curtains all reach past the glass, and this clip cuts them
        // off. It has to stay until Restore.
        canvas.ClipRect(glass);
        for (int i = -4; i <= 4; i++)
        {
            // Nine beams fan out from one point near the bottom, from -88 to 88 degrees. Each is 8
            // wide at that point and 104 wide at its far end.
            canvas.DrawTurned(
                glass.MidX,
                glass.Bottom - 40,
                i * 22,
                () => canvas.DrawPath(RoundedPolygon(1, -4, 0, 4, 0, 52, -520, -52, -520), Fill(Lamp.Fade(0.22f)))
            );
        }

        canvas.DrawCircle(
            glass.MidX,
            glass.MidY + 20,
            210,
            RadialGradient(glass.MidX, glass.MidY + 20, 210, Lamp.Lighten(0.5f).Fade(0.9f), Lamp.Fade(0))
        );
        // The centre lies below the glass, so only the top of the oval shows, as a curved stage.
        // The lighter oval after it reaches 12 less high and leaves a darker rim.
        canvas.DrawOval(glass.MidX, glass.Bottom + 22, glass.Width * 0.62f, 74, Fill(Wood.Lighten(0.3f)));
        canvas.DrawOval(glass.MidX, glass.Bottom + 30, glass.Width * 0.56f, 70, Fill(Wood.Lighten(0.42f)));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            float edge = side < 0 ? glass.Left : glass.Right;
            // Runs from the widest fold to the narrowest, so that each one leaves the edge of the
            // last in view: 96, 70 and 44 wide at the top.
            for (int i = 2; i >= 0; i--)
            {
                canvas.DrawShaded(
                    RoundedPolygon(
                        20,
                        edge,
                        glass.Top - 20,
                        edge - side * (44 + i * 26),
                        glass.Top - 20,
                        edge - side * (20 + i * 20),
                        glass.Bottom + 20,
                        edge,
                        glass.Bottom + 20
                    ),
                    Stop.Darken(i % 2 * 0.08f),
                    2.4f,
                    5
                );
            }
        }

        canvas.Restore();
    }

    public static void Front(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        var body = new SKRect(rect.Left, rect.Top + c_Aerial, rect.Right, rect.Bottom - c_Feet);
        canvas.DrawOval(rect.MidX + 10, rect.Bottom - 4, rect.Width * 0.47f, 15, Fill(Plum.Fade(0.28f)));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            // A wide line in ink under a narrower one in stone leaves an outline of 2.5 on each
            // side.
            canvas.DrawLine(body.MidX, body.Top + 8, body.MidX + side * 74, rect.Top + 14, Line(Ink, 11));
            canvas.DrawLine(body.MidX, body.Top + 8, body.MidX + side * 74, rect.Top + 14, Line(Stone, 6));
            canvas.DrawShaded(Oval(body.MidX + side * 74, rect.Top + 14, 12, 12), Buy, 3, 4);
            // The feet start 12 above the bottom of the case, and the frame painted later hides
            // that overlap, as it hides the foot of the aerial.
            canvas.DrawShaded(
                RoundedPolygon(
                    6,
                    body.MidX + side * body.Width * 0.3f - 16,
                    body.Bottom - 12,
                    body.MidX + side * body.Width * 0.3f + 16,
                    body.Bottom - 12,
                    body.MidX + side * body.Width * 0.33f + 12,
                    rect.Bottom - 2,
                    body.MidX + side * body.Width * 0.33f - 8,
                    rect.Bottom - 2
                ),
                Wood,
                3,
                4
            );
        }

        var glass = Glass(rect);
        using var whole = Box(body.Left, body.Top, body.Width, body.Height, 52);
        // The hole is 4 smaller than the glass on each side, so the frame covers the edge of the
        // stage and no gap shows.
        using var hole = Box(glass.Left + 4, glass.Top + 4, glass.Width - 8, glass.Height - 8, 38);
        // Cutting the hole out keeps the figures painted before this layer visible.
        using var frame = whole.Op(hole, SKPathOp.Difference);
        canvas.DrawShaded(frame, key.Color, 4, 8);
        canvas.DrawPath(hole, Line(key.Color.Darken(0.5f), 5));
        canvas.Arc(glass.Left + 66, glass.Top + 66, 44, 186, 78, White.Fade(0.62f), 10);
        float x = body.Right - c_Knobs / 2 - 5;
        for (int i = 0; i < 2; i++)
        {
            canvas.DrawShaded(Oval(x, body.Top + 74 + i * 74, 25, 25), Gold, 3.2f, 5);
            // The mark points up before turning, so the upper knob stands at -20 degrees and the
            // lower one at 30.
            canvas.DrawTurned(x, body.Top + 74 + i * 74, i * 50 - 20, () => canvas.DrawLine(0, -15, 0, 0, Line(Gold.Darken(0.4f), 6)));
        }

        for (int i = 0; i < 4; i++)
        {
            canvas.DrawLine(x - 22, body.Bottom - 88 + i * 16, x + 22, body.Bottom - 88 + i * 16, Line(key.Color.Darken(0.3f), 6));
        }
    }

    /// <summary>
    /// For a television of 430 by 372 the glass is 284 by 208: 430 - 34 - 34 - 92 + 14 across, and
    /// 372 - 74 - 34 - 22 - 34 down.
    /// </summary>
    private static SKRect Glass(SKRect rect) =>
        new(rect.Left + c_Frame, rect.Top + c_Aerial + c_Frame, rect.Right - c_Frame - c_Knobs + 14, rect.Bottom - c_Feet - c_Frame);
}
