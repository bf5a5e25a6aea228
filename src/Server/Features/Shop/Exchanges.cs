/*
 * Runs stores whose goods are paid for in a currency, and also does the work of event shops. For
 * stores, GetStore and Buy read the store and product tables and count purchases in the player's
 * ExchangesData, where a record holds a count and the period it belongs to. Of decides whether a
 * stored record still applies, CountOf builds on it, and Buy writes a new record. Describe and
 * Sell leave ExchangesData alone: the caller passes the wares and its own counts, and the ids that
 * Describe hands out must be the keys that Sell gets.
 */
using Activity;
using GameExpand;

namespace Vantry.Server;

/// <summary>Stores that take the currency of one feature. Prices are fixed, and the number of each thing is limited for a period.</summary>
internal sealed class Exchanges : Feature
{
    /// <summary>
    /// Sent instead of a time when a store has no run, or no period after which its limits start
    /// again.
    /// </summary>
    private const int c_ForEver = -1;
    /// <summary>
    /// The day number from which periods are counted. With a Time of 7, days 4 to 10 are period 0,
    /// and day 11 begins period 1.
    /// </summary>
    private const int c_FirstMonday = 4;

    public Exchanges()
    {
        OnQuery<C_GET_STORE_SHOP, S_GET_STORE_SHOP>(GetStore);
        OnCommand<C_GET_STORE_SHOP_BUY, S_GET_STORE_SHOP_BUY>(Buy);
    }

    private static S_GET_STORE_SHOP GetStore(Player player, C_GET_STORE_SHOP request) =>
        new()
        {
            Type = request.Type,
            OperationCode = request.OperationCode,
            List =
            {
                World
                    .Tables.DTStoreLabel.DataList.Where(label => label.Type == request.Type && IsOpen(label))
                    .OrderBy(static label => label.Priority)
                    .Select(label => new S_GET_STORE_SHOP_INFO
                    {
                        ShopId = label.ID,
                        StartAt = Draws.RunOf(label)?.Start ?? c_ForEver,
                        EndAt = Draws.RunOf(label)?.End ?? c_ForEver,
                        RefreshAt =
                            label.Time > 0 ? World.StartOf(c_FirstMonday + (PeriodOf(label, World.Today) + 1) * label.Time) : c_ForEver,
                        GoodsList =
                        {
                            World
                                .Tables.DTStoreProduct.DataList.Where(row => row.ShopID == label.ID)
                                .Select(row => new STORE_SHOP_GOODS { GoodsId = row.ID, PurchaseQuantity = CountOf(player, row, label) }),
                        },
                    }),
            },
        };

    private static S_GET_STORE_SHOP_BUY Buy(Player player, C_GET_STORE_SHOP_BUY request)
    {
        // An unknown product gives a null row, and the store is then looked up with id 0. The
        // check below covers both, so neither is used before it is known to exist.
        var row = World.Tables.DTStoreProduct.GetOrDefault(request.GoodsId);
        var label = World.Tables.DTStoreLabel.GetOrDefault(row?.ShopID ?? 0);
        Refused.Unless(row != null && label != null, Refusal.Mismatch, $"No store sells {request.GoodsId}.");
        Refused.Unless(IsOpen(label), Refusal.NotNow, $"The store {label.ID} is closed.");
        Refused.Unless(
            label!.Type is not (StoreId.Club or StoreId.Contest) || Clubs.Of(player) != null,
            Refusal.Condition,
            $"The store {label.ID} is for members of a club."
        );
        // Read before anything is paid or stored, because the limit check and the new record both
        // build on this count.
        int count = CountOf(player, row!, label);
        Refused.Unless(
            Purchases.CanBuy(player, row!.ItemID, request.Quantity, row.Max, count),
            Refusal.NotNow,
            $"The player can't buy {request.Quantity} more of {row.ID}: {count} were bought, and the limit is {row.Max}."
        );
        var reply = new S_GET_STORE_SHOP_BUY
        {
            GoodsId = row.ID,
            Quantity = request.Quantity,
            Resource = new RESOURCE(),
        };
        // The multiplication is checked, so a huge quantity throws an exception instead of
        // wrapping round to a small or negative price. This happens before the purchase is
        // recorded or goods are given.
        player.Pay(row.CostCurrency, checked(row.CostCount * request.Quantity), reply.Resource);
        // Replaces the whole record. Of still sees the old one here, so a record that applies
        // keeps its period, and an outdated one gives way to the current period. With 2 bought and
        // 3 more ordered, the new count is 5.
        player.Get<ExchangesData>().Goods[row.ID] = new ExchangedData
        {
            Count = count + request.Quantity,
            Period = Of(player, row, label).Period,
        };
        player.Give(row.ItemID, request.Quantity, reply.Resource);
        player.ReportDeed(Condition.Buy, row.ID, request.Quantity);
        return reply;
    }

