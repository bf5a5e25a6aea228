namespace Vantry.Config;

/// <summary>A season of the pass: when it is there, what it shows, and what waits at the end of its road.</summary>
/// <param name="Day">Day 1 is a Monday.</param>
/// <param name="KeyItems">What is said of the two things shown.</param>
[ServerFile("Seasons")]
public sealed record Season([Names("picture", "Pass/Place/{0}")] int ID, List<int> Weeks, int Day, int Days, [Names("text")] List<string> KeyTitle,
    [Names("thing")] int ShowElf, [Names("thing")] List<int> ShowItem, [Names("text")] List<string> KeyItems, SeasonTier Upgrade, SeasonTier Luxury,
    SeasonGifts Last, List<SeasonPack> Packs);

/// <param name="PriceDiff">The same for those who have the lower one.</param>
public sealed record SeasonTier([Names("Product")] int Product, [Names("Product")] int PriceDiff, [Names("thing")] int Show, [Names("text")] List<string> KeyWelfare);

/// <param name="Paid">Comes on top with the pass.</param>
public sealed record SeasonGifts(List<Goods> Free, List<Goods> Paid);

/// <param name="Image">Without one its things are shown.</param>
public sealed record SeasonPack([Names("Product")] int Product, [Names("picture", "Shop/{0}")] string Image);

/// <summary>What a level gives in every season; the last is the season's own.</summary>
[ServerFile("SeasonLevels")]
public sealed record SeasonLevel(int Level, List<Goods> Free, List<Goods> Paid);

/// <summary>What coins of the pass buy while a season lasts.</summary>
/// <param name="Limit">So often in a season.</param>
[ServerFile("SeasonShop")]
public sealed record SeasonWare(int ID, [Names("thing")] int ConfigID, int Quantity, int Limit, [Names("thing")] int PriceType, int Price);
