using CommonMap;
using HomeBuild;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Guests of the restaurant: what they ask for, what they pay, and who comes next.</summary>
public sealed class RestaurantTest : PlayerTest
{
    private const int c_Guests = 250208;
    private readonly string m_Id;

    public RestaurantTest()
        : base(99)
    {
        Feature.RunDueEvents(m_Player);
        var house = House.Find(m_Player, HouseId.Restaurant)!.Value;
        house.Item.Location = ItemLocation.OnLand;
        house.Data.Level = 1;
        m_Id = house.Item.ItemId;
    }

    [Fact]
    public void A_guest_gets_what_it_asked_for_pays_and_makes_room_for_the_next()
    {
        var first = Invite(1);
        Assert.Null(first.RestaurantInfo);
        Assert.Throws<Refused>(() => Serve(1));
        foreach (var item in first.ItemList)
        {
            m_Player.Give(item.ItemId, item.Quantity, new RESOURCE());
        }

        // The price depends only on the guests of today.
        Restaurant.Of(m_Player).Served = 1000;
        int copper = m_Player[CurrencyType.CopperCoin];
        var reply = Serve(1);
        Assert.Equal(copper + first.RestaurantOrderReward.Num, m_Player[CurrencyType.CopperCoin]);
        Assert.All(first.ItemList, item => Assert.Equal(0, m_Player.CountOf(item.ItemId)));
        Assert.True(reply.RestaurantInfo.WaitTime > 0);
        Assert.Equal(1001, Conditions.Measure(m_Player, new ConditionParam(Condition.Order, 0, Categories.None, 1)));
        // The next guest hasn't come yet.
        Feed(1);
        Assert.Throws<Refused>(() => Serve(1));
        Assert.Throws<Refused>(() => Invite(1));
        Restaurant.Of(m_Player).Orders[1].RestaurantInfo.RefreshTime -= reply.RestaurantInfo.WaitTime;
        Serve(1);
    }

    [Fact]
    public void The_very_first_guests_want_what_is_there()
    {
        const int few = 4;
        m_Player.Give(HomeItemId.Carrot, few, new RESOURCE());
        for (int i = 0; i < 20; i++)
        {
            Restaurant.Of(m_Player).Orders.Clear();
            var wish = Assert.Single(Invite(1).ItemList);
            Assert.Equal((HomeItemId.Carrot, true), (wish.ItemId, wish.Quantity <= few));
        }
    }

    [Fact]
    public void After_a_guest_is_sent_away_nobody_wants_what_was_missing()
    {
        Restaurant.Of(m_Player).Served = 1;
        House.Find(m_Player, HouseId.Patch)!.Value.Data.Level = 9;
        for (int i = 0; i < 50; i++)
        {
            int[] missing = [.. Invite(1).ItemList.Select(static item => item.ItemId)];
            Assert.Empty(Invite(1).ItemList.Select(static item => item.ItemId).Intersect(missing));
            Restaurant.Of(m_Player).Orders.Clear();
        }
    }

    [Fact]
    public void At_a_feast_what_was_missing_comes_last()
    {
        Recipes.DiscoverAllRecipes(m_Player, 3);
        House.Find(m_Player, HouseId.Patch)!.Value.Data.Level = 9;
        Ask(new C_HOME_FETE_INFO { BuildItemId = m_Id });
        // All feasts have these two. There is enough of one, though only perfect ones.
        var dishes = OrderGenerator.DishesOf(m_Player);
        Assert.Equal(2, dishes.Length);
        m_Player.Give(dishes[0].PerfectFoodID, 3, new RESOURCE());
        for (int i = 0; i < 50; i++)
        {
            m_Player.Get<FeastsData>().Orders[1].RestaurantInfo = null;
            var next = Ask<S_HOME_FETE_ORDER_REFRESH>(new C_HOME_FETE_ORDER_REFRESH { BuildItemId = m_Id, OrderId = 1 }).NewOrderInfo;
            Assert.Equal(dishes[0].CookbookID, next.ItemList[0].ProdId);
        }
    }

