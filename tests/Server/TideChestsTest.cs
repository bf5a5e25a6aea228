/*
 * Tests how chests pile up with time and how many can be taken in a day. Instead of waiting, it
 * moves the stored start time or the clock and then reads Info, which asks the server anew each
 * time. The steps build on the count that the ones before left, so their order matters.
 */
using Activity;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

public sealed class TideChestsTest : PlayerTest
{
    private static readonly DRGlobalConstant s_Constants = World.Tables.DTGlobalConstant.Data;

    [Fact]
    public void Chests_come_by_the_hour_until_the_jetty_is_full_and_only_some_open_for_nothing()
    {
        AssertRefused(new C_ACTIVITY_AFK_CHEST_GET_REWARD { Type = 1 });
        m_Player.Data.Level = Levels.Of(GameFunctionType.AFKChest);
        Feature.RunDueEvents(m_Player);
        // The first chest is there at once.
        Assert.Equal((1, World.Now), (Info.Count, Info.StartAt));
        var data = m_Player.Get<TideChestsData>();
        // Two full periods and 10 seconds have passed: that makes 1 + 2 chests, and the 10 seconds
        // count towards the next one.
        data.StartAt -= s_Constants.AFKChestTime * 2 + 10;
        Assert.Equal((3, World.Now - 10), (Info.Count, Info.StartAt));
        // After the clock was set back, nobody waits for the old time.
        data.Count = 1;
        data.StartAt = World.Now + World.Day;
        Assert.Equal((1, World.Now), (Info.Count, Info.StartAt));
        World.ClockOffset += s_Constants.AFKChestTime;
        Assert.Equal((2, World.Now), (Info.Count, Info.StartAt));
        // With the 2 chests from before, this would make one more than the maximum. The count
        // stops there, and the start time is 0 while the jetty is full.
        data.StartAt = World.Now - s_Constants.AFKChestTime * (s_Constants.AFKChestMax - 1);
        Assert.Equal((s_Constants.AFKChestMax, 0), (Info.Count, Info.StartAt));
        for (int i = 1; i <= s_Constants.AFKChestAdsCount; i++)
        {
            var reply = Ask<S_ACTIVITY_AFK_CHEST_GET_REWARD>(new C_ACTIVITY_AFK_CHEST_GET_REWARD { Type = 1 });
            // When a chest was taken, the time for the next one begins.
            Assert.Equal((s_Constants.AFKChestMax - i, i, true), (reply.Count, reply.TodayCount, reply.StartAt > 0));
            Assert.True(reply.Resource.CalculateSize() > 0);
        }

        AssertRefused(new C_ACTIVITY_AFK_CHEST_GET_REWARD { Type = 1 });
        AssertRefused(new C_ACTIVITY_AFK_CHEST_GET_REWARD { Type = 2 });
        // The number of chests taken belongs to the stored day. With an older day it counts from 0
        // again, and type 1 is allowed once more.
        data.Day--;
        Assert.Equal(0, Info.TodayCount);
        // Taking a chest doesn't change the time of the next one.
        data.StartAt = World.Now - 10;
        Assert.Equal(World.Now - 10, Ask<S_ACTIVITY_AFK_CHEST_GET_REWARD>(new C_ACTIVITY_AFK_CHEST_GET_REWARD { Type = 1 }).StartAt);
    }

    private S_ACTIVITY_AFK_CHEST_INFO Info => Ask<S_ACTIVITY_AFK_CHEST_INFO>(new C_ACTIVITY_AFK_CHEST_INFO());
}
