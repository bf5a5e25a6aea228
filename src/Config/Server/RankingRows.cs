namespace Vantry.Config;

/// <summary>A list of a ranking. The first list of a ranking gives it its name.</summary>
/// <param name="Keen">The score that an eager player reaches.</param>
/// <param name="Day">On which day of the ranking the list begins.</param>
[ServerFile("Rankings")]
public sealed record RankingRow(
    [Names("RankConfig")] int ID,
    [Names("text")] string Name,
    [Names("text")] string Text,
    [Names("picture")] string Picture,
    int Keen,
    int Day = 1
);

/// <summary>How a neighbour takes part in events.</summary>
/// <param name="Pace">The neighbour's score, as a share of an eager player's.</param>
/// <param name="Hours">The hours in which the neighbour plays, from and to.</param>
/// <param name="Likes">The ranking in which the neighbour's score is half as much again.</param>
/// <param name="Lantern">The kind of lantern that the neighbour releases.</param>
[ServerFile("Pace")]
public sealed record PaceRow(
    [Names("Neighbours")] int ID,
    float Pace,
    List<int> Hours,
    [Names("RankConfig")] int Likes,
    [Names("LanternDef")] int Lantern
);
