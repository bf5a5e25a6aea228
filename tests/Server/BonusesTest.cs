/*
 * Checks for each type of bonus that it changes what the player gets by the expected factor. A
 * table pairs every type with that factor and with a function that measures the value by playing:
 * filling a purse, sending a train, cooking a dish. The test measures once without and once with
 * the bonus and compares the quotient, so a measuring function must bring the player back to the
 * same starting point whenever it is called. A second table does the same for things that are
 * refilled with time. Functions that wait move World.ClockOffset instead of sleeping.
 */
using CommonMap;
using GameExpand;
using Home;
using HomeBuild;
using MergeElf;
using MergeItem;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>What each bonus does for a player. Each new bonus needs an entry here.</summary>
public sealed class BonusesTest : PlayerTest
{
    /// <summary>
    /// The level for which the street is prepared before the measurements.
    /// </summary>
    private const int c_Level = 10;
    /// <summary>
    /// Stands for "more than enough": hours for a full money tree, the number of orders in an
    /// average, and the comfort to start with.
    /// </summary>
    private const int c_Many = 99;
    /// <summary>
    /// Used both as the amount by which a purse is filled and as the seconds between two looks at a
    /// sleeping elf, so it sets how exact both measurements are.
    /// </summary>
    private const int c_Step = 30;
    private const int c_Lesson = 1101;
    private const float c_Twice = 2;
    private const float c_Thrice = 3;
    private const float c_AtOnce = 0;
    private const float c_Free = 0;
    /// <summary>
    /// A train keeps about a tenth of its time. With the tolerance below, quotients from 0 to 0.2
    /// pass.
    /// </summary>
    private const float c_Soon = 0.1f;
    /// <summary>
    /// An absolute distance from the factor and not a share of it, which leaves room for rounding
    /// and steps: 1.95 passes for 2, and 1.85 doesn't.
    /// </summary>
    private const float c_Tolerance = 0.1f;

    // By which factor a bonus of 100 percent, or of the same amount, changes a value, and how the value is measured. Times are in seconds.
    private static readonly Dictionary<AttrType, (float Factor, Func<BonusesTest, DRAttributeDef, float> Measure)> s_Bonuses = new()
    {
        [AttrType.ElfPower] = (c_Twice, static (test, _) => Purses.PowerOf(test.m_Player)),
        [AttrType.BackpackCapacity] = (c_Twice, static (test, _) => test.FillBag()),
        [AttrType.GoldCapacity] = (c_Twice, static (test, _) => test.FillPurse(CurrencyType.Gold)),
        [AttrType.WoodCapacity] = (c_Twice, static (test, _) => test.FillPurse(CurrencyType.Wood)),
        [AttrType.ElfRestTime] = (c_AtOnce, static (test, _) => test.Sleep()),
        [AttrType.WarehouseCapacity] = (c_Twice, static (test, _) => Warehouse.FreeSpaceOf(test.m_Player)),
        [AttrType.Productivity] = (c_AtOnce, static (test, row) => test.Make(row.ConfigID).WaitTime),
        [AttrType.XXProductionAdd] = (c_Twice, static (test, row) => test.Make(HouseId.Patch, row.ConfigID).ProductQuantity),
        [AttrType.ComfortAttr] = (c_Twice, static (test, _) => Street.ComfortOf(test.m_Player)),
        [AttrType.RestaurantCopperCoin] = (c_Twice, static (test, _) => test.AskPrice()),
        [AttrType.OrderRefreshSpeedUp] = (c_AtOnce, static (test, _) => test.Serve()),
        [AttrType.FeastCopperCoin] = (c_Twice, static (test, _) => test.Feast()),
        [AttrType.TrainCDReduce] = (c_Soon, static (test, _) => test.SendTrain().Seconds),
        [AttrType.TrainRewardDouble] = (c_Twice, static (test, _) => test.SendTrain().Gain),
        [AttrType.CookRefund] = (c_Free, static (test, row) => test.Cook(row.ConfigID).Price),
        [AttrType.TripleCookProbability] = (c_Thrice, static (test, row) => test.Cook(row.ConfigID).Dishes),
        [AttrType.YaoQianShuProduce] = (c_Twice, static (test, _) => test.Shake(World.Hour)),
        [AttrType.YaoQianShuUpperLimit] = (c_Twice, static (test, _) => test.Shake(c_Many * World.Hour)),
        [AttrType.TechTreeWaitTime] = (c_AtOnce, static (test, _) => test.Study()),
    };

