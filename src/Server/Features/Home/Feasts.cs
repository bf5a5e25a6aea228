/*
 * Runs the feast orders of the restaurant, which are kept by slot number next to the count of
 * feasts left and the time when the next one recovers. Asking for the info fills the empty slots.
 * An order is then either served, which pays the player, uses up a feast and puts a new order into
 * the slot, or replaced, after which the new guest needs time to arrive and can be hurried. Every
 * access to the data goes through Of, which first brings the count up to date, and each change of
 * the count goes through ChangeFeastCount.
 */
using HomeBuild;

namespace Vantry.Server;

/// <summary>Feasts at the restaurant: orders of several dishes, a limited number a day, with a bonus for perfect dishes.</summary>
internal sealed class Feasts : Feature
{
    private const int c_Slots = 3;
    private const int c_MinDishes = 2;
    private const int c_MaxDishes = 3;
    private const int c_MaxPortions = 3;

    public Feasts()
    {
        OnCommand<C_HOME_FETE_INFO, S_HOME_FETE_INFO>(GetFeastInfo);
        OnCommand<C_HOME_FETE_RECEPTION, S_HOME_FETE_RECEPTION>(Receive);
        OnCommand<C_HOME_FETE_ORDER_REFRESH, S_HOME_FETE_ORDER_REFRESH>(ReplaceFeast);
        OnCommand<C_HOME_FETE_ORDER_REFRESH_ACCELERATE, S_HOME_FETE_ORDER_REFRESH_ACCELERATE>(HurryFeast);
        OnCommand<C_HOME_FETE_ADD_MANUAL, S_HOME_FETE_ADD_MANUAL>(UseFeastTickets);
    }

    private static S_HOME_FETE_ORDER_REFRESH ReplaceFeast(Player player, C_HOME_FETE_ORDER_REFRESH request)
    {
        // An order whose guest is still on the way is refused here, so a replacement can't be
        // replaced again before its guest has come.
        var (_, last) = RequireOrder(player, request.BuildItemId, request.OrderId);
        // Plain and perfect portions count together: one plain and one perfect are too few for an
        // order of three, so that dish is missing.
        var missing = last.ItemList.Where(dish =>
            player.CountOf(dish.ItemId) + player.CountOf(World.Tables.DTCookbook.GetByCookbookID(dish.ProdId)?.PerfectFoodID ?? 0)
            < dish.Quantity
        );
        var order = CreateOrder(player, request.OrderId, [.. missing.Select(static dish => dish.ProdId)]);
        // CreateOrder has already stored this same object in its slot, so the waiting time set
        // here is kept as well. Orders that follow a served feast get none.
        order.RestaurantInfo = new RESTAURANT_REFRESH_INFO
        {
            RefreshTime = World.Now,
            WaitTime = World.Tables.DTGlobalConstant.Data.FeasterOrderRefreshTime,
        };
        return new S_HOME_FETE_ORDER_REFRESH
        {
            BuildItemId = request.BuildItemId,
            OrderId = request.OrderId,
            NewOrderInfo = order,
        };
    }

    private static S_HOME_FETE_ORDER_REFRESH_ACCELERATE HurryFeast(Player player, C_HOME_FETE_ORDER_REFRESH_ACCELERATE request)
    {
        House.RequireRepaired(player, request.BuildItemId, BuildType.Restaurant);
        Refused.Unless(
            Of(player).Orders.TryGetValue(request.OrderId, out var order) && Restaurant.IsGuestOnTheWay(order!),
            Refusal.NotNow,
            $"No guest is on the way to place {request.OrderId}."
        );
        var wait = order!.RestaurantInfo;
        // The player can't skip more than the time that is left. With a start at 1000, a wait of
        // 600 and the clock at 1200, that is 400 seconds, plus the tolerance for clocks that
        // differ.
        Refused.Unless(
            request.ConsumeTime > 0 && request.ConsumeTime <= wait.RefreshTime + wait.WaitTime - World.Now + World.ClockTolerance,
            Refusal.Mismatch,
            $"The guest can't come {request.ConsumeTime} seconds earlier."
        );
        var reply = new S_HOME_FETE_ORDER_REFRESH_ACCELERATE
        {
            BuildItemId = request.BuildItemId,
            OrderId = request.OrderId,
            ConsumeTime = request.ConsumeTime,
            Resource = new RESOURCE(),
        };
        player.Pay(CurrencyType.SpeedUpTime, request.ConsumeTime, reply.Resource);
        // The start stays as it is and only the wait gets shorter, so several requests in a row
        // add up.
        wait.WaitTime -= request.ConsumeTime;
        return reply;
    }

