/*
 * Taps things that are locked, unpaid or unexplained, and waits for the words or the form that
 * answer. Most cases go through TapOn, which clears the screen, opens one form and taps one button
 * in it. The expected words come from the same text tables the game reads, so a changed wording
 * doesn't break a test, but a changed key does.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Whoever taps something to ask what it is hears it: grey buttons, gifts that aren't earned yet, and signs without words.</summary>
public sealed class ExplanationsTest : PlayTest
{
    protected override bool HasElves => true;
    protected override bool HasSamples => true;

    [Fact]
    public void What_cannot_be_done_yet_says_why()
    {
        EnterIsland();
        TapOn(UIFormId.GameLevelUnlockForm, "unlockBtnObj");
        // The text takes the number of keys, so the count in the message has to agree with the
        // rules too.
        Hand.WaitForNode(Texts.Get("Stage/Door/Missing", StageRules.Keys.Length));
        Hand.WaitForNode(nameof(ItemAccessForm));
        TapOn(UIFormId.TravelLevelUpForm, "m_BtnLevelUp");
        Hand.WaitForNode(Texts.Get("Error/901004"));
        TapOn(UIFormId.PiggyBankForm, "GiftBar/Button");
        Hand.WaitForNode(nameof(ItemAccessForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Signs_say_what_they_mean()
    {
        EnterIsland();
        // Each row is a form, the path to its sign, and the key of the text that a tap on it must
        // show.
        foreach (
            var (form, sign, term) in ((UIFormId, string, string)[])
                [
                    (UIFormId.PlayerLevelUpForm, "m_UnlockFunctionItems/Card/BtnExplain", "GrowthPath/FriendTree"),
                    (UIFormId.ElfDetailForm, "Travel/BtnExplain", "Tips/FavouritePlace"),
                    (UIFormId.IllustratedForm, "m_Bonus/Pill/BtnExplain", "Tips/HandbookBonus"),
                    (UIFormId.FriendInfoForm, "Card/BtnExplain", "Attr/Desc/HealLand"),
                ]
        )
        {
            TapOn(form, sign);
            Hand.WaitForNode(Texts.Get(term));
        }

        Assert.Empty(Errors);
    }

    [Fact]
    public void An_elfs_strength_says_what_it_is_and_the_elf_stays_selected()
    {
        EnterIsland();
        var elf = WaitForElf();
        // The event selects the elf directly, so the test needn't hit a figure that may be
        // walking.
        GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(InfoBarState.Shown, elf));
        Hand.Wait(1);
        Hand.Tap("m_InfoBarPanel_ElfTagGroup/Row/BtnExplain");
        Hand.WaitForNode(Texts.Get("Course/2021/Text"));
        // The tap on the sign must not count as a tap beside the elf, which would close its bar.
        Assert.True(elf.m_InfoBarShowStatus);
    }

    [Fact]
    public void What_is_locked_says_what_it_will_be()
    {
        EnterIsland();
        // With isShowTip the question itself brings up the message that the next line waits for.
        Assert.False(FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Friends, isShowTip: true));
        Hand.WaitForNode($"Friends will open at level {Levels.Of(GameFunctionType.Friends)}\n{Texts.Get("GrowthPath/Friends")}");
        // The celebration of a level names what opens, and a tap asks what it is.
        Assert.All(
            GameEntry.ConfigTable.Tables.DTPlayerLevel.DataList.SelectMany(static level => level.UnlockFunction),
            static function => Assert.NotNull(Texts.Find(FunctionUnlockMgr.PurposeOf(function)))
        );
    }

    /// <summary>
    /// Closes what the last case left open before it opens the form, so that the tap can't land on
    /// an older form. The pauses give closing and opening time to finish.
    /// </summary>
    private void TapOn(UIFormId form, string button)
    {
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        Hand.Wait(0.5f);
        Hand.Open(form);
        Hand.Wait(1);
        Hand.Tap(button);
    }
}
