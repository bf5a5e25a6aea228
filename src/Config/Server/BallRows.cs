namespace Vantry.Config;

/// <summary>What the ball game sells, each time it comes.</summary>
/// <param name="Keen">The points of a keen player.</param>
[ServerFile("Balls")]
public sealed record BallFile(int Keen, [Names("Product")] List<int> Packs, List<BallWeek> Weeks);

public sealed record BallWeek(int ID, List<BallWare> Shop);

/// <param name="Price">In the game's own coins.</param>
public sealed record BallWare([Names("thing")] int ID, int Count, int Price, int Limit);
