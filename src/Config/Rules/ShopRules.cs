namespace Vantry.Config;

/// <summary>The rules for purchases, for client and server.</summary>
public static class ShopRules
{
    /// <summary>What happened to a paid order: it is delivered with this answer, or was delivered with an earlier one that got lost.</summary>
    public const int Delivered = 1;
    public const int DeliveredBefore = 2;

    /// <summary>The largest number in one purchase.</summary>
    public const int MaxPerPurchase = 1000;

    /// <summary>How many more the player can buy at once. A limit of 0 means that there is none.</summary>
    public static int PurchasesLeft(int limit, int bought) => limit < 1 ? MaxPerPurchase : Math.Clamp(limit - bought, 0, MaxPerPurchase);

    /// <summary>How many more the player can buy at once. If the limit is for a period, it is at least 1.</summary>
    public static int PurchasesLeft(PurchaseLimitType type, int limit, int bought) =>
        PurchasesLeft(type == PurchaseLimitType.ForeverPurchase ? limit : Math.Max(1, limit), bought);

    /// <summary>The additional diamonds of a purchase: the first time the same number once more, later those of the row.</summary>
    public static List<int> ExtraOf(DRYubiPack row, DRProduct product, bool isFirst) =>
        row.FirstDouble && isFirst ? product.ItemReward : row.ItemReward;
}
