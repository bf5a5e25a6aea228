using Pack;

namespace Vantry.Game;

/// <summary>Purchases for real money: the server creates an order, the channel takes the money, and the server delivers.</summary>
public sealed class PaymentManager : MonoSingLeton<PaymentManager>
{
    private const int c_MaxChecks = 61;
    private const int c_MaxOfflineChecks = 10;
    private const int c_Paid = 1;
    private readonly List<Order> waitCheckOrder = [];
    private bool m_IsOnMap;

    public override void Init()
    {
        Scope.Subscribe<PaymentResultEventArgs>(args =>
        {
            if (waitCheckOrder.Find(order => order.Info.orderId == args.OrderId) is { } order)
            {
                OnResult(order, args.Failure);
            }
        });
        // Waiting orders are delivered only on a map, because the goods may need room there.
        Scope.Subscribe<MapLoadingStatusEventArgs>(args =>
        {
            if (args.IsLoadingComplete && !m_IsOnMap)
            {
                m_IsOnMap = true;
                waitCheckOrder.ToList().ForEach(AskForDelivery);
            }
        });
    }

    public void Initialization(Action onComplete) => onComplete();

    /// <summary>Sells a product.</summary>
    /// <param name="onBought">Called with true before the goods arrive, or false if the payment was never confirmed. Not called if the
    /// player cancels.</param>
    /// <param name="onRewarded">Called with true when the player has seen the goods.</param>
    public void C_PACK_CREATE_ORDER(int productId, Action<bool>? onBought = null, Action<bool>? onRewarded = null)
    {
        if (waitCheckOrder.Exists(order => order.ProductId == productId))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/OrderOnItsWay"));
            return;
        }

