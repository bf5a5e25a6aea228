namespace Vantry.Game;

/// <summary>Items that a task names, or that help with it.</summary>
/// <param name="Items">The items, all of one kind.</param>
/// <param name="Term">The text that one of the items says; if there is none, the text of the task is used.</param>
/// <param name="Enough">How many of the items are to be merged; 0 if none are.</param>
internal sealed record TaskHint(ItemCtrl[] Items, string? Term, int Enough = 0)
{
    // The least number of items that merge, which depends on the player's settings.
    private static int MinMergeCount =>
        ItemMgr.Instance.Merging.IsEnough(MergeRules.SmallGroup - 1) ? MergeRules.SmallGroup : MergeRules.LargeGroup;

    /// <summary>
    /// The items that a task names: those of the highest level, or the kind with the most items if any will do. If all springs have run
    /// dry, those that refill. Null if no items are useful, because there are too few to merge or nothing is left to pick.
    /// </summary>
    public static TaskHint? FindNamed(DRTaskDef task)
    {
        var kinds = Kinds();
        var condition = task.TaskCondition!;
        bool isMerge = condition.Condition is Condition.Match or Condition.Match5;
        int enough = condition.Condition == Condition.Match5 ? MergeRules.LargeGroup : MinMergeCount;
        if (isMerge && condition is { A: null or 0, B: null or Categories.None })
        {
            return FindMergeableKind(kinds, enough, null);
        }

        var made = GetItemToMake(task);
        foreach (var (fits, term) in TargetsOf(task))
        {
            foreach (var kind in kinds.Where(kind => fits(kind.Key)))
            {
                if (CreateHint(kind, term) is { } hint)
                {
                    return hint;
                }
            }
        }

        if (condition.Condition != Condition.TapCreate)
        {
            return null;
        }

        return condition.HaveConditionParamB
            ? FindRefilling([.. kinds.Where(kind => kind.Key.Categories.Contains(condition.GetConditionParamB))])
            : FindTappable(kinds) ?? FindRefilling(kinds);

        TaskHint? CreateHint(IGrouping<DRItemDef, ItemCtrl> kind, string? term)
        {
            if (isMerge || kind.Key.IsEgg || kind.Key.KeyChain == made?.KeyChain)
            {
                return kind.Key.Mergable && kind.Count() >= enough && kind.Key.Level < (made?.Level ?? float.MaxValue)
                    ? new TaskHint([.. kind], term, enough)
                    : null;
            }

            ItemCtrl[] ready =
            [
                .. kind.Where(item =>
                    condition.Condition switch
                    {
                        Condition.HarvestFrom => item.Info.CanHarvest,
                        Condition.Use => true,
                        // If any product counts, a ruin is no help: it has to be repaired first.
                        Condition.MockProduct when condition.A is null or 0 => item is BuildItemCtrl { Info.IsBuildingToBeRepaired: false },
                        _ => item.Entity is not MergeItemEntity
                            || item.Info.ClickableNum > 0
                            || condition.Condition != Condition.TapCreate && item.Info.CanHarvest,
                    }
                ),
            ];
            return ready.Length > 0 ? new TaskHint(ready, term) : null;
        }
    }

    /// <summary>Items that become or bring what a task asks for; if it asks for nothing that can be made, any that bring more.</summary>
    public static TaskHint? FindHelpful(DRTaskDef task)
    {
        var kinds = Kinds();
        if (GetItemToMake(task) is { } made)
        {
            return FindLowerItems(kinds, made) ?? FindProducers(kinds, made.KeyChain);
        }

        if (EggFor(task) > 0)
        {
            return null;
        }

        return FindTappable(kinds) ?? FindHarvestable(kinds) ?? FindMergeableKind(kinds, MinMergeCount, "TaskTip/Merge");
    }

    /// <summary>Finds the same kind of items again, or returns null if too few of them are left.</summary>
    public TaskHint? FindAgain() =>
        Kinds().FirstOrDefault(kind => kind.Key == Items[0].ItemDef) is { } kind && kind.Count() >= Enough
            ? this with
            {
                Items = [.. kind],
            }
            : null;

    /// <summary>Items that can merge if there are any, else items that bring more.</summary>
    public static TaskHint? FindMergeable()
    {
        var kinds = Kinds();
        return FindMergeableKind(kinds, MinMergeCount, null) ?? FindHarvestable(kinds) ?? FindTappable(kinds);
    }

    /// <summary>Items that become or bring one of a kind; null if there are none.</summary>
    public static TaskHint? FindSourceOf(DRItemDef sought)
    {
        var kinds = Kinds();
        return FindLowerItems(kinds, sought)
            ?? FindProducers(kinds, sought.KeyChain)
            ?? FindWhere(kinds, item => IsInChain(item.Info.ItemDef.NearbyCreate, sought.KeyChain), "TaskTip/Patience")
            ?? FindRefilling([.. kinds.Where(kind => IsInChain(kind.Key.TapCreate, sought.KeyChain))]);
    }

