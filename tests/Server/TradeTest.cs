/*
 * Tests the market against a running server with a database of its own. Time is divided into
 * periods of 36000 seconds: 5400 of preview, 28800 in which the stalls buy, and a rest until the
 * next market. Enter makes a player ready, NextMarket moves the clock, and Look, Sell, LogOf and
 * Take send one request each. Have and SealsOf go past the protocol and change or read a player in
 * a transaction on the server. The wall clock is stopped, so time passes only where a test moves
 * World.ClockOffset.
 */
using Activity;
using CommonMap;
using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The market comes to all players at the same time. Players and neighbours sell at each other's stalls.</summary>
public sealed class TradeTest(Xunit.Abstractions.ITestOutputHelper output) : IAsyncLifetime
{
    /// <summary>
    /// The currency as a config id, so that Have can give it like anything else.
    /// </summary>
    private const int c_Seals = (int)CurrencyType.YuanBao;

    /// <summary>
    /// xUnit makes a new instance of the class for each test, so no test sees the database of
    /// another.
    /// </summary>
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry-market").FullName;
    private GameServer m_Server = null!;

    public async Task InitializeAsync()
    {
        TestTime.Reset();
        // With the wall clock stopped, sums and times can be compared exactly, however long a test
        // takes.
        WallClock.Stop();
        m_Server = await GameServer.Start(ContentFolder.Path, Path.Combine(m_Folder, "server.db"));
        // Goes to 10 seconds after the next multiple of 36000. If the clock is 100 seconds into a
        // period, it moves on by 35900 + 10. At the very start of a period it moves on by a whole
        // one. These 10 seconds are still within the preview.
        NextMarket(10);
    }

    /// <summary>
    /// The clock is static and outlives the test, so it has to be set back. The server must let go
    /// of its database before the folder can be deleted.
    /// </summary>
    public async Task DisposeAsync()
    {
        WallClock.Resume();
        World.ClockOffset = 0;
        await m_Server.DisposeAsync();
        Directory.Delete(m_Folder, recursive: true);
    }

    [Fact]
    public async Task Whoever_was_at_a_later_market_is_told_of_none_before_it()
    {
        using var one = await Enter("one", "Ada");
        Assert.True((await Look(one)).Reply!.StartTime <= World.Now);
        NextMarket(10);
        // This look makes the later market the one that the player was at last.
        await Look(one);
        // One whole period back is 10 seconds into the market before. The player still gets the
        // later one, whose start now lies ahead.
        World.ClockOffset -= 36000;
        Assert.True((await Look(one)).Reply!.StartTime > World.Now);
    }

