/*
 * Plays four timed events through the requests a client would send: a weekly market, a weather
 * collection, bingo orders and recharge drums. Begin moves the clock into the wanted run of an
 * event; the tests then report deeds or change the player's data, and check what is given, refused
 * or pushed. Time passes only by World.ClockOffset, and after a jump Feature.RunDueEvents settles
 * what has ended or begun. Grass, Card and Drums are read anew at each use, so they show the state
 * after the last step.
 */
using Activity;
using CommonMap;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Events of a week or a few days: their rewards are given once, and they end in time.</summary>
public sealed class WeekEventsTest() : PlayerTest(30)
{
    private const int c_Grass = 38;
    private const int c_Mail = 19;

    [Fact]
    public void Glow_grass_turns_up_where_somebody_merges_and_buys_things_while_there_are_some()
    {
        Begin(GameFunctionType.WeeklyNormalActivity, 4);
        // Any item of this category will do, so the first one in the table is taken.
        int spring = World.Tables.DTItemDef.DataList.First(static row => row.Categories.Contains(Categories.QingQuan)).ID;
        m_Player.ReportDeed(Condition.Match, spring, 1, new COORD { X = 3, Y = 5 });
        var drop = Assert.Single(m_Player.Pushes.OfType<S_ACTIVITY_WEEK_NORMAL_DROP>());
        Assert.Equal((1, 3, 5), (drop.Count, drop.Coord.X, drop.Coord.Y));
        // Workshops on Cloudrow bring the currency too. It then has no place on the island.
        m_Player.Pushes.Clear();
        m_Player.ReportDeed(Condition.MockProduct, 0, 400);
        drop = Assert.Single(m_Player.Pushes.OfType<S_ACTIVITY_WEEK_NORMAL_DROP>());
        // One piece came from the merge before, so the rest of the balance must be what this push
        // announces.
        Assert.Equal((null, Grass - 1), (drop.Coord, drop.Count));
        // The daily limit is reset on the next day.
        m_Player.ReportDeed(Condition.Match, spring, 100);
        // A hundred merges are more than the day allows. The 60 include the piece from the first
        // merge and those from the workshops.
        Assert.Equal(60, Grass);
        World.ClockOffset += World.Day;
        // RunDueEvents isn't called after the jump, so reporting the deed has to be enough to open
        // the new day's limit: 60 + 60 = 120.
        m_Player.ReportDeed(Condition.Match, spring, 100);
        Assert.Equal(120, Grass);

        var info = Ask<S_ACTIVITY_WEEK_NORMAL_INFO>(new C_ACTIVITY_WEEK_NORMAL_INFO());
        var ware = info.ShopList[1];
        // One more than the limit is refused as a whole, not cut down to what is left. The
        // purchase of exactly the limit below shows that nothing was used up by it.
        AssertRefused(new C_ACTIVITY_WEEK_NORMAL_SHOP_BUY { IndexId = ware.IndexId, Quantity = ware.Limit + 1 });
        AssertRefused(new C_ACTIVITY_WEEK_NORMAL_SHOP_BUY { IndexId = ware.IndexId, Quantity = -1 });
        AssertBrings<S_ACTIVITY_WEEK_NORMAL_SHOP_BUY>(
            new C_ACTIVITY_WEEK_NORMAL_SHOP_BUY { IndexId = ware.IndexId, Quantity = ware.Limit },
            _ => [new Goods(ware.ConfigId, ware.Quantity * ware.Limit)]
        );
        // NeedQuantity is the price of one purchase, while Quantity is how many pieces that
        // purchase brings.
        Assert.Equal(120 - ware.Limit * ware.NeedQuantity, Grass);
        AssertRefused(new C_ACTIVITY_WEEK_NORMAL_SHOP_BUY { IndexId = ware.IndexId, Quantity = 1 });
        // IndexId counts from 1, so it belongs to entry 0 of the list. Its ConfigId is a reward
        // text that may name several things.
        AssertBrings<S_ACTIVITY_WEEK_NORMAL_GREAT>(
            new C_ACTIVITY_WEEK_NORMAL_GREAT { IndexId = 1 },
            _ => RewardText.Parse(info.GreatRewardList[0].ConfigId).Select(static thing => new Goods(thing.Id, thing.Count))
        );
        AssertRefused(new C_ACTIVITY_WEEK_NORMAL_GREAT { IndexId = 1 });
        // Asked again because the first reply still holds the counts from before the purchases.
        info = Ask<S_ACTIVITY_WEEK_NORMAL_INFO>(new C_ACTIVITY_WEEK_NORMAL_INFO());
        Assert.Equal((ware.Limit, true, false), (info.ShopList[1].BuyCount, info.GreatRewardList[0].IsBuy, info.GreatRewardList[1].IsBuy));

        // The currency is kept until the next market, in which everything can be bought again.
        int left = Grass;
        // Now already contains the offset, so taking Now away and adding the offset lands the
        // clock exactly 60 seconds after the end of the run.
        World.ClockOffset = Calendar.RunOf(GameFunctionType.WeeklyNormalActivity)!.End + 60 - World.Now + World.ClockOffset;
        Feature.RunDueEvents(m_Player);
        AssertRefused(new C_ACTIVITY_WEEK_NORMAL_SHOP_BUY { IndexId = 2, Quantity = 1 });
        Assert.Empty(Ask<S_ACTIVITY_WEEK_NORMAL_INFO>(new C_ACTIVITY_WEEK_NORMAL_INFO()).ShopList);
        // Outside a run, merging brings no currency, and what was left over isn't taken away
        // either.
        m_Player.ReportDeed(Condition.Match, spring, 100);
        Assert.Equal(left, Grass);
        Begin(GameFunctionType.WeeklyNormalActivity, 4);
        Assert.All(
            Ask<S_ACTIVITY_WEEK_NORMAL_INFO>(new C_ACTIVITY_WEEK_NORMAL_INFO()).ShopList,
            static ware => Assert.Equal(0, ware.BuyCount)
        );
    }

