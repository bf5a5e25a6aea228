using HomeBuild;

namespace Vantry.Game;

/// <summary>The restaurant: guests at its tables, and a reward for each day.</summary>
public sealed partial class RestaurantBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    public RestaurantBuildingInfo RestaurantInfo => (RestaurantBuildingInfo)BuildInfo;
    public RestaurantBuildItemEntity? RestaurantEntity => BuildEntity as RestaurantBuildItemEntity;

    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.RestaurantForm, this);

    public RestaurantOrder? GetOrder(int orderId) => RestaurantInfo.Orders.GetValueOrDefault(orderId);

    /// <summary>Asks for guests at tables that nobody knows yet.</summary>
    public void CheckOrder()
    {
    }

    public void RefreshOrder(int orderId)
    {
    }

    public void SubmitOrder(int orderId, Action<S_HOME_RESTAURANT_ORDER_REWARD>? onSubmitOrder)
    {
    }

    public void ReceiveDailyTaskReward()
    {
    }

    /// <summary>Some guest waits for it.</summary>
    public bool IsItemRequiredForOrder(int configId) => false;

    // What the server answered. The record knows it already.
    public void OnRefreshOrder(S_HOME_RESTAURANT_ORDER_REFRESH reply) =>
        GameEntry.Event.Fire(this, RestaurantOrderUpdateEventArgs.Create(GetOrder(reply.OrderId)));

    public void OnSubmitOrder(S_HOME_RESTAURANT_ORDER_REWARD reply)
    {
        GameEntry.Event.Fire(this, RestaurantOrderUpdateEventArgs.Create(GetOrder(reply.OrderId)));
        GameEntry.Event.Fire(this, RestaurantOrderCompleteEventArgs.Create());
    }

    public void OnReceiveDailyTaskReward(S_HOME_RESTAURANT_DAILY_REWARD reply)
    {
    }
}