    [Fact]
    public async Task Two_players_sell_at_each_others_stalls_until_the_market_leaves()
    {
        using var one = await Enter("one", "Ada");
        using var two = await Enter("two", "Ben");
        var stall = (await Look(one)).Reply!;
        // A new player's stall is of level 1 and has four wishes. The two differences are the
        // lengths of the preview and of the time for selling.
        Assert.Equal(
            (one.UserId, 1, 4, false, 5400, 28800),
            (
                stall.MerchantUserId,
                stall.Level,
                stall.ProductList.Count,
                stall.IsVisitUser,
                stall.PreviewEndTime - stall.StartTime,
                stall.MerchantEndTime - stall.PreviewEndTime
            )
        );
        Assert.All(
            stall.ProductList,
            static wish => Assert.True(wish is { Price: > 0, Count: 0, HaveCount: 0, TextA: not "", TextB: not "" })
        );
        var wanted = stall.ProductList[0];
        // 20 are far more than can be sold, so the refusals below can't come from a lack of
        // things.
        await Have(one, wanted.ItemId, 20);
        // The stalls aren't open yet.
        Assert.NotEqual(0, (await Sell(one, one.UserId, wanted.ProductId, 1)).Error);
        // From 10 seconds after the start to 5410, just after the stalls open.
        World.ClockOffset += 5400;
        // A product that exists in the table but isn't wanted at this stall.
        int strange = World.Tables.DTSocialProduct.DataList.First(row => stall.ProductList.All(wish => wish.ProductId != row.ID)).ID;
        // Nothing, less than nothing, one more than the 3 that are accepted below, a number that
        // can overflow when multiplied by a price, and the product that isn't wanted.
        foreach (
            var (product, count) in ((int, int)[])
                [(wanted.ProductId, 0), (wanted.ProductId, -1), (wanted.ProductId, 4), (wanted.ProductId, int.MaxValue), (strange, 1)]
        )
        {
            Assert.NotEqual(0, (await Sell(one, one.UserId, product, count)).Error);
        }

        // A refused request has no reply and gives the default tuple, so the comparison fails with
        // readable values instead of a null reference. Guests and visits stay at 0, because this
        // is the player's own stall.
        Assert.Equal(
            (3, 0, 0),
            (await Sell(one, one.UserId, wanted.ProductId, 3)).Reply is { } sold
                ? (sold.SellCount, sold.ServeCount, sold.VisitCount)
                : default
        );
        // 17 things are left, but this product has had its sale at this market.
        Assert.NotEqual(0, (await Sell(one, one.UserId, wanted.ProductId, 1)).Error);
        Assert.Equal(
            (3, 17, 3 * wanted.Price),
            (await Look(one)).Reply is { } after
                ? (after.ProductList[0].Count, after.ProductList[0].HaveCount, after.CopperTotalGain)
                : default
        );
        // The player began without seals, so the whole purse comes from this sale.
        Assert.Equal(3 * wanted.Price, await SealsOf(one));

        // Only friends and members of the same club can sell at a stall. Its owner gets a share of each sale.
        var theirs = (await Look(one, two.UserId)).Reply!;
        await Have(one, theirs.ProductList[0].ItemId, 5);
        Assert.False(theirs.IsVisitUser);
        Assert.NotEqual(0, (await Sell(one, two.UserId, theirs.ProductList[0].ProductId, 1)).Error);
        // A friendship is kept on both sides, so both ties are set. The transaction of one player
        // reaches the other through People.
        await m_Server.People.RunTransaction(
            one.UserId,
            each => Friends.TieOf(each, two.UserId).Since = Friends.TieOf(each.People[two.UserId], each.UserId).Since = 1
        );
        Assert.True((await Look(one, two.UserId)).Reply is { IsVisitUser: true, IsFriend: true });
        // The numbers of visits and of guests in one market are limited.
        await Look(two);
        var row = World.Tables.DTSocialLevel[1];
        // Visits are at their limit, then guests are, then both are one below it. Only the last
        // case leaves room for a visit.
        foreach (
            var (visits, guests) in ((int, int)[])[(row.VisitCount, 0), (0, row.ReceiveCount), (row.VisitCount - 1, row.ReceiveCount - 1)]
        )
        {
            await m_Server.People.RunTransaction(
                one.UserId,
                each =>
                {
                    var mine = each.Get<MarketData>();
                    var others = each.People[two.UserId].Get<MarketData>().Guests;
                    mine.Visits.Clear();
                    others.Clear();
                    // Made-up entries fill the lists up to the wanted number. A number of 0 gives
                    // an empty range and leaves the list empty.
                    mine.Visits.Add(Enumerable.Range(1, visits).ToDictionary(static id => id, static _ => new SalesData()));
                    // The shares of these guests count as taken, so that none of them is open.
                    others.AddRange(Enumerable.Range(1, guests).Select(static id => new GuestData { UserId = id, IsTaken = true }));
                    return true;
                }
            );
            Assert.Equal(visits < row.VisitCount && guests < row.ReceiveCount, (await Look(one, two.UserId)).Reply!.IsVisitUser);
        }

        // Without this, the made-up visits and guests would be counted in the numbers expected
        // next.
        await m_Server.People.RunTransaction(
            one.UserId,
            each =>
            {
                each.Get<MarketData>().Visits.Clear();
                each.People[two.UserId].Get<MarketData>().Guests.Clear();
                return true;
            }
        );
        // SellCount is still the 3 from the player's own stall, although 2 things were sold here.
        // The visit and the guest are counted as one each.
        Assert.Equal(
            (3, 1, 1),
            (await Sell(one, two.UserId, theirs.ProductList[0].ProductId, 2)).Reply is { } visit
                ? (visit.SellCount, visit.ServeCount, visit.VisitCount)
                : default
        );
        // 2 + 1 would be no more than the 3 sold at the first stall, so it is the second sale of a
        // product that is refused, not the number.
        Assert.NotEqual(0, (await Sell(one, two.UserId, theirs.ProductList[0].ProductId, 1)).Error);
        int paid = 2 * theirs.ProductList[0].Price;
        // At level 1 the owner gets a tenth, rounded down but at least 1. Two things at a price of
        // 4 bring 8 seals, and the share is 1 instead of 0.
        int share = Math.Max(1, paid / 10);
        var guest = Assert.Single((await LogOf(two)).Reply!.List);
        Assert.Equal(
            ("Ada", theirs.ProductList[0].ProductId, 2, share, 0),
            (
                guest.NickName,
                guest.SocialMerchantSellProductId,
                guest.SocialMerchantSellCount,
                guest.SocialMerchantServeBonus,
                guest.SocialMerchantServeBonusStatus
            )
        );
        // The owner has to ask for a share while the market is there. This one belongs to a single
        // guest, named by the id from the log.
        Assert.Equal([guest.Id], (await Take(two, 1, guest.Id)).Reply!.Ids);
        Assert.NotEqual(0, (await Take(two, 1, guest.Id)).Error + (await Take(two, 2)).Error);
        Assert.Equal(share, await SealsOf(two));
        // The latest guest comes first in the list.
        await m_Server.People.RunTransaction(two.UserId, static each => each.Get<StallData>().Level = 5);
        await Have(one, theirs.ProductList[1].ItemId, 1);
        Assert.Equal(0, (await Sell(one, two.UserId, theirs.ProductList[1].ProductId, 1)).Error);
        // Two sales were made at this friend's stall, but the closeness is that of one.
        Assert.Equal(
            World.Tables.DTGlobalConstant.Data.FriendsSellItemLike,
            await m_Server.People.RunTransaction(two.UserId, each => Friends.ClosenessOf(each, one.UserId))
        );
        Assert.Equal(
            [theirs.ProductList[1].ProductId, theirs.ProductList[0].ProductId],
            (await LogOf(two)).Reply!.List.Select(static each => each.SocialMerchantSellProductId)
        );
        Assert.Equal(Math.Max(1, theirs.ProductList[1].Price / 4), (await LogOf(two)).Reply!.List[0].SocialMerchantServeBonus);
        paid += theirs.ProductList[1].Price;
        Assert.Contains(
            (await two.Ask<S_FRIEND_VISITORS_INFO>(new C_FRIEND_VISITORS_INFO())).Reply!.FriendVisitorsList,
            static each => each.VisitorsData.Contains(4)
        );

        // When the market ends, open shares are paid. The next one begins with new limits.
        await Have(two, wanted.ItemId, 1);
        Assert.Equal(0, (await Sell(two, one.UserId, wanted.ProductId, 1)).Error);
        NextMarket(5400);
        // The market is settled among the due events of its owner. The push shows that something
        // was paid without a request.
        Assert.NotEmpty(
            await m_Server.People.RunTransaction(
                one.UserId,
                static each => Feature.RunDueEvents(each) ? each.Pushes.OfType<User.S_PUSH_RESOURCE>().ToArray() : []
            )
        );
        Assert.True((await Look(one)).Reply is { SellCount: 0, VisitCount: 0, ServeCount: 0 });
        Assert.Empty((await LogOf(one)).Reply!.List);
        // Ask drops pushes that come before its reply, so the report has to arrive after the
        // answer to LogOf.
        var told = await one.WaitForPush<S_ACTIVITY_SOCIAL_MERCHANT_SETTLE>();
        int shared = Math.Max(1, wanted.Price / 10);
        // The purse was empty at first and nothing was spent, so it must hold the same sum as the
        // report: own sales, sales at the other stall and the share of the guest.
        int all = 3 * wanted.Price + paid + shared;
        Assert.Equal((3 * wanted.Price, paid, shared, all), (told.TotalSelfSell, told.TotalVisitSell, told.TotalServeBonus, told.Total));
        Assert.Equal(all, await SealsOf(one));

        // A player who does nothing at the next market still gets shares of what others sell, but no report at its end.
        wanted = (await Look(one)).Reply!.ProductList[0];
        await Have(two, wanted.ItemId, 1);
        Assert.Equal(0, (await Sell(two, one.UserId, wanted.ProductId, 1)).Error);
        NextMarket(5400);
        Assert.Null(
            await m_Server.People.RunTransaction(
                one.UserId,
                static each =>
                {
                    Feature.RunDueEvents(each);
                    // The report that waits to be sent. It stays null here, while the higher sum
                    // below shows that the share was paid all the same.
                    return each.Get<StallData>().Untold;
                }
            )
        );
        Assert.True(await SealsOf(one) > all);
    }