    [Fact]
    public void What_was_met_is_hung_up_once_and_what_was_left_is_paid_by_letter()
    {
        Begin(GameFunctionType.WeatherActivity, 1);
        var fills = Ask<S_ACTIVITY_TIME_LIMIT_WEATHER_INFO>(new C_ACTIVITY_TIME_LIMIT_WEATHER_INFO()).FillList;
        AssertRefused(new C_ACTIVITY_TIME_LIMIT_WEATHER_FILL { FillId = 3 });
        // FillId counts from 1: entry 2 is the FillId 3 that was just refused. Entry 3 is marked
        // as well but not filled in, so that something is left for the letter.
        Handbook.MarkAsMet(m_Player, fills[2].ConfigId);
        Handbook.MarkAsMet(m_Player, fills[3].ConfigId);
        int diamonds = m_Player[CurrencyType.Diamond];
        Ask(new C_ACTIVITY_TIME_LIMIT_WEATHER_FILL { FillId = 3 });
        Assert.Equal(diamonds + 5, m_Player[CurrencyType.Diamond]);
        AssertRefused(new C_ACTIVITY_TIME_LIMIT_WEATHER_FILL { FillId = 3 });
        AssertRefused(new C_ACTIVITY_TIME_LIMIT_WEATHER_FILL { FillId = 99 });
        World.ClockOffset += 6 * World.Day;
        Feature.RunDueEvents(m_Player);
        // The second call must not send the letter again; Assert.Single below would find two.
        Feature.RunDueEvents(m_Player);
        var letter = Assert.Single(m_Player.Get<MailData>().Letters, letter => letter.Title == m_Player.Text($"Letters/{c_Mail}"));
        Assert.Equal([(202, 1), (3, 5)], letter.Reward.Select(static gift => (gift.ConfigId, gift.Quantity)));
    }

