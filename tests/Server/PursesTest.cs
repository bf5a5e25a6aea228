/*
 * Checks what a player may hold, buy and use: limits of purses and prices in diamonds, rights and
 * titles that run out, and rewards counted by the day. Most tests set balances directly, act
 * through a request or a call such as Give or Grant, and read the balance or the login info again.
 * Time passes by adding to World.ClockOffset, so what ends or starts anew has to be read after the
 * clock was moved.
 */
using CommonMap;
using GameExpand;
using User;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Limits of purses, rights that end, and daily limits.</summary>
public sealed class PursesTest() : PlayerTest(12)
{
    private const int c_FreeMagnets = 360006;
    private const int c_GoldRoom = 360102;
    private const int c_MoreGoldRoom = 360302;
    private const int c_Discount = 360202;
    private const int c_Title = 803005;
    private const int c_CrumbkinsHead = 801001;

    [Fact]
    public void Rights_make_room_for_gold_and_nobody_pays_for_what_finds_none()
    {
        var buy = new C_FAST_BUY_ITEM { ConfigId = (int)CurrencyType.Gold, Num = 15 };
        // A purse at its base limit has no room, so the purchase must fail and leave both diamonds
        // where they are.
        m_Player[CurrencyType.Gold] = Purses.BaseCapacityOf(m_Player, CurrencyType.Gold);
        m_Player[CurrencyType.Diamond] = 2;
        AssertRefused(buy);
        Assert.Equal(2, m_Player[CurrencyType.Diamond]);
        // Of these two rights only the larger counts: ten percent.
        Rights.Grant(m_Player, [c_GoldRoom, c_MoreGoldRoom]);
        // Fills the purse to one below the raised limit. That single free place is enough: the 15
        // asked for arrive as 20 for one diamond, and then the purse is full again.
        m_Player[CurrencyType.Gold] += Purses.BaseCapacityOf(m_Player, CurrencyType.Gold) / 10 - 1;
        Assert.Equal(20, Ask<S_FAST_BUY_ITEM>(buy).Resource.ChangeCurrency.Gold);
        AssertRefused(buy);
        Assert.Equal(1, m_Player[CurrencyType.Diamond]);
    }

    /// <summary>
    /// A diamond buys four coins, so 1100 coins cost 1100 / 4 = 275 and leave no diamonds.
    /// </summary>
    [Theory]
    [InlineData(1100, 275)]
    [InlineData(5000, 1250)]
    [InlineData(400_000, 100_000)]
    public void Whoever_can_pay_gets_as_many_coins_as_are_missing(int coins, int diamonds)
    {
        var buy = new C_FAST_BUY_ITEM { ConfigId = (int)CurrencyType.CopperCoin, Num = coins };
        m_Player[CurrencyType.Diamond] = diamonds;
        Ask(buy);
        Assert.Equal((coins, 0), (m_Player[CurrencyType.CopperCoin], m_Player[CurrencyType.Diamond]));
        AssertRefused(buy);
        // A price that overflowed could turn out to be payable, so the largest int is tried as
        // well.
        buy.Num = int.MaxValue;
        AssertRefused(buy);
    }

