using Activity;
using Pack;
using User;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The server decides on prices, limits and contents, whatever a client sends.</summary>
public sealed class ShopsTest() : PlayerTest(20)
{
    private const int c_LunchMoney = 20002;
    private const int c_PocketMoney = 20004;
    private const int c_RainWalker = 20502;
    private const int c_Fund = 60001;
    private const int c_VipPack = 20702;
    private const int c_Diamonds = 10001;

    private CommonMap.PRODUCT this[int id] =>
        Ask<S_ACTIVITY_MALL_INFO>(new C_ACTIVITY_MALL_INFO())
            .List.SelectMany(static type => type.LabelList)
            .SelectMany(static label => label.PackList)
            .Single(pack => pack.Product.ProductId == id)
            .Product;

    [Fact]
    public void Limits_begin_anew_at_midnight_and_nobody_gets_more()
    {
        m_Player[CurrencyType.Diamond] = 1000;
        var buy = new C_ACTIVITY_MALL_BUY_PRODUCT { ProductId = c_LunchMoney, Count = 2 };
        foreach (int forged in new[] { 3, 0, -1, int.MaxValue })
        {
            AssertRefused(new C_ACTIVITY_MALL_BUY_PRODUCT { ProductId = c_LunchMoney, Count = forged });
        }

        // Two pieces in one purchase count as two for a task.
        var task = TakeContestTask(320006);
        Ask(buy);
        Assert.Equal(2, task.Count);
        Assert.Equal(
            (2, 2, 1000 - 2 * (int)this[c_LunchMoney].Price),
            (this[c_LunchMoney].BuyCount, this[c_LunchMoney].LimitCount, m_Player[CurrencyType.Diamond])
        );
        AssertRefused(buy);
        AssertRefused(new C_PRODUCT_BUY { ProductId = c_LunchMoney, Quantity = 1 });
        int before = World.ClockOffset;
        try
        {
            World.ClockOffset += World.StartOf(World.Today + 1) - World.Now;
            Assert.Equal(0, this[c_LunchMoney].BuyCount);
            Ask(buy);
        }
        finally
        {
            World.ClockOffset = before;
        }
    }

    /// <summary>For stores that count purchases themselves. A limit of 0 means that there is none.</summary>
    [Theory]
    [InlineData(1, 0, 5000, true)]
    [InlineData(1000, 0, 0, true)]
    [InlineData(1001, 0, 0, false)]
    [InlineData(int.MaxValue, 0, 0, false)]
    [InlineData(0, 0, 0, false)]
    [InlineData(-1, 3, 0, false)]
    [InlineData(2, 3, 1, true)]
    [InlineData(3, 3, 1, false)]
    [InlineData(1, 3, 5, false)]
    public void Nobody_has_more_than_the_limit_of_a_store(int count, int limit, int bought, bool canHave) =>
        Assert.Equal(canHave, Purchases.CanBuy(m_Player, (int)CurrencyType.PrizeNormalTickets, count, limit, bought));

    [Fact]
    public void What_waits_for_a_higher_level_isnt_sold_yet()
    {
        m_Player[CurrencyType.Diamond] = 10000;
        m_Player.Data.Level = 10;
        var packs = Ask<S_ACTIVITY_MALL_INFO>(new C_ACTIVITY_MALL_INFO())
            .List.SelectMany(static type => type.LabelList)
            .SelectMany(static label => label.PackList)
            .Where(static pack => !pack.IsUnLock && pack.Product.CurrencyType == (int)CurrencyType.Diamond)
            .Select(static pack => pack.Product.ProductId)
            .ToArray();
        Assert.NotEmpty(packs);
        Assert.All(packs, pack => AssertRefused(new C_ACTIVITY_MALL_BUY_PRODUCT { ProductId = pack, Count = 1 }));
    }

    [Theory]
    [InlineData(20012, 4, 5)]
    [InlineData(20021, 19, 20)]
    public void Some_are_for_sale_once_a_week_and_some_once_a_month(int product, int stillGone, int again)
    {
        m_Player[CurrencyType.Diamond] = 1000;
        var buy = new C_ACTIVITY_MALL_BUY_PRODUCT { ProductId = product, Count = 1 };
        // The purchase is on Wednesday the 12th.
        Ask(buy);
        int before = World.ClockOffset;
        try
        {
            World.ClockOffset += stillGone * World.Day;
            AssertRefused(buy);
            World.ClockOffset += (again - stillGone) * World.Day;
            Ask(buy);
        }
        finally
        {
            World.ClockOffset = before;
        }
    }

    [Fact]
    public void Nobody_pays_for_clothes_that_are_in_the_wardrobe()
    {
        m_Player[CurrencyType.Diamond] = 1000;
        var buy = new C_ACTIVITY_MALL_BUY_PRODUCT { ProductId = c_RainWalker, Count = 1 };
        Assert.Equal(0, this[c_RainWalker].BuyCount);
        m_Player.Give(850003, 1, new CommonMap.RESOURCE());
        Assert.Equal(1, this[c_RainWalker].BuyCount);
        AssertRefused(buy);
        // Nor for a title, unless it is one that ends.
        foreach (var (title, isKept) in ((int, bool)[])[(803003, true), (803005, false)])
        {
            m_Player.Give(title, 1, new CommonMap.RESOURCE());
            Assert.Equal(
                (isKept ? 1 : 0, !isKept),
                (Purchases.AdjustBoughtCount(m_Player, title, 1, 0), Purchases.CanBuy(m_Player, title, 1, 1, 0))
            );
        }
    }

