/*
 * Runs a train station: sends the player's requests to the server, reacts to the answers, and
 * keeps the scene, the listeners and the red dot in step with the order records in TrainInfo.
 * Requests leave through BuildingMgr.Claim, whose handlers update the record first and then call
 * the matching method here, so those methods read the new state. BuildUpdate notices trains whose
 * travel has ended. OnOrderChanged is the common last step that refreshes the red dot and fires
 * the update event. The set of lacking goods is derived from the orders and must be rebuilt after
 * one is created, loaded or claimed.
 */
using CommonMap;
using Home;
using HomeBuild;

namespace Vantry.Game;

/// <summary>The station of the snail trains. Each track has a train, which is loaded, travels, and returns with presents.</summary>
public sealed class TrainBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    private const int c_Tracks = 3;
    private const string c_NoOrder = "TrainBuildCtrl.{0}()报错，{1}的火车建筑不存在orderId为{2}的订单";

    // The goods that the waiting trains still lack.
    private readonly HashSet<int> m_OrderNeedPropIds = [];
    /// <summary>
    /// Holds the callback of the latest Lading call. It stays set after the answer, so a load by a
    /// friend reaches it too. The next call replaces it, even with null, and Clear drops it.
    /// </summary>
    private Action<RESOURCE>? m_OnLading;

    // Whether the station is the player's own, and not that of a friend who is being visited.
    private bool m_IsOwn;

    public TrainBuildingInfo TrainInfo => (TrainBuildingInfo)BuildInfo;
    /// <summary>
    /// Null while there is no entity of this type, so orders can change without anything being
    /// drawn.
    /// </summary>
    public TrainBuildItemEntity? TrainEntity => BuildEntity as TrainBuildItemEntity;

    /// <summary>
    /// The query runs again at each enumeration and so follows the current orders. Trains that have
    /// left are skipped.
    /// </summary>
    private IEnumerable<OrderItemInfo> UnfilledItems =>
        TrainInfo
            .Orders.Where(static order => !order.IsDepart)
            .SelectMany(static order => order.OrderItemInfos)
            .Where(static item => !item.Filled);

    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.TrainForm, this);

    /// <summary>
    /// Returns null silently for an unknown order. Find does the same lookup but logs the miss.
    /// </summary>
    public TrainOrder? GetOrderInfo(int orderId) => TrainInfo.Orders.Find(order => order.Id == orderId);

    /// <summary>Loads a carriage.</summary>
    /// <param name="configId">The number of the carriage.</param>
    /// <param name="userId">The friend who owns the train; 0 for the player.</param>
    /// <param name="onLading">Called with the gains, also when friends load a carriage later.</param>
    public void Lading(int orderId, int configId, int userId, bool isUseCoupon, Action<RESOURCE>? onLading)
    {
        // An unknown order is logged by Find, while an unknown carriage ends the call without a
        // message.
        if (Find(orderId, nameof(Lading)) is not { } order || order.GetOrderItemInfo(configId) is not { } carriage)
        {
            return;
        }

        // A carriage takes one request at a time. The flag is set from the result of Claim below
        // and cleared again when the request fails.
        if (carriage.IsLading)
        {
            Log.Error("车厢装填中，请勿频繁点击");
            return;
        }

        if (carriage.Filled)
        {
            Log.Error("车厢已经装填完成，请勿频繁点击");
            return;
        }

        // Kept in a field and not in the request's closure, because answers about loads by friends
        // arrive without a request from here.
        m_OnLading = onLading;
        var request = new C_HOME_TRAIN_ORDER_LADING
        {
            BuildItemId = Info.ItemId,
            OrderId = orderId,
            ProdId = configId,
            IsUseCoupon = isUseCoupon ? 1 : 0,
        };
        // Friends needn't fill this carriage any more, so its call for help doesn't count against today's limit.
        int refundedHelpRequests = userId <= 0 && carriage.IsCallHelp ? 1 : 0;
        if (userId > 0)
        {
            request.FriendUserId = userId;
        }

        // The count is lowered before the answer and raised again on failure. With 3 calls today
        // and one of them on this carriage, it shows 2 at once and goes back to 3 if the request
        // fails. On success the handler overwrites it with the server's number.
        UserDataManager.Instance.TodayApplyOrderHelpCount -= refundedHelpRequests;
        carriage.IsLading = BuildingMgr.Instance.Claim<S_HOME_TRAIN_ORDER_LADING>(
            request,
            BuildingMgr.Instance.OnHOME_TRAIN_ORDER_LADING,
            () =>
            {
                carriage.IsLading = false;
                UserDataManager.Instance.TodayApplyOrderHelpCount += refundedHelpRequests;
                // After a refusal somebody else has loaded the carriage, so the friend needs no help any more. After a lost connection that
                // isn't known.
                if (userId > 0 && Request.IsRefused)
                {
                    // The record is changed before OnCallHelpStatus, since the redraw reads it.
                    order.SetCallHelp(0);
                    OnCallHelpStatus(orderId, 0);
                }
            }
        );
    }

    public void ClaimOrderReward(int orderId)
    {
        if (Find(orderId, nameof(ClaimOrderReward)) != null)
        {
            BuildingMgr.Instance.Claim<S_HOME_TRAIN_ORDER_REWARD>(
                new C_HOME_TRAIN_ORDER_REWARD { BuildItemId = Info.ItemId, OrderId = orderId },
                BuildingMgr.Instance.OnHOME_TRAIN_ORDER_REWARD,
                isShown: true
            );
        }
    }

    /// <summary>
    /// There is no check through Find, because the order usually doesn't exist yet. The handler
    /// stores it and then calls OnCreateOrder.
    /// </summary>
    public void CreateOrder(int orderId) =>
        BuildingMgr.Instance.Claim<S_HOME_TRAIN_ORDER_CREATE>(
            new C_HOME_TRAIN_ORDER_CREATE { BuildItemId = Info.ItemId, OrderId = orderId },
            BuildingMgr.Instance.OnHOME_TRAIN_ORDER_CREATE
        );

    /// <summary>Asks for orders on tracks that have none.</summary>
    public void CheckOrder()
    {
        // Relies on orders filling the tracks from 1 without gaps. With one order present it asks
        // for 2 and then 3, and stops at the first slot that the building's level hasn't opened.
        // On a friend's map the loop doesn't start.
        for (
            int id = TrainInfo.Orders.Count + 1;
            m_IsOwn && id <= c_Tracks && HomeRules.IsSlotOpen(GameEntry.ConfigTable.Tables, BuildDef.BuildID, id, BuildInfo.Level);
            id++
        )
        {
            CreateOrder(id);
        }
    }

    /// <summary>Lets the player choose by how much a train is sped up.</summary>
    public void SpeedUp(int orderId)
    {
        // The form gets the order's end time, and the chosen seconds go to OperateMgr together
        // with this station and order.
        if (Find(orderId, nameof(SpeedUp)) is { } order)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.SpeedUpTimeUsageForm,
                new SpeedUpTimeUsageFormParam(order.EndTime, null, seconds => OperateMgr.UseSpeedUp_Train(seconds, Info.ItemId, orderId))
            );
        }
    }

    /// <summary>Whether a train waits for this good and there isn't enough of it.</summary>
    public bool IsItemRequiredForOrder(int configId) => UnfilledItems.Any(item => item.ConfigId == configId && !item.IsMeet);

    /// <summary>
    /// Caches the ids so that OnHomePropUpdate can dismiss unrelated goods with one lookup. The set
    /// goes stale when a carriage is filled or an order is replaced, so those paths call this
    /// again.
    /// </summary>
    public void RefreshOrderNeedProp()
    {
        m_OrderNeedPropIds.Clear();
        m_OrderNeedPropIds.UnionWith(UnfilledItems.Select(static item => item.ConfigId));
    }

    // These handle the server's answers. The record is already updated.
    public void OnCreateOrder(S_HOME_TRAIN_ORDER_CREATE reply)
    {
        if (GetOrderInfo(reply.OrderId) is { } order)
        {
            OnOrderChanged(order);
            TrainEntity?.RefreshTrains(order);
            RefreshOrderNeedProp();
        }
    }

    public void OnLading(S_HOME_TRAIN_ORDER_LADING reply)
    {
        // The handler comes here only when the answer has a Resource, so the callback below gets a
        // value that isn't null.
        if (Find(reply.OrderId, nameof(OnLading)) is not { } order)
        {
            return;
        }

        OnOrderChanged(order);
        if (order.GetOrderItemInfo(reply.ProdId) is { } carriage)
        {
            TrainEntity?.Lading(order.Id, carriage);
        }

        GameEntry.Sound.PlayUISound(SoundId.Load);
        RefreshOrderNeedProp();
        m_OnLading?.Invoke(reply.Resource);
    }

    public void OnClaimOrderReward(TRAIN_ORDER_INFO next)
    {
        if (Find(next.OrderId, nameof(OnClaimOrderReward)) is { } order)
        {
            // The handler has refreshed the same TrainOrder object in place, so the train needs a
            // redraw but no new order.
            TrainEntity?.RefreshTrainStatus(order.Id);
            RefreshOrderNeedProp();
            OnOrderChanged(order);
            GameEntry.Event.Fire(this, TrainOrderCompleteEventArgs.Create());
        }
    }

    public void OnSpeedUp(int orderId)
    {
        if (Find(orderId, nameof(OnSpeedUp)) is { } order)
        {
            // BuildUpdate skips orders that are already complete, so a trip ended by the speed-up
            // has to start its return animation here. A train that is still travelling just
            // reports its new time.
            if (order.IsComplete)
            {
                TrainEntity?.TrainReturns(order.Id);
            }

            OnOrderChanged(order);
        }
    }

    /// <summary>Called when friends were asked to fill a carriage.</summary>
    public void OnCallHelpStatus(int orderId, int prodId)
    {
        RefreshTrain(orderId);
        if (GetOrderInfo(orderId) is { } order)
        {
            OnOrderChanged(order);
        }
    }

    /// <summary>Called when the call for help was posted in the chat.</summary>
    public void OnCallHelp(int orderId, int prodId, string messageTag) => RefreshTrain(orderId);

    public override void SetBuildInfo(BuildingInfo info)
    {
        // The base call comes first, because the lines after it read the orders through BuildInfo.
        base.SetBuildInfo(info);
        RefreshOrderNeedProp();
        TrainEntity?.RefreshTrains(TrainInfo.Orders);
        TrainInfo.Orders.ForEach(OnOrderChanged);
    }

    public override void OnBuildLevelUp(int level)
    {
        // A higher level may open another track, which then needs an order.
        base.OnBuildLevelUp(level);
        CheckOrder();
    }

    public override void OnRestorationBuild()
    {
        if (Info.BuildInfoJson != "")
        {
            // The orders must be read before Open, since CheckOrder derives the next track from
            // their number.
            TrainInfo.UpdateInfo(TRAIN_INFO.Parser.ParseJson(Info.BuildInfoJson));
        }

        base.OnRestorationBuild();
        Open();
    }

    protected override void OnRestorationBuildToChackGuide(MockItemEntity entity)
    {
        TrainEntity?.OnRestorationBuild();
        base.OnRestorationBuildToChackGuide(entity);
    }

    protected override void Init(bool notNew)
    {
        base.Init(notNew);
        NeedUpdate = true;
        // Must be set before Open, because CheckOrder and RefreshRedDot do nothing unless the
        // station is the player's own.
        m_IsOwn = !MapMgr.Instance.isFriendMap;
        // A station that still needs repair is opened later by OnRestorationBuild.
        if (m_IsOwn && !Info.IsBuildingToBeRepaired)
        {
            Open();
        }

        WhileUp.Subscribe<HomePropUpdateEventArgs>(e => OnHomePropUpdate(e.HomeItemDef!.ID));
    }

    protected override void Clear()
    {
        // Visiting a friend must not lock the player's own train function, so this is limited to
        // the player's station.
        if (m_IsOwn)
        {
            FunctionUnlockMgr.Instance.LockFunction(GameFunctionType.Train);
        }

        m_OnLading = null;
        base.Clear();
    }

    protected override void BuildUpdate(int now)
    {
        base.BuildUpdate(now);
        foreach (var order in TrainInfo.Orders)
        {
            // Skipping complete orders makes the return play once, on the update in which the
            // order changes from travelling to complete.
            if (!order.IsComplete)
            {
                order.CheckOrderComplete(now);
                if (order.IsComplete)
                {
                    TrainEntity?.TrainReturns(order.Id);
                    OnOrderChanged(order);
                }
            }
        }
    }

    private void Open()
    {
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Train);
        CheckOrder();
        RefreshOrderNeedProp();
        RefreshRedDot();
    }

    private void OnHomePropUpdate(int id)
    {
        // The set is a quick filter over the whole station. The loop then finds the waiting trains
        // with an unfilled carriage for this good, and updates just those carriages.
        if (TrainEntity is { } entity && m_OrderNeedPropIds.Contains(id))
        {
            foreach (var order in TrainInfo.Orders)
            {
                if (!order.IsDepart && order.OrderItemInfos.Exists(item => item.ConfigId == id && !item.Filled))
                {
                    entity.RefreshCarriageEntityUI(order.Id, id);
                }
            }
        }
    }

    private void RefreshTrain(int orderId)
    {
        if (GetOrderInfo(orderId) != null)
        {
            TrainEntity?.RefreshTrainStatus(orderId);
        }
    }

    /// <summary>
    /// The operation is the caller's name and appears in the logged message, which shows which
    /// action asked for the missing order.
    /// </summary>
    private TrainOrder? Find(int orderId, string operation)
    {
        var order = GetOrderInfo(orderId);
        if (order == null)
        {
            Log.Error(string.Format(CultureInfo.InvariantCulture, c_NoOrder, operation, Info, orderId));
        }

        return order;
    }

    private void OnOrderChanged(TrainOrder order)
    {
        RefreshRedDot();
        GameEntry.Event.Fire(this, TrainBuildUpdateEventArgs.Create(order));
    }

    // Entrances show a red dot while presents wait.
    private void RefreshRedDot()
    {
        if (m_IsOwn)
        {
            // The value is the number of complete orders, so two returned trains out of three give
            // 2, and claiming one gives 1.
            GameEntry
                .RedDot.GetOrAddNode(nameof(GameFunctionType.Train))
                .ChangeValue(TrainInfo.Orders.Count(static order => order.IsComplete));
        }
    }
}
