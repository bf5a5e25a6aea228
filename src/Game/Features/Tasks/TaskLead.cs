namespace Vantry.Game;

/// <summary>Items that a task names, or that help with it.</summary>
/// <param name="Items">The items, all of one kind.</param>
/// <param name="Term">The text that one of the items says; if there is none, the text of the task is used.</param>
/// <param name="Enough">How many of the items are to be merged; 0 if none are.</param>
internal sealed record TaskLead(ItemCtrl[] Items, string? Term, int Enough = 0)
{
    // How many merge at once depends on what the player has chosen.
    private static int Fewest => ItemMgr.Instance.Merging.IsEnough(MergeRules.SmallGroup - 1) ? MergeRules.SmallGroup : MergeRules.LargeGroup;

    /// <summary>
    /// The items that a task names, of the highest level, or of which there are most if any will do. Of springs that have all
    /// run dry it is those that fill again. Null if there are none that are good for anything: too few to merge, or nothing left to pick.
    /// </summary>
    public static TaskLead? Named(DRTaskDef task)
    {
        var kinds = Kinds();
        var asked = task.TaskCondition!;
        bool isMerge = asked.Condition is Condition.Match or Condition.Match5;
        int enough = asked.Condition == Condition.Match5 ? MergeRules.LargeGroup : Fewest;
        if (isMerge && asked is { A: null or 0, B: null or Categories.None })
        {
            return Merging(kinds, enough, null);
        }

        var made = MadeBy(task);
        var named = WaysOf(task).Select(way => kinds.Where(kind => way.Fits(kind.Key)).Select(kind => Lead(kind, way.Term)).OfType<TaskLead>().FirstOrDefault())
            .OfType<TaskLead>().FirstOrDefault();
        return named != null || asked.Condition != Condition.TapCreate ? named
            : asked.HaveConditionParamB ? Refilling([.. kinds.Where(kind => kind.Key.Categories.Contains(asked.GetConditionParamB))]) : Tapping(kinds) ?? Refilling(kinds);

        TaskLead? Lead(IGrouping<DRItemDef, ItemCtrl> kind, string? term)
        {
            if (isMerge || kind.Key.IsEgg || kind.Key.KeyChain == made?.KeyChain)
            {
                return kind.Key.Mergable && kind.Count() >= enough && kind.Key.Level < (made?.Level ?? float.MaxValue) ? new TaskLead([.. kind], term, enough) : null;
            }

            ItemCtrl[] ready = [.. kind.Where(item => asked.Condition switch
            {
                Condition.HarvestFrom => item.Info.CanHarvest,
                Condition.Use => true,
                // If any product counts, a ruin is no help: it has to be repaired first.
                Condition.MockProduct when asked.A is null or 0 => item is BuildItemCtrl { Info.IsBuildingToBeRepaired: false },
                _ => item.Entity is not MergeItemEntity || item.Info.ClickableNum > 0 || asked.Condition != Condition.TapCreate && item.Info.CanHarvest
            })];
            return ready.Length > 0 ? new TaskLead(ready, term) : null;
        }
    }

    /// <summary>Items that become or bring what a task asks for; if it asks for nothing that can be made, any that bring more.</summary>
    public static TaskLead? ToHelp(DRTaskDef task)
    {
        var kinds = Kinds();
        return MadeBy(task) is { } made ? Growing(kinds, made) ?? Bringing(kinds, made.KeyChain)
            : EggFor(task) > 0 ? null : Tapping(kinds) ?? Picking(kinds) ?? Merging(kinds, Fewest, "TaskTip/Merge");
    }

    /// <summary>Finds the same kind of items again, or returns null if too few of them are left.</summary>
    public TaskLead? Again() => Kinds().FirstOrDefault(kind => kind.Key == Items[0].ItemDef) is { } kind && kind.Count() >= Enough ? this with { Items = [.. kind] } : null;

    /// <summary>Items that can merge if there are any, else items that bring more.</summary>
    public static TaskLead? ToMerge()
    {
        var kinds = Kinds();
        return Merging(kinds, Fewest, null) ?? Picking(kinds) ?? Tapping(kinds);
    }

