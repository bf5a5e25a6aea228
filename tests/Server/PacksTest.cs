/*
 * Plays through the sale of packs as one player: cards, first purchases, land, timed and triggered
 * offers, packs in steps and piggy banks, and compares the worth of packs with their tags. Most
 * purchases go through Buy, which creates an order, marks it as paid at an exact price and
 * delivers it; tests call these steps singly where something has to happen in between. Time passes
 * only as far as a test moves World.ClockOffset, mostly through Skip, which then runs the due
 * events. The properties and lookups at the end ask the server anew at each use, so they show the
 * state after the latest step.
 */
using Activity;
using CommonMap;
using Pack;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Packs of all types: each is paid at most once, brings what its row says, and ends in time.</summary>
public sealed class PacksTest : PlayerTest
{
    private const int c_Card = 30001;
    private const int c_Month = 10001;
    private const int c_Plus = 10002;
    private const int c_Trial = 230601;
    private const int c_First = 40001;
    private const int c_Corner = 50001;
    private const int c_Corner2 = 6;
    private const int c_Luck = 51007;
    private const int c_Grow = 51001;
    private const int c_Tree = 51008;
    private const int c_Picnic = 53001;
    private const int c_SmallPig = 61001;
    private const int c_RoundPig = 61002;
    private const int c_LunchMoney = 20002;
    private const int c_DiamondsPerYuan = 10;
    /// <summary>
    /// Tolerance for rounded tags: a pack that promises 500 percent passes with a worth of 455,
    /// because 455 * 1.1 is 500.5, but fails with 454, which gives 499.4.
    /// </summary>
    private const decimal c_Rounding = 1.1m;

    public PacksTest()
        : base(36) => Feature.RunDueEvents(m_Player);

    private int Diamonds => m_Player[CurrencyType.Diamond];

    /// <summary>
    /// The card costs 18 the first time and 30 afterwards. Its daily reward can be taken once a day
    /// while the card is valid, and the right to skip adverts ends with it.
    /// </summary>
    [Fact]
    public void A_month_card_is_cheaper_once_and_brings_something_every_day_until_it_ends()
    {
        AssertRefused(new C_GET_MONTH_CARD_DAILY_REWARD { Type = c_Month });
        // Two orders at the first price: only one of them can be paid.
        string[] orders = [Order(c_Card), Order(c_Card)];
        Assert.True(Orders.MarkAsPaid(m_Player, orders[0], 18));
        // Paying the first order used up the first price, so the second order is refused although
        // it was created at that price.
        Assert.False(Orders.MarkAsPaid(m_Player, orders[1], 18));
        Deliver(orders[0]);
        Assert.Equal((30, true, false), (Card(c_Card).Price, Card(c_Card).IsValid, Card(c_Card).IsFirst));
        int before = Diamonds;
        Ask(new C_GET_MONTH_CARD_DAILY_REWARD { Type = c_Month });
        Assert.Equal(before + 30, Diamonds);
        AssertRefused(new C_GET_MONTH_CARD_DAILY_REWARD { Type = c_Month });
        // A second month is added to the end of the first.
        Buy(c_Card, 30);
        // Two cards of 30 days last 60 days. Day 45 is inside the second one, and the 16 days
        // skipped next lead to day 61, after the end.
        Skip(45 * World.Day);
        Ask(new C_GET_MONTH_CARD_DAILY_REWARD { Type = c_Month });
        Assert.True(Rights.Has(m_Player, RightsType.ExemptADs));
        Skip(16 * World.Day);
        AssertRefused(new C_GET_MONTH_CARD_DAILY_REWARD { Type = c_Month });
        Assert.False(Rights.Has(m_Player, RightsType.ExemptADs));
        Assert.False(Card(c_Card).IsReadPast);
        Ask(new C_MONTH_CARD_READ_PAST { Type = c_Month });
        Assert.True(Card(c_Card).IsReadPast);
    }

