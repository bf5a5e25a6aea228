/*
 * Checks the fair's container form where time or haste gets in the way: a page closed while its
 * chest opens, a booth whose event starts and ends in front of the player, and a lantern that
 * unlocks the next kind. Each test sets the player up on the server before login. Open clears the
 * screen and shows the container, and SkipTo moves the clock to just before a boundary, so that
 * the change itself happens while the game runs.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>The fair by hand: pages that are left too early, and events that begin and end while it is open.</summary>
public sealed class FairTest : PlayTest
{
    [Fact]
    public void Whoever_leaves_while_a_chest_opens_has_what_was_in_it_and_finds_everything_in_its_place()
    {
        EnterAfter(static player =>
        {
            player.Data.Level = 8;
            (player.Of<TideChestsData>().HasBegun, player.Of<TideChestsData>().StartAt) = (true, Vantry.Server.World.Now - 9000);
        });
        Open(GameFunctionType.AFKChest);
        Hand.Tap("getRewardBtn");
        // The opening has to be counted before the page is closed; only then is the reward certain
        // while the show still plays.
        Hand.WaitFor("the chest", static () => ActivityMgr.Instance.Get<AFKChestActivity>().ActivityInfo!.TodayCount == 1);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.ActivityRegularContainerForm);
        Hand.Get("RewardInfoForm");
        Open(GameFunctionType.AFKChest);
        // A show broken off halfway would leave these two parts moved or shrunk; the reopened page
        // must have them at height 0 and full scale.
        Assert.Equal((0, 1), (Hand.Get("Bottom").AnchoredPosition.Y, Hand.Get("Below").LocalScale.X));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_booth_opens_and_closes_with_its_event()
    {
        EnterAfter(static player => player.Data.Level = 19);
        var tasks = ActivityMgr.Instance.Get<LimitTaskActivity>();
        // The calendar may have the event running at login. Its end is then awaited, so that the
        // booth is seen to be missing first and to appear later.
        if (tasks.IsUnlock)
        {
            SkipTo(tasks.Info!.EndTime);
            Hand.WaitFor("the next time", () => !tasks.IsUnlock && tasks.Info!.StartTime > TimeUtility.GetClientEpochTimestamp());
        }
        Open(null);
        string name = Texts.Get("Function/LimitTask");
        Assert.Null(Vantry.Workbench.Hand.Find(name));
        // The form stays open over the start and the end, so the booth has to come and go without
        // being opened anew.
        SkipTo(tasks.Info!.StartTime);
        Hand.WaitFor("its booth", () => Vantry.Workbench.Hand.Find(name) != null);
        Open(GameFunctionType.LimitTask);
        Assert.True(GameEntry.UISubView.HasUISubView(UISubViewId.LimitTaskView));
        SkipTo(tasks.Info.EndTime);
        Hand.WaitFor("its end", () => !tasks.IsUnlock);
        Hand.Wait(1);
        Assert.False(GameEntry.UISubView.HasUISubView(UISubViewId.LimitTaskView));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_lets_go_of_the_third_lantern_can_make_another_kind()
    {
        const int First = 580001, Second = 580002;
        EnterAfter(static player =>
        {
            player.Data.Level = 30;
            // Two are released already, so the one let go below is the third.
            player.Of<LanternsData>().Released = 2;
            player.Of<LanternsData>().Made.Add(First);
        });
        Hand.WaitFor("lanterns", static () => LanternManager.Instance.LanternMadeIDList.Contains(First));
        Assert.DoesNotContain(Second, LanternManager.Instance.LanternUnlockIDList);
        LanternManager.Instance.C_FESTIVE_LANTERN_EXILE(First, "A chair", static () => { });
        Hand.WaitFor("another kind", static () => LanternManager.Instance.LanternUnlockIDList.Contains(Second));
    }

    private void Open(GameFunctionType? activity)
    {
        // One closing may bring up the next form, so it is repeated with a pause in between.
        for (int i = 0; i < 3; i++)
        {
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            Hand.Wait(0.7f);
        }
        GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, activity is { } type ? new ActivityBaseViewParam(type) : null);
        Hand.Wait(1.5f);
    }

    /// <summary>
    /// Stops three seconds early: for an event 600 seconds away it skips 597, and the rest passes
    /// in play.
    /// </summary>
    private static void SkipTo(int time) => WallClock.Skip(TimeSpan.FromSeconds(time - TimeUtility.GetClientEpochTimestamp() - 3));
}
