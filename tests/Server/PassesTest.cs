/*
 * Checks the season pass and the newcomer pass: levels, rewards, tasks, payment, the coin shop and
 * what is mailed when a pass ends. Merges are reported as deeds that fill tasks, claimed tasks
 * give steps, and steps raise the level up to which rewards can be taken. Walk adds steps to the
 * season directly where tasks don't matter. Season and Newcomer ask the server at each use, while
 * a value kept in a variable stays as it was. Ahead looks at a later time and then sets the clock
 * back, but what happened to the player in between remains.
 */
using Activity;
using CommonMap;
using GameExpand;
using Pack;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Rewards of passes are given once, and players who have paid get all of theirs.</summary>
public sealed class PassesTest : PlayerTest
{
    /// <summary>
    /// Tests look up to three days ahead within a season, so four days leave a margin.
    /// </summary>
    private const int c_FewDays = 4 * World.Day;
    private static readonly C_ACTIVITY_BP_GET_REWARD s_Take = new();

    public PassesTest()
        : base(GameFunctionType.BattlePass)
    {
        // Makes sure that the season doesn't end during the test.
        var run = Calendar.Next(
            World
                .Rows<Season>()
                .SelectMany(static season => season.Weeks.Select(week => (week, season.Day, season.Days, new List<int> { season.ID })))
        )!;
        // With three days left, for example, the clock moves four days ahead, to one day after the
        // end of that run. With four days or more it isn't moved.
        World.ClockOffset = run.End - World.Now < c_FewDays ? c_FewDays : 0;
        Feature.RunDueEvents(m_Player);
    }

    private ACTIVITY_BP1 Season => Ask<S_ACTIVITY_BP_INFO>(new C_ACTIVITY_BP_INFO()).Bp1;
    private S_ACTIVITY_BP_NEW_INFO Newcomer => Ask<S_ACTIVITY_BP_NEW_INFO>(new C_ACTIVITY_BP_NEW_INFO());

    /// <summary>
    /// A level takes 100 steps, so 250 steps are level 2 and 50 towards the next. Take returns the
    /// highest level reached in the free row and in the paid one.
    /// </summary>
    [Fact]
    public void Gifts_of_earlier_levels_come_with_the_pass_and_all_come_once()
    {
        AssertRefused(s_Take);
        Walk(250);
        Assert.Equal((2, 50, 30), (Season.Bp1Level, Season.Bp1Exp, Season.Bp1RewardList.Count));
        Assert.Equal((2, 0), Take());
        AssertRefused(s_Take);
        int before = m_Player[CurrencyType.BPCoin];
        Buy(Season.Bp1UpgradePackId);
        // The free rewards are taken already, so the coins gained here come from the paid row of
        // levels 1 and 2.
        Assert.Equal((2, 2), Take());
        Assert.Equal(before + 20, m_Player[CurrencyType.BPCoin]);
        AssertRefused(s_Take);
        // The luxury pass adds ten levels at once, and no level is higher than the last. Steps towards the next one stay.
        Buy(Season.Bp1PriceDiffPackId);
        Assert.Equal((12, 50, PassRules.Luxury), (Season.Bp1Level, Season.Bp1Exp, Season.Bp1PayType));
        Walk(17 * 100);
        // From level 12 with 50 steps, 1700 more are 17 levels, and the 50 stay.
        Assert.Equal((29, 50), (Season.Bp1Level, Season.Bp1Exp));
        Walk(150);
        // 50 and 150 steps make 200: the first 100 lead to level 30, the last, and the others fill
        // its bar.
        Assert.Equal((30, 100), (Season.Bp1Level, Season.Bp1Exp));
        Walk(100_000);
        Assert.Equal((30, 30), Take());
        AssertRefused(s_Take);
    }