    // Things that are refilled with time: the seconds for one, and a function that uses one up and returns how many are left.
    private static readonly Dictionary<string, (Func<int> Period, Func<BonusesTest, int> Use)> s_Returning = new()
    {
        ["feasts"] = (
            static () => World.Tables.DTGlobalConstant.Data.FeastNumRecoverCD,
            static test =>
            {
                // The feast's own result, its price, is of no interest here; what counts is that
                // it uses up one of those left.
                test.Feast();
                return test.m_Player.Get<FeastsData>().Left;
            }
        ),
        ["what is in a bucket"] = (static () => World.ItemDefOf(ThingId.SandBucket).TapRechargeCD, static test => test.Tap()),
    };

    // Bonuses that nothing in the game gives.
    private static readonly AttrType[] s_Idle = [AttrType.ProbabilityOfObtainingGlassPot];

    /// <summary>
    /// The test framework makes a new object for each case, so each type of bonus begins with this
    /// state. The rows of one type share it, though. The tree has to be looked up for its level's
    /// bonus, which is given back at the end, after all attributes were cleared; the other way
    /// round it would be lost.
    /// </summary>
    public BonusesTest()
        : base(99)
    {
        LateGame.PrepareStreet(m_Player, c_Level);
        // Removes all other bonuses, except that of the money tree's level, without which it would grow nothing.
        var tree = House.Find(m_Player, BuildType.YaoQianShu)!.Value;
        House.All(m_Player).ToList().ForEach(static house => house.Data.ElfId = "");
        m_Player.Data.Attributes.Clear();
        // An empty warehouse makes the free space equal to the capacity. With 20 of 100 places
        // taken, a bonus of 100 percent would turn 80 into 180, which is a factor of 2.25 and not
        // 2.
        m_Player.Get<HomeData>().Goods.Clear();
        // Comfort has to start above zero, since the test can't compare with a value of zero.
        m_Player[CurrencyType.Comfort] = c_Many;
        m_Player.RaiseAttributes(tree.LevelRow!.Attr.Select(static attr => (attr.Attr, (float)attr.Num)));
    }

    public static TheoryData<AttrType> Bonuses => [.. s_Bonuses.Keys];

    [Theory]
    [MemberData(nameof(Bonuses))]
    public void A_bonus_brings_more_or_brings_it_sooner(AttrType type)
    {
        var (factor, measure) = s_Bonuses[type];
        var rows = World.Tables.DTAttributeDef.DataList.FindAll(row => row.AttrType == type);
        // A type without rows would otherwise pass without having been measured.
        Assert.NotEmpty(rows);
        foreach (var row in rows)
        {
            float before = measure(this, row);
            // Also keeps the division below from having a zero as its divisor.
            Assert.True(before > 0, $"There is nothing that {row.ID} could improve");
            var held = m_Player.Data.Attributes;
            float plain = held.GetValueOrDefault(row.ID);
            // A bonus in percent is raised by the row's Multiply, which is 100 percent. A fixed
            // one is raised by the measured value itself: 40 places get 40 more, so both kinds
            // lead to the same factor.
            held[row.ID] = plain + (row.IsFixedValue ? before : row.Multiply);
            float after = measure(this, row);
            // Put back before the assertion and before the next row, whose measurement would
            // otherwise contain this bonus, too.
            held[row.ID] = plain;
            Assert.True(MathF.Abs(after / before - factor) <= c_Tolerance, $"{row.ID} makes {after} of {before}");
        }
    }

