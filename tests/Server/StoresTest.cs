/*
 * Sends shop requests for one player and checks what the server takes, gives and refuses, for the
 * stalls with shelves and for the exchange stores. Reading Shelves or Info sends a request each
 * time, and that request is itself a step in the tests: a stall must have been looked at before it
 * sells, and a look after midnight brings in the new goods. Buy, Open and Refresh only build
 * messages, which Ask or AssertRefused then sends. Time is moved by World.ClockOffset, either for
 * the rest of a test or, with Later, for one action only.
 */
using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The market's stalls sell what the player has seen there, at the price that was shown.</summary>
public sealed class StoresTest() : PlayerTest(12)
{
    private const int c_Egg = 201;
    private const int c_Find = 401;
    private const int c_Home = 301;
    private const int c_ForAdvert = 501;
    private const int c_Decoration = 709;

    /// <summary>
    /// Every read asks the server again, so two reads around a purchase show the shelf before and
    /// after it. Field ids have to differ across all stalls, since ToDictionary throws on a
    /// duplicate key.
    /// </summary>
    private Dictionary<int, SHOP_FIELD> Shelves =>
        Info.Shop.SelectMany(static shop => shop.ShopFieldList).ToDictionary(static shelf => shelf.FieldId);
    private S_USER_SHOP_INFO Info => Ask<S_USER_SHOP_INFO>(new C_USER_SHOP_INFO());

    [Fact]
    public void A_week_goes_on_after_a_journey_back_into_its_first_day()
    {
        int monday = World.MondayOf(World.Today) + 14;
        // Each pair is a day and the Monday expected for it. Five days before the chosen Monday is
        // still in the week that began at monday - 7. The clock then goes to Tuesday, back to
        // Monday and on to Wednesday, and all three must give the same week.
        foreach (var (day, week) in ((int, int)[])[(monday - 5, monday - 7), (monday + 1, monday), (monday, monday), (monday + 2, monday)])
        {
            World.ClockOffset += (day - World.Today) * World.Day;
            Assert.Equal(week, m_Player.Monday);
        }
    }

    [Fact]
    public void Each_egg_costs_more_than_the_last_until_midnight()
    {
        const int twoEggs = 250006;
        const int clubsPurchases = 320006;
        m_Player[CurrencyType.Gold] = 1000;
        // Refused with 1000 gold in hand, because the player hasn't looked at the stall yet. The
        // read of Shelves on the next line is what makes the later purchases possible.
        AssertRefused(Buy(c_Egg));
        Assert.Equal(60, Shelves[c_Egg].Price);
        var task = TakeContestTask(clubsPurchases);
        // Tuple elements are evaluated from left to right, so the purchase has been made by the
        // time the task's count is read.
        Assert.Equal((3, 3), (Ask<S_USER_SHOP_BUY>(Buy(c_Egg, 3)).Resource.WaitPlaceItems.Count, task.Count));
        // The price rises by 30 with each egg: 60 + 90 + 120 = 270 for three, and the fourth would
        // cost 150.
        Assert.Equal((1000 - 60 - 90 - 120, 150, 3), (m_Player[CurrencyType.Gold], Shelves[c_Egg].Price, Shelves[c_Egg].BuyCount));
        // Eggs that were bought today count for a new task that asks for buying some.
        Assert.Equal(2, Tasks.CreateTask(m_Player, twoEggs).Count);
        // Quantities that aren't positive must not turn a payment into a gain, and a huge one must
        // not pass because its total overflows.
        foreach (int forged in new[] { 0, -1, 100, int.MaxValue })
        {
            AssertRefused(Buy(c_Egg, forged));
        }

        Later(
            World.StartOf(World.Today + 1) - World.Now,
            () =>
            {
                // As long as the client hasn't asked for new goods, yesterday's goods and prices are valid.
                Ask(Buy(c_Egg));
                // The fourth egg still costs 150, so 1000 - 270 - 150 = 580 gold is left, although
                // the day has changed.
                Assert.Equal(1000 - 60 - 90 - 120 - 150, m_Player[CurrencyType.Gold]);
                // This read of Shelves asks for the new goods and the price starts at 60 again. A
                // new task about eggs begins at 0, so not even the egg bought a moment ago counts
                // for it.
                Assert.Equal((60, 0), (Shelves[c_Egg].Price, Tasks.CreateTask(m_Player, twoEggs).Count));
            }
        );
    }

