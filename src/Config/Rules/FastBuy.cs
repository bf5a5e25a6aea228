namespace Vantry.Config;

/// <summary>
/// The rules for buying missing things for diamonds. The server sells everything that has a price to any player who asks, so only things that a page offers
/// may have one.
/// </summary>
public static class FastBuy
{
    /// <summary>The price of one piece in diamonds; 0 if it isn't sold. A decimal, because prices such as 0.05 aren't exact as floats.</summary>
    public static decimal UnitPriceOf(Tables tables, int configId) => tables.GetThing(configId)?.AccessCurrency ?? 0;

    /// <summary>How many pieces a number of diamonds pays for.</summary>
    public static int AmountFor(Tables tables, int configId, int cost)
    {
        decimal unitPrice = UnitPriceOf(tables, configId);
        return unitPrice > 0 ? (int)Math.Min(decimal.Truncate(cost / unitPrice), int.MaxValue) : 0;
    }

    public static int CostOf(Tables tables, int configId, int count) =>
        (int)Math.Min(decimal.Ceiling(UnitPriceOf(tables, configId) * count), int.MaxValue);
}
