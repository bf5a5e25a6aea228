/*
 * Enters gift codes in the exchange form and judges by the diamonds whether one was honoured,
 * since the field is emptied for an unknown and a used code alike.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class GiftCodeTest : PlayTest
{
    [Fact]
    public void A_code_opens_once()
    {
        EnterIsland();
        int diamonds = UserDataManager.Instance.GetDiamond();
        Assert.Equal("", Redeem("OPEN SESAME"));
        // The space in front and the small letters must not matter.
        Redeem(" startsmall");
        Hand.WaitFor("the gift", () => UserDataManager.Instance.GetDiamond() == diamonds + 20);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitFor("the island", static () => !GameEntry.UI.HasUIForm(UIFormId.ExchangeCodeForm));
        // The same code in capitals counts as used, so the purse stays at diamonds + 20.
        Assert.Equal("", Redeem("STARTSMALL"));
        Assert.Equal(diamonds + 20, UserDataManager.Instance.GetDiamond());
    }

    // Answers what is left in the field.
    private string Redeem(string code)
    {
        // A refused code leaves the form open, and it is then used again.
        if (GameEntry.UI.GetUIForm(UIFormId.ExchangeCodeForm) == null)
        {
            Hand.Open(UIFormId.ExchangeCodeForm);
            Hand.Wait(1);
        }

        var field = (Vantry.Engine.InputField)Hand.WaitForNode("m_InputField");
        field.Value = code;
        Hand.Tap("BtnConfirm");
        Hand.Wait(0.5f);
        return field.Value;
    }
}
