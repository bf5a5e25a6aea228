namespace Vantry.Config;

/// <summary>The rules of clubs and their contest, for client and server.</summary>
public static class ClubRules
{
    public const int Member = 1;
    public const int VicePresident = 2;
    public const int President = 3;

    /// <summary>How a club is joined: at once, or by an application. The reply to C_CLUB_APPLY uses the same numbers.</summary>
    public const int JoinAtOnce = 1;
    public const int JoinByApplication = 2;

    /// <summary>Whether somebody has applied to a club.</summary>
    public const int NotApplied = 1;
    public const int Applied = 2;

    /// <summary>The answers to applicants.</summary>
    public const int Accept = 1;
    public const int Ignore = 2;
    public const int AcceptAll = 3;
    public const int IgnoreAll = 4;

    public const int BadgeCount = 7;
    public const int TagCount = 6;
    public const int MaxNameLength = 12;
    public const int MaxNoticeLength = 40;

    /// <summary>How many clubs a search finds at most.</summary>
    public const int MaxSearchResults = 20;

    /// <summary>The state of the contest for a member of a club.</summary>
    public const int ContestUpcoming = 1;
    public const int ContestRunning = 2;
    public const int ContestNotEntered = 3;
    public const int ContestFinished = 4;
    public const int PlaysForOtherClub = 5;

    /// <summary>The ways to change a task on the contest's board.</summary>
    public const int TaskExpired = 1;
    public const int ReplaceTask = 2;
    public const int ReplaceByRareTask = 3;
    public const int UpgradeTask = 4;
    public const int GiveUpTask = 5;

    public static bool IsValidName(string text) => text.Length is > 0 and <= MaxNameLength && text.All(ProfileRules.IsNameLetter);

    /// <summary>Whether a member can remove another one. Vice presidents can only remove plain members.</summary>
    public static bool CanExpel(int position, int other) => position > other && position > Member;

    public static bool CanAppoint(int position) => position == President;

    /// <summary>Whether a club has enough experience for its next level.</summary>
    public static bool CanLevelUp(Tables tables, int level, int exp) =>
        tables.DTGuildLevel.GetOrDefault(level) is { Exp: > 0 } row
        && exp >= row.Exp
        && tables.DTGuildLevel.GetOrDefault(level + 1) != null;

    public static int GoalOf(Tables tables, int taskId, bool isUpgraded) =>
        isUpgraded
            ? tables.DTCompeteTask.GetOrDefault(taskId)?.UpgradeCondition ?? 0
            : tables.DTTaskDef.GetOrDefault(taskId)?.TaskCondition?.C ?? 0;

    /// <summary>When the time for a task is over: never later than the contest.</summary>
    public static int EndOf(int takenAt, int limit, int contestEnd) => Math.Min(takenAt + limit, contestEnd);

    /// <summary>The places of the marks that the club has reached and whose rewards wait for a member.</summary>
    /// <param name="taken">The marks whose rewards the member has got in this contest, whatever the club.</param>
    public static IEnumerable<int> MarksLeft(Tables tables, int league, int score, ICollection<int> taken) =>
        tables.DTCompeteRankReward.GetOrDefault(league)?.RewardLevel is { } marks
            ? Enumerable.Range(0, marks.Count).Where(i => score >= marks[i] && !taken.Contains(i))
            : [];

    /// <summary>The rewards of a task. The first entry is the points, the second the coins.</summary>
    public static List<ItemNumGroup> RewardOf(DRCompeteTask row, bool isUpgraded) => isUpgraded ? row.UpgradeReward : row.TaskReward;
}
