/*
 * Follows letters from the server to the player's mailbox and checks what taking, deleting,
 * arriving and expiring do to the list, the player's goods and the red mark. Letters are sent with
 * Mail.Send, either before the player enters or through ActOnServer during play. The steps build
 * on each other: goods have to be taken before a letter can be deleted, and the totals noted at
 * the start are what later gains are measured against.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

public sealed class MailTest : PlayTest
{
    [Fact]
    public void A_letter_is_read_and_emptied_and_the_rest_taken_at_once()
    {
        // The letter that greets each new player comes before the other.
        EnterIsland();
        // The text handed to the letter contains a size tag, so the recorded pages also show what
        // becomes of markup in it.
        EnterIslandAfter(static player => Mail.Send(player, 7, [new Goods(1, 70)], null, "<size=90>Club", 2));
        int diamonds = UserDataManager.Instance.GetDiamond();
        int gold = UserDataManager.Instance.GetGold();
        Hand.Wait(2);
        Hand.Tap("BtnSidebar");
        Hand.Wait(1);
        Hand.Tap("Btnmail");
        Hand.WaitForNode("MailForm");
        Hand.Wait(1);
        var diary = new DaySnapshot("Mail", () => Hand);
        diary.RecordForm("Two letters", UIFormId.MailForm);
        Hand.Tap("The post works");
        Hand.Wait(1);
        diary.RecordForm("The first", UIFormId.MailForm);
        Hand.Tap("m_getBtnObj");
        Hand.WaitFor("what was in it", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        Assert.Equal(diamonds + 10, UserDataManager.Instance.GetDiamond());
        // Now it only goes back.
        Hand.Tap("m_getBtnObj");
        Hand.Wait(0.5f);
        Assert.Null(Hand.Find("m_getBtnObj"));
        // One of the two letters is emptied, so the mark counts only the one that still holds
        // something.
        Assert.Equal(1, GameEntry.RedDot.GetValue("Mail"));
        diary.RecordForm("One emptied", UIFormId.MailForm);
        // What is only read stays.
        Hand.Tap("The contest is counted");
        Hand.Wait(0.5f);
        Hand.WaitForNode("m_getBtnObj");
        // Takes the last close button found and taps where it is drawn. The list counts as back
        // once the letter's own button is gone.
        Hand.TapAt(Hand.ScreenPointOf(Vantry.Workbench.MiniGamePlayer.FindNodes<CloseButton>()[^1]));
        Hand.WaitFor("the list", static () => Hand.Find("m_getBtnObj") == null);
        // Deleting clears out the emptied letter only. The one that was read but still holds 70
        // gold survives, so the count falls from 2 to 1.
        Hand.Tap("m_BtnDelete");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("one letter", static () => MailManager.Instance.mailCount == 1);
        Hand.Tap("m_BtnGetAll");
        // This is the first gold taken in the test, so the total has to be exactly what was noted
        // at the start plus the 70 sent.
        Hand.WaitFor("the gold", () => UserDataManager.Instance.GetGold() == gold + 70);
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        Assert.Equal(0, GameEntry.RedDot.GetValue("Mail"));
        diary.RecordForm("The other emptied", UIFormId.MailForm);
        Hand.Tap("m_BtnDelete");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("an empty box", static () => MailManager.Instance.mailCount == 0 && Hand.Find("m_EmptyObj") is { Active: true });
        // One that comes now shows at once.
        ActOnServer(static player => Mail.Send(player, 12));
        Hand.WaitForNode("Three in a row");
        WaitForSound(SoundId.Post);
        diary.RecordForm("A new one", UIFormId.MailForm);
        diary.AssertSame();
        // Nobody opens it for a month, and it goes.
        WallClock.Skip(TimeSpan.FromDays(31));
        // The row, the count and the mark are asked for in one condition, as each could lag behind
        // the others.
        Hand.WaitFor(
            "its end",
            static () =>
                Hand.Find("Three in a row") == null && MailManager.Instance.mailCount == 0 && GameEntry.RedDot.GetValue("Mail") == 0
        );
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_was_away_for_long_gets_what_is_in_every_letter()
    {
        // Each letter holds a single coin, so the gain equals the number of letters emptied: 130
        // letters must give 130 gold, and one left out would show as 129.
        const int sent = 130;
        EnterIslandAfter(static player =>
        {
            for (int i = 0; i < sent; i++)
            {
                Mail.Send(player, LetterId.ContestPlace, [new Goods((int)CurrencyType.Gold, 1)], null, "Club", 2);
            }
        });
        Hand.Wait(2);
        int gold = UserDataManager.Instance.GetGold();
        Hand.Tap("BtnSidebar");
        Hand.Wait(1);
        Hand.Tap("Btnmail");
        Hand.WaitForNode("MailForm");
        Hand.Wait(1);
        Hand.Tap("m_BtnGetAll");
        Hand.WaitFor("all the gold", () => UserDataManager.Instance.GetGold() == gold + sent);
        // Those that were emptied make room.
        Hand.WaitFor("a full box", static () => MailManager.Instance.mailCount == MailManager.MailCap);
        // One that comes now isn't hidden below them.
        ActOnServer(static player => Mail.Send(player, 12));
        // The new letter has to be found while the box is at its cap, so it must not be cut off by
        // the older ones.
        Hand.WaitForNode("Three in a row");
    }
}
