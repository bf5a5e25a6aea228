using Home;

namespace Vantry.Game;

/// <summary>The record of the school, with a node for each technology.</summary>
public sealed class TechTreeBuildingInfo : BuildingInfo
{
    public TechTreeBuildingInfo(TECH_TREE_INFO server)
        : base(server.BuildItemId, server.ConfigId, server.Level, server.ElfId, server.Location)
    {
        var reached = BestOf(server);
        AddNodes(techId => reached.GetValueOrDefault(techId));
        StartStudy(server.WaitUnlockTechTreeData);
    }

    public TechTreeBuildingInfo(ItemInfo item)
        : base(item) => AddNodes(static _ => null);

    public Dictionary<int, TechTreeNode> TechTreeNodes { get; } = [];

    /// <summary>The technology that is being studied, or waits for confirmation.</summary>
    public TechTreeNode? StudyingTechTreeNode { get; set; }
    public override string? WorkerLockReason => StudyingTechTreeNode != null ? Texts.Get("Tips/FinishStudying") : null;

    public int GetTechLevel(int techId) => TechTreeNodes.GetValueOrDefault(techId)?.Level ?? 0;

    public void UpdateInfo(TECH_TREE_INFO server)
    {
        foreach (var (techId, row) in BestOf(server))
        {
            // Nodes whose level is unchanged aren't updated, as that would fire events.
            if (TechTreeNodes.TryGetValue(techId, out var node) && node.CurrDRTechTree != row)
            {
                node.UpdateInfo(row);
            }
        }

        StartStudy(server.WaitUnlockTechTreeData);
    }

    public void StartStudy(WAIT_UNLOCK_TECH_TREE_DATA? study)
    {
        if (
            study != null
            && GameEntry.ConfigTable.Tables.DTTechTree.GetOrDefault(study.TechTreeId) is { } row
            && TechTreeNodes.TryGetValue(row.TechID, out var node)
        )
        {
            node.StartStudy(study.Time, study.WaitTime);
            StudyingTechTreeNode = node;
        }
    }

    /// <summary>Stops watching the conditions, because the record is replaced or no longer used.</summary>
    public void StopMonitoring()
    {
        foreach (var node in TechTreeNodes.Values)
        {
            node.StopMonitoring();
        }
    }

    // The server may send every level that was reached, of which only the highest counts.
    private static Dictionary<int, DRTechTree> BestOf(TECH_TREE_INFO server) =>
        server
            .TechTreeList.Select(static level => GameEntry.ConfigTable.Tables.DTTechTree.GetOrDefault(level.TechTreeId))
            .OfType<DRTechTree>()
            .GroupBy(static row => row.TechID)
            .ToDictionary(static rows => rows.Key, static rows => rows.MaxBy(static row => row.Level)!);

    private void AddNodes(Func<int, DRTechTree?> reached)
    {
        foreach (var tech in GameEntry.ConfigTable.Tables.DTTechDef.DataList)
        {
            TechTreeNodes.Add(tech.TechID, new TechTreeNode(tech, reached(tech.TechID)));
        }
    }
}
