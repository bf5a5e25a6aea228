namespace Vantry.Game;

/// <summary>The parameters of the form that describes an item. Only those of the selected mode are needed.</summary>
/// <param name="Mode">0 describes the item only, 1 uses it, 2 buys it, 3 sells it.</param>
/// <param name="CurrencyConfigId">The currency that is paid or received.</param>
/// <param name="ExchangeBuyUnitPrice">The price of one item.</param>
/// <param name="MaxExchangeBuyNum">The most that can be bought or sold at once.</param>
/// <param name="CostIncrease">The amount by which each further item costs more than the one before.</param>
/// <param name="CostLimit">The highest price of one item; below 1 for no limit.</param>
/// <param name="Pieces">What a single purchase brings.</param>
/// <param name="HaveCount">The number that the player has, if not only the items on this map count.</param>
public readonly record struct ItemInterfaceFormParam(
    int ConfigId,
    int Mode = 0,
    Action<int>? OnUse = null,
    int CurrencyConfigId = 0,
    int ExchangeBuyUnitPrice = 0,
    int MaxExchangeBuyNum = 0,
    Action<int>? OnExchangeBuy = null,
    Action<int>? OnSell = null,
    int CostIncrease = 0,
    bool IsCostIncrease = false,
    int CostLimit = 0,
    bool doNotShowHaveCount = false,
    int? HaveCount = null,
    int Pieces = 0
)
{
    public const int Tells = 0;
    public const int Uses = 1;
    public const int Buys = 2;
    public const int Sells = 3;

    public int PriceOf(int count) =>
        StallRules.TotalPrice(ExchangeBuyUnitPrice, count, IsCostIncrease ? CostIncrease : 0, IsCostIncrease ? CostLimit : 0);
}
