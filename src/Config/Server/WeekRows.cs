namespace Vantry.Config;

/// <summary>The weekly market.</summary>
/// <param name="Effect">What carries its currency to the bag, below "Common/".</param>
/// <param name="DayLimit">So much of the currency turns up in a day.</param>
[ServerFile("Market")]
public sealed record WeeklyMarketFile([Names("thing")] int Currency, string Effect, int DayLimit, [Names("Product")] List<int> Packs, List<MarketWeek> Weeks);

/// <param name="Scene">The week whose scene is behind it.</param>
/// <param name="Great">Each is sold once.</param>
public sealed record MarketWeek(int ID, [Names("picture", "ZarIrIzezaZov/week{0}")] int Scene, int Skin, [Names("text")] string Text, List<MarketSource> Sources,
    List<MarketTreasure> Great, List<MarketWare> Shop);

/// <summary>What somebody does with things of a category brings so much, in so many of a hundred cases.</summary>
/// <param name="Category">None for everything.</param>
public sealed record MarketSource(Condition Condition, Categories Category, int Chance, int Count);

public sealed record MarketTreasure(List<Goods> Things, int Price);

public sealed record MarketWare([Names("thing")] int ConfigID, int Count, int Price, int Limit);

/// <summary>What falls from the sky.</summary>
[ServerFile("Weather")]
public sealed record SkyFindsFile([Names("Product")] List<int> Packs, List<SkyWeek> Weeks);

public sealed record SkyWeek(int ID, List<SkyFill> Fills);

/// <summary>Whoever has met the thing may hang it up, and gets the reward.</summary>
public sealed record SkyFill([Names("thing")] int ConfigID, List<Goods> Reward);

/// <summary>A drum that purchases turn.</summary>
/// <param name="Price">So much paid in a day is one draw.</param>
/// <param name="Draws">So many a day at most.</param>
/// <param name="Grand">Comes within so many draws.</param>
[ServerFile("Recharge")]
public sealed record Drum(int ID, int Price, int Draws, List<DrumGroup> Groups, [Names("thing")] int Grand, int Sure, List<DrumPrize> Prizes);

/// <summary>Groups are drawn first, then a prize of the group.</summary>
public sealed record DrumGroup(int ID, int Weight);

public sealed record DrumPrize([Names("thing")] int ConfigID, int Count, int Group, int Weight);
