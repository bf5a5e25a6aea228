namespace Vantry.Game;

// Measures the player's state for the conditions of tasks. What rows ask for, too, is measured by ConditionMgr.
public sealed partial class GameTaskMgr
{
    private static readonly Dictionary<Condition, Func<ConditionParam, int?>> s_Measures = new()
    {
        [Condition.Power] = static condition => Instance.QueryPower(condition),
        [Condition.HaveHealedLand] = static _ => TileMgr.Instance.GetMergeLivingTileCount,
        [Condition.Comfort1] = static _ => UserDataManager.Instance.GetComfort(),
        [Condition.LandUnlock] = CountClearedAreas,
        [Condition.Illustrate] = static _ => IllustratedManager.Instance.UserHandbookLevel,
        [Condition.Vip] = static _ => UserDataManager.Instance.UserPrivilegeVipLevel,
    };

    /// <summary>
    /// Registers how a state is measured that only tasks ask for. The function returns null if the condition can't be met at present.
    /// </summary>
    public static void AddMeasure(Condition kind, Func<ConditionParam, int?> measure) => s_Measures[kind] = measure;

    // 1 if the area that the condition names is cleared; without a name, the number of all cleared areas.
    private static int? CountClearedAreas(ConditionParam condition)
    {
        if (!condition.HaveConditionParamA)
        {
            return FogMgr.Instance.GetUnlockedFogAreaCount_Free();
        }

        return FogMgr.Instance.IsUnlockedFogArea(condition.GetConditionParamA) ? 1 : 0;
    }

    /// <summary>
    /// Checks a condition that depends on the player's state. Calls back at once with the result and the current value; not for other
    /// kinds.
    /// </summary>
    public void VerifyTask(ConditionParam? conditionParam, Action<bool, int>? action)
    {
        // Only the island's fog counts, and elsewhere it isn't loaded.
        if (conditionParam == null || action == null || conditionParam.Condition == Condition.LandUnlock && !MapMgr.Instance.IsInGardenMap)
        {
            return;
        }

        if (s_Measures.TryGetValue(conditionParam.Condition, out var measure))
        {
            int? count = measure(conditionParam);
            action(count >= conditionParam.C, count ?? 0);
        }
        else if (conditionParam.Condition == Condition.UnlockMockBuild)
        {
            // This condition compares the ids of buildings, and counts as one.
            bool stands = ConditionMgr.Instance.IsMeetCondition(conditionParam);
            action(stands, stands ? 1 : 0);
        }
        else if (TaskRules.IsState(conditionParam.Condition))
        {
            int count = ConditionMgr.Instance.GetConditionCurrValue(conditionParam);
            action(count >= conditionParam.C, count);
        }
    }

    /// <summary>
    /// The power of the player's elves of a kind or category, or else the highest total power that the player has ever had.
    /// </summary>
    public int QueryPower(ConditionParam conditionParam) =>
        conditionParam.HaveConditionParamA ? ElfMgr.Instance.GetElfsPower(conditionParam.GetConditionParamA)
        : conditionParam.HaveConditionParamB ? ElfMgr.Instance.GetElfsPower(conditionParam.GetConditionParamB)
        : UserDataManager.Instance.GetPowerMax();

    /// <summary>The number of items that the player has: of the item in A, of the category in B, or of all.</summary>
    public int QueryHaveCount(ConditionParam conditionParam)
    {
        if (conditionParam.A is { } id)
        {
            return QueryHaveCount(id);
        }

        return conditionParam.B is { } category
            ? ItemMgr.Instance.GetItemCount(category) + BackpackMgr.Instance.GetItemCount(category) + ElfMgr.Instance.GetElfsCount(category)
            : ItemMgr.Instance.GetItemTotalCount() + BackpackMgr.Instance.GetItemTotalCount() + ElfMgr.Instance.GetTotalElfsCount();
    }

    /// <summary>The first category that both lists contain.</summary>
    public Categories ContrastCategoriesList(List<Categories>? list1, List<Categories>? list2) =>
        list2 == null ? Categories.None : list1?.Find(list2.Contains) ?? Categories.None;

    private static int QueryHaveCount(int id)
    {
        var tables = GameEntry.ConfigTable.Tables;
        switch (tables.GetConfigIdType(id))
        {
            case ConfigIdType.ItemId:
                return ItemMgr.Instance.GetItemCount(id) + BackpackMgr.Instance.GetItemCount(id);
            case ConfigIdType.ElfId when tables.DTElfConfig.GetOrDefault(id) is { } elf:
                return ElfMgr.Instance.GetElfsCount(elf);
            case ConfigIdType.CurrencyId:
                return UserDataManager.Instance.GetCurrencyOrProps(id);
            default:
                Log.Error($"条件A{id}不符合规则");
                return 0;
        }
    }
}
