/*
 * Runs a market whose currency drops from the player's deeds and buys wares and treasures. The
 * RowId of the run selects the week with its shop, treasures and sources, while currency, packs
 * and daily limit are the same for all weeks. DropCurrency reacts to deeds, Describe reports the
 * state, and the two Exchange methods sell. All of them make sure that the event is on before they
 * read Week, which can't be read without a run. Purchases and the amount found today are kept in
 * the player's data.
 */
using Activity;

namespace Vantry.Server;

/// <summary>The weekly market. Its currency is found while working, and pays for nearly everything there.</summary>
internal sealed class WeeklyMarket : Event<WeeklyMarketData>
{
    /// <summary>
    /// A source's Chance is a whole percentage.
    /// </summary>
    private const int c_Percent = 100;

    public WeeklyMarket()
        : base(GameFunctionType.WeeklyNormalActivity)
    {
        OnQuery<C_ACTIVITY_WEEK_NORMAL_INFO, S_ACTIVITY_WEEK_NORMAL_INFO>((player, _) => Describe(player));
        OnCommand<C_ACTIVITY_WEEK_NORMAL_SHOP_BUY, S_ACTIVITY_WEEK_NORMAL_SHOP_BUY>(Exchange);
        OnCommand<C_ACTIVITY_WEEK_NORMAL_GREAT, S_ACTIVITY_WEEK_NORMAL_GREAT>(Exchange);
        AddProducts(ProductType.WeeklyActivityPack, (player, product) => IsOn(player) && Settings.Packs.Contains(product.ID));
        OnDeed(DropCurrency);
    }

    private static WeeklyMarketFile Settings => World.Rows<WeeklyMarketFile>()[0];

    /// <summary>
    /// Throws if there is no run, or no week with its ID, so call RequireData or check IsOn first.
    /// </summary>
    private MarketWeek Week => Settings.Weeks.First(week => week.ID == Run!.RowId);

    private S_ACTIVITY_WEEK_NORMAL_INFO Describe(Player player)
    {
        // When the event isn't on, only these times are sent, as 0 if there is no run for the
        // player.
        var info = new S_ACTIVITY_WEEK_NORMAL_INFO { StartTime = RunFor(player)?.Start ?? 0, EndTime = RunFor(player)?.End ?? 0 };
        if (!IsOn(player))
        {
            return info;
        }

        var week = Week;
        var data = RequireData(player);
        info.ActivityId = week.Scene;
        info.UIType = week.Skin;
        info.Text = player.Text(week.Text);
        info.Currency = Settings.Currency;
        info.CurrencyEffects = Settings.Effect;
        info.PackList.AddRange(
            Settings.Packs.Select(id => new WEEK_NORMAL_PACK_LIST
            {
                PackId = id,
                BuyCount = Purchases.ShownCountOf(player, World.Tables.DTProduct[id]),
            })
        );
        info.ShopList.AddRange(Exchanges.Describe(player, week.Shop, data.Bought));
        // IndexId is the position in Great plus 1, and Exchange stores that same number in
        // Treasures. Changing the order of the list during a run would make stored numbers point
        // to other treasures.
        info.GreatRewardList.AddRange(
            week.Great.Select(
                (treasure, i) =>
                    new ACTIVITY_WEEK_NORMAL_GREAT
                    {
                        IndexId = i + 1,
                        ConfigId = RewardText.Format(treasure.Things.Select(static thing => (thing.ID, thing.Count))),
                        NeedQuantity = treasure.Price,
                        IsBuy = IsTaken(player, data, i + 1, treasure),
                    }
            )
        );
        info.SourceList.AddRange(
            week.Sources.Select(static source => new ACTIVITY_WEEK_NORMAL_SOCURE
            {
                Condition = (int)source.Condition,
                Category = (int)source.Category,
                Prob = source.Chance,
                Quantity = source.Count,
            })
        );
        return info;
    }

    /// <summary>
    /// A treasure also counts as taken if the player has all its things from elsewhere. One with
    /// only some of them owned can still be bought.
    /// </summary>
    private static bool IsTaken(Player player, WeeklyMarketData data, int place, MarketTreasure treasure) =>
        data.Treasures.Contains(place) || Purchases.HasAll(player, [.. treasure.Things.Select(static thing => thing.ID)]);

