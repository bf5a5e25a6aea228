/*
 * Tests the reward for watching adverts and the rewards for the elves' power, by sending requests
 * as one player and reading the state back. Info condenses the advert state to day, adverts seen
 * and status, and Watch plays adverts through to their end. A new day is made by moving the saved
 * Date back by one, while the length of an advert is passed by moving World.ClockOffset.
 */
using Activity;
using GameExpand;
using Merge;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Rewards for adverts of a day, and for what the elves can do.</summary>
public sealed class DailyRewardsTest() : PlayerTest(17)
{
    private const string c_Placement = "5419135991235046";

    private static readonly int s_Needed = World.Tables.DTGlobalConstant.Data.AdsActivityCount;

    [Fact]
    public void What_lies_behind_the_adverts_is_given_once_and_the_next_comes_with_a_new_day()
    {
        // One advert too few is refused, so the next one is proven to be the one that counts.
        Watch(s_Needed - 1);
        AssertRefused(new C_ACTIVITY_AD_REWARD());
        Watch(1);
        Assert.Equal((1, s_Needed, 0), Info);
        // More adverts than needed are refused, and so is one that wasn't watched.
        AssertRefused(new C_ACTIVITY_WATCH_AD());
        AssertBrings<S_ACTIVITY_AD_REWARD>(new C_ACTIVITY_AD_REWARD(), static _ => Mail.GoodsOf(World.Tables.DTAdsActivity[1].Reward));
        AssertRefused(new C_ACTIVITY_AD_REWARD());
        Assert.Equal((1, s_Needed, 1), Info);
        // The saved state now looks like yesterday's, and the next request rolls it over. As the
        // reward was taken, the day goes from 1 to 2 and the count starts at 0.
        m_Player.Get<WatchAndWinData>().Date--;
        Assert.Equal((2, 0, 0), Info);
        AssertRefused(new C_ACTIVITY_AD_REWARD());
        Watch(1);
        m_Player.Get<WatchAndWinData>().Date--;
        // If the reward wasn't earned, the next day begins with the same one.
        Assert.Equal((2, 0, 0), Info);
        // An earned reward can still be claimed on the next day.
        Watch(s_Needed);
        m_Player.Get<WatchAndWinData>().Date--;
        Assert.Equal((2, s_Needed, 0), Info);
        // Day 2 was earned yesterday and is claimed only now. Without this claim the next step
        // back wouldn't lead to day 3.
        Ask(new C_ACTIVITY_AD_REWARD());
        m_Player.Get<WatchAndWinData>().Date--;
        Assert.Equal((3, 0, 0), Info);
        // The first reward follows the last one.
        m_Player
            .Get<WatchAndWinData>()
            .MergeFrom(
                new WatchAndWinData
                {
                    Day = World.Tables.DTAdsActivity.DataList.Count,
                    Seen = s_Needed,
                    IsTaken = true,
                }
            );
        // MergeFrom copies only fields with a value, so Date is kept and one step back is again
        // one day. With the last reward taken, Day returns from the table's count to 1.
        m_Player.Get<WatchAndWinData>().Date--;
        Assert.Equal((1, 0, 0), Info);
    }

    [Fact]
    public void Strong_elves_bring_everything_that_they_have_reached_once()
    {
        m_Player[CurrencyType.Power] = 0;
        AssertRefused(new C_ACTIVITY_POWER_GET_EVENT_REWARD());
        // This amount reaches two rewards at once, and a single request brings both. Nothing is
        // left for the second request, and the list then begins with reward 3.
        m_Player[CurrencyType.Power] = 400;
        Assert.Equal(
            [1, 2],
            AssertBrings<S_ACTIVITY_POWER_GET_EVENT_REWARD>(
                new C_ACTIVITY_POWER_GET_EVENT_REWARD(),
                static reply => Mail.GoodsOf([.. reply.RewardList.Select(static each => World.Tables.DTPowerGet[each.Id].Reward)])
            )
                .RewardList.Select(static each => each.Id)
        );
        AssertRefused(new C_ACTIVITY_POWER_GET_EVENT_REWARD());
        Assert.Equal(3, Ask<S_ACTIVITY_POWER_GET_EVENT_INFO>(new C_ACTIVITY_POWER_GET_EVENT_INFO()).RewardList[0].Id);
    }

    [Fact]
    public void What_the_handbook_adds_to_all_elves_opens_land_and_counts_for_tasks()
    {
        var first = new C_MERGE_UNLOCK_FOG { FogAreaId = 1 };
        var second = new C_MERGE_UNLOCK_FOG { FogAreaId = 2 };
        int asked = int.Parse(World.Tables.DTFogArea[2].ConditionParam);
        // The player is brought to one point below what the second area asks, whatever amount the
        // set-up gave.
        m_Player.Give((int)CurrencyType.Power, asked - 1 - m_Player[CurrencyType.Power], new CommonMap.RESOURCE());
        Ask(first);
        AssertRefused(second);
        // The seventh level of the handbook raises the elves' power by two percent.
        m_Player.Get<HandbookData>().Level = 6;
        // Level 6 with exactly the points for the next step lets the claim below reach level 7.
        m_Player[CurrencyType.HandbookPoint] = World.Tables.DTHandbookLevel[6].Point;
        Ask(new C_GET_HANDBOOK_LEVEL_REWARD());
        // The bonus has to lift asked - 1 to exactly asked, both in the power that opens land and
        // in the highest amount that tasks read.
        Assert.Equal((asked, asked), (Purses.PowerOf(m_Player), m_Player.HighestAmountOf(CurrencyType.Power)));
        Ask(second);
    }

    /// <summary>
    /// The pattern with var matches any reply, so one request serves all three values and the
    /// default is not reached.
    /// </summary>
    private (int Day, int Seen, int Status) Info =>
        Ask<S_ACTIVITY_AD_INFO>(new C_ACTIVITY_AD_INFO()) is var info ? (info.Id, info.Count, info.Status) : default;

    /// <summary>
    /// Each advert is claimed twice: too early, which is refused, and again after the clock has
    /// moved by the seconds that Show returned. The clock stays moved for the rest of the test.
    /// </summary>
    private void Watch(int count)
    {
        for (int i = 0; i < count; i++)
        {
            int seconds = Adverts.Show(m_Player.UserId, c_Placement);
            AssertRefused(new C_ACTIVITY_WATCH_AD());
            World.ClockOffset += seconds;
            Ask(new C_ACTIVITY_WATCH_AD());
        }
    }
}