    [Fact]
    public void Guests_pay_more_where_an_elf_works_and_it_isnt_one_of_them()
    {
        const int goods = 1000000;
        const int crab = 100907;
        var house = House.Find(m_Player, HouseId.Restaurant)!.Value;
        int most = Enumerable.Range(0, 99).Max(_ => Restaurant.PriceOf(house, goods));
        int chain = World.Tables.DTElfConfig[crab].KeyChain;
        Assert.Contains(chain, Guests());
        m_Player.Give(crab, 1, new RESOURCE());
        Ask(new C_HOME_BUILD_SET_ELF { BuildItemId = m_Id, ElfId = m_Player.Data.Elfs.Last(static elf => elf.ConfigId == crab).ElfId });
        Assert.True(Restaurant.PriceOf(house, goods) > most);
        Assert.DoesNotContain(chain, Guests());

        IEnumerable<int> Guests() => Enumerable.Range(0, 999).Select(_ => Restaurant.PickGuest(m_Player, []).KeyChain);
    }

    [Fact]
    public void Tables_open_with_the_levels_of_the_house_and_guests_want_what_its_street_can_make()
    {
        Assert.Throws<Refused>(() => Invite(3));
        House.Find(m_Player, HouseId.Restaurant)!.Value.Data.Level = 7;
        var made = World.Tables.DTBuildLevel.Get(HouseId.Patch, 1)!.UnlockItem;
        S_HOME_RESTAURANT_ORDER_REFRESH[] guests = [.. Enumerable.Range(1, 6).Select(Invite)];
        Assert.All(guests.SelectMany(static guest => guest.ItemList), item => Assert.Contains(item.ItemId, made));
        Assert.Equal(6, guests.Select(static guest => guest.ElfConfigId).Distinct().Count());
        Assert.Throws<Refused>(() => Invite(7));
    }

    [Fact]
    public void Nobody_wants_a_dish_for_which_something_doesnt_grow_yet()
    {
        const int soup = 721001;
        const int salad = 721002;
        var recipes = m_Player.Get<KitchensData>().Recipes;
        recipes[soup] = new RecipeData { Stars = 1 };
        recipes[salad] = new RecipeData { Stars = 1 };
        int[] dishes =
        [
            .. OrderGenerator
                .AvailableOrders(m_Player, BuildType.Restaurant)
                .Select(static row => row.ItemID)
                .Where(static id => World.Tables.DTCookbook.DataList.Exists(recipe => recipe.FoodID == id)),
        ];
        Assert.Equal([World.Tables.DTCookbook.GetByCookbookID(soup)!.FoodID], dishes);
    }

    [Fact]
    public void Each_goal_of_the_day_pays_once()
    {
        var data = Restaurant.Of(m_Player);
        Assert.Throws<Refused>(() => Ask<S_HOME_RESTAURANT_DAILY_REWARD>(new C_HOME_RESTAURANT_DAILY_REWARD()));
        data.ServedToday = 8;
        var reply = Ask<S_HOME_RESTAURANT_DAILY_REWARD>(new C_HOME_RESTAURANT_DAILY_REWARD());
        Assert.Equal([1, 2], reply.RewardLv);
        Assert.NotEqual(new RESOURCE(), reply.Resource);
        Assert.Throws<Refused>(() => Ask<S_HOME_RESTAURANT_DAILY_REWARD>(new C_HOME_RESTAURANT_DAILY_REWARD()));
        data.Day--;
        Assert.Equal((0, 0), (Restaurant.Of(m_Player).ServedToday, data.Rewarded.Count));
    }

