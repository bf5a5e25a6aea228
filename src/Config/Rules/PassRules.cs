namespace Vantry.Config;

/// <summary>The rules of both passes, for client and server.</summary>
public static class PassRules
{
    /// <summary>The passes, and the types of their tasks, as requests name them.</summary>
    public const int Newcomer = 0, Season = 1, Daily = 1, Challenge = 2;

    /// <summary>The tiers of a pass.</summary>
    public const int Free = 0, Paid = 1, Luxury = 2;

    /// <summary>The level and the steps after some more steps.</summary>
    /// <param name="exp">The steps that count for the next level.</param>
    /// <param name="top">The last level.</param>
    public static (int Level, int Exp) Walk(Tables tables, int level, int exp, int steps, int top)
    {
        int length = tables.DTGlobalConstant.Data.BPLevelUp, sum = exp % length + steps;
        level += sum / length;
        return level > top ? (top, length) : (level, sum % length);
    }
}

/// <summary>How far a task of a pass is. It has other numbers than other tasks.</summary>
public static class PassTaskState
{
    public const int Open = 1;
    public const int Claimed = 2;
}
