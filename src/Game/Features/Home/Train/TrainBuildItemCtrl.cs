using CommonMap;
using HomeBuild;

namespace Vantry.Game;

/// <summary>The halt of the snails.</summary>
public sealed class TrainBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    public TrainBuildingInfo TrainInfo => (TrainBuildingInfo)BuildInfo;
    public TrainBuildItemEntity? TrainEntity => BuildEntity as TrainBuildItemEntity;

    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.TrainForm, this);

    public TrainOrder? GetOrderInfo(int orderId) => TrainInfo.Orders.Find(order => order.Id == orderId);

    /// <summary>Loads a carriage.</summary>
    /// <param name="configId">The carriage's number.</param>
    /// <param name="userId">The friend whose train it is, or 0.</param>
    public void Lading(int orderId, int configId, int userId, bool isUseCoupon, Action<RESOURCE>? onLading)
    {
    }

    public void ClaimOrderReward(int orderId)
    {
    }

    public void CreateOrder(int orderId)
    {
    }

    /// <summary>Asks for orders on tracks that have none.</summary>
    public void CheckOrder()
    {
    }

    public void SpeedUp(int orderId)
    {
    }

    /// <summary>Some train waits for it.</summary>
    public bool IsItemRequiredForOrder(int configId) => false;

    // What the server answered. The record knows it already.
    public void OnCreateOrder(S_HOME_TRAIN_ORDER_CREATE reply) => Tell(reply.OrderId);

    public void OnLading(S_HOME_TRAIN_ORDER_LADING reply) => Tell(reply.OrderId);

    public void OnClaimOrderReward(TRAIN_ORDER_INFO next)
    {
        Tell(next.OrderId);
        GameEntry.Event.Fire(this, TrainOrderCompleteEventArgs.Create());
    }

    public void OnSpeedUp(int orderId, int waitTime) => Tell(orderId);

    public void OnCallHelpStatus(int orderId, int prodId) => Tell(orderId);

    public void OnCallHelp(int orderId, int prodId, string messageTag)
    {
    }

    private void Tell(int orderId)
    {
        if (GetOrderInfo(orderId) is { } order)
        {
            GameEntry.Event.Fire(this, TrainBuildUpdateEventArgs.Create(order));
        }
    }
}