    /// <summary>
    /// A lent card is valid and gives its rights, but no daily reward. Lent days and bought days
    /// are added to the same end.
    /// </summary>
    [Fact]
    public void A_card_on_trial_lends_its_rights_and_nothing_more()
    {
        MonthCards.Lend(m_Player, c_Plus, World.Now + World.Day);
        Assert.Equal((true, false), (Card(30002).IsValid, Card(30002).IsCanGetDailyReward));
        AssertRefused(new C_GET_MONTH_CARD_DAILY_REWARD { Type = c_Plus });
        // One second more than the loan lasts, so that the card is over and not just at its end.
        Skip(World.Day + 1);
        // The end of a lent card isn't announced to the player.
        Assert.Equal((false, true), (Card(30002).IsValid, Card(30002).IsReadPast));

        // Each adds its day, also to a card that was bought, before and after.
        for (int day = 1; day <= 2; day++)
        {
            Ask(
                new MergeItem.C_USE_TRIAL_SUBSCRIBE_ITEM { ItemId = m_Player.Island.Create(c_Trial, new COORD { X = -14, Y = 12 }).ItemId }
            );
            // The first item gives an end one day from now and the second an end two days from
            // now. The five seconds allow for the time that the test itself takes.
            Assert.InRange(Card(30002).EndAt, World.Now + day * World.Day - 5, World.Now + day * World.Day);
        }

        // Delivers the card without an order, because only the added time matters here. Two lent
        // days and 30 bought ones make 32.
        Purchases.Deliver(m_Player, World.Tables.DTProduct[30002], 1, new RESOURCE());
        // Stops ten seconds before the end of the 32 days. The 20 seconds skipped later lead to
        // about ten seconds after it.
        Skip(32 * World.Day - 10);
        Assert.Equal((true, true), (Card(30002).IsValid, Rights.Has(m_Player, RightsType.MockStoreDiscount)));
        Skip(20);
        Assert.Equal((false, false), (Card(30002).IsValid, Rights.Has(m_Player, RightsType.MockStoreDiscount)));
    }

