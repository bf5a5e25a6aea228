namespace Vantry.Config;

/// <summary>A character who lives around the player, and whom no person plays. Columns of the temper can be overridden here.</summary>
/// <param name="Up">The hours of the day in which the neighbour is awake, from and to.</param>
/// <param name="Pace">How many days of progress a neighbour makes in one real day.</param>
[ServerFile("Neighbours")]
public sealed record NeighbourRow(
    [Names("text", "Neighbours/{0}")] int ID,
    [Names("thing")] int Head,
    [Names("thing")] int Frame,
    [Names("thing")] int Epithet,
    [Names("thing")] List<int> Dress,
    [Names("Tempers")] string Temper,
    List<List<int>> Up,
    string Friend,
    int Level,
    float Pace,
    [Names("Islands")] string Island,
    List<int> Things,
    [Names("Streets")] string Street,
    List<int> Decor,
    List<int> Elves,
    [Names("SocialProduct")] List<int> Buys,
    [Names("SocialProduct")] List<int> Sells,
    [Names("thing")] List<int> Needs,
    Dictionary<string, List<int>> When,
    List<int> Days,
    int Minutes,
    float Power,
    bool Wanders,
    int Vip,
    int Weather,
    float? Water,
    float? Write,
    float? Visit,
    float? Gives,
    float? Stalls,
    float? Loots,
    float? Asks,
    List<int> Helps,
    float? Willing,
    float? Donates,
    float? Tasks,
    float? Talks,
    float? Wishes,
    List<int> Reply,
    float? Answers,
    float? Returns
);

/// <summary>How neighbours of a temper behave: chances, and numbers of actions in one day.</summary>
[ServerFile("Tempers")]
public sealed record Temper(
    string ID,
    List<int> Reply,
    float Answers,
    float Water,
    float Write,
    float Visit,
    float Gives,
    float Returns,
    float Stalls,
    float Loots,
    float Asks,
    List<int> Helps,
    float Willing,
    float Donates,
    float Tasks,
    float Talks,
    float Wishes
);

/// <summary>What a neighbour of a level has. Values between two rows are interpolated.</summary>
[ServerFile("Growth")]
public sealed record Growth(
    int Level,
    float Day,
    int Power,
    int Handbook,
    int Comfort,
    int Favour,
    int Plots,
    int Areas,
    int Thing,
    int Elf,
    int Hut,
    int Tree,
    int Stall
);
