/*
 * Plays two news features from the player's side, through the form controls that Hand taps. The
 * first test subscribes, takes the present and logs in again to compare the notice board with the
 * count from before. The second test skips the board the server fills: it gives a fresh
 * AnnouncementMgr one notice at a time and checks whether the form opens. Both work on shared
 * singletons, so starting values are read first and forms are closed between steps.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class NewsTest : PlayTest
{
    [Fact]
    public void Whoever_reads_everything_finds_it_on_the_board_and_gets_one_present()
    {
        EnterIslandAfter(static player => (player.Data.Level, player.Data.RegisteredAt) = (18, player.Data.RegisteredAt - 7 * World.Day));
        // Both starting values are read before anything is tapped, because only the differences
        // are checked later: 10 diamonds and 3 notices.
        int diamonds = UserDataManager.Instance.GetDiamond();
        int notices = AnnouncementMgr.Instance.AnnouncementInfos.Count;
        Hand.Open(UIFormId.SubscribeForm);
        Hand.Wait(1);
        Hand.Tap("BtnSubscribe");
        Hand.WaitFor("where to read it", static () => GameEntry.UI.HasUIForm(UIFormId.SubscribePopForm));
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.Wait(1);
        Hand.Tap("subscribeAllBtn");
        Hand.Wait(1);
        Hand.Tap("rewardBtn");
        Hand.WaitFor("the present", () => UserDataManager.Instance.GetDiamond() == diamonds + 10);

        EnterIsland();
        Assert.Equal(notices + 3, AnnouncementMgr.Instance.AnnouncementInfos.Count);
        // Frequency 0 is what the next test calls never, so none of these notices may open by
        // itself.
        Assert.All(AnnouncementMgr.Instance.AnnouncementInfos, static notice => Assert.Equal(0, notice.frequencyType));
        // The first one lies on top from the beginning.
        Hand.Open(UIFormId.AnnouncementForm);
        // The form shows escaped text, so the expected content has to be escaped as well.
        Assert.Equal(Markup.Escape(AnnouncementMgr.Instance.AnnouncementInfos[0].content), ((Text)Hand.WaitForNode("m_TxtContent")).Value);
        GameEntry.UI.CloseUIForm(UIFormId.AnnouncementForm);
        Hand.Open(UIFormId.SubscribeForm);
        Hand.WaitFor("what is subscribed", static () => Hand.Find("isGotObj") is { ActiveSelf: true });
        Assert.Null(Hand.Find("rewardBtn"));
    }

    [Fact]
    public void Notices_open_by_themselves_after_every_login_or_after_the_first_of_a_day()
    {
        const int always = 1;
        const int daily = 2;
        const int never = 0;
        // On the fourth day on which somebody plays, whenever that is.
        EnterIsland();
        // Nine days since registering but only four days of play: the two counts differ, so a
        // notice that goes by the wrong one would show.
        EnterIslandAfter(static player =>
            (player.Data.Level, player.Data.RegisteredAt, player.Data.LoginDays) = (3, player.Data.RegisteredAt - 9 * World.Day, 4)
        );
        Assert.Contains(AnnouncementMgr.Instance.AnnouncementInfos, static notice => notice.frequencyType == daily);
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        int today = (int)TimeUtility.GetClientEpochTimestamp();
        int yesterday = today - World.Day;
        // Each row gives level, kind, last login and whether the form opens. An "always" notice
        // opens at level 3 but not at level 2, and a "daily" one only if the last login was
        // yesterday.
        foreach (
            var (level, kind, last, opens) in new[]
            {
                (3, always, today, true),
                (2, always, today, false),
                (3, never, today, false),
                (3, daily, today, false),
                (3, daily, yesterday, true),
            }
        )
        {
            UserDataManager.Instance.SetLevel(level);
            AccountCtrl.Instance.info!.data!.lastLoginAt = last;
            Hand.TapAt(new System.Numerics.Vector2(4, 4));
            var notices = new AnnouncementMgr();
            notices.AnnouncementInfos.Add(new AnnouncementInfo { frequencyType = kind });
            notices.TryAnnouncementShowAfterLogin();
            // Rows that expect no form wait just as long, so that a late opening is noticed too.
            Hand.Wait(46);
            // Level and kind stand on both sides only so that a failure names its row.
            Assert.Equal((level, kind, opens), (level, kind, GameEntry.UI.HasUIForm(UIFormId.AnnouncementForm)));
            GameEntry.UI.CloseUIForm(UIFormId.AnnouncementForm);
            Hand.Wait(0.5f);
        }
    }
}