    /// <summary>
    /// Compares sorted lists, so it fails for a type in the game's table that has no entry here,
    /// for an entry that the table doesn't know, and for a type that is both measured and listed as
    /// idle.
    /// </summary>
    [Fact]
    public void Every_bonus_is_known_here() =>
        Assert.Equal(
            World.Tables.DTAttributeDef.DataList.Select(static row => row.AttrType).Distinct().Order(),
            s_Bonuses.Keys.Concat(s_Idle).Order()
        );

    public static TheoryData<string> Returning => [.. s_Returning.Keys];

    /// <summary>
    /// Shows that using one up doesn't start the waiting time again. From a full count of 5, two
    /// uses leave 3. After one and a half periods one is back, and the third use leaves 3 again.
    /// Half a period later the next one must be there; if the third use had restarted the wait, 2
    /// would be left.
    /// </summary>
    [Theory]
    [MemberData(nameof(Returning))]
    public void Whoever_uses_up_more_waits_no_longer_for_the_next(string what)
    {
        var (period, use) = s_Returning[what];
        use(this);
        int left = use(this);
        int half = period() / 2;
        // One was refilled since then, and half of the time for the next has passed.
        World.ClockOffset += period() + half;
        Assert.Equal(left, use(this));
        // Subtracts the half instead of adding it, so that the two steps make exactly two periods
        // even when the period is odd.
        World.ClockOffset += period() - half;
        Assert.Equal(left, use(this));
    }

    /// <summary>
    /// Takes the bucket that is already there, because the count belongs to the item and a new
    /// bucket would hide the earlier taps.
    /// </summary>
    private int Tap()
    {
        var bucket =
            m_Player.Island.Items.FirstOrDefault(static item => item.ConfigId == ThingId.SandBucket) ?? CreateItem(ThingId.SandBucket);
        Ask(new C_ITEM_CLICK_GENERATE { X = bucket.Coord.X, Y = bucket.Coord.Y });
        return (int)bucket.CanClickCount;
    }

    /// <summary>
    /// The bag is emptied first and then filled with shells until the server refuses one. The bound
    /// of 99 * 99 ends the loop if a bag should never get full.
    /// </summary>
    private int FillBag()
    {
        ClearIsland();
        var things = m_Player.Get<BagData>().Things;
        things.Clear();
        while (things.Count < c_Many * c_Many && TrySend(new C_MAP_ITEM_ADD_PACK { ItemId = CreateItem(ThingId.Shell).ItemId })) { }

        return things.Count;
    }

    /// <summary>
    /// Counts in steps of 30, so the result may be up to 29 too high. For capacities of 1000 and
    /// 2000 that gives 1020 and 2010, a factor of 1.97, which is within the tolerance.
    /// </summary>
    private int FillPurse(CurrencyType type)
    {
        m_Player[type] = 0;
        while (!Purses.IsFull(m_Player, type))
        {
            m_Player[type] += c_Step;
        }

        return m_Player[type];
    }

    private int Sleep()
    {
        ClearIsland();
        var home = CreateItem(ThingId.ElfHouse);
        // The elf of the new house is there after the due events have run, and the search below
        // throws if there is none.
        Feature.RunDueEvents(m_Player);
        var elf = m_Player.Data.Elfs.First(elf => elf.HouseItemId == home.ItemId);
        elf.Capacity = 0;
        Ask(new C_ELF_SLEEP { ElfId = elf.ElfId });
        int start = World.Now;
        // Asks before it moves the clock, so an elf that is rested at once gives about 0 seconds.
        // An unchanged list of elfs means that it is still asleep.
        while (Ask<S_ELF_SLEEP_RECOVER_CAPACITY>(new C_ELF_SLEEP_RECOVER_CAPACITY { ItemId = home.ItemId }).Resource.ChangeElfs.Count == 0)
        {
            World.ClockOffset += c_Step;
        }

        return World.Now - start;
    }

