namespace Vantry.Config;

/// <summary>What both sides reckon with when something is sold.</summary>
public static class ShopRules
{
    /// <summary>What became of a paid order: its goods come with this answer, or came with an earlier one that was lost on the way.</summary>
    public const int Delivered = 1, DeliveredBefore = 2;

    /// <summary>How many more can be had. Without a number, a time still allows one.</summary>
    public static int Left(PurchaseLimitType type, int limit, int bought) =>
        limit < 1 && type == PurchaseLimitType.ForeverPurchase ? int.MaxValue : Math.Max(0, Math.Max(1, limit) - bought);

    /// <summary>What comes with diamonds on top: the same once more at first, later what their row says.</summary>
    public static List<int> ExtraOf(DRYubiPack row, DRProduct product, bool isFirst) => row.FirstDouble && isFirst ? product.ItemReward : row.ItemReward;
}
