/*
 * Takes over the server's answer about a study: waiting data means that it runs, otherwise the
 * technology's level is finished. In both cases the building infos change before their controllers
 * are told.
 */
using HomeBuild;

namespace Vantry.Game;

// The answers that concern the school.
public sealed partial class BuildingMgr
{
    public void OnHOME_TECH_TREE_STUDY(S_HOME_TECH_TREE_STUDY reply)
    {
        if (GetBuildingInfo<TechTreeBuildingInfo>(reply.BuildItemId) is { } info)
        {
            if (reply.WaitUnlockTechTreeData != null)
            {
                info.StartStudy(reply.WaitUnlockTechTreeData);
            }
            else if (GameEntry.ConfigTable.Tables.DTTechTree.GetOrDefault(reply.TechTreeId) is { } row)
            {
                // The place for the running study is emptied before the node completes, so
                // observers of the node don't find it still being studied.
                info.StudyingTechTreeNode = null;
                info.TechTreeNodes.GetValueOrDefault(row.TechID)?.CompleteStudy(row);
            }
        }

        GetBuild<TechTreeBuildItemCtrl>(reply.BuildItemId)?.OnStudy(reply.TechTreeId, reply.WaitUnlockTechTreeData);
        // A new technology may change the duration of batches.
        foreach (var house in reply.BuildProductData)
        {
            GetBuildingInfo<ProductBuildingInfo>(house.BuildItemId)?.UpdateQueue(house.ProductQueue);
            GetBuild<ProductBuildItemCtrl>(house.BuildItemId)?.UpdateProductQueue();
        }
    }
}
