/*
 * Enters at level 24 with three egg coins, moves the clock to one hour after the claw machine's
 * start time and waits until the activity is unlocked.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>The claw machine by hand.</summary>
public sealed class ClawTest : PlayTest
{
    [Fact]
    public void A_coin_a_ball_and_what_is_in_it()
    {
        EnterAfter(static player => (player.Data.Level, player[CurrencyType.EggCoin]) = (24, 3));
        var activity = ActivityMgr.Instance.Get<ClawMachineActivity>();
        Assert.NotNull(activity.ActivityInfo);
        WallClock.Skip(TimeSpan.FromSeconds(activity.ActivityInfo!.StartTime + 3600 - TimeUtility.GetClientEpochTimestamp()));
        Hand.WaitFor("the weekend", () => activity.IsUnlock);
    }
}