    /// <summary>The items of a kind; null if there are none.</summary>
    public static TaskHint? FindItem(DRItemDef sought) => FindWhere(Kinds(), item => item.Info.ItemDef == sought, "TaskTip/Here");

    /// <summary>The items of a kind that sleep on grey land; null if there are none.</summary>
    public static TaskHint? FindAsleep(DRItemDef sought) =>
        ItemMgr.Instance.GetItems(sought.ID)?.Where(static item => item is { Entity: not null, Info.Dead: true }).ToArray() is [_, ..] items
            ? new TaskHint(items, "Tips/Grey")
            : null;

    /// <summary>The lowest item in a market from which the player can make the one that the task asks for; 0 if there is none.</summary>
    public static int FindSoldPrecursor(DRTaskDef task) =>
        GetPrecursors(task).FirstOrDefault(static row => StoreManager.ShelfOf(row.ID) != null)?.ID ?? 0;

    /// <summary>The first item of the chain that leads to the one that the task asks for; 0 if it asks for none.</summary>
    public static int FindFirstPrecursor(DRTaskDef task) => GetPrecursors(task).FirstOrDefault()?.ID ?? 0;

    /// <summary>
    /// The kind of egg that the task is about; of several kinds for sale, the one of which the player has the most. 0 if it isn't about
    /// eggs.
    /// </summary>
    public static int EggFor(DRTaskDef task)
    {
        var eggs = GameEntry.ConfigTable.Tables.DTItemDef.DataList.FindAll(row =>
            row.IsEgg && TargetsOf(task).Any(target => target.Fits(row))
        );
        var kinds = Kinds();
        return (
                eggs.Where(static egg => StoreManager.ShelfOf(egg.ID) != null)
                    .MaxBy(egg => Array.Find(kinds, kind => kind.Key == egg)?.Count() ?? 0)
                ?? eggs.FirstOrDefault()
            )?.ID
            ?? 0;
    }

    /// <summary>Construction sites of the kind that the task asks for, or of what becomes one.</summary>
    public static TaskHint? FindBuildable(DRTaskDef task)
    {
        var condition = task.TaskCondition!;
        var made = GetItemToMake(task);
        ItemCtrl[] sites =
        [
            .. ItemMgr.Instance.ConstructionSiteItemDic.Values.Where(site =>
                site.Entity is ConstructionSiteEntity { PostConstructionItemDef: { } row }
                && (
                    made != null
                        ? row.KeyChain == made.KeyChain && row.Level <= made.Level
                        : condition.A is null or 0 || row.ID == condition.A
                )
                && (condition.B is null or Categories.None || row.Categories.Contains(condition.GetConditionParamB))
            ),
        ];
        ItemCtrl[] waiting = Array.FindAll(sites, static site => !site.Entity!.IsWorkedOn);
        return waiting.Length > 0 ? new TaskHint(waiting, "TaskTip/Build")
            : sites.Length > 0 ? new TaskHint(sites, "TaskTip/Building")
            : null;
    }

    public static bool IsUsable(ItemCtrl item) => item is { Entity: not null, IsMerging: false, Info: { IsLock: false, Dead: false } };

    /// <summary>A kind of eggs of which enough can merge; null if there is none.</summary>
    public static TaskHint? FindEggsToMerge() => FindMergeableKind([.. Kinds().Where(static kind => kind.Key.IsEgg)], MinMergeCount, null);

    private static TaskHint? FindMergeableKind(IGrouping<DRItemDef, ItemCtrl>[] kinds, int enough, string? term) =>
        kinds.Where(kind => kind.Key.Mergable && kind.Count() >= enough).MaxBy(static kind => kind.Count()) is { } most
            ? new TaskHint([.. most], term, enough)
            : null;

    // What a task asks the player to make; null if it asks for something else.
    private static DRItemDef? GetItemToMake(DRTaskDef task) =>
        task.TaskCondition is { Condition: Condition.Create, A: { } id } ? GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(id) : null;

    private static IEnumerable<DRItemDef> GetPrecursors(DRTaskDef task) =>
        GetItemToMake(task) is { } made ? GameEntry.ConfigTable.Tables.DTItemDef.DataList.Where(row => Becomes(row, made)) : [];

    // Whether merging leads from one item to the other. The handbook's chains don't tell, for some items are in none.
    private static bool Becomes(DRItemDef lower, DRItemDef made) =>
        GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(lower.CombosObj1) is { } next && (next == made || Becomes(next, made));