    [Fact]
    public void A_tide_comes_after_enough_guests_and_pays_once_when_its_time_is_over()
    {
        S_HOME_GUEST_TIDE_INFO Tell() => Ask<S_HOME_GUEST_TIDE_INFO>(new C_HOME_GUEST_TIDE_INFO());
        var start = new C_HOME_GUEST_TIDE_START { GearOrderId = 1 };
        var end = new C_HOME_GUEST_TIDE_END { GearOrderId = 1 };
        Restaurant.Of(m_Player).ServedToday = 4;
        Assert.Empty(Tell().GuestTideGameList);
        Assert.Throws<Refused>(() => Ask<S_HOME_GUEST_TIDE_START>(start));
        Restaurant.Of(m_Player).ServedToday = 5;
        var row = World.Tables.DTOrderDef[Tell().OrderIds[0]];
        // The rush is over if the player doesn't start it in time.
        var gear = Tell().GuestTideGameList.Single();
        Assert.True(gear.GearTriggerEndAt > World.Now);
        m_Player.Get<GuestTideData>().Gears[0].GearTriggerEndAt = World.Now - 9;
        Assert.Equal(0, Tell().GuestTideGameList.Single().GearTriggerEndAt);
        Assert.Throws<Refused>(() => Ask<S_HOME_GUEST_TIDE_START>(start));
        m_Player.Get<GuestTideData>().Gears[0].GearTriggerEndAt = gear.GearTriggerEndAt;
        // Guests who came before midnight go on waiting.
        m_Player.Get<GuestTideData>().Day = m_Player.Today - 1;
        Restaurant.Of(m_Player).ServedToday = 0;
        Assert.Equal(gear, Tell().GuestTideGameList.Single());
        Ask<S_HOME_GUEST_TIDE_START>(start);
        Assert.Throws<Refused>(() => Ask<S_HOME_GUEST_TIDE_START>(start));
        m_Player.Give(row.ItemID, 1000, new RESOURCE());
        Assert.Throws<Refused>(() =>
            Ask<S_HOME_GUEST_TIDE_ORDER_SUBMIT>(new C_HOME_GUEST_TIDE_ORDER_SUBMIT { OrderId = row.ID, Quantity = 1000 })
        );
        int copper = m_Player[CurrencyType.CopperCoin];
        int stock = m_Player.CountOf(row.ItemID);
        var guests = m_Player.Get<ChapterTasksData>().Home = new TaskData { TaskId = c_Guests };
        int earned = Ask<S_HOME_GUEST_TIDE_ORDER_SUBMIT>(
            new C_HOME_GUEST_TIDE_ORDER_SUBMIT { OrderId = row.ID, Quantity = row.CountRange[0] }
        ).RewardCount;
        Assert.Equal((stock - row.CountRange[0], 1), (m_Player.CountOf(row.ItemID), guests.Count));
        Assert.Equal(
            0,
            m_Player
                .Get<AchievementsData>()
                .Counters.Sum(static each => Tasks.RowOf(each.TaskId)?.TaskCondition?.Condition == Condition.Order ? each.Count : 0)
        );
        Assert.Throws<Refused>(() => Ask<S_HOME_GUEST_TIDE_END>(end));
        // The reward can still be claimed on the next day.
        m_Player.Get<GuestTideData>().EndAt = World.Now;
        m_Player.Get<GuestTideData>().Day = 1;
        Ask<S_HOME_GUEST_TIDE_END>(end);
        Assert.Equal(copper + earned, m_Player[CurrencyType.CopperCoin]);
        Assert.Throws<Refused>(() => Ask<S_HOME_GUEST_TIDE_END>(end));
        // As soon as yesterday's last guests have gone, the new day begins.
        m_Player.Get<GuestTideData>().Day--;
        m_Player.Get<GuestTideData>().Gears.Add(new GUEST_TIDE_GAME_LIST { GearOrderId = 3, GearTriggerEndAt = World.Now });
        Assert.Empty(Tell().GuestTideGameList);
    }

    [Fact]
    public void A_tide_can_be_had_once_more_for_diamonds_and_many_guests_bring_gifts()
    {
        var constants = World.Tables.DTGlobalConstant.Data;
        var start = new C_HOME_GUEST_TIDE_START { GearOrderId = 1 };
        Restaurant.Of(m_Player).ServedToday = 5;
        Ask<S_HOME_GUEST_TIDE_INFO>(new C_HOME_GUEST_TIDE_INFO());
        Ask<S_HOME_GUEST_TIDE_START>(start);
        var best = World.Tables.DTGuestTideReward.DataList[^1];
        m_Player.Get<GuestTideData>().Served = best.ID;
        Assert.NotEqual(new RESOURCE(), End().Resource);
        m_Player.Give((int)CurrencyType.Diamond, constants.GuestTideAgainCost, new RESOURCE());
        int diamonds = m_Player[CurrencyType.Diamond];
        Assert.Equal(2, Ask<S_HOME_GUEST_TIDE_START>(start).CurrentGearGameCount);
        Assert.Equal(diamonds - constants.GuestTideAgainCost, m_Player[CurrencyType.Diamond]);
        m_Player.Get<GuestTideData>().Served = best.ID;
        m_Player.Get<GuestTideData>().Copper = 100;
        int copper = m_Player[CurrencyType.CopperCoin];
        End();
        Assert.Equal(copper + (int)MathF.Ceiling(100 * best.RewardMultiplier), m_Player[CurrencyType.CopperCoin]);
        Assert.Throws<Refused>(() => Ask<S_HOME_GUEST_TIDE_START>(start));

        S_HOME_GUEST_TIDE_END End()
        {
            m_Player.Get<GuestTideData>().EndAt = World.Now;
            return Ask<S_HOME_GUEST_TIDE_END>(new C_HOME_GUEST_TIDE_END { GearOrderId = 1 });
        }
    }