    [Fact]
    public void Who_looked_while_the_clock_was_ahead_finds_new_goods_as_soon_as_others()
    {
        // Looks at the stalls a year ahead (365 days of 86400 seconds) and comes back. What was
        // stored then has a date in the future, and the checks below make sure that the player
        // needn't wait for that date.
        Later(31_536_000, () => Assert.NotEmpty(Shelves));
        Assert.Equal((World.StartOf(World.Today + 1), World.Now + 14400), (Info.ShopRefreshAt, Info.DiscountShopRefreshAt));
        m_Player[CurrencyType.Gold] = 100;
        Ask(Buy(c_Egg));
        // Four hours later the discount stall has been refilled. Its next refresh is then almost
        // four hours away again, and not already past.
        Later(14400, () => Assert.True(Info.DiscountShopRefreshAt > World.Now + 14000));
        Later(World.Day, () => Assert.Equal(60, Shelves[c_Egg].Price));
    }

    [Fact]
    public void Finds_are_what_the_player_may_have_and_others_come_for_a_price()
    {
        const int rising = 4018;
        const int threePieces = 4001;
        // Only goods with ids from 4001 to 4999 are checked here, and each must have its unlock
        // condition met for this player.
        Assert.All(
            Shelves.Values.Where(static field => field.GoodsId is > 4000 and < 5000),
            field => Assert.True(Conditions.IsMet(m_Player, World.Tables.DTStoreGoods[field.GoodsId].UnlockCondition))
        );
        var first = Shelves[c_Find];
        // The first find may cost any currency, so both gold and that currency are filled up. This
        // lets the whole limit be bought in one request.
        m_Player[CurrencyType.Gold] = m_Player[(CurrencyType)first.CostCurrency] = 5000;
        m_Player[CurrencyType.Diamond] = 5000;
        int limit = World.Tables.DTStoreGoods[first.GoodsId].BuyLimit;
        Ask(Buy(c_Find, limit));
        // Some prices rise up to a limit.
        m_Player.Get<StallsData>().Shelves[c_Find] = new ShelfData { Goods = rising, Bought = 9 };
        // The shelf's data was replaced, so the result doesn't depend on which goods were drawn.
        // After nine purchases the price has reached CostLimit and stays there.
        Assert.Equal(World.Tables.DTStoreGoods[rising].CostLimit, Shelves[c_Find].Price);
        m_Player.Get<StallsData>().Shelves[c_Find] = new ShelfData { Goods = threePieces };
        Assert.Equal(3, Ask<S_USER_SHOP_BUY>(Buy(c_Find)).Resource.WaitPlaceItems.Count);
        // One purchase and two more make three, and the next is refused. Purchases are counted and
        // not pieces, since the first alone brought three pieces.
        Ask(Buy(c_Find, 2));
        AssertRefused(Buy(c_Find));
        // Read only now, because the purchases above may have been paid in diamonds. The four
        // refused refreshes that follow must not change the number.
        int diamonds = m_Player[CurrencyType.Diamond];
        AssertRefused(Refresh(StallRules.ForRight));
        AssertRefused(Refresh(StallRules.ForTicket));
        AssertRefused(new C_USER_SHOP_REFRESH { Type = StallRules.ForTicket, MapId = (int)MapType.Mock });
        AssertRefused(new C_USER_SHOP_REFRESH { Type = StallRules.ForDiamonds, MapId = (int)MapType.Travel });
        int end = Info.DiscountShopRefreshAt;
        Later(
            60,
            () =>
            {
                var reply = Ask<S_USER_SHOP_REFRESH>(Refresh(StallRules.ForDiamonds));
                // Refreshing 60 seconds later moves the end by 60 seconds, so the waiting time
                // starts anew. It costs 20 diamonds and brings three different goods.
                Assert.Equal(
                    (end + 60, diamonds - 20, 3),
                    (
                        reply.DiscountShopRefreshAt,
                        m_Player[CurrencyType.Diamond],
                        reply.ShopFieldList.Select(static field => field.GoodsId).Distinct().Count()
                    )
                );
                Assert.Equal(0, Shelves[c_Find].BuyCount);
            }
        );
        Rights.Grant(
            m_Player,
            [
                .. World
                    .Tables.DTRightsTotal.DataList.Where(static row => row.NewRightsType.Item1 == RightsType.FreeRefreshStore)
                    .Take(1)
                    .Select(static row => row.ID),
            ]
        );
        // Uses up every free refresh that the right gives. One more must be refused and not paid
        // for in another way.
        int free = Rights.UsesLeft(m_Player, RightsType.FreeRefreshStore);
        for (int i = 0; i < free; i++)
        {
            Ask(Refresh(StallRules.ForRight));
        }

        AssertRefused(Refresh(StallRules.ForRight));
    }

