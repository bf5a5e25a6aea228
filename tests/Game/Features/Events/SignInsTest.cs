/*
 * Takes daily presents over several days and checks which windows open by themselves after
 * entering. The tests let midnight pass with SkipToMidnight and wait for windows with
 * ShownByItself, which doesn't open them; CloseAll clears the screen where they would be in the
 * way. Progress is mostly read from the managers and from the player's diamonds, and diaries
 * compare how the forms look. Where answers have to be late or unreadable, a proxy stands between
 * client and server.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>A player comes on several days, and takes what hangs on the line, lies on the fair and is drawn from the hat.</summary>
public sealed class SignInsTest : PlayTest
{
    private static RegularSignInMgr Lots => RegularSignInMgr.Instance;
    private static int Diamonds => UserDataManager.Instance.GetDiamond();
    /// <summary>
    /// Null while the activity or its mark has no red dot yet, so waiting for 1 also waits for the
    /// dot to be made.
    /// </summary>
    private static int? Mark =>
        ActivityMgr.Instance.Get<AddMiNiProgramActivity>().RedDot?.GetChild(AddMiNiProgramActivity.GetRedDotPath())?.Value;

    /// <summary>
    /// Lets windows come up after entering, which the tests of the line and the board depend on.
    /// The others have to clear them away before they tap.
    /// </summary>
    protected override bool HasLoginPopups => true;

    [Fact]
    public void The_first_days_are_taken_from_the_line_also_when_midnight_passes_over_it()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.NoviceSevenDaysSignIn));
        var activity = ActivityMgr.Instance.Get<NoviceSevenDaySignInActivity>();
        Hand.WaitFor("the line", ShownByItself(UIFormId.NoviceSevenDaySignInForm));
        int before = Diamonds;
        var diary = new DaySnapshot("FirstDays", () => Hand);
        diary.RecordForm("The first day", UIFormId.NoviceSevenDaySignInForm);
        Hand.Tap("m_BtnBtnReceiveAward");
        // Waits for both the state and the 20 diamonds, as the two may not change in the same
        // frame.
        Hand.WaitFor("the first day", () => !activity.CanReceiveDaysReward() && Diamonds == before + 20);
        Hand.WaitFor("what it was", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        diary.RecordForm("Taken", UIFormId.NoviceSevenDaySignInForm);
        // The form stays open over midnight, and its button has to come back without reopening it.
        SkipToMidnight();
        Hand.WaitFor("the second day", () => activity.CanReceiveDaysReward());
        Hand.WaitFor("its button", static () => Hand.Find("m_BtnBtnReceiveAward") is { Active: true });
        diary.RecordForm("The second day", UIFormId.NoviceSevenDaySignInForm);
        diary.AssertSame();
        Hand.Tap("m_BtnBtnReceiveAward");
        Hand.WaitFor("its presents", () => Diamonds == before + 40);
        // Two days are taken and marked 2; the remaining five are still at 0, as the third day
        // hasn't come.
        Assert.Equal([2, 2, 0, 0, 0, 0, 0], activity.ActivityInfo!.Days.Select(static day => day.State));
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_line_comes_up_as_soon_as_somebody_has_its_level()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.NoviceSevenDaysSignIn) - 1);
        GMManager.Startup();
        // Gives as much experience as the next level takes. The player entered one level short of
        // the line, so this is the step that unlocks it.
        GMManager.C_GM_Reward((int)CurrencyType.Exp, UserDataManager.Instance.UpgradeExp, GMManager.Add);
        Hand.WaitForNode("PlayerLevelUpForm");
        Hand.Wait(1);
        // The line comes up after the window of the new level has been confirmed.
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the line", ShownByItself(UIFormId.NoviceSevenDaySignInForm));
    }

    [Fact]
    public void A_lot_is_drawn_each_day_and_the_months_page_follows()
    {
        EnterIslandAfter(static player =>
            (player.Data.Level, player[CurrencyType.Diamond]) = (Levels.Of(GameFunctionType.DailyLottery), 100)
        );
        Hand.WaitFor("the lots", static () => Lots.m_FunctionIsUnlocked);
        CloseAll();
        Assert.Equal(1, GameEntry.RedDot.GetValue("DailyLottery.RecevieCurDay"));
        EntranceMgr.Instance.OpenUIForm(GameFunctionType.DailyLottery);
        var diary = new DaySnapshot("Lots", () => Hand);
        diary.RecordForm("Today's lot", UIFormId.RegularSignInForm);
        // It is Wednesday, and two days were missed.
        foreach (string button in (string[])["m_ObjBtnSignIn", "m_ObjBtnFillSignIn", "m_ObjBtnFillSignIn"])
        {
            // Checked before each draw, so the gift must still be locked after two lots. Its
            // status becomes 1 with the third.
            Assert.Equal(0, Lots.SignInDayRewardRecevieData[0].Status);
            Hand.Tap(button);
            // The form can exist before it is ready, and a tap on its button would be lost then.
            Hand.WaitFor("the lot", static () => GameEntry.UI.GetUIForm(UIFormId.GetRegularSignInRewardForm) is { Available: true });
            Hand.Wait(1);
            Hand.Tap("BtnClose");
            Hand.Wait(0.5f);
        }

        Assert.Equal((true, 3, 0), (Lots.IsTodayDrawn, Lots.SignInDayList.Count, GameEntry.RedDot.GetValue("DailyLottery.RecevieCurDay")));
        Assert.Equal((3, 1), (Lots.SignInDayRewardRecevieData[0].DayNum, Lots.SignInDayRewardRecevieData[0].Status));
        Hand.WaitForNode("m_ObjBtnAlreadySignIn");
        diary.RecordForm("Three lots", UIFormId.RegularSignInForm);
        SkipToMidnight();
        // Asks for the manager's state and the button, because the form is open while the day
        // changes.
        Hand.WaitFor("the next lot", static () => !Lots.IsTodayDrawn && Hand.Find("m_ObjBtnSignIn") is { Active: true });

        CloseAll();
        GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(GameFunctionType.ThirtyDaysSignIn));
        Hand.Wait(1.5f);
        int before = Diamonds;
        diary.RecordForm("Two days of the month", UIFormId.ActivityRegularContainerForm);
        Hand.Tap("m_BtnSignIn");
        // One tap pays for both days, yesterday's and today's, ten diamonds together.
        Hand.WaitFor("both days", () => Diamonds == before + 10);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        diary.RecordForm("Both taken", UIFormId.ActivityRegularContainerForm);
        diary.AssertSame();
        Assert.False(ActivityMgr.Instance.Get<ThirtyDaysSignInActivity>().CanReceiveDaysReward());
        Assert.Empty(Errors);
    }

    [Fact]
    public void An_answer_that_comes_after_midnight_doesnt_hide_the_new_day()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.ThirtyDaysSignIn));
        var month = ActivityMgr.Instance.Get<ThirtyDaysSignInActivity>();
        Hand.WaitFor("the first day", () => month.ActivityInfo?.SignInTotal == 1);
        using var proxy = ConnectThroughProxy();
        SkipToMidnight();
        // The answer to the refresh is made before midnight and held back. Of the three seconds
        // left, one is waited and the next skip adds three, so it is let go about a second into
        // the new day.
        proxy.KeepsAnswers = true;
        month.Refresh();
        Hand.Wait(1);
        WallClock.Skip(TimeSpan.FromSeconds(3));
        proxy.KeepsAnswers = false;
        // It has come before the next frame.
        Hand.PauseClockDuring(static () => Thread.Sleep(100));
        // The late answer still speaks of one day. The client must come to 2 nevertheless, and not
        // settle for what it was told.
        Hand.WaitFor("the second day", () => month.ActivityInfo!.SignInTotal == 2);
    }

    [Fact]
    public void A_way_into_the_game_pays_once_it_is_made()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.AddMiNiProgram));
        CloseAll();
        Hand.WaitFor("its mark", static () => Mark == 1);
        int before = Diamonds;
        // There are two ways, with ten diamonds for each: the first round waits for 10 more than
        // before, the second for 20.
        for (int i = 0; i < 2; i++)
        {
            GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(GameFunctionType.AddMiNiProgram));
            Hand.Wait(1);
            Hand.Tap(i == 0 ? "Favourites" : "Home screen");
            Hand.Wait(1);
            Hand.Tap("BtnAd");
            Hand.Wait(1);
            Hand.Tap("BtnAdded");
            Hand.Wait(1);
            Hand.Tap("BtnReward");
            Hand.WaitFor("its reward", () => Diamonds == before + 10 * (i + 1));
            // The next round opens the page anew, and what the reward brought up must not lie over
            // it.
            CloseAll();
        }

        // Without rewards the booth is gone.
        Hand.WaitFor("its end", static () => ActivityMgr.Instance.GetActivity(GameFunctionType.AddMiNiProgram) == null);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Nobody_waits_for_a_board_that_cannot_be_had_or_read()
    {
        EnterIslandAfter(static player => player.Data.Level = 40);
        CloseAll();
        using var proxy = ConnectThroughProxy();
        // Counts the callbacks. The first one has to come although the request was unreadable, or
        // whoever waits for the board would wait for ever.
        int ready = 0;
        proxy.GarblesNextRequest = true;
        PopUpEventMgr.Instance.Initialization(() => ready++);
        Hand.WaitFor("the refusal", () => ready == 1);
        // The proxy spoils a single request, so this second one gets through and brings the board.
        PopUpEventMgr.Instance.Initialization(() => ready++);
        Hand.WaitFor("the board", () => ready == 2);
        int all = PopUpEventMgr.Instance.PopItemGrideModelList.Count;
        Assert.InRange(all, 3, 4);
        var board = PopUpEventMgr.Instance.ACTIVITY_POP_UP!;
        // Two banners get targets that can't be followed, one of them not even a number. They must
        // be left out, and the rest of the board must still be taken.
        board.PopUpBannerList[0].PopUpBannerInterfaceId = "nowhere";
        board.PopUpBannerList[1].PopUpBannerInterfaceId = "1";
        PopUpEventMgr.Instance.ON_S_ACTIVITY_POP_UP(board);
        Assert.Equal(all - 2, PopUpEventMgr.Instance.PopItemGrideModelList.Count);
        // It changes with the week, also while it is open.
        CloseAll();
        GameEntry.UI.OpenUIForm(UIFormId.PopUpEventForm);
        Hand.WaitForNode("PopUpEventForm");
        WallClock.Skip(TimeSpan.FromSeconds(board.EndAt - TimeUtility.GetClientEpochTimestamp() - 3));
        // The old board is kept in the variable, so a different backdrop shows that another one
        // has arrived.
        Hand.WaitFor("the next board", () => PopUpEventMgr.Instance.ACTIVITY_POP_UP!.PopUpBackdrop != board.PopUpBackdrop);
        // If it can't be had at once, it comes later.
        PopUpEventMgr.Instance.ACTIVITY_POP_UP!.EndAt = 1;
        proxy.GarblesNextRequest = true;
        // With its end at 1 the board counts as long over and is asked for again. That request is
        // spoiled, so a later one has to succeed.
        PopUpEventMgr.Instance.LockPopUpEvent();
        // The end was set to 1 by hand, so a greater one can only have come with a new answer.
        Hand.WaitFor("it again", static () => PopUpEventMgr.Instance.ACTIVITY_POP_UP.EndAt > 1);
    }

    [Fact]
    public void What_the_board_lists_has_no_window_of_its_own_after_it()
    {
        EnterIslandAfter(static player => player.Data.Level = 40);
        // The claw machine is open on this Saturday, and on the board.
        WallClock.Skip(TimeSpan.FromDays(24));
        EnterIsland();
        // Without an open machine, the missing window would prove nothing.
        Assert.True(ActivityMgr.Instance.Get<ClawMachineActivity>().IsUnlock);
        // The order is part of the test: the line first, and the board after it has been closed.
        foreach (var form in (ReadOnlySpan<UIFormId>)[UIFormId.NoviceSevenDaySignInForm, UIFormId.PopUpEventForm])
        {
            Hand.WaitFor($"{form}", ShownByItself(form));
            Hand.Wait(1);
            Hand.Tap("BtnClose");
        }

        ExpectNoAnnouncement();
        // An hour later nothing tells it again.
        WallClock.Skip(TimeSpan.FromHours(1));
        EnterIsland();
        ExpectNoAnnouncement();
    }

    [Fact]
    public void The_board_of_the_week_never_comes_into_play_but_at_the_next_start()
    {
        EnterIslandAfter(static player => player.Data.Level = 40);
        // The claw machine is open on this Saturday, and its window doesn't come into play either.
        WallClock.Skip(TimeSpan.FromDays(24));
        EnterIsland();
        // The tap counts as playing, and it comes before any window does. From then on the board
        // has to stay away until the island is entered again.
        Hand.TapAt(new Vector2(Screen.Width / 2f, Screen.Height / 2f));
        ExpectNoAnnouncement();
        // Entered again without a tap, so now both windows have to come, one after the other.
        EnterIsland();
        Hand.WaitFor("the first days", ShownByItself(UIFormId.NoviceSevenDaySignInForm));
        Hand.Wait(1);
        Hand.Tap("BtnClose");
        Hand.WaitFor("the board", ShownByItself(UIFormId.PopUpEventForm));
        Hand.Wait(1);
        Hand.Tap("BtnClose");
        ExpectNoAnnouncement();
    }

    private void ExpectNoAnnouncement()
    {
        // Looks once a second for eight seconds, as a window that comes late would escape a single
        // look.
        for (int i = 0; i < 8; i++)
        {
            Hand.Wait(1);
            // Checked before the windows are closed, because closing would remove the very ones
            // that must not be there.
            Assert.False(GameEntry.UI.HasUIForm(UIFormId.PopUpEventForm) || GameEntry.UI.HasUIForm(UIFormId.ClawPopForm));
            // They would come after whatever else opens by itself.
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        }
    }

    /// <summary>
    /// The gifts at 3, 7 and 14 divide the bar into three equal parts. A count of 5 lies halfway
    /// between 3 and 7, which gives 1/3 + 1/2 × 1/3 = 0.5. At 14 the bar is full, and 20 doesn't
    /// take it further.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(3, 1 / 3f)]
    [InlineData(5, 0.5f)]
    [InlineData(14, 1)]
    [InlineData(20, 1)]
    public void Equal_parts_of_the_bar_lead_from_gift_to_gift(int count, float value) =>
        Assert.Equal(value, RegularSignInForm.GetProgressValue(count, [3, 7, 14]), 4);

    /// <summary>
    /// Returns a condition to be polled. It closes the news at every look, since the expected
    /// window comes after it, and opens nothing itself.
    /// </summary>
    private static Func<bool> ShownByItself(UIFormId form) =>
        () =>
        {
            // News comes first.
            GameEntry.UI.CloseUIForm(UIFormId.AnnouncementForm);
            return GameEntry.UI.HasUIForm(form);
        };

    private void CloseAll()
    {
        // A closed window may be followed by the next, so four rounds with a second between them
        // clear what comes up one after another.
        for (int i = 0; i < 4; i++)
        {
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            Hand.Wait(1);
        }
    }

    /// <summary>
    /// Stops three seconds before midnight, so that the day changes while the game is running.
    /// Callers have to wait for the new day before they check it.
    /// </summary>
    private static void SkipToMidnight() =>
        WallClock.Skip(TimeSpan.FromSeconds(TimeUtility.GetNextDayZeroTimeStamp() - TimeUtility.GetClientEpochTimestamp() - 3));
}
