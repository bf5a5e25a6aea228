namespace Vantry.Config;

/// <summary>The shops of the ball game, for each of its weeks.</summary>
/// <param name="Keen">The points that an eager player reaches.</param>
[ServerFile("BallGame")]
public sealed record BallFile(int Keen, [Names("Product")] List<int> Packs, List<BallWeek> Weeks);

public sealed record BallWeek(int ID, List<Ware> Shop);
