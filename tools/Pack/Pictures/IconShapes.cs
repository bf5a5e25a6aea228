/*
 * Maps icon names to drawers that paint around the origin in a colour given by the caller. Simple
 * icons are single methods; coins share one blank and arrows one shape, with small lambdas that
 * add the emblem or the angle. Highlights and shadows are derived from the given colour, so one
 * drawer serves for any tint. Later shapes cover earlier ones, which makes the order of the calls
 * part of each drawing.
 */
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Icons that no emoji can replace, 60 high around (0, 0).</summary>
internal static class IconShapes
{
    /// <summary>
    /// The keys are the names by which icons are looked up, so renaming one breaks its callers.
    /// Angles turn clockwise, as y points down: 90 is down, 270 is up.
    /// </summary>
    public static readonly Dictionary<string, Action<SKCanvas, SKColor>> All = new()
    {
        ["copper"] = Copper,
        ["heart coin"] = (canvas, color) => Coin(canvas, color, c => c.DrawShaded(Heart(0, 1, 12), Stop, 1.6f, 2)),
        ["club coin"] = (canvas, color) =>
            Coin(canvas, color, c => c.DrawShaded(RoundedPolygon(4, -11, -12, 11, -12, 11, 3, 0, 14, -11, 3), Cream, 1.6f, 2)),
        ["patch"] = Patch,
        ["thimble"] = Thimble,
        ["chalk"] = Chalk,
        ["boards"] = Boards,
        ["again"] = Again,
        ["faster"] = Faster,
        ["fog"] = Fog,
        ["to the right"] = (canvas, color) => Arrow(canvas, color, 0),
        ["down"] = (canvas, color) => Arrow(canvas, color, 90),
        ["to the left"] = (canvas, color) => Arrow(canvas, color, 180),
        ["up"] = (canvas, color) => Arrow(canvas, color, 270),
    };

    /// <summary>
    /// The emblem is drawn last, on top of the rim line, and should fit within its radius of 21.5.
    /// </summary>
    private static void Coin(SKCanvas canvas, SKColor color, Action<SKCanvas> inside)
    {
        canvas.DrawShaded(Oval(0, 0, 28, 28), color, 2.2f, 3);
        canvas.DrawCircle(0, 0, 21.5f, Line(color.Darken(0.22f), 2.6f));
        inside(canvas);
    }

    private static void Copper(SKCanvas canvas, SKColor color) =>
        Coin(
            canvas,
            color,
            c =>
            {
                c.DrawShaded(Box(-8, -8, 16, 16, 3), color.Darken(0.45f), 1.6f, 0);
                // Off centre in the darker square: 3 pixels of it stay visible above and 2 on the
                // left, but 1 on the other sides, which makes the hole look deep.
                c.DrawRoundRect(-6, -5, 13, 12, 2, 2, Fill(color.Darken(0.62f)));
            }
        );

    private static void Patch(SKCanvas canvas, SKColor color) =>
        canvas.DrawTurned(
            0,
            0,
            -8,
            () =>
            {
                canvas.DrawShaded(Box(-25, -25, 50, 50, 8), color, 2.2f, 3);
                // The seam lies 8 pixels inside the edge of the patch and turns with it.
                using var seam = Dashed(Cream, 3.4f, 8, 6);
                canvas.DrawRoundRect(-17, -17, 34, 34, 3, 3, seam);
            }
        );

    private static void Thimble(SKCanvas canvas, SKColor color)
    {
        canvas.DrawShaded(RoundedPolygon(9, -15, -29, 15, -29, 20, 20, -20, 20), color, 2.2f, 3);
        for (int i = 0; i < 9; i++)
        {
            // Three rows of three dimples. The spacing grows from 9 to 11 down the rows, as the
            // thimble widens: x is -9, 0, 9 in the first and -11, 0, 11 in the last.
            canvas.DrawCircle((i % 3 - 1) * (9 + i / 3), -16 + i / 3 * 11, 2.4f, Fill(color.Darken(0.42f)));
        }

        // Comes last to cover the foot of the body, which ends at 20.
        canvas.DrawShaded(Box(-26, 15, 52, 13, 6), color.Lighten(0.4f), 2.2f, 2);
    }

