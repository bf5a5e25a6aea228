using Activity;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Rewards for adverts of a day, and for what the elves can do.</summary>
public sealed class DailyRewardsTest() : PlayerTest(16), IDisposable
{
    private const string c_Placement = "5419135991235046";

    private static readonly int s_Needed = World.Tables.DTGlobalConstant.Data.AdsActivityCount;

    public void Dispose() => World.Ahead = 0;

    [Fact]
    public void What_lies_behind_the_adverts_is_given_once_and_the_next_comes_with_a_new_day()
    {
        Watch(s_Needed - 1);
        Refuses(new C_ACTIVITY_AD_REWARD());
        Watch(1);
        Assert.Equal((1, s_Needed, 0), Info);
        // There is no sixth, and none counts that wasn't seen.
        Refuses(new C_ACTIVITY_WATCH_AD());
        Assert.True(Ask<S_ACTIVITY_AD_REWARD>(new C_ACTIVITY_AD_REWARD()).Resource.CalculateSize() > 0);
        Refuses(new C_ACTIVITY_AD_REWARD());
        Assert.Equal((1, s_Needed, 1), Info);
        m_Player.Of<WatchAndWinData>().Date--;
        Assert.Equal((2, 0, 0), Info);
        Refuses(new C_ACTIVITY_AD_REWARD());
        Watch(1);
        m_Player.Of<WatchAndWinData>().Date--;
        // Whoever hasn't taken it begins the same day again.
        Assert.Equal((2, 0, 0), Info);
        // What was earned waits, also over midnight.
        Watch(s_Needed);
        m_Player.Of<WatchAndWinData>().Date--;
        Assert.Equal((2, s_Needed, 0), Info);
        Ask(new C_ACTIVITY_AD_REWARD());
        m_Player.Of<WatchAndWinData>().Date--;
        Assert.Equal((3, 0, 0), Info);
    }

    [Fact]
    public void Strong_elves_bring_everything_that_they_have_reached_once()
    {
        m_Player[CurrencyType.Power] = 0;
        Refuses(new C_ACTIVITY_POWER_GET_EVENT_REWARD());
        m_Player[CurrencyType.Power] = 400;
        Assert.Equal([1, 2], Ask<S_ACTIVITY_POWER_GET_EVENT_REWARD>(new C_ACTIVITY_POWER_GET_EVENT_REWARD()).RewardList.Select(static each => each.Id));
        Refuses(new C_ACTIVITY_POWER_GET_EVENT_REWARD());
        Assert.Equal(3, Ask<S_ACTIVITY_POWER_GET_EVENT_INFO>(new C_ACTIVITY_POWER_GET_EVENT_INFO()).RewardList[0].Id);
    }

    private (int Day, int Seen, int Status) Info => Ask<S_ACTIVITY_AD_INFO>(new C_ACTIVITY_AD_INFO()) is var info ? (info.Id, info.Count, info.Status) : default;

    private void Watch(int count)
    {
        for (int i = 0; i < count; i++)
        {
            int seconds = Adverts.Show(m_Player.UserId, c_Placement);
            Refuses(new C_ACTIVITY_WATCH_AD());
            World.Ahead += seconds;
            Ask(new C_ACTIVITY_WATCH_AD());
        }
    }
}
