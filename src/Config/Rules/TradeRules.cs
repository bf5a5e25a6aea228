namespace Vantry.Config;

/// <summary>How much players can sell at the market's stalls.</summary>
public static class TradeRules
{
    /// <summary>Whether the share of one sale is claimed, or all.</summary>
    public const int ClaimOne = 1;
    public const int ClaimAll = 2;

    /// <summary>How many more of one thing a player can sell at a stall.</summary>
    /// <param name="own">The level of the player's own stall.</param>
    /// <param name="soldInAll">All sales at the player's own stall. At other stalls it isn't used.</param>
    public static int SalesLeft(DRSocialLevel own, bool isOwn, int sold, int soldInAll) =>
        Math.Max(0, isOwn ? Math.Min(own.MaxLocalSell - sold, own.TotalSell - soldInAll) : own.MaxVisitSell - sold);
}
