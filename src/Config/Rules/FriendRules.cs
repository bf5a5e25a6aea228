namespace Vantry.Config;

/// <summary>What players may do for each other, and who isn't one.</summary>
public static class FriendRules
{
    /// <summary>What becomes of one who asks to be a friend, or of all who do.</summary>
    public const int Accept = 1, Ignore = 2, AcceptAll = 3, IgnoreAll = 4;

    /// <summary>The numbers of players are higher.</summary>
    public const int LastNeighbour = 999999;

    /// <summary>How long it waits when somebody asks to be a friend.</summary>
    public const int ApplicationSeconds = 7 * 86400;

    /// <summary>How far players' figures go in a second.</summary>
    public const float WalkingSpeed = 1.2f;

    private const int c_FirstNeighbour = 900001;

    /// <summary>A character of the game, whom nobody plays.</summary>
    public static bool IsNeighbour(int userId) => userId is >= c_FirstNeighbour and <= LastNeighbour;

    /// <summary>How close two are: the last level that begins with no more than they have.</summary>
    public static DRIntimacyLevel LevelOf(Tables tables, int closeness) =>
        tables.DTIntimacyLevel.DataList.FindLast(row => row.IntimacyCount <= closeness) ?? tables.DTIntimacyLevel.DataList[0];

    /// <summary>How much of what drifts by somebody may take at one other's place in a day.</summary>
    /// <param name="level">How close the two are.</param>
    public static int Finds(Tables tables, bool areFriends, int level) =>
        tables.DTGlobalConstant.Data.FriendsFlotageCount + (areFriends ? tables.DTIntimacyLevel.GetOrDefault(level)?.FlyItemAdd ?? 0 : 0);
}