    [Fact]
    public void A_feast_takes_exactly_what_was_ordered_and_there_are_only_so_many()
    {
        Assert.Empty(Ask<S_HOME_FETE_INFO>(new C_HOME_FETE_INFO { BuildItemId = m_Id }).OrderList);
        Recipes.DiscoverAllRecipes(m_Player, 3);
        var info = Ask<S_HOME_FETE_INFO>(new C_HOME_FETE_INFO { BuildItemId = m_Id });
        Assert.Equal([1, 2, 3], info.OrderList.Select(static order => order.OrderId));
        var grown = World.Tables.DTBuildLevel.Get(HouseId.Patch, 1)!.UnlockItem;
        Assert.All(
            info.OrderList.SelectMany(static order => order.ItemList),
            dish => Assert.All(World.Tables.DTHomeItemDef[dish.ProdId].ProductNeeded, need => Assert.Contains(need.ID, grown))
        );
        var order = info.OrderList[0];
        var request = Order(order, 0);
        Assert.Throws<Refused>(() => Ask<S_HOME_FETE_RECEPTION>(request));
        foreach (var recipe in World.Tables.DTCookbook.DataList)
        {
            m_Player.Give(recipe.FoodID, 50, new RESOURCE());
            m_Player.Give(recipe.PerfectFoodID, 2, new RESOURCE());
        }

        // Negative numbers are refused, or the player would get dishes back.
        Assert.Throws<Refused>(() => Ask<S_HOME_FETE_RECEPTION>(Order(info.OrderList[0], -5)));
        Assert.Throws<Refused>(() => Ask<S_HOME_FETE_RECEPTION>(new C_HOME_FETE_RECEPTION { BuildItemId = m_Id, OrderId = 1 }));
        var (plain, perfect) = Plates();
        var guests = m_Player.Get<ChapterTasksData>().Home = new TaskData { TaskId = c_Guests };
        for (int left = info.FeteCount; left > 0; left--)
        {
            int copper = m_Player[CurrencyType.CopperCoin];
            int diamonds = m_Player[CurrencyType.Diamond];
            var reply = Ask<S_HOME_FETE_RECEPTION>(request);
            Assert.Equal(left - 1, reply.FeteCount);
            Assert.Equal(
                (copper + order.ItemList.Sum(static dish => PriceOf(dish.ProdId) * dish.Quantity), diamonds + 3),
                (m_Player[CurrencyType.CopperCoin], m_Player[CurrencyType.Diamond])
            );
            plain -= order.ItemList.Sum(static dish => dish.Quantity);
            order = reply.NewOrderInfo;
            request = Order(order, 0);
        }

        Assert.Equal((plain, perfect, info.FeteCount), (Plates().Plain, Plates().Perfect, guests.Count));
        Assert.Throws<Refused>(() => Ask<S_HOME_FETE_RECEPTION>(request));
        m_Player.Get<FeastsData>().NextAt = World.Now;
        // Each perfect dish also brings the extra rewards of its recipe.
        order = m_Player.Get<FeastsData>().Orders[order.OrderId];
        order.ItemList.ToList().ForEach(static dish => dish.Quantity = 3);
        var extras = order
            .ItemList.SelectMany(static dish => World.Tables.DTCookbook.GetByCookbookID(dish.ProdId)!.FeastPerfectReward)
            .Where(static extra => extra.ID != (int)CurrencyType.CopperCoin)
            .GroupBy(static extra => extra.ID)
            .ToDictionary(static same => same.Key, same => m_Player.CountOf(same.Key) + same.Sum(static extra => extra.Num * 2));
        Ask<S_HOME_FETE_RECEPTION>(Order(order, 2));
        Assert.NotEmpty(extras);
        Assert.Equal(extras, extras.ToDictionary(static extra => extra.Key, extra => m_Player.CountOf(extra.Key)));
        Assert.Equal((plain - order.ItemList.Count, perfect - order.ItemList.Count * 2), Plates());
    }