    private static S_HOME_FETE_ADD_MANUAL UseFeastTickets(Player player, C_HOME_FETE_ADD_MANUAL request)
    {
        House.RequireRepaired(player, request.BuildItemId, BuildType.Restaurant);
        // The quantity is added to the feasts as it is, so a negative one would take feasts away.
        Refused.Unless(request.Quantity > 0, Refusal.Mismatch, $"{request.Quantity} tickets can't be used.");
        var reply = new S_HOME_FETE_ADD_MANUAL { BuildItemId = request.BuildItemId, Resource = new RESOURCE() };
        player.Pay(CurrencyType.FeastTicket, request.Quantity, reply.Resource);
        reply.FeteCount = ChangeFeastCount(player, request.Quantity);
        return reply;
    }

    // There are no orders while the restaurant is a ruin, or the player can't cook anything.
    private static S_HOME_FETE_INFO GetFeastInfo(Player player, C_HOME_FETE_INFO request)
    {
        var house = House.Get(player, request.BuildItemId);
        Refused.Unless(
            house.Row.BuildType == BuildType.Restaurant && Conditions.IsOpen(player, GameFunctionType.Feast),
            Refusal.Condition,
            "Feasts aren't open to the player yet, or this isn't the restaurant."
        );
        var data = Of(player);
        if (!house.IsRuin && OrderGenerator.DishesOf(player).Length > 0)
        {
            // The loop walks the slot numbers and not Orders itself, so CreateOrder may add to
            // Orders meanwhile. Slots that have an order keep it.
            foreach (int slot in Enumerable.Range(1, c_Slots).Where(slot => !data.Orders.ContainsKey(slot)))
            {
                CreateOrder(player, slot);
            }
        }

        // The client gets the start of the running recovery, which is its end less its length. A
        // change by 0 leaves the count alone but settles NextAt, and it runs before NextAt is
        // read, because initializers run in order.
        return new S_HOME_FETE_INFO
        {
            BuildItemId = request.BuildItemId,
            OrderList = { data.Orders.Values.OrderBy(static order => order.OrderId) },
            FeteCount = ChangeFeastCount(player, 0),
            FeteCountResetAt = data.NextAt - World.Tables.DTGlobalConstant.Data.FeastNumRecoverCD,
        };
    }

    private static S_HOME_FETE_RECEPTION Receive(Player player, C_HOME_FETE_RECEPTION request)
    {
        var (house, order) = RequireOrder(player, request.BuildItemId, request.OrderId);
        Refused.Unless(Of(player).Left > 0, Refusal.NotEnough, "The player has no feasts left.");
        // Together with the check of each dish below, this makes the request name each ordered
        // dish once. For an order of A and B, the list A, A fails here, and A, C fails below
        // because none of C was wanted.
        Refused.Unless(
            request.ItemList.Count == order.ItemList.Count
                && request.ItemList.Select(static dish => dish.ProdId).Distinct().Count() == order.ItemList.Count,
            Refusal.Mismatch,
            $"Order {request.OrderId} has {order.ItemList.Count} different dishes."
        );
        var reply = new S_HOME_FETE_RECEPTION
        {
            BuildItemId = request.BuildItemId,
            OrderId = request.OrderId,
            Resource = new RESOURCE(),
        };
        int plain = 0;
        int perfect = 0;
        foreach (var dish in request.ItemList)
        {
            int wanted = order.ItemList.FirstOrDefault(ordered => ordered.ProdId == dish.ProdId)?.Quantity ?? 0;
            // The sum is made as long, because two large int values could overflow and seem to
            // match the wanted number.
            Refused.Unless(
                wanted > 0
                    && dish is { OrdinaryQuantity: >= 0, PerfectQuantity: >= 0 }
                    && (long)dish.OrdinaryQuantity + dish.PerfectQuantity == wanted,
                Refusal.Mismatch,
                $"{wanted} of dish {dish.ProdId} were ordered, not {dish.OrdinaryQuantity} and {dish.PerfectQuantity} perfect ones."
            );
            var recipe = World.Tables.DTCookbook.GetByCookbookID(dish.ProdId)!;
            player.Pay(recipe.FoodID, dish.OrdinaryQuantity, reply.Resource);
            player.Pay(recipe.PerfectFoodID, dish.PerfectQuantity, reply.Resource);
            // A recipe without an entry, or with no stars, is valued as one with a single star.
            int stars = player.Get<KitchensData>().Recipes.TryGetValue(dish.ProdId, out var known) ? known.Stars : 1;
            var worth = World.Tables.DTCookbookStarUp.Get(dish.ProdId, Math.Max(1, stars));
            // The plain sum holds the normal price of all portions, the perfect sum only what
            // perfect ones are worth beyond it. With prices of 10 and 15 and two perfect portions
            // of three, these are 30 and 10, together 40.
            plain += (worth?.SellValue ?? 0) * wanted;
            perfect += ((worth?.PerfectSellValue ?? 0) - (worth?.SellValue ?? 0)) * dish.PerfectQuantity;
            foreach (var extra in recipe.FeastPerfectReward.Where(_ => dish.PerfectQuantity > 0))
            {
                // All copper is added to one sum, because the player sees one amount.
                if (extra.ID == (int)CurrencyType.CopperCoin)
                {
                    perfect += extra.Num * dish.PerfectQuantity;
                }
                else
                {
                    player.Give(extra.ID, extra.Num * dish.PerfectQuantity, reply.Resource);
                }
            }
        }

        // The house bonus is applied to both sums, so the copper among the extra rewards for
        // perfect dishes grows with it too.
        decimal bonus = house.Bonuses.Of(AttrType.FeastCopperCoin).ExactShare;
        player.Give(order.RestaurantOrderReward.ConfigId, order.RestaurantOrderReward.Num, reply.Resource);
        player.Give(
            (int)CurrencyType.CopperCoin,
            HomeRules.FeastCopper(plain, bonus) + HomeRules.FeastCopper(perfect, bonus),
            reply.Resource
        );
        // At least one feast was left when the request was checked, so the count doesn't fall
        // below zero. This comes after all dishes were checked and paid.
        reply.FeteCount = ChangeFeastCount(player, -1);
        // The new order takes the same slot at once and has no waiting time.
        reply.NewOrderInfo = CreateOrder(player, request.OrderId);
        player.ReportDeed(Condition.Order, house.Row.BuildID);
        return reply;
    }