    /// <summary>
    /// Product 0 stands for the first formula that the house knows at its level. The workshops are
    /// cleared so that the second measurement doesn't queue behind the first, and the ingredients
    /// are handed over beforehand.
    /// </summary>
    private HOME_ITEM_PRODUCT_QUEUE Make(int house, int product = 0)
    {
        var workshop = House.Find(m_Player, house)!.Value;
        product = product > 0 ? product : HomeRules.Formulas(World.Tables, workshop.Row, workshop.Level).Keys.First();
        m_Player.Get<ProductionData>().Workshops.Clear();
        Give(World.Tables.DTHomeItemDef[product].ProductNeeded);
        return Ask<S_HOME_BUILD_PRODUCT>(
            new C_HOME_BUILD_PRODUCT { BuildItemId = workshop.Item.ItemId, MakeConfigId = product }
        ).AddProductQueue;
    }

    // What guests pay for goods worth one coin, as the average of many.
    private float AskPrice()
    {
        // The array is needed because the orders are summed twice. A lazy sequence would invite
        // new guests for the second sum and divide the pay for some orders by the worth of others.
        var orders = Enumerable.Range(0, c_Many).Select(_ => Invite()).ToArray();
        return (float)orders.Sum(static order => order.RestaurantOrderReward.Num) / orders.Sum(static order => WorthOf(order.ItemList));
    }

    // The seconds until the next guest comes.
    private int Serve()
    {
        // Keeps the number of guests already served from having a say in the wait, as both
        // measurements then start from zero.
        Restaurant.Of(m_Player).ServedToday = 0;
        Give(Invite().ItemList);
        return Ask<S_HOME_RESTAURANT_ORDER_REWARD>(
            new C_HOME_RESTAURANT_ORDER_REWARD { BuildItemId = IdOf(BuildType.Restaurant), OrderId = 1 }
        ).RestaurantInfo.WaitTime;
    }

    private S_HOME_RESTAURANT_ORDER_REFRESH Invite()
    {
        // Without an old order in its place, the request makes a new one under the same OrderId.
        Restaurant.Of(m_Player).Orders.Clear();
        return Ask<S_HOME_RESTAURANT_ORDER_REFRESH>(
            new C_HOME_RESTAURANT_ORDER_REFRESH { BuildItemId = IdOf(BuildType.Restaurant), OrderId = 1 }
        );
    }

    /// <summary>
    /// Orders differ from one feast to the next, so the copper is divided by what the dishes sell
    /// for at one star. This makes the two measurements comparable.
    /// </summary>
    private float Feast()
    {
        string house = IdOf(BuildType.Restaurant);
        var order = Ask<S_HOME_FETE_INFO>(new C_HOME_FETE_INFO { BuildItemId = house }).OrderList[0];
        Give(order.ItemList);
        int copper = m_Player[CurrencyType.CopperCoin];
        Ask(
            new C_HOME_FETE_RECEPTION
            {
                BuildItemId = house,
                OrderId = order.OrderId,
                ItemList =
                {
                    order.ItemList.Select(static dish => new FETE_RECEPTION_ITEM
                    {
                        ProdId = dish.ProdId,
                        OrdinaryQuantity = dish.Quantity,
                    }),
                },
            }
        );
        return (float)(m_Player[CurrencyType.CopperCoin] - copper)
            / order.ItemList.Sum(static dish => World.Tables.DTCookbookStarUp.Get(dish.ProdId, 1)!.SellValue * dish.Quantity);
    }

    // How long the train is away, and by which factor it brings more than was promised.
    private (int Seconds, float Gain) SendTrain()
    {
        string house = IdOf(BuildType.Train);
        // Both lines undo the previous trip, so that an order with id 1 can be created and sent
        // again.
        Trains.Of(m_Player).Orders.Clear();
        Trains.Of(m_Player).SentToday = 0;
        var order = Ask<S_HOME_TRAIN_ORDER_CREATE>(new C_HOME_TRAIN_ORDER_CREATE { BuildItemId = house, OrderId = 1 });
        Give(order.ItemList);
        foreach (var carriage in order.ItemList)
        {
            Ask(
                new C_HOME_TRAIN_ORDER_LADING
                {
                    BuildItemId = house,
                    OrderId = 1,
                    ProdId = carriage.ProdId,
                }
            );
        }

        // Read after the last carriage was loaded, since the train's departure depends on it. The
        // clock is then moved by just this time to have the train back for the reward.
        int seconds = Trains.Of(m_Player).Orders[1].DepartInfo.WaitTime;
        int copper = m_Player[CurrencyType.CopperCoin];
        World.ClockOffset += seconds;
        Ask(new C_HOME_TRAIN_ORDER_REWARD { BuildItemId = house, OrderId = 1 });
        return (seconds, (float)(m_Player[CurrencyType.CopperCoin] - copper) / order.OrderReward[0].Num);
    }