    /// <summary>Items that become or bring one of a kind; null if there are none.</summary>
    public static TaskLead? ToMoreOf(DRItemDef sought)
    {
        var kinds = Kinds();
        return Growing(kinds, sought) ?? Bringing(kinds, sought.KeyChain) ?? Giving(kinds, item => IsOf(item.Info.ItemDef.NearbyCreate, sought.KeyChain), "TaskTip/Patience");
    }

    /// <summary>The items of a kind; null if there are none.</summary>
    public static TaskLead? To(DRItemDef sought) => Giving(Kinds(), item => item.Info.ItemDef == sought, "TaskTip/Here");

    /// <summary>The lowest item in a market from which the player can make the one that the task asks for; 0 if there is none.</summary>
    public static int Sold(DRTaskDef task) => BeforeIt(task).FirstOrDefault(static row => StoreManager.ShelfOf(row.ID) != null)?.ID ?? 0;

    /// <summary>The first item of the chain that leads to the one that the task asks for; 0 if it asks for none.</summary>
    public static int MadeOf(DRTaskDef task) => BeforeIt(task).FirstOrDefault()?.ID ?? 0;

    /// <summary>The kind of egg that the task is about; of several that are for sale the one of which the player has most. 0 if it isn't about eggs.</summary>
    public static int EggFor(DRTaskDef task)
    {
        var eggs = GameEntry.ConfigTable.Tables.DTItemDef.DataList.FindAll(row => row.IsEgg && WaysOf(task).Any(way => way.Fits(row)));
        var kinds = Kinds();
        return (eggs.Where(static egg => StoreManager.ShelfOf(egg.ID) != null).MaxBy(egg => Array.Find(kinds, kind => kind.Key == egg)?.Count() ?? 0) ?? eggs.FirstOrDefault())?.ID ?? 0;
    }

    /// <summary>Construction sites of the kind that the task asks for, or of what becomes one.</summary>
    public static TaskLead? ToBuild(DRTaskDef task)
    {
        var asked = task.TaskCondition!;
        var made = MadeBy(task);
        ItemCtrl[] sites = [.. ItemMgr.Instance.ConstructionSiteItemDic.Values.Where(site => site.Entity is ConstructionSiteEntity { PostConstructionItemDef: { } row }
            && (made != null ? row.KeyChain == made.KeyChain && row.Level <= made.Level : asked.A is null or 0 || row.ID == asked.A)
            && (asked.B is null or Categories.None || row.Categories.Contains(asked.GetConditionParamB)))];
        ItemCtrl[] waiting = Array.FindAll(sites, static site => !site.Entity!.IsWorkedOn);
        return waiting.Length > 0 ? new TaskLead(waiting, "TaskTip/Build") : sites.Length > 0 ? new TaskLead(sites, "TaskTip/Building") : null;
    }

    public static bool IsUsable(ItemCtrl item) => item is { Entity: not null, IsMerging: false, Info: { IsLock: false, Dead: false } };

    /// <summary>A kind of eggs of which enough can merge; null if there is none.</summary>
    public static TaskLead? ToHatch() => Merging([.. Kinds().Where(static kind => kind.Key.IsEgg)], Fewest, null);

    private static TaskLead? Merging(IGrouping<DRItemDef, ItemCtrl>[] kinds, int enough, string? term) =>
        kinds.Where(kind => kind.Key.Mergable && kind.Count() >= enough).MaxBy(static kind => kind.Count()) is { } most ? new TaskLead([.. most], term, enough) : null;

    // What a task asks the player to make; null if it asks for something else.
    private static DRItemDef? MadeBy(DRTaskDef task) =>
        task.TaskCondition is { Condition: Condition.Create, A: { } id } ? GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(id) : null;

    private static IEnumerable<DRItemDef> BeforeIt(DRTaskDef task) =>
        MadeBy(task) is { } made ? GameEntry.ConfigTable.Tables.DTItemDef.DataList.Where(row => row.KeyChain == made.KeyChain && row.Level < made.Level) : [];

