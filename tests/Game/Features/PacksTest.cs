/*
 * Plays the sale features from end to end: timed offers, land, endless packs, month cards, the
 * piggy bank, weekend packs and first purchases. Most tests shape the player's data in the
 * callback of EnterIslandAfter, act through Hand and then read the client's managers. ActOnServer
 * changes the player during play and WallClock.Skip moves time. The client learns of such changes
 * a little later, so a wait comes before most checks. WhatIsOffered gathers the forms that open by
 * themselves, and EnterBeforeCorner prepares the island for the tests about land.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Packs, by hand: nobody is pressed, and what is paid arrives.</summary>
public sealed class PacksTest : PlayTest
{
    /// <summary>
    /// Keys of the product table DTProduct, for two cards that can run side by side.
    /// </summary>
    private const int c_Card = 30001;
    private const int c_OtherCard = 30002;
    /// <summary>
    /// The fog area that is for sale. EnterBeforeCorner opens areas 1 to 5, which makes this one
    /// the next.
    /// </summary>
    private const int c_Corner = 6;
    /// <summary>
    /// Key of the pack that sells the corner, both in the player's record of purchases and in the
    /// parameter of its form.
    /// </summary>
    private const int c_CornerPack = 50001;
    /// <summary>
    /// Ids of trigger packs: they are keys of OffersData.Offers on the server and
    /// DRTriggerPackInfo.ID on the client.
    /// </summary>
    private const int c_Grow = 51001;
    private const int c_Luck = 51007;

    [Fact]
    public void Offers_come_one_after_another_when_the_player_is_back_and_each_kind_once_a_day()
    {
        EnterIslandAfter(static player =>
        {
            // The offer lasts two days because the clock skips one below. With a single day it
            // would be over before anything is offered.
            player.Data.Level = 36;
            player.Get<OffersData>().Offers[c_Grow] = new OfferData { Start = World.Now, End = World.Now + 2 * World.Day };
        });
        Hand.WaitFor("offers", static () => TriggerPackMgr.Instance.TriggerPackInfos.Count > 1 && UnlimitPackMgr.Instance.PackIsOpen(1));
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.Wait(4);
        // From now on they may.
        GuideManager.Instance.closeGuide = false;
        // Both rounds ask for the same lists on the same day. The first must bring both forms, in
        // this order, and the second none, although the offers are still running.
        for (int time = 0; time < 2; time++)
        {
            TriggerPackMgr.Instance.RequestSyncAll();
            UnlimitPackMgr.Instance.RequestSync();
            Assert.Equal(time == 0 ? ["TriggerPackForm", "UnlimitPackForm"] : [], WhatIsOffered());
        }

        // What has only just happened is offered all the same.
        ActOnServer(static player => player.ReportDeed(Condition.DrawCard, 0, 30));
        // The offer has to reach the client first, or WhatIsOffered could spend its rounds before
        // there is anything to open.
        Hand.WaitFor(
            "another offer",
            static () => TriggerPackMgr.Instance.TriggerPackInfos.Exists(static pack => pack.DRTriggerPackInfo.ID == c_Luck)
        );
        // The same form was already shown today, so this proves that the daily limit doesn't hold
        // back an offer that is new.
        Assert.Equal(["TriggerPackForm"], WhatIsOffered());
    }

    [Fact]
    public void An_offer_is_paid_once_and_leaves()
    {
        const int fog = 51004;
        const int moreFog = 51005;
        const int tree = 51008;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 18;
            // The days differ so that each offer has its own closing time: moreFog ends a day
            // before fog, and its time is the one the shared entrance must show.
            foreach (var (pack, days) in new[] { (fog, 3), (moreFog, 2), (tree, 1) })
            {
                player.Get<OffersData>().Offers[pack] = new OfferData { Start = World.Now, End = World.Now + days * World.Day };
            }
        });
        // Three offers are prepared above, so a count of four means that one more has arrived with
        // the login.
        Hand.WaitFor("the offers", static () => TriggerPackMgr.Instance.TriggerPackInfos.Count == 4);
        // Of two of a kind, the one that ends first tells its time.
        int end = TriggerPackMgr.Instance.TriggerPackInfos.Find(static pack => pack.DRTriggerPackInfo.ID == moreFog)!.CloseTime;
        Hand.WaitFor("its time", () => Entrance("Pack/Fog", end) != null);
        // One is meant for Cloudrow.
        end = TriggerPackMgr.Instance.TriggerPackInfos.Find(static pack => pack.DRTriggerPackInfo.ID == tree)!.CloseTime;
        Assert.Null(Entrance("Pack/Tree", end));
        int diamonds = UserDataManager.Instance.GetDiamond();
        GameEntry.UI.OpenUIForm(UIFormId.TriggerPackForm, 1);
        Hand.Wait(1);
        Hand.Tap("¥6 simulated");
        Hand.Wait(1);
        Hand.Tap("BtnPay");
        Hand.WaitForNode("RewardInfoForm");
        Assert.Equal(diamonds + 60, UserDataManager.Instance.GetDiamond());
        Assert.DoesNotContain(TriggerPackMgr.Instance.TriggerPackInfos, static pack => pack.DRTriggerPackInfo.ID == c_Grow);
        // The pack's page has closed with the purchase, so the new VIP level waits until the player rests.
        Hand.WaitForNode("UserPrivilegeVipLevelUpgradeForm");
        // The test never closes the reward form itself, so it must have gone before the new level
        // is celebrated.
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        Assert.Empty(Errors);

        // The label is the name, a line break and the time left. That time is worked out anew at
        // each call, so a wait that repeats the call keeps up with the clock.
        static UINode? Entrance(string name, int end) => Hand.Find($"{Texts.Get(name)}\n{TimeUtility.FormatNowLeftTime_DayCh(end)}");
    }

    [Fact]
    public void Land_is_sold_with_somebody_on_it()
    {
        EnterBeforeCorner();
        static bool HasEntrance() => EntranceMgr.Instance.IsUnlockEntrance(GameFunctionType.LandUnlockPack);
        // The same check serves twice: here it must become true, and after the purchase it must
        // become false.
        Hand.WaitFor("its entrance", HasEntrance);
        var corner = FogMgr.Instance.GetFogArea(c_Corner)!;
        // The point lies one unit from the sign's anchor. Camera and tap share it, so the tap
        // lands where the camera looks.
        var sign = corner.UIFogUnlockSignPos!.Value.ToVector2() + new System.Numerics.Vector2(0, 1);
        GameEntry.CameraManager.SetCameraMove(sign, 0.1f);
        // WorldToScreen depends on where the camera stands, so the move has to be over before the
        // point is converted for the tap.
        Hand.Wait(1);
        Assert.Contains("For sale", FormText.Of(corner.UIFogUnlockSignEntity!.InteractiveComponent.Node.Parent as UINode));
        TapMap(Camera.Main.WorldToScreen(sign));
        Hand.WaitForNode("LandparcelGiftForm");
        Hand.Wait(1);
        Hand.Tap("m_BtnBuy");
        Hand.Wait(1);
        Hand.Tap("BtnPay");
        Hand.WaitFor("the land", static () => FogMgr.Instance.IsUnlockedFogArea(c_Corner));
        // EnterBeforeCorner emptied the list of Elfs, so a total of one means that the land
        // brought exactly one along.
        Assert.Equal(1, ElfMgr.Instance.GetTotalElfsCount());
        Hand.WaitFor("nothing more for sale", static () => !HasEntrance());
        Assert.Empty(Errors);
    }

    [Fact]
    public void Land_that_nobody_sells_opens_all_the_same()
    {
        EnterBeforeCorner();
        // Other popups have to be through before offers may open by themselves, or WhatIsOffered
        // would list them too.
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        GuideManager.Instance.closeGuide = false;
        // The same event is fired twice: it opens the form the first time and nothing the second
        // time.
        foreach (
            string[] offered in (string[][])
                [
                    ["LandparcelGiftForm"],
                    [],
                ]
        )
        {
            GameEntry.Event.Fire(this, LandPareUpdateEventArgs.Create());
            Hand.Wait(1);
            Assert.Equal(offered, WhatIsOffered());
        }

        // Somebody bought the pack when it opened other land.
        ActOnServer(static player => player.Get<OrdersData>().Bought[c_CornerPack] = new BoughtData { Count = 1, LastAt = World.Now });
        // The purchase is on record while the corner is still closed, and with the groups gone the
        // client has no price to show either.
        LandparcelGiftManager.Instance.COMMON_PACK_GROUPS.Clear();
        GameEntry.UI.OpenUIForm(UIFormId.LandparcelGiftForm, new LandparcelGiftParam(c_CornerPack, null));
        // Nothing is tapped here. Opening the form for a pack that can't be sold must be enough to
        // open the land, and the form must not stay.
        Hand.WaitFor("the land", static () => FogMgr.Instance.IsUnlockedFogArea(c_Corner));
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.LandparcelGiftForm));
    }

    [Fact]
    public void A_pack_goes_on_for_nothing_and_for_adverts()
    {
        // With no diamonds the first three steps can only succeed if they cost none, and the
        // fourth has to fail for want of them.
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.Diamond]) = (36, 0));
        Hand.WaitFor("the pack", static () => UnlimitPackMgr.Instance.PackIsOpen(1));
        // Hand is passed as a lambda, so the snapshot can ask for it when it records instead of
        // keeping the one from now.
        var diary = new DaySnapshot("EndlessPack", () => Hand);
        GameEntry.UI.OpenUIForm(UIFormId.UnlimitPackForm);
        // Three rounds for the steps that cost no diamonds. In each, the current index equals the
        // step and the red dot shows 1.
        for (int step = 1; step < 4; step++)
        {
            Hand.Wait(1);
            diary.RecordForm($"Step {step}", UIFormId.UnlimitPackForm);
            Assert.Equal((step, 1), (UnlimitPackMgr.Instance.CurUnlimitIndex(1), GameEntry.RedDot.GetValue("UnlimitPack.1")));
            Hand.Tap("m_BtnTake");
            // The second step needs one more tap before its reward comes, the way back from what
            // the take button opened.
            if (step == 2)
            {
                Hand.Tap("m_BtnBack");
            }

            Hand.WaitForNode("RewardInfoForm");
            // Were it left open, the next round's wait would find this reward form and pass
            // without a new reward.
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        }

        diary.RecordForm("The next step", UIFormId.UnlimitPackForm);
        diary.AssertSame();
        // It costs something, and nothing calls for it.
        Assert.Equal(0, GameEntry.RedDot.GetValue("UnlimitPack.1"));
        // The player can't pay for this step, so the tap leads to the form about getting the item
        // instead of to a reward.
        Hand.Tap("m_BtnTake");
        Hand.WaitForNode("ItemAccessForm");
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_tap_on_a_free_step_that_was_taken_already_pays_nothing()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 36;
            player[CurrencyType.Diamond] = 1000;
            // Two steps are taken, so the page opens on the third, which is free. The index runs
            // one ahead of Steps: 2 taken means step 3.
            player.Get<OffersData>().Offers[1] = new OfferData
            {
                Start = World.Now,
                End = World.Now + World.Day,
                Steps = 2,
            };
        });
        Hand.WaitFor("the pack", static () => UnlimitPackMgr.Instance.PackIsOpen(1));
        GameEntry.UI.OpenUIForm(UIFormId.UnlimitPackForm);
        Hand.Wait(1);
        // The button is fetched before the data changes, so that the click below hits the page as
        // it was, still showing the third step.
        var take = Hand.WaitForNode("m_BtnTake");
        // Its answer was lost, and a later one has just told of the next step: the page hasn't followed yet.
        ActOnServer(static player => player.Get<OffersData>().Offers[1].Steps++);
        // The list counts from zero, so entry 2 is the third step. The client now knows it as
        // taken, just as the server does.
        UnlimitPackMgr.Instance.StepsOf(1)[2].IsGetReward = true;
        Pointers.Click(take);
        Hand.Wait(1);
        // Steps went from 2 to 3, so the index is 4. The balance is still 1000: the stale tap must
        // not buy the fourth step, which costs diamonds.
        Assert.Equal((4, 1000), (UnlimitPackMgr.Instance.CurUnlimitIndex(1), UserDataManager.Instance.GetDiamond()));
        // The page has caught up by now, so the same button buys the fourth step and the balance
        // falls.
        Hand.Tap("m_BtnTake");
        Hand.WaitForNode("RewardInfoForm");
        Assert.True(UserDataManager.Instance.GetDiamond() < 1000);
    }

    [Fact]
    public void A_pack_leaves_with_its_last_step()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.UnlimitPack);
            // The time is read once, so that start and end lie exactly one day apart even if the
            // clock moves on in between.
            int now = World.Now;
            player.Get<OffersData>().Offers[1] = new OfferData
            {
                Start = now,
                End = now + World.Day,
                Steps = 9,
            };
        });
        Hand.WaitFor("the pack", static () => UnlimitPackMgr.Instance.PackIsOpen(1));
        GameEntry.UI.OpenUIForm(UIFormId.UnlimitPackForm);
        Hand.Wait(1);
        Hand.Tap("m_BtnTake");
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        // Only the reward form is closed by hand. The pack's page has to go by itself once no step
        // is left.
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.UnlimitPackForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_pack_comes_back_as_soon_as_its_pause_is_over()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 36;
            // The end is placed so that the pause runs out one hour from now. With a pause of 10
            // hours, for example, the pack would have ended 9 hours ago.
            int end = World.Now + World.Hour - World.Tables.DTUnlimitPackList[1].IntervalTime;
            player.Get<OffersData>().Offers[1] = new OfferData { Start = end - World.Day, End = end };
        });
        // Ten seconds give the pack time to open too early, which the next check would catch.
        Hand.Wait(10);
        Assert.False(UnlimitPackMgr.Instance.PackIsOpen(1));
        // This hour and the seconds already waited carry the clock just past the pause. There is
        // no new login, so the running game has to notice by itself.
        WallClock.Skip(TimeSpan.FromHours(1));
        Hand.WaitFor("the pack", static () => UnlimitPackMgr.Instance.PackIsOpen(1));
    }

    [Fact]
    public void A_month_card_brings_its_gift_once_a_day()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.MonthCard);
            // The card is delivered while the player is being prepared, so the diamonds counted
            // below don't include what the purchase itself may bring.
            Purchases.Deliver(player, World.Tables.DTProduct[c_Card], 1, new CommonMap.RESOURCE());
        });
        int diamonds = UserDataManager.Instance.GetDiamond();
        var diary = new DaySnapshot("MonthCard", () => Hand);
        diary.RecordForm("Today's gift", UIFormId.MonthCardForm);
        Hand.Tap("BtnReceive");
        // A second tap right after the first. The balance is checked further down, and both taps
        // together may bring only 30 diamonds.
        Hand.Tap("BtnReceive");
        Hand.WaitForNode("RewardInfoForm");
        // The button has to be locked while the reward is still showing, before the form closes by
        // itself.
        Assert.True(Hand.WaitForNode("BtnReceive") is TextButton { IsEnabled: false, Label: "Taken" });
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.MonthCardForm));
        Assert.Equal(diamonds + 30, UserDataManager.Instance.GetDiamond());
        // The next gift waits until the player has played on.
        Hand.Drag(new System.Numerics.Vector2(300, 700), new System.Numerics.Vector2(360, 700));
        GameEntry.UI.OpenUIForm(UIFormId.ShopForm);
        Hand.Tap("Cards");
        diary.RecordForm("Another month for sale", UIFormId.ShopForm);
        diary.AssertSame();
        // Another card brings its own gift, and not that of the first again.
        Hand.CloseForms();
        // The second card arrives while the first one's gift is already taken for today, so the
        // form has to come back for the new card alone.
        ActOnServer(static player => Purchases.Deliver(player, World.Tables.DTProduct[c_OtherCard], 1, new CommonMap.RESOURCE()));
        Hand.Tap("BtnReceive");
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.MonthCardForm));
        // A moment for the form to open once more, which it must not do: the gifts of both cards
        // are taken.
        Hand.Wait(1);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.MonthCardForm));
        // A new login on the same day must not bring the form back. Only the next day may.
        EnterIsland();
        Hand.Wait(3);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.MonthCardForm));
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.WaitForNode("MonthCardForm");
        // The open page follows the days.
        WallClock.Skip(TimeSpan.FromDays(1));
        // The expected text is built again at each try, because the time left goes on running
        // while the test waits.
        Hand.WaitFor(
            "a day less",
            static () =>
                Hand.Find(
                    Texts.Get("UI/MonthCard/RemainingTime")
                        + TimeUtility.FormatNowLeftTime_Day_Ultra(MonthCardMgr.Instance.GetSubscribeEndTime(Card.Month))
                ) != null
        );
        Assert.Empty(Errors);
        // Somebody has taken it elsewhere, and nobody is kept here for that.
        ActOnServer(static player => player.Get<MonthCardsData>().Cards.Values.ToList().ForEach(card => card.TakenOn = player.Today));
        Hand.Tap("GiftTap");
        Hand.WaitFor("the way out", static () => !GameEntry.UI.HasUIForm(UIFormId.MonthCardForm));
    }

    [Fact]
    public void A_month_card_that_has_run_out_says_so_once()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.MonthCard);
            int now = World.Now;
            // Bought 31 days ago and ended one day ago: a card of 30 days that ran out yesterday.
            player.Get<MonthCardsData>().Cards[Card.Month] = new MonthCardData { BoughtAt = now - 31 * World.Day, EndAt = now - World.Day };
        });
        var diary = new DaySnapshot("CardOver", () => Hand);
        diary.RecordForm("What is gone", UIFormId.MonthCardExpirationForm);
        Hand.Tap("m_BtnRenewal");
        diary.RecordForm("Another", UIFormId.ShopForm);
        diary.AssertSame();
        // The notice was seen once, so a second login must not show it again.
        EnterIsland();
        Hand.Wait(3);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.MonthCardExpirationForm));
        // The better card still does all that this one did.
        ActOnServer(static player =>
        {
            // Marking it unread makes the notice due again, so that its text can be compared now
            // that another card is running.
            player.Get<MonthCardsData>().Cards[Card.Month].IsRead = false;
            player.Get<MonthCardsData>().Cards[Card.WindowSeat] = new MonthCardData
            {
                BoughtAt = World.Now,
                EndAt = World.Now + World.Day,
                TakenOn = player.Today,
            };
        });
        EnterIsland();
        Hand.WaitForNode(nameof(MonthCardExpirationForm));
        // The notice still comes, but without the lines about lost privileges.
        Assert.Null(Hand.Find(Texts.Get("UI/MonthCard/LostPrivilege")));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_pig_calls_once_it_can_be_opened_until_somebody_looks()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            int now = World.Now;
            int tomorrow = now + World.Day;
            player
                .Get<PiggyBankData>()
                .MergeFrom(
                    new PiggyBankData
                    {
                        Start = now,
                        End = tomorrow,
                        LastFollowsUntil = tomorrow,
                        NextLook = tomorrow,
                        Pack = 61001,
                        PackSince = now,
                        Deeds = 590,
                    }
                );
        });
        static int Calls() => GameEntry.RedDot.GetValue("PiggyBank");
        // One call with the default of 10 deeds adds one point.
        void Merge(int times = 10) => ActOnServer(player => player.ReportDeed(Condition.Match, 210101, times));
        Hand.WaitFor("the pig", static () => PiggyBankManager.Instance.m_CurrentPiggy_Bank?.Points == 59);
        Assert.Equal(0, Calls());
        Merge();
        // 600 deeds are 60 points, and the red dot comes on.
        Hand.WaitFor("its call", static () => Calls() == 1);
        GameEntry.UI.OpenUIForm(UIFormId.PiggyBankForm);
        var diary = new DaySnapshot("PiggyBank", () => Hand);
        diary.RecordForm("It can be opened", UIFormId.PiggyBankForm);
        diary.AssertSame();
        // Opening the form is what answers the call. The dot goes out though nothing was bought.
        Assert.Equal(0, Calls());
        Merge();
        // The wait for 61 comes first, so that the dot is checked only after the new point has
        // arrived.
        Hand.WaitForNode(Texts.Get("Pack/Pig/Saved", 61));
        Assert.Equal(0, Calls());
        // It calls again as soon as it is full.
        Merge(580);
        Hand.WaitForNode(Texts.Get("Pack/Pig/Saved", 119));
        Assert.Equal(0, Calls());
        Merge();
        Hand.WaitFor("another call", static () => Calls() == 1);
    }

    [Fact]
    public void An_offer_of_a_weekend_goes_on_until_all_of_it_is_sold()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        // Two days on from the start of the clock it is Friday, when the first weekend pack opens.
        WallClock.Skip(TimeSpan.FromDays(2));
        Hand.WaitFor("Friday", static () => TimeLimitPackMgr.Instance.PackIsOpen(1));
        int diamonds = UserDataManager.Instance.GetDiamond();
        var diary = new DaySnapshot("Weekend", () => Hand);
        GameEntry.UI.OpenUIForm(UIFormId.TimeLimitPackForm);
        // Three purchases empty the offer. They bring 60, 60 and 180 diamonds, which the sum at
        // the end counts.
        for (int sold = 0; sold < 3; sold++)
        {
            Hand.Wait(1);
            diary.RecordForm($"{sold} sold", UIFormId.TimeLimitPackForm);
            // After a midnight or a lost connection the open page has the new list.
            TimeLimitPackMgr.Instance.RequestSync();
            Hand.Wait(0.5f);
            Hand.Tap("m_BtnPurchase");
            Hand.Wait(1);
            Hand.Tap("BtnPay");
            Hand.WaitForNode("RewardInfoForm");
            // The reward form must be gone before the next round, whose wait would otherwise find
            // the old one.
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
            // A new level of loyalty is celebrated a moment later.
            Hand.Wait(1);
            // This runs in each round, whether or not the purchase brought a new level.
            GameEntry.UI.CloseUIForm(UIFormId.UserPrivilegeVipLevelUpgradeForm);
        }

        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.TimeLimitPackForm));
        Assert.Equal(diamonds + 60 + 60 + 180, UserDataManager.Instance.GetDiamond());
        Assert.False(TimeLimitPackMgr.Instance.PackIsOpen(1));
        diary.AssertSame();
    }

    [Fact]
    public void A_pack_with_a_dress_says_whom_it_fits_before_it_is_paid()
    {
        const int guard = 4;
        const int dress = 1120001;
        EnterIslandAfter(static player => player.Data.Level = 20);
        // The two days to the first Friday, as in the test before, and three weeks more: the
        // weekend on which pack 4 is open.
        WallClock.Skip(TimeSpan.FromDays(23));
        Hand.WaitFor("its weekend", static () => TimeLimitPackMgr.Instance.PackIsOpen(guard));
        GameEntry.UI.OpenUIForm(UIFormId.TimeLimitPackForm);
        // The expected words are built from the dress's own row in the table. Nothing has been
        // paid at this point.
        Hand.WaitForNode(ThingFacts.WearersOf(GameEntry.ConfigTable.Tables.DTElfCloth[dress]));
        // Whoever gets the dress elsewhere isn't offered the pack any more.
        ActOnServer(static player =>
        {
            var gains = new CommonMap.RESOURCE();
            // Give changes the player on the server and notes in gains what was added. The push
            // carries that to the client, whose open page then has to close.
            player.Give(dress, 1, gains);
            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
        });
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.TimeLimitPackForm));
    }

    [Fact]
    public void First_purchases_leave_with_the_last_gift_of_all()
    {
        EnterIslandAfter(static player =>
        {
            // They were bought when they were offered earlier than today.
            player.Data.Level = 8;
            foreach (int pack in new[] { 40001, 40002 })
            {
                player.Get<FirstPurchasesData>().Packs[pack] = new FirstPurchaseData
                {
                    BoughtOn = World.Today - 5,
                    Taken = { 1, pack % 10 + 1, 3 },
                };
            }
        });
        static bool IsThere() => EntranceMgr.Instance.IsUnlockEntrance(GameFunctionType.FirstTimeTopUp);
        Hand.WaitFor("the entrance", IsThere);
        GameEntry.UI.OpenUIForm(UIFormId.FirstTimeTopUpForm);
        var diary = new DaySnapshot("FirstPurchase", () => Hand);
        diary.RecordForm("The last gifts", UIFormId.FirstTimeTopUpForm);
        diary.AssertSame();
        // The gift is found by its type and by being open to a press, then tapped at its place on
        // the screen. If there were none, Find would return null and the test would fail here.
        Hand.TapAt(Hand.ScreenPointOf(Workbench.MiniGamePlayer.FindNodes<GiftTap>().Find(static gift => gift.IsPressTarget)!));
        Hand.WaitFor("its end", static () => !IsThere());
    }

    // What opens by itself, one after the other. The player closes it.
    private List<string> WhatIsOffered()
    {
        List<string> offered = [];
        // Four rounds of three seconds, so at most four forms are listed, in the order in which
        // they open. An empty list means that none was found in any round.
        for (int time = 0; time < 4; time++)
        {
            Hand.Wait(3);
            if (GameEntry.UIPopupMgr.CurrentUIPopupParams is { } popup)
            {
                // The name has to be read before the form is closed, as closing it ends the popup.
                offered.Add(popup.DRUIForm!.AssetName);
                GameEntry.UI.CloseUIForm(UIGroupId.Default);
            }
        }

        return offered;
    }

    // An island whose next area is also sold.
    private void EnterBeforeCorner()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 21;
            player[CurrencyType.Power] = 450;
            // Areas 1 to 5 are opened in order, which leaves c_Corner as the first closed one.
            for (int area = 1; area < c_Corner; area++)
            {
                Land.OpenArea(player, area);
            }

            // Nobody lives here at first, so whoever is counted after a purchase came with it.
            player.Data.Elfs.Clear();
        });
        // The prices arrive after the login, and the tests that start here need them for the sale.
        Hand.WaitFor("the price", static () => LandparcelGiftManager.Instance.COMMON_PACK_GROUPS.Count > 0);
    }
}
