using HomeBuild;

namespace Vantry.Game;

// The answers that concern the money tree.
public sealed partial class BuildingMgr
{
    public void OnHOME_MONEY_TREE_REWARD(S_HOME_MONEY_TREE_REWARD reply)
    {
        GetBuildingInfo<YaoQianShuBuildingInfo>(reply.BuildItemId)?.SetStorage(reply.OldMoneyCount, reply.StartAt);
        GetBuild<YaoQianShuBuildItemCtrl>(reply.BuildItemId)?.OnReceiveAward();
    }

    /// <summary>Handles the answer to a request for the money tree alone.</summary>
    public void OnMoneyTreeInfo(S_HOME_BUILD_INFO reply)
    {
        if (reply.BuildInfo?.MoneyTreeInfo is { } info)
        {
            GetBuildingInfo<YaoQianShuBuildingInfo>(info.BuildItemId)?.UpdateInfo(info);
            GetBuild<YaoQianShuBuildItemCtrl>(info.BuildItemId)?.OnUpdateYaoQianShuInfo();
        }
    }
}