    /// <summary>
    /// The upgrade to luxury isn't sold without the ordinary pass. Of three orders for the same
    /// season, only the first to be paid counts, whether the others are for the same pass or for
    /// luxury.
    /// </summary>
    [Fact]
    public void One_pass_is_paid_once_however_many_orders_there_are()
    {
        var season = Season;
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = season.Bp1PriceDiffPackId });
        string[] orders = [.. new[] { season.Bp1UpgradePackId, season.Bp1UpgradePackId, season.Bp1LuxuryPackId }.Select(Order)];
        Assert.Equal([true, false, false], [Pay(orders[0], 30), Pay(orders[1], 30), Pay(orders[2], 68)]);
        Ask(new C_PACK_ORDER_DELIVER { OrderId = orders[0] });
        // Delivery doesn't open the way for the other order either.
        Assert.False(Pay(orders[2], 68));
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = season.Bp1UpgradePackId });
    }

    /// <summary>
    /// Nothing is claimed before the season ends. Its 80 steps and the 20 of the finished task make
    /// one level, whose rewards, free and paid, come in a letter.
    /// </summary>
    [Fact]
    public void A_season_that_is_over_sends_what_was_left_and_the_next_begins()
    {
        var season = Season;
        Walk(80);
        // The 20 steps of an unclaimed task count too, and so does a pass that was paid but not delivered.
        m_Player.ReportDeed(Condition.Match, 210101, 60);
        string order = Order(season.Bp1UpgradePackId);
        Assert.True(Pay(order, 30));
        Ahead(
            season.Bp1EndAt,
            () =>
            {
                var letter = m_Player
                    .Get<MailData>()
                    .Letters.Single(static letter => letter.Reward.Any(static gift => gift.ConfigId == (int)CurrencyType.BPCoin));
                Assert.Equal([((int)CurrencyType.BPCoin, 30)], letter.Reward.Select(static gift => (gift.ConfigId, gift.Quantity)));
                // A late delivery is accepted, but it must not turn the new season into a paid
                // one, as the pay type of 0 shows.
                Ask(new C_PACK_ORDER_DELIVER { OrderId = order });
                var next = Season;
                Assert.Equal((0, 0, 0, season.Bp1EndAt), (next.Bp1Level, next.Bp1Exp, next.Bp1PayType, next.Bp1StartAt));
                Assert.NotEqual(season.Bp1UpgradePackId, next.Bp1UpgradePackId);
                AssertRefused(new C_PACK_CREATE_ORDER { ProductId = season.Bp1UpgradePackId });
                AssertRefused(s_Take);
            }
        );
    }

    /// <summary>
    /// One report of 1200 merges counts for daily tasks and for challenges alike. Challenges form a
    /// chain in which the next appears only when the one before is claimed.
    /// </summary>
    [Fact]
    public void Tasks_pay_once_lead_to_the_next_and_those_of_the_day_begin_anew()
    {
        var daily = new C_ACTIVITY_BP_GET_TASK_REWARD { BpType = PassRules.Season, TaskType = PassRules.Daily };
        var challenge = new C_ACTIVITY_BP_GET_TASK_REWARD { BpType = PassRules.Season, TaskType = PassRules.Challenge };
        AssertRefused(daily);
        m_Player.ReportDeed(Condition.Match, 210101, 1200);
        Assert.Contains(
            m_Player.Pushes.OfType<S_TASK_COMPLETED_COUNT_PACKAGE>().Last().List,
            static each => (each.Type, each.TaskId, each.Count) == (7, 370113, 1200)
        );
        Assert.Equal([370101], Ask<S_ACTIVITY_BP_GET_TASK_REWARD>(daily).TaskIds);
        AssertRefused(daily);
        Assert.DoesNotContain(Season.ChallengeTaskList, static task => task.TaskId == 370114);
        Ask(challenge);
        AssertRefused(challenge);
        // The next challenge begins with the 1200 merges made before it appeared, but they aren't
        // enough to claim it.
        Assert.Equal(
            (1200, 1),
            Season
                .ChallengeTaskList.Where(static task => task.TaskId == 370114)
                .Select(static task => (task.Completed, task.Status))
                .Single()
        );
        Assert.Equal((0, 70), (Season.Bp1Level, Season.Bp1Exp));
        Ahead(
            World.Now + World.Day,
            () =>
            {
                // Daily tasks are back at zero a day later, while a challenge keeps its status.
                Assert.All(Season.DayTaskList, static task => Assert.Equal((0, 1), (task.Completed, task.Status)));
                Assert.Contains(Season.ChallengeTaskList, static task => task.Status == 2);
                // Steps that weren't claimed are added at the end of the day, once.
                m_Player.ReportDeed(Condition.Match, 210101, 60);
            }
        );
        // The 20 unclaimed steps turn 70 into 90. The second look, one day further, shows that
        // they aren't added again.
        foreach (int days in new[] { 2, 3 })
        {
            Ahead(World.Now + days * World.Day, () => Assert.Equal((0, 90), (Season.Bp1Level, Season.Bp1Exp)));
        }
    }

    /// <summary>
    /// Coins are bought with diamonds in the shop and spent in the shop of the pass. Both have a
    /// limit for each player.
    /// </summary>
    [Fact]
    public void The_shop_sells_coins_and_they_buy_only_so_much_in_a_season()
    {
        m_Player[CurrencyType.Diamond] = 100;
        var walk = new C_PRODUCT_BUY
        {
            ShopType = 1,
            ProductId = 62102,
            Quantity = 1,
        };
        Assert.Equal(1, Ask<S_PRODUCT_BUY>(walk).BuyCount);
        // 60 diamonds are left and the price was 40, so it is the limit that refuses the second
        // purchase, not the balance.
        AssertRefused(walk);
        Assert.Equal(
            (60, 40, 1),
            (
                m_Player[CurrencyType.Diamond],
                m_Player[CurrencyType.BPCoin],
                Season.Bp1PackList.Single(static pack => pack.Id == 62102).BuyCount
            )
        );
        m_Player[CurrencyType.BPCoin] = 60;
        // Counts of zero, below zero, above the limit of ten and large enough to overflow when
        // multiplied by a price must all be refused. The balance checked later starts from 60, so
        // it also shows that these requests took no coins.
        foreach (var (goods, count) in new[] { (5, 0), (5, -1), (5, 11), (5, int.MaxValue), (99, 1), (1, 1) })
        {
            AssertRefused(Exchange(goods, count));
        }

        var ware = Season.Bp1ShopList.Single(static ware => ware.Id == 5);
        AssertBrings<S_ACTIVITY_BP_SHOP_BUY>(Exchange(5, 10), _ => [new Goods(ware.ConfigId, 10 * ware.Quantity)]);
        Assert.Equal(
            (60 - 10 * ware.Price, 10),
            (m_Player[CurrencyType.BPCoin], Season.Bp1ShopList.Single(static ware => ware.Id == 5).BuyQuantity)
        );
        AssertRefused(Exchange(5, 1));
    }

    /// <summary>
    /// The request leaves BpType at its default, which stands for the newcomer pass. Gold adds ten
    /// levels and keeps the steps within the level, and the cheaper pass can't be bought
    /// afterwards.
    /// </summary>
    [Fact]
    public void Newcomers_have_two_weeks_and_gold_takes_them_ten_levels_further()
    {
        m_Player.ReportDeed(Condition.Match, 210101, 200);
        var paid = Ask<S_ACTIVITY_BP_GET_TASK_REWARD>(new C_ACTIVITY_BP_GET_TASK_REWARD { TaskType = PassRules.Challenge });
        Assert.Equal((Newcomer.BpNewLevel, Newcomer.BpNewExp), (paid.Level, paid.BpExp));
        int level = paid.Level;
        Buy(Product.NewcomerPassInGold);
        Assert.Equal((level + 10, paid.BpExp, PassRules.Luxury), (Newcomer.BpNewLevel, Newcomer.BpNewExp, Newcomer.BpNewPayType));
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = Product.NewcomerPass });
        Ask(new C_ACTIVITY_BP_NEW_GET_REWARD());
        AssertRefused(new C_ACTIVITY_BP_NEW_GET_REWARD());
        // All rewards are taken by now, so these steps leave something unclaimed that has to come
        // by mail.
        m_Player.Give((int)CurrencyType.NewBPExp, 100, new RESOURCE());
        int letters = m_Player.Get<MailData>().Letters.Count;
        Ahead(
            Newcomer.BpNewEndAt,
            () =>
            {
                // Skips the letters that were there before, so that only those sent at the end of
                // the pass count.
                Assert.Contains(
                    m_Player.Get<MailData>().Letters.Skip(letters),
                    static letter => letter.Reward.Any(static gift => (gift.ConfigId, gift.Quantity) == ((int)CurrencyType.Diamond, 45))
                );
                AssertRefused(new C_ACTIVITY_BP_NEW_GET_REWARD());
            }
        );
    }

    /// <summary>
    /// No task is claimed here. The steps of all finished ones are added when the pass ends, also
    /// those of tasks that would have appeared only after a claim.
    /// </summary>
    [Fact]
    public void Done_tasks_count_when_a_pass_ends_also_behind_an_unclaimed_one()
    {
        m_Player.ReportDeed(Condition.Match, 210101, 2500);
        Ahead(Newcomer.BpNewEndAt, () => Assert.Equal((3, 0), (Newcomer.BpNewLevel, Newcomer.BpNewExp)));
    }

    private static C_ACTIVITY_BP_SHOP_BUY Exchange(int goods, int count) =>
        new()
        {
            BpType = PassRules.Season,
            GoodsId = goods,
            Quantity = count,
        };

    /// <summary>
    /// Gives the steps as a currency, without any task.
    /// </summary>
    private void Walk(int steps) => m_Player.Give((int)CurrencyType.BPExp, steps, new RESOURCE());

    private (int, int) Take()
    {
        var reply = Ask<S_ACTIVITY_BP_GET_REWARD>(s_Take);
        return (reply.GetFreeRewardLevel, reply.GetPayRewardLevel);
    }

    private string Order(int product) => Ask<S_PACK_CREATE_ORDER>(new C_PACK_CREATE_ORDER { ProductId = product }).OrderId;

    private bool Pay(string order, float price) => Orders.MarkAsPaid(m_Player, order, price);

    /// <summary>
    /// Pays the price in the product table, so it works for each pass without naming a sum.
    /// </summary>
    private void Buy(int product)
    {
        string order = Order(product);
        Assert.True(Pay(order, World.Tables.DTProduct[product].Count));
        Ask(new C_PACK_ORDER_DELIVER { OrderId = order });
    }

    /// <summary>
    /// The time is absolute and is worked out by the caller before the clock moves.
    /// </summary>
    private void Ahead(int time, Action look)
    {
        int before = World.ClockOffset;
        try
        {
            World.ClockOffset += time - World.Now;
            Feature.RunDueEvents(m_Player);
            look();
        }
        finally
        {
            // Set back even when a check fails. Only the clock returns; letters, levels and
            // claimed tasks stay as the events left them.
            World.ClockOffset = before;
        }
    }
}