    [Fact]
    public void Full_rows_columns_and_cards_pay_and_after_the_last_card_it_is_over()
    {
        // The card has 15 orders, three to a row and five to a column: 1, 2, 3 is the first row
        // and 1, 4, 7, 10, 13 the first column.
        Begin(GameFunctionType.BingoOrder, 1);
        Assert.Equal((1, 1), Card);
        AssertRefused(HandIn(1));
        for (int layer = 1; layer <= 2; layer++)
        {
            ClearIsland();
            foreach (var order in World.Tables.DTBingoOrder.DataList.Where(row => row.BingoID == 1 && row.Layer == layer))
            {
                if (World.Tables.GetConfigIdType(order.ItemID) == ConfigIdType.ItemId)
                {
                    // Every piece becomes an entry of its own with a new id, so an order for three
                    // needs three entries in the bag.
                    for (int i = 0; i < order.ItemCount; i++)
                    {
                        m_Player
                            .Get<BagData>()
                            .Things.Add(
                                new PackedData
                                {
                                    Item = new ITEM { ItemId = m_Player.NewId(), ConfigId = (uint)order.ItemID },
                                }
                            );
                    }
                }
                else
                {
                    m_Player.Give(order.ItemID, order.ItemCount, new RESOURCE());
                }
            }

            // Taken after the things are handed out, so that a currency given for an order can't
            // distort the sums below.
            int before = m_Player[CurrencyType.Diamond];
            Ask(HandIn(1, 2));
            Assert.Equal(before, m_Player[CurrencyType.Diamond]);
            // An order that was handed in can't be handed in again, even while its row is
            // incomplete.
            AssertRefused(HandIn(1));
            Ask(HandIn(3));
            // Order 3 completes the first row, which pays 2.
            Assert.Equal(before + 2, m_Player[CurrencyType.Diamond]);
            Ask(HandIn(4, 7, 10));
            // This order completes a column, but no row.
            Ask(HandIn(13));
            // 2 for the row and 3 for the column. Row 13, 14, 15 still lacks two orders.
            Assert.Equal(before + 5, m_Player[CurrencyType.Diamond]);
            Ask(HandIn(5, 6, 8, 9, 11, 12, 14, 15));
            // Five rows at 2, three columns at 3 and 15 for the full card make 34. The last
            // request completes several lines at once, and each must be paid.
            Assert.Equal(before + 5 * 2 + 3 * 3 + 15, m_Player[CurrencyType.Diamond]);
            // Each card has a reward of its own.
            Assert.Equal(
                (2, layer == 2),
                (m_Player[CurrencyType.EggCoin], PlayerMarks.Of(m_Player.Data).Any(static mark => mark.PersonalityId == 803004))
            );
            // After the second card the layer stands at 3, for which there are no orders: the
            // refusal after the loop relies on that.
            Assert.Equal((1, layer + 1), Card);
        }

        AssertRefused(HandIn(1));
    }