    [Fact]
    public async Task The_exchange_table_knows_levels_limits_and_what_somebody_wears_already()
    {
        using var one = await Enter("one", "Ada");
        Task<(S_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY? Reply, int Error)> Buy(int id, int count = 1) =>
            one.Ask<S_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY>(new C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY { Id = id, Count = count });
        async Task<S_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE> Table() =>
            (await one.Ask<S_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE>(new C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE())).Reply!;
        Assert.True((await Table()).EndTime > World.Now);
        // The player has no seals yet.
        Assert.NotEqual(0, (await Buy(1)).Error);
        await Have(one, c_Seals, 1000);
        Assert.Equal((1, 2), (await Buy(1, 2)).Reply is { } bought ? (bought.Id, bought.BuyCount) : default);
        // Relies on the entry with id 1 being the first in the list.
        Assert.Equal(1000 - 2 * (await Table()).List[0].Price, await SealsOf(one));
        Assert.Equal((0, 0), ((await Buy(2)).Error, (await Buy(2)).Error));
        // Ids 1 and 2 have been bought twice by now, and id 3 is tried with nothing, less than
        // nothing and too many.
        foreach (var (id, count) in ((int, int)[])[(1, 1), (2, 1), (3, 0), (3, -1), (3, 4), (6, 1), (99, 1)])
        {
            Assert.NotEqual(0, (await Buy(id, count)).Error);
        }

        // The refused purchases must not have been counted.
        Assert.Equal(2, (await Table()).List.Single(static each => each.Id == 1).BuyCount);
        // A coat that the player already has is left out, but not during the market in which it was bought.
        await m_Server.People.RunTransaction(one.UserId, static player => player.Get<StallData>().Level = 3);
        int coat = (await Table()).List.Single(static each => each.Id == 10).ConfigId;
        Assert.Equal(0, (await Buy(10)).Error);
        Assert.Contains((await Table()).List, each => each.ConfigId == coat);
        // Moves to the first second of the next market, where the table is made anew and the
        // purchases are counted from 0.
        NextMarket();
        var next = (await Table()).List;
        Assert.DoesNotContain(next, each => each.ConfigId == coat);
        Assert.All(next, static each => Assert.Equal(0, each.BuyCount));
    }