    [Fact]
    public void New_goods_are_others_than_before()
    {
        m_Player[CurrencyType.Diamond] = 10000;
        int[] last = GoodsOf(TukStoreType.Special);
        for (int i = 0; i < 20; i++)
        {
            Ask(Refresh(StallRules.ForDiamonds));
            int[] now = GoodsOf(TukStoreType.Special);
            // Goods are compared with those just before only, so they may return after two
            // refreshes. At 20 diamonds each, the 20 rounds cost 400 of the 10000.
            Assert.Empty(now.Intersect(last));
            last = now;
        }
    }

    [Fact]
    public void Cloudrow_has_something_new_every_day()
    {
        // The island is older than some shelves of today.
        Assert.NotEmpty(Shelves);
        // Two shelves are taken away after the first look, as if the player's data were from a
        // time before they existed. The next request has to add them.
        m_Player.Get<StallsData>().Shelves.Remove(c_Decoration);
        m_Player.Get<StallsData>().Shelves.Remove(c_Decoration + 1);
        int[] last = GoodsOf(TukStoreType.Mock);
        for (int day = 0; day < 7; day++)
        {
            World.ClockOffset += World.Day;
            int[] now = GoodsOf(TukStoreType.Mock);
            // The number of goods stays the same from day to day and exactly two of them are new,
            // compared with the day before.
            Assert.Equal((last.Length, 2), (now.Length, now.Except(last).Count()));
            last = now;
        }
    }

    [Fact]
    public void Shelves_open_one_after_another_for_their_price_and_stay_open()
    {
        const int next = c_Find + 3;
        const int second = next + 1;
        const int third = second + 1;
        m_Player.Data.Level = 18;
        m_Player[CurrencyType.Diamond] = 75;
        // Of the closed shelves only the next one is shown.
        Assert.Equal((StallRules.Openable, false), (Shelves[next].Status, Shelves.ContainsKey(second)));
        // The shelf after the next one can't be opened out of turn.
        AssertRefused(Open(second));
        Assert.NotEqual(0, Ask<S_USER_SHOP_UNLOCK>(Open(next)).GoodsId);
        AssertRefused(Open(next));
        Assert.Equal((StallRules.OnSale, StallRules.Openable), (Shelves[next].Status, Shelves[second].Status));
        Ask(Open(second));
        AssertRefused(Open(third));
        // Both shelves together cost 70 of the 75 diamonds. After the four hours in which goods
        // change, the second is still on sale and the 5 diamonds are untouched, so opening is paid
        // for once.
        Later(14400, () => Assert.Equal((StallRules.OnSale, 5), (Shelves[second].Status, m_Player[CurrencyType.Diamond])));
    }

    [Fact]
    public void Houses_come_as_sites_adverts_pay_for_one_and_closed_stalls_sell_nothing()
    {
        m_Player[CurrencyType.Wood] = 100;
        Assert.True(Shelves.ContainsKey(c_ForAdvert));
        // On Cloudrow the player can't see whether the island has room, so a purchase there isn't refused for want of it.
        FillIsland();
        var site = Ask<S_USER_SHOP_BUY>(Buy(c_Home)).Resource.WaitPlaceItems.Single();
        // The purchase brings a building site, and its ItemConfigId names the house that will
        // stand there.
        Assert.Equal((220901u, 220101u), (site.ConfigId, site.ItemConfigId));
        // A plain purchase doesn't get the goods that are meant for watching an advert.
        AssertRefused(Buy(c_ForAdvert));
        m_Player.Data.Level = 2;
        // Below the level for the stalls even looking is refused. The home is refused too,
        // although the player saw that shelf earlier.
        AssertRefused(new C_USER_SHOP_INFO());
        AssertRefused(Buy(c_Home));
    }

    [Fact]
    public void Exchange_stores_sell_no_dress_twice()
    {
        const int frock = 10401;
        const int another = 10402;
        m_Player[CurrencyType.ElfClothCoin] = 1000;
        var buy = new C_GET_STORE_SHOP_BUY { GoodsId = frock, Quantity = 1 };
        m_Player.Give(World.Tables.DTStoreProduct[frock].ItemID, 1, new CommonMap.RESOURCE());
        AssertRefused(buy);
        // The frock came from elsewhere, yet the store lists it as bought once, and the refused
        // purchase has cost nothing.
        Assert.Equal(
            (1, 1000),
            (
                Ask<S_GET_STORE_SHOP>(new C_GET_STORE_SHOP { Type = 1 })
                    .List.SelectMany(static store => store.GoodsList)
                    .Single(static goods => goods.GoodsId == frock)
                    .PurchaseQuantity,
                m_Player[CurrencyType.ElfClothCoin]
            )
        );
        buy.GoodsId = another;
        AssertRefused(new C_GET_STORE_SHOP_BUY { GoodsId = another, Quantity = int.MaxValue });
        Ask(buy);
        AssertRefused(buy);
    }

