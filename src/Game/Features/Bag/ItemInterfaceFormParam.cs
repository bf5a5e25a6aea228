namespace Vantry.Game;

/// <summary>What a thing is, and what the player may do with so many of it. Whoever asks names only what belongs to its mode.</summary>
/// <param name="Mode">0 tells only, 1 uses, 2 buys, 3 sells.</param>
/// <param name="CurrencyConfigId">What is paid or received.</param>
/// <param name="ExchangeBuyUnitPrice">For one, bought or sold.</param>
/// <param name="MaxExchangeBuyNum">The most that can be bought or sold at once.</param>
/// <param name="CostIncrease">Each further one costs so much more.</param>
/// <param name="CostLimit">But never more than this; below 1 there is no end.</param>
public readonly record struct ItemInterfaceFormParam(int ConfigId, int Mode = 0, Action<int>? OnUse = null, int CurrencyConfigId = 0, int ExchangeBuyUnitPrice = 0,
    int MaxExchangeBuyNum = 0, Action<int>? OnExchangeBuy = null, Action<int>? OnSell = null, int CostIncrease = 0, bool IsCostIncrease = false,
    int CostLimit = 0, bool doNotShowHaveCount = false)
{
    public const int Tells = 0, Uses = 1, Buys = 2, Sells = 3;

    public int PriceOf(int count) => StallRules.SumOf(ExchangeBuyUnitPrice, count, IsCostIncrease ? CostIncrease : 0, IsCostIncrease ? CostLimit : 0);
}