    [Fact]
    public async Task A_stall_asks_for_what_its_owner_can_make_and_stays_with_it()
    {
        using var one = await Enter("one", "Ada");
        // Tells the things that lie in the bag from other kinds of goods by the type of their
        // config id.
        static bool IsOfIsland(ACTIVITY_SOCIAL_MERCHANT_PRODUCT wish) => World.Tables.GetConfigIdType(wish.ItemId) == ConfigIdType.ItemId;
        var before = (await Look(one)).Reply!.ProductList;
        Assert.All(before, static wish => Assert.True(IsOfIsland(wish)));
        await m_Server.People.RunTransaction(
            one.UserId,
            static player =>
            {
                LateGame.PrepareStreet(player, 10);
                return true;
            }
        );
        // The wishes are chosen once for each market. What the player can make since then changes
        // only the next choice.
        Assert.Equal(
            before.Select(static wish => wish.ProductId),
            (await Look(one)).Reply!.ProductList.Select(static wish => wish.ProductId)
        );
        NextMarket();
        // Now just two wishes are for things of the island, and the others are for something else.
        Assert.Equal(2, (await Look(one)).Reply!.ProductList.Count(IsOfIsland));
    }

    [Fact]
    public async Task A_stall_grows_in_a_month_among_neighbours()
    {
        using var one = await Enter("one", "Ada");
        int level = 1;
        int guests = 0;
        var grownOn = new Dictionary<int, int>();
        // Friends on both sides, since only friends and members of the same club sell at a stall.
        foreach (int id in Neighbours.Ids.Take(8))
        {
            await m_Server.People.RunTransaction(
                one.UserId,
                each => Friends.TieOf(each, id).Since = Friends.TieOf(each.People[id], each.UserId).Since = 1
            );
        }

        for (int day = 1; day <= 45; day++)
        {
            // A typical player comes to two markets a day, and has a good half of what is wanted at the own stall and at those of two friends.
            for (int time = 0; time < 2; time++)
            {
                // 16200 seconds after the start, so the stalls have been open for 10800 and stay
                // open for another 18000.
                NextMarket(3 * 5400);
                foreach (int owner in Neighbours.Ids.Take(2).Prepend(one.UserId))
                {
                    await SellHalf(one, owner);
                }

                // Gives the neighbours time to come. The log has to be read before the next
                // market, which begins with an empty one.
                World.ClockOffset += 4 * World.Hour;
                guests += (await LogOf(one)).Reply!.List.Count;
            }

            // Id 0 with count 0 adds nothing by itself, so the player gets just the price of the
            // next level. That way growth never waits for the things it costs, but only for the
            // other conditions.
            await Have(one, 0, 0, level);
            // Goes on until the server refuses, as a stall may grow more than once in a day.
            while ((await one.Ask<S_ACTIVITY_SOCIAL_MERCHANT_UP_LEVEL>(new C_ACTIVITY_SOCIAL_MERCHANT_UP_LEVEL())).Reply is { } grown)
            {
                // Also sets the level, so that the next call of Have looks up the price for the
                // new one.
                grownOn[level = grown.Level] = day;
                Assert.True(grown.Resource.CalculateSize() > 0);
                await Have(one, 0, 0, level);
            }

            output.WriteLine($"day {day}: stall {level}, {await SealsOf(one)} seals, {guests} guests");
        }

        // The bounds describe the pace of the game: the second level within four days, the fifth
        // in the last third of the time, and one to ten guests a day. Changed prices or limits in
        // the tables can move these numbers.
        Assert.InRange(grownOn[2], 1, 4);
        Assert.InRange(grownOn[5], 30, 45);
        Assert.InRange(guests, 45, 45 * 10);
    }

