namespace Vantry.Config;

/// <summary>One of those who live around the player without being played by anybody. Columns of the tempers may stand here again.</summary>
/// <param name="Up">Hours of the server's clock, from and to.</param>
/// <param name="Pace">Days that they live in one of the player's.</param>
[ServerFile("Neighbours")]
public sealed record NeighbourRow([Names("text", "Neighbours/{0}")] int ID, [Names("thing")] int Head, [Names("thing")] int Frame,
    [Names("thing")] int Epithet, [Names("thing")] List<int> Dress, [Names("Tempers")] string Temper, List<List<int>> Up, string Friend, int Level,
    float Pace, [Names("Islands")] string Island, List<int> Things, [Names("Streets")] string Street, List<int> Decor, List<int> Elves, [Names("SocialProduct")] List<int> Buys,
    [Names("SocialProduct")] List<int> Sells, [Names("thing")] List<int> Needs, Dictionary<string, List<int>> When, List<int> Days, int Minutes,
    float Power, bool Wanders, int Vip, int Weather,
    float? Water, float? Write, float? Visit, float? Gives, float? Stalls, float? Loots, float? Asks, List<int> Helps, float? Willing, float? Donates,
    float? Tasks, float? Talks, float? Wishes, List<int> Reply, float? Answers, float? Returns);

/// <summary>How somebody behaves: chances and numbers for one day on which they are up.</summary>
[ServerFile("Tempers")]
public sealed record Temper(string ID, List<int> Reply, float Answers, float Water, float Write, float Visit, float Gives, float Returns, float Stalls,
    float Loots, float Asks, List<int> Helps, float Willing, float Donates, float Tasks, float Talks, float Wishes);

/// <summary>What a neighbour of a level has; between two rows it grows evenly.</summary>
[ServerFile("Growth")]
public sealed record Growth(int Level, float Day, int Power, int Handbook, int Comfort, int Favour, int Plots, int Areas, int Thing, int Elf, int Hut, int Tree,
    int Stall);
