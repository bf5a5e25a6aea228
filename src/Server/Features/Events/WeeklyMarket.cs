using Activity;

namespace Vantry.Server;

/// <summary>The weekly market. Its currency is found while working, and pays for nearly everything there.</summary>
internal sealed class WeeklyMarket : Event<WeeklyMarketData>
{
    private const int c_Hundred = 100;

    public WeeklyMarket() : base(GameFunctionType.WeeklyNormalActivity)
    {
        Tells<C_ACTIVITY_WEEK_NORMAL_INFO, S_ACTIVITY_WEEK_NORMAL_INFO>((player, _) => Describe(player));
        Answers<C_ACTIVITY_WEEK_NORMAL_SHOP_BUY, S_ACTIVITY_WEEK_NORMAL_SHOP_BUY>(Exchange);
        Answers<C_ACTIVITY_WEEK_NORMAL_GREAT, S_ACTIVITY_WEEK_NORMAL_GREAT>(Exchange);
        Sells(ProductType.WeeklyActivityPack, (player, product) => IsOn(player) && File.Packs.Contains(product.ID));
        Hears(Find);
    }

    private static WeeklyMarketFile File => World.Rows<WeeklyMarketFile>()[0];

    private MarketWeek Week => File.Weeks.First(week => week.ID == Run!.Row);

    private S_ACTIVITY_WEEK_NORMAL_INFO Describe(Player player)
    {
        var info = new S_ACTIVITY_WEEK_NORMAL_INFO { StartTime = RunFor(player)?.Start ?? 0, EndTime = RunFor(player)?.End ?? 0 };
        if (!IsOn(player))
        {
            return info;
        }

        var week = Week;
        var data = Of(player);
        info.ActivityId = week.Scene;
        info.UIType = week.Skin;
        info.Text = player.Say(week.Text);
        info.Currency = File.Currency;
        info.CurrencyEffects = File.Effect;
        info.PackList.AddRange(File.Packs.Select(id => new WEEK_NORMAL_PACK_LIST { PackId = id, BuyCount = Purchases.CountOf(player, World.Tables.DTProduct[id]) }));
        info.ShopList.AddRange(week.Shop.Select((ware, i) => new ACTIVITY_WEEK_NORMAL_SHOP
        {
            IndexId = i + 1, ConfigId = ware.ConfigID, Quantity = ware.Count, NeedQuantity = ware.Price, Limit = ware.Limit,
            BuyCount = Purchases.BoughtOf(player, ware.ConfigID, ware.Limit, data.Bought.GetValueOrDefault(i + 1))
        }));
        info.GreatRewardList.AddRange(week.Great.Select((treasure, i) => new ACTIVITY_WEEK_NORMAL_GREAT
        {
            IndexId = i + 1, ConfigId = RewardText.Of(treasure.Things.Select(static thing => (thing.ID, thing.Count))), NeedQuantity = treasure.Price,
            IsBuy = IsTaken(player, data, i + 1, treasure)
        }));
        info.SourceList.AddRange(week.Sources.Select(static source => new ACTIVITY_WEEK_NORMAL_SOCURE
        {
            Condition = (int)source.Condition, Category = (int)source.Category, Prob = source.Chance, Quantity = source.Count
        }));
        return info;
    }

    private static bool IsTaken(Player player, WeeklyMarketData data, int place, MarketTreasure treasure) =>
        data.Treasures.Contains(place) || Purchases.HasAll(player, [.. treasure.Things.Select(static thing => thing.ID)]);

    private S_ACTIVITY_WEEK_NORMAL_SHOP_BUY Exchange(Player player, C_ACTIVITY_WEEK_NORMAL_SHOP_BUY request)
    {
        // It refuses where the market isn't open, so it comes before the week.
        var data = Of(player);
        var ware = Week.Shop.ElementAtOrDefault(request.IndexId - 1);
        Refused.Unless(ware != null, Refusal.Mismatch, $"The market has no ware {request.IndexId}.");
        return new S_ACTIVITY_WEEK_NORMAL_SHOP_BUY
        {
            IndexId = request.IndexId, Quantity = request.Quantity,
            Resource = Exchanges.Sell(player, ware, request.IndexId, request.Quantity, File.Currency, data.Bought)
        };
    }

    private S_ACTIVITY_WEEK_NORMAL_GREAT Exchange(Player player, C_ACTIVITY_WEEK_NORMAL_GREAT request)
    {
        var data = Of(player);
        var treasure = Week.Great.ElementAtOrDefault(request.IndexId - 1);
        Refused.Unless(treasure != null && !IsTaken(player, data, request.IndexId, treasure), Refusal.NotNow, $"{request.IndexId} is gone.");
        var reply = new S_ACTIVITY_WEEK_NORMAL_GREAT { IndexId = request.IndexId, Resource = new RESOURCE() };
        player.Pay(File.Currency, treasure!.Price, reply.Resource);
        treasure.Things.ForEach(thing => player.Give(thing.ID, thing.Count, reply.Resource));
        data.Treasures.Add(request.IndexId);
        return reply;
    }

    private void Find(Player player, Deed deed)
    {
        if (!File.Weeks.Exists(week => week.Sources.Exists(source => source.Condition == deed.Kind)) || !IsOn(player))
        {
            return;
        }

        var data = Of(player);
        if (player.IsOver(data.Day))
        {
            data.Day = player.Today;
            data.FoundToday = 0;
        }

        int found = Math.Min(File.DayLimit - data.FoundToday, Week.Sources.Where(source => source.Condition == deed.Kind && IsOf(deed.ConfigId, source.Category))
            .Sum(source => source.Count * Enumerable.Range(0, deed.Count).Count(_ => Random.Shared.Next(c_Hundred) < source.Chance)));
        if (found > 0)
        {
            data.FoundToday += found;
            var push = new S_ACTIVITY_WEEK_NORMAL_DROP { Resource = new RESOURCE(), Coord = deed.Place, Count = found };
            player.Give(File.Currency, found, push.Resource);
            player.Pushes.Add(push);
        }
    }

    private static bool IsOf(int configId, Categories category) =>
        category == Categories.None || World.Tables.DTItemDef.GetOrDefault(configId)?.Categories.Contains(category) == true;
}
