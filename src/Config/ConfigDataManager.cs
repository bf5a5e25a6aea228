/*
 * Keeps lookups that join or regroup rows of several tables, shared through one instance.
 * FetchConfigData takes single rows during loading and fills the chains, the destinations and the
 * best eggs. UpdateConfigData then sorts the chains and builds the rest from the complete tables.
 * After that, the two refresh methods reorder the task lists by the states that the server
 * reported. ClearConfigData must come before the tables are loaded again, because the lookups only
 * grow.
 */
using GameExpand;

namespace Vantry.Config;

/// <summary>Lookups over several tables. Some are filled while the tables load, the rest after all are loaded.</summary>
public sealed class ConfigDataManager
{
    /// <summary>
    /// Set by UpdateConfigData. Methods that read tables, such as StepsToClaim and
    /// CanDisableClothType, can't be called before it.
    /// </summary>
    private Tables m_Tables = null!;

    public static ConfigDataManager Instance { get; } = new();

    /// <summary>The items of each merge chain, by level.</summary>
    public Dictionary<int, List<DRItemDef>> ChainItemDefDicts { get; } = [];

    /// <summary>The elves of each chain, by level.</summary>
    public Dictionary<int, List<DRElfConfig>> ChainElfDefDicts { get; } = [];
    public Dictionary<int, List<DRTravelDestination>> TravelAreaDestinationDic { get; } = [];
    /// <summary>
    /// Null until a matching item has been loaded; among items of equal quality, the first one
    /// loaded stays.
    /// </summary>
    public DRItemDef? MaxQualityUniversalEgg { get; set; }
    public DRItemDef? MaxQualityMysteryEgg { get; set; }
    public Dictionary<int, DRHandbookLevel> HandbookUpgradeDicts { get; } = [];
    public Dictionary<HandbookType, List<int>> HandbookChainDicts { get; } = [];

    /// <summary>The daily tasks, and the achievements of each class, in the order in which they are shown.</summary>
    public List<int> DailyTaskList { get; } = [];
    /// <summary>
    /// The classes in ascending order; each is also a key of AchievementTypeDicts.
    /// </summary>
    public List<int> AchievementTypeLists { get; } = [];
    public Dictionary<int, List<int>> AchievementTypeDicts { get; } = [];
    public Dictionary<int, List<int>> PlotStoryDicts { get; } = [];

    /// <summary>The tie row of each elf chain, once for each slot up to the last one in use.</summary>
    public Dictionary<int, List<DRElfTie>> ElfTieDic { get; } = [];
    /// <summary>
    /// From SuitID to ClothType to ItemID.
    /// </summary>
    public Dictionary<int, Dictionary<int, int>> RoleDressConfigDic { get; } = [];

    /// <summary>Adds a row to the lookups while its table loads.</summary>
    public void FetchConfigData(BeanBase row)
    {
        // Rows of other types are ignored, so every row can be passed in.
        switch (row)
        {
            case DRItemDef item:
                FetchConfigData_Item(item);
                break;
            case DRElfConfig elf:
                FetchConfigData_Elf(elf);
                break;
            case DRTravelDestination destination:
                FetchConfigData_TravelDestination(destination);
                break;
        }
    }

    public void FetchConfigData_Item(DRItemDef item)
    {
        // An item with both flags counts only as a mystery egg.
        if (item.IsMysteryEgg)
        {
            MaxQualityMysteryEgg = BetterOf(MaxQualityMysteryEgg, item);
        }
        else if (item.IsUniversalEgg)
        {
            MaxQualityUniversalEgg = BetterOf(MaxQualityUniversalEgg, item);
        }

        // A chain of 0 means that the item belongs to none.
        if (item.KeyChain != 0)
        {
            Add(ChainItemDefDicts, item.KeyChain, item);
        }
    }

    public void FetchConfigData_Elf(DRElfConfig elf)
    {
        if (elf.KeyChain != 0)
        {
            Add(ChainElfDefDicts, elf.KeyChain, elf);
        }
    }

    public void FetchConfigData_TravelDestination(DRTravelDestination destination) =>
        Add(TravelAreaDestinationDic, destination.Area, destination);