        var info = new OrderPayInfo(new OrderCreateInfo(productId, PaySource.Pay) { channel = EPAYMENT_CHANNEL.Android });
        var order = new Order(productId, info, onBought, onRewarded);
        waitCheckOrder.Add(order);
        Scope.Ask(
            new C_PACK_CREATE_ORDER { ProductId = productId, PayType = 1 },
            (S_PACK_CREATE_ORDER reply) => Pay(order, reply),
            () => waitCheckOrder.Remove(order)
        );
    }

    /// <summary>Asks for orders that were paid but never delivered.</summary>
    public void C_WAIT_DELIVER_ORDER_LIST() =>
        Scope.Ask(
            new C_WAIT_DELIVER_ORDER_LIST(),
            (S_WAIT_DELIVER_ORDER_LIST reply) =>
            {
                // Some of these orders may already be in delivery.
                foreach (
                    var each in reply.WaitDeliverOrderList.Where(each =>
                        !waitCheckOrder.Exists(order => order.Info.orderId == each.OrderId)
                    )
                )
                {
                    var info = new OrderPayInfo(new OrderCreateInfo(each.ProductId, PaySource.SupplyOrder))
                    {
                        orderId = each.OrderId,
                        payAmount = (int)each.Price,
                    };
                    var order = new Order(each.ProductId, info, null, null);
                    waitCheckOrder.Add(order);
                    if (m_IsOnMap)
                    {
                        AskForDelivery(order);
                    }
                }
            }
        );

    /// <summary>For testers: reports all waiting orders as paid. The server still checks whether they are.</summary>
    public void TestDelayPay() => waitCheckOrder.Where(static order => order.Info.orderId != "").ToList().ForEach(AskForDelivery);

    private static void Pay(Order order, S_PACK_CREATE_ORDER reply)
    {
        order.Info.orderId = reply.OrderId;
        order.Info.payAmount = (int)MathF.Ceiling(reply.Price);
        var product = GameEntry.ConfigTable.Tables.DTProduct[order.ProductId];
        string server = AccountCtrl.GetHttpUrl(PackageConfigurationManager.TestServerIndex);
        GameEntry.QuickSDKMgr.Pay(
            new OrderInfo(
                $"{order.ProductId}",
                $"Tumblewick-{Texts.Get(product.KeyName)}",
                product.KeyDesc,
                reply.OrderId,
                $"{server}v1/quick/quickChatMsgPush/{AccountCtrl.Instance.gameId}",
                product.Count,
                reply.Price
            )
        );
    }

    private void OnResult(Order order, string failure)
    {
        if (failure == "")
        {
            AskForDelivery(order);
            return;
        }

        // The server may know of the payment all the same, if only its answer was lost.
        AskStatus(
            order,
            () =>
            {
                waitCheckOrder.Remove(order);
                ThinkingAnalyticsMgr.PayResult_Fail("", failure);
                if (failure != QuickSDKMgr.Cancelled)
                {
                    TipsForm.ShowMessage(Texts.Get("Tips/NotPaid"));
                }
            },
            () =>
            {
                if (Request.IsRefused)
                {
                    waitCheckOrder.Remove(order);
                }
                else
                {
                    // Nobody knows yet.
                    Scope.Delay(1, () => OnResult(order, failure));
                }
            }
        );
    }

    private void AskForDelivery(Order order) =>
        Scope.Ask(
            new C_PACK_ORDER_DELIVER { OrderId = order.Info.orderId, IsFree = true },
            (S_PACK_ORDER_DELIVER reply) => OnDelivered(order, reply),
            () => CheckLater(order)
        );

    private void AskStatus(Order order, Action onUnpaid, Action onFailed) =>
        Scope.Ask(
            new C_PACK_GET_ORDER_PAY_STATUS { OrderId = order.Info.orderId },
            (S_PACK_GET_ORDER_PAY_STATUS reply) =>
            {
                if (reply.PayStatus == c_Paid)
                {
                    AskForDelivery(order);
                }
                else
                {
                    onUnpaid();
                }
            },
            onFailed
        );

    // The payment may take longer than the channel says, and the connection may break meanwhile, so the server is asked again.
    private void CheckLater(Order order) =>
        Scope.Delay(
            1,
            () =>
            {
                if (!waitCheckOrder.Contains(order))
                {
                    return;
                }

                bool isConnected = GameEntry.WebSocket.IsConnected;
                if (isConnected)
                {
                    order.Checks++;
                }
                else
                {
                    order.OfflineChecks++;
                }

                if (order.Checks > c_MaxChecks || order.OfflineChecks > c_MaxOfflineChecks)
                {
                    OrderFailHandle(order, isConnected ? "Fail-WebSocket Fail-OverTime" : "Fail-WebSocket Connect-OverTime");
                }
                else if (isConnected)
                {
                    AskStatus(order, () => CheckLater(order), () => CheckLater(order));
                }
                else
                {
                    CheckLater(order);
                }
            }
        );

    // If the order is paid after all, it is delivered after the next login.
    private void OrderFailHandle(Order order, string failure)
    {
        waitCheckOrder.Remove(order);
        if (GameEntry.WebSocket.IsConnected)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NotPaid"));
        }

        order.OnBought?.Invoke(false);
        order.OnRewarded?.Invoke(false);
        GameEntry.Event.Fire(this, PaymentFailEventArgs.Create(order.ProductId));
        ThinkingAnalyticsMgr.PayResult("", order.Info, failure);
    }

    private void OnDelivered(Order order, S_PACK_ORDER_DELIVER reply)
    {
        // The delivery may have been requested twice.
        if (!waitCheckOrder.Remove(order))
        {
            return;
        }

        var info = order.Info;
        string reason = info.orderCreateInfo.source.ToString();
        GravityEngineManager.Pay(info.payAmount * 100, info.orderId, reason);
        GravityMainThread.RequestPay(info.payAmount * 100, info.orderId, reason);
        GameEntry.AttributionBridge.ReportPurchaseAttribution("wechat_pay", info.payAmount, info.orderId);
        ThinkingAnalyticsMgr.PayResult("", info, "Succss");
        order.OnBought?.Invoke(true);
        // With any other status, the first answer was lost with the connection, and the player's data already came with the new connection.
        if (reply.DeliverStatus == ShopRules.Delivered)
        {
            UserDataManager.Instance.AddPayment(info.payAmount);
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, UIExtension.GetSceneStart());
        }

        RewardInfoManager.Show(reply.Resource, () => order.OnRewarded?.Invoke(true));
        GameEntry.Event.Fire(this, PaymentSuccessResourceEventArgs.Create(reply));
    }

    private sealed record Order(int ProductId, OrderPayInfo Info, Action<bool>? OnBought, Action<bool>? OnRewarded)
    {
        public int Checks { get; set; }
        public int OfflineChecks { get; set; }
    }
}
