namespace Vantry.Config;

/// <summary>What both sides reckon with when something is sold.</summary>
public static class ShopRules
{
    /// <summary>What became of a paid order: its goods come with this answer, or came with an earlier one that was lost on the way.</summary>
    public const int Delivered = 1, DeliveredBefore = 2;

    /// <summary>Nobody buys more with one request.</summary>
    public const int MostAtOnce = 1000;

    /// <summary>How many more can be had at once. A limit of 0 is none.</summary>
    public static int Left(int limit, int bought) => limit < 1 ? MostAtOnce : Math.Clamp(limit - bought, 0, MostAtOnce);

    /// <summary>The same. Without a number, a time still allows one.</summary>
    public static int Left(PurchaseLimitType type, int limit, int bought) => Left(type == PurchaseLimitType.ForeverPurchase ? limit : Math.Max(1, limit), bought);

    /// <summary>What comes with diamonds on top: the same once more at first, later what their row says.</summary>
    public static List<int> ExtraOf(DRYubiPack row, DRProduct product, bool isFirst) => row.FirstDouble && isFirst ? product.ItemReward : row.ItemReward;
}
