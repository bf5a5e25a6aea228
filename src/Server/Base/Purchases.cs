using Pack;

namespace Vantry.Server;

/// <summary>Purchases in all shops: checks, limits, prices and delivery.</summary>
internal sealed class Purchases : Feature
{
    public Purchases()
    {
        OnCommand<C_PRODUCT_BUY, S_PRODUCT_BUY>(
            static (player, request) =>
            {
                var reply = new S_PRODUCT_BUY
                {
                    ShopType = request.ShopType,
                    ProductId = request.ProductId,
                    Resource = new RESOURCE(),
                };
                reply.BuyCount = Buy(player, request.ProductId, request.Quantity, reply.Resource);
                return reply;
            }
        );
        // A purchase that was made while the clock was far ahead counts only for the current offer. Its future date would make it count for all offers until
        // then.
        Schedule(
            static player => FutureDated(player).Any() ? 1 : 0,
            static player => FutureDated(player).ToList().ForEach(static bought => bought.LastAt = World.Now)
        );
    }

    /// <summary>Whether the player may buy this number of a product now.</summary>
    public static bool IsOffered(Player player, DRProduct? product, int count = 1) =>
        product != null
        && count > 0
        && count <= ShopRules.PurchasesLeft(product.LimitType, product.BuyLimit, CountOf(player, product))
        && !HasAll(player, product)
        && OffersOf(product).Any(shop => shop.IsOffered(player, product));

    /// <summary>The product, if the player may buy this number of it now. Refuses otherwise.</summary>
    public static DRProduct RequireOffered(Player player, int productId, int count = 1)
    {
        var product = World.Tables.DTProduct.GetOrDefault(productId);
        Refused.Unless(
            IsOffered(player, product, count),
            Refusal.NotNow,
            $"{count} of product {productId} aren't offered to the player now."
        );
        return product!;
    }

    /// <summary>Sells a product that doesn't cost money. Returns how many the player has bought in the current period.</summary>
    public static int Buy(Player player, int productId, int count, RESOURCE resource)
    {
        var product = RequireOffered(player, productId, count);
        Refused.Unless(!IsForMoney(product), Refusal.Mismatch, $"{product.ID} is sold for money.");
        if (product.Count > 0)
        {
            player.Pay(product.CurrencyType, (int)Math.Min(int.MaxValue, (long)PriceOf(player, product) * count), resource);
        }
        else
        {
            Refused.Unless(count == 1, Refusal.Mismatch, $"An advert pays for one product, not for {count}.");
            Adverts.ConsumeView(player);
        }

        return Deliver(player, product, count, resource);
    }

    /// <summary>Delivers a paid product: counts it, gives its things, and lets the shop do the rest. Returns how many were bought in the period.</summary>
    public static int Deliver(Player player, DRProduct product, int count, RESOURCE resource)
    {
        int all = CountOf(player, product) + count;
        var bought = player.Get<OrdersData>().Bought;
        bought[product.ID] = new BoughtData
        {
            Count = all,
            LastAt = Math.Max(World.Now, bought.GetValueOrDefault(product.ID)?.LastAt ?? 0),
            Day = player.PeriodStart(day => PeriodOf(product, day)),
        };
        for (int i = 0; i < count; i++)
        {
            product.ItemReward.ForEach(reward => player.Give(reward, 1, resource));
            foreach (var shop in OffersOf(product))
            {
                shop.Delivered?.Invoke(player, product, resource);
            }
        }

        player.ReportDeed(Condition.Buy, product.ID, count);
        player.ReportDeed(Condition.Pay, product.ID, IsForMoney(product) ? count : 0);
        return all;
    }

    public static bool IsForMoney(DRProduct product) => product is { PurchaseType: PurchaseType.YuanType, Count: > 0 };

    public static float PriceOf(Player player, DRProduct product) =>
        OffersOf(product).Select(static shop => shop.Price).FirstOrDefault(static price => price != null)?.Invoke(player, product)
        ?? product.Count;

