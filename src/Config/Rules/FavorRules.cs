namespace Vantry.Config;

/// <summary>How elves come to like a player, and each other.</summary>
public static class FavorRules
{
    /// <summary>What becomes of a story, a level of friendship, and the friends of an elf.</summary>
    public const int Waiting = 1, Taken = 2;

    /// <summary>Two elves know of each other, have met, and have thanked for it; the last two also hold for all friends together.</summary>
    public const int CanMeet = 1, HasMet = 2, HasThanked = 3;

    /// <summary>Where the friendship of an island begins.</summary>
    public const int FirstIslandLevel = 1;

    /// <summary>Whether the island's level can rise: there is another one, and all elves together like the player enough.</summary>
    public static bool CanRaiseIsland(Tables tables, int islandLevel, int favorAll) => tables.DTIsFavorLevel.GetOrDefault(islandLevel) is { } row
        && tables.DTIsFavorLevel.GetOrDefault(islandLevel + 1) != null && favorAll >= row.FavorCount;

    /// <summary>What all levels up to this one add to the bag.</summary>
    public static int BonusOf(Tables tables, int islandLevel) =>
        tables.DTIsFavorLevel.DataList.Where(row => row.IsFavorLevel <= islandLevel).Sum(static row => row.RewardAttr?.Num ?? 0);

    public static DRElfFavorLevel? RowOf(Tables tables, int chain, int level) =>
        tables.DTElfFavorLevel.DataList.Find(row => row.ChainID == chain && row.ElfFavorLevel == level);
}
