using HomeBuild;

namespace Vantry.Game;

// The answers that concern feasts at the restaurant.
public sealed partial class BuildingMgr
{
    public void OnHOME_FETE_INFO(S_HOME_FETE_INFO reply)
    {
        GetBuildingInfo<RestaurantBuildingInfo>(reply.BuildItemId)?.UpdateFeastInfo(reply);
        GetBuild<RestaurantBuildItemCtrl>(reply.BuildItemId)?.OnFeastInfo();
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Feast);
    }

    public void OnHOME_FETE_RECEPTION(S_HOME_FETE_RECEPTION reply)
    {
        int guest = 0;
        if (
            GetBuildingInfo<RestaurantBuildingInfo>(reply.BuildItemId) is { } info
            && info.FeastOrders.TryGetValue(reply.OrderId, out var order)
        )
        {
            // The order is updated below, so it still names the guest who came.
            guest = order.ElfConfigId;
            info.RemainingFeastNum = reply.FeteCount;
            order.Refresh(reply.NewOrderInfo);
        }

        GetBuild<RestaurantBuildItemCtrl>(reply.BuildItemId)?.OnSubmitFeastOrder(reply, guest);
    }

    public void OnHOME_FETE_ORDER_REFRESH(S_HOME_FETE_ORDER_REFRESH reply)
    {
        GetBuildingInfo<RestaurantBuildingInfo>(reply.BuildItemId)
            ?.FeastOrders.GetValueOrDefault(reply.NewOrderInfo.OrderId)
            ?.Refresh(reply.NewOrderInfo);
        GetBuild<RestaurantBuildItemCtrl>(reply.BuildItemId)?.OnRefreshFeastOrder(reply.NewOrderInfo);
    }

    public void OnHOME_FETE_ORDER_REFRESH_ACCELERATE(S_HOME_FETE_ORDER_REFRESH_ACCELERATE reply)
    {
        GetBuildingInfo<RestaurantBuildingInfo>(reply.BuildItemId)
            ?.FeastOrders.GetValueOrDefault(reply.OrderId)
            ?.SpeedUp(reply.ConsumeTime);
        GetBuild<RestaurantBuildItemCtrl>(reply.BuildItemId)?.OnFeastOrderRefreshSpeedUp();
    }

    public void OnHOME_FETE_ADD_MANUAL(S_HOME_FETE_ADD_MANUAL reply)
    {
        GetBuildingInfo<RestaurantBuildingInfo>(reply.BuildItemId)?.RemainingFeastNum = reply.FeteCount;
        GetBuild<RestaurantBuildItemCtrl>(reply.BuildItemId)?.OnAddFeastNum();
    }

    /// <summary>Asks for the orders of feasts.</summary>
    public void InitFeasts()
    {
        if (RestaurantInfo is { } restaurant && FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.Feast))
        {
            Scope.Ask<S_HOME_FETE_INFO>(new C_HOME_FETE_INFO { BuildItemId = restaurant.ItemId }, OnHOME_FETE_INFO);
        }
    }
}