    // Items that merge into the sought one, the highest first.
    private static TaskHint? FindLowerItems(IGrouping<DRItemDef, ItemCtrl>[] kinds, DRItemDef made) =>
        Array.Find(kinds, kind => Becomes(kind.Key, made) && kind.Key.Mergable && kind.Count() >= MinMergeCount) is { } last
            ? new TaskHint([.. last], "TaskTip/Merge", MinMergeCount)
            : null;

    // Items that produce something of a chain, by harvesting or by a tap.
    private static TaskHint? FindProducers(IGrouping<DRItemDef, ItemCtrl>[] kinds, int chain) =>
        FindWhere([.. kinds.Where(kind => IsInChain(kind.Key.HarvestCreate, chain))], CanPick, "TaskTip/Pick")
        ?? FindWhere(
            [.. kinds.Where(kind => IsInChain(kind.Key.TapCreate, chain))],
            static item => item.Info.ClickableNum > 0,
            "TaskTip/Tap"
        );

    private static bool IsInChain(int id, int chain) => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(id)?.KeyChain == chain;

    private static TaskHint? FindHarvestable(IGrouping<DRItemDef, ItemCtrl>[] kinds) => FindWhere(kinds, CanPick, "TaskTip/Pick");

    private static bool CanPick(ItemCtrl item) =>
        item.Info.CanHarvest && !item.Entity!.IsWorkedOn && ElfMgr.Instance.HasAwakeHarvester(item.Info.ItemDef);

    // Items that give others when they are tapped, except those that give currencies.
    private static TaskHint? FindTappable(IGrouping<DRItemDef, ItemCtrl>[] kinds) =>
        FindWhere(
            kinds,
            static item =>
                item.Info is { ClickableNum: > 0, ItemDef.TapCreate: not 0 } info
                && GameEntry.ConfigTable.Tables.GetConfigIdType(info.ItemDef.TapCreate) != ConfigIdType.CurrencyId,
            "TaskTip/Tap"
        );

    // Springs, whether or not they have run dry.
    private static TaskHint? FindRefilling(IGrouping<DRItemDef, ItemCtrl>[] kinds) =>
        FindWhere(kinds, static item => item.Info.ItemDef is { TapCreate: not 0, TapMaxCount: <= 0 }, "TaskTip/Patience");

    private static TaskHint? FindWhere(IGrouping<DRItemDef, ItemCtrl>[] kinds, Func<ItemCtrl, bool> gives, string term) =>
        kinds.Select(kind => kind.Where(gives).ToArray()).FirstOrDefault(static items => items.Length > 0) is { } items
            ? new TaskHint(items, term)
            : null;

    // Groups the items by kind, with the highest level first.
    private static IGrouping<DRItemDef, ItemCtrl>[] Kinds() =>
        [
            .. ItemMgr
                .Instance.ItemDic.Values.Where(IsUsable)
                .GroupBy(static item => item.Info.ItemDef)
                .OrderByDescending(static kind => kind.Key.Level),
        ];

    // The kinds of items to which a task points, with the text for them. The first kind that is on the map counts.
    private static IEnumerable<(Func<DRItemDef, bool> Fits, string? Term)> TargetsOf(DRTaskDef task)
    {
        if (task.GuideTargetID.Count > 0)
        {
            return task.GuideTargetID.Select(static target =>
                ((Func<DRItemDef, bool>)(row => row.ID == target.ID), (string?)target.TXTKey)
            );
        }

        if (task.GuideTarget.Count > 0)
        {
            return task.GuideTarget.Select(static target =>
                ((Func<DRItemDef, bool>)(row => row.Categories.Contains(target.Category ?? Categories.None)), (string?)target.TXTKey)
            );
        }

        return task.TaskCondition switch
        {
            { Condition: Condition.MockProduct } condition => [(row => Makes(row.ID, condition.A ?? 0), null)],
            { HaveConditionParamA: true } condition => [(row => row.ID == condition.A, null)],
            { HaveConditionParamB: true } condition => [(row => row.Categories.Contains(condition.GetConditionParamB), null)],
            { Condition: Condition.HarvestFrom } =>
            [
                (static row => row.CanHarvest && ElfMgr.Instance.HasAwakeHarvester(row), "TaskTip/Pick"),
                (static row => row.CanHarvest, "TaskTip/Pick"),
            ],
            _ => [],
        };
    }

    // Whether a house makes these goods, or any if none are named.
    private static bool Makes(int house, int good)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return tables.DTChannelList.DataList.Exists(way =>
            way.JumpInterface is [(int)UIFormId.ProductForm, var maker]
            && maker == house
            && (good == 0 || tables.DTHomeItemDef[good].AccessMethod.Contains(way.ID))
        );
    }
}
