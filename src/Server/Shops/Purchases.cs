using Pack;

namespace Vantry.Server;

/// <summary>Whatever is bought in any shop: offered, counted, paid and delivered in one way.</summary>
internal sealed class Purchases : Feature
{
    private const int c_MostAtOnce = 1000;

    public Purchases() => Answers<C_PRODUCT_BUY, S_PRODUCT_BUY>(static (player, request) =>
    {
        var reply = new S_PRODUCT_BUY { ShopType = request.ShopType, ProductId = request.ProductId, Resource = new RESOURCE() };
        reply.BuyCount = Buy(player, request.ProductId, request.Quantity, reply.Resource);
        return reply;
    });

    /// <summary>The product, if the player may buy so many more; otherwise a refusal.</summary>
    public static DRProduct Offer(Player player, int productId, int count = 1)
    {
        var product = World.Tables.DTProduct.GetOrDefault(productId);
        Refused.Unless(product != null && count is > 0 and <= c_MostAtOnce && ShopOf(product.Type)?.IsOffered(player, product) != false, Refused.NotNow, $"Nobody sells {productId}.");
        Refused.Unless(IsLeft(player, product, count), Refused.NotNow, $"There is no more of {productId}.");
        return product;
    }

    /// <summary>Sells for anything but money, and answers how many the player has bought now.</summary>
    public static int Buy(Player player, int productId, int count, RESOURCE resource)
    {
        var product = Offer(player, productId, count);
        Refused.Unless(product.PurchaseType != PurchaseType.YuanType || product.Count < 1, Refused.Mismatch, $"{product.ID} is sold for money.");
        if (product.Count > 0)
        {
            player.Pay(product.CurrencyType, checked(product.Count * count), resource);
        }
        else
        {
            Refused.Unless(count == 1, Refused.Mismatch, "An advert pays for one.");
            Adverts.Use(player);
        }
        return Deliver(player, product, count, resource);
    }

    /// <summary>It is paid: counts it, gives what it holds, and lets its shop do the rest.</summary>
    public static int Deliver(Player player, DRProduct product, int count, RESOURCE resource)
    {
        int all = CountOf(player, product) + count;
        player.Of<OrdersData>().Bought[product.ID] = new BoughtData { Count = all, LastAt = World.Now };
        for (int i = 0; i < count; i++)
        {
            product.ItemReward.ForEach(reward => player.Give(reward, 1, resource));
            ShopOf(product.Type)?.Delivered?.Invoke(player, product, resource);
        }
        player.Did(Condition.Buy, product.ID, count);
        return all;
    }

    /// <summary>Whether the player may still have so many.</summary>
    public static bool IsLeft(Player player, DRProduct product, int count) => product.BuyLimit == 0 || (long)CountOf(player, product) + count <= product.BuyLimit;

    /// <summary>How often the player has bought it in the time for which it is limited.</summary>
    public static int CountOf(Player player, DRProduct product) =>
        player.Of<OrdersData>().Bought.TryGetValue(product.ID, out var bought) && PeriodOf(product, bought.LastAt) == PeriodOf(product, World.Now)
            ? bought.Count : 0;

    private static DateTime PeriodOf(DRProduct product, int time)
    {
        var day = World.DayOf(time);
        return product.LimitType switch
        {
            PurchaseLimitType.DayPurchase => day,
            PurchaseLimitType.WeekPurchase => day.AddDays(-((int)day.DayOfWeek + 6) % 7),
            PurchaseLimitType.MonthPurchase => day.AddDays(1 - day.Day),
            _ => default
        };
    }
}
