namespace Vantry.Config;

/// <summary>The rules of wishing lanterns, for client and server.</summary>
public static class LanternRules
{
    /// <summary>The state of a released lantern.</summary>
    public const int Flying = 0;
    public const int Landed = 1;
    public const int Thanked = 2;

    /// <summary>The lists that are shown page by page.</summary>
    public const int Notes = 1;
    public const int Blessings = 2;

    /// <summary>How many lanterns of others hang over an island.</summary>
    public const int MaxVisible = 4;
}