    // Lower items of the same chain, the highest first.
    private static TaskLead? Growing(IGrouping<DRItemDef, ItemCtrl>[] kinds, DRItemDef made) => Array.Find(kinds, kind => kind.Key.KeyChain == made.KeyChain
        && kind.Key.Level < made.Level && kind.Key.Mergable && kind.Count() >= Fewest) is { } last ? new TaskLead([.. last], "TaskTip/Merge", Fewest) : null;

    // Items that produce something of a chain, by harvesting or by a tap.
    private static TaskLead? Bringing(IGrouping<DRItemDef, ItemCtrl>[] kinds, int chain) =>
        Giving([.. kinds.Where(kind => IsOf(kind.Key.HarvestCreate, chain))], CanPick, "TaskTip/Pick")
            ?? Giving([.. kinds.Where(kind => IsOf(kind.Key.TapCreate, chain))], static item => item.Info.ClickableNum > 0, "TaskTip/Tap");

    private static bool IsOf(int id, int chain) => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(id)?.KeyChain == chain;

    private static TaskLead? Picking(IGrouping<DRItemDef, ItemCtrl>[] kinds) => Giving(kinds, CanPick, "TaskTip/Pick");

    private static bool CanPick(ItemCtrl item) => item.Info.CanHarvest && !item.Entity!.IsWorkedOn && ElfMgr.Instance.IsAnyoneUpFor(item.Info.ItemDef);

    // Things that give others, not coins.
    private static TaskLead? Tapping(IGrouping<DRItemDef, ItemCtrl>[] kinds) => Giving(kinds, static item => item.Info is { ClickableNum: > 0, ItemDef.TapCreate: not 0 and var given }
        && GameEntry.ConfigTable.Tables.GetConfigIdType(given) != ConfigIdType.CurrencyId, "TaskTip/Tap");

    // Springs, dry or not.
    private static TaskLead? Refilling(IGrouping<DRItemDef, ItemCtrl>[] kinds) =>
        Giving(kinds, static item => item.Info.ItemDef is { TapCreate: not 0, TapMaxCount: <= 0 }, "TaskTip/Patience");

    private static TaskLead? Giving(IGrouping<DRItemDef, ItemCtrl>[] kinds, Func<ItemCtrl, bool> gives, string term) =>
        kinds.Select(kind => kind.Where(gives).ToArray()).FirstOrDefault(static items => items.Length > 0) is { } items ? new TaskLead(items, term) : null;

    // Groups the items by kind, with the highest level first.
    private static IGrouping<DRItemDef, ItemCtrl>[] Kinds() =>
        [.. ItemMgr.Instance.ItemDic.Values.Where(IsUsable).GroupBy(static item => item.Info.ItemDef).OrderByDescending(static kind => kind.Key.Level)];

    private static IEnumerable<(Func<DRItemDef, bool> Fits, string? Term)> WaysOf(DRTaskDef task) =>
        task.GuideTargetID.Count > 0 ? task.GuideTargetID.Select(static way => ((Func<DRItemDef, bool>)(row => row.ID == way.ID), way.TXTKey))
        : task.GuideTarget.Count > 0 ? task.GuideTarget.Select(static way => ((Func<DRItemDef, bool>)(row => row.Categories.Contains(way.Category ?? Categories.None)), way.TXTKey))
        : task.TaskCondition switch
        {
            { Condition: Condition.MockProduct } asked => [(row => Makes(row.ID, asked.A ?? 0), null)],
            { HaveConditionParamA: true } asked => [(row => row.ID == asked.A, null)],
            { HaveConditionParamB: true } asked => [(row => row.Categories.Contains(asked.GetConditionParamB), null)],
            { Condition: Condition.HarvestFrom } => [(static row => row.CanHarvest && ElfMgr.Instance.IsAnyoneUpFor(row), "TaskTip/Pick"),
                (static row => row.CanHarvest, "TaskTip/Pick")],
            _ => []
        };

    // Whether a house makes these goods, or any if none are named.
    private static bool Makes(int house, int good)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return tables.DTChannelList.DataList.Exists(way => way.JumpInterface is [(int)UIFormId.ProductForm, var maker] && maker == house
            && (good == 0 || tables.DTHomeItemDef[good].AccessMethod.Contains(way.ID)));
    }
}
