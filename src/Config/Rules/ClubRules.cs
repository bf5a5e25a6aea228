namespace Vantry.Config;

/// <summary>Who may do what in a club, and what its contest asks for, as client and server both see it.</summary>
public static class ClubRules
{
    public const int Member = 1, VicePresident = 2, President = 3;

    /// <summary>How a club is joined, and what became of an application.</summary>
    public const int AtOnce = 1, WhenAsked = 2;

    /// <summary>Whether somebody has applied to a club.</summary>
    public const int MayApply = 1, HasApplied = 2;

    /// <summary>What is answered to applicants.</summary>
    public const int Accept = 1, Ignore = 2, AcceptAll = 3, IgnoreAll = 4;

    public const int Badges = 7, Tags = 6, LongestName = 12, LongestWords = 40;

    /// <summary>How the contest stands for a member of a club.</summary>
    public const int IsToCome = 1, IsOn = 2, IsWithout = 3, IsCounted = 4, IsElsewhere = 5;

    /// <summary>How the board is changed.</summary>
    public const int RunOut = 1, Another = 2, Rarer = 3, Bigger = 4, GiveUp = 5;

    public static bool IsName(string text) => text.Length is > 0 and <= LongestName && text.All(ProfileRules.IsAllowed);

    /// <summary>Deputies only show plain members the door.</summary>
    public static bool CanExpel(int position, int other) => position > other && position > Member;

    public static bool CanAppoint(int position) => position == President;

    /// <summary>The club has learned enough for its next level; the last one has none.</summary>
    public static bool CanGrow(Tables tables, int level, int exp) =>
        tables.DTGuildLevel.GetOrDefault(level) is { Exp: > 0 } row && exp >= row.Exp && tables.DTGuildLevel.GetOrDefault(level + 1) != null;

    public static int GoalOf(Tables tables, int taskId, bool isUpgraded) => isUpgraded
        ? tables.DTCompeteTask.GetOrDefault(taskId)?.UpgradeCondition ?? 0 : tables.DTTaskDef.GetOrDefault(taskId)?.TaskCondition?.C ?? 0;

    /// <summary>The points first, then the coins.</summary>
    public static List<ItemNumGroup> RewardOf(DRCompeteTask row, bool isUpgraded) => isUpgraded ? row.UpgradeReward : row.TaskReward;
}
