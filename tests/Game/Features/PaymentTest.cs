/*
 * Buys one pack through the pay form and checks that the diamonds and the buyer's callback agree
 * with what was really paid. A typical test logs in, notes the diamonds, places an order through
 * PaymentManager, taps a button of the pay form and then watches both. Around that tap the tests
 * cut the connection, hold back requests or answers, drop the manager or act directly on the
 * server. Waits stand between the steps because an order, its payment and its delivery reach the
 * client in later frames. One test skips the form and raises the delivery events itself.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>What is paid arrives once, and nothing else does.</summary>
public sealed class PaymentTest : PlayTest
{
    private const int c_Pouch = 10001;
    /// <summary>
    /// Collects what the order callback receives. xUnit builds a new instance for each test, so it
    /// starts empty, and comparing it with [true] proves success was reported exactly once.
    /// </summary>
    private readonly List<bool> m_Answers = [];

    [Fact]
    public void Only_what_is_paid_is_delivered()
    {
        EnterIsland();
        int diamonds = UserDataManager.Instance.GetDiamond();
        Buy("BtnFail");
        Hand.WaitForNode("The payment didn't go through.");
        Buy("BtnCancel");
        // A failed and a cancelled purchase must leave the callback uncalled and the diamonds as
        // they were.
        Assert.Equal((0, diamonds), (m_Answers.Count, UserDataManager.Instance.GetDiamond()));
        Buy("BtnPay");
        Hand.WaitFor("the diamonds", () => UserDataManager.Instance.GetDiamond() > diamonds);
        Assert.Equal([true], m_Answers);
        // Taken after the delivery, so that equality after the second login shows the pack wasn't
        // handed out again.
        int rich = UserDataManager.Instance.GetDiamond();
        EnterIsland();
        Assert.Equal(rich, UserDataManager.Instance.GetDiamond());
    }

    [Fact]
    public void What_was_paid_before_the_program_ended_arrives_with_the_next_login()
    {
        EnterIsland();
        int diamonds = UserDataManager.Instance.GetDiamond();
        // The channel still tells the server, but nobody hears of it here.
        PaymentManager.Instance.C_PACK_CREATE_ORDER(c_Pouch);
        Hand.WaitForNode("BtnPay");
        // The order exists and the pay form is open by now, so the tap still pays, but the manager
        // that placed the order is gone. Released any earlier, there might be no order to pay.
        PaymentManager.Release();
        Hand.Wait(1);
        Hand.Tap("BtnPay");
        Hand.Wait(1);
        Assert.Equal(diamonds, UserDataManager.Instance.GetDiamond());
        EnterIsland();
        Hand.WaitFor("the diamonds", () => UserDataManager.Instance.GetDiamond() > diamonds);
    }

    [Fact]
    public void Whoever_sold_it_hears_of_what_arrives_with_a_later_login()
    {
        const int pig = 61002;
        const int step = 52003;
        const int week = 57001;
        EnterIsland();
        // Two steps, the first sold as a product and the second without one. Delivery of the first
        // must move the current index to 2.
        UnlimitPackMgr.Instance.allUnlimitPackReward[1] = [new() { RewardId = 1, ProductId = step }, new() { RewardId = 2 }];
        PiggyBankManager.Instance.BankList.Clear();
        PiggyBankManager.Instance.BankList.Add(
            new()
            {
                GearPackId = pig,
                Points = 300,
                EndAt = int.MaxValue,
                StopUpshiftAt = int.MaxValue,
            }
        );
        var challenge = ActivityMgr.Instance.Get<SevenDaysTaskActivity>();
        challenge.OnInitializationProto(new() { EndAt = int.MaxValue });
        // The events are fired without an order before them, so no callback is waiting, and each
        // seller has to recognise its product by the id alone.
        foreach (int product in new[] { step, pig, week })
        {
            GameEntry.Event.Fire(
                this,
                PaymentSuccessResourceEventArgs.Create(new Pack.S_PACK_ORDER_DELIVER { ProductId = product, BuyCount = 1 })
            );
        }

        Hand.Wait(0.1f);
        // The piggy bank moves on from pack 61002 to 61003, and its 300 points are spent.
        Assert.Equal(
            (2, pig + 1, 0),
            (
                UnlimitPackMgr.Instance.CurUnlimitIndex(1),
                PiggyBankManager.Instance.Pack?.ID,
                PiggyBankManager.Instance.m_CurrentPiggy_Bank?.Points
            )
        );
        Assert.Contains(week, SevenDaysTaskMgr.Instance.ProductIds);
        Assert.Contains(week, challenge.ActivityInfo!.ProductIds);
    }

    [Fact]
    public void Goods_whose_answer_was_lost_with_the_connection_are_there_and_shown()
    {
        EnterIsland();
        int diamonds = UserDataManager.Instance.GetDiamond();
        using var proxy = ConnectThroughProxy();
        PaymentManager.Instance.C_PACK_CREATE_ORDER(c_Pouch, m_Answers.Add);
        Hand.WaitForNode("BtnPay");
        Hand.Wait(1);
        // The tap runs inside LoseAnswer, so the payment happens while the answer goes astray.
        // Callback and reward form must still come, once.
        LoseAnswer(proxy, () => Hand.Tap("BtnPay"));
        Hand.WaitForNode("RewardInfoForm");
        int rich = UserDataManager.Instance.GetDiamond();
        Assert.Equal([true], m_Answers);
        Assert.True(rich > diamonds);
        EnterIsland();
        Assert.Equal(rich, UserDataManager.Instance.GetDiamond());
    }

    [Fact]
    public void Nobody_is_told_that_it_failed_while_nobody_knows()
    {
        const string failed = "The payment didn't go through.";
        EnterIsland();
        int diamonds = UserDataManager.Instance.GetDiamond();
        using var proxy = ConnectThroughProxy();
        PaymentManager.Instance.C_PACK_CREATE_ORDER(c_Pouch);
        Hand.WaitForNode("BtnFail");
        Hand.Wait(1);
        // Set before the tap, so the server doesn't learn of the failure. Until the reconnect
        // nobody can know the outcome, and the message must not appear.
        proxy.SwallowsRequests = true;
        Hand.Tap("BtnFail");
        Hand.Wait(1);
        Assert.Null(Hand.Find(failed));
        Reconnect(proxy);
        Hand.WaitForNode(failed);
        // The old message has to be gone first, or the silence checked below would be broken by
        // it.
        Hand.WaitFor("its end", static () => Hand.Find(failed) == null);

        // It can be bought again, and now the connection stays away after the payment.
        PaymentManager.Instance.C_PACK_CREATE_ORDER(c_Pouch);
        Hand.WaitForNode("BtnPay");
        Hand.Wait(1);
        string address = GameEntry.WebSocket.m_address;
        // Changed before the abort, since the game could otherwise reconnect at once. The true
        // address is put back after the silence.
        GameEntry.WebSocket.m_address = "ws://127.0.0.1:9";
        proxy.SwallowsRequests = true;
        Hand.Tap("BtnPay");
        Hand.Wait(1);
        GameEntry.WebSocket.Abort();
        WaitInSilence(15);
        proxy.SwallowsRequests = false;
        GameEntry.WebSocket.m_address = address;
        Hand.WaitFor("the diamonds", () => UserDataManager.Instance.GetDiamond() > diamonds);

        // Looks twice a second, 30 times for 15 seconds, because one look at the end would miss a
        // message that came and went.
        void WaitInSilence(int seconds)
        {
            for (int i = 0; i < 2 * seconds; i++)
            {
                Hand.Wait(0.5f);
                Assert.Null(Hand.Find(failed));
            }
        }
    }

    [Fact]
    public void Whoever_has_paid_isnt_asked_to_try_again_though_every_line_breaks()
    {
        EnterIsland();
        var server = new Uri(Game.ServerUrl);
        // The game is started through this proxy, so leaving the block takes down its web and
        // socket connections together, with the answer to the payment still held back.
        using (var proxy = new Proxy(server.Port))
        {
            StartGame($"http://127.0.0.1:{proxy.Port}/");
            Hand.WaitForIsland();
            Hand.CloseForms();
            PaymentManager.Instance.C_PACK_CREATE_ORDER(c_Pouch);
            Hand.WaitForNode("BtnPay");
            Hand.Wait(1);
            proxy.KeepsAnswers = true;
            Hand.Tap("BtnPay");
            Hand.Wait(1);
        }

        int diamonds = UserDataManager.Instance.GetDiamond();
        for (int i = 0; i < 10; i++)
        {
            Hand.Wait(0.3f);
            Assert.Null(Hand.Find(Texts.Get($"Error/{Refusal.NotNow}")));
        }

        // Leads straight to the server, past the proxy that no longer exists.
        GameEntry.WebSocket.m_address = $"ws://127.0.0.1:{server.Port}/ws/";
        Hand.WaitFor("the diamonds", () => UserDataManager.Instance.GetDiamond() > diamonds);
    }

    [Fact]
    public void Money_that_only_the_server_heard_of_buys_all_the_same()
    {
        EnterIsland();
        int diamonds = UserDataManager.Instance.GetDiamond();
        PaymentManager.Instance.C_PACK_CREATE_ORDER(c_Pouch, m_Answers.Add);
        Hand.WaitForNode("BtnFail");
        Hand.Wait(1);
        // The newest order is marked as paid on the server before the form reports a failure. The
        // server's knowledge has to win, so the callback hears true.
        ActOnServer(static player => Orders.MarkAsPaid(player, player.Get<OrdersData>().Orders[^1].Id, 6));
        Hand.Tap("BtnFail");
        Hand.WaitFor("the diamonds", () => UserDataManager.Instance.GetDiamond() > diamonds);
        Assert.Equal([true], m_Answers);
    }

    [Fact]
    public void What_is_delivered_early_needs_its_money_and_comes_once()
    {
        EnterIsland();
        int diamonds = UserDataManager.Instance.GetDiamond();
        PaymentManager.Instance.C_PACK_CREATE_ORDER(c_Pouch, m_Answers.Add);
        Hand.WaitForNode("BtnPay");
        // Without money this early request must bring nothing. After the order is marked as paid
        // it is made twice, and one delivery must result.
        PaymentManager.Instance.TestDelayPay();
        Hand.Wait(1);
        Assert.Equal(diamonds, UserDataManager.Instance.GetDiamond());
        ActOnServer(static player => Orders.MarkAsPaid(player, player.Get<OrdersData>().Orders[^1].Id, 6));
        PaymentManager.Instance.TestDelayPay();
        PaymentManager.Instance.TestDelayPay();
        Hand.WaitFor("the diamonds", () => UserDataManager.Instance.GetDiamond() > diamonds);
        // Leaves time for a second delivery to show itself as a second entry in the answers.
        Hand.Wait(2);
        Assert.Equal([true], m_Answers);
    }

    /// <summary>
    /// Orders the pouch and taps the given button. It waits for BtnPay whichever button is meant,
    /// as the sign that the form is up, and the last second lets the outcome arrive before the
    /// caller looks.
    /// </summary>
    private void Buy(string button)
    {
        PaymentManager.Instance.C_PACK_CREATE_ORDER(c_Pouch, m_Answers.Add);
        Hand.WaitForNode("BtnPay");
        Hand.Wait(1);
        Hand.Tap(button);
        Hand.Wait(1);
    }
}
