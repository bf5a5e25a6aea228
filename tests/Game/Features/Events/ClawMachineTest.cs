/*
 * Plays the claw machine through the buttons a player would tap, while ActOnServer changes the
 * player's server data behind the client's back. Both tests enter the island first and then call
 * Begin, which needs the activity's info to move the clock into its run. One test pays for tries
 * until an award comes up; the other lets the event end and looks for the pillow's code in the
 * mail.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>The claw machine by hand.</summary>
public sealed class ClawMachineTest : PlayTest
{
    private static int Balls => Vantry.Workbench.MiniGamePlayer.FindNodes<ClawMachineViewBall>().Count(static ball => ball.Active);
    private static int Coins => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.EggCoin);

    [Fact]
    public void A_coin_buys_a_try_and_sooner_or_later_a_ball_comes_up()
    {
        EnterIslandAfter(static player =>
            (player.Data.Level, player[CurrencyType.EggCoin]) = (Levels.Of(GameFunctionType.ClawMachine), 12)
        );
        var activity = Begin();
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        Hand.Open(UIFormId.ClawPopForm);
        Hand.Wait(1);
        Hand.Tap("BtnToMachine");
        Hand.Wait(1);
        // Without a coin it does nothing.
        Hand.Tap("m_BtnGet");
        Hand.Wait(1);
        Assert.Equal(12, Coins);
        // A coin that isn't there any more buys nothing, and the next one a try.
        ActOnServer(static player => player[CurrencyType.EggCoin] = 0);
        Hand.Tap("m_BtnInsertCoin");
        Hand.Wait(1);
        Hand.Tap("m_BtnGet");
        Hand.Wait(1);
        Hand.WaitFor("the refusal", static () => Hand.Find("m_BtnInsertCoin") is { Active: true });
        // Coins reads the client's own count, which still says 12 although the server has none. It
        // staying at 12 shows that the refused try wasn't charged, and 15 balls that none came up.
        Assert.Equal((12, 15), (Coins, Balls));
        ActOnServer(static player => player[CurrencyType.EggCoin] = 12);
        Hand.Wait(2);
        // The condition allows eleven rounds, which twelve coins cover with one to spare. If none
        // of them brings an award, the assertion after the loop fails.
        int tries = 0;
        while (activity.ActivityInfo!.lottery?.AwardStatus != 1 && tries++ < 11)
        {
            int coins = Coins;
            Hand.Tap("m_BtnInsertCoin");
            Hand.Wait(1);
            Hand.Tap("m_BtnGet");
            // The paid coin is the sign that the try was accepted, so what is compared next
            // belongs to this round.
            Hand.WaitFor("the claw", () => Coins == coins - 1);
            // It says so when nothing came up.
            Assert.Equal(
                activity.ActivityInfo.lottery?.AwardStatus != 1 && Balls == 15,
                Hand.Find(Texts.Get("Tips/ClawCameEmpty")) != null
            );
            Hand.Wait(1);
        }

        Assert.Equal(1, activity.ActivityInfo.lottery!.AwardStatus);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_pillow_stays_on_show_until_the_machine_leaves_and_its_code_comes_by_letter()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.ClawMachine));
        var activity = Begin();
        Hand.Open(UIFormId.ClawPopForm);
        Hand.Tap("BtnToMachine");
        Hand.WaitForNode("m_BtnInsertCoin");
        Assert.Null(Hand.Find("record"));
        string code = "";
        ActOnServer(player =>
        {
            var data = player.Get<Vantry.Server.ClawMachineData>();
            data.Pillow = 1;
            data.CodeEndAt = World.Now + 9 * World.Day;
            // The issued code and the stored data get the same end. The code is also kept outside
            // the action, because the record and the letter are compared with it.
            data.Code = code = Vantry.Server.GiftCodes.Issue(player, data.CodeEndAt, [new Goods((int)CurrencyType.Diamond, 3)]);
        });
        // The pillow was put straight into the server's data, so the client has to ask again
        // before it can show a record.
        activity.Refresh();
        Hand.Tap("record");
        Hand.WaitForNode(Texts.Get("UI/ClawMainchView/CDKTxt") + code);
        // The invitation is opened again so that its closing at the end of the event can be seen.
        Hand.Open(UIFormId.ClawPopForm);
        WallClock.Skip(TimeSpan.FromSeconds(activity.ActivityInfo!.EndTime - TimeUtility.GetClientEpochTimestamp()));
        Hand.WaitFor("its end", () => !activity.IsUnlock);
        Hand.WaitFor("the end of its invitation", static () => !GameEntry.UI.HasUIForm(UIFormId.ClawPopForm));
        bool isTold = false;
        // The mail is requested after the end, and the flag is set in the callback because the
        // answer comes later.
        MailManager.Instance.RequestSync(() =>
            isTold = MailManager.Instance.mailList.Exists(letter => letter.Content.Contains(code, StringComparison.Ordinal))
        );
        Hand.WaitFor("the letter", () => isTold);
        Assert.Empty(Errors);
    }

    // While somebody plays.
    private ClawMachineActivity Begin()
    {
        var activity = ActivityMgr.Instance.Get<ClawMachineActivity>();
        // Lands an hour after the start, not on its edge.
        WallClock.Skip(TimeSpan.FromSeconds(activity.ActivityInfo!.StartTime + World.Hour - TimeUtility.GetClientEpochTimestamp()));
        Hand.WaitFor("the weekend", () => activity.IsUnlock);
        return activity;
    }
}
