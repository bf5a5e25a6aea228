namespace Vantry.Config;

/// <summary>An island seen from above, the far shore first. A letter is a thing of the chain in that place of the neighbour's Things, a capital the best
/// one they have, and o a home.</summary>
[ServerFile("Islands")]
public sealed record IslandRow(string ID, List<string> Drawing);

/// <summary>Where decorations stand on Cloudrow, in this order.</summary>
[ServerFile("Streets")]
public sealed record StreetRow(string ID, List<List<int>> Cells);
