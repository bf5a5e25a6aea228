namespace Vantry.Config;

/// <summary>The tiles under a thing. X and Y are those of its lower left tile.</summary>
public readonly record struct Footprint(int X, int Y, int W, int H)
{
    /// <summary>All tiles, column by column from the left, and in each from below.</summary>
    public IEnumerable<(int X, int Y)> Cells
    {
        get
        {
            for (int i = 0; i < W * H; i++)
            {
                yield return (X + i / H, Y + i % H);
            }
        }
    }

    /// <summary>Whether the two share a side or overlap. Touching corners don't count.</summary>
    public bool Touches(Footprint other)
    {
        int x = GapTo(X, W, other.X, other.W);
        int y = GapTo(Y, H, other.Y, other.H);
        return x + y <= 1;
    }

    /// <summary>The distance to another footprint in rings: 1 if they touch, also at a corner.</summary>
    public int RingDistanceTo(Footprint other) => Math.Max(GapTo(X, W, other.X, other.W), GapTo(Y, H, other.Y, other.H));

    // 0 if the two ranges overlap, 1 if they are next to each other.
    private static int GapTo(int a, int length, int b, int otherLength) =>
        Math.Max(0, Math.Max(b - (a + length - 1), a - (b + otherLength - 1)));
}

/// <summary>Which things lie together on a board, for client and server.</summary>
public static class PlaceRules
{
    /// <summary>The size of a tile's diamond in the scene.</summary>
    public const double TileWidth = 5.76;
    public const double TileHeight = 2.88;

    /// <summary>Whether there is a place for a thing of this size where it can merge with all partners: each touches it, or another that does.</summary>
    public static bool CanTouchAll(IReadOnlyList<Footprint> partners, int width, int height)
    {
        var groups = Group(partners);
        return groups.Count < 2
            || groups[0]
                .Exists(partner =>
                    PlacesAround(partner, width, height).Any(place => groups.TrueForAll(group => group.Exists(place.Touches)))
                );
    }

    private static List<List<Footprint>> Group(IReadOnlyList<Footprint> partners)
    {
        List<List<Footprint>> groups = [];
        foreach (var partner in partners)
        {
            var joined = groups.FindAll(group => group.Exists(partner.Touches));
            groups.RemoveAll(joined.Contains);
            groups.Add([partner, .. joined.SelectMany(static group => group)]);
        }

        return groups;
    }

    private static IEnumerable<Footprint> PlacesAround(Footprint partner, int width, int height)
    {
        for (int x = partner.X - width; x <= partner.X + partner.W; x++)
        {
            for (int y = partner.Y - height; y <= partner.Y + partner.H; y++)
            {
                yield return new Footprint(x, y, width, height);
            }
        }
    }
}
