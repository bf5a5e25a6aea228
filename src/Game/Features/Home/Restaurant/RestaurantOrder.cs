/*
 * Holds the client's copy of one table's order and is filled by UpdateInfo, which both
 * constructors call and which also serves later updates of the same object. A table either has a
 * guest or waits for one, and the two times decide which: both are 0 unless a wait is running. The
 * state doesn't follow the clock by itself; CheckRefreshWaitEnd has to be called to end a wait.
 */
using CommonMap;
using HomeBuild;

namespace Vantry.Game;

/// <summary>The order of the guest at a table, or the wait for the next guest.</summary>
public sealed class RestaurantOrder
{
    public RestaurantOrder(RESTAURANT_ORDER_INFO server)
    {
        OrderId = server.OrderId;
        UpdateInfo(server.ItemList, server.ElfConfigId, server.RestaurantOrderReward, server.RestaurantInfo, server.OrderNameKey);
    }

    public RestaurantOrder(S_HOME_RESTAURANT_ORDER_REFRESH server)
    {
        OrderId = server.OrderId;
        UpdateInfo(server.ItemList, server.ElfConfigId, server.RestaurantOrderReward, server.RestaurantInfo, server.OrderNameKey);
    }

    /// <summary>The number of the table, from 1.</summary>
    public int OrderId { get; }
    public int ElfConfigId { get; private set; }
    public int OrderNameIndex { get; private set; }
    public string OrderDialog { get; private set; } = "";
    public List<OrderItemInfo> OrderItemInfos { get; } = [];
    public int RefreshTime { get; private set; }
    public int WaitTime { get; private set; }

    /// <summary>Whether a request for another guest is on its way.</summary>
    public bool Refreshing { get; set; }
    public CommonRewardInfo RewardInfo { get; private set; } = new(0, 0);

    public int WaitEndTime => RefreshTime + WaitTime;
    public bool WaitRefreshing => WaitEndTime > 0;
    /// <summary>
    /// An order without items counts as met, because TrueForAll is true for an empty list.
    /// </summary>
    public bool IsMeet => OrderItemInfos.TrueForAll(static item => item.IsMeet);

    public void UpdateInfo(
        IReadOnlyList<ORDER_ITEM_LIST> items,
        int elfConfigId,
        RESTAURANT_ORDER_REWARD? reward,
        RESTAURANT_REFRESH_INFO? wait,
        int orderNameKey
    )
    {
        ElfConfigId = elfConfigId;
        OrderNameIndex = orderNameKey;
        Refreshing = false;
        RefreshTime = wait?.RefreshTime ?? 0;
        WaitTime = wait?.WaitTime ?? 0;
        // Drops a wait that had already run out when the data arrived.
        CheckRefreshWaitEnd();
        OrderItemInfo.Refresh(OrderItemInfos, items);
        RewardInfo = new CommonRewardInfo(reward?.ConfigId ?? 0, reward?.Num ?? 0);
        RefreshOrderNameDialog();
    }

    public void CheckRefreshWaitEnd()
    {
        // With RefreshTime 1000 and WaitTime 60, the wait ends at 1060; from then on both become 0
        // and WaitRefreshing turns false.
        if (TimeUtility.GetClientEpochTimestamp() >= WaitEndTime)
        {
            RefreshTime = 0;
            WaitTime = 0;
        }
    }

    public void RefreshOrderNameDialog()
    {
        var tables = GameEntry.ConfigTable.Tables;
        // Uses the guest and index that UpdateInfo has just set. If either table lacks a row, the
        // previous dialog stays.
        if (tables.DTElfConfig.GetOrDefault(ElfConfigId) is { } guest && tables.DTElfIntro.GetOrDefault(guest.KeyChain) is { } intro)
        {
            OrderDialog = Texts.Get(intro.OrderDialog.ElementAtOrDefault(OrderNameIndex));
        }
    }
}
