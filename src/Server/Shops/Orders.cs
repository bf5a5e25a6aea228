using Pack;

namespace Vantry.Server;

/// <summary>Purchases for money: ordered, paid elsewhere, and delivered once.</summary>
internal sealed class Orders : Feature
{
    private const int c_MostOpen = 20;

    // Has no words: the client asks again by itself.
    private const int c_NotPaidYet = 1202100;

    public Orders()
    {
        Describes(static (player, info) => info.RechargeSum = player.Of<OrdersData>().Sum);
        Answers<C_PACK_CREATE_ORDER, S_PACK_CREATE_ORDER>(Create);
        Answers<C_PACK_ORDER_DELIVER, S_PACK_ORDER_DELIVER>(Deliver);
        Answers<C_PACK_GET_ORDER_PAY_STATUS, S_PACK_GET_ORDER_PAY_STATUS>(static (player, request) => new S_PACK_GET_ORDER_PAY_STATUS
        {
            OrderId = request.OrderId, PayStatus = Find(player, request.OrderId) is { IsPaid: true } ? 1 : 0
        });
        Answers<C_WAIT_DELIVER_ORDER_LIST, S_WAIT_DELIVER_ORDER_LIST>(static (player, _) => new S_WAIT_DELIVER_ORDER_LIST
        {
            WaitDeliverOrderList =
            {
                player.Of<OrdersData>().Open.Where(static order => order.IsPaid)
                    .Select(static order => new WAIT_DELIVER_ORDER_LIST { OrderId = order.Id, ProductId = order.ProductId, Price = order.Price })
            }
        });
    }

    /// <summary>An order begins with its buyer; 0 when it can't be one.</summary>
    public static int BuyerOf(string orderId) => int.TryParse(orderId.Split('-')[0], CultureInfo.InvariantCulture, out int id) ? id : 0;

    /// <summary>The money has come. False when nobody owes it.</summary>
    public static bool Pay(Player player, string orderId, float amount)
    {
        if (Find(player, orderId) is not { } order || order.Price != amount)
        {
            return false;
        }
        // Of several orders for the last one only the first is paid.
        if (order.IsPaid || !Purchases.IsLeft(player, World.Tables.DTProduct[order.ProductId], PaidOf(player, order.ProductId) + 1))
        {
            return order.IsPaid;
        }
        return order.IsPaid = true;
    }

    private static S_PACK_CREATE_ORDER Create(Player player, C_PACK_CREATE_ORDER request)
    {
        var product = Purchases.Offer(player, request.ProductId, PaidOf(player, request.ProductId) + 1);
        Refused.Unless(product is { PurchaseType: PurchaseType.YuanType, Count: > 0 }, Refused.Mismatch, $"{request.ProductId} isn't sold for money.");
        var open = player.Of<OrdersData>().Open;
        // Whoever doesn't pay leaves his orders behind.
        if (open.Count >= c_MostOpen && open.FirstOrDefault(static order => !order.IsPaid) is { } oldest)
        {
            open.Remove(oldest);
        }
        var order = new OrderData { Id = $"{player.UserId}-{player.NewId()}", ProductId = product.ID, Price = ShopOf(product.Type)?.Price?.Invoke(player, product) ?? product.Count };
        open.Add(order);
        return new S_PACK_CREATE_ORDER { OrderId = order.Id, ProductId = order.ProductId, Price = order.Price };
    }

    private static S_PACK_ORDER_DELIVER Deliver(Player player, C_PACK_ORDER_DELIVER request)
    {
        var order = Find(player, request.OrderId);
        Refused.Unless(order is { IsPaid: true }, c_NotPaidYet, $"Nothing was paid for the order '{request.OrderId}'.");
        var (data, product) = (player.Of<OrdersData>(), World.Tables.DTProduct[order!.ProductId]);
        data.Open.Remove(order);
        data.Sum += (int)MathF.Ceiling(order.Price);
        var reply = new S_PACK_ORDER_DELIVER
        {
            OrderId = order.Id, ProductId = product.ID, PayStatus = 1, DeliverStatus = 1, Resource = new RESOURCE()
        };
        reply.BuyCount = Purchases.Deliver(player, product, 1, reply.Resource);
        return reply;
    }

    // Paid, and on its way.
    private static int PaidOf(Player player, int productId) => player.Of<OrdersData>().Open.Count(order => order.IsPaid && order.ProductId == productId);

    private static OrderData? Find(Player player, string orderId) => player.Of<OrdersData>().Open.FirstOrDefault(order => order.Id == orderId);
}
