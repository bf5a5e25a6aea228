using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Grey buttons say what is missing, and gifts that aren't earned yet tell what they are.</summary>
public sealed class AnswersTest : PlayTest
{
    protected override bool HasSamples => true;

    [Fact]
    public void What_cannot_be_done_yet_says_why()
    {
        EnterIsland();
        TapOn(UIFormId.GameLevelUnlockForm, "unlockBtnObj");
        Hand.WaitForNode(Texts.Get("Stage/Door/Missing", StageRules.Keys.Length));
        Hand.WaitForNode(nameof(ItemAccessForm));
        TapOn(UIFormId.TravelLevelUpForm, "m_BtnLevelUp");
        Hand.WaitForNode(Texts.Get("Error/901004"));
        TapOn(UIFormId.PiggyBankForm, "GiftBar/Button");
        Hand.WaitForNode(nameof(ItemAccessForm));
        Assert.Empty(Errors);
    }

    private void TapOn(UIFormId form, string button)
    {
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        Hand.Wait(0.5f);
        Hand.Open(form);
        Hand.Wait(1);
        Hand.Tap(button);
    }
}
