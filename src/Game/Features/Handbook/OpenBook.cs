using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Game;

/// <summary>Draws the open book of handbook forms.</summary>
public static class OpenBook
{
    /// <param name="cover">The colour of the cover.</param>
    /// <param name="pictures">Four pictures, two for each page.</param>
    public static UINode Create(SKColor cover, params ReadOnlySpan<string> pictures)
    {
        var book = new Surface("Book", Paint, 16) { Color = cover }.Sized(400, 264);
        for (int i = 0; i < pictures.Length; i++)
        {
            book.Add(Ui.Picture(pictures[i], 104).FromCenter((i / 2 == 0 ? -1 : 1) * 93, (i % 2 == 0 ? -1 : 1) * 56));
        }

        return book.AtAnchor(0.5f, 0, -30, 20);
    }

    /// <summary>Paints an open book, on whose pages other nodes can lie.</summary>
    public static void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawRoundRect(rect.Left - 2, rect.Top + 12, rect.Width + 4, rect.Height, 24, 24, Fill(Plum.Fade(0.22f)));
        canvas.DrawShaded(Box(rect.Left, rect.Top, rect.Width, rect.Height, 20), key.Color == default ? Stop : key.Color, 3, 4);
        for (int i = 2; i >= 0; i--)
        {
            canvas.DrawPlate(
                new SKRect(rect.Left + 10 - i * 2, rect.Top + 8, rect.Right - 10 + i * 2, rect.Bottom - 10 + i * 2),
                14,
                Paper,
                Cream,
                PaperLine.Darken(0.12f),
                2
            );
        }

        var fold = SKRect.Create(rect.MidX - 34, rect.Top + 9, 68, rect.Height - 20);
        SKColor[] shade = [Frame.Darken(0.3f).Fade(0), Frame.Darken(0.3f).Fade(0.3f), Frame.Darken(0.3f).Fade(0)];
        canvas.DrawRect(
            fold,
            Shaded(SKShader.CreateLinearGradient(new SKPoint(fold.Left, 0), new SKPoint(fold.Right, 0), shade, SKShaderTileMode.Clamp))
        );
    }
}
