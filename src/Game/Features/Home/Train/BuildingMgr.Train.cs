using HomeBuild;

namespace Vantry.Game;

// The answers that concern trains.
public sealed partial class BuildingMgr
{
    public void OnHOME_TRAIN_ORDER_CREATE(S_HOME_TRAIN_ORDER_CREATE reply)
    {
        GetBuildingInfo<TrainBuildingInfo>(reply.BuildItemId)?.SetOrder(new TrainOrder(reply));
        GetBuild<TrainBuildItemCtrl>(reply.BuildItemId)?.OnCreateOrder(reply);
    }

    /// <summary>Called when the player has loaded a carriage, or when a friend has loaded one of the player's.</summary>
    public void OnHOME_TRAIN_ORDER_LADING(S_HOME_TRAIN_ORDER_LADING reply)
    {
        if (reply.Resource != null)
        {
            OrderOf(reply.BuildItemId, reply.OrderId)?.Lading(reply.ProdId, reply.DepartInfo, reply.InstalledNum);
            GetBuild<TrainBuildItemCtrl>(reply.BuildItemId)?.OnLading(reply);
        }

        UserDataManager.Instance.TrainLadingCouponPropCount += reply.IsUseCoupon == 1 ? 1 : 0;
        UserDataManager.Instance.TodayApplyOrderHelpCount = reply.TodayApplyOrderHelpCount;
    }

    public void OnHOME_TRAIN_ORDER_REWARD(S_HOME_TRAIN_ORDER_REWARD reply)
    {
        if (GetBuildingInfo<TrainBuildingInfo>(reply.BuildItemId) is { } info)
        {
            info.AllOrderCount++;
            OrderOf(reply.BuildItemId, reply.AddOrderData.OrderId)?.Refresh(reply.AddOrderData);
        }

        GetBuild<TrainBuildItemCtrl>(reply.BuildItemId)?.OnClaimOrderReward(reply.AddOrderData);
    }

    /// <summary>Called when friends were asked to fill a carriage.</summary>
    public void OnHOME_TRAIN_HELP_ORDER_STATUS(string buildItemId, int orderId, int prodId)
    {
        OrderOf(buildItemId, orderId)?.SetCallHelp(prodId);
        GetBuild<TrainBuildItemCtrl>(buildItemId)?.OnCallHelpStatus(orderId, prodId);
    }

    public void OnHOME_TRAIN_CALL_HELP(string buildItemId, int orderId, int prodId, string messageTag) =>
        GetBuild<TrainBuildItemCtrl>(buildItemId)?.OnCallHelp(orderId, prodId, messageTag);

    // The train may also be that of the friend who is being visited.
    private TrainOrder? OrderOf(string buildItemId, int orderId) =>
        ((GetBuildingInfo(buildItemId) ?? GetFirendBuildingInfo(buildItemId)) as TrainBuildingInfo)?.Orders.Find(order =>
            order.Id == orderId
        );
}
