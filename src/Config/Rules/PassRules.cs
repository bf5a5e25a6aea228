namespace Vantry.Config;

/// <summary>What both sides reckon with on the road of a pass.</summary>
public static class PassRules
{
    /// <summary>Whose tasks, and which of them, as requests say it.</summary>
    public const int Newcomer = 0, Season = 1, Daily = 1, Challenge = 2;

    /// <summary>How much of a pass somebody has.</summary>
    public const int Free = 0, Paid = 1, Luxury = 2;

    /// <summary>The newcomer's pass, the same in gold, and what lies between the two.</summary>
    public const int NewcomerPaid = 62001, NewcomerLuxury = 62002, NewcomerPriceDiff = 62003;

    /// <summary>How far somebody is after so many steps more.</summary>
    /// <param name="exp">Steps towards the next level.</param>
    /// <param name="top">The last level.</param>
    public static (int Level, int Exp) Walk(Tables tables, int level, int exp, int steps, int top)
    {
        int length = tables.DTGlobalConstant.Data.BPLevelUp, sum = exp % length + steps;
        level += sum / length;
        return level > top ? (top, length) : (level, sum % length);
    }
}
