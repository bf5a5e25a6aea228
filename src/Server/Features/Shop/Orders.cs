using Pack;

namespace Vantry.Server;

/// <summary>Purchases for money: they are ordered, paid at the payment service, and delivered once.</summary>
internal sealed class Orders : Feature
{
    private const int c_MaxOrders = 20;

    public Orders()
    {
        OnLogin(static (player, info) => info.RechargeSum = player.Get<OrdersData>().Sum);
        OnCommand<C_PACK_CREATE_ORDER, S_PACK_CREATE_ORDER>(Create);
        OnCommand<C_PACK_ORDER_DELIVER, S_PACK_ORDER_DELIVER>(Deliver);
        OnQuery<C_PACK_GET_ORDER_PAY_STATUS, S_PACK_GET_ORDER_PAY_STATUS>(
            static (player, request) =>
                new S_PACK_GET_ORDER_PAY_STATUS
                {
                    OrderId = request.OrderId,
                    PayStatus = Find(player, request.OrderId) is { IsPaid: true } ? 1 : 0,
                }
        );
        OnQuery<C_WAIT_DELIVER_ORDER_LIST, S_WAIT_DELIVER_ORDER_LIST>(GetPaidOrders);
    }

    private static S_WAIT_DELIVER_ORDER_LIST GetPaidOrders(Player player, C_WAIT_DELIVER_ORDER_LIST _) =>
        new()
        {
            WaitDeliverOrderList =
            {
                player
                    .Get<OrdersData>()
                    .Orders.Where(static order => IsUndelivered(order) && World.Tables.DTProduct.GetOrDefault(order.ProductId) != null)
                    .Select(static order => new WAIT_DELIVER_ORDER_LIST
                    {
                        OrderId = order.Id,
                        ProductId = order.ProductId,
                        Price = order.Price,
                    }),
            },
        };

    /// <summary>The player who made an order: the order's id begins with the player's. 0 if the id isn't valid.</summary>
    public static int BuyerOf(string orderId) => int.TryParse(orderId.Split('-')[0], CultureInfo.InvariantCulture, out int id) ? id : 0;

    /// <summary>Marks an order as paid. Returns false if there is no such order, or the product is sold out: then nobody may be charged.</summary>
    public static bool MarkAsPaid(Player player, string orderId, float amount)
    {
        if (Find(player, orderId) is not { } order || order.Price != amount)
        {
            return false;
        }

        // The payment service repeats its message if it got no answer, so the order may already be marked.
        if (!order.IsPaid)
        {
            // The price has changed if the order was made at the lower price for a first purchase, and another such order was paid since.
            order.IsPaid =
                CanOrder(player, order.ProductId) && order.Price == Purchases.PriceOf(player, World.Tables.DTProduct[order.ProductId]);
        }

        return order.IsPaid;
    }

    /// <summary>How many of a product are paid but not delivered yet.</summary>
    public static int UndeliveredCount(Player player, int productId) =>
        player.Get<OrdersData>().Orders.Count(order => order.ProductId == productId && IsUndelivered(order));

    private static S_PACK_CREATE_ORDER Create(Player player, C_PACK_CREATE_ORDER request)
    {
        var product = World.Tables.DTProduct.GetOrDefault(request.ProductId);
        Refused.Unless(product != null && Purchases.IsForMoney(product), Refusal.Mismatch, $"{request.ProductId} isn't sold for money.");
        Refused.Unless(
            CanOrder(player, request.ProductId),
            Refusal.NotNow,
            $"Product {request.ProductId} isn't offered to the player now."
        );
        var orders = player.Get<OrdersData>().Orders;
        // Many orders are never paid, so old ones are forgotten.
        if (orders.Count >= c_MaxOrders && orders.FirstOrDefault(static order => !IsUndelivered(order)) is { } oldest)
        {
            orders.Remove(oldest);
        }

        var order = new OrderData
        {
            Id = $"{player.UserId}-{player.NewId()}",
            ProductId = product!.ID,
            Price = Purchases.PriceOf(player, product),
        };
        orders.Add(order);
        return new S_PACK_CREATE_ORDER
        {
            OrderId = order.Id,
            ProductId = order.ProductId,
            Price = order.Price,
        };
    }

    private static S_PACK_ORDER_DELIVER Deliver(Player player, C_PACK_ORDER_DELIVER request)
    {
        var order = Find(player, request.OrderId);
        Refused.Unless(order is { IsPaid: true }, Refusal.NotPaidYet, $"Nothing was paid for the order '{request.OrderId}'.");
        if (!order!.Delivery.IsEmpty)
        {
            var before = S_PACK_ORDER_DELIVER.Parser.ParseFrom(order.Delivery);
            before.DeliverStatus = ShopRules.DeliveredBefore;
            return before;
        }

        var product = World.Tables.DTProduct.GetOrDefault(order.ProductId);
        Refused.Unless(product != null, Refusal.NotPaidYet, $"There is no {order.ProductId} in this version.");
        player.Get<OrdersData>().Sum += (int)MathF.Ceiling(order.Price);
        var reply = new S_PACK_ORDER_DELIVER
        {
            OrderId = order.Id,
            ProductId = order.ProductId,
            PayStatus = 1,
            DeliverStatus = ShopRules.Delivered,
            Resource = new RESOURCE(),
        };
        reply.BuyCount = Purchases.Deliver(player, product!, 1, reply.Resource);
        order.Delivery = reply.ToByteString();
        return reply;
    }

    // Products that are paid but not delivered yet count as bought.
    private static bool CanOrder(Player player, int productId) =>
        Purchases.IsOffered(player, World.Tables.DTProduct.GetOrDefault(productId), 1 + UndeliveredCount(player, productId));

    private static bool IsUndelivered(OrderData order) => order.IsPaid && order.Delivery.IsEmpty;

    private static OrderData? Find(Player player, string orderId) =>
        player.Get<OrdersData>().Orders.FirstOrDefault(order => order.Id == orderId);
}