    [Fact]
    public void Diamonds_buy_what_a_step_lacks_and_nothing_else()
    {
        const int cluster = 200305;
        const int egg = 311005;
        const int charm = 705003;
        // There are plenty of diamonds, so that a refusal can't come from a lack of them.
        m_Player[CurrencyType.Diamond] = 10_000;
        foreach (int id in (int[])[cluster, egg, charm, (int)CurrencyType.TravelTicket, (int)CurrencyType.SpeedUpTime])
        {
            AssertRefused(new C_FAST_BUY_ITEM { ConfigId = id, Num = 1 });
        }

        var tables = World.Tables;
        // Gathers the ids of what these steps cost and of what trains order, each once. Only
        // things with Exchange among their channels stay; a missing thing or a missing list of
        // channels isn't equal to true and drops out.
        int[] lacking =
        [
            .. new[]
            {
                tables.DTBuildLevel.DataList.SelectMany(static row => row.ConsumedItem),
                tables.DTKitchenLevel.DataList.SelectMany(static row => row.ConsumedItem),
                tables.DTKitchenLevel1.DataList.SelectMany(static row => row.ConsumedItem),
                tables.DTFogArea.DataList.SelectMany(static row => row.ConsumedItem),
                tables.DTTechTree.DataList.SelectMany(static row => row.LvUpItem),
                tables.DTFriendFlower.DataList.SelectMany(row => TreeRules.PriceOf(tables, row)),
                tables.DTSocialLevel.DataList.SelectMany(row => PurseRules.PriceOf(tables, row.ConsumedItem)),
            }
                .SelectMany(static costs => costs)
                .Select(static cost => cost.ID)
                .Concat(tables.DTOrderDef.DataList.Where(static row => row.Type == BuildType.Train).Select(static row => row.ItemID))
                .Distinct()
                .Where(id => tables.GetThing(id)?.GetChannel?.Contains(Way.Exchange) == true),
        ];
        Assert.All(lacking, id => Ask(new C_FAST_BUY_ITEM { ConfigId = id, Num = 1 }));
        // Assert.All also passes on an empty list, so this makes sure that something was bought at
        // all.
        Assert.NotEmpty(lacking);
    }

    [Fact]
    public void What_finds_no_room_in_the_purse_makes_one_pile()
    {
        m_Player[CurrencyType.Gold] = Purses.BaseCapacityOf(m_Player, CurrencyType.Gold);
        var gains = new RESOURCE();
        m_Player.Give((int)CurrencyType.Gold, 7, gains);
        m_Player.Give((int)CurrencyType.Gold, 5, new RESOURCE());
        // Both gifts end in one pile, 7 + 5 = 12. The second was reported into another RESOURCE,
        // so the first one can only show 12 because it holds the pile itself.
        Assert.Equal(12, gains.WaitPlaceItems.Single().OverflowCurrencyQuantity);
    }

    [Fact]
    public void What_is_lent_ends_when_the_longest_loan_does_and_counts_anew_every_day()
    {
        Rights.Grant(m_Player, [c_FreeMagnets], World.Now + 2 * World.Day);
        // The shorter loan must not cut the longer one: the magnets stay for two days, the
        // discount for a minute.
        Rights.Grant(m_Player, [c_FreeMagnets, c_Discount], World.Now + 60);
        // Three uses succeed and the fourth fails. A day later there are three again.
        Assert.Equal(
            [true, true, true, false],
            Enumerable.Range(0, 4).Select(_ => Rights.TryUse(m_Player, RightsType.MagnetFreeTimePerDay))
        );
        World.ClockOffset += World.Day;
        Assert.Equal(
            (3, false),
            (Rights.UsesLeft(m_Player, RightsType.MagnetFreeTimePerDay), Rights.Has(m_Player, RightsType.MockStoreDiscount))
        );
        World.ClockOffset += World.Day;
        Assert.Equal(0, Rights.UsesLeft(m_Player, RightsType.MagnetFreeTimePerDay));
        // A right that a player has for good isn't lost when a card with the same right ends.
        Rights.Grant(m_Player, [c_Discount]);
        Rights.Grant(m_Player, [c_Discount], World.Now + 60);
        World.ClockOffset += World.Day;
        Assert.True(Rights.Has(m_Player, RightsType.MockStoreDiscount));
    }

    [Fact]
    public void A_title_for_some_weeks_gives_way_to_the_first()
    {
        m_Player.Give(c_Title, 1, new RESOURCE());
        // The request carries head, frame and title together, so the head and frame already worn
        // are sent along to keep them.
        Ask(
            new C_UPDATE_PERSONALITY
            {
                HeadId = Worn(UserPersonalityType.Head),
                HeadFrameId = Worn(UserPersonalityType.HeadFrame),
                EpithetId = c_Title,
            }
        );
        // The title lasts 28 days: after 27 it is still worn, and one day later the default takes
        // its place and the title is gone from the list.
        World.ClockOffset += 27 * World.Day;
        Assert.Equal(c_Title, Worn(UserPersonalityType.Epithet));
        World.ClockOffset += World.Day;
        Assert.Equal(World.Tables.DTGlobalConstant.Data.DefaultEpithet, Worn(UserPersonalityType.Epithet));
        Assert.DoesNotContain(Feature.BuildLoginInfo(m_Player).PersonalityList, static mark => mark.PersonalityId == c_Title);

        // Builds the login info anew on each call and so sees the present clock. Single fails
        // unless exactly one mark of the type has Status 1, which stands for being worn.
        int Worn(UserPersonalityType type) =>
            Feature.BuildLoginInfo(m_Player).PersonalityList.Single(mark => mark.Type == (int)type && mark.Status == 1).PersonalityId;
    }

