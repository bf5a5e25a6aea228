using CommonMap;

namespace Vantry.Game;

/// <summary>The dishes that a guest wants for a feast.</summary>
public sealed class FeastOrder
{
    public FeastOrder(RESTAURANT_ORDER_INFO server)
    {
        OrderId = server.OrderId;
        Refresh(server);
        CheckRefreshWaitEnd();
    }

    public int OrderId { get; }
    public int ElfConfigId { get; private set; }
    public DRElfIntro? DRElfIntro { get; private set; }
    public int OrderNameIndex { get; private set; }
    public int RefreshTime { get; private set; }
    public int WaitTime { get; private set; }
    public List<FeastOrderItemInfo> OrderItemInfos { get; private set; } = [];
    public List<CommonRewardInfo> RewardInfos { get; } = [];

    public int WaitEndTime => RefreshTime + WaitTime;
    public bool WaitRefreshing => WaitEndTime > 0;
    public string OrderName => Texts.Get(DRElfIntro?.OrderName.ElementAtOrDefault(OrderNameIndex));
    public bool IsMeet => OrderItemInfos.TrueForAll(static dish => dish.IsMeet);

    /// <summary>Replaces the order with that of another guest.</summary>
    public void Refresh(RESTAURANT_ORDER_INFO server)
    {
        var tables = GameEntry.ConfigTable.Tables;
        ElfConfigId = server.ElfConfigId;
        OrderNameIndex = server.OrderNameKey;
        DRElfIntro = tables.DTElfConfig.GetOrDefault(ElfConfigId) is { } guest ? tables.DTElfIntro.GetOrDefault(guest.KeyChain) : null;
        OrderItemInfos = [.. server.ItemList.Select(static dish => new FeastOrderItemInfo(dish))];
        RefreshTime = server.RestaurantInfo?.RefreshTime ?? 0;
        WaitTime = server.RestaurantInfo?.WaitTime ?? 0;
        RewardInfos.Clear();
        if (server.RestaurantOrderReward is { } reward)
        {
            RewardInfos.AddRange(
                tables.GetConfigIdType(reward.ConfigId) == ConfigIdType.RewardGroupId
                    ? RewardInfoManager.GetRewardInfoByRewardGroupId(reward.ConfigId)
                    : [new CommonRewardInfo(reward.ConfigId, reward.Num)]
            );
        }
    }

    public void CheckRefreshWaitEnd()
    {
        if (TimeUtility.GetClientEpochTimestamp() >= WaitEndTime)
        {
            RefreshTime = 0;
            WaitTime = 0;
        }
    }

    public void SpeedUp(int seconds) => WaitTime -= seconds;
}

/// <summary>A dish of a feast. A perfect one is accepted as well.</summary>
public sealed class FeastOrderItemInfo(ORDER_ITEM_LIST server)
{
    public DRCookbook DRCookbook { get; } = GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID(server.ProdId)!;
    public int NeedNum { get; } = server.Quantity;

    public int CurrNum => GameResourceMgr.GetResourceNum(DRCookbook.FoodID) + GameResourceMgr.GetResourceNum(DRCookbook.PerfectFoodID);
    public bool IsMeet => CurrNum >= NeedNum;
}
