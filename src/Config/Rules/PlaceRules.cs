namespace Vantry.Config;

/// <summary>The land under a thing, from its lower left tile.</summary>
public readonly record struct Footprint(int X, int Y, int W, int H)
{
    /// <summary>Column by column from the left, each from below.</summary>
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

    /// <summary>Side by side, or one on the other. Corners don't count.</summary>
    public bool Touches(Footprint other)
    {
        int x = GapTo(X, W, other.X, other.W), y = GapTo(Y, H, other.Y, other.H);
        return x + y <= 1;
    }

    /// <summary>In which ring around this one the other lies: the first one touches it, corners included.</summary>
    public int RingOf(Footprint other) => Math.Max(GapTo(X, W, other.X, other.W), GapTo(Y, H, other.Y, other.H));

    // 0 where they share a row, 1 where they are neighbours.
    private static int GapTo(int a, int length, int b, int otherLength) => Math.Max(0, Math.Max(b - (a + length - 1), a - (b + otherLength - 1)));
}

/// <summary>What must lie together on a board, for client and server alike.</summary>
public static class PlaceRules
{
    /// <summary>Whether a thing of this size can come down where it merges with all these: each touches the place, or one that does.</summary>
    public static bool CanMeet(IReadOnlyList<Footprint> partners, int width, int height)
    {
        var groups = Group(partners);
        return groups.Count < 2 || groups[0].Exists(partner => PlacesAround(partner, width, height)
            .Any(place => groups.TrueForAll(group => group.Exists(place.Touches))));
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
