namespace Vantry.Game;

/// <summary>
/// Items that help with a task right now, because they can merge or have something to give.
/// </summary>
/// <param name="Items">The items, all of one kind.</param>
/// <param name="Term">The text that one of the items says; if there is none, the text of the task is used.</param>
/// <param name="Enough">How many of the items are to be merged; 0 if none are.</param>
internal sealed record TaskLead(ItemCtrl[] Items, string? Term, int Enough = 0)
{
    private const int c_Three = 3, c_Five = 5, c_Many = 9;

    /// <summary>Finds the items that the task names, or else any that bring more items.</summary>
    public static TaskLead? Find(DRTaskDef task)
    {
        var kinds = Kinds();
        var asked = task.TaskCondition!;
        if (asked.Condition is Condition.HarvestFrom or Condition.Use)
        {
            // Elves need longer for items of a higher level, and what is used is gone, so the lowest come first.
            Array.Reverse(kinds);
        }
        // To create an item, the player needs the items before it in the chain, not the item itself.
        var made = asked is { Condition: Condition.Create, A: { } id } ? GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(id) : null;
        int enough = asked.Condition == Condition.Match5 ? c_Five : c_Three;
        bool isMerge = asked.Condition is Condition.Match or Condition.Match5;
        if (isMerge && asked is { A: null or 0, B: null or Categories.None } && Merging(kinds, enough, null) is { } most)
        {
            return most;
        }
        foreach (var (fits, term) in WaysOf(task))
        {
            if (kinds.Where(kind => fits(kind.Key)).Select(kind => Lead(kind, term)).OfType<TaskLead>().FirstOrDefault() is { } lead)
            {
                return lead;
            }
        }
        // An elf is at work already, or on its way.
        if (asked.Condition == Condition.HarvestFrom && kinds.SelectMany(static kind => kind)
            .Where(item => item.Entity!.IsWorkedOn && WaysOf(task).Any(way => way.Fits(item.Info.ItemDef))).ToArray() is { Length: > 0 } busy)
        {
            return new TaskLead(busy, "TaskTip/Picking");
        }
        if (made != null && (Growing(kinds, made) ?? Bringing(kinds, made.KeyChain)) is { } source)
        {
            return source;
        }
        // Other items don't help with these tasks.
        return made != null || EggFor(task) > 0 ? null
            : (asked.Condition == Condition.TapCreate ? null : Picking(kinds)) ?? Tapping(kinds) ?? Merging(kinds, c_Three, "TaskTip/Merge");

        TaskLead? Lead(IGrouping<DRItemDef, ItemCtrl> kind, string? term)
        {
            if (isMerge || kind.Key.IsEgg || kind.Key.KeyChain == made?.KeyChain)
            {
                return kind.Key.Mergable && kind.Count() >= enough && kind.Key.Level < (made?.Level ?? float.MaxValue) ? Together(kind, enough, term) : null;
            }
            ItemCtrl[] ready = [.. kind.Where(item => asked.Condition switch
            {
                Condition.HarvestFrom => CanPick(item),
                Condition.Use => true,
                _ => item.Entity is not MergeItemEntity || item.Info.ClickableNum > 0 || CanPick(item)
            })];
            return ready.Length > 0 ? new TaskLead(ready, term) : null;
        }
    }

    /// <summary>Finds the same kind of items again, or returns null if too few of them are left.</summary>
    public TaskLead? Again() => Kinds().FirstOrDefault(kind => kind.Key == Items[0].ItemDef) is { } kind && kind.Count() >= Enough ? Together(kind, Enough, Term) : null;

