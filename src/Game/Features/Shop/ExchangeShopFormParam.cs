namespace Vantry.Game;

/// <summary>Stores that some feature opens, a tab for each.</summary>
public sealed class ExchangeShopFormParam
{
    public List<ExchangeShopInfo> StoreInfos { get; init; } = [];

    /// <summary>Buys so many of a product, and calls back when the player has them.</summary>
    public Action<int, int, Action>? OnBuy { get; init; }

    public Action? OnClose { get; init; }
}