    // Skips to the next market, which comes every ten hours.
    private static void NextMarket(int seconds = 0) => World.ClockOffset += 36000 - World.Now % 36000 + seconds;

    /// <summary>
    /// Owner 0 stands for the player's own stall.
    /// </summary>
    private static Task<(S_ACTIVITY_SOCIAL_MERCHANT_INFO? Reply, int Error)> Look(TestPlayer player, int owner = 0) =>
        player.Ask<S_ACTIVITY_SOCIAL_MERCHANT_INFO>(new C_ACTIVITY_SOCIAL_MERCHANT_INFO { MerchantUserId = owner });

    private static Task<(S_ACTIVITY_SOCIAL_MERCHANT_SELL? Reply, int Error)> Sell(TestPlayer player, int owner, int product, int count) =>
        player.Ask<S_ACTIVITY_SOCIAL_MERCHANT_SELL>(
            new C_ACTIVITY_SOCIAL_MERCHANT_SELL
            {
                MerchantUserId = owner,
                ProductId = product,
                Count = count,
            }
        );

    private static Task<(S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG? Reply, int Error)> LogOf(TestPlayer player) =>
        player.Ask<S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG>(new C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG());

    private static Task<(S_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS? Reply, int Error)> Take(TestPlayer player, int type, int id = 0) =>
        player.Ask<S_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS>(new C_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS { Type = type, Id = id });

