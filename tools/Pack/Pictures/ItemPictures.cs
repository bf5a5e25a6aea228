using System.Globalization;
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The items of the island's board. Each stands on a base that shows its rank: soil, leaves, wood, china or gold.</summary>
internal static class ItemPictures
{
    public static readonly SKRect Area = new(-75, -125, 75, 36);

    /// <summary>The albums of items, one for each rank. A new player's board has only low ranks, so the other pages needn't be loaded yet.</summary>
    public static IEnumerable<Album> Albums(IEnumerable<TsvRow> items) =>
        from rank in items.GroupBy(static row => row["rank"])
        let number = int.Parse(rank.Key, CultureInfo.InvariantCulture)
        select Album.Of(
            $"items{number}",
            rank,
            rank.Select(row => new Picture(
                $"Item/{row["name"]}",
                Area,
                canvas => Draw(canvas, row["picture"], row.Color("tint"), number),
                row["fine"] == "" ? Sprites.Scale : float.Parse(row["fine"], CultureInfo.InvariantCulture)
            ))
        );

    /// <param name="rank">The rank, from 1 to 5.</param>
    private static void Draw(SKCanvas canvas, string recipe, SKColor tint, int rank)
    {
        float size = 40 + 9 * rank;
        float foot = 0;
        switch (rank)
        {
            case 1:
                canvas.DrawShaded(Oval(0, 2, 22, 8), Soil, 1.6f, 2);
                foot = 4;
                break;
            case 2:
                Leaves(canvas, 34, 76, Green);
                Leaves(canvas, 26, 112, Green.Lighten(0.2f));
                foot = 3;
                break;
            case 3:
                Disc(canvas, 34, 7, Wood, Wood.BlendRgb(Lamp, 0.62f));
                canvas.DrawOval(0, -7, 22, 9, Line(Wood.Fade(0.6f), 1.6f));
                foot = -3;
                break;
            case 4:
                Disc(canvas, 39, 10, tint.Lighten(0.15f), Stone.Lighten(0.3f));
                foot = -7;
                break;
            case 5:
                Disc(canvas, 44, 12, Gold, Gold.Lighten(0.5f));
                foot = -9;
                for (int i = -2; i <= 2; i++)
                {
                    canvas.DrawShaded(Oval(i * 16, 10 - i * i * 2.1f, 4.5f, 4.5f), i % 2 == 0 ? tint : Cream, 1.4f, 1.4f);
                }

                break;
        }

        canvas.DrawTurned(
            0,
            foot - size * 0.46f,
            0,
            () =>
            {
                if (recipe.StartsWith("egg:", StringComparison.Ordinal))
                {
                    Egg(canvas, size, tint, Colors.Parse(recipe.AsSpan(4)) ?? Cream);
                }
                else
                {
                    Heart.Draw(canvas, recipe, size, tint, floor: size * 0.44f);
                }
            }
        );
        if (rank == 4)
        {
            Leaves(canvas, 20, 90, tint);
            canvas.DrawShaded(Oval(0, 4, 5, 5), Gold, 1.6f, 2);
        }

        if (rank == 5)
        {
            foreach (var (x, y, r) in ((int, int, int)[])[(-46, -66, 10), (50, -46, 8), (36, -88, 12), (-38, -22, 6)])
            {
                canvas.DrawPath(Star(x, y, r, 0.2f, 4, 0), Fill(White));
            }
        }
    }

    // An egg in the colour of its elf's clothes. Its spots tell it from others, also for those who confuse red and green.
    private static void Egg(SKCanvas canvas, float size, SKColor color, SKColor spots)
    {
        canvas.Scale(size / 60);
        using var shell = RoundedPolygon(26, 0, -32, 21, -6, 20, 26, -20, 26, -21, -6);
        canvas.DrawShaded(shell, color, 2.4f, 5);
        canvas.Save();
        canvas.ClipPath(shell, antialias: true);
        foreach (var (x, y, r) in ((int, int, int)[])[(-12, -8, 6), (9, 2, 7), (-6, 16, 5), (14, -14, 4), (-20, 8, 4)])
        {
            canvas.DrawCircle(x, y, r, Fill(spots));
        }

        canvas.Restore();
    }

    /// <summary>A round plinth with its upper face at the given height.</summary>
    private static void Disc(SKCanvas canvas, float rx, float height, SKColor side, SKColor top)
    {
        float ry = rx * 0.42f;
        using var body = Shape(b =>
        {
            b.ArcTo(new SKRect(-rx, -ry, rx, ry), 180, -180, forceMoveTo: true);
            b.ArcTo(new SKRect(-rx, -height - ry, rx, -height + ry), 0, -180, forceMoveTo: false);
            b.Close();
        });
        canvas.DrawShaded(body, side);
        canvas.DrawShaded(Oval(0, -height, rx, ry), top, 0, 2);
    }

    private static void Leaves(SKCanvas canvas, float size, float angle, SKColor color)
    {
        foreach (float turn in (float[])[90 + angle, 90 - angle])
        {
            canvas.DrawShaded(Leaf(0, 4, size, size * 0.4f, turn), color, 1.6f, 2);
        }
    }
}