    /// <summary>Builds the lookups that need all tables.</summary>
    public void UpdateConfigData(Tables tables)
    {
        // Must come first, since the methods called below read this field.
        m_Tables = tables;
        BuildHandbook();
        // The chains were filled in loading order, so they can be sorted only now that all rows
        // are in.
        SortByLevel(ChainItemDefDicts, item => item.Level);
        SortByLevel(ChainElfDefDicts, elf => elf.Level);
        BuildTaskLists();
        foreach (var line in m_Tables.DTPlot.DataList)
        {
            Add(PlotStoryDicts, line.StoryID, line.ID);
        }

        foreach (var tie in m_Tables.DTElfTie.DataList)
        {
            // The last slot in use, even if there are gaps: with slots 1 and 3 filled it is 3, and
            // the row is listed three times. With no slot filled it is 0, and the list is empty.
            int lastSlot = Enumerable.Range(1, 4).LastOrDefault(slot => tie[slot].Chain > 0);
            ElfTieDic[tie.ID] = [.. Enumerable.Repeat(tie, lastSlot)];
        }

        BuildDressLists();
    }

    private void BuildHandbook()
    {
        foreach (var level in m_Tables.DTHandbookLevel.DataList.OrderBy(level => level.Level))
        {
            // Add throws if two rows have the same level.
            HandbookUpgradeDicts.Add(level.Level, level);
        }

        foreach (var chain in m_Tables.DTChainConfig.DataList)
        {
            // Chains whose type is null or None don't appear in the handbook.
            if (chain.HandbookType is { } type and not HandbookType.None)
            {
                Add(HandbookChainDicts, type, chain.ID);
            }
        }

        foreach (var chains in HandbookChainDicts.Values)
        {
            chains.Sort();
        }
    }

    private void BuildTaskLists()
    {
        // Keeps only the tasks that the daily missions name, in table order until RefreshDailyTask
        // sorts them.
        DailyTaskList.AddRange(m_Tables.DTTaskDef.DataList.Select(task => task.ID).Where(DailyMissionContains));
        // Achievements without steps are left out, and a class with no others gets no entry.
        var achievements = m_Tables.DTAchievementMission.DataList.Where(mission => mission.AchievementMission.Count > 0);
        foreach (var group in achievements.GroupBy(mission => mission.AchievementClass).OrderBy(group => group.Key))
        {
            AchievementTypeLists.Add(group.Key);
            AchievementTypeDicts.Add(group.Key, [.. group.Select(mission => mission.ID).Order()]);
        }
    }

    private void BuildDressLists()
    {
        foreach (var cloth in m_Tables.DTClothItem.DataList)
        {
            if (!RoleDressConfigDic.TryGetValue(cloth.SuitID, out var suit))
            {
                suit = [];
                RoleDressConfigDic.Add(cloth.SuitID, suit);
            }

            // A suit may have one item of each type. On a second one, the exception's text names
            // the item that was there first, while its row names the present one, counted from 1.
            if (!suit.TryAdd(cloth.ClothType, cloth.ItemID))
            {
                throw new ConfigException(
                    $"{suit[cloth.ClothType]} of the same suit is of this type already.",
                    "ClothItem",
                    $"{m_Tables.DTClothItem.DataList.IndexOf(cloth) + 1} (ItemID {cloth.ItemID})",
                    "ClothType"
                );
            }
        }
    }

    /// <summary>
    /// Without this, a second UpdateConfigData would throw on the first repeated handbook level,
    /// and lists would hold entries twice. m_Tables keeps its value until the next update.
    /// </summary>
    public void ClearConfigData()
    {
        ChainItemDefDicts.Clear();
        ChainElfDefDicts.Clear();
        TravelAreaDestinationDic.Clear();
        MaxQualityUniversalEgg = null;
        MaxQualityMysteryEgg = null;
        HandbookUpgradeDicts.Clear();
        HandbookChainDicts.Clear();
        DailyTaskList.Clear();
        AchievementTypeLists.Clear();
        AchievementTypeDicts.Clear();
        PlotStoryDicts.Clear();
        ElfTieDic.Clear();
        RoleDressConfigDic.Clear();
    }

    /// <summary>Sorts the daily tasks: those with a reward to claim come first, those that the server didn't report last.</summary>
    public void RefreshDailyTask(IReadOnlyDictionary<int, DAY_TASK> states)
    {
        // Copied to an array before the list is cleared, because the query reads that same list.
        // If 5 and 1 have a reward waiting, 3 is reported without one and 7 is unreported, the
        // order becomes 1, 5, 3, 7.
        int[] sorted = [.. DailyTaskList.OrderBy(id => GroupOf(states.GetValueOrDefault(id))).ThenBy(id => id)];
        DailyTaskList.Clear();
        DailyTaskList.AddRange(sorted);
    }

