using HomeBuild;

namespace Vantry.Game;

// The answers that concern the tables of the restaurant.
public sealed partial class BuildingMgr
{
    public void OnHOME_RESTAURANT_ORDER_REFRESH(S_HOME_RESTAURANT_ORDER_REFRESH reply)
    {
        if (GetBuildingInfo<RestaurantBuildingInfo>(reply.BuildItemId) is { } info)
        {
            if (info.Orders.TryGetValue(reply.OrderId, out var order))
            {
                order.UpdateInfo(reply.ItemList, reply.ElfConfigId, reply.RestaurantOrderReward, reply.RestaurantInfo, reply.OrderNameKey);
            }
            else
            {
                info.Orders.Add(reply.OrderId, new RestaurantOrder(reply));
            }
        }

        GetBuild<RestaurantBuildItemCtrl>(reply.BuildItemId)?.OnRefreshOrder(reply);
    }

    public void OnHOME_RESTAURANT_ORDER_REWARD(S_HOME_RESTAURANT_ORDER_REWARD reply)
    {
        CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(default, RewardInfoManager.GetResourceInfo(reply.Resource));
        if (GetBuildingInfo<RestaurantBuildingInfo>(reply.BuildItemId) is { } info && info.Orders.TryGetValue(reply.OrderId, out var order))
        {
            // The order is updated below, so it still names the guest who was served.
            if (reply.ElfSpeciesData is { } favor && GameEntry.ConfigTable.Tables.DTElfConfig.GetOrDefault(order.ElfConfigId) is { } guest)
            {
                ElfListManager.Instance.SetElfFavor(guest.KeyChain, favor.AllFavor, favor.FavorLevel);
            }

            info.AllOrderCount++;
            info.TodayOrderCount++;
            order.UpdateInfo(reply.ItemList, reply.ElfConfigId, reply.RestaurantOrderReward, reply.RestaurantInfo, reply.OrderNameKey);
        }

        GetBuild<RestaurantBuildItemCtrl>(reply.BuildItemId)?.OnSubmitOrder(reply);
    }

    public void OnHOME_RESTAURANT_DAILY_REWARD(S_HOME_RESTAURANT_DAILY_REWARD reply)
    {
        RestaurantInfo?.SetDailyReward(reply.RewardLv.Append(RestaurantInfo.DailyTaskRewardLv).Max());
        GetBuild<RestaurantBuildItemCtrl>(BuildType.Restaurant)?.OnReceiveDailyTaskReward();
    }
}