    /// <summary>Items that can merge if there are any, else items that bring more.</summary>
    public static TaskLead? ToMerge()
    {
        var kinds = Kinds();
        return Merging(kinds, c_Three, null) ?? Picking(kinds) ?? Tapping(kinds);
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

    /// <summary>The first kind of egg that the task is about; 0 if it isn't about eggs.</summary>
    public static int EggFor(DRTaskDef task) =>
        GameEntry.ConfigTable.Tables.DTItemDef.DataList.Find(row => row.IsEgg && WaysOf(task).Any(way => way.Fits(row)))?.ID ?? 0;

    /// <summary>Construction sites of the kind that the task asks for.</summary>
    public static TaskLead? ToBuild(DRTaskDef task)
    {
        var asked = task.TaskCondition!;
        ItemCtrl[] sites = [.. ItemMgr.Instance.ConstructionSiteItemDic.Values.Where(site => site.Entity is ConstructionSiteEntity { PostConstructionItemDef: { } row }
            && (asked.A is null or 0 || row.ID == asked.A) && (asked.B is null or Categories.None || row.Categories.Contains(asked.GetConditionParamB)))];
        ItemCtrl[] waiting = Array.FindAll(sites, static site => !site.Entity!.IsWorkedOn);
        return waiting.Length > 0 ? new TaskLead(waiting, "TaskTip/Build") : sites.Length > 0 ? new TaskLead(sites, "TaskTip/Building") : null;
    }

    /// <summary>Items that make room when they merge, vanish after a tap, or can be sold.</summary>
    public static TaskLead? ToRoom()
    {
        var kinds = Kinds();
        return Gathering(kinds) ?? Merging(kinds, c_Three, "TaskTip/Room")
            ?? Giving([.. kinds.Reverse()], static item => item.Info is { ClickableNum: > 0, ItemDef: { TapMaxThenDie: true, TapMaxCount: 1 } }
                && !UserDataManager.Instance.CurrencyOrPropsCeiling(item.Info.ItemDef.TapCreate), "TaskTip/TapAway")
            ?? Giving([.. kinds.OrderBy(static kind => kind.Key.SellValue)], static item => item.Info.ItemDef is { CouldSell: true, IsElfHouse: false, CustomFunction: not Categories.GlassPot }, "TaskTip/Sell");
    }

    public static bool IsUsable(ItemCtrl item) => item is { Entity: not null, IsMerging: false, Info: { IsLock: false, Dead: false } };

    // A magnet makes the most room at once, if the player has one. A tap on any item of the kind offers it.
    private static TaskLead? Gathering(IGrouping<DRItemDef, ItemCtrl>[] kinds) => FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Magnet)
        && UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Magnet) > 0
        && kinds.Where(static kind => !kind.Key.CantMagnet && kind.Key.Mergable && kind.Count() >= c_Many).MaxBy(static kind => kind.Count()) is { } most
            ? new TaskLead([.. most], "TaskTip/Magnet") : null;

    /// <summary>A kind of eggs of which enough can merge; null if there is none.</summary>
    public static TaskLead? ToHatch() => Merging([.. Kinds().Where(static kind => kind.Key.IsEgg)], c_Three, null);

    // The kind that is merged soonest, because some of it lie close together and near the middle of the view.
    private static TaskLead? Merging(IGrouping<DRItemDef, ItemCtrl>[] kinds, int enough, string? term) =>
        kinds.Where(kind => kind.Key.Mergable && kind.Count() >= enough).Select(kind => Together(kind, enough, term)).MinBy(static lead => MergeWay.EffortOf(lead.Items));

    private static TaskLead Together(IEnumerable<ItemCtrl> kind, int enough, string? term) => new(MergeWay.Nearest([.. kind], enough), term, enough);

    private static IEnumerable<DRItemDef> BeforeIt(DRTaskDef task) =>
        task.TaskCondition is { Condition: Condition.Create, A: { } id } && GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(id) is { } made
            ? GameEntry.ConfigTable.Tables.DTItemDef.DataList.Where(row => row.KeyChain == made.KeyChain && row.Level < made.Level) : [];

    // Lower items of the same chain, the highest first.
    private static TaskLead? Growing(IGrouping<DRItemDef, ItemCtrl>[] kinds, DRItemDef made) => Array.Find(kinds, kind => kind.Key.KeyChain == made.KeyChain
        && kind.Key.Level < made.Level && kind.Key.Mergable && kind.Count() >= c_Three) is { } last ? Together(last, c_Three, "TaskTip/Merge") : null;

    // Items that produce something of a chain, by harvesting or by a tap.
    private static TaskLead? Bringing(IGrouping<DRItemDef, ItemCtrl>[] kinds, int chain) =>
        Giving([.. kinds.Where(kind => IsOf(kind.Key.HarvestCreate, chain))], CanPick, "TaskTip/Pick")
            ?? Giving([.. kinds.Where(kind => IsOf(kind.Key.TapCreate, chain))], static item => item.Info.ClickableNum > 0, "TaskTip/Tap");

    private static bool IsOf(int id, int chain) => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(id)?.KeyChain == chain;

    private static TaskLead? Picking(IGrouping<DRItemDef, ItemCtrl>[] kinds) => Giving(kinds, CanPick, "TaskTip/Pick");

    private static bool CanPick(ItemCtrl item) => item.Info.CanHarvest && !item.Entity!.IsWorkedOn && ElfMgr.Instance.IsAnyoneUpFor(item.Info.ItemDef);

    private static TaskLead? Tapping(IGrouping<DRItemDef, ItemCtrl>[] kinds) =>
        Giving(kinds, static item => item.Info.ClickableNum > 0 && item.Info.ItemDef.TapCreate != 0, "TaskTip/Tap");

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