    /// <summary>
    /// Serving and replacing share these checks. HurryFeast can't use them, since it needs the
    /// opposite: a guest who is still on the way.
    /// </summary>
    private static (House House, RESTAURANT_ORDER_INFO Order) RequireOrder(Player player, string house, int orderId)
    {
        var restaurant = House.RequireRepaired(player, house, BuildType.Restaurant);
        Refused.Unless(
            Of(player).Orders.TryGetValue(orderId, out var order) && !Restaurant.IsGuestOnTheWay(order!),
            Refusal.NotNow,
            $"There is no order {orderId}, or its guest is still on the way."
        );
        return (restaurant, order!);
    }

    private static int ChangeFeastCount(Player player, int more)
    {
        var data = Of(player);
        var constants = World.Tables.DTGlobalConstant.Data;
        data.Left += more;
        // NextAt is 0 while the count is full. With a maximum of 5, going from 5 to 4 starts the
        // clock, and going from 4 to 3 leaves it running, so using another feast doesn't delay the
        // recovery. Tickets may lift the count above the maximum.
        if (data.Left >= constants.MaxFeastTimes)
        {
            data.NextAt = 0;
        }
        else if (data.NextAt == 0)
        {
            data.NextAt = World.Now + constants.FeastNumRecoverCD;
        }

        return data.Left;
    }

    private static FeastsData Of(Player player)
    {
        var data = player.Get<FeastsData>();
        var constants = World.Tables.DTGlobalConstant.Data;
        // Without this flag, a new player with 0 feasts would look like one who has used them all.
        if (!data.HasBegun)
        {
            data.HasBegun = true;
            data.Left = constants.MaxFeastTimes;
        }

        Restaurant.CapTimesAtNow(data.Orders.Values);
        // The next feast is never more than one full interval away, even if the stored time is
        // later, as after the clock was set back or the interval was shortened.
        int nextAt = Math.Min(data.NextAt, World.Now + constants.FeastNumRecoverCD);
        (data.Left, data.NextAt) = HomeRules.Recover(data.Left, nextAt, constants.FeastNumRecoverCD, constants.MaxFeastTimes, World.Now);
        return data;
    }

    // The dishes that the guest before wanted in vain come last.
    private static RESTAURANT_ORDER_INFO CreateOrder(Player player, int slot, params HashSet<int> missing)
    {
        var orders = Of(player).Orders;
        // The guests of all stored orders are passed along, among them the one whose order is
        // about to be replaced.
        var guest = Restaurant.PickGuest(player, orders.Values.Select(static order => order.ElfConfigId));
        var row = World.Tables.DTElfIntro[guest.KeyChain];
        var recipes = OrderGenerator.DishesOf(player);
        // The later sort is stable, so it keeps this random order within the dishes that aren't
        // missing and within those that are. From C, A, D, B with A missing comes C, D, B, A.
        Random.Shared.Shuffle(recipes);
        // Next leaves out its upper bound, hence the added 1 for dishes and portions. With fewer
        // recipes than the number drawn the order is just shorter, and a guest without order names
        // gets key 0.
        return orders[slot] = new RESTAURANT_ORDER_INFO
        {
            OrderId = slot,
            ElfConfigId = guest.ID,
            OrderNameKey = Random.Shared.Next(Math.Max(1, row.OrderName.Count)),
            ItemList =
            {
                recipes
                    .OrderBy(recipe => missing.Contains(recipe.CookbookID))
                    .Take(Random.Shared.Next(c_MinDishes, c_MaxDishes + 1))
                    .Select(static recipe => new ORDER_ITEM_LIST
                    {
                        ProdId = recipe.CookbookID,
                        ItemId = recipe.FoodID,
                        Quantity = Random.Shared.Next(1, c_MaxPortions + 1),
                    }),
            },
            RestaurantOrderReward = new RESTAURANT_ORDER_REWARD { ConfigId = row.FeastReward, Num = 1 },
        };
    }
}
