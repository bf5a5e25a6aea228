/*
 * Lets a player sign in on two days in a row, in the activities for new players, for the daily lot
 * and for the month. Midnight is passed in the running game by moving the clock to just before it,
 * so the forms have to follow while they are open. Rewards are measured as a difference in
 * diamonds from a count taken before the tap.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>A player comes on several days, and takes what hangs on the line, lies on the fair and is drawn from the hat.</summary>
public sealed class SignInsTest : PlayTest
{
    private static RegularSignInMgr Lots => RegularSignInMgr.Instance;
    private static int Diamonds => UserDataManager.Instance.GetDiamond();

    protected override bool HasInvitations => true;

    [Fact]
    public void The_first_days_are_taken_from_the_line_also_when_midnight_passes_over_it()
    {
        EnterAfter(static player => player.Data.Level = 6);
        var activity = ActivityMgr.Instance.Get<NoviceSevenDaySignInActivity>();
        Hand.WaitFor("the line", ShownByItself(UIFormId.NoviceSevenDaySignInForm));
        int before = Diamonds;
        Hand.Tap("m_BtnBtnReceiveAward");
        Hand.WaitFor("the first day", () => !activity.CanReceiveDaysReward() && Diamonds == before + 20);
        Hand.WaitFor("what it was", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        SkipToMidnight();
        Hand.WaitFor("the second day", () => activity.CanReceiveDaysReward());
        Hand.WaitFor("its button", static () => Vantry.Workbench.Hand.Find("m_BtnBtnReceiveAward") is { Active: true });
        Hand.Wait(1);
        Hand.Tap("m_BtnBtnReceiveAward");
        Hand.WaitFor("its presents", () => Diamonds == before + 40);
        // Two days are taken and the other five untouched: the new day opened one more, not the
        // rest of the week.
        Assert.Equal([2, 2, 0, 0, 0, 0, 0], activity.ActivityInfo!.Days.Select(static day => day.State));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_lot_is_drawn_each_day_and_the_months_page_follows()
    {
        EnterAfter(static player => player.Data.Level = 13);
        Hand.WaitFor("the lots", static () => Lots.m_FunctionIsUnlocked);
        CloseAll();
        Assert.Equal(1, GameEntry.RedDot.GetValue("DailyLottery.RecevieCurDay"));
        EntranceMgr.Instance.OpenUIForm(GameFunctionType.DailyLottery);
        Hand.Wait(1);
        Hand.Tap("m_ObjBtnSignIn");
        Hand.WaitFor("the lot", static () => Vantry.Workbench.Hand.Find("BtnClose") is { Active: true });
        Hand.Wait(1);
        Hand.Tap("BtnClose");
        // Drawing marks today as done, adds one day to the list and puts out the red dot that was
        // lit before.
        Assert.Equal((true, 1, 0), (Lots.IsTodayDrawn, Lots.SignInDayList.Count, GameEntry.RedDot.GetValue("DailyLottery.RecevieCurDay")));
        SkipToMidnight();
        Hand.WaitFor("the next lot", static () => !Lots.IsTodayDrawn && Vantry.Workbench.Hand.Find("m_ObjBtnSignIn") is { Active: true });

        CloseAll();
        GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(GameFunctionType.ThirtyDaysSignIn));
        Hand.Wait(1.5f);
        int before = Diamonds;
        Hand.Tap("m_BtnSignIn");
        // One tap pays for the day that was missed as well as for today.
        Hand.WaitFor("both days", () => Diamonds == before + 10);
        Assert.False(ActivityMgr.Instance.Get<ThirtyDaysSignInActivity>().CanReceiveDaysReward());
        Assert.Empty(Errors);
    }

    /// <summary>
    /// With gifts at 3, 7 and 14 each stretch takes a third of the bar, however many days it has. 5
    /// is halfway from 3 to 7, so 1/3 + 1/2 * 1/3 = 0.5, and beyond 14 the bar stays full.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(3, 1 / 3f)]
    [InlineData(5, 0.5f)]
    [InlineData(14, 1)]
    [InlineData(20, 1)]
    public void Equal_parts_of_the_bar_lead_from_gift_to_gift(int count, float value) => Assert.Equal(value, RegularSignInForm.GetProgressValue(count, [3, 7, 14]), 4);

    /// <summary>
    /// Gives a condition for WaitFor. It closes the news at each look, since that may come up at
    /// any time during the wait.
    /// </summary>
    private static Func<bool> ShownByItself(UIFormId form) => () =>
    {
        // News comes first.
        GameEntry.UI.CloseUIForm(UIFormId.AnnouncementForm);
        return GameEntry.UI.HasUIForm(form);
    };

    private void CloseAll()
    {
        // Closing a form can make room for one that was waiting, so it is done several times with
        // a pause between.
        for (int i = 0; i < 4; i++)
        {
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            Hand.Wait(1);
        }
    }

    /// <summary>
    /// Stops three seconds early, so that midnight is passed by running time and not by the jump:
    /// at 22:00:00 it skips 7197 seconds, to 23:59:57.
    /// </summary>
    private static void SkipToMidnight() => WallClock.Skip(TimeSpan.FromSeconds(TimeUtility.GetNextDayZeroTimeStamp() - TimeUtility.GetClientEpochTimestamp() - 3));
}
