using CommonMap;
using HomeBuild;

namespace Vantry.Game;

/// <summary>The order of a train, which is loaded, travels, returns with presents, and gets its next order.</summary>
public sealed class TrainOrder
{
    public TrainOrder(TRAIN_ORDER_INFO server)
    {
        Id = server.OrderId;
        Refresh(server);
    }

    public TrainOrder(S_HOME_TRAIN_ORDER_CREATE server)
    {
        Id = server.OrderId;
        OrderItemInfo.Refresh(OrderItemInfos, server.ItemList);
        AddRewards(server.OrderReward);
    }

    /// <summary>The number of the track, from 1.</summary>
    public int Id { get; }
    public List<OrderItemInfo> OrderItemInfos { get; } = [];
    public bool IsDepart { get; private set; }
    public int DeliveryTime { get; private set; }
    public int WaitTime { get; private set; }

    /// <summary>Whether the train is back.</summary>
    public bool IsComplete { get; private set; }
    public List<CommonRewardInfo> RewardInfos { get; } = [];
    public bool IsDoubleReward { get; private set; }
    public int EndTime => DeliveryTime + WaitTime;

    public OrderItemInfo? GetOrderItemInfo(int id) => OrderItemInfos.Find(item => item.Id == id);

    /// <param name="departInfo">The data of the trip, which only the answer for the last carriage has.</param>
    public void Lading(int id, DEPART_INFO? departInfo, int installedNum)
    {
        if (GetOrderItemInfo(id) is { } carriage)
        {
            carriage.InstalledNum = installedNum;
            carriage.IsLading = false;
        }

        if (departInfo != null)
        {
            Depart(departInfo);
        }
    }

    /// <summary>Replaces the order with the next one of the track.</summary>
    public void Refresh(TRAIN_ORDER_INFO server)
    {
        OrderItemInfo.Refresh(OrderItemInfos, server.ItemList);
        SetCallHelp(server.AllFriendCanLadingStatusProdId);
        IsComplete = false;
        IsDoubleReward = false;
        IsDepart = false;
        DeliveryTime = 0;
        WaitTime = 0;
        if (server.DepartInfo != null)
        {
            Depart(server.DepartInfo);
        }

        RewardInfos.Clear();
        AddRewards(server.OrderReward);
    }

    /// <summary>Records that friends were asked to fill one carriage.</summary>
    public void SetCallHelp(int id) => OrderItemInfos.ForEach(item => item.allFriendCanLadingStatusProdId = id);

    public void CheckOrderComplete(long now) => IsComplete |= IsDepart && now >= EndTime;

    /// <param name="waitTime">The new duration of the whole trip, in seconds.</param>
    public void SpeedUp(int waitTime)
    {
        WaitTime = waitTime;
        CheckOrderComplete(TimeUtility.GetClientEpochTimestamp());
    }

    private void Depart(DEPART_INFO info)
    {
        IsDepart = true;
        IsDoubleReward = info.RewardDoubleStatus == 1;
        DeliveryTime = info.DeliveryTime;
        WaitTime = info.WaitTime;
        CheckOrderComplete(TimeUtility.GetClientEpochTimestamp());
    }

    private void AddRewards(IEnumerable<RESTAURANT_ORDER_REWARD> rewards) =>
        RewardInfos.AddRange(rewards.Select(static reward => new CommonRewardInfo(reward.ConfigId, reward.Num)));
}
