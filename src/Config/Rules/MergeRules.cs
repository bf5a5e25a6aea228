namespace Vantry.Config;

/// <summary>How things merge: the client plans by these rules, and the server checks by them.</summary>
public static class MergeRules
{
    /// <summary>How many groups of five and of three so many things make. A five gives two products, a three one; the rest is kept.</summary>
    public static (int Fives, int Threes) TallyMergeOutputs(int totalMergeInputs, bool isMerge5)
    {
        int n = totalMergeInputs;
        return n % 5 == 0 ? (n / 5, 0)
            : isMerge5 ? (n / 5, 0)
            : n % 3 == 0 ? (0, n / 3)
            : n % 5 == 3 ? (n / 5, 1)
            : (0, n / 3);
    }

    public static int ProductsOf(int totalMergeInputs, bool isMerge5) =>
        TallyMergeOutputs(totalMergeInputs, isMerge5) is var (fives, threes) ? fives * 2 + threes : 0;

    public static bool IsMergable(DRItemDef item, int vipLevel, bool? isDay) =>
        item.HasCombosObj1 || item.CombosObj2.Exists(each => IsOpen(each, vipLevel, isDay)) || item.CustomFunction == Categories.UniversalMerge;

    /// <summary>Whether a conditional product can be had, by the player's VIP level and by the sky; there may be none.</summary>
    public static bool IsOpen(ItemRewardGroupCondition condition, int vipLevel, bool? isDay) => condition.Condition switch
    {
        IGPConditionType.Normal => true,
        IGPConditionType.VipLevel => vipLevel >= condition.ID,
        IGPConditionType.DayorNight => isDay != null && condition.Para == (isDay.Value ? 0 : 1),
        _ => false
    };
}
