namespace Vantry.Config;

/// <summary>How the trees grow that players water for each other.</summary>
public static class TreeRules
{
    /// <summary>Notes on a tree carry one of so many tags, numbered from 1.</summary>
    public const int Tags = 8;

    /// <summary>The longest note.</summary>
    public const int NoteLength = 50;

    /// <summary>How often a day somebody may water one other tree; one's own is watered once.</summary>
    /// <param name="level">How close the two are.</param>
    public static int Waterings(Tables tables, bool areFriends, int level) =>
        1 + (areFriends ? tables.DTIntimacyLevel.GetOrDefault(level)?.WaterAdd ?? 0 : 0);

    /// <summary>How often a tree was watered in all when it leaves a level; 0 where that doesn't matter.</summary>
    public static int Needed(Tables tables, int level) =>
        tables.DTFriendFlower.GetOrDefault(level)?.LvUpCondition.Find(static asked => asked.Condition == Condition.WateredCount)?.C ?? 0;

    /// <summary>The way from one level to the next, from 0 to 1.</summary>
    public static float Progress(Tables tables, int level, int waterings)
    {
        int from = Needed(tables, level - 1), to = Needed(tables, level);
        return tables.DTFriendFlower.GetOrDefault(level + 1) == null || to <= from ? 1 : Math.Clamp((float)(waterings - from) / (to - from), 0, 1);
    }

    /// <summary>What leaving a level costs.</summary>
    public static List<ItemNumGroup> PriceOf(Tables tables, DRFriendFlower row) => PurseRules.PriceOf(tables, row.ConsumedItem);
}