    /// <summary>How many the player has bought in the current period of the product's limit.</summary>
    public static int CountOf(Player player, DRProduct product) =>
        player.Get<OrdersData>().Bought.TryGetValue(product.ID, out var bought)
        && PeriodOf(product, bought.Day) == PeriodOf(product, player.PeriodStart(day => PeriodOf(product, day)))
        && OffersOf(product).All(shop => shop.Since == null || shop.Since(player, product) <= bought.LastAt)
            ? bought.Count
            : 0;

    /// <summary>
    /// How many are shown as bought, wherever a product is listed. If the player has its clothes and the like for good, it is sold out, wherever they came from.
    /// </summary>
    public static int ShownCountOf(Player player, DRProduct product) =>
        HasAll(player, product) ? Math.Max(product.BuyLimit, CountOf(player, product)) : CountOf(player, product);

    /// <summary>A product as all lists of products describe it.</summary>
    public static PRODUCT Describe(Player player, DRProduct product) =>
        new()
        {
            ProductId = product.ID,
            Price = PriceOf(player, product),
            LimitType = (int)product.LimitType,
            LimitCount = product.BuyLimit,
            BuyCount = ShownCountOf(player, product),
            PurchaseType = (int)product.PurchaseType,
            CurrencyType = product.CurrencyType,
            ItemReward = { product.ItemReward },
        };

    /// <summary>Whether the player has all of these clothes, stickers, titles and frames for good, and so can't buy them again.</summary>
    public static bool HasAll(Player player, params IReadOnlyCollection<int> things) =>
        things.Count > 0
        && things.All(id =>
            player.Data.Emojis.Contains(id)
            || Wardrobe.Collected(player.Get<WardrobeData>()).Contains(id)
            || player.Data.Personalities.Any(mark => mark.PersonalityId == id && mark.ExpirationTime == 0)
        );

    /// <summary>
    /// How many of a thing count as bought, for shops that count purchases themselves. What the player has for good is sold out, wherever it came from.
    /// </summary>
    public static int AdjustBoughtCount(Player player, int thing, int limit, int bought) =>
        HasAll(player, thing) ? Math.Max(1, limit) : bought;

    /// <summary>Whether the player may buy this number of a thing. For shops that count purchases themselves.</summary>
    public static bool CanBuy(Player player, int thing, int count, int limit, int bought) =>
        count > 0 && count <= ShopRules.PurchasesLeft(limit, bought) && !HasAll(player, thing);

    // A pack that contains clothes is sold out once the player has them, whatever else it contains.
    private static bool HasAll(Player player, DRProduct product)
    {
        int[] things =
        [
            .. product
                .ItemReward.Select(World.Tables.DTRewardGroup.GetOrDefault)
                .OfType<DRRewardGroup>()
                .SelectMany(static group => group.RewardList)
                .SelectMany(static draw => draw)
                .Select(static thing => thing.ID),
        ];
        int[] clothes =
        [
            .. things.Where(static id =>
                World.Tables.GetConfigIdType(id) is ConfigIdType.ClothItemId or ConfigIdType.ClothSuitId or ConfigIdType.ElfClothId
            ),
        ];
        return HasAll(player, clothes.Length > 0 ? clothes : things);
    }

    private static IEnumerable<BoughtData> FutureDated(Player player) =>
        player.Get<OrdersData>().Bought.Values.Where(bought => bought.LastAt > World.Now && World.DayOf(bought.LastAt) > player.Today);

    // The first day of the period.
    private static int PeriodOf(DRProduct product, int day) =>
        product.LimitType switch
        {
            PurchaseLimitType.DayPurchase => day,
            PurchaseLimitType.WeekPurchase => World.MondayOf(day),
            PurchaseLimitType.MonthPurchase => day + 1 - World.DateOf(day).Day,
            _ => 0,
        };
}
