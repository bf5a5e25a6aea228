namespace Vantry.Config;

/// <summary>The rules of merging. The client plans merges with them, and the server checks these.</summary>
public static class MergeRules
{
    /// <summary>How many equal items make one of the next kind, and how many make two.</summary>
    public const int SmallGroup = 3;
    public const int LargeGroup = 5;

    /// <summary>The groups of five and of three that a number of items makes. A group of five gives two products, one of three gives one.</summary>
    public static (int Fives, int Threes) TallyMergeOutputs(int totalMergeInputs, bool isMerge5)
    {
        int fives = totalMergeInputs / LargeGroup;
        int threes = totalMergeInputs / SmallGroup;
        int restOfFives = totalMergeInputs % LargeGroup;
        if (isMerge5 || restOfFives == 0)
        {
            return (fives, 0);
        }

        if (totalMergeInputs % SmallGroup == 0)
        {
            return (0, threes);
        }

        return restOfFives == SmallGroup ? (fives, 1) : (0, threes);
    }

    public static int ProductCount(int totalMergeInputs, bool isMerge5)
    {
        var (fives, threes) = TallyMergeOutputs(totalMergeInputs, isMerge5);
        return fives * 2 + threes;
    }

    /// <summary>What things must have in common to merge. Building sites merge only if they are for the same house.</summary>
    /// <param name="house">The house that is to stand on a building site.</param>
    public static int KindOf(IItemRow row, int house) => row is DRItemDef { CanBuild: true } ? -house : row.ID;

    /// <summary>The kind of the product when things of a kind have merged: the next in the chain, or a site for the next better house.</summary>
    public static int KindAfter(int kind, Func<int, IItemRow?> rowOf) => Math.Sign(kind) * (rowOf(Math.Abs(kind))?.CombosObj1 ?? 0);

    public static bool IsMergable(DRItemDef item, int vipLevel, bool? isDay) =>
        item.HasCombosObj1
        || item.CombosObj2.Exists(product => CanBring(product, vipLevel, isDay))
        || item.CustomFunction == Categories.UniversalMerge;

    /// <summary>Whether a conditional product is possible, by VIP level and weather. <paramref name="isDay"/> is null without weather.</summary>
    public static bool CanBring(ItemRewardGroupCondition condition, int vipLevel, bool? isDay) =>
        condition.Condition switch
        {
            IGPConditionType.Normal => true,
            IGPConditionType.VipLevel => vipLevel >= condition.ID,
            IGPConditionType.DayorNight => isDay != null && condition.Para == (isDay.Value ? 0 : 1),
            _ => false,
        };
}

/// <summary>What the plan of a merge does with an item that was there before.</summary>
public static class MergeInput
{
    public const uint Used = 1;
    public const uint InBubble = 2;
    public const uint Moved = 3;
}

/// <summary>Where the plan of a merge puts a product.</summary>
public static class MergeProduct
{
    public const uint InBubble = 1;
    public const uint Placed = 2;
    public const uint UsedByNextStep = 3;
    public const uint AsElf = 4;
}

/// <summary>What is drawn at random before a merge.</summary>
public static class MergeDrawKind
{
    public const uint Copies = 1;
    public const uint Extras = 2;
}
