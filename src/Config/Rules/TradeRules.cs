namespace Vantry.Config;

/// <summary>How much a stall takes, for whoever sells there.</summary>
public static class TradeRules
{
    /// <summary>Whose share is taken home.</summary>
    public const int One = 1, All = 2;

    /// <summary>How many more of one kind a player may sell somewhere.</summary>
    /// <param name="own">Of the player's own stall.</param>
    /// <param name="soldInAll">At the own stall; others don't count.</param>
    public static int Left(DRSocialLevel own, bool isOwn, int sold, int soldInAll) =>
        Math.Max(0, isOwn ? Math.Min(own.MaxLocalSell - sold, own.TotalSell - soldInAll) : own.MaxVisitSell - sold);
}
