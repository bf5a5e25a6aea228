namespace Vantry.Game;

/// <summary>The stores that a feature shows in an <see cref="ExchangeShopForm"/>, one tab for each.</summary>
public sealed class ExchangeShopFormParam
{
    public List<ExchangeShopInfo> StoreInfos { get; init; } = [];

    /// <summary>Buys a product (id, count), and calls back when the player has it.</summary>
    public Action<int, int, Action>? OnBuy { get; init; }

    public Action? OnClose { get; init; }
}
