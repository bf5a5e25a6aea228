using Home;

namespace Vantry.Game;

/// <summary>The record of a building that makes goods.</summary>
public sealed class ProductBuildingInfo : BuildingInfo
{
    public ProductBuildingInfo(PRODUCT_BUILD server)
        : base(server.BuildItemId, server.ConfigId, server.Level, server.ElfId, server.Location)
    {
        ProductQueueCount = server.ProductQueueMax;
        UpdateQueue(server.ProductQueue);
        RefreshFormula();
    }

    public ProductBuildingInfo(ItemInfo item)
        : base(item)
    {
        ProductQueueCount = BuildDef.InitQueue;
        RefreshFormula();
    }

    /// <summary>How many batches fit into the queue.</summary>
    public int ProductQueueCount { get; set; }
    public Dictionary<int, ProductQueueItem> ProductQueue { get; } = [];

    public override string? WorkerLockReason => ProductQueue.Count > 0 ? Texts.Get("Tips/FinishMaking") : null;

    /// <summary>What can be made, and how many in a batch.</summary>
    public Dictionary<int, int> Formulas { get; } = [];

    /// <summary>Adds new batches, and updates the durations of known ones.</summary>
    public void UpdateQueue(IEnumerable<HOME_ITEM_PRODUCT_QUEUE> serverBatches)
    {
        foreach (var serverBatch in serverBatches)
        {
            if (ProductQueue.TryGetValue(serverBatch.Key, out var batch))
            {
                batch.Refresh(serverBatch);
            }
            else
            {
                ProductQueue.Add(serverBatch.Key, new ProductQueueItem(serverBatch));
            }
        }
    }

    public void RefreshFormula()
    {
        Formulas.Clear();
        foreach (var (id, count) in HomeRules.Formulas(GameEntry.ConfigTable.Tables, BuildDef, StoredLevel))
        {
            Formulas.Add(id, count);
        }
    }
}
