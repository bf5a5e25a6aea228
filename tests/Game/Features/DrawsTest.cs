/*
 * Plays the draw windows by hand and holds what they show against what the client's managers and
 * the server have. A test sets up its player in EnterIslandAfter, then taps through the windows
 * with Hand, waiting between taps until the next step can be taken. Elves and Tickets read the
 * client's side; ActOnServer changes or reads the server's. Where an answer is to be lost, the
 * proxy comes in only after the island is entered, so the login isn't disturbed. WallClock.Skip
 * brings on the next day, week or season.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Draws by hand: what comes is seen, and is there.</summary>
public sealed class DrawsTest : PlayTest
{
    /// <summary>
    /// The key in prizePoolInfo of the pool with the title "The Odds Drawer". Tests that draw there
    /// check by it that the draws were counted for this pool and no other.
    /// </summary>
    private const int c_Drawer = 2;
    /// <summary>
    /// A ware in the store of the draws. One costs 15 points, and the quota shown for it is six.
    /// </summary>
    private const int c_Box = 400003;
    private const int c_Points = 10;
    /// <summary>
    /// Gold that each new elf brings when it is shown to friends. Four new ones would bring 200.
    /// </summary>
    private const int c_Shown = 50;
    /// <summary>
    /// An elf that this player never drew. It is put among the new ones to show that an unknown one
    /// brings no gold and stops nothing.
    /// </summary>
    private const int c_Stranger = 100205;

    /// <summary>
    /// Counts each elf in all chains anew at every call, so a test has to keep the number from
    /// before a draw in a variable of its own.
    /// </summary>
    private static int Elves => ElfMgr.Instance.ElfChainDicts.Values.Sum(static elves => elves.Count);

    /// <summary>
    /// Waits for the form, then reads the first Text within its first Sign. A form without either
    /// ends the test with a null reference.
    /// </summary>
    private string TitleOf(string form) => Hand.WaitForNode(form).GetInChildren<Sign>()!.GetInChildren<Text>()!.Value;

    private static int Tickets => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.PrizeNormalTickets);

    [Fact]
    public void The_first_ten_are_shown_one_by_one_and_the_special_one_alone()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        int elves = Elves;
        Hand.Tap("Draws");
        var diary = new DaySnapshot("Draws", () => Hand);
        diary.RecordForm("The first pool", UIFormId.DrawCardMainForm);
        Hand.Tap("Draw 10, free");
        Hand.WaitForNode("DrawCardRewardForm");
        Hand.WaitForNode("DrawCardQualityDisplayForm");
        Hand.WaitForNode("New");
        // The special one lies over the list of all ten. A tap on it leads on to the list, where
        // "Draw 10 more" can be found.
        Hand.Tap("DrawCardQualityDisplayForm");
        Hand.WaitForNode("Draw 10 more");
        Hand.Wait(1);
        Assert.All(DrawCardManager.Instance.CurrentRewardList, static each => Hand.Find(GameResourceMgr.GetResourceName(each.ConfigId)));
        Assert.Equal(elves + 10, Elves);
        // There are no tickets for that.
        Hand.Tap("Draw 10 more");
        Hand.WaitForNode("DialogForm");
        GameEntry.UI.CloseUIForm(UIFormId.DialogForm);
        GameEntry.UI.CloseUIForm(UIFormId.DrawCardRewardForm);
        diary.RecordForm("Ten are drawn", UIFormId.DrawCardMainForm);
        // The ten draws have completed a task, so the first row has a reward to take.
        Hand.Tap("BtnProgress");
        diary.RecordForm("What that brings", UIFormId.CommonTaskForm);
        TapInRow("CommonTaskForm", 0, "BtnReceive");
        Hand.WaitForNode("RewardInfoForm");
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        diary.RecordForm("Taken", UIFormId.CommonTaskForm);
        diary.AssertSame();
        // All who are new can be shown to friends at once, even if the game was left before they came to the island, and if some have merged by then.
        int news = DrawCardManager.Instance.CurrentRewardList.Count(static each => each.IsNew);
        // Kept from before the restart, for the gold is compared with it once the new ones have
        // been shown.
        int gold = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Gold);
        // With a single new one, a payment for each and a payment for all together would look the
        // same.
        Assert.True(news > 1);
        // The elves are gone from the server, so after the restart the client has only its own
        // list of new ones to go by.
        ActOnServer(static player => player.Data.Elfs.Clear());
        // Nobody knows this one here. It came to somebody with the same number, on another server.
        SettingManager.NewElves += $"|{c_Stranger}";
        StartGame();
        Hand.Tap("BtnShare");
        Hand.Tap(Texts.Get("UI/Share/Keep"));
        // The stranger isn't in the count. If four are new, 200 gold must come, and 250 would mean
        // that the stranger was paid for, too.
        Hand.WaitFor(
            "what each of them brings",
            () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Gold) == gold + news * c_Shown
        );
        Hand.WaitForNode("RewardInfoForm");
        Hand.Wait(6);
        // By now both windows must have gone without a tap.
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.DiscoverNewElfForm) || GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void After_a_draw_its_pool_is_still_in_front()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 14;
            Vantry.Server.Feature.RunDueEvents(player);
            // A hundred draws are reported for pool 1 without any being made, which completes its
            // task. The events that are due run before that.
            player.ReportDeed(Condition.DrawCard, 1, 100);
        });
        // Pool 1 calls while the draw is made in another pool. A window that went by such calls
        // would jump to pool 1 and fail the last check.
        Assert.Equal(1, GameEntry.RedDot.GetValue("DrawCard.1.1.Task"));
        // Something precious would be shown alone first.
        DrawCardManager.IsAma = true;
        Hand.Tap("Draws");
        Hand.Wait(1);
        Hand.Tap("The Odds Drawer");
        Hand.Wait(1);
        Hand.Tap("Draw 1, free");
        Hand.WaitForNode("Draw 1 more");
        Assert.Equal("The Odds Drawer", TitleOf("DrawCardRewardForm"));
        Hand.Tap("Lovely");
        Hand.Wait(1);
        // Read a second after the rewards are closed, so that a late jump to another pool is
        // noticed as well.
        Assert.Equal("The Odds Drawer", TitleOf("DrawCardMainForm"));
    }

    /// <summary>
    /// Each row names a coin and the pool that the list of its sources must offer. The same text is
    /// tapped there and then expected as the title.
    /// </summary>
    [Theory]
    [InlineData(CurrencyType.PrizeBuildTickets, "House Clearance")]
    [InlineData(CurrencyType.PrizeLimit1Points, "Low Tide")]
    [InlineData(CurrencyType.PrizeSpecialPoints, "The Gilt Frame")]
    public void Tickets_and_points_lead_to_the_draw_that_they_are_of(CurrencyType coin, string pool)
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        GameEntry.UI.OpenItemAccessForm((int)coin);
        Hand.Wait(1);
        Hand.Tap(pool);
        if (coin == CurrencyType.PrizeSpecialPoints)
        {
            // It comes in the third week.
            Hand.WaitForNode(Texts.Get("Tips/ActivityClosed"));
            Assert.False(GameEntry.UI.HasUIForm(UIFormId.DrawCardMainForm));
        }
        else
        {
            Assert.Equal(pool, TitleOf("DrawCardMainForm"));
            // The title is right on arrival and must still be right a second later, when the
            // window has had time to choose a pool by itself.
            Hand.Wait(1);
            Assert.Equal(pool, TitleOf("DrawCardMainForm"));
        }

        Assert.Empty(Errors);
    }

    [Fact]
    public void Missing_tickets_are_bought_for_the_pool_that_asked_for_them()
    {
        // Ten draws cost ten tickets, so six are missing. They are bought for 120 of the 200
        // diamonds, which leaves no tickets and 80 diamonds.
        EnterIslandAfter(static player =>
            (player.Data.Level, player[CurrencyType.PrizeNormalTickets], player[CurrencyType.Diamond]) = (14, 4, 200)
        );
        DrawCardManager.IsAma = true;
        Hand.Tap("Draws");
        Hand.Wait(1);
        Hand.Tap("The Odds Drawer");
        Hand.Wait(2);
        List<CommonRewardInfo> gains = [];
        // Subscribed before the draw, so that nothing is missed. The list grows with every event,
        // whether the gains come in one or in several.
        Scope.Program.Subscribe<GainsAppliedEventArgs>(e => gains.AddRange(RewardInfoManager.GetResourceInfo(e.Gains)));
        Hand.Tap("Draw 10");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        // Another pool becomes the current one after the purchase is confirmed. The draw must stay
        // with the pool that it was asked for.
        DrawCardManager.Instance.CurrentPoolId = 1;
        Hand.WaitForNode("Draw 10 more");
        Assert.Equal("The Odds Drawer", TitleOf("DrawCardRewardForm"));
        Assert.Equal((0, 80), (Tickets, UserDataManager.Instance.GetDiamond()));
        // As much is shown of everything as has come.
        var came = RewardInfoManager.GetRewardIntegrationInfo(gains);
        // Goes from what is shown to what came, not the other way round, so gains that the list
        // doesn't show do no harm. Something shown that never came counts as 0 and fails.
        Assert.All(
            RewardInfoManager.GetRewardIntegrationInfo(
                DrawCardManager.Instance.CurrentRewardList.Select(static each => new CommonRewardInfo(each.ConfigId, each.m_ItemCount))
            ),
            shown => Assert.Equal(shown, KeyValuePair.Create(shown.Key, came.GetValueOrDefault(shown.Key)))
        );
        // All ten count for the drawer and none for pool 1, though pool 1 was made the current one
        // meanwhile.
        Assert.Equal(
            (10, 0),
            (DrawCardManager.Instance.prizePoolInfo[c_Drawer].DayCount, DrawCardManager.Instance.prizePoolInfo[1].DayCount)
        );
    }

    [Fact]
    public void An_advert_beside_the_draws_pays_once_and_goes_for_the_day()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        int points = Points();
        Hand.Open(UIFormId.DrawCardMainForm);
        Hand.Wait(1);
        Hand.Tap("m_BtnAds");
        Hand.Tap("m_BtnBack");
        Hand.WaitFor("the gift", () => Points() == points + 3);
        // Looked at three times: right after the advert, after a new login on the same day, and on
        // the next day, when the button is back.
        Look(false);
        EnterIsland();
        Look(false);
        WallClock.Skip(TimeSpan.FromDays(1));
        Look(true);
        Assert.Empty(Errors);

        static int Points() => UserDataManager.Instance.GetCurrencyOrProps(c_Points);

        // Closes everything first, so that the button is judged in a window opened anew and not in
        // one that was built earlier.
        void Look(bool isThere)
        {
            Hand.CloseForms();
            Hand.Open(UIFormId.DrawCardMainForm);
            Hand.Wait(1);
            Assert.Equal(isThere, Hand.Find("m_BtnAds") != null);
        }
    }

    [Fact]
    public void A_draw_whose_answer_was_lost_is_paid_once_and_the_next_works()
    {
        // Enough for two draws of ten and five more, so a draw that is paid twice isn't stopped by
        // a lack of tickets and shows in the count.
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.PrizeNormalTickets]) = (14, 25));
        using var proxy = ConnectThroughProxy();
        DrawCardManager.IsAma = true;
        Hand.Tap("Draws");
        Hand.Wait(1);
        Hand.Tap("The Odds Drawer");
        Hand.Wait(1);
        LoseAnswer(
            proxy,
            () =>
            {
                Hand.Tap("Draw 10");
                Hand.Tap("Draw 10");
            }
        );
        // 25 - 10 = 15. Had the second tap drawn as well, 5 would be left and the day's count
        // would be 20.
        Hand.WaitFor("what the server has", static () => Tickets == 15 && DrawCardManager.Instance.prizePoolInfo[c_Drawer].DayCount == 10);
        Hand.Wait(1);
        Hand.Tap("Draw 10");
        Hand.WaitForNode("Draw 10 more");
        Assert.Equal(5, Tickets);
    }

    [Fact]
    public void Tasks_begin_anew_while_somebody_looks_at_them()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        DrawCardManager.IsAma = true;
        Hand.Tap("Draws");
        Hand.Wait(1);
        Hand.Tap("Draw 10, free");
        Hand.Wait(2);
        // Taken before the tap, for afterwards the button is gone and can't be asked for its
        // place.
        var place = Hand.ScreenPointOf("Lovely");
        Hand.Tap("Lovely");
        // The next draw lies below, where a double click doesn't reach it.
        Hand.TapImmediately(place);
        Hand.Wait(1);
        // The free draw is still on offer, so the second click didn't spend it.
        Hand.WaitForNode("Draw 1, free");
        Hand.Tap("BtnProgress");
        Hand.WaitForNode("Take it");
        WallClock.Skip(TimeSpan.FromDays(7));
        // The list has stayed open for the whole week. The count is back at 0, and the colour tag
        // is part of the text that is looked for.
        Hand.WaitForNode("Draw 3 times (<color=#FF6C6C>0</color>/3)");
    }

    [Fact]
    public void Elves_whose_answer_was_lost_are_there_without_a_new_login()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        using var proxy = ConnectThroughProxy();
        int elves = Elves;
        DrawCardManager.IsAma = true;
        Hand.Tap("Draws");
        Hand.Wait(1);
        LoseAnswer(proxy, () => Hand.Tap("Draw 10, free"));
        // Nothing is tapped after the loss, so the client has to find out about the ten by itself.
        Hand.WaitFor("the elves", () => Elves == elves + 10);
    }

    [Fact]
    public void A_pool_that_ends_makes_way_for_the_others()
    {
        // The points are for the store further below: three boxes at 15 each take 45 and leave 5.
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.PrizeNormalPoints]) = (14, 50));
        Hand.Tap("Draws");
        Hand.Wait(1);
        // The last tab is the one whose pool ends in this test. Tab and pools are kept, since the
        // entry vanishes from TogPoolInfo later.
        var (tab, pools) = DrawCardManager.Instance.TogPoolInfo.Last();
        Hand.Tap(Texts.Get(GameEntry.ConfigTable.Tables.DTPrizeTab[tab].KeyName));
        Hand.Wait(1);
        Assert.Equal(pools[0].ID, DrawCardManager.Instance.CurrentPoolId);
        // What is to be won shows by itself for the first time.
        Hand.WaitForNode(nameof(ItemStarUpDetailsForm));
        GameEntry.UI.CloseUIForm(UIFormId.ItemStarUpDetailsForm);
        // Nothing calls for a pool that is gone.
        int Calls() => GameEntry.RedDot.GetValue($"{nameof(GameFunctionType.DrawCard)}.{tab}");
        ActOnServer(player => player.ReportDeed(Condition.DrawCard, pools[0].ID, 100));
        // The call must be there first, or the zero after the end of the pool would prove nothing.
        Hand.WaitFor("a task that is done", () => Calls() > 0);
        // The way from the client's present time to the end of the pool, in seconds.
        WallClock.Skip(
            TimeSpan.FromSeconds(DrawCardManager.Instance.prizePoolInfo[pools[0].ID].EndTime - TimeUtility.GetClientEpochTimestamp())
        );
        Hand.WaitFor(
            "another pool",
            () => DrawCardManager.Instance.CurrentPoolId == 1 && !DrawCardManager.Instance.TogPoolInfo.ContainsKey(tab)
        );
        Assert.Equal(0, Calls());

        // The store of a season begins anew while somebody is in the other one.
        DrawCardManager.C_PRIZE_POOL_SHOP();
        Hand.WaitForNode("ExChangeStoreForm");
        Hand.Wait(1);
        Hand.Tap(GameResourceMgr.GetResourceName(c_Box));
        Hand.Wait(1);
        // The amount begins at one, so two taps make it three.
        Hand.Tap("+");
        Hand.Tap("+");
        Hand.Tap("BtnExchangeBuy");
        Hand.WaitForNode(Texts.Get("Common/Quota", 3, 6));
        Assert.Equal(50 - 3 * 15, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.PrizeNormalPoints));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        // The latest end among the shops of this store. It is read anew at each call, so a new
        // season shows as a later end than the one kept in "end".
        static int EndOfSeason() => ExchangeMgr.Instance.ShopInfo[StoreId.Draws].Max(static shop => shop.EndAt);
        int end = EndOfSeason();
        WallClock.Skip(TimeSpan.FromSeconds(end - TimeUtility.GetClientEpochTimestamp()));
        Hand.WaitFor("the next season", () => EndOfSeason() > end);
        GameEntry.UI.CloseUIForm(UIFormId.ExChangeStoreForm);
        Hand.Wait(1);
        Hand.Tap("Draw 1, free");
        Hand.WaitForNode("DrawCardRewardForm");

        // So many are left until a special one, whatever has come.
        int drawn = 0;
        // The count comes from the server, as the free draw before this has changed it. With a
        // LuckyPoint of 60 and 1 drawn, the window would have to say 59.
        ActOnServer(player => drawn = player.Get<Vantry.Server.DrawsData>().Pools[1].Count);
        var pool = DrawCardManager.GetPool(1)!;
        Hand.WaitFor("what is left", () => Hand.Find(Texts.Get(pool.KeyFloors, pool.LuckyPoint - drawn)) != null);

        // Whoever looks for a dress comes to its tailor.
        const int frock = 1100501;
        const int tailor = 104;
        Hand.CloseForms();
        GameEntry.UI.OpenItemAccessForm(frock);
        Hand.Wait(1);
        Hand.Tap(Texts.Get($"Store/{tailor}"));
        Hand.WaitForNode("ExChangeStoreForm");
        // It isn't enough that a store opens: the dress itself has to be in sight there.
        Hand.WaitForNode(GameResourceMgr.GetResourceName(frock));
    }
}
