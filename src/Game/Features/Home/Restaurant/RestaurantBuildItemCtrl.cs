using Home;
using HomeBuild;

namespace Vantry.Game;

/// <summary>The restaurant: the orders of the guests at its tables, and the daily rewards.</summary>
public sealed partial class RestaurantBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    private const string c_CanSubmitOrder = "CanSubmitOrder";
    private const string c_DailyTaskReward = "DailyTaskReward";
    private const string c_Busy = "订单刷新中，请勿频繁点击";

    // The dishes that the seated guests still lack.
    private readonly HashSet<int> m_OrderNeedPropIds = [];

    public RestaurantBuildingInfo RestaurantInfo => (RestaurantBuildingInfo)BuildInfo;
    public RestaurantBuildItemEntity? RestaurantEntity => BuildEntity as RestaurantBuildItemEntity;

    /// <summary>The restaurant's form while it is open: a tap on a table shows the order there.</summary>
    public RestaurantForm? RestaurantForm { get; set; }
    public RedDotNode? RestaurantRdoDot { get; private set; }

    private static bool IsOwnMap => !MapMgr.Instance.isFriendMap;

    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.RestaurantForm);

    public RestaurantOrder? GetOrder(int orderId) => RestaurantInfo.Orders.GetValueOrDefault(orderId);

    /// <summary>Asks for orders at tables that have just opened.</summary>
    public void CheckOrder()
    {
        if (!IsOwnMap)
        {
            return;
        }

        for (
            int id = RestaurantInfo.Orders.Count + 1;
            HomeRules.IsSlotOpen(GameEntry.ConfigTable.Tables, BuildDef.BuildID, id, BuildInfo.Level);
            id++
        )
        {
            RefreshOrder(id);
        }
    }

    /// <summary>Replaces the guest at a table, or asks for the first one.</summary>
    public void RefreshOrder(int orderId)
    {
        var order = GetOrder(orderId);
        if (order is { Refreshing: true })
        {
            Log.Error(c_Busy);
            return;
        }

        order?.Refreshing = true;
        BuildingMgr.Instance.Claim<S_HOME_RESTAURANT_ORDER_REFRESH>(
            new C_HOME_RESTAURANT_ORDER_REFRESH { BuildItemId = Info.ItemId, OrderId = orderId },
            BuildingMgr.Instance.OnHOME_RESTAURANT_ORDER_REFRESH,
            () => order?.Refreshing = false
        );
    }

    /// <summary>Serves a guest. The caller has checked that there are enough dishes.</summary>
    public void SubmitOrder(int orderId, Action<S_HOME_RESTAURANT_ORDER_REWARD>? onSubmitOrder)
    {
        if (GetOrder(orderId) is not { } order)
        {
            Log.Error($"RestaurantBuildCtrl.SubmitOrder方法报错，{Info}，订单{orderId}不存在");
            return;
        }

        if (order.Refreshing)
        {
            Log.Error(c_Busy);
            return;
        }

        BuildingMgr.Instance.Claim<S_HOME_RESTAURANT_ORDER_REWARD>(
            new C_HOME_RESTAURANT_ORDER_REWARD { BuildItemId = Info.ItemId, OrderId = orderId },
            reply =>
            {
                BuildingMgr.Instance.OnHOME_RESTAURANT_ORDER_REWARD(reply);
                onSubmitOrder?.Invoke(reply);
            }
        );
    }

    public void ReceiveDailyTaskReward()
    {
        if (RestaurantInfo.DailyTaskRewardLv >= RestaurantInfo.DRDailyOrder?.RewardLv)
        {
            Log.Error("每日任务奖励已领取");
            return;
        }

        BuildingMgr.Instance.Claim<S_HOME_RESTAURANT_DAILY_REWARD>(
            new C_HOME_RESTAURANT_DAILY_REWARD(),
            BuildingMgr.Instance.OnHOME_RESTAURANT_DAILY_REWARD,
            isShown: true
        );
    }

    /// <summary>Whether a guest waits for this dish and there isn't enough of it.</summary>
    public bool IsItemRequiredForOrder(int configId) =>
        RestaurantInfo.Orders.Values.Any(order =>
            !order.WaitRefreshing && order.OrderItemInfos.Exists(item => item.ConfigId == configId && !item.IsMeet)
        );

    // These handle the server's answers. The record is already updated.
    public void OnRefreshOrder(S_HOME_RESTAURANT_ORDER_REFRESH reply)
    {
        if (GetOrder(reply.OrderId) is { } order)
        {
            RestaurantEntity?.OnRefreshOrder(order);
            OnOrderChanged(order);
        }
    }

    public void OnSubmitOrder(S_HOME_RESTAURANT_ORDER_REWARD reply)
    {
        if (GetOrder(reply.OrderId) is { } order)
        {
            RestaurantEntity?.TableOf(order)?.OnSubmitOrder();
            RefreshDailyTaskRewardRedDot();
            OnOrderChanged(order);
            GameEntry.Event.Fire(this, RestaurantOrderCompleteEventArgs.Create());
        }
    }

    public void OnReceiveDailyTaskReward()
    {
        RefreshDailyTaskRewardRedDot();
        GameEntry.Event.Fire(this, RestaurantOrderUpdateEventArgs.Create());
    }

    public override void SetBuildInfo(BuildingInfo info)
    {
        base.SetBuildInfo(info);
        RefreshAll();
        RestaurantEntity?.ShowDiningTables();
        GameEntry.Event.Fire(this, RestaurantOrderUpdateEventArgs.Create());
    }

    public override void OnBuildLevelUp(int level)
    {
        base.OnBuildLevelUp(level);
        CheckOrder();
    }

    public override void OnRestorationBuild()
    {
        if (Info.BuildInfoJson != "")
        {
            RestaurantInfo.UpdateInfo(RESTAURANT_INFO.Parser.ParseJson(Info.BuildInfoJson));
        }

        base.OnRestorationBuild();
        Open();
        RefreshAll();
        BuildingMgr.Instance.InitFeasts();
    }

    protected override void Init(bool notNew)
    {
        base.Init(notNew);
        NeedUpdate = true;
        if (!IsOwnMap)
        {
            return;
        }

        RestaurantInfo.CheckDay();
        if (!Info.IsBuildingToBeRepaired)
        {
            Open();
        }

        RefreshAll();
        WhileUp.Subscribe<HomePropUpdateEventArgs>(e => OnHomePropUpdate(e.HomeItemDef!.ID));
        WhileUp.Subscribe<CookbookDevelopmentEventArgs>(_ => OnCookbookDevelopment());
        WhileUp.Subscribe<GameTimerNewDayEventArgs>(_ => OnNewDay());
    }

    protected override void Clear()
    {
        if (NeedUpdate)
        {
            FunctionUnlockMgr.Instance.LockFunction(GameFunctionType.Restaurant);
        }

        // The street's buttons go on listening to it.
        RestaurantRdoDot?.ResetValue();
        RestaurantRdoDot = null;
        RestaurantForm = null;
        base.Clear();
    }

    protected override void InitRedDot()
    {
        base.InitRedDot();
        if (IsOwnMap)
        {
            RestaurantRdoDot = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.Restaurant));
            InitFeastRedDot();
        }
    }

    protected override void BuildUpdate(int now)
    {
        base.BuildUpdate(now);
        foreach (var order in RestaurantInfo.Orders.Values)
        {
            if (order is { WaitRefreshing: true, Refreshing: false } && order.WaitEndTime <= now)
            {
                order.CheckRefreshWaitEnd();
                RestaurantEntity?.TableOf(order)?.OnRefreshWaitEnd();
                OnOrderChanged(order);
            }
        }

        UpdateFeasts(now);
    }

    private void Open()
    {
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Restaurant);
        CheckOrder();
    }

    // The server resets the daily task at the same time.
    private void OnNewDay()
    {
        RestaurantInfo.CheckDay();
        RefreshDailyTaskRewardRedDot();
        GameEntry.Event.Fire(this, RestaurantOrderUpdateEventArgs.Create());
    }

    private void OnOrderChanged(RestaurantOrder order)
    {
        RefreshCanSubmitOrderRedDot(order);
        RefreshOrderNeedProp();
        GameEntry.Event.Fire(this, RestaurantOrderUpdateEventArgs.Create(order));
    }

    private void RefreshAll()
    {
        RefreshDailyTaskRewardRedDot();
        foreach (var order in RestaurantInfo.Orders.Values)
        {
            RefreshCanSubmitOrderRedDot(order);
        }

        RefreshOrderNeedProp();
        RefreshFeasts();
    }

    private void RefreshOrderNeedProp()
    {
        m_OrderNeedPropIds.Clear();
        m_OrderNeedPropIds.UnionWith(
            RestaurantInfo
                .Orders.Values.Where(static order => !order.WaitRefreshing)
                .SelectMany(static order => order.OrderItemInfos)
                .Where(static item => !item.Filled)
                .Select(static item => item.ConfigId)
        );
    }

    private void RefreshCanSubmitOrderRedDot(RestaurantOrder order) =>
        RestaurantRdoDot
            ?.GetOrAddChild(c_CanSubmitOrder)
            .GetOrAddChild(order.OrderId.ToString(CultureInfo.InvariantCulture))
            .ChangeValue(!order.WaitRefreshing && order.IsMeet ? 1 : 0);

    private void RefreshDailyTaskRewardRedDot() =>
        RestaurantRdoDot
            ?.GetOrAddChild(c_DailyTaskReward)
            .ChangeValue(
                RestaurantInfo.DRDailyOrder is { } next
                && RestaurantInfo.DailyTaskRewardLv < next.RewardLv
                && RestaurantInfo.TodayOrderCount >= next.TaskCondition
                    ? 1
                    : 0
            );

    private void OnHomePropUpdate(int id)
    {
        if (m_OrderNeedPropIds.Contains(id))
        {
            foreach (
                var order in RestaurantInfo.Orders.Values.Where(order =>
                    !order.WaitRefreshing && order.OrderItemInfos.Exists(item => item.ConfigId == id)
                )
            )
            {
                RestaurantEntity?.TableOf(order)?.RefreshBubbleStatus();
                RefreshCanSubmitOrderRedDot(order);
            }
        }

        OnFeastPropUpdate(id);
    }
}