    private S_ACTIVITY_WEEK_NORMAL_SHOP_BUY Exchange(Player player, C_ACTIVITY_WEEK_NORMAL_SHOP_BUY request)
    {
        // This refuses if the event isn't on, and there is no Week then.
        var data = RequireData(player);
        // IndexId 1 is the first ware. An IndexId of 0 or one past the end gives null and is
        // refused.
        var ware = Week.Shop.ElementAtOrDefault(request.IndexId - 1);
        Refused.Unless(ware != null, Refusal.Mismatch, $"The market has no ware {request.IndexId}.");
        return new S_ACTIVITY_WEEK_NORMAL_SHOP_BUY
        {
            IndexId = request.IndexId,
            Quantity = request.Quantity,
            Resource = Exchanges.Sell(player, ware, request.IndexId, request.Quantity, Settings.Currency, data.Bought),
        };
    }

    private S_ACTIVITY_WEEK_NORMAL_GREAT Exchange(Player player, C_ACTIVITY_WEEK_NORMAL_GREAT request)
    {
        var data = RequireData(player);
        var treasure = Week.Great.ElementAtOrDefault(request.IndexId - 1);
        // The null check has to stand first, because IsTaken reads the things of the treasure.
        Refused.Unless(
            treasure != null && !IsTaken(player, data, request.IndexId, treasure),
            Refusal.NotNow,
            $"There is no treasure {request.IndexId}, or the player has it already."
        );
        var reply = new S_ACTIVITY_WEEK_NORMAL_GREAT { IndexId = request.IndexId, Resource = new RESOURCE() };
        // Payment comes before the goods and the record, so if Pay throws, nothing is given and
        // the treasure stays for sale.
        player.Pay(Settings.Currency, treasure!.Price, reply.Resource);
        treasure.Things.ForEach(thing => player.Give(thing.ID, thing.Count, reply.Resource));
        data.Treasures.Add(request.IndexId);
        return reply;
    }

    private void DropCurrency(Player player, Deed deed)
    {
        // Looks through all weeks, not just the current one, because Week can't be read before
        // IsOn is known to be true. Deeds that no source names end here without touching the
        // player's data.
        if (!Settings.Weeks.Exists(week => week.Sources.Exists(source => source.Condition == deed.Kind)) || !IsOn(player))
        {
            return;
        }

        var data = RequireData(player);
        // The daily amount is reset by the first deed of a new day that gets this far, not at
        // midnight.
        if (player.IsDayOver(data.Day))
        {
            data.Day = player.Today;
            data.FoundToday = 0;
        }

        // Each source rolls once for every unit of the deed. Next gives 0 to 99, so a Chance of
        // 100 always hits and 0 never does. For a deed of 10 with a Chance of 30 and a Count of 2,
        // about 3 rolls hit and bring 6. If 48 of a limit of 50 were found already, only 2 of
        // those are given. Range throws for a negative deed.Count.
        int found = Math.Min(
            Settings.DayLimit - data.FoundToday,
            Week.Sources.Where(source => source.Condition == deed.Kind && IsOf(deed.ConfigId, source.Category))
                .Sum(source => source.Count * Enumerable.Range(0, deed.Count).Count(_ => Random.Shared.Next(c_Percent) < source.Chance))
        );
        // The amount is negative if the limit was lowered below what was already found: 40 - 45
        // gives -5. This check keeps that from being taken away from the player.
        if (found > 0)
        {
            data.FoundToday += found;
            var push = new S_ACTIVITY_WEEK_NORMAL_DROP
            {
                Resource = new RESOURCE(),
                Coord = deed.Place,
                Count = found,
            };
            player.Give(Settings.Currency, found, push.Resource);
            player.Pushes.Add(push);
        }
    }

    /// <summary>
    /// None stands for every item. An item that isn't in the table makes the left side null, which
    /// isn't true, so it matches no other category.
    /// </summary>
    private static bool IsOf(int configId, Categories category) =>
        category == Categories.None || World.Tables.DTItemDef.GetOrDefault(configId)?.Categories.Contains(category) == true;
}
