namespace Vantry.Game;

/// <summary>
/// The things that lead on to a task right now: they merge, or have something to give. Nobody is sent to what would do nothing.
/// </summary>
/// <param name="Items">All of one kind.</param>
/// <param name="Term">What one of them says; without it, what the task says.</param>
/// <param name="IsMerge">They are to be put together.</param>
internal sealed record TaskLead(ItemCtrl[] Items, string? Term, bool IsMerge)
{
    private const int c_Three = 3, c_Five = 5;

    /// <summary>Finds the nearest way: what the task names, else whatever brings more things.</summary>
    public static TaskLead? Find(DRTaskDef task)
    {
        var kinds = Kinds();
        var asked = task.TaskCondition!;
        if (asked.Condition == Condition.HarvestFrom)
        {
            // The better a thing is, the longer an elf is away.
            Array.Reverse(kinds);
        }
        // What is made already doesn't lead to it; what comes before it does.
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
        return (asked.Condition == Condition.TapCreate ? null : Picking(kinds)) ?? Tapping(kinds) ?? Merging(kinds, c_Three, "TaskTip/Merge");

        TaskLead? Lead(IGrouping<DRItemDef, ItemCtrl> kind, string? term)
        {
            if (isMerge || kind.Key.IsEgg || kind.Key.KeyChain == made?.KeyChain)
            {
                return kind.Key.Mergable && kind.Count() >= enough && kind.Key.Level < (made?.Level ?? float.MaxValue) ? new TaskLead([.. kind], term, true) : null;
            }
            ItemCtrl[] ready = [.. kind.Where(item => asked.Condition switch
            {
                Condition.HarvestFrom => CanPick(item),
                Condition.Use => true,
                _ => item.Entity is not MergeItemEntity || item.Info.ClickableNum > 0 || CanPick(item)
            })];
            return ready.Length > 0 ? new TaskLead(ready, term, false) : null;
        }
    }

    /// <summary>The kind of which most could merge, or what brings more to merge.</summary>
    public static TaskLead? ToMerge()
    {
        var kinds = Kinds();
        return Merging(kinds, c_Three, null) ?? Picking(kinds) ?? Tapping(kinds);
    }

    /// <summary>Enough eggs of a kind, if there are.</summary>
    public static TaskLead? ToHatch() => Merging([.. Kinds().Where(static kind => kind.Key.IsEgg)], c_Three, null);

    private static TaskLead? Merging(IGrouping<DRItemDef, ItemCtrl>[] kinds, int enough, string? term) =>
        kinds.Where(static kind => kind.Key.Mergable).MaxBy(static kind => kind.Count()) is { } most && most.Count() >= enough
            ? new TaskLead([.. most], term, true) : null;

    private static TaskLead? Picking(IGrouping<DRItemDef, ItemCtrl>[] kinds) => Giving(kinds, CanPick, "TaskTip/Pick");

    private static bool CanPick(ItemCtrl item) => item.Info.CanHarvest && ElfMgr.Instance.IsAnyoneUpFor(item.Info.ItemDef);

    private static TaskLead? Tapping(IGrouping<DRItemDef, ItemCtrl>[] kinds) =>
        Giving(kinds, static item => item.Info.ClickableNum > 0 && item.Info.ItemDef.TapCreate != 0, "TaskTip/Tap");

    private static TaskLead? Giving(IGrouping<DRItemDef, ItemCtrl>[] kinds, Func<ItemCtrl, bool> gives, string term) =>
        kinds.Select(kind => kind.Where(gives).ToArray()).FirstOrDefault(static items => items.Length > 0) is { } items ? new TaskLead(items, term, false) : null;

    // The best first.
    private static IGrouping<DRItemDef, ItemCtrl>[] Kinds() =>
        [.. ItemMgr.Instance.ItemDic.Values.Where(static item => item is { Entity: not null, IsMerging: false, Info: { IsLock: false, Dead: false } })
            .GroupBy(static item => item.Info.ItemDef).OrderByDescending(static kind => kind.Key.Level)];

    private static IEnumerable<(Func<DRItemDef, bool> Fits, string? Term)> WaysOf(DRTaskDef task) =>
        task.GuideTargetID.Count > 0 ? task.GuideTargetID.Select(static way => ((Func<DRItemDef, bool>)(row => row.ID == way.ID), way.TXTKey))
        : task.GuideTarget.Count > 0 ? task.GuideTarget.Select(static way => ((Func<DRItemDef, bool>)(row => row.Categories.Contains(way.Category ?? Categories.None)), way.TXTKey))
        : task.TaskCondition switch
        {
            { HaveConditionParamA: true } asked => [(row => row.ID == asked.A, null)],
            { HaveConditionParamB: true } asked => [(row => row.Categories.Contains(asked.GetConditionParamB), null)],
            _ => []
        };
}
