/*
 * Paints two backgrounds, a landscape and a folded map, straight onto a canvas. The methods take
 * the rectangle to fill and a key whose colour tints the picture, and keep nothing between calls,
 * so the same input gives the same picture. Each draws its panel first, then saves the canvas and
 * clips it so that the details stay within the rounded edge, and restores it at the end.
 */
namespace Vantry.Game;

/// <summary>The surfaces that only the forms of journeys use.</summary>
internal static class TravelSurfaces
{
    private const int c_Folds = 3;
    private const int c_Isles = 7;
    private const int c_Hills = 5;

    /// <summary>A distant country: its sky, and hills in its colour.</summary>
    public static void Way(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawShaded(Pen.Box(rect.Left, rect.Top, rect.Width, rect.Height, 18), key.Color.Lighten(0.7f), 3);
        canvas.Save();
        canvas.ClipRoundRect(new SKRoundRect(rect.Inset(4), 14), antialias: true);
        for (int i = 0; i < c_Hills; i++)
        {
            // The horizontal radius equals the spacing of the centres, so neighbouring hills
            // overlap and leave no gap. Odd hills are taller and paler: 74 and 0.4 against 50 and
            // 0.2.
            canvas.DrawOval(
                rect.Left + rect.Width * (i + 0.5f) / c_Hills,
                rect.Bottom,
                rect.Width / c_Hills,
                50 + i % 2 * 24,
                Pen.Fill(key.Color.Lighten(0.2f + i % 2 * 0.2f))
            );
        }

        // Without this, the clip would also cut whatever is painted on the canvas next.
        canvas.Restore();
    }

    /// <summary>A folded paper map, with a country in its colour and a sea around it.</summary>
    public static void Map(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawShaded(Pen.Box(rect.Left, rect.Top, rect.Width, rect.Height, 18), Theme.Paper.Darken(0.06f), 3, 5);
        var inner = rect.Inset(20);
        canvas.Save();
        canvas.ClipRoundRect(new SKRoundRect(inner, 12), antialias: true);
        canvas.DrawRect(inner, Pen.Fill(key.Color.Lighten(0.62f)));
        var land = key.Color.Lighten(0.15f);
        // A fixed seed, so that the same map always has the same coast.
        var random = new Random(7);
        for (int i = 0; i < c_Isles; i++)
        {
            // Rows are evenly spaced while x varies between 20% and 80% of the width. The order of
            // the random calls is part of the picture: one more call here would move the later
            // isles and the waves.
            float x = inner.Left + inner.Width * (0.2f + 0.6f * random.NextSingle());
            float y = inner.Top + inner.Height * (i + 0.5f) / c_Isles;
            float width = 150 + random.Next(110);
            float height = 80 + random.Next(50);
            canvas.DrawOval(x, y, width + 16, height + 16, Pen.Fill(SKColors.White.Fade(0.55f)));
            canvas.DrawOval(x, y, width, height, Pen.Fill(land.Fade(0.75f)));
        }

        for (int i = 0; i < 26; i++)
        {
            // Random.Next throws on a negative bound, so the rectangle must be larger than its
            // inset.
            float x = inner.Left + random.Next((int)inner.Width);
            float y = inner.Top + random.Next((int)inner.Height);
            canvas.Arc(x, y, 9, 200, 140, SKColors.White.Fade(0.8f), 3);
        }

        // Starts at 1 because the edges are no folds: three panels need two creases each way. A
        // dark line with a light one beside it looks like a crease.
        for (int i = 1; i < c_Folds; i++)
        {
            float x = inner.Left + inner.Width * i / c_Folds;
            float y = inner.Top + inner.Height * i / c_Folds;
            canvas.DrawLine(x, inner.Top, x, inner.Bottom, Pen.Line(Theme.Ink.Fade(0.1f), 3));
            canvas.DrawLine(x + 3, inner.Top, x + 3, inner.Bottom, Pen.Line(SKColors.White.Fade(0.5f), 3));
            canvas.DrawLine(inner.Left, y, inner.Right, y, Pen.Line(Theme.Ink.Fade(0.1f), 3));
            canvas.DrawLine(inner.Left, y + 3, inner.Right, y + 3, Pen.Line(SKColors.White.Fade(0.5f), 3));
        }

        canvas.Restore();
    }
}
