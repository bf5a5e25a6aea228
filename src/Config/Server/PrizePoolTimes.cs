namespace Vantry.Config;

/// <summary>When a prize pool or its exchange store is open. Pools and stores without a row here are always open.</summary>
/// <param name="Day">Day 1 is a Monday.</param>
/// <param name="Packs">The packs that are sold beside the pool.</param>
[ServerFile("PrizePools")]
public sealed record PrizePoolTimes(
    [Names("PrizePool")] int Pool,
    [Names("StoreLabel")] int Store,
    List<int> Weeks,
    int Day,
    int Days,
    List<PrizePoolPack> Packs
);

/// <param name="Image">If it is empty, the things in the pack are shown.</param>
public sealed record PrizePoolPack([Names("Product")] int Product, [Names("picture", "Shop/{0}")] string Image);
