namespace Vantry.Config;

/// <summary>From which player level on the market asks for something.</summary>
[ServerFile("MarketWishes")]
public sealed record MarketWish([Names("SocialProduct")] int ID, int Level);

/// <summary>What trade seals buy, so often in one market.</summary>
/// <param name="Level">Of the stall.</param>
[ServerFile("MarketGoods")]
public sealed record MarketGood(int ID, [Names("thing")] int ConfigId, int Count, int Price, int Limit, int Level);
