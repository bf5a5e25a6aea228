namespace Vantry.Config;

/// <summary>A season of the pass: its weeks, what it shows, and the rewards of its last level.</summary>
/// <param name="Day">Day 1 is a Monday.</param>
/// <param name="KeyItems">The texts for the two things that are shown.</param>
[ServerFile("Seasons")]
public sealed record Season(
    [Names("picture", "Pass/Place/{0}")] int ID,
    List<int> Weeks,
    int Day,
    int Days,
    [Names("text")] List<string> KeyTitle,
    [Names("thing")] int ShowElf,
    [Names("thing")] List<int> ShowItem,
    [Names("text")] List<string> KeyItems,
    SeasonTier Upgrade,
    SeasonTier Luxury,
    SeasonGifts Last,
    List<SeasonPack> Packs
);

/// <param name="PriceDiff">The upgrade for players who have the lower tier.</param>
public sealed record SeasonTier(
    [Names("Product")] int Product,
    [Names("Product")] int PriceDiff,
    [Names("thing")] int Show,
    [Names("text")] List<string> KeyWelfare
);

/// <param name="Paid">The additional rewards for those who bought the pass.</param>
public sealed record SeasonGifts(List<Goods> Free, List<Goods> Paid);

/// <param name="Image">If it is empty, the things in the pack are shown.</param>
public sealed record SeasonPack([Names("Product")] int Product, [Names("picture", "Shop/{0}")] string Image);

/// <summary>The rewards of a level, the same in each season. Those of the last level are in the season's own row.</summary>
[ServerFile("SeasonLevels")]
public sealed record SeasonLevel(int Level, List<Goods> Free, List<Goods> Paid);

/// <summary>What can be bought for the coins of the pass during a season.</summary>
/// <param name="Limit">How often it can be bought in a season.</param>
[ServerFile("SeasonShop")]
public sealed record SeasonWare(int ID, [Names("thing")] int ConfigID, int Quantity, int Limit, [Names("thing")] int PriceType, int Price)
{
    public Ware Ware => new(ConfigID, Quantity, Price, Limit);
}