    /// <summary>
    /// Buys with the clock a year ahead and then sets it back. Times that were stored in that year
    /// must be brought back, or the card would run for 395 days instead of 30.
    /// </summary>
    [Fact]
    public void Whoever_bought_while_the_clock_was_ahead_has_all_of_it_and_no_more()
    {
        const int year = 365 * World.Day;
        World.ClockOffset += year;
        Buy(c_Card, 18);
        Buy(c_First, 6);
        Ask(new C_PACK_GET_TRIGGER_PACK_INFO { Type = 2, PackId = c_Grow });
        World.ClockOffset -= year;
        // The stored times are checked only after the due events have run with the clock set back.
        Feature.RunDueEvents(m_Player);
        Assert.InRange(Card(c_Card).EndAt, World.Now + 30 * World.Day - 5, World.Now + 30 * World.Day);
        // The first purchase keeps its first day open and the other two closed, as if it had been
        // made now, and it still counts as bought.
        Assert.Equal([1, 3, 3], FirstDays);
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = c_First });
        int limit = World.Tables.DTTriggerPack[c_Grow].TimeLimit;
        Assert.InRange(Offered(c_Grow)!.CloseTime, World.Now + limit - 5, World.Now + limit);
    }

    /// <summary>
    /// A status of 1 in FirstDays is a day that can be taken, and 3 is one that is still to come.
    /// Days that have come but weren't taken stay open, so nine days later the second and the third
    /// are given together.
    /// </summary>
    [Fact]
    public void A_first_purchase_has_something_for_each_midnight_and_keeps_it()
    {
        AssertRefused(new C_PACK_FIRST_GET_SIGN_REWARD { ProductId = c_First });
        Buy(c_First, 6);
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = c_First });
        Assert.Equal([1, 3, 3], FirstDays);
        Assert.Equal([1], Ask<S_PACK_FIRST_GET_SIGN_REWARD>(new C_PACK_FIRST_GET_SIGN_REWARD { ProductId = c_First }).Days);
        // The first day is taken and the second hasn't come yet, so there is nothing to give.
        AssertRefused(new C_PACK_FIRST_GET_SIGN_REWARD { ProductId = c_First });
        Skip(9 * World.Day);
        // The expected goods depend on the answer: they are the rewards of the table rows that
        // belong to the sign-in of this pack and to the days named in the reply.
        Assert.Equal(
            [2, 3],
            AssertBrings<S_PACK_FIRST_GET_SIGN_REWARD>(
                new C_PACK_FIRST_GET_SIGN_REWARD { ProductId = c_First },
                static reply =>
                    Mail.GoodsOf([
                        .. World
                            .Tables.DTDaysSignIn.DataList.Where(row =>
                                row.SignInID == World.Tables.DTSignPack[c_First].SignInID && reply.Days.Contains(row.DayNum)
                            )
                            .SelectMany(static row => row.RewardItem),
                    ])
            ).Days
        );
        Assert.Equal(2, Ask<S_PACK_FIRST_INFO>(new C_PACK_FIRST_INFO()).List.Single(static pack => pack.ProductId == c_First).Status);
    }

    /// <summary>
    /// The corner is a fog area that opens only by buying its product. Power alone doesn't put it
    /// on sale; the areas 1 to 5 must be open too.
    /// </summary>
    [Fact]
    public void Land_is_sold_to_the_brave_and_nothing_lies_behind_it()
    {
        m_Player[CurrencyType.Power] = 5000;
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = c_Corner });
        m_Player.Data.OpenFogAreas.AddRange([1, 2, 3, 4, 5]);
        // The free request must not open an area that is for sale, even when all else is
        // fulfilled.
        AssertRefused(new Merge.C_MERGE_UNLOCK_FOG { FogAreaId = c_Corner2 });
        // No area may have one for sale as its predecessor, or players who don't pay would be
        // stuck there. An area without a predecessor gives null, which doesn't count as more than
        // 0.
        Assert.DoesNotContain(
            World.Tables.DTFogArea.DataList,
            static area => World.Tables.DTFogArea.GetOrDefault(area.PreviousId)?.BuyProduct > 0
        );
        string order = Order(c_Corner);
        int elves = m_Player.Data.Elfs.Count;
        Assert.True(Orders.MarkAsPaid(m_Player, order, 6));
        Deliver(order);
        Assert.Equal((true, elves + 1), (m_Player.Data.OpenFogAreas.Contains(c_Corner2), m_Player.Data.Elfs.Count));
        // Single also makes sure that the opened land is announced just once.
        var land = m_Player.Pushes.OfType<Merge.S_MERGE_UNLOCK_FOG>().Single();
        Assert.Equal([(uint)c_Corner2], land.UnlockFogAreaIds);
        Assert.All(land.AddMap, static tile => Assert.Equal(0u, tile.HealingPoint));
        // The next area can be opened for free once the corner is there.
        Ask(new Merge.C_MERGE_UNLOCK_FOG { FogAreaId = 7 });
        // Packs for open areas aren't sold.
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = c_Corner });
    }

    /// <summary>
    /// Two purchases are allowed each weekend. The second round finds a count of 2 again, not 4, so
    /// the count starts anew with each return of the offer.
    /// </summary>
    [Fact]
    public void An_offer_of_the_weekend_has_its_limit_each_time_that_it_comes()
    {
        for (int round = 0; round < 2; round++)
        {
            SkipUntil(() => Weekend != null);
            Buy(c_Picnic, 6);
            Buy(c_Picnic, 6);
            Assert.Equal(2, Weekend!.TlpPackList[0].BuyCount);
            AssertRefused(new C_PACK_CREATE_ORDER { ProductId = c_Picnic });
            SkipUntil(() => Weekend == null);
            AssertRefused(new C_PACK_CREATE_ORDER { ProductId = c_Picnic });
        }
    }

    /// <summary>
    /// One pack is a triggered offer and the other a timed one. Both hold something that is of use
    /// only once, so both must be closed to a player who got it in another way.
    /// </summary>
    [Fact]
    public void Nobody_pays_for_a_pack_whose_dress_is_there_already()
    {
        const int closet = 51006;
        const int suit = 850004;
        const int guard = 53006;
        const int dress = 1120001;
        TIME_LIMIT_PACK_LIST? Guard() =>
            Ask<S_ACTIVITY_TIME_LIMIT_PACK_INFO>(new C_ACTIVITY_TIME_LIMIT_PACK_INFO())
                .TlpList.SelectMany(static info => info.TlpPackList)
                .FirstOrDefault(static pack => pack.Id == guard);
        SkipUntil(() => Guard() != null);
        Ask(new C_PACK_GET_TRIGGER_PACK_INFO { Type = 2, PackId = closet });
        Assert.Equal((true, 0), (Offered(closet) != null, Guard()!.BuyCount));
        m_Player.Give(suit, 1, new RESOURCE());
        m_Player.Give(dress, 1, new RESOURCE());
        // The triggered offer disappears, while the timed one stays in the list and counts as
        // bought, although nobody paid for it.
        Assert.Equal((false, 1), (Offered(closet) != null, Guard()!.BuyCount));
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = closet });
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = guard });
    }

    /// <summary>
    /// Asking with Type 2 for a pack makes the server check whether its condition is fulfilled;
    /// Offered then reads the list with Type 1. Asking alone doesn't bring an offer whose deeds are
    /// missing.
    /// </summary>
    [Fact]
    public void What_happens_offers_a_pack_for_a_while_and_again_after_its_pause()
    {
        var luck = new C_PACK_GET_TRIGGER_PACK_INFO { Type = 2, PackId = c_Luck };
        Assert.Equal(2, Ask<S_PACK_GET_TRIGGER_PACK_INFO>(luck).Type);
        Assert.Null(Offered(c_Luck));
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = c_Luck });
        for (int round = 0; round < 2; round++)
        {
            // 29 draws are one too few, and the next one makes 30. In the second round 29 are
            // again too few, which shows that draws from before the purchase no longer count.
            m_Player.ReportDeed(Condition.DrawCard, 1, 29);
            Ask(luck);
            Assert.Null(Offered(c_Luck));
            m_Player.ReportDeed(Condition.DrawCard, 1, 1);
            Assert.Contains(
                m_Player.Pushes.OfType<GameExpand.S_TASK_COMPLETED_COUNT_PACKAGE>(),
                static push => push.List.Any(static each => each is { Type: 5, ProductId: c_Luck })
            );
            Ask(luck);
            Assert.NotNull(Offered(c_Luck));
            Buy(c_Luck, 12);
            Assert.Null(Offered(c_Luck));
            AssertRefused(new C_PACK_CREATE_ORDER { ProductId = c_Luck });
            // The pause lasts seven days, and the extra second leads past its end.
            Skip(7 * World.Day + 1);
        }

        // Only copper counts for this pack.
        m_Player.ReportDeed(Condition.Get, 1, 5000);
        // 999 is one coin short. The 5000 of another currency reported before must not fill the
        // gap, and one more coin makes 1000.
        m_Player.ReportDeed(Condition.Get, (int)CurrencyType.CopperCoin, 999);
        Ask(new C_PACK_GET_TRIGGER_PACK_INFO { Type = 2, PackId = c_Tree });
        Assert.Null(Offered(c_Tree));
        m_Player.ReportDeed(Condition.Get, (int)CurrencyType.CopperCoin, 1);
        Ask(new C_PACK_GET_TRIGGER_PACK_INFO { Type = 2, PackId = c_Tree });
        Assert.NotNull(Offered(c_Tree));
        Ask(new C_PACK_GET_TRIGGER_PACK_INFO { Type = 2, PackId = c_Grow });
        // After its time the offer is gone, and asking again so soon doesn't bring it back.
        Skip(2 * World.Day + 1);
        Ask(new C_PACK_GET_TRIGGER_PACK_INFO { Type = 2, PackId = c_Grow });
        Assert.Null(Offered(c_Grow));
    }

    [Fact]
    public void Offers_for_fog_come_while_there_is_fog()
    {
        var tables = World.Tables;
        // Counts the areas that open by power and aren't for sale. The limit below is one less
        // than this count, so with 10 such areas the allowed range is 1 to 9.
        int most = tables.DTFogArea.DataList.Count(static row => row is { BuyProduct: null or 0, UnlockCondition: Condition.Power });
        Assert.All(
            tables
                .DTTriggerPack.DataList.SelectMany(static row => row.TriggerScript)
                .Where(static asked => asked.Condition == Condition.LandUnlock),
            asked => Assert.InRange(asked.C, 1, most - 1)
        );
    }

    /// <summary>
    /// Walks through all steps twice, ten days apart. A step without a product is free, one priced
    /// in yuan goes through an order, and the others are bought in the shop with currency or by
    /// watching an advert.
    /// </summary>
    [Fact]
    public void A_pack_that_goes_on_is_taken_step_by_step_and_comes_again_whole()
    {
        for (int round = 0; round < 2; round++)
        {
            var pack = Ask<S_ACTIVITY_UNLIMIT_INFO>(new C_ACTIVITY_UNLIMIT_INFO { PackId = 1, Source = 2 }).List.Single();
            // Sets the balance rather than adding to it, so both rounds start with the same 20
            // diamonds to spend on steps.
            m_Player[CurrencyType.Diamond] = 20;
            foreach (var step in pack.RewardList)
            {
                // Steps can't be skipped.
                AssertRefused(
                    new C_ACTIVITY_UNLIMIT_GET_REWARD
                    {
                        PackId = 1,
                        RewardId = pack.RewardList[^1].RewardId == step.RewardId ? 0 : pack.RewardList[^1].RewardId,
                    }
                );
                var product = World.Tables.DTProduct.GetOrDefault(step.ProductId);
                if (product == null)
                {
                    AssertBrings<S_ACTIVITY_UNLIMIT_GET_REWARD>(
                        new C_ACTIVITY_UNLIMIT_GET_REWARD { PackId = 1, RewardId = step.RewardId },
                        _ => Mail.GoodsOf([.. step.RewardConfigList.Select(static gift => gift.ConfigId)])
                    );
                    AssertRefused(new C_ACTIVITY_UNLIMIT_GET_REWARD { PackId = 1, RewardId = step.RewardId });
                    // Counts the steps taken so far. In a pack of seven, the third step gives 3 %
                    // 7 = 3, but the last gives 7 % 7 = 0, because a finished pack is no longer
                    // listed.
                    Assert.Equal(
                        (pack.RewardList.IndexOf(step) + 1) % pack.RewardList.Count,
                        Ask<S_ACTIVITY_UNLIMIT_INFO>(new C_ACTIVITY_UNLIMIT_INFO())
                            .List.SelectMany(static each => each.RewardList)
                            .Count(static each => each.IsGetReward)
                    );
                }
                else if (product.PurchaseType == PurchaseType.YuanType)
                {
                    Buy(product.ID, product.Count);
                }
                else
                {
                    var buy = new C_PRODUCT_BUY
                    {
                        ShopType = 5,
                        ProductId = product.ID,
                        Quantity = 1,
                    };
                    if (product.PurchaseType == PurchaseType.AdsType)
                    {
                        // Without an advert the product can't be had. The advert is then reported
                        // for this player, and ten seconds pass before the purchase.
                        AssertRefused(buy);
                        Adverts.Show(m_Player.UserId, "5419135991235046");
                        World.ClockOffset += 10;
                    }

                    Ask(buy);
                    // Each step can be bought only once in a round.
                    AssertRefused(buy);
                }
            }

            Assert.Empty(Ask<S_ACTIVITY_UNLIMIT_INFO>(new C_ACTIVITY_UNLIMIT_INFO { PackId = 1, Source = 2 }).List);
            Skip(10 * World.Day + 1);
        }
    }

    /// <summary>
    /// Ten merges make one point, and each point is a diamond when the pig is opened. The small pig
    /// is opened with a plain request; the round one that follows has to be paid through an order.
    /// </summary>
    [Fact]
    public void The_pig_saves_from_merges_and_is_opened_once()
    {
        // A pig may be listed before it starts, so its start is checked too.
        SkipUntil(() => Pig is { } pig && pig.StartAt <= World.Now);
        AssertRefused(new C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT { ProductId = c_SmallPig });
        m_Player.ReportDeed(Condition.Match, 210101, 599);
        AssertRefused(new C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT { ProductId = c_SmallPig });
        // 599 and 401 merges make 1000, which gives 100 points.
        m_Player.ReportDeed(Condition.Match, 210101, 401);
        Assert.Equal(100, m_Player.Pushes.OfType<S_ACTIVITY_PIGGY_BANK_POINTS_PUSH>().Last().NewPoints);
        // Other products can't be bought with this request, because it takes no price.
        Assert.True(Purchases.IsOffered(m_Player, World.Tables.DTProduct[c_LunchMoney]));
        AssertRefused(new C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT { ProductId = c_LunchMoney });
        int before = Diamonds;
        Ask(new C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT { ProductId = c_SmallPig });
        AssertRefused(new C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT { ProductId = c_SmallPig });
        // Opening the small pig brings its 100 diamonds and puts an empty round pig in its place.
        Assert.Equal((before + 100, c_RoundPig, 0), (Diamonds, Pig!.GearPackId, Pig.Points));
        m_Player.ReportDeed(Condition.Match, 210101, 9000);
        // 9000 merges would make 900 points, but the round pig holds no more than 300.
        Assert.Equal(300, Pig.Points);
        // An empty resource has a size of 0: the request is answered, but nothing is given without
        // payment.
        Assert.Equal(
            0,
            Ask<S_ACTIVITY_PIGGY_BANK_BUY_PRODUCT>(new C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT { ProductId = c_RoundPig })
                .Resource.CalculateSize()
        );
        string[] orders = [Order(c_RoundPig), Order(c_RoundPig)];
        Assert.True(Orders.MarkAsPaid(m_Player, orders[0], 6));
        // Both orders are for the same pig, so only one of them can be paid.
        Assert.False(Orders.MarkAsPaid(m_Player, orders[1], 6));
        // The piggy bank ends before its order was delivered. The player still gets the diamonds, even when the next one has begun.
        before = Diamonds;
        Skip(30 * World.Day);
        Deliver(orders[0]);
        Assert.Equal(before + 300, Diamonds);
    }

    /// <summary>
    /// What a pig has saved isn't lost when nobody opens it: 800 merges make 80 points, and 80
    /// diamonds come by mail after its end.
    /// </summary>
    [Fact]
    public void A_pig_that_was_a_present_sends_what_it_saved()
    {
        SkipUntil(() => Pig is { } pig && pig.StartAt <= World.Now);
        m_Player.ReportDeed(Condition.Match, 210101, 800);
        Skip(30 * World.Day);
        Assert.Contains(
            m_Player.Get<MailData>().Letters.SelectMany(static letter => letter.Reward),
            static gift => (gift.ConfigId, gift.Quantity) == ((int)CurrencyType.Diamond, 80)
        );
        AssertRefused(new C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT { ProductId = c_SmallPig });

        // No other piggy bank follows one that was opened late.
        SkipUntil(() => Pig is { } pig && pig.StartAt <= World.Now);
        m_Player.ReportDeed(Condition.Match, 210101, 800);
        // From StopUpshiftAt on, opening the small pig brings no round one, unlike an early
        // opening.
        Skip(Pig!.StopUpshiftAt - World.Now);
        Ask(new C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT { ProductId = c_SmallPig });
        Assert.Null(Pig);
    }

    /// <summary>
    /// A tag says what the things in a pack cost where they are sold by themselves, in percent of the pack's price. Packs with something that isn't sold by
    /// itself are left out.
    /// </summary>
    [Fact]
    public void No_pack_is_worth_less_than_its_tag_says()
    {
        var tables = World.Tables;
        // Products without a percentage are left out, and repeated pairs are merged. A product can
        // still have several tags, of which the highest has to be kept.
        var tags = Tags.Where(static tag => tag.Percent != "").Distinct().ToLookup(static tag => tag.Product, static tag => tag.Percent);
        // Prices for one piece, in diamonds, come from the shop and from products that hold a
        // single kind of thing. Tagged products are left out here, or a pack could prove its worth
        // by its own price.
        var unitPrices = tables
            .DTStoreGoods.DataList.Select(static ware =>
                (Thing: ware.ItemID, Price: ware.CostFirst * DiamondsFor(ware.CostCurrency) / ware.BuyNum)
            )
            .Concat(
                from product in tables.DTProduct.DataList
                where !tags.Contains(product.ID)
                let things = ThingsIn(product)
                where things.Length == 1
                select (Thing: things[0].ID, Price: PriceOf(product) / things[0].Count)
            )
            .ToLookup(static offer => offer.Thing, static offer => offer.Price);
        // Takes the highest known price. Appending the one from FastBuy means that Max has a value
        // even for a thing that isn't sold elsewhere.
        decimal WorthOf(int thing) => unitPrices[thing].Append(FastBuy.UnitPriceOf(tables, thing)).Max();

        (int Product, int Promised, decimal Worth)[] packs =
        [
            .. from tag in tags
            let product = tables.DTProduct[tag.Key]
            let things = ThingsIn(product)
            where things.Length > 0 && Array.TrueForAll(things, thing => WorthOf(thing.ID) > 0)
            let worth = things.Sum(thing => thing.Count * WorthOf(thing.ID))
            select (product.ID, tag.Max(int.Parse), worth / PriceOf(product) * 100),
        ];
        // Without this, the test would pass if no pack could be judged. As an example, things
        // worth 300 diamonds in a pack for 6 yuan, which are 60 diamonds, make 500 percent.
        Assert.NotEmpty(packs);
        string faults = string.Join(
            "\n",
            packs
                .Where(static pack => pack.Worth * c_Rounding < pack.Promised)
                .Select(static pack => $"{pack.Product} is worth {pack.Worth:0}%, not {pack.Promised}%")
        );
        // The message names all packs that fall short, not just the first.
        Assert.True(faults == "", faults);
    }

    // The products with a tag, and what it says.
    private static IEnumerable<(int Product, string Percent)> Tags =>
        [
            .. World.Tables.DTMallPack.DataList.Select(static row => (row.ProductID, row.Subtitles)),
            .. World.Tables.DTTriggerPack.DataList.Select(static row => (row.ID, row.Subtitles)),
            .. World.Tables.DTServerPack.DataList.Select(static row => (row.ID, row.Subtitles)),
            .. World.Tables.DTSevenDaysTask.DataList.SelectMany(static row => row.DailyPack.Zip([row.Subtitles1, row.Subtitles2])),
            .. World
                .Rows<SevenDaysRow>()
                .SelectMany(static row => row.Days)
                .SelectMany(static day => day.Packs.Zip(day.Rebates.Select(static percent => $"{percent}"))),
        ];

    private static Goods[] ThingsIn(DRProduct product) => [.. Mail.GoodsOf([.. product.ItemReward])];

    // In diamonds.
    private static decimal PriceOf(DRProduct product) =>
        product.Count * (product.PurchaseType == PurchaseType.YuanType ? c_DiamondsPerYuan : DiamondsFor(product.CurrencyType));

    /// <summary>
    /// A diamond is the unit, so it counts as 1; other currencies are converted with the price of
    /// FastBuy.
    /// </summary>
    private static decimal DiamondsFor(int currency) =>
        currency == (int)CurrencyType.Diamond ? 1 : FastBuy.UnitPriceOf(World.Tables, currency);

    private int[] FirstDays =>
        [
            .. Ask<S_PACK_FIRST_INFO>(new C_PACK_FIRST_INFO())
                .List.Single(static pack => pack.ProductId == c_First)
                .SignList.Select(static day => day.Status),
        ];

    private TIME_LIMIT_PACK_INFO? Weekend =>
        Ask<S_ACTIVITY_TIME_LIMIT_PACK_INFO>(new C_ACTIVITY_TIME_LIMIT_PACK_INFO())
            .TlpList.FirstOrDefault(static info => info.ActivityId == 1);

    /// <summary>
    /// Null when no piggy bank is listed; one that is listed may still be waiting for its start.
    /// </summary>
    private PIGGY_BANK_ACTIVITY_LIST? Pig =>
        Ask<S_ACTIVITY_PIGGY_BANK_INFO>(new C_ACTIVITY_PIGGY_BANK_INFO()).PiggyBankActivityList.FirstOrDefault();

    private SUBSCRIBE_CARD Card(int product) =>
        Ask<S_GET_SUBSCRIBE_CARD_INFO>(new C_GET_SUBSCRIBE_CARD_INFO()).CardList.Single(card => card.ProductId == product);

    /// <summary>
    /// Only reads the offers, without checking conditions. Null means that the pack isn't offered
    /// now.
    /// </summary>
    private TRIGGER_PACK? Offered(int pack) =>
        Ask<S_PACK_GET_TRIGGER_PACK_INFO>(new C_PACK_GET_TRIGGER_PACK_INFO { Type = 1 })
            .PackList.FirstOrDefault(each => each.ProductId == pack);

    /// <summary>
    /// Jumps in one go and runs the events once at the end, not day by day.
    /// </summary>
    private void Skip(int seconds)
    {
        World.ClockOffset += seconds;
        Feature.RunDueEvents(m_Player);
    }

    /// <summary>
    /// Checks before each jump, so no time passes if the condition holds already. It gives up after
    /// 57 days and fails in the last line.
    /// </summary>
    private void SkipUntil(Func<bool> isSo)
    {
        for (int day = 0; day < 57 && !isSo(); day++)
        {
            Skip(World.Day);
        }

        Assert.True(isSo());
    }

    private string Order(int product) => Ask<S_PACK_CREATE_ORDER>(new C_PACK_CREATE_ORDER { ProductId = product }).OrderId;

    private void Deliver(string order) => Ask(new C_PACK_ORDER_DELIVER { OrderId = order });

    /// <summary>
    /// The price must be what the order asks for at that moment, or the payment is refused and the
    /// test stops before delivery.
    /// </summary>
    private void Buy(int product, float price)
    {
        string order = Order(product);
        Assert.True(Orders.MarkAsPaid(m_Player, order, price));
        Deliver(order);
    }
}
