/*
 * Draws prizes from pools and checks chances, prices, free draws, tasks and the weeks in which a
 * pool is on show. One test calls the drawing code directly and counts prizes; the others send
 * requests as a player and compare the replies with the amounts the player holds. The indexer and
 * TasksOf ask the server anew at each use, so they show the state after the last request. Ahead
 * looks at a later day and then puts the clock back, but what happened to the player on that day
 * stays, and later steps have to reckon with it.
 */
using CommonMap;
using GameExpand;
using Pack;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Draws cost what the tables say, and the shown chances are right.</summary>
public sealed class DrawsTest : PlayerTest
{
    private const int c_Sketchbook = 1;
    private const int c_Drawer = 2;
    private const int c_Tide = 3;
    private const int c_Frame = 5;
    private static readonly Tables s_Tables = World.Tables;

    /// <summary>
    /// Runs what is due at the start, so that the tests don't meet it in the middle of their first
    /// request.
    /// </summary>
    public DrawsTest()
        : base(20) => Feature.RunDueEvents(m_Player);

    /// <summary>
    /// Single throws if the pool isn't listed, so this can be used just for pools that are on show
    /// at the moment.
    /// </summary>
    private PRIZE_POOL_INFO this[int pool] =>
        Ask<S_PRIZE_POOL_INFO>(new C_PRIZE_POOL_INFO()).PrizePoolList.Single(info => info.PrizePoolId == pool);

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(5)]
    public void Odds_are_those_that_are_shown_and_the_guarantee_comes_on_top(int id)
    {
        const int all = 100_000;
        var pool = s_Tables.DTPrizePool[id];
        // Carries the count towards the guarantee from one draw to the next, so all draws must
        // share this one object.
        var data = new PoolData();
        var drawn = new Dictionary<int, int>();
        int certain = 0;
        for (int i = 1; i <= all; i++)
        {
            var prize = Draws.DrawPrize(pool, data, out bool isCertain);
            // Every draw whose number is a multiple of LuckyPoint is certain, and no other one is.
            // An ordinary draw that happens to hit the guaranteed group doesn't move the rhythm.
            Assert.Equal(i % pool.LuckyPoint == 0, isCertain);
            if (isCertain)
            {
                Assert.Equal(pool.GuaranteedGroupID, prize.WeightGroup);
                certain++;
            }
            else
            {
                // Certain prizes are left out here, since the shown chances hold for the ordinary
                // draws alone.
                drawn[prize.ID] = drawn.GetValueOrDefault(prize.ID) + 1;
            }
        }

        var odds = DrawRules.OddsOf(s_Tables, pool).ToArray();
        // The chances are percentages and add up to 100. The tolerance takes up the rounding of
        // the single values.
        Assert.Equal(100, odds.Sum(static each => each.Chance), 0.01f);
        foreach (var (prize, chance) in odds)
        {
            // With 1,000 certain draws and a chance of 2, for example, 99,000 * 2 / 100 = 1,980
            // are expected. The root is about 44.5, so 1,713 to 2,247 pass. The extra 1 leaves
            // room for prizes so rare that the root is close to zero.
            double expected = (all - certain) * chance / 100;
            // Six standard deviations. By chance alone one in a thousand million tests would fail.
            Assert.InRange(
                drawn.GetValueOrDefault(prize.ID),
                expected - 6 * Math.Sqrt(expected) - 1,
                expected + 6 * Math.Sqrt(expected) + 1
            );
        }
    }

    [Fact]
    public void A_draw_costs_its_tickets_unless_it_is_free_and_is_free_only_so_often()
    {
        // There are no tickets yet. The next line shows that the refused draw didn't use up the
        // free one.
        AssertRefused(Draw(c_Drawer, 10));
        Assert.Equal(0, this[c_Drawer].NewFreeDrawCount);
        var free = Ask<S_PRIZE_POOL_DRAW>(Draw(c_Drawer, 1, DrawRules.Free));
        Assert.Equal((1, 1, 1), (free.NewFreeDrawCount, free.DayCount, free.PrizeIds.Count));
        // The next free draw takes some days. Until then a request for a free draw is refused, and not charged.
        m_Player[CurrencyType.PrizeNormalTickets] = 11;
        // Eleven tickets would pay for this draw. That none is taken shows further down, where 1
        // is left after ten paid draws.
        AssertRefused(Draw(c_Drawer, 1, DrawRules.Free));
        // The reply must bring exactly the prizes and points of the drawn ids, less ten tickets.
        Assert.Equal(
            10,
            AssertBrings<S_PRIZE_POOL_DRAW>(
                Draw(c_Drawer, 10),
                static reply =>
                    reply
                        .PrizeIds.Select(static id => s_Tables.DTPrizeList[id])
                        .SelectMany(static prize =>
                            (Goods[])[new Goods(prize.ItemID, prize.ItemCount), new Goods(prize.PointsType, prize.PointsCount)]
                        )
                        .Append(new Goods((int)CurrencyType.PrizeNormalTickets, -10))
            ).PrizeIds.Count
        );
        Assert.Equal(1, m_Player[CurrencyType.PrizeNormalTickets]);
        AssertRefused(Draw(c_Drawer, 10));
        // Just 1 and 10 are valid numbers of draws. The one ticket left would cover 0 and -1, so
        // those must fail for their number and not for their price.
        foreach (int forged in new[] { 0, -1, 2, 100 })
        {
            AssertRefused(Draw(c_Drawer, forged));
        }

        // One free draw and ten paid ones. The refused requests have left no trace in either
        // count.
        Assert.Equal((11, 11), (this[c_Drawer].DayCount, this[c_Drawer].DrawCardNum));
        // Each draw brings points for the exchange store.
        Assert.True(m_Player[CurrencyType.PrizeNormalPoints] >= 11);
        Ahead(
            1,
            () =>
            {
                // A new day resets the counts of the day, but not the total. The free draw depends
                // on its interval and not on the day, so it is still refused.
                Assert.Equal((0, 0, 11), (this[c_Drawer].NewFreeDrawCount, this[c_Drawer].DayCount, this[c_Drawer].DrawCardNum));
                AssertRefused(Draw(c_Drawer, 1, DrawRules.Free));
            }
        );
        // Ahead goes to the start of a day, so the extra day is needed. With an interval of 3 days
        // and a free draw at noon on Monday, the start of Thursday would be half a day too early,
        // that of Friday is late enough.
        Ahead(
            s_Tables.DTPrizePool[c_Drawer].FreeInterval / World.Day + 1,
            () =>
            {
                Ask(Draw(c_Drawer, 1, DrawRules.Free));
                AssertRefused(Draw(c_Drawer, 1, DrawRules.Free));
            }
        );
        // Nobody waits for the old time after the clock was set back.
        m_Player.Get<DrawsData>().Pools[c_Drawer].FreeToday = 0;
        // Puts the last free draw 30 days into the future, as if the clock had been set back
        // since. One interval from now must be enough, not 30 days and an interval.
        m_Player.Get<DrawsData>().Pools[c_Drawer].LastFreeAt = World.Now + 30 * World.Day;
        AssertRefused(Draw(c_Drawer, 1, DrawRules.Free));
        World.ClockOffset += s_Tables.DTPrizePool[c_Drawer].FreeInterval;
        Ask(Draw(c_Drawer, 1, DrawRules.Free));
    }

    [Fact]
    public void The_first_ten_are_a_present_and_come_once()
    {
        Assert.True(this[c_Sketchbook].IsCanFirstFree10 && !this[c_Drawer].IsCanFirstFree10);
        var ten = Ask<S_PRIZE_POOL_DRAW>(Draw(c_Sketchbook, 10, DrawRules.Free));
        // The ids come from the table in their fixed order and not from chance.
        Assert.Equal(s_Tables.DTGlobalConstant.Data.FirstFreeDrawCardReward, ten.PrizeIds);
        Assert.False(ten.IsCanFirstFree10);
        AssertRefused(Draw(c_Sketchbook, 10, DrawRules.Free));
        // The free single draw of the day is still there.
        Ask(Draw(c_Sketchbook, 1, DrawRules.Free));
        AssertRefused(Draw(c_Sketchbook, 1, DrawRules.Free));
    }

    [Fact]
    public void Missing_tickets_cost_diamonds_but_not_golden_ones()
    {
        int price = s_Tables.DTGlobalConstant.Data.DrawCardPrize;
        m_Player[CurrencyType.Diamond] = price * 3;
        // The golden pool sells no tickets even for an affordable price. For the other one 4 is
        // one more than the diamonds pay for, and int.MaxValue would overflow if it were
        // multiplied by the price as an int.
        foreach (var (pool, forged) in new[] { (c_Frame, 1), (c_Drawer, 0), (c_Drawer, -5), (c_Drawer, 4), (c_Drawer, int.MaxValue) })
        {
            AssertRefused(new C_PRIZE_POOL_BUY_TICKET { PrizePoolId = pool, Quantity = forged });
        }

        Ask(new C_PRIZE_POOL_BUY_TICKET { PrizePoolId = c_Drawer, Quantity = 3 });
        // Exactly three prices are gone, so none of the refused requests has cost anything.
        Assert.Equal((0, 3), (m_Player[CurrencyType.Diamond], m_Player[CurrencyType.PrizeNormalTickets]));
    }

    [Fact]
    public void Tasks_of_a_pool_count_its_draws_pay_once_and_begin_anew_on_Mondays()
    {
        m_Player[CurrencyType.PrizeNormalTickets] = 20;
        var first = TasksOf(c_Drawer)[0];
        var claim = new C_PRIZE_POOL_TASK_FINISH { PrizePoolId = c_Drawer, TaskId = first.TaskId };
        // Ten draws from another pool must not count for this task, so the claim is still refused
        // afterwards.
        Ask(Draw(c_Sketchbook, 10, DrawRules.Free));
        AssertRefused(claim);
        Ask(Draw(c_Drawer, 10));
        Assert.Contains(
            m_Player.Pushes.OfType<S_TASK_COMPLETED_COUNT_PACKAGE>().Last().List,
            each => (each.Type, each.PrizePoolId, each.TaskId, each.Count) == (14, c_Drawer, first.TaskId, 10)
        );
        Assert.Equal((10, 2), (TasksOf(c_Drawer)[0].Completed, TasksOf(c_Drawer)[0].Status));
        // A message without any field set has the size 0, so this shows that the reward isn't
        // empty.
        Assert.True(Ask<S_PRIZE_POOL_TASK_FINISH>(claim).Resource.CalculateSize() > 0);
        AssertRefused(claim);
        // Seven days ahead there has been a Monday, whatever day the test runs on. The due events
        // start the tasks anew and send the letter that is looked for below, which stays when the
        // clock goes back.
        Ahead(7, () => Assert.Equal((0, 1), (TasksOf(c_Drawer)[0].Completed, TasksOf(c_Drawer)[0].Status)));
        // What the other pool's task brings wasn't taken.
        Assert.Single(m_Player.Get<MailData>().Letters, letter => letter.Title == m_Player.Text("Letters/61"));
    }

    [Fact]
    public void Some_pools_come_and_go_with_what_is_sold_beside_them_and_points_of_a_season_are_not_lost()
    {
        // Collects whether the pool was there in each of the five weeks. Two entries at the end
        // mean that both cases came up, so neither branch went untested.
        var seen = new HashSet<bool>();
        int pack = 54002;
        m_Player[CurrencyType.Diamond] = 10_000;
        m_Player[CurrencyType.PrizeLimit1Points] = 7;
        for (int week = 0; week < 5; week++)
        {
            Ahead(
                week * 7,
                () =>
                {
                    bool isThere = Ask<S_PRIZE_POOL_INFO>(new C_PRIZE_POOL_INFO())
                        .PrizePoolList.Any(static info => info.PrizePoolId == c_Frame);
                    seen.Add(isThere);
                    // The pack can be bought in exactly those weeks in which the pool is there.
                    // The indexer would throw if the lasting pool were missing.
                    Assert.Equal(isThere, this[c_Sketchbook] != null && Sells(pack));
                    Assert.NotEqual(
                        isThere,
                        Ask<S_PRIZE_POOL_INFO>(new C_PRIZE_POOL_INFO()).PrizePoolList.Any(static info => info.PrizePoolId == c_Tide)
                    );
                    if (!isThere)
                    {
                        AssertRefused(Draw(c_Frame, 1));
                    }
                }
            );
        }

        Assert.Equal(2, seen.Count);
        // The 7 points of the season are taken away, and a letter brings as many ordinary ones
        // instead.
        Assert.Equal(0, m_Player[CurrencyType.PrizeLimit1Points]);
        Assert.Contains(
            m_Player.Get<MailData>().Letters,
            static letter => letter.Reward.Any(static gift => (gift.ConfigId, gift.Quantity) == ((int)CurrencyType.PrizeNormalPoints, 7))
        );
    }

    private static C_PRIZE_POOL_DRAW Draw(int pool, int count, int isFree = DrawRules.Paid) =>
        new()
        {
            PrizePoolId = pool,
            Count = count,
            IsFree = isFree,
        };

    private IList<PRIZE_POOL_TASK_INFO> TasksOf(int pool) =>
        Ask<S_PRIZE_POOL_TASK_DATA>(new C_PRIZE_POOL_TASK_DATA { PrizePoolId = pool }).List;

    /// <summary>
    /// Tries it out with a real purchase, which spends diamonds. A refusal counts as not on sale.
    /// </summary>
    private bool Sells(int pack)
    {
        try
        {
            return Ask<S_PRODUCT_BUY>(
                    new C_PRODUCT_BUY
                    {
                        ShopType = 4,
                        ProductId = pack,
                        Quantity = 1,
                    }
                ).BuyCount > 0;
        }
        catch (Refused)
        {
            return false;
        }
    }

    /// <summary>
    /// Sets the clock to the start of the day that many days from now, runs what is due and then
    /// calls look. At 15 hours into today, 1 adds 9 hours, while 0 goes back 15 hours to the start
    /// of today. The clock is put back even if look fails, because the offset is shared by
    /// everything that asks for the time.
    /// </summary>
    private void Ahead(int days, Action look)
    {
        int before = World.ClockOffset;
        try
        {
            World.ClockOffset += World.StartOf(World.Today + days) - World.Now;
            Feature.RunDueEvents(m_Player);
            look();
        }
        finally
        {
            World.ClockOffset = before;
        }
    }
}