    [Fact]
    public void The_next_feast_comes_when_it_is_announced()
    {
        var data = m_Player.Get<FeastsData>();
        Ask(new C_HOME_FETE_INFO { BuildItemId = m_Id });
        // The last one has just come back, so none is on its way.
        (data.Left, data.NextAt) = (World.Tables.DTGlobalConstant.Data.MaxFeastTimes - 1, World.Now);
        Assert.Equal(data.Left + 1, Ask<S_HOME_FETE_INFO>(new C_HOME_FETE_INFO { BuildItemId = m_Id }).FeteCount);
        Assert.Equal(0, data.NextAt);
    }

    [Fact]
    public void Feasts_are_hurried_with_time_and_added_with_tickets()
    {
        Recipes.DiscoverAllRecipes(m_Player, 3);
        int left = Ask<S_HOME_FETE_INFO>(new C_HOME_FETE_INFO { BuildItemId = m_Id }).FeteCount;
        m_Player[CurrencyType.SpeedUpTime] = 30;
        m_Player[CurrencyType.FeastTicket] = 3;
        Ask(new C_HOME_FETE_ORDER_REFRESH { BuildItemId = m_Id, OrderId = 1 });
        Ask(
            new C_HOME_FETE_ORDER_REFRESH_ACCELERATE
            {
                BuildItemId = m_Id,
                OrderId = 1,
                ConsumeTime = 20,
            }
        );
        Assert.Equal(
            World.Tables.DTGlobalConstant.Data.FeasterOrderRefreshTime - 20,
            m_Player.Get<FeastsData>().Orders[1].RestaurantInfo.WaitTime
        );
        Assert.Equal(left + 2, Ask<S_HOME_FETE_ADD_MANUAL>(new C_HOME_FETE_ADD_MANUAL { BuildItemId = m_Id, Quantity = 2 }).FeteCount);
        Assert.Equal((10, 1), (m_Player[CurrencyType.SpeedUpTime], m_Player[CurrencyType.FeastTicket]));
        // The number of feasts is full, so no other one is added with time.
        Assert.Equal(0, m_Player.Get<FeastsData>().NextAt);
    }

    private static int PriceOf(int recipe) => World.Tables.DTCookbookStarUp.Get(recipe, 1)!.SellValue;

    // How many dishes, and how many perfect ones, the player has.
    private (int Plain, int Perfect) Plates() =>
        (
            World.Tables.DTCookbook.DataList.Sum(recipe => m_Player.CountOf(recipe.FoodID)),
            World.Tables.DTCookbook.DataList.Sum(recipe => m_Player.CountOf(recipe.PerfectFoodID))
        );

    private C_HOME_FETE_RECEPTION Order(RESTAURANT_ORDER_INFO order, int perfect) =>
        new()
        {
            BuildItemId = m_Id,
            OrderId = order.OrderId,
            ItemList =
            {
                order.ItemList.Select(dish => new FETE_RECEPTION_ITEM
                {
                    ProdId = dish.ProdId,
                    OrdinaryQuantity = dish.Quantity - perfect,
                    PerfectQuantity = perfect,
                }),
            },
        };

    private void Feed(int table)
    {
        foreach (var item in Restaurant.Of(m_Player).Orders[table].ItemList)
        {
            m_Player.Give(item.ItemId, item.Quantity, new RESOURCE());
        }
    }

    private S_HOME_RESTAURANT_ORDER_REFRESH Invite(int table) =>
        Ask<S_HOME_RESTAURANT_ORDER_REFRESH>(new C_HOME_RESTAURANT_ORDER_REFRESH { BuildItemId = m_Id, OrderId = table });

    private S_HOME_RESTAURANT_ORDER_REWARD Serve(int table) =>
        Ask<S_HOME_RESTAURANT_ORDER_REWARD>(new C_HOME_RESTAURANT_ORDER_REWARD { BuildItemId = m_Id, OrderId = table });
}
