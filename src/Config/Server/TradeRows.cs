namespace Vantry.Config;

/// <summary>The player level from which on the market asks for something.</summary>
[ServerFile("TradeWishes")]
public sealed record MarketWish([Names("SocialProduct")] int ID, int Level);

/// <summary>What can be bought for trade seals, with a limit for each market.</summary>
/// <param name="Level">The level of the stall that is needed.</param>
[ServerFile("TradeGoods")]
public sealed record MarketGood(int ID, [Names("thing")] int ConfigId, int Count, int Price, int Limit, int Level)
{
    public Ware Ware => new(ConfigId, Count, Price, Limit);
}
