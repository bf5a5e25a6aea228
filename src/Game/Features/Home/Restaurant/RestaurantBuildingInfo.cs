using Home;
using HomeBuild;

namespace Vantry.Game;

/// <summary>The record of the restaurant: the orders at its tables, the guests served today, and its feasts.</summary>
public sealed class RestaurantBuildingInfo : BuildingInfo
{
    private int m_RemainingFeastNum;
    private DateTime m_Day = TimeUtility.GetClientCurrentDate().Date;

    public RestaurantBuildingInfo(RESTAURANT_INFO server)
        : base(server.BuildItemId, server.ConfigId, server.Level, server.ElfId, server.Location) => UpdateInfo(server);

    public RestaurantBuildingInfo(ItemInfo item)
        : base(item) => SetDailyReward(0);

    public Dictionary<int, RestaurantOrder> Orders { get; } = [];
    public int AllOrderCount { get; set; }
    public int TodayOrderCount { get; set; }

    /// <summary>The highest daily reward that was taken.</summary>
    public int DailyTaskRewardLv { get; private set; }

    /// <summary>The next daily reward, or the last one if all were taken.</summary>
    public DRDailyOrder? DRDailyOrder { get; private set; }
    public Dictionary<int, FeastOrder> FeastOrders { get; } = [];

    /// <summary>When the next feast becomes available; 0 if there are enough.</summary>
    public int NextAddFeastNumTime { get; private set; }

    /// <summary>How many feasts can be given. Their number recovers with time.</summary>
    public int RemainingFeastNum
    {
        get
        {
            var constants = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;
            (m_RemainingFeastNum, NextAddFeastNumTime) = HomeRules.Recover(
                m_RemainingFeastNum,
                NextAddFeastNumTime,
                constants.FeastNumRecoverCD,
                constants.MaxFeastTimes,
                Now
            );
            return m_RemainingFeastNum;
        }
        set
        {
            var constants = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;
            m_RemainingFeastNum = value;
            if (value >= constants.MaxFeastTimes)
            {
                NextAddFeastNumTime = 0;
            }
            else if (NextAddFeastNumTime == 0)
            {
                NextAddFeastNumTime = Now + constants.FeastNumRecoverCD;
            }
        }
    }

    public void UpdateInfo(RESTAURANT_INFO server)
    {
        WorkInBuildElfId = server.ElfId;
        AllOrderCount = server.AllOrderCount;
        Orders.Clear();
        foreach (var order in server.RestaurantOrderInfo)
        {
            Orders[order.OrderId] = new RestaurantOrder(order);
        }

        SetDailyReward(server.DailyRewardInfo?.Rewarded.Append(0).Max() ?? 0);
        TodayOrderCount = server.DailyRewardInfo?.Count ?? TodayOrderCount;
        m_Day = TimeUtility.GetClientCurrentDate().Date;
    }

    /// <summary>Resets the daily counts if the day has changed since they were last updated.</summary>
    public void CheckDay()
    {
        var today = TimeUtility.GetClientCurrentDate().Date;
        if (today != m_Day)
        {
            m_Day = today;
            TodayOrderCount = 0;
            SetDailyReward(0);
        }
    }

    public void SetDailyReward(int level)
    {
        DailyTaskRewardLv = level;
        DRDailyOrder = HomeRules.NextOrLast(GameEntry.ConfigTable.Tables.DTDailyOrder.GetOrDefault, level);
    }

    public void UpdateFeastInfo(S_HOME_FETE_INFO server)
    {
        var constants = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;
        FeastOrders.Clear();
        foreach (var order in server.OrderList)
        {
            FeastOrders[order.OrderId] = new FeastOrder(order);
        }

        m_RemainingFeastNum = server.FeteCount;
        NextAddFeastNumTime = m_RemainingFeastNum >= constants.MaxFeastTimes ? 0 : server.FeteCountResetAt + constants.FeastNumRecoverCD;
    }
}
