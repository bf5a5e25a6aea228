namespace Vantry.Config;

/// <summary>The rules for purchases, for client and server.</summary>
public static class ShopRules
{
    /// <summary>What happened to a paid order: it is delivered with this answer, or was delivered with an earlier one that got lost.</summary>
    public const int Delivered = 1;
    public const int DeliveredBefore = 2;

    /// <summary>The largest number in one purchase.</summary>
    public const int MostAtOnce = 1000;

    /// <summary>How many more the player can buy at once. A limit of 0 means that there is none.</summary>
    public static int Left(int limit, int bought) => limit < 1 ? MostAtOnce : Math.Clamp(limit - bought, 0, MostAtOnce);

    /// <summary>How many more the player can buy at once. If the limit is for a period, it is at least 1.</summary>
    public static int Left(PurchaseLimitType type, int limit, int bought) => Left(type == PurchaseLimitType.ForeverPurchase ? limit : Math.Max(1, limit), bought);

    /// <summary>The additional diamonds of a purchase: the first time the same number once more, later those of the row.</summary>
    public static List<int> ExtraOf(DRYubiPack row, DRProduct product, bool isFirst) => row.FirstDouble && isFirst ? product.ItemReward : row.ItemReward;
}
