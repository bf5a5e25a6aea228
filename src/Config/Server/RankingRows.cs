namespace Vantry.Config;

/// <summary>A list that the calendar names. The first list of a ranking tells what it is called.</summary>
/// <param name="Keen">What a keen player reaches.</param>
/// <param name="Day">The day of its ranking on which it begins.</param>
[ServerFile("Rankings")]
public sealed record RankingRow([Names("RankConfig")] int ID, [Names("text")] string Name, [Names("text")] string Text, [Names("picture")] string Picture, int Keen, int Day = 1);

/// <summary>How a neighbour takes part in what goes on.</summary>
/// <param name="Pace">The share of what a keen player reaches.</param>
/// <param name="Hours">When they play, from and to.</param>
/// <param name="Likes">The ranking in which they come half as far again.</param>
/// <param name="Lantern">The kind that they hang up.</param>
[ServerFile("Pace")]
public sealed record PaceRow([Names("Neighbours")] int ID, float Pace, List<int> Hours, [Names("RankConfig")] int Likes, [Names("LanternDef")] int Lantern);
