namespace Vantry.Config;

/// <summary>What the player misses can be had for diamonds at once, unless it has no price.</summary>
public static class FastBuy
{
    /// <summary>Diamonds for one piece; 0 for what isn't sold so. Decimal, since a price of 0.05 must not make 21 of 20.</summary>
    public static decimal RateOf(Tables tables, int configId) => tables.GetConfigIdType(configId) switch
    {
        ConfigIdType.CurrencyId => (decimal)(tables.DTItemCurrencyDef.GetOrDefault(configId)?.AccessCurrency ?? 0),
        ConfigIdType.HomeItemId => tables.DTHomeItemDef.GetOrDefault(configId)?.AccessCurrency ?? 0,
        ConfigIdType.ItemId => tables.DTItemDef.GetOrDefault(configId)?.AccessCurrency ?? 0,
        _ => 0
    };

    /// <summary>How many these diamonds pay for: what was rounded up isn't kept.</summary>
    public static int AmountFor(Tables tables, int configId, int cost) =>
        RateOf(tables, configId) is > 0 and var rate ? (int)Math.Min(decimal.Truncate(cost / rate), int.MaxValue) : 0;

    public static int CostOf(Tables tables, int configId, int count) => (int)Math.Min(decimal.Ceiling(RateOf(tables, configId) * count), int.MaxValue);
}
