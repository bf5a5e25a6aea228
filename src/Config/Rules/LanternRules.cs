namespace Vantry.Config;

/// <summary>Wishing lanterns, as client and server both see them.</summary>
public static class LanternRules
{
    /// <summary>How it goes with one that was let go.</summary>
    public const int Flying = 0, Landed = 1, Thanked = 2;

    /// <summary>What can be leafed through.</summary>
    public const int Notes = 1, Blessings = 2;

    /// <summary>So many of others hang over an island.</summary>
    public const int Places = 4;
}