    /// <summary>The wares of an event's shop. Their ids count from 1.</summary>
    /// <param name="bought">How many the player has bought, by these ids.</param>
    public static IEnumerable<ACTIVITY_WEEK_NORMAL_SHOP> Describe(Player player, List<Ware> wares, IReadOnlyDictionary<int, int> bought) =>
        wares.Select(
            (ware, i) =>
                new ACTIVITY_WEEK_NORMAL_SHOP
                {
                    IndexId = i + 1,
                    ConfigId = ware.ConfigID,
                    Quantity = ware.Count,
                    NeedQuantity = ware.Price,
                    Limit = ware.Limit,
                    BuyCount = Purchases.AdjustBoughtCount(player, ware.ConfigID, ware.Limit, bought.GetValueOrDefault(i + 1)),
                }
        );

    /// <summary>Sells something for coins, and counts the purchase.</summary>
    /// <param name="bought">How many the player has bought, by the ids of the wares.</param>
    /// <returns>What has changed.</returns>
    public static RESOURCE Sell(Player player, Ware ware, int id, int count, int coin, IDictionary<int, int> bought)
    {
        // A ware that was never bought has no entry yet and counts as 0.
        int before = bought.TryGetValue(id, out int known) ? known : 0;
        Refused.Unless(
            Purchases.CanBuy(player, ware.ConfigID, count, ware.Limit, before),
            Refusal.NotNow,
            $"The player can't buy {count} more of {ware.ConfigID}: {before} were bought, and the limit is {ware.Limit}."
        );
        var changed = new RESOURCE();
        // Multiplied as long and capped, so the price can't overflow: 50,000 pieces at 50,000 make
        // 2,500,000,000, which is charged as 2,147,483,647.
        player.Pay(coin, (int)Math.Min(int.MaxValue, (long)ware.Price * count), changed);
        player.Give(ware.ConfigID, ware.Count * count, changed);
        // Written to the caller's dictionary, so the caller must pass the one it stores, not a
        // copy.
        bought[id] = before + count;
        return changed;
    }

    /// <summary>
    /// A store without a run is open at any time; one with a run only while that run is on.
    /// </summary>
    private static bool IsOpen(DRStoreLabel label) => Draws.RunOf(label) is null or { IsOn: true };

    // The current period, in which limits count. Periods of some days begin on a Monday.
    private static int PeriodOf(Player player, DRStoreLabel label) =>
        label.Time > 0 ? PeriodOf(label, player.PeriodStart(day => PeriodOf(label, day))) : Draws.RunOf(label)?.Start ?? 0;

    /// <summary>
    /// Divides by the store's Time, so callers must first check that it is above 0.
    /// </summary>
    private static int PeriodOf(DRStoreLabel label, int day) => (day - c_FirstMonday) / label.Time;

    private static int CountOf(Player player, DRStoreProduct row, DRStoreLabel label) =>
        Purchases.AdjustBoughtCount(player, row.ItemID, row.Max, Of(player, row, label).Count);

    /// <summary>
    /// For a store without a run, a record applies only while its period equals the current one:
    /// with a Time of 7, goods bought in period 0 no longer count in period 1. Without a Time the
    /// period stays 0, so the record stays valid. Otherwise the result is a new record with count
    /// 0, which isn't stored until Buy writes one.
    /// </summary>
    private static ExchangedData Of(Player player, DRStoreProduct row, DRStoreLabel label) =>
        player.Get<ExchangesData>().Goods.TryGetValue(row.ID, out var bought)
        && (
            Draws.RunOf(label) is { } run
                ? run.HasStart(bought.Period) || player.IsRunOver(run, bought.Period)
                : bought.Period == PeriodOf(player, label)
        )
            ? bought
            : new ExchangedData { Period = PeriodOf(player, label) };
}
