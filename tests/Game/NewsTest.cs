using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class NewsTest : PlayTest
{
    [Fact]
    public void Whoever_reads_everything_finds_it_on_the_board_and_gets_one_present()
    {
        EnterAfter(static player => player.Data.Level = 18);
        int diamonds = UserDataManager.Instance.GetDiamond(), notices = AnnouncementMgr.Instance.AnnouncementInfos.Count;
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

        Enter();
        Assert.Equal(notices + 3, AnnouncementMgr.Instance.AnnouncementInfos.Count);
        Hand.Open(UIFormId.SubscribeForm);
        Hand.WaitFor("what is subscribed", static () => Vantry.Workbench.Hand.Find("isGotObj") is { ActiveSelf: true });
        Assert.Null(Vantry.Workbench.Hand.Find("rewardBtn"));
    }
}
