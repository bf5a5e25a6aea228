namespace Vantry.Config;

/// <summary>The rules of both passes, for client and server.</summary>
public static class PassRules
{
    /// <summary>The passes, and the types of their tasks, as requests name them.</summary>
    public const int Newcomer = 0;
    public const int Season = 1;
    public const int Daily = 1;
    public const int Challenge = 2;

    /// <summary>The tiers of a pass.</summary>
    public const int Free = 0;
    public const int Paid = 1;
    public const int Luxury = 2;

    /// <summary>The level and the steps after some more steps.</summary>
    /// <param name="exp">The steps that count for the next level.</param>
    /// <param name="top">The last level.</param>
    public static (int Level, int Exp) AddSteps(Tables tables, int level, int exp, int steps, int top)
    {
        int length = tables.DTGlobalConstant.Data.BPLevelUp;
        int sum = exp % length + steps;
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
