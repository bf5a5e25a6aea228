namespace Vantry.Config;

/// <summary>The drawing of a neighbour's island, beginning with the far shore. A letter stands for a chain of the neighbour's Things, by its position there.
/// Capital letters are the highest level that the neighbour has, and o is a home.</summary>
[ServerFile("Islands")]
public sealed record IslandRow(string ID, List<string> Drawing);

/// <summary>The places of decorations on a neighbour's Cloudrow, in the order in which they are filled.</summary>
[ServerFile("Streets")]
public sealed record StreetRow(string ID, List<List<int>> Cells);