    private (int Price, int Dishes) Cook(int kitchen)
    {
        var house = House.Find(m_Player, kitchen)!.Value;
        var recipe = Kitchens
            .RecipesOf(m_Player)
            .Where(recipe => KitchenRules.FoodTypesOf(house.Row.BuildType).Contains(recipe.FoodType))
            .MinBy(static recipe => recipe.Level)!;
        var needs = recipe.CookbookID_Ref!.ProductNeeded;
        Give(needs);
        // Counted after the ingredients were given, so the difference is what cooking really took.
        // A refund brings it to 0. Dishes are counted in both quantities of the reply.
        int before = needs.Sum(need => m_Player.CountOf(need.ID));
        var reply = Ask<S_HOME_KITCHEN_COOKBOOK>(
            new C_HOME_KITCHEN_COOKBOOK
            {
                BuildItemId = house.Item.ItemId,
                CookbookId = recipe.CookbookID,
                Quantity = 1,
            }
        );
        return (before - needs.Sum(need => m_Player.CountOf(need.ID)), reply.Quantity + reply.CeaseQuantity);
    }

    /// <summary>
    /// Backdates the last harvest instead of moving the clock. One hour shows how fast the tree
    /// grows, and 99 hours are meant to reach its upper limit.
    /// </summary>
    private int Shake(int seconds)
    {
        m_Player.Get<MoneyTreeData>().Since = World.Now - seconds;
        int copper = m_Player[CurrencyType.CopperCoin];
        Ask(new C_HOME_MONEY_TREE_REWARD { BuildItemId = IdOf(BuildType.YaoQianShu) });
        return m_Player[CurrencyType.CopperCoin] - copper;
    }

    private int Study()
    {
        var data = m_Player.Get<SchoolData>();
        // Forgets what was learned and what is being studied, so that the same lesson can begin
        // again.
        data.Levels.Clear();
        data.OpenId = 0;
        Give(World.Tables.DTTechTree[c_Lesson].LvUpItem);
        // A reply without waiting data means that the lesson needed no time and counts as 0.
        return Ask<S_HOME_TECH_TREE_STUDY>(
                new C_HOME_TECH_TREE_STUDY { BuildItemId = IdOf(BuildType.TechTree), TechTreeId = c_Lesson }
            ).WaitUnlockTechTreeData?.WaitTime
            ?? 0;
    }

    private string IdOf(BuildType kind) => House.Find(m_Player, kind)!.Value.Item.ItemId;

    /// <summary>
    /// Worth is counted in warehouse prices, which gives AskPrice a measure that doesn't depend on
    /// what the guests order.
    /// </summary>
    private static int WorthOf(IEnumerable<ORDER_ITEM_LIST> goods) =>
        goods.Sum(static item => World.Tables.DTHomeItemDef[item.ItemId].WareHousePrice * item.Quantity);

    private void Give(IEnumerable<ORDER_ITEM_LIST> goods) =>
        Give(goods.Select(static item => new ItemNumGroup(item.ItemId, item.Quantity)));

    /// <summary>
    /// The RESOURCE takes up the changes that a reply would carry, and nobody reads it here.
    /// </summary>
    private void Give(IEnumerable<ItemNumGroup> price) => price.ToList().ForEach(part => m_Player.Give(part.ID, part.Num, new RESOURCE()));
}
