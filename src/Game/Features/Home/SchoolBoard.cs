/*
 * Paints from back to front: shadow, wooden frame, slate, then blurred ovals clipped to the slate,
 * so the order of the calls decides what covers what.
 */
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Game;

/// <summary>Paints a school board with traces of chalk.</summary>
public static class SchoolBoard
{
    private static readonly SKColor s_Slate = Colors.Rgb(0x4E7F7A);

    public static void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawRoundRect(rect.Left - 2, rect.Top + 14, rect.Width + 4, rect.Height, 28, 28, Fill(Plum.Fade(0.25f)));
        canvas.DrawShaded(Box(rect.Left, rect.Top, rect.Width, rect.Height, 26), Wood.Lighten(0.08f), 4, 6);
        var inner = rect.Inset(20);
        canvas.DrawPlate(inner, 12, s_Slate.Darken(0.08f), s_Slate, s_Slate.Darken(0.5f));
        canvas.Save();
        canvas.ClipRect(inner);
        using var chalk = Blurred(White.Fade(0.05f), 16);
        for (int i = 0; i < 9; i++)
        {
            // The remainder keeps the centres within the plate's width: at width 400 the first
            // three lie at 90, 301 and 112.
            canvas.DrawOval(inner.Left + (i * 211 + 90) % inner.Width, inner.Top + i * inner.Height / 8, 130, 26, chalk);
        }

        canvas.Restore();
    }
}
