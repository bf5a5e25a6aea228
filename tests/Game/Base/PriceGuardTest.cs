/*
 * Checks that a tap meant for something else never answers a price that has just come up below it,
 * while deliberate taps go through soon enough. The tests note where a button lies, close its
 * form, tap that place, open the form again and tap on at a fixed pace through TapOn. Success is
 * read from the player's gold, from items on the map, or from clicks counted by name through
 * Button.AnyClicked. That event belongs to the type and not to one button, so each test that adds
 * a handler takes it off again at its end.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Whoever closes something goes on at once, also where it was, but pays for nothing by that.</summary>
public sealed class PriceGuardTest : PlayTest
{
    /// <summary>
    /// This is twice the half second that the slowest tapping here leaves between two taps, so it
    /// counts as a rest at each pace used.
    /// </summary>
    private const float c_Rest = 1;
    private const int c_LastTaps = 8;
    private const int c_Taps = 6;
    /// <summary>
    /// The egg stall starts with exactly this much, so gold below it means that something was
    /// bought.
    /// </summary>
    private const int c_Gold = 3000;
    private const int c_SellingLevel = 15;
    /// <summary>
    /// A pace, not a pause: 1 / 0.3 is about 3.3 taps per second, and TapOn turns it back into 0.3
    /// seconds between taps.
    /// </summary>
    private const float c_QuickTaps = 1 / 0.3f;

    private static readonly ItemInterfaceFormParam s_Ware = new(
        210104,
        ItemInterfaceFormParam.Buys,
        CurrencyConfigId: 1,
        ExchangeBuyUnitPrice: 12,
        MaxExchangeBuyNum: 8
    );

    /// <summary>
    /// Tests that open forms with samples set this before they enter the island.
    /// </summary>
    protected override bool HasSamples { get; set; }

    /// <summary>
    /// The finger stays on the price while it taps through the story, so it ends up on the price of
    /// the next part. Plot 102 must stay unpaid until a tap follows a rest.
    /// </summary>
    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    public void Taps_through_a_story_dont_pay_for_the_next_part_but_one_after_a_rest_does(int tapsPerSecond)
    {
        EnterIslandAfter(static player =>
            (player.Data.Level, player[CurrencyType.MainPlotCoin]) = (Levels.Of(GameFunctionType.MainPlot), 100)
        );
        var plot = MainPlotMgr.Instance;
        Hand.WaitFor("the plot", () => plot.CurPlotID == 101);
        Hand.Open(UIFormId.MainPlotForm);
        Hand.Wait(c_Rest);
        var price = Hand.ScreenPointOf("BtnUnlock");
        Hand.TapAt(price);
        Hand.WaitForNode("PlotStoryForm");
        // Only taps after which no story is open or loading are counted. However many taps the
        // story takes, eight more fall on the page behind it; the loop ends early if one of them
        // pays and the plot moves past 102.
        for (int last = 0; last < c_LastTaps && plot.CurPlotID <= 102; last += IsTelling() ? 0 : 1)
        {
            Tap();
        }

        Assert.Equal(102, plot.CurPlotID);
        Hand.Wait(c_Rest);
        Tap();
        Hand.WaitForNode("PlotStoryForm");

        static bool IsTelling() => GameEntry.UI.IsOpenOrLoading(UIFormId.PlotStoryForm);

        void Tap() => TapOn(price, tapsPerSecond);
    }

    /// <summary>
    /// For each form, six taps at two per second must not press the priced button, and one tap
    /// after a second's rest must press it exactly once.
    /// </summary>
    [Fact]
    public void What_costs_something_and_comes_up_below_a_tapping_finger_takes_only_a_tap_after_a_rest()
    {
        HasSamples = true;
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.BagExpansionItem]) = (30, 100));
        int clicks = 0;
        string priced = "";
        // It reads priced at each click, so one handler serves all rounds, as long as priced and
        // clicks are set anew before the taps.
        void Count(Button button) => clicks += button.Name == priced ? 1 : 0;
        Button.AnyClicked += Count;
        foreach (
            var (form, with, button) in ((UIFormId, object?, string)[])
                [
                    (UIFormId.DialogForm, null, "BtnConfirm"),
                    (UIFormId.ItemInterfaceForm, null, "BtnSell"),
                    (UIFormId.ItemInterfaceForm, s_Ware, "BtnExchangeBuy"),
                    (UIFormId.SpeedUpTimeUsageForm, null, "m_BtnUse"),
                    (UIFormId.SelectItemsCarryForm, null, "BtnSelectElf"),
                    (UIFormId.PaymentForm, null, "BtnPay"),
                    (UIFormId.CommonExpansionForm, null, "m_BtnExpansion"),
                    (UIFormId.MainPlotForm, null, "BtnUnlock"),
                    // Free draws aren't spent by chance either.
                    (UIFormId.DrawCardMainForm, null, "btnTenDraw"),
                ]
        )
        {
            // The form is opened once only to learn where its button lies. It has to be open
            // before the place can be measured and closed again before the tap that precedes it.
            Open();
            Hand.Wait(c_Rest);
            var place = Hand.ScreenPointOf(button);
            Hand.CloseForms();
            priced = button;
            clicks = 0;
            // This tap falls where the button will be before the form is there, as from a finger
            // that is already tapping.
            Hand.TapImmediately(place);
            Open();
            for (int tap = 0; tap < c_Taps; tap++)
            {
                TapOn(place, 2);
            }

            // The form is part of both sides so that a failure names it.
            Assert.Equal((form, 0), (form, clicks));
            Hand.Wait(c_Rest);
            Hand.TapImmediately(place);
            Assert.Equal((form, 1), (form, clicks));
            Hand.CloseForms();

            void Open()
            {
                // Rows without a parameter of their own use the gallery's sample.
                // ItemInterfaceForm appears twice, since its sample shows the selling button and
                // s_Ware the buying one.
                GameEntry.UI.OpenUIForm(form, with ?? Vantry.Workbench.Gallery.SampleFor(form));
                Hand.WaitForNode(button);
            }
        }

        Button.AnyClicked -= Count;
    }

    /// <summary>
    /// The taps alternate between a point on the button and one just outside it. The button must
    /// stay guarded although no two taps in a row hit the same point.
    /// </summary>
    [Fact]
    public void A_finger_that_hits_another_point_each_time_pays_for_nothing_either()
    {
        HasSamples = true;
        EnterIsland();
        int clicks = 0;
        void Count(Button button) => clicks += button.Name == "BtnExchangeBuy" ? 1 : 0;
        Button.AnyClicked += Count;
        GameEntry.UI.OpenUIForm(UIFormId.ItemInterfaceForm, s_Ware);
        var button = Hand.WaitForNode("BtnExchangeBuy");
        Hand.Wait(c_Rest);
        // Half the height is taken off the button's centre to get its edge. From there, 12 inwards
        // is on the button and 10 outwards is beside it, so the two points are only 22 apart.
        var edge = Screen.ToUI(Hand.ScreenPointOf("BtnExchangeBuy")) - new System.Numerics.Vector2(0, button.Rect.Height / 2);
        var inside = Screen.FromUI(edge + new System.Numerics.Vector2(0, 12));
        var beside = Screen.FromUI(edge - new System.Numerics.Vector2(0, 10));
        Hand.CloseForms();
        Hand.TapImmediately(beside);
        GameEntry.UI.OpenUIForm(UIFormId.ItemInterfaceForm, s_Ware);
        Hand.WaitForNode("BtnExchangeBuy");
        // Even taps hit the button and odd ones miss it. The tap before the form was a miss, so
        // the alternation holds from the start.
        for (int tap = 0; tap < c_Taps; tap++)
        {
            TapOn(tap % 2 == 0 ? inside : beside, 2);
        }

        Assert.Equal(0, clicks);
        Hand.Wait(c_Rest);
        Hand.TapImmediately(inside);
        Assert.Equal(1, clicks);
        Button.AnyClicked -= Count;
    }

    /// <summary>
    /// The tap 0.3 seconds after the egg is ignored, and the one after that buys. A later question
    /// starts afresh, so the first tap on it is ignored again.
    /// </summary>
    [Fact]
    public void A_question_isnt_answered_by_a_tap_meant_for_the_page_but_by_the_next_one()
    {
        var (egg, buy) = OpenEggStall();
        TapOn(egg, c_QuickTaps);
        TapOn(buy, c_QuickTaps);
        // The question must still be open: the early tap may neither pay nor close it.
        Assert.Equal((c_Gold, true), (UserDataManager.Instance.GetGold(), GameEntry.UI.HasUIForm(UIFormId.ItemInterfaceForm)));
        TapOn(buy, c_QuickTaps);
        Assert.True(UserDataManager.Instance.GetGold() < c_Gold);

        // Another egg is another question, though its answer lies at the same place.
        int gold = UserDataManager.Instance.GetGold();
        Hand.Wait(c_Rest);
        Hand.CloseForms();
        GameEntry.UI.OpenUIForm(UIFormId.ItemInterfaceForm, s_Ware);
        Hand.WaitForNode("BtnExchangeBuy");
        TapOn(buy, c_QuickTaps);
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.ItemInterfaceForm));
        Assert.Equal(gold, UserDataManager.Instance.GetGold());
    }

    /// <summary>
    /// The price is tapped once too early, and much later a dialog comes up before it. The tap that
    /// closes the dialog and the four after it all fall on the price, and none may pay.
    /// </summary>
    [Fact]
    public void A_price_that_was_aimed_at_too_early_is_guarded_when_a_question_before_it_goes()
    {
        HasSamples = true;
        EnterIsland();
        int clicks = 0;
        void Count(Button button) => clicks += button.Name == "BtnExchangeBuy" ? 1 : 0;
        Button.AnyClicked += Count;
        GameEntry.UI.OpenUIForm(UIFormId.ItemInterfaceForm, s_Ware);
        Hand.WaitForNode("BtnExchangeBuy");
        Hand.Wait(1);
        var place = Hand.ScreenPointOf("BtnExchangeBuy");
        Hand.CloseForms();
        Hand.Wait(4);
        // This tap lands 400 away from the button, so the price isn't guarded here merely because
        // the finger was already on it.
        Hand.TapImmediately(place + new Vector2(0, -400));
        GameEntry.UI.OpenUIForm(UIFormId.ItemInterfaceForm, s_Ware);
        Hand.WaitForNode("BtnExchangeBuy");
        Hand.Wait(0.25f);
        Hand.TapImmediately(place);
        Assert.Equal(0, clicks);
        // After so long a pause a tap on the price would count, so what is checked below comes
        // from the dialog going away, not from the early tap alone.
        Hand.Wait(5);
        GameEntry.UI.OpenDialog(new DialogParams { Title = "a", Message = "b" });
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        // Beside the question, which closes it.
        TapOn(place, 2);
        for (int tap = 0; tap < 4; tap++)
        {
            TapOn(place, 2);
        }

        Button.AnyClicked -= Count;
        Assert.Equal(0, clicks);
    }

    /// <summary>
    /// Between the tap on the egg and the one on the price, the player does something other than
    /// tapping. A key, the wheel or a drag shows that he isn't just tapping on, so the next tap
    /// buys.
    /// </summary>
    [Theory]
    [InlineData("key")]
    [InlineData("wheel")]
    [InlineData("drag")]
    [InlineData("")]
    public void The_first_tap_after_something_else_counts_though_the_price_has_just_come_up(string deed)
    {
        var (egg, buy) = OpenEggStall();
        // 1 / 0.2 makes five taps per second, so the price is tapped 0.2 seconds later, which is
        // too early without a deed in between.
        TapOn(egg, 1 / 0.2f);
        // The fourth case matches no branch and goes straight to the tap. It shows that without a
        // deed the same tap buys nothing.
        switch (deed)
        {
            case "key":
                Hand.Press(Key.Home);
                break;
            case "wheel":
                Hand.TurnWheel(1);
                break;
            case "drag":
                Hand.Drag(new Vector2(100, 100), new Vector2(300, 100), 0.05f);
                break;
        }

        Hand.TapImmediately(buy);
        Assert.Equal(deed != "", UserDataManager.Instance.GetGold() < c_Gold);
    }

    [Fact]
    public void Taps_during_a_slow_frame_dont_answer_the_question_that_came_up_in_it()
    {
        var (egg, buy) = OpenEggStall();
        TapOn(egg, c_QuickTaps);
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.ItemInterfaceForm));
        // A whole second passes in a single update. It would count as a rest if only the clock
        // mattered, but the question was not on the screen for longer, so the next tap must still
        // be ignored.
        Framework.Update(c_Rest);
        TapOn(buy, c_QuickTaps);
        Assert.Equal(c_Gold, UserDataManager.Instance.GetGold());
        TapOn(buy, c_QuickTaps);
        Assert.True(UserDataManager.Instance.GetGold() < c_Gold);
    }

    /// <summary>
    /// A priced button is added to the middle of the open store. Taps on it are blocked after 0.2
    /// seconds and let through after a further second; its action is empty, so only the blocking is
    /// tested.
    /// </summary>
    [Fact]
    public void Prices_that_come_up_within_an_open_page_wait_until_they_can_be_read()
    {
        OpenEggStall();
        var price = Hand.WaitForNode(nameof(StoreForm))
            .Add(Ui.Button("", Theme.Buy, static () => { }, CurrencyType.Gold.Picture).AtAnchor(0.5f, 0.5f));
        Hand.Wait(0.2f);
        Assert.True(Hand.IsTapBlocked(Hand.ScreenPointOf(price)));
        Hand.Wait(c_Rest);
        Assert.False(Hand.IsTapBlocked(Hand.ScreenPointOf(price)));
    }

    /// <summary>
    /// BtnBuy spends nothing by itself; it opens the question. Hence it must react while the finger
    /// taps on, within six taps or 1.8 seconds.
    /// </summary>
    [Fact]
    public void A_price_that_only_asks_does_so_though_the_finger_taps_on()
    {
        OpenEggStall();
        var price = Hand.ScreenPointOf("BtnBuy");
        GameEntry.UI.CloseUIForm(UIFormId.StoreForm);
        Hand.Wait(c_Rest);
        Hand.TapImmediately(price);
        GameEntry.UI.OpenUIForm(UIFormId.StoreForm);
        Hand.WaitForNode("BtnBuy");
        // The loop stops as soon as the question is open, so that no further tap can fall on its
        // answer and spend gold.
        for (int tap = 0; tap < c_Taps && !GameEntry.UI.HasUIForm(UIFormId.ItemInterfaceForm); tap++)
        {
            TapOn(price, c_QuickTaps);
        }

        Assert.True(GameEntry.UI.HasUIForm(UIFormId.ItemInterfaceForm));
        Assert.Equal(c_Gold, UserDataManager.Instance.GetGold());
    }

    /// <summary>
    /// The last tap before the question falls beside its answer. From 85 away, one of the next six
    /// taps buys; from 30 away it counts as the same finger staying there, and none does.
    /// </summary>
    [Theory]
    [InlineData(85, 1)]
    [InlineData(30, 0)]
    public void An_answer_right_beside_the_price_takes_the_third_tap_but_none_of_a_finger_that_stays(int distance, int purchases)
    {
        HasSamples = true;
        EnterIsland();
        int clicks = 0;
        void Count(Button button) => clicks += button.Name == "BtnExchangeBuy" ? 1 : 0;
        Button.AnyClicked += Count;
        GameEntry.UI.OpenUIForm(UIFormId.ItemInterfaceForm, s_Ware);
        Hand.WaitForNode("BtnExchangeBuy");
        Hand.Wait(c_Rest);
        var buy = Hand.ScreenPointOf("BtnExchangeBuy");
        Hand.CloseForms();
        // The distance is meant in units of the UI, so the point is converted, shifted and
        // converted back.
        Hand.TapImmediately(Screen.FromUI(Screen.ToUI(buy) + new System.Numerics.Vector2(distance, 0)));
        GameEntry.UI.OpenUIForm(UIFormId.ItemInterfaceForm, s_Ware);
        Hand.WaitForNode("BtnExchangeBuy");
        Hand.Wait(1 / c_QuickTaps);
        // Tapping ends with the first click, so a purchase counts as exactly one and can't be
        // repeated by the remaining taps.
        for (int tap = 0; tap < c_Taps && clicks == 0; tap++)
        {
            TapOn(buy, c_QuickTaps);
        }

        Button.AnyClicked -= Count;
        Assert.Equal(purchases, clicks);
    }

    /// <summary>
    /// Thirteen taps have to give six eggs: egg, ignored answer and answer for the first, then five
    /// pairs of egg and answer. A second ignored tap would leave one egg too few.
    /// </summary>
    [Fact]
    public void Whoever_buys_six_eggs_in_a_row_gets_them_as_fast_as_he_taps()
    {
        const int eggs = 6;
        var (egg, buy) = OpenEggStall();
        // One tap comes too early, before the first question can be read.
        for (int tap = 0; tap < eggs * 2 + 1; tap++)
        {
            // The tap goes to the answer if a question is open and to the egg if not, so an
            // ignored tap is simply repeated.
            TapOn(GameEntry.UI.HasUIForm(UIFormId.ItemInterfaceForm) ? buy : egg, c_QuickTaps);
        }

        Hand.Wait(c_Rest);
        // Eggs may lie on the island or wait in bubbles, so both are counted.
        Assert.Equal(
            eggs,
            ItemMgr.Instance.ItemDic.Values.Count(static item => item.Info.DefId == ThingId.PetalpipEgg)
                + BubbleMgr.Instance.CountOf(ThingId.PetalpipEgg)
        );
    }

    /// <summary>
    /// One shell is sold, then the finger goes on tapping the button and the other two shells in
    /// turn. Nothing may be discarded until it rests; after that, one tap discards, and the next
    /// shell needs no further rest.
    /// </summary>
    [Theory]
    [InlineData(c_QuickTaps)]
    [InlineData(2)]
    public void Whoever_sells_on_with_a_full_purse_throws_nothing_away_before_his_finger_rests(float tapsPerSecond)
    {
        // The purse on the server isn't full.
        HasSamples = true;
        int[] places = [-12, -14, -16];
        EnterIslandWith([.. places.Select(static x => (ThingId.Shell, x, 12))]);
        var player = UserDataManager.Instance;
        player.SetLevel(c_SellingLevel);
        // One below the maximum leaves room for a single sale. It fills the purse, and the next
        // selected shell then offers the discard button instead of the one that sells.
        player.SetGold(player.GetMaxGold() - 1);
        TapMap(ScreenPointOf(places[0], 12));
        Hand.WaitForNode("m_InfoBarPanel_SoldFeaturesBtn_Obj");
        Hand.Wait(c_Rest);
        TapOn(Hand.ScreenPointOf("m_InfoBarPanel_SoldFeaturesBtn_Obj"), tapsPerSecond);
        TapOn(ScreenPointOf(places[2], 12), tapsPerSecond);
        var discard = Hand.ScreenPointOf("m_InfoBarPanel_DeleteFeaturesBtn_Obj");
        // The shells are selected in turn: taps 0, 2 and 4 choose places[1], taps 1, 3 and 5
        // choose places[2]. So places[2] is selected at the end, and it is the one that the tap
        // after the rest discards.
        for (int tap = 0; tap < c_Taps; tap++)
        {
            TapOn(discard, tapsPerSecond);
            TapOn(ScreenPointOf(places[1 + tap % 2], 12), tapsPerSecond);
        }

        Assert.Equal((true, true), (ItemAt(places[1], 12) != null, ItemAt(places[2], 12) != null));
        Hand.Wait(c_Rest);
        TapOn(discard, tapsPerSecond);
        Assert.Null(ItemAt(places[2], 12));
        // From then on he knows what he does.
        TapOn(ScreenPointOf(places[1], 12), tapsPerSecond);
        TapOn(discard, tapsPerSecond);
        Assert.Null(ItemAt(places[1], 12));
    }

    /// <summary>
    /// Egg and answer are tapped blindly in turn, starting with either, at pauses of 0.3, about
    /// 0.36 and 0.5 seconds. Whatever they buy, they must not press BtnConfirm.
    /// </summary>
    [Theory]
    [InlineData(0, c_QuickTaps)]
    [InlineData(1, c_QuickTaps)]
    [InlineData(0, 2.8f)]
    [InlineData(1, 2.8f)]
    [InlineData(0, 2)]
    [InlineData(1, 2)]
    public void Whoever_taps_an_egg_and_its_price_in_turn_without_looking_opens_no_shelf_by_that(int first, float tapsPerSecond)
    {
        int shelves = 0;
        void Count(Button button) => shelves += button.Name == "BtnConfirm" ? 1 : 0;
        Button.AnyClicked += Count;
        var (egg, buy) = OpenEggStall(20);
        // The end is fixed at 32, so starting at 0 gives 32 taps and starting at 1 gives 31. The
        // parity decides the target, so first also decides which one comes first.
        for (int tap = first; tap < c_LastTaps * 4; tap++)
        {
            TapOn(tap % 2 == 0 ? egg : buy, tapsPerSecond);
        }

        Button.AnyClicked -= Count;
        Assert.Equal(0, shelves);
    }

    /// <summary>
    /// The same guard holds for a button that leads somewhere. The tap right after the settings
    /// close is held back, and tapping on must then press the button within two seconds.
    /// </summary>
    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    public void Whoever_taps_on_where_a_way_comes_up_is_held_back_once_and_then_gets_there(int tapsPerSecond)
    {
        const string way = "m_Bottom_MainTaskButton_Jump";
        EnterIslandAfter(static player => LateGame.PrepareIsland(player, 9));
        Hand.CloseForms();
        Hand.Wait(c_Rest);
        // The place is measured before the settings open, because the button isn't at rest there
        // while it returns.
        var place = Hand.ScreenPointOf(way);
        int clicks = 0;
        void Count(Button button) => clicks += button.Name == way ? 1 : 0;
        Button.AnyClicked += Count;
        Hand.Open(UIFormId.SettingForm);
        Hand.Wait(c_Rest);
        Hand.TapImmediately(place);
        GameEntry.UI.CloseUIForm(UIFormId.SettingForm);
        TapOn(place, tapsPerSecond);
        Assert.Equal(0, clicks);
        // The buttons around the map slide in first.
        for (int tap = 0; tap < tapsPerSecond * 2 && clicks == 0; tap++)
        {
            TapOn(place, tapsPerSecond);
        }

        Button.AnyClicked -= Count;
        Assert.Equal(1, clicks);
    }

    // Returns the places of an egg and of the button that buys it.
    private (System.Numerics.Vector2 Egg, System.Numerics.Vector2 Buy) OpenEggStall(int level = 5)
    {
        EnterIslandAfter(player => (player.Data.Level, player[CurrencyType.Gold]) = (level, c_Gold));
        GameEntry.UI.OpenUIForm(UIFormId.StoreForm);
        Hand.Tap("Petalpip Egg");
        Hand.WaitForNode("BtnExchangeBuy");
        Hand.Wait(c_Rest);
        var buy = Hand.ScreenPointOf("BtnExchangeBuy");
        GameEntry.UI.CloseUIForm(UIFormId.ItemInterfaceForm);
        Hand.Wait(c_Rest);
        return (Hand.ScreenPointOf("Petalpip Egg"), buy);
    }

    /// <summary>
    /// The time of the next tap is set before this one is made, so the tap's own duration is part
    /// of the pause: at 4 per second it returns 0.25 seconds after it began. Code after a call
    /// therefore runs one pause later, not right after the tap.
    /// </summary>
    private void TapOn(System.Numerics.Vector2 place, float tapsPerSecond)
    {
        double next = Clock.RealNow + 1.0 / tapsPerSecond;
        Hand.TapImmediately(place);
        Hand.WaitFor("the next tap", () => Clock.RealNow >= next);
    }

    [Fact]
    public void A_tap_right_after_Escape_counts()
    {
        EnterIsland();
        Hand.Open(UIFormId.OrderEntranceForm);
        Hand.Wait(1);
        Hand.Press(Key.Escape);
        Hand.WaitFor("the island", static () => !GameEntry.UI.HasUIForm(UIFormId.OrderEntranceForm));
        // Nothing is picked in the middle of the screen, so no mask is left there and a tap would
        // go through to the island.
        Assert.Null(Framework.Get<Pointers>().Pick(new System.Numerics.Vector2(Screen.Width, Screen.Height) / 2)?.Name);
    }

    /// <summary>
    /// The list opens below the point just clicked. Something still covers that point and would
    /// take a tap, but a drag from there has to scroll the list.
    /// </summary>
    [Fact]
    public void A_list_that_comes_up_under_a_click_can_be_drawn_at_once()
    {
        EnterIslandAfter(static player => player.Data.Level = 25);
        Hand.CloseForms();
        Hand.Open(UIFormId.OrderEntranceForm);
        Hand.Wait(1);
        // Beside it.
        Hand.Tap("0.5,0.4");
        var list = Hand.Open(UIFormId.DailyTaskForm).GetInChildren<ListView>()!;
        // The layout is brought up to date first, so that the pick below meets the new form where
        // it really lies.
        LayoutBox.Refresh(Roots.UI);
        Assert.Equal("SecondClick", Framework.Get<Pointers>().Pick(Input.MousePosition)?.Name);
        Hand.Drag(Input.MousePosition, Input.MousePosition + new System.Numerics.Vector2(0, 200), 0.2f);
        Assert.True(list.Offset > 0);
    }
}
