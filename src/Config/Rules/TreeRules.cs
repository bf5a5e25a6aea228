namespace Vantry.Config;

/// <summary>The rules of the friendship trees, for client and server.</summary>
public static class TreeRules
{
    /// <summary>How many tags there are for notes on a tree. They are numbered from 1.</summary>
    public const int TagCount = 8;

    /// <summary>The largest number of characters in a note.</summary>
    public const int MaxNoteLength = 50;

    /// <summary>How often a player can water the tree of another in a day. The own tree is watered once.</summary>
    /// <param name="level">The level of closeness of the two.</param>
    public static int DailyWaterings(Tables tables, bool areFriends, int level) =>
        1 + (areFriends ? tables.DTIntimacyLevel.GetOrDefault(level)?.WaterAdd ?? 0 : 0);

    /// <summary>The total number of waterings that is needed to leave a level; 0 if there is no such condition.</summary>
    public static int WateringsNeeded(Tables tables, int level) =>
        tables.DTFriendFlower.GetOrDefault(level)?.LvUpCondition.Find(static asked => asked.Condition == Condition.WateredCount)?.C ?? 0;

    /// <summary>The progress from one level to the next, from 0 to 1.</summary>
    public static float Progress(Tables tables, int level, int waterings)
    {
        int from = WateringsNeeded(tables, level - 1);
        int to = WateringsNeeded(tables, level);
        return tables.DTFriendFlower.GetOrDefault(level + 1) == null || to <= from
            ? 1
            : Math.Clamp((float)(waterings - from) / (to - from), 0, 1);
    }

    /// <summary>The price for the next level.</summary>
    public static List<ItemNumGroup> PriceOf(Tables tables, DRFriendFlower row) => PurseRules.PriceOf(tables, row.ConsumedItem);
}
