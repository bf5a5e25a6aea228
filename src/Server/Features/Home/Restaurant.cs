/*
 * Keeps one order per table in RestaurantData, under the number of the table. RefreshOrder fills
 * an empty table or sends its guest away, while Serve takes the goods, pays the player and puts
 * the next guest's order in the same place. Both get the new order from CreateOrder, which picks a
 * guest, draws goods with OrderGenerator and sets the price. An order without RestaurantInfo has
 * its guest at the table at once; otherwise the guest is on the way until the wait is over.
 * Figures of the day and waiting times must be read through Of, which brings them up to date.
 */
using Home;
using HomeBuild;

namespace Vantry.Server;

/// <summary>Guests at the tables of the restaurant.</summary>
internal sealed class Restaurant : Facility
{
    /// <summary>
    /// Guests pay this many times the warehouse price, before the random part and the bonus of the
    /// house.
    /// </summary>
    private const float c_ProfitFactor = 1.3f;

    public Restaurant()
        : base(BuildType.Restaurant)
    {
        OnCommand<C_HOME_RESTAURANT_ORDER_REFRESH, S_HOME_RESTAURANT_ORDER_REFRESH>(RefreshOrder);
        OnCommand<C_HOME_RESTAURANT_ORDER_REWARD, S_HOME_RESTAURANT_ORDER_REWARD>(Serve);
        OnCommand<C_HOME_RESTAURANT_DAILY_REWARD, S_HOME_RESTAURANT_DAILY_REWARD>(ClaimDailyRewards);
        // Served is the total of all days and isn't reset, so it can be read here without going
        // through Of.
        Conditions.AddMeasure(Condition.Order, static (player, _) => player.Get<RestaurantData>().Served);
    }

    /// <summary>What was served so far. The figures of the day are reset at midnight.</summary>
    public static RestaurantData Of(Player player)
    {
        // The reset happens at the first access on a new day, not by a timer. Orders at the tables
        // and the total in Served are kept.
        var data = player.Get<RestaurantData>();
        if (player.IsDayOver(data.Day))
        {
            data.Day = player.Today;
            data.ServedToday = 0;
            data.Rewarded.Clear();
        }

        CapTimesAtNow(data.Orders.Values);
        return data;
    }

    /// <summary>After the clock was set back, guests count as on their way since now at the latest.</summary>
    public static void CapTimesAtNow(IEnumerable<RESTAURANT_ORDER_INFO> orders)
    {
        // OfType skips orders without a wait, whose guests are there already.
        foreach (var wait in orders.Select(static order => order.RestaurantInfo).OfType<RESTAURANT_REFRESH_INFO>())
        {
            wait.RefreshTime = World.CapAtNow(wait.RefreshTime);
        }
    }

    /// <summary>What guests pay for goods of this value.</summary>
    public static int PriceOf(House house, int goods)
    {
        var range = World.Tables.DTGlobalConstant.Data.RestaurantsOrderPriceFloat;
        // The random part lies between the two ends of the range. Goods worth 75, a drawn factor
        // of 1 and a bonus share of 0.1 give 1.3 * 75 * 1.1 = 107.25, rounded up to 108.
        return (int)
            MathF.Ceiling(
                c_ProfitFactor
                    * goods
                    * float.Lerp(range[0], range[1], Random.Shared.NextSingle())
                    * (1 + house.ShareOf(AttrType.RestaurantCopperCoin))
            );
    }

    /// <summary>A random guest who isn't at another table, nor works in the restaurant.</summary>
    public static DRElfConfig PickGuest(Player player, IEnumerable<int> others)
    {
        // Guests are compared by KeyChain, not by the ID of their configuration, so two
        // configurations with the same KeyChain count as the same guest. A missing worker or an
        // unknown ID adds a 0.
        HashSet<int> here =
        [
            House.Find(player, HouseId.Restaurant)?.Worker?.KeyChain ?? 0,
            .. others.Select(static id => World.Tables.DTElfConfig.GetOrDefault(id)?.KeyChain ?? 0),
        ];
        // Only guests with dialogs qualify, because CreateOrder draws the number of a dialog for
        // them. A guest without any configuration is dropped by OfType.
        DRElfConfig[] guests =
        [
            .. World
                .Tables.DTElfIntro.DataList.Where(row => row.OrderDialog.Count > 0 && !here.Contains(row.ID))
                .Select(static row => World.Tables.DTElfConfig.DataList.Find(elf => elf.KeyChain == row.ID))
                .OfType<DRElfConfig>(),
        ];
        // At least one guest has to be left over, since an empty array has nothing to pick.
        return guests[Random.Shared.Next(guests.Length)];
    }

