/*
 * Applies the server's answers about production and lists what the player's buildings can make.
 * Each handler changes the building's record first and then tells its controller, because the
 * controller's events make forms read the record again. If the record or the controller isn't
 * found, its step is skipped.
 */
using HomeBuild;

namespace Vantry.Game;

// The answers that concern production.
public sealed partial class BuildingMgr
{
    public void OnHOME_BUILD_PRODUCT(S_HOME_BUILD_PRODUCT reply)
    {
        GetBuildingInfo<ProductBuildingInfo>(reply.BuildItemId)?.UpdateQueue([reply.AddProductQueue]);
        GetBuild<ProductBuildItemCtrl>(reply.BuildItemId)?.OnProduction();
    }

    public void OnHOME_GET_PRODUCT(S_HOME_GET_PRODUCT reply)
    {
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.WeekNormalActivityResource);
        // Only goods take up room in the warehouse.
        var goods = RewardInfoManager
            .GetRewardInfo(reply.Resource)
            .FindAll(static reward => GameEntry.ConfigTable.Tables.DTHomeItemDef.GetOrDefault(reward.configId) != null);
        int[] keys = [.. reply.KeyIds.Select(static key => (int)key)];
        var info = GetBuildingInfo<ProductBuildingInfo>(reply.BuildItemId);
        // Looked up before the removal below, because the batch carries the callback of whoever
        // asked to collect it.
        var reaped = info?.ProductQueue.GetValueOrDefault(reply.Key);
        // Without KeyIds the answer concerns one batch, and Key is the only one removed. With
        // KeyIds it is handled as a collection of all finished batches.
        foreach (int key in keys.Append(reply.Key))
        {
            info?.ProductQueue.Remove(key);
        }

        if (keys.Length > 0)
        {
            GetBuild<ProductBuildItemCtrl>(reply.BuildItemId)?.OnReapAllProduct(goods, reply.Count);
        }
        else
        {
            GetBuild<ProductBuildItemCtrl>(reply.BuildItemId)?.OnReapProduct(reaped, goods);
        }
    }

    public void OnHOME_UNLOCK_PRODUCT_QUEUE(S_HOME_UNLOCK_PRODUCT_QUEUE reply)
    {
        TipsForm.ShowMessage(Texts.Get("Tips/ProductQueueUnlock"));
        // The answer holds the new number of places, not the increase, so it replaces the old
        // value.
        GetBuildingInfo<ProductBuildingInfo>(reply.BuildItemId)?.ProductQueueCount = reply.ProductQueueMax;
        GetBuild<ProductBuildItemCtrl>(reply.BuildItemId)?.OnUnlockProductQueue();
    }

    /// <summary>What the player's buildings can make, the newest product of each building first.</summary>
    public List<int> GetAllUnlockItems() =>
        [
            .. GetBuilds(BuildType.ProductBuild)
                .Where(static build => !build.Info.IsBuildingToBeRepaired)
                .SelectMany(static build =>
                    Enumerable
                        .Range(1, build.BuildInfo.Level)
                        .Reverse()
                        .SelectMany(level => GameEntry.ConfigTable.Tables.DTBuildLevel.Get(build.BuildDef.BuildID, level)?.UnlockItem ?? [])
                ),
        ];
}