    private static void Chalk(SKCanvas canvas, SKColor color)
    {
        canvas.DrawShaded(RoundedPolygon(8, -11, -30, 30, 15, -29, 28), color, 2.2f, 3);
        canvas.DrawPath(RoundedPolygon(4, -9, -11, 14, 11, -17, 17), Fill(color.Lighten(0.5f)));
    }

    private static void Boards(SKCanvas canvas, SKColor color)
    {
        // From the lowest board to the highest, 18 apart at a height of 16, which leaves gaps of
        // 2.
        foreach (var (x, y) in ((int, int)[])[(-21, 11), (-28, -7), (-20, -25)])
        {
            canvas.DrawShaded(Box(x, y, 48, 16, 4), color.Lighten(0.2f), 2, 2);
            canvas.DrawLine(x + 9, y + 8, x + 33, y + 8, Line(color.Darken(0.12f), 2));
        }
    }

    private static void Again(SKCanvas canvas, SKColor color)
    {
        // Two equal arrows, the second turned by 180 degrees and lighter, chase each other around
        // the circle.
        for (int half = 0; half < 2; half++)
        {
            canvas.DrawTurned(
                0,
                0,
                half * 180,
                () =>
                {
                    using var arc = Shape(b => b.AddArc(new SKRect(-19, -19, 19, 19), 195, 128));
                    using var band = new SKPaint
                    {
                        IsStroke = true,
                        StrokeWidth = 11,
                        StrokeCap = SKStrokeCap.Round,
                    };
                    // Turns the stroke into a filled outline, since only areas can be united with
                    // the arrow's head.
                    using var body = band.GetFillPath(arc)!;
                    using var arrow = new SKPath.OpBuilder();
                    arrow.Add(body, SKPathOp.Union);
                    arrow.Add(RoundedPolygon(3, 5, -15, 30, -17, 20, 5), SKPathOp.Union);
                    using var whole = new SKPath();
                    // One united path gets one outline; drawn apart, band and head would show a
                    // seam between them.
                    arrow.Resolve(whole);
                    canvas.DrawShaded(whole, half == 0 ? color : color.Lighten(0.3f), 2.2f, 2.5f);
                }
            );
        }
    }

    private static void Faster(SKCanvas canvas, SKColor color)
    {
        foreach (int x in (int[])[-26, -4])
        {
            // The lighter chevron at the back comes first, and the front one overlaps its tip,
            // which reaches to 4.
            canvas.DrawShaded(RoundedPolygon(6, x, -22, x + 30, 0, x, 22, x + 9, 0), x < -10 ? color.Lighten(0.3f) : color, 2.2f, 3);
        }
    }

    private static void Fog(SKCanvas canvas, SKColor color)
    {
        canvas.DrawShaded(OvalUnion(-14, 6, 15, 12, 14, 7, 16, 12, -4, -6, 16, 15, 11, -5, 12, 11), color, 2.2f, 4);
        canvas.Arc(-4, 1, 7, 130, 235, White, 3);
    }

    private static void Arrow(SKCanvas canvas, SKColor color, float degrees)
    {
        canvas.DrawShaded(Oval(0, 0, 28, 28), color, 3, 3);
        canvas.DrawTurned(
            0,
            0,
            degrees,
            () =>
            {
                // Both strokes meet at (6, 0), so the unturned arrow points to the right.
                canvas.DrawLine(-5, -11, 6, 0, Line(White, 8));
                canvas.DrawLine(6, 0, -5, 11, Line(White, 8));
            }
        );
    }

    /// <summary>
    /// Two mirrored curves from the tip at y + size to the notch at y - 0.45 * size. For the coin,
    /// with y = 1 and size 12, these are 13 and -4.4.
    /// </summary>
    private static SKPath Heart(float x, float y, float size) =>
        Shape(b =>
        {
            b.MoveTo(x, y + size);
            b.CubicTo(x - size * 1.6f, y - size * 0.1f, x - size * 0.8f, y - size * 1.3f, x, y - size * 0.45f);
            b.CubicTo(x + size * 0.8f, y - size * 1.3f, x + size * 1.6f, y - size * 0.1f, x, y + size);
            b.Close();
        });
}
