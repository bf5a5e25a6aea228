namespace Vantry.Config;

/// <summary>The rules for friends, for client and server.</summary>
public static class FriendRules
{
    /// <summary>The answers to requests for friendship: to one, or to all.</summary>
    public const int Accept = 1;
    public const int Ignore = 2;
    public const int AcceptAll = 3;
    public const int IgnoreAll = 4;

    /// <summary>The highest number of a neighbour. Those of players are higher.</summary>
    public const int LastNeighbour = 999999;

    /// <summary>After how many seconds a request for friendship expires.</summary>
    public const int ApplicationSeconds = 7 * 86400;

    /// <summary>The speed of the players' figures, in units of the scene per second.</summary>
    public const float WalkingSpeed = 1.2f;

    private const int c_FirstNeighbour = 900001;

    /// <summary>Whether this is the number of a neighbour, a character whom no person plays.</summary>
    public static bool IsNeighbour(int userId) => userId is >= c_FirstNeighbour and <= LastNeighbour;

    /// <summary>The level of closeness of two friends.</summary>
    public static DRIntimacyLevel LevelOf(Tables tables, int closeness) =>
        tables.DTIntimacyLevel.DataList.FindLast(row => row.IntimacyCount <= closeness) ?? tables.DTIntimacyLevel.DataList[0];

    /// <summary>How many drifting things a visitor may take at one host's home in a day.</summary>
    /// <param name="level">The level of closeness of the two.</param>
    public static int DailyFlotageLimit(Tables tables, bool areFriends, int level) =>
        tables.DTGlobalConstant.Data.FriendsFlotageCount + (areFriends ? tables.DTIntimacyLevel.GetOrDefault(level)?.FlyItemAdd ?? 0 : 0);
}
