using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>What is paid arrives once, and nothing else does.</summary>
public sealed class PaymentTest : PlayTest
{
    private const int c_Pouch = 10001;
    private readonly List<bool> m_Answers = [];

    [Fact]
    public void Only_what_is_paid_is_delivered()
    {
        Enter();
        int diamonds = UserDataManager.Instance.GetDiamond();
        Buy("BtnFail");
        Buy("BtnCancel");
        Assert.Equal((0, diamonds), (m_Answers.Count, UserDataManager.Instance.GetDiamond()));
        Buy("BtnPay");
        Hand.WaitFor("the diamonds", () => UserDataManager.Instance.GetDiamond() > diamonds);
        Assert.Equal([true], m_Answers);
        int rich = UserDataManager.Instance.GetDiamond();
        Enter();
        Assert.Equal(rich, UserDataManager.Instance.GetDiamond());
    }

    [Fact]
    public void What_was_paid_before_the_program_ended_arrives_with_the_next_login()
    {
        Enter();
        int diamonds = UserDataManager.Instance.GetDiamond();
        // The channel still tells the server, but nobody hears of it here.
        PaymentManager.Instance.C_PACK_CREATE_ORDER(c_Pouch);
        Hand.Get("BtnPay");
        PaymentManager.Release();
        Hand.Wait(1);
        Hand.Tap("BtnPay");
        Hand.Wait(1);
        Assert.Equal(diamonds, UserDataManager.Instance.GetDiamond());
        Enter();
        Hand.WaitFor("the diamonds", () => UserDataManager.Instance.GetDiamond() > diamonds);
    }

    private void Buy(string button)
    {
        PaymentManager.Instance.C_PACK_CREATE_ORDER(c_Pouch, m_Answers.Add);
        Hand.Get("BtnPay");
        Hand.Wait(1);
        Hand.Tap(button);
        Hand.Wait(1);
    }
}
