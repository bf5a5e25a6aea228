namespace Vantry.Config;

/// <summary>When a prize pool is there, or a store that comes and goes with some; the others always are.</summary>
/// <param name="Day">Day 1 is a Monday.</param>
/// <param name="Packs">What is sold beside the pool.</param>
[ServerFile("PrizePools")]
public sealed record PrizePoolTimes([Names("PrizePool")] int Pool, [Names("StoreLabel")] int Store, List<int> Weeks, int Day, int Days, List<PrizePoolPack> Packs);

/// <param name="Image">Without one its things are shown.</param>
public sealed record PrizePoolPack([Names("Product")] int Product, [Names("picture", "Shop/{0}")] string Image);