    /// <summary>Sorts the achievements of each class in the same way, and then by their priority.</summary>
    public void RefeshAchievementTask(IReadOnlyDictionary<int, ACHIEVEMENT_TASK> states)
    {
        foreach (int type in AchievementTypeLists)
        {
            // OrderBy is stable, so achievements of the same group and priority keep their
            // previous order.
            AchievementTypeDicts[type] =
            [
                .. AchievementTypeDicts[type]
                    .OrderBy(id => GroupOf(id, states.GetValueOrDefault(id)))
                    .ThenBy(id => m_Tables.DTAchievementMission[id].Priority),
            ];
        }
    }

    /// <summary>The steps of an achievement whose reward waits. Those before the present one were reached, even if the player has less now.</summary>
    public List<int> StepsToClaim(int achievementId, ACHIEVEMENT_TASK state)
    {
        var steps = m_Tables.DTAchievementMission[achievementId].AchievementMission;
        // A TaskId of 0 puts the present place behind the last step, so all steps count as
        // reached. An id that isn't among the steps gives -1, and then only the Completed test can
        // admit a step.
        int present = state.TaskId == 0 ? steps.Count : steps.IndexOf(state.TaskId);
        return
        [
            .. steps.Where(
                (id, place) =>
                    !state.GetRewardTaskId.Contains(id) && (place < present || state.Completed >= m_Tables.DTTaskDef[id].TaskCondition?.C)
            ),
        ];
    }

    /// <summary>
    /// Compares levels itself, so it doesn't depend on the chains being sorted; an unknown chain
    /// gives 0.
    /// </summary>
    public int GetElfMaxConfigId(int chainId) =>
        ChainElfDefDicts.TryGetValue(chainId, out var elves) ? elves.MaxBy(elf => elf.Level)!.ID : 0;

    public bool CanDisableClothType(int clothType)
    {
        if (m_Tables.DTClothType.GetOrDefault(clothType) is { } type)
        {
            return type.TakeOffEnable;
        }

        // An unknown type is reported as an error but still answered with true, so the caller
        // carries on.
        ConfigEnv.Error("试图获取非配置服饰类型");
        return true;
    }

    /// <summary>
    /// Searches the whole mission table on each call.
    /// </summary>
    public bool DailyMissionContains(int taskId) => m_Tables.DTDailyMission.DataList.Exists(mission => mission.DailyMission == taskId);

    private static TaskGroup GroupOf(DAY_TASK? state)
    {
        const int rewardWaits = 2;
        if (state == null)
        {
            return TaskGroup.Unknown;
        }

        return state.Status == rewardWaits ? TaskGroup.Claimable : TaskGroup.Other;
    }

    private TaskGroup GroupOf(int id, ACHIEVEMENT_TASK? state)
    {
        if (state == null)
        {
            return TaskGroup.Unknown;
        }

        // Worked out from the steps, since one achievement may have several rewards waiting at
        // once.
        return StepsToClaim(id, state).Count > 0 ? TaskGroup.Claimable : TaskGroup.Other;
    }

    /// <summary>
    /// The strict comparison lets the earlier item win a tie.
    /// </summary>
    private static DRItemDef BetterOf(DRItemDef? best, DRItemDef item) => best == null || best.Quality < item.Quality ? item : best;

    private static void Add<TKey, T>(Dictionary<TKey, List<T>> lists, TKey key, T value)
        where TKey : notnull
    {
        if (!lists.TryGetValue(key, out var list))
        {
            list = [];
            lists.Add(key, list);
        }

        list.Add(value);
    }

    private static void SortByLevel<T>(Dictionary<int, List<T>> chains, Func<T, int> level)
    {
        foreach (int chain in chains.Keys)
        {
            // Replacing the value of an existing key doesn't disturb the enumeration of Keys on
            // current .NET; adding a key here would. Rows of equal level stay in loading order.
            chains[chain] = [.. chains[chain].OrderBy(level)];
        }
    }

    /// <summary>The groups of tasks, in the order in which they are shown.</summary>
    private enum TaskGroup
    {
        /// <summary>A reward is waiting.</summary>
        Claimable,
        /// <summary>
        /// Reported, but with no reward waiting. Sorting uses the order of declaration, so this
        /// must stay between its neighbours.
        /// </summary>
        Other,

        /// <summary>The server hasn't reported the task.</summary>
        Unknown,
    }
}