    // Sells about half of the wanted things, as many as the rules allow.
    private async Task SellHalf(TestPlayer player, int owner)
    {
        var stall = (await Look(player, owner)).Reply!;
        // The choice depends on nothing but the time and the product, and the clock stands still
        // during a round. A product that is wanted at two stalls is therefore sold at both or at
        // neither.
        foreach (var wish in stall.ProductList.Where(wish => Neighbours.SeededRandom(World.Now, wish.ProductId).NextSingle() < 0.55f))
        {
            await Have(player, wish.ItemId, 3);
            // Tries 3, then 2, then 1, and stops at the first number that is accepted. If all are
            // refused, the wish is passed over, which is no failure here.
            for (int count = 3; count > 0 && (await Sell(player, owner, wish.ProductId, count)).Error != 0; count--) { }
        }
    }

    private Task<int> SealsOf(TestPlayer player) =>
        m_Server.People.RunTransaction(player.UserId, static each => each[CurrencyType.YuanBao]);

    /// <param name="stall">If set, the player also gets what this level of the stall needs for the next one.</param>
    private Task Have(TestPlayer player, int configId, int count, int stall = 0) =>
        m_Server.People.RunTransaction(
            player.UserId,
            each =>
            {
                // Puts the parts of the price for the next level before the wanted thing, so that
                // one loop handles both. A level that isn't in the table gives the price id 0.
                foreach (
                    var (id, num) in PurseRules
                        .PriceOf(World.Tables, World.Tables.DTSocialLevel.GetOrDefault(stall)?.ConsumedItem ?? 0)
                        .Select(static part => (part.ID, part.Num))
                        .Append((configId, count))
                )
                {
                    // Whatever isn't a thing for the bag, such as seals, is added in full at each
                    // call. The RESOURCE that notes the change is thrown away, so the client isn't
                    // told through it.
                    if (World.Tables.GetConfigIdType(id) != ConfigIdType.ItemId)
                    {
                        if (id > 0)
                        {
                            each.Give(id, num, new RESOURCE());
                        }

                        continue;
                    }

                    // Fills up to the wanted number instead of adding it. With 1 in the bag and 3
                    // wanted, 2 are added, and with 3 or more none.
                    for (int i = each.Get<BagData>().Things.Count(packed => packed.Item.ConfigId == id); i < num; i++)
                    {
                        // Each thing is an entry with an id of its own, not a stack with a count.
                        each.Get<BagData>()
                            .Things.Add(
                                new PackedData
                                {
                                    Item = new ITEM { ItemId = each.NewId(), ConfigId = (uint)id },
                                }
                            );
                    }
                }

                return true;
            }
        );

    /// <summary>
    /// Makes a player who can go to the market at once. The caller has to dispose of the client.
    /// </summary>
    private async Task<TestPlayer> Enter(string channel, string name)
    {
        var player = new TestPlayer(m_Server.Url, channel);
        Assert.Equal(200, await player.Login());
        // The name is what others find in their log, and the level is the one that opens the
        // market. Both are set before the client connects.
        await m_Server.People.RunTransaction(
            player.UserId,
            each => (each.Data.NickName, each.Data.Level) = (name, Levels.Of(GameFunctionType.SocialTrade))
        );
        await player.Connect();
        return player;
    }
}
