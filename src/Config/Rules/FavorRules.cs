namespace Vantry.Config;

/// <summary>The rules for friendships of elves with players, and with each other.</summary>
public static class FavorRules
{
    /// <summary>The state of a reward: for a story, for a level of friendship, or for the friends of an elf.</summary>
    public const int Waiting = 1;
    public const int Taken = 2;

    /// <summary>The state of two elves who can be introduced to each other. The last two are also used for all friends of an elf together.</summary>
    public const int ReadyToMeet = 1;
    public const int Met = 2;
    public const int Thanked = 3;

    /// <summary>The lowest level of friendship with the island.</summary>
    public const int FirstIslandLevel = 1;

    /// <summary>Whether the friendship with the island can rise: there is a next level, and the sum of all elves' levels is high enough for it.</summary>
    public static bool CanRaiseIsland(Tables tables, int islandLevel, int favorAll) =>
        tables.DTIsFavorLevel.GetOrDefault(islandLevel) is { } row
        && tables.DTIsFavorLevel.GetOrDefault(islandLevel + 1) != null
        && favorAll >= row.FavorCount;

    /// <summary>The places in the bag that all levels up to this one add.</summary>
    public static int BagBonusOf(Tables tables, int islandLevel) =>
        tables.DTIsFavorLevel.DataList.Where(row => row.IsFavorLevel <= islandLevel).Sum(static row => row.RewardAttr?.Num ?? 0);

    /// <summary>Whether an elf can't be closer to the player. It takes no presents any more then.</summary>
    public static bool IsFull(Tables tables, int chain, int level, int favor) => favor >= (RowOf(tables, chain, level)?.Favor ?? 0);

    public static DRElfFavorLevel? RowOf(Tables tables, int chain, int level) =>
        tables.DTElfFavorLevel.DataList.Find(row => row.ChainID == chain && row.ElfFavorLevel == level);
}
