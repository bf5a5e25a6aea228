namespace Vantry.Config;

/// <summary>The weekly market.</summary>
/// <param name="Effect">The effect that shows how the currency flies into the bag, below "Common/".</param>
/// <param name="DayLimit">How much of the currency can be found in a day.</param>
[ServerFile("WeeklyMarket")]
public sealed record WeeklyMarketFile(
    [Names("thing")] int Currency,
    string Effect,
    int DayLimit,
    [Names("Product")] List<int> Packs,
    List<MarketWeek> Weeks
);

/// <param name="Scene">The number of the week whose scene is in the background.</param>
/// <param name="Great">Treasures that can be bought only once.</param>
public sealed record MarketWeek(
    int ID,
    [Names("picture", "ZarIrIzezaZov/week{0}")] int Scene,
    int Skin,
    [Names("text")] string Text,
    List<MarketSource> Sources,
    List<MarketTreasure> Great,
    List<Ware> Shop
);

/// <summary>Some actions with things of a category bring currency: the chance in percent, and the amount.</summary>
/// <param name="Category">None if things of all categories count.</param>
public sealed record MarketSource(Condition Condition, Categories Category, int Chance, int Count);

public sealed record MarketTreasure(List<Goods> Things, int Price);

/// <summary>Things that appear in some weather, and the rewards for collecting them.</summary>
[ServerFile("Weather")]
public sealed record SkyFindsFile([Names("Product")] List<int> Packs, List<SkyWeek> Weeks);

public sealed record SkyWeek(int ID, List<SkyFill> Fills);

/// <summary>A thing that players can add to the collection when they have met it, and the reward for that.</summary>
public sealed record SkyFill([Names("thing")] int ConfigID, List<Goods> Reward);

/// <summary>A lottery drum that is paid with purchases.</summary>
/// <param name="Price">The amount spent in a day for one draw.</param>
/// <param name="Draws">The limit of draws in a day.</param>
/// <param name="Grand">The grand prize. It is certain after the number of draws in Sure.</param>
[ServerFile("RechargeDrums")]
public sealed record Drum(
    int ID,
    int Price,
    int Draws,
    List<DrumGroup> Groups,
    [Names("thing")] int Grand,
    int Sure,
    List<DrumPrize> Prizes
);

/// <summary>First a group is drawn, and then a prize of this group.</summary>
public sealed record DrumGroup(int ID, int Weight);

public sealed record DrumPrize([Names("thing")] int ConfigID, int Count, int Group, int Weight);
