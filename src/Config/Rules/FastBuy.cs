namespace Vantry.Config;

/// <summary>Players can buy missing things for diamonds, if these have a price. Only what a page offers has one, for the server sells it to whoever asks.</summary>
public static class FastBuy
{
    /// <summary>The price of one piece in diamonds; 0 if it isn't sold. A decimal, because prices such as 0.05 aren't exact as floats.</summary>
    public static decimal UnitPriceOf(Tables tables, int configId) => tables.GetThing(configId)?.AccessCurrency ?? 0;

    /// <summary>How many pieces a number of diamonds pays for.</summary>
    public static int AmountFor(Tables tables, int configId, int cost) =>
        UnitPriceOf(tables, configId) is > 0 and var rate ? (int)Math.Min(decimal.Truncate(cost / rate), int.MaxValue) : 0;

    public static int CostOf(Tables tables, int configId, int count) =>
        (int)Math.Min(decimal.Ceiling(UnitPriceOf(tables, configId) * count), int.MaxValue);
}
