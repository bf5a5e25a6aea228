using CommonMap;
using HomeBuild;

namespace Vantry.Game;

// Feasts, for which guests order dishes.
public sealed partial class RestaurantBuildItemCtrl
{
    private readonly HashSet<int> m_FeastOrderNeedPropIds = [];

    public RedDotNode? FeastRedDot { get; private set; }

    /// <summary>Called when the feasts were loaded.</summary>
    public void OnFeastInfo()
    {
        RefreshFeasts();
        RestaurantEntity?.Box?.RefreshFeastNumUI(RestaurantInfo.RemainingFeastNum);
    }

    /// <summary>Replaces the guest of an order.</summary>
    public void RefreshFeastOrder(int orderId)
    {
        if (HasFeastOrder(orderId, nameof(RefreshFeastOrder)))
        {
            BuildingMgr.Instance.Claim<S_HOME_FETE_ORDER_REFRESH>(
                new C_HOME_FETE_ORDER_REFRESH { BuildItemId = Info.ItemId, OrderId = orderId },
                BuildingMgr.Instance.OnHOME_FETE_ORDER_REFRESH
            );
        }
    }

    /// <summary>Gives a feast. The caller has checked that there are enough dishes.</summary>
    public void SubmitFeastOrder(int orderId, IEnumerable<FETE_RECEPTION_ITEM> itemList)
    {
        if (HasFeastOrder(orderId, nameof(SubmitFeastOrder)))
        {
            BuildingMgr.Instance.Claim<S_HOME_FETE_RECEPTION>(
                new C_HOME_FETE_RECEPTION
                {
                    BuildItemId = Info.ItemId,
                    OrderId = orderId,
                    ItemList = { itemList },
                },
                BuildingMgr.Instance.OnHOME_FETE_RECEPTION,
                isShown: true
            );
        }
    }

    /// <summary>Lets the player speed up the arrival of a guest.</summary>
    public void FeastOrderRefreshSpeedUp(int orderId)
    {
        if (HasFeastOrder(orderId, nameof(FeastOrderRefreshSpeedUp)))
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.SpeedUpTimeUsageForm,
                new SpeedUpTimeUsageFormParam(
                    RestaurantInfo.FeastOrders[orderId].WaitEndTime,
                    null,
                    seconds =>
                        BuildingMgr.Instance.Claim<S_HOME_FETE_ORDER_REFRESH_ACCELERATE>(
                            new C_HOME_FETE_ORDER_REFRESH_ACCELERATE
                            {
                                BuildItemId = Info.ItemId,
                                OrderId = orderId,
                                ConsumeTime = seconds,
                            },
                            BuildingMgr.Instance.OnHOME_FETE_ORDER_REFRESH_ACCELERATE
                        )
                )
            );
        }
    }

    /// <summary>Buys more feasts for today.</summary>
    public void AddFeastNum(int num, Action? onAddFeastNum) =>
        BuildingMgr.Instance.Claim<S_HOME_FETE_ADD_MANUAL>(
            new C_HOME_FETE_ADD_MANUAL { BuildItemId = Info.ItemId, Quantity = num },
            reply =>
            {
                BuildingMgr.Instance.OnHOME_FETE_ADD_MANUAL(reply);
                onAddFeastNum?.Invoke();
            }
        );

    // These handle the server's answers. The record is already updated.
    public void OnSubmitFeastOrder(S_HOME_FETE_RECEPTION reply, int guest)
    {
        RestaurantEntity?.Box?.ReceivingLheClient(guest);
        OnFeastChanged(reply.OrderId, FeastOrderUpdateEventArgs.Served);
    }

    public void OnRefreshFeastOrder(RESTAURANT_ORDER_INFO newOrderInfo) =>
        OnFeastChanged(newOrderInfo.OrderId, FeastOrderUpdateEventArgs.Exchanged);

    public void OnFeastOrderRefreshSpeedUp() => UpdateFeasts((int)TimeUtility.GetClientEpochTimestamp());

    public void OnAddFeastNum()
    {
        RestaurantEntity?.Box?.RefreshFeastNumUI(RestaurantInfo.RemainingFeastNum);
        RefreshFeastRedDots();
    }

    private bool HasFeastOrder(int orderId, string doing)
    {
        if (RestaurantInfo.FeastOrders.ContainsKey(orderId))
        {
            return true;
        }

        Log.Error($"RestaurantBuildCtrl.{doing}方法报错，{Info}，宴请订单{orderId}不存在");
        return false;
    }

    private void OnFeastChanged(int orderId, int action)
    {
        if (RestaurantInfo.FeastOrders.GetValueOrDefault(orderId) is { } order)
        {
            RefreshFeasts();
            GameEntry.Event.Fire(this, FeastOrderUpdateEventArgs.Create(order, action));
        }
    }

    private void InitFeastRedDot() => FeastRedDot = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.Feast));

    private void RefreshFeasts()
    {
        m_FeastOrderNeedPropIds.Clear();
        foreach (var order in RestaurantInfo.FeastOrders.Values)
        {
            RefreshCanSubmitFeastOrderRedDot(order);
            if (!order.WaitRefreshing)
            {
                m_FeastOrderNeedPropIds.UnionWith(
                    order.OrderItemInfos.SelectMany(static dish => (int[])[dish.DRCookbook.FoodID, dish.DRCookbook.PerfectFoodID])
                );
            }
        }
    }

    private void RefreshCanSubmitFeastOrderRedDot(FeastOrder order) =>
        FeastRedDot
            ?.GetOrAddChild(c_CanSubmitOrder)
            .GetOrAddChild(order.OrderId.ToString(CultureInfo.InvariantCulture))
            .ChangeValue(!order.WaitRefreshing && order.IsMeet && RestaurantInfo.RemainingFeastNum > 0 ? 1 : 0);

    private void RefreshFeastRedDots()
    {
        foreach (var order in RestaurantInfo.FeastOrders.Values)
        {
            RefreshCanSubmitFeastOrderRedDot(order);
        }
    }

    private void UpdateFeasts(int now)
    {
        foreach (var order in RestaurantInfo.FeastOrders.Values)
        {
            if (order.WaitRefreshing && order.WaitEndTime <= now)
            {
                order.CheckRefreshWaitEnd();
                RefreshFeasts();
            }
        }

        if (RestaurantInfo.NextAddFeastNumTime >= 1)
        {
            OnAddFeastNum();
        }
    }

    private void OnFeastPropUpdate(int id)
    {
        if (m_FeastOrderNeedPropIds.Contains(id))
        {
            RefreshFeastRedDots();
        }
    }

    // Guests order only dishes that the player knows, so the first recipe brings the first orders.
    private void OnCookbookDevelopment()
    {
        if (RestaurantInfo.FeastOrders.Count == 0)
        {
            BuildingMgr.Instance.InitFeasts();
        }
    }
}
