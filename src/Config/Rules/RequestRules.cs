namespace Vantry.Config;

/// <summary>How much one request may hold, for client and server.</summary>
public static class RequestRules
{
    /// <summary>
    /// The entries of all its lists together. An island has half as many tiles, and a merge names what lies there and what becomes of it. What may be
    /// more, like things that wait for a place, is told in parts.
    /// </summary>
    public const int MaxListEntries = 1000;
}