    [Fact]
    public void Money_buys_only_what_is_left()
    {
        string[] orders = [.. Enumerable.Range(0, 2).Select(_ => Order(c_PocketMoney))];
        Assert.True(Orders.MarkAsPaid(m_Player, orders[0], 1));
        // The product is sold out by now, so the second order can't be paid.
        Assert.False(Orders.MarkAsPaid(m_Player, orders[1], 1));
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = c_PocketMoney });
        AssertRefused(new C_PACK_ORDER_DELIVER { OrderId = orders[1], IsFree = true });
        Assert.Equal((1, ShopRules.Delivered), Deliver(orders[0]));
        Assert.Equal((1, ShopRules.DeliveredBefore), Deliver(orders[0]));
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = c_LunchMoney });
        AssertRefused(new C_PRODUCT_BUY { ProductId = c_PocketMoney, Quantity = 1 });
        m_Player.Data.Level = 5;
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = 20005 });
    }

    [Fact]
    public void The_first_diamonds_for_money_come_twice()
    {
        foreach (var (isFirst, diamonds) in ((bool, int)[])[(true, 120), (false, 63)])
        {
            Assert.Equal(
                isFirst,
                Ask<S_ACTIVITY_MALL_INFO>(new C_ACTIVITY_MALL_INFO())
                    .List.SelectMany(static type => type.LabelList)
                    .SelectMany(static label => label.PackList)
                    .Single(static pack => pack.Product.ProductId == c_Diamonds)
                    .IsFirstDouble
            );
            int before = m_Player[CurrencyType.Diamond];
            Buy(c_Diamonds);
            Assert.Equal(before + diamonds, m_Player[CurrencyType.Diamond]);
        }

        // The first purchase of another amount is doubled too.
        int last = m_Player[CurrencyType.Diamond];
        Buy(10005);
        Assert.Equal(last + 1440, m_Player[CurrencyType.Diamond]);
    }

    [Fact]
    public void A_fund_gives_each_step_once_and_only_to_its_buyer()
    {
        var claim = new C_ACTIVITY_GET_GROWTH_FUND_REWARD { FundId = 1 };
        AssertRefused(claim);
        Buy(c_Fund);
        Assert.Equal(
            [101, 102],
            AssertBrings<S_ACTIVITY_GET_GROWTH_FUND_REWARD>(
                claim,
                static reply => Mail.GoodsOf([.. reply.FundRewardIds.SelectMany(static id => World.Tables.DTFundReward[id].FundReward)])
            ).FundRewardIds
        );
        AssertRefused(claim);
        m_Player.Data.Level = 24;
        Assert.Equal([103], Ask<S_ACTIVITY_GET_GROWTH_FUND_REWARD>(claim).FundRewardIds);
        // Another has something for everybody.
        m_Player[CurrencyType.Power] = 300;
        claim.FundId = 2;
        Assert.Equal([201], Ask<S_ACTIVITY_GET_GROWTH_FUND_REWARD>(claim).FreeRewardIds);
        AssertRefused(claim);
    }

    [Fact]
    public void Whoever_pays_climbs_in_the_guest_book()
    {
        AssertRefused(new C_VIP_UPGRADE { VipLevel = 1 });
        AssertRefused(new C_PACK_CREATE_ORDER { ProductId = c_VipPack });
        Buy(c_Diamonds);
        Assert.Equal(1, m_Player.Pushes.OfType<S_VIP_UPGRADE_PUSH>().Single().VipLevel);
        Feature.RunDueEvents(m_Player);
        Assert.Equal(1, Rights.ValueOf(m_Player, RightsType.FreeRefreshStore));
        Buy(c_VipPack);
        Assert.Equal(1, PublicProfile.Fill(new CommonMap.USER_LIST_PROFILE_INFO(), m_Player, m_Player).VipLevel);
        var info = Ask<S_GET_VIP_INFO>(new C_GET_VIP_INFO());
        Assert.Equal([(0, 0), (1, 1)], info.VipList.Select(static each => (each.VipLevel, each.PackBuyCount)));
        AssertBrings<S_VIP_UPGRADE>(
            new C_VIP_UPGRADE { VipLevel = 0 },
            static _ => Mail.GoodsOf(World.Tables.DTVIPConfig.DataList[0].FreeReward)
        );
        AssertRefused(new C_VIP_UPGRADE { VipLevel = 0 });
        AssertBrings<S_GET_VIP_DAILY_REWARD>(
            new C_GET_VIP_DAILY_REWARD(),
            static _ => Mail.GoodsOf(World.Tables.DTVIPConfig.DataList[1].DailyReward)
        );
        AssertRefused(new C_GET_VIP_DAILY_REWARD());
        Assert.Equal(
            (1, true, 12),
            (
                Feature.BuildLoginInfo(m_Player).VipLevel,
                Feature.BuildLoginInfo(m_Player).IsGetVipDailyReward,
                Feature.BuildLoginInfo(m_Player).RechargeSum
            )
        );
    }

    private string Order(int product) => Ask<S_PACK_CREATE_ORDER>(new C_PACK_CREATE_ORDER { ProductId = product }).OrderId;

    private (int, int) Deliver(string order)
    {
        var reply = Ask<S_PACK_ORDER_DELIVER>(new C_PACK_ORDER_DELIVER { OrderId = order });
        return (reply.BuyCount, reply.DeliverStatus);
    }

    private void Buy(int product)
    {
        string order = Order(product);
        Assert.True(Orders.MarkAsPaid(m_Player, order, World.Tables.DTProduct[product].Count));
        Deliver(order);
    }
}