    [Fact]
    public void A_title_that_one_has_for_good_brings_diamonds_the_next_time()
    {
        const int forGood = 803002;
        m_Player.Give(forGood, 1, new RESOURCE());
        // Collects what both repeated gifts report: nothing for the title already owned for good,
        // which turns into 8 diamonds, then one entry for the title that ends.
        var again = new RESOURCE();
        int diamonds = m_Player[CurrencyType.Diamond];
        m_Player.Give(forGood, 1, again);
        Assert.Equal((diamonds + 8, 0), (m_Player[CurrencyType.Diamond], again.AddUserPersonality.Count));
        // One that ends lasts longer instead.
        m_Player.Give(c_Title, 1, new RESOURCE());
        m_Player.Give(c_Title, 1, again);
        Assert.Equal((diamonds + 8, 1), (m_Player[CurrencyType.Diamond], again.AddUserPersonality.Count));
    }

    [Fact]
    public void Elves_lend_their_heads_when_they_have_grown_up()
    {
        ElfFriends.Meet(m_Player, World.Tables.DTElfConfig[100102]);
        Assert.DoesNotContain(c_CrumbkinsHead, Heads().Select(static mark => mark.PersonalityId));
        ElfFriends.Meet(m_Player, World.Tables.DTElfConfig[100103]);
        Assert.Contains(c_CrumbkinsHead, Heads().Select(static mark => mark.PersonalityId));
        // The new head is only added to the choice; the default one stays worn.
        Assert.Equal(World.Tables.DTGlobalConstant.Data.DefaultHeadID, Heads().Single(static mark => mark.Status == 1).PersonalityId);

        IEnumerable<PERSONALITY> Heads() =>
            Feature.BuildLoginInfo(m_Player).PersonalityList.Where(static mark => mark.Type == (int)UserPersonalityType.Head);
    }

    [Fact]
    public void So_many_talk_to_the_players_figure_in_a_day()
    {
        int most = World.Tables.DTGlobalConstant.Data.UserEventRewardLimit;
        int talks = 0;
        // Runs one round more than the limit. With a limit of 2, rounds 0 and 1 earn a reward
        // each, and round 2 finds the count at 2. In each round the reward is refused until the
        // wait has gone by.
        for (; talks <= most; talks++)
        {
            Assert.Equal(talks, Ask<S_GET_USER_PROTAGONIST_EVENT_INFO>(new C_GET_USER_PROTAGONIST_EVENT_INFO()).AwardsReceivedNum);
            AssertRefused(new C_GET_USER_PROTAGONIST_EVENT_REWARD());
            World.ClockOffset += RoleEventRules.WaitAfter(World.Tables, talks);
            if (talks < most)
            {
                Assert.Equal(
                    talks + 1,
                    Ask<S_GET_USER_PROTAGONIST_EVENT_REWARD>(new C_GET_USER_PROTAGONIST_EVENT_REWARD()).AwardsReceivedNum
                );
            }
        }

        // The wait of the last round is over, so it is the daily limit that refuses here. The next
        // day the count is back at 0.
        AssertRefused(new C_GET_USER_PROTAGONIST_EVENT_REWARD());
        World.ClockOffset += World.Day;
        Assert.Equal(0, Ask<S_GET_USER_PROTAGONIST_EVENT_INFO>(new C_GET_USER_PROTAGONIST_EVENT_INFO()).AwardsReceivedNum);
        Assert.Equal(1, Ask<S_GET_USER_PROTAGONIST_EVENT_REWARD>(new C_GET_USER_PROTAGONIST_EVENT_REWARD()).AwardsReceivedNum);
    }
}