    /// <summary>
    /// Without a wait the guest is there. With a start at 100, a wait of 30 and a tolerance of 2,
    /// the guest is on the way through 127 and counts as there from 128.
    /// </summary>
    public static bool IsGuestOnTheWay(RESTAURANT_ORDER_INFO order) =>
        order.RestaurantInfo is { } wait && wait.RefreshTime + wait.WaitTime > World.Now + World.ClockTolerance;

    public override void Describe(House house, BUILD_INFO info)
    {
        var data = Of(house.Player);
        info.RestaurantInfo = new RESTAURANT_INFO
        {
            BuildItemId = house.Item.ItemId,
            ConfigId = house.Row.BuildID,
            Location = house.Item.Location,
            Level = house.Data.Level,
            ElfId = house.Data.ElfId,
            AllOrderCount = data.Served,
            RestaurantOrderInfo = { data.Orders.Values.OrderBy(static order => order.OrderId) },
            DailyRewardInfo = new RESTAURANT_DAILY_REWARD_INFO { Count = data.ServedToday, Rewarded = { data.Rewarded } },
        };
    }

    // The first guest of a table comes at once. After a guest was sent away, the next one takes some time.
    private static S_HOME_RESTAURANT_ORDER_REFRESH RefreshOrder(Player player, C_HOME_RESTAURANT_ORDER_REFRESH request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId, BuildType.Restaurant);
        Refused.Unless(
            HomeRules.IsSlotOpen(World.Tables, house.Row.BuildID, request.OrderId, house.Level),
            Refusal.Condition,
            $"Table {request.OrderId} isn't open at level {house.Level}."
        );
        var orders = Of(player).Orders;
        bool isTaken = orders.TryGetValue(request.OrderId, out var last);
        Refused.Unless(
            !isTaken || !IsGuestOnTheWay(last!),
            Refusal.NotNow,
            $"The next guest of table {request.OrderId} is still on the way."
        );
        // Goods that the last guest wanted and the player has too few of, so that the next guest
        // asks for something else if possible. If 3 were wanted and 2 are in stock, the item is on
        // the list. An empty table has no last order and gives an empty list.
        var missing = last?.ItemList.Where(item => player.CountOf(item.ItemId) < item.Quantity).Select(static item => item.ItemId) ?? [];
        // Whether the table had an order decides whether the new guest has to travel.
        var order = CreateOrder(house, request.OrderId, isTaken, [.. missing]);
        orders[request.OrderId] = order;
        return new S_HOME_RESTAURANT_ORDER_REFRESH
        {
            BuildItemId = request.BuildItemId,
            OrderId = order.OrderId,
            ItemList = { order.ItemList },
            ElfConfigId = order.ElfConfigId,
            RestaurantOrderReward = order.RestaurantOrderReward,
            OrderNameKey = order.OrderNameKey,
            RestaurantInfo = order.RestaurantInfo,
        };
    }

    private static S_HOME_RESTAURANT_ORDER_REWARD Serve(Player player, C_HOME_RESTAURANT_ORDER_REWARD request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId, BuildType.Restaurant);
        var data = Of(player);
        Refused.Unless(
            data.Orders.TryGetValue(request.OrderId, out var order) && !IsGuestOnTheWay(order!),
            Refusal.NotNow,
            $"Table {request.OrderId} has no guest, or the next one is still on the way."
        );
        var reply = new S_HOME_RESTAURANT_ORDER_REWARD
        {
            BuildItemId = request.BuildItemId,
            OrderId = request.OrderId,
            Resource = new RESOURCE(),
        };
        foreach (var item in order!.ItemList)
        {
            player.Pay(item.ItemId, item.Quantity, reply.Resource);
        }

        // The reduction goes by the guests served before this one, as the counters only rise
        // below: the fifth guest of the day is priced with 4.
        player.Give(
            order.RestaurantOrderReward.ConfigId,
            HomeRules.OrderPrice(order.RestaurantOrderReward.Num, HomeRules.ReductionOf(World.Tables, data.ServedToday)),
            reply.Resource
        );
        // Both counters must rise before CreateOrder runs. It takes the wait from ServedToday, and
        // while Served is 0 it draws an order from the cupboard.
        data.Served++;
        data.ServedToday++;
        int favor = World.Tables.DTGlobalConstant.Data.OrderFavorPoint;
        // Without a result from AddFavor, the reply carries no data about the friendship.
        if (ElfFriends.AddFavor(player, World.Tables.DTElfConfig[order.ElfConfigId].KeyChain, favor) is { } species)
        {
            reply.ElfSpeciesData = new ELF_SPECIES_DATA
            {
                AddFavor = favor,
                AllFavor = species.Favor,
                FavorLevel = species.FavorLevel,
            };
        }

        var next = CreateOrder(house, request.OrderId, isLater: true);
        data.Orders[request.OrderId] = next;
        reply.ElfConfigId = next.ElfConfigId;
        reply.OrderNameKey = next.OrderNameKey;
        reply.RestaurantOrderReward = next.RestaurantOrderReward;
        reply.RestaurantInfo = next.RestaurantInfo;
        reply.ItemList.Add(next.ItemList);
        player.ReportDeed(Condition.Order, house.Row.BuildID);
        return reply;
    }

    // Gives all rewards of the day that were reached and not claimed.
    private static S_HOME_RESTAURANT_DAILY_REWARD ClaimDailyRewards(Player player, C_HOME_RESTAURANT_DAILY_REWARD request)
    {
        // Going through Of matters here, as it clears yesterday's count and claims. With steps at
        // 5, 10 and 20 guests and 12 served, the first two are due unless they were claimed.
        var data = Of(player);
        DRDailyOrder[] reached =
        [
            .. World.Tables.DTDailyOrder.DataList.Where(row =>
                row.TaskCondition <= data.ServedToday && !data.Rewarded.Contains(row.RewardLv)
            ),
        ];
        Refused.Unless(reached.Length > 0, Refusal.NotNow, $"There is no unclaimed reward for {data.ServedToday} guests.");
        var reply = new S_HOME_RESTAURANT_DAILY_REWARD { Resource = new RESOURCE() };
        foreach (var row in reached)
        {
            player.Give(row.TaskReward, 1, reply.Resource);
            data.Rewarded.Add(row.RewardLv);
            reply.RewardLv.Add(row.RewardLv);
        }

        return reply;
    }

    /// <summary>
    /// Only builds the order; the caller has to store it under the table.
    /// </summary>
    private static RESTAURANT_ORDER_INFO CreateOrder(House house, int table, bool isLater, params HashSet<int> missing)
    {
        var player = house.Player;
        var data = Of(house.Player);
        // The table's old order is still stored at this point, so the guest who was just served or
        // sent away isn't picked again right away.
        var guest = PickGuest(player, data.Orders.Values.Select(static order => order.ElfConfigId));
        var order = new RESTAURANT_ORDER_INFO
        {
            OrderId = table,
            ElfConfigId = guest.ID,
            OrderNameKey = Random.Shared.Next(World.Tables.DTElfIntro[guest.KeyChain].OrderDialog.Count),
            // The very first order can be served from the cupboard, so that the player learns how it works.
            ItemList = { OrderGenerator.DrawItems(player, BuildType.Restaurant, data.Served == 0, missing) },
        };
        // The price needs the finished list of goods. It has a random part, so it is drawn once
        // and kept in the order, and Serve pays from that number.
        order.RestaurantOrderReward = new RESTAURANT_ORDER_REWARD
        {
            ConfigId = (int)CurrencyType.CopperCoin,
            Num = PriceOf(house, order.ItemList.Sum(static item => World.Tables.DTHomeItemDef[item.ItemId].WareHousePrice * item.Quantity)),
        };
        if (isLater)
        {
            // The share is kept between 0 and 1, so that the wait can neither grow nor turn
            // negative. A wait of 60 with a share of 0.25 becomes 45. A result of 0 is raised to 1
            // second.
            float sooner = Math.Clamp(house.ShareOf(AttrType.OrderRefreshSpeedUp), 0, 1);
            order.RestaurantInfo = new RESTAURANT_REFRESH_INFO
            {
                RefreshTime = World.Now,
                WaitTime = Math.Max(1, (int)(OrderGenerator.WaitSeconds(BuildType.Restaurant, data.ServedToday) * (1 - sooner))),
            };
        }

        return order;
    }
}