    [Fact]
    public void Exchange_stores_sell_several_at_once_and_never_more_than_they_have()
    {
        const int egg = 10106;
        const int clubsEgg = 20101;
        m_Player[CurrencyType.PrizeNormalPoints] = 5 * 15;
        var buy = new C_GET_STORE_SHOP_BUY { GoodsId = egg, Quantity = 3 };
        Ask(buy);
        // Three of the five affordable eggs cost 45 of 75 points. The 30 that are left don't pay
        // for another three.
        Assert.Equal((2 * 15, 3), (m_Player[CurrencyType.PrizeNormalPoints], m_Player.Get<ExchangesData>().Goods[egg].Count));
        // First the player has too few points, and then there aren't enough pieces left.
        AssertRefused(buy);
        m_Player[CurrencyType.PrizeNormalPoints] = 1000;
        // The store has six: 3 + 4 is refused and 3 + 3 is accepted, after which nothing is left.
        AssertRefused(new C_GET_STORE_SHOP_BUY { GoodsId = egg, Quantity = 4 });
        Ask(buy);
        Assert.Equal(1000 - 3 * 15, m_Player[CurrencyType.PrizeNormalPoints]);
        AssertRefused(buy);
        // The club's store is only for members.
        m_Player[CurrencyType.DonateCoin] = 1000;
        AssertRefused(new C_GET_STORE_SHOP_BUY { GoodsId = clubsEgg, Quantity = 1 });
        // The limit is reset after four weeks.
        Later(28 * World.Day, () => Ask(buy));
    }

    [Fact]
    public void Some_pay_less_on_Cloudrow()
    {
        const int tenPercent = 360402;
        m_Player.Data.Level = 30;
        Feature.RunDueEvents(m_Player);
        // The shelf is read before the right is granted, so its price is the full one from which
        // the discount is worked out.
        var shelf = Info.Shop.Single(static shop => shop.ShopType == (int)TukStoreType.MockSpecial).ShopFieldList[0];
        m_Player[CurrencyType.CopperCoin] = 10000;
        Rights.Grant(m_Player, [tenPercent]);
        Ask(Buy(shelf.FieldId));
        int left = 10000 - StallRules.Discounted(shelf.Price, 10);
        Assert.Equal(left, m_Player[CurrencyType.CopperCoin]);
        // Makes sure that rounding hasn't swallowed the discount, in which case the check above
        // would prove nothing.
        Assert.True(StallRules.Discounted(shelf.Price, 10) < shelf.Price);
        // Another shelf costs less too.
        Ask(Open(604));
        Assert.Equal(left - 90, m_Player[CurrencyType.CopperCoin]);
    }

    [Fact]
    public void As_many_are_offered_as_can_be_paid_and_not_one_more()
    {
        const int many = 3;
        foreach (var goods in World.Tables.DTStoreGoods.DataList.Where(static goods => goods.CostFirst > 0))
        {
            int purse = Enumerable
                .Range(0, many)
                .Sum(bought => StallRules.PriceAfter(goods.CostFirst, bought, goods.CostIncrease, goods.CostLimit));
            // With a first price of 60 and a rise of 30, three cost 270: a purse of 270 must give
            // 3, and 269 must give 2. The cap passed to AffordableCount is 6, so the purse decides
            // and not the cap. Goods that cost nothing are left out, since no purse limits them.
            Assert.Equal((many, many - 1), (MostFor(purse), MostFor(purse - 1)));

            int MostFor(int purse) => StallRules.AffordableCount(purse, 2 * many, goods.CostFirst, goods.CostIncrease, goods.CostLimit);
        }
    }

    /// <summary>
    /// Asks for the stalls anew, so it also brings in goods that are due. Shelves without goods
    /// have the id 0 and are dropped.
    /// </summary>
    private int[] GoodsOf(TukStoreType stall) =>
        [
            .. Info
                .Shop.Single(shop => shop.ShopType == (int)stall)
                .ShopFieldList.Select(static field => field.GoodsId)
                .Where(static goods => goods > 0),
        ];

    private static C_USER_SHOP_BUY Buy(int field, int count = 1) => new() { FieldId = field, Quantity = count };

    private static C_USER_SHOP_UNLOCK Open(int field) => new() { FieldId = field };

    private static C_USER_SHOP_REFRESH Refresh(int type) => new() { Type = type, MapId = (int)MapType.Merge };

    /// <summary>
    /// Moves the clock for one action and puts it back even if an assertion fails, because the
    /// offset is static and would otherwise reach later checks. What the action changes in the
    /// player's data stays.
    /// </summary>
    private static void Later(int seconds, Action test)
    {
        int before = World.ClockOffset;
        World.ClockOffset += seconds;
        try
        {
            test();
        }
        finally
        {
            World.ClockOffset = before;
        }
    }
}
