/*
 * Plays the shops through their forms and checks what a purchase costs, brings and shows. A test
 * prepares the player with EnterIslandAfter, taps goods by name, and compares the client's
 * currency and lists afterwards. Where something has to change in the middle of play, ActOnServer
 * alters the server's player and queues a push, and the client learns of the change from that
 * push. DaySnapshot records forms under a title at chosen moments, and AssertSame closes the
 * series once the forms have been recorded.
 */
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>The mall, by hand: what is seen there is what can be had.</summary>
public sealed class ShopTest : PlayTest
{
    [Fact]
    public void A_pack_is_looked_at_bought_sold_out_and_there_again_tomorrow()
    {
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.Diamond]) = (Levels.Of(GameFunctionType.Shop), 20));
        Hand.Tap("Parcel Cart");
        Hand.WaitForNode("ShopForm");
        Hand.Wait(1);
        Hand.Tap("Weekend Paints");
        Hand.Wait(1);
        Hand.Tap("BtnBuy");
        Hand.WaitForNode("RewardInfoForm");
        // The player came with 20 diamonds, so the pack costs 15.
        Assert.Equal(5, UserDataManager.Instance.GetDiamond());
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        Hand.WaitForNode("Sold out");
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.WaitFor("the next day's goods", static () => Hand.Find("Sold out") == null);
        // Nobody has as much any more.
        Hand.Tap("Weekend Paints");
        Hand.Wait(1);
        Hand.Tap("BtnBuy");
        Hand.WaitForNode("ItemAccessForm");
        // The 5 diamonds that are left don't cover the price of 15, so the purchase ends at
        // ItemAccessForm and takes nothing.
        Assert.Equal(5, UserDataManager.Instance.GetDiamond());
    }

    [Fact]
    public void What_was_tapped_is_bought_though_the_cards_are_dealt_anew_meanwhile()
    {
        const int packId = 62101;
        const int wareId = 7;
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.BPCoin]) = (Levels.Of(GameFunctionType.BattlePass), 100));
        Hand.Wait(2);
        GameEntry.UI.OpenUIForm(UIFormId.BattlePassShopForm);
        TapPrice<BattlePassShopItem>(static card => card.Currentpack?.Id == packId);
        Hand.WaitForNode("AdvertForm");
        // The lists are dealt anew while the advert lies over the shop. The purchase that follows
        // must still go to the pack whose price was tapped, whatever its card shows by now.
        Deal();
        Hand.Tap("m_BtnBack");
        Hand.WaitForNode("RewardInfoForm");
        // The comparison is with a whole list, so it fails as well if another pack was bought
        // besides the right one.
        Assert.Equal(
            [packId],
            BattlePassMgr.Instance.BPData!.Bp1PackList.Where(static pack => pack.BuyCount > 0).Select(static pack => pack.Id)
        );
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        GameEntry.UI.CloseUIForm(UIFormId.BattlePassShopForm);
        Hand.Wait(1);

        // The purse is read only now, so that whatever the first purchase did to the coins doesn't
        // enter the sum below.
        int purse = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.BPCoin);
        GameEntry.UI.OpenUIForm(UIFormId.BattlePassExchangeForm);
        TapPrice<BPExChangeItem>(static card => card.ID == wareId);
        Hand.WaitForNode("ItemInterfaceForm");
        Hand.Wait(1);
        // They come in fives.
        Assert.Equal("5", ((Text)Hand.WaitForNode("TxtNum")).Value);
        Deal();
        Hand.Tap("BtnExchangeBuy");
        Hand.WaitForNode("RewardInfoForm");
        // Single hands back the one match and fails if there are none or several, which proves
        // that no other ware was bought.
        var ware = Assert.Single(BattlePassMgr.Instance.BPData.Bp1ShopList, static ware => ware.BuyQuantity > 0);
        // The price is for one piece. With the five that the form proposes, the purse must have
        // lost five times the price.
        Assert.Equal(
            (wareId, purse - ware.Price * ware.BuyQuantity),
            (ware.Id, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.BPCoin))
        );
        Assert.Empty(Errors);

        // Waits until a card that fits is in the tree, with the layout refreshed before each look
        // so that the card has its place. After the pause the card is looked up again, as the node
        // that was found first may have been replaced.
        void TapPrice<T>(Predicate<T> isMeant)
            where T : Button
        {
            Hand.WaitFor(
                "the card",
                () =>
                {
                    LayoutBox.Refresh(Roots.UI);
                    return MiniGamePlayer.FindNodes<T>().Exists(isMeant);
                }
            );
            Hand.Wait(1);
            Hand.TapAt(Hand.ScreenPointOf(MiniGamePlayer.FindNodes<T>().Find(isMeant)!.GetInChildren<TextButton>()!));
        }

        // Gains come, and all lists show what they would show if they were opened now.
        void Deal()
        {
            int steps = BattlePassMgr.Instance.BPData!.Bp1Exp;
            ActOnServer(static player =>
            {
                var gains = new CommonMap.RESOURCE();
                // Give writes what the player got into gains, and the push carries just that to
                // the client. The experience there must rise from steps to steps + 10 before the
                // test goes on.
                player.Give((int)CurrencyType.BPExp, 10, gains);
                player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
            });
            Hand.WaitFor("steps", () => BattlePassMgr.Instance.BPData!.Bp1Exp == steps + 10);
            Hand.Wait(0.5f);
        }
    }

    [Fact]
    public void Whoever_pays_is_celebrated_in_the_guest_book_page_by_page()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        // The way to more diamonds.
        Hand.Tap("Diamond/BtnCurrency");
        var diary = new DaySnapshot("Diamonds", () => Hand);
        diary.RecordForm("The first time pays twice", UIFormId.ShopForm);
        Hand.Tap("¥30 simulated");
        Hand.Wait(1);
        Hand.Tap("BtnPay");
        Hand.WaitForNode("RewardInfoForm");
        Hand.WaitFor("the next VIP level", static () => UserDataManager.Instance.UserPrivilegeVipLevel == 2);
        // What was bought is looked at first.
        Hand.Wait(1);
        // Paying lifted the VIP level too, but its form has to wait until the reward is closed.
        // Both forms are checked in one comparison, so a failure shows the state of the two.
        Assert.Equal(
            (true, false),
            (GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm), GameEntry.UI.HasUIForm(UIFormId.UserPrivilegeVipLevelUpgradeForm))
        );
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        // The pages come one after the other in the same form. The second name is looked for only
        // after the first page has been confirmed, so a wrong order fails here.
        foreach (string page in new[] { "Regulars", "Old Friends" })
        {
            Hand.WaitForNode("UserPrivilegeVipLevelUpgradeForm");
            Hand.WaitForNode(page);
            Hand.Wait(1);
            Hand.Tap("BtnConfirm");
            Hand.Wait(0.5f);
        }

        diary.RecordForm("The next as much as it says", UIFormId.ShopForm);
        diary.AssertSame();
        GameEntry.UI.CloseUIForm(UIFormId.ShopForm);
        // What is paid counts at once.
        void WaitForSum(int sum) =>
            Hand.WaitFor($"¥{sum}", () => MiniGamePlayer.FindNodes<Bar>().Exists(bar => bar.Caption == $"¥{sum}/98"));
        GameEntry.UI.OpenUIForm(UIFormId.ShopForm);
        Hand.Tap("VIP");
        // The bar shows the sum paid so far out of 98: after the purchase of ¥30 it reads
        // "¥30/98", and one more yuan makes it "¥31/98".
        WaitForSum(30);
        Hand.Wait(1);
        Hand.Tap("¥1 simulated");
        Hand.Wait(1);
        Hand.Tap("BtnPay");
        WaitForSum(31);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_fund_pays_at_every_step_and_the_guest_book_every_day()
    {
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.Diamond]) = (20, 5));
        var diary = new DaySnapshot("Funds", () => Hand);
        // The guest book has today's gift.
        Assert.Equal(1, GameEntry.RedDot.GetValue("Shop"));
        Hand.Open(UIFormId.ShopForm);
        Hand.Tap("Funds");
        diary.RecordForm("Ladder", UIFormId.ShopForm);
        // The fund isn't bought yet, so this tap brings a message and no reward.
        Hand.Tap("BtnTake");
        Hand.WaitForNode("This row belongs to the fund. Buy it first.");
        Hand.Tap("Row/BtnBuy");
        Pay();
        diary.RecordForm("Bought", UIFormId.ShopForm);
        Hand.Tap("BtnTake");
        Close();
        diary.RecordForm("Two steps taken", UIFormId.ShopForm);
        // The player is at level 20 and has taken the steps up to there, so the button now only
        // names the next one, at level 24.
        Hand.Tap("BtnTake");
        Hand.WaitForNode("The next gift will open at level 24");
        ActOnServer(static player =>
        {
            var gains = new CommonMap.RESOURCE();
            // Elf power is given on the server and reaches the client by the push. These 400 open
            // a step of the other fund, while the one after it asks for 600.
            player.Give((int)CurrencyType.Power, 400, gains);
            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
        });
        Hand.Tap("Elf Power");
        diary.RecordForm("Something for everybody", UIFormId.ShopForm);
        Hand.Tap("BtnTake");
        Close();
        diary.RecordForm("Taken", UIFormId.ShopForm);
        Hand.Tap("BtnTake");
        Hand.WaitForNode("The next gift will open at elf power 600");

        Hand.Tap("VIP");
        diary.RecordForm("The guest book", UIFormId.ShopForm);
        Hand.Tap("BtnDaily");
        Close();
        diary.RecordForm("Today's gift taken", UIFormId.ShopForm);
        // Today's gift is gone, so the same button now opens a preview instead of giving a reward.
        Hand.Tap("BtnDaily");
        Hand.WaitForNode("CommonRewardPreviewShowForm");
        GameEntry.UI.CloseUIForm(UIFormId.CommonRewardPreviewShowForm);
        Hand.Tap("BtnTake");
        Close();
        diary.RecordForm("The level's gift taken", UIFormId.ShopForm);
        diary.AssertSame();
        Assert.Empty(Errors);

        // Pays and clears away what follows. The reward comes first, then as many VIP pages as the
        // payment has earned, possibly none. The wait between two rounds gives the next page time
        // to open before the loop asks for it.
        void Pay()
        {
            Hand.WaitForNode("BtnPay");
            Hand.Wait(1);
            Hand.Tap("BtnPay");
            Close();
            for (; GameEntry.UI.HasUIForm(UIFormId.UserPrivilegeVipLevelUpgradeForm); Hand.Wait(1))
            {
                GameEntry.UI.CloseUIForm(UIFormId.UserPrivilegeVipLevelUpgradeForm);
            }
        }

        // The reward opens only when the server has answered, so this waits for the form before
        // closing it. Without the pauses the next tap could land on a form that is still moving.
        void Close()
        {
            Hand.WaitForNode("RewardInfoForm");
            Hand.Wait(1);
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
            Hand.Wait(0.5f);
        }
    }

    [Fact]
    public void A_price_that_was_just_paid_goes_when_the_answer_comes()
    {
        EnterIslandAfter(static player => player[CurrencyType.Diamond] = 100);
        const int diamond = (int)CurrencyType.Diamond;
        DialogParams Ask(string title) =>
            new()
            {
                ContentMode = DialogContent.Price,
                Title = title,
                ItemEntityID = diamond,
                Amount = "20",
            };
        ItemInterfaceFormParam Pick(int thing) =>
            new(thing, ItemInterfaceFormParam.Buys, CurrencyConfigId: diamond, ExchangeBuyUnitPrice: 20, MaxExchangeBuyNum: 3);
        // Each row holds a form, its button, and two questions: the one that is paid first and
        // another one at the same price. Both kinds of form must pass the same steps.
        foreach (
            var (form, button, same, other) in ((UIFormId, string, object, object)[])
                [
                    (UIFormId.DialogForm, "BtnConfirm", Ask("One more place"), Ask("Another thing")),
                    (UIFormId.ItemInterfaceForm, "BtnExchangeBuy", Pick(ThingId.Shell), Pick(ThingId.Coin)),
                ]
        )
        {
            // The answer to the first purchase comes while the second question is open.
            foreach (object asked in (object[])[same, other])
            {
                GameEntry.UI.OpenUIForm(form, same);
                Hand.Tap(button);
                Hand.WaitFor("its end", () => !GameEntry.UI.HasUIForm(form));
                GameEntry.UI.OpenUIForm(form, asked);
                Hand.WaitFor("the price", () => GameEntry.UI.HasUIForm(form));
                // This is the change of currency that belongs to the first purchase. It must close
                // a question that equals the paid one, and leave a different one open.
                ActOnServer(static player => Push(player, -20));
                Hand.Wait(1);
                // asked and other are compared by reference, so the result is true in the second
                // round only. The form stands on both sides so that a failure names it.
                Assert.Equal((form, asked == other), (form, GameEntry.UI.HasUIForm(form)));
            }

            // The second round leaves its question open, and it has to go before the form is
            // opened again.
            GameEntry.UI.CloseUIForm(form);

            // If it comes while the question is closing, that goes on as it was.
            GameEntry.UI.OpenUIForm(form, same);
            Hand.WaitForNode(button);
            Hand.Wait(1);
            Hand.TapImmediately(Hand.ScreenPointOf(Hand.WaitForNode(button)));
            var closing = (UGuiForm)GameEntry.UI.GetUIForm(form)!;
            float scale = closing.GetInChildren<Window>()!.LocalScale.X;
            // A scale below 1 shows that the window has begun to shrink. Otherwise the check after
            // the next frame would prove nothing.
            Assert.InRange(scale, 0, 0.99f);
            // A second request to close comes in the middle of the animation. If that started the
            // animation again, the window would jump back to a larger scale than the one just
            // noted.
            closing.UIMaskClose();
            Hand.RunFrame();
            Assert.InRange(closing.GetInChildren<Window>()!.LocalScale.X, 0, scale);
            Hand.WaitFor("its end", () => !GameEntry.UI.HasUIForm(form));
        }

        // Changes the diamonds on the server and tells the client. Pay expects the amount as a
        // positive number, so -20 is handed over as 20.
        static void Push(Vantry.Server.Player player, int diamonds)
        {
            var changed = new CommonMap.RESOURCE();
            if (diamonds > 0)
            {
                player.Give((int)CurrencyType.Diamond, diamonds, changed);
            }
            else
            {
                player.Pay(CurrencyType.Diamond, -diamonds, changed);
            }

            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = changed });
        }
    }
}
