using Pack;

namespace Vantry.Game;

/// <summary>Something was bought for money, and has arrived.</summary>
public sealed class PaymentSuccessResourceEventArgs : GameEvent<PaymentSuccessResourceEventArgs>
{
    public S_PACK_ORDER_DELIVER Clean { get; private set; } = null!;

    public static PaymentSuccessResourceEventArgs Create(S_PACK_ORDER_DELIVER clean)
    {
        var args = Take();
        args.Clean = clean;
        return args;
    }
}

/// <summary>Purchases for real money: the server makes an order, the channel takes the money, the server delivers.</summary>
public sealed class PaymentManager : MonoSingLeton<PaymentManager>
{
    private const int c_MostChecks = 61, c_MostOfflineChecks = 10, c_Paid = 1;
    private readonly Dictionary<int, Order> waitCheckOrder = [];

    public override void Init() => Scope.Subscribe<PaymentResultEventArgs>(args =>
    {
        if (waitCheckOrder.Values.FirstOrDefault(order => order.Info.orderId == args.OrderId) is not { } order)
        {
            return;
        }
        if (args.Failure == "")
        {
            Deliver(order);
            return;
        }
        waitCheckOrder.Remove(order.ProductId);
        ThinkingAnalyticsMgr.PayResult_Fail("", args.Failure);
    });

    public void Initialization(Action onComplete) => onComplete();

    /// <summary>Sells a product.</summary>
    /// <param name="onBought">Hears true before the goods arrive, or false when a payment was never confirmed. Nothing when the player doesn't pay.</param>
    /// <param name="onRewarded">Hears true when the player has seen them.</param>
    public void C_PACK_CREATE_ORDER(int productId, Action<bool>? onBought = null, Action<bool>? onRewarded = null)
    {
        var info = new OrderPayInfo(new OrderCreateInfo(productId, PaySource.Pay) { channel = EPAYMENT_CHANNEL.Android });
        var order = new Order(productId, info, onBought, onRewarded);
        if (!waitCheckOrder.TryAdd(productId, order))
        {
            TipsForm.ShowMessage(Texts.Say("有正在进行的订单，请稍等..."));
            return;
        }
        Scope.Ask(new C_PACK_CREATE_ORDER { ProductId = productId, PayType = 1 },
            (S_PACK_CREATE_ORDER reply) => Pay(order, reply), () => waitCheckOrder.Remove(productId));
    }

    /// <summary>Fetches what was paid and never arrived.</summary>
    public void C_WAIT_DELIVER_ORDER_LIST() => Scope.Ask(new C_WAIT_DELIVER_ORDER_LIST(),
        (S_WAIT_DELIVER_ORDER_LIST reply) =>
        {
            foreach (var each in reply.WaitDeliverOrderList)
            {
                var info = new OrderPayInfo(new OrderCreateInfo(each.ProductId, PaySource.SupplyOrder)) { orderId = each.OrderId, payAmount = (int)each.Price };
                var order = new Order(each.ProductId, info, null, null);
                // It may be on its way already.
                if (waitCheckOrder.TryAdd(each.ProductId, order))
                {
                    Deliver(order);
                }
            }
        });

    private static void Pay(Order order, S_PACK_CREATE_ORDER reply)
    {
        (order.Info.orderId, order.Info.payAmount) = (reply.OrderId, (int)MathF.Ceiling(reply.Price));
        var product = GameEntry.ConfigTable.Tables.DTProduct[order.ProductId];
        string server = AccountCtrl.GetHttpUrl(PackageConfigurationManager.ServerTog);
        GameEntry.QuickSDKMgr.Pay(new OrderInfo($"{order.ProductId}", Texts.Get(product.KeyName), product.KeyDesc, reply.OrderId,
            $"{server}v1/quick/quickChatMsgPush/{AccountCtrl.Instance.gameId}", product.Count, reply.Price));
    }

    private void Deliver(Order order) => Scope.Ask(
        new C_PACK_ORDER_DELIVER { OrderId = order.Info.orderId, IsFree = true },
        (S_PACK_ORDER_DELIVER reply) => OnDelivered(order, reply), () => CheckLater(order));

    // The money may take longer than the channel says, and the connection may break just then.
    private void CheckLater(Order order) => Scope.Delay(1, () =>
    {
        if (!GameEntry.WebSocket.IsConnected)
        {
            if (++order.OfflineChecks > c_MostOfflineChecks)
            {
                OrderFailHandle(order, "Fail-WebSocket Connect-OverTime");
            }
            else
            {
                CheckLater(order);
            }
            return;
        }
        if (++order.Checks > c_MostChecks)
        {
            OrderFailHandle(order, "Fail-WebSocket Fail-OverTime");
            return;
        }
        Scope.Ask(new C_PACK_GET_ORDER_PAY_STATUS { OrderId = order.Info.orderId }, (S_PACK_GET_ORDER_PAY_STATUS reply) =>
        {
            if (reply.PayStatus == c_Paid)
            {
                Deliver(order);
            }
            else
            {
                CheckLater(order);
            }
        }, () => CheckLater(order));
    });

    // What is paid after all arrives with the next login.
    private void OrderFailHandle(Order order, string failure)
    {
        waitCheckOrder.Remove(order.ProductId);
        order.OnBought?.Invoke(false);
        order.OnRewarded?.Invoke(false);
        ThinkingAnalyticsMgr.PayResult("", order.Info, failure);
    }

    private void OnDelivered(Order order, S_PACK_ORDER_DELIVER reply)
    {
        waitCheckOrder.Remove(order.ProductId);
        var info = order.Info;
        string reason = info.orderCreateInfo.source.ToString();
        GravityEngineManager.Pay(info.payAmount * 100, info.orderId, reason);
        GravityMainThread.RequestPay(info.payAmount * 100, info.orderId, reason);
        GameEntry.AttributionBridge.ReportPurchaseAttribution("wechat_pay", info.payAmount, info.orderId);
        ThinkingAnalyticsMgr.PayResult("", info, "Succss");
        if (info.orderCreateInfo.source == PaySource.Pay)
        {
            UserDataManager.Instance.AddPayment(info.payAmount);
        }
        order.OnBought?.Invoke(true);
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, UIExtension.GetSceneStart());
        RewardInfoManager.OpenRewardInfo(reply.Resource, () => order.OnRewarded?.Invoke(true));
        GameEntry.Event.Fire(this, PaymentSuccessResourceEventArgs.Create(reply));
    }

    private sealed record Order(int ProductId, OrderPayInfo Info, Action<bool>? OnBought, Action<bool>? OnRewarded)
    {
        public int Checks { get; set; }
        public int OfflineChecks { get; set; }
    }
}