    [Fact]
    public void Drums_turn_for_what_was_paid_today_and_the_grand_prize_comes_in_time()
    {
        Begin(GameFunctionType.CumulativeRecharge, 1);
        // Nothing has been paid yet, so there is no draw to use.
        AssertRefused(new C_ACTIVITY_RECHARGE_LOTTERY_LOTTERY { GearId = 1 });
        bool hasWon = false;
        for (int day = 0; day < 3; day++)
        {
            // Sum is a running total which the test only ever raises, yet the drums must show 30
            // each day: payments of earlier days don't count.
            m_Player.Get<OrdersData>().Sum += 30;
            Assert.Equal(
                (30, 2, 0),
                (Drums.TodayRechargeTotal, Drums.LotteryInfo[0].RemainingAttempts, Drums.LotteryInfo[1].RemainingAttempts)
            );
            // Sets the count as if the draws before had brought no grand prize.
            m_Player.Get<RechargeDrumsData>().Drums[1] = new DrumData { SinceGrand = 8 };
            for (int i = 0; i < 2; i++)
            {
                // The draw is random, so the expected goods are looked up by the RewardId in the
                // reply. GearId 1 is entry 0 of LotteryInfo.
                var drawn = AssertBrings<S_ACTIVITY_RECHARGE_LOTTERY_LOTTERY>(
                    new C_ACTIVITY_RECHARGE_LOTTERY_LOTTERY { GearId = 1 },
                    reply =>
                        Drums
                            .LotteryInfo[0]
                            .RewardData.Where(prize => prize.RewardId == reply.RewardId)
                            .Select(static prize => new Goods(prize.ItemId, prize.ItemCount))
                );
                Assert.Equal(1 - i, drawn.RemainingAttempts);
                hasWon |= drawn.RewardId == 1;
                // RewardId 1 is the grand prize. Winning it sets the count of draws up to the next
                // one back to its full length.
                Assert.True(drawn.RewardId != 1 || drawn.GrandPrizeCount == Drums.LotteryInfo[0].FloorsCount);
            }

            Assert.True(hasWon);
            AssertRefused(new C_ACTIVITY_RECHARGE_LOTTERY_LOTTERY { GearId = 1 });
            // Draws that weren't used are lost on the next day.
            m_Player.Get<OrdersData>().Sum += 12;
            // The third day isn't left, so its two draws still count against the limit checked
            // after the loop.
            if (day < 2)
            {
                World.ClockOffset += World.Day;
                Feature.RunDueEvents(m_Player);
                Assert.Equal((0, 0), (Drums.TodayRechargeTotal, Drums.LotteryInfo[0].RemainingAttempts));
            }
        }

        // The number of draws in a day is limited, however much was paid.
        m_Player.Get<OrdersData>().Sum += 10000;
        // Two draws were used today, and they are taken off the daily limit.
        Assert.Equal(Drums.LotteryInfo[0].DrawCount - 2, Drums.LotteryInfo[0].RemainingAttempts);

        // The way to the grand prize goes on when the drums come again.
        m_Player.Get<RechargeDrumsData>().Drums[1].SinceGrand = 8;
        World.ClockOffset += 3 * World.Day;
        Feature.RunDueEvents(m_Player);
        Begin(GameFunctionType.CumulativeRecharge, 1);
        // With SinceGrand at 8 the next draw has to be the grand prize. The 12 paid below are
        // enough for that one draw.
        Assert.Equal(1, Drums.LotteryInfo[0].GrandPrizeCount);
        m_Player.Get<OrdersData>().Sum += 12;
        Assert.Equal(1, Ask<S_ACTIVITY_RECHARGE_LOTTERY_LOTTERY>(new C_ACTIVITY_RECHARGE_LOTTERY_LOTTERY { GearId = 1 }).RewardId);
    }

    private int Grass => m_Player[(CurrencyType)c_Grass];
    /// <summary>
    /// The pattern matches any reply; it only gives the reply a name, so that one request serves
    /// both numbers.
    /// </summary>
    private (int, int) Card =>
        Ask<S_ACTIVITY_BINGO_INFO>(new C_ACTIVITY_BINGO_INFO()) is var info ? (info.BingoId, info.LayerCount) : default;
    private S_ACTIVITY_RECHARGE_LOTTERY_INFO Drums => Ask<S_ACTIVITY_RECHARGE_LOTTERY_INFO>(new C_ACTIVITY_RECHARGE_LOTTERY_INFO());

    private static C_ACTIVITY_ORDER_SUBMIT HandIn(params int[] orders) => new() { Type = 1, BingoOrderIds = { orders } };

    // Skips to an hour after the start of the next run with this row.
    private void Begin(GameFunctionType kind, int row)
    {
        // Goes day by day until the run with this row has begun or begins within a day. The row
        // must occur in the calendar, or the loop finds no end.
        while (Calendar.RunOf(kind) is not { } run || run.RowId != row || run.Start > World.Now + World.Day)
        {
            World.ClockOffset += World.Day;
        }

        // Sets the clock to one hour after the start. If the run began earlier than that, this
        // moves the clock back.
        World.ClockOffset += Calendar.RunOf(kind)!.Start + World.Hour - World.Now;
        Feature.RunDueEvents(m_Player);
        Assert.True(Calendar.RunOf(kind)!.IsOn);
    }
}
