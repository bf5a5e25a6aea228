/*
 * Plays a finger that keeps tapping while forms close and open under it, and checks which of its
 * taps count. Tests about paying find a button's point, tap there as the priced form comes up, go
 * on at a steady pace through TapOn, then rest for c_Rest and tap once more. That last tap must
 * count, which shows that the button worked and only the haste kept the others from paying. The
 * remaining tests check that free actions right after a form closes or opens aren't held up.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Whoever closes something goes on at once, also where it was, but pays for nothing by that.</summary>
public sealed class QuickHandTest : PlayTest
{
    private const float c_Rest = 1;
    /// <summary>
    /// Counts only taps after which the story is closed, so at 2 taps a second the button is tried
    /// for about 4 seconds.
    /// </summary>
    private const int c_LastTaps = 8;
    private const int c_Taps = 6;

    /// <summary>
    /// Makes ItemInterfaceForm show BtnExchangeBuy. Without it the form gets the gallery's sample,
    /// and there the test looks for BtnSell.
    /// </summary>
    private static readonly ItemInterfaceFormParam s_Ware = new(
        210104,
        ItemInterfaceFormParam.Buys,
        CurrencyConfigId: 1,
        ExchangeBuyUnitPrice: 12,
        MaxExchangeBuyNum: 8
    );

    protected override bool HasSamples { get; set; }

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
        // Taken once, while the button is there. Later taps go to the same point, whatever lies
        // there by then.
        var price = Hand.ScreenPointOf("BtnUnlock");
        Hand.TapAt(price);
        Hand.WaitForNode("PlotStoryForm");
        // While the story is open or loading, "last" stands still, so a story of any length is
        // tapped through. A plot beyond 102 ends the loop early, as a tap has then paid for the
        // next part.
        for (int last = 0; last < c_LastTaps && plot.CurPlotID <= 102; last += IsTelling() ? 0 : 1)
        {
            Tap();
        }

        // The first tap paid for 101 and led to 102. The row of taps must not have led any
        // further.
        Assert.Equal(102, plot.CurPlotID);
        Hand.Wait(c_Rest);
        Tap();
        Hand.WaitForNode("PlotStoryForm");

        static bool IsTelling() => GameEntry.UI.IsOpenOrLoading(UIFormId.PlotStoryForm);

        void Tap() => TapOn(price, tapsPerSecond);
    }

    [Fact]
    public void What_costs_something_and_comes_up_below_a_tapping_finger_takes_only_a_tap_after_a_rest()
    {
        HasSamples = true;
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.BagExpansionItem]) = (30, 100));
        int clicks = 0;
        string priced = "";
        // Reads "priced" at the time of the click, so one handler serves all rounds of the loop.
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
                ]
        )
        {
            // This first opening only serves to learn where the button will be.
            Open();
            Hand.Wait(c_Rest);
            var place = Hand.ScreenPointOf(button);
            Hand.CloseForms();
            priced = button;
            clicks = 0;
            // Taps the empty place before the form is back, so that the finger is already busy
            // when the button comes up below it.
            Hand.TapImmediately(place);
            Open();
            for (int tap = 0; tap < c_Taps; tap++)
            {
                TapOn(place, 2);
            }

            // The form is part of the tuple so that a failure tells which one took a click.
            Assert.Equal((form, 0), (form, clicks));
            Hand.Wait(c_Rest);
            Hand.TapImmediately(place);
            Assert.Equal((form, 1), (form, clicks));
            Hand.CloseForms();

            void Open()
            {
                GameEntry.UI.OpenUIForm(form, with ?? Vantry.Workbench.Gallery.SampleFor(form));
                Hand.WaitForNode(button);
            }
        }

        // The event is static, so a handler left on it would go on counting in later tests.
        Button.AnyClicked -= Count;
    }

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
        // Half the height away from the button's point lies its edge. From there, 12 inwards and
        // 10 outwards give two points 22 apart, and only the first is on the button.
        var edge = Screen.ToUI(Hand.ScreenPointOf("BtnExchangeBuy")) - new System.Numerics.Vector2(0, button.Rect.Height / 2);
        var inside = Screen.FromUI(edge + new System.Numerics.Vector2(0, 12));
        var beside = Screen.FromUI(edge - new System.Numerics.Vector2(0, 10));
        Hand.CloseForms();
        Hand.TapImmediately(beside);
        GameEntry.UI.OpenUIForm(UIFormId.ItemInterfaceForm, s_Ware);
        Hand.WaitForNode("BtnExchangeBuy");
        // Taps 0, 2 and 4 hit the button, and 1, 3 and 5 land beside it. The three hits must not
        // count, though no two taps in a row share a point.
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

    private void TapOn(System.Numerics.Vector2 place, int tapsPerSecond)
    {
        // Set before the tap, so the time the tap takes is part of the interval: at 4 taps a
        // second the next one comes 0.25 seconds after this one began, by the real clock.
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
        // Picking nothing in the middle of the screen means that nothing is left there to swallow
        // the next tap.
        Assert.Null(Framework.Get<Pointers>().Pick(new System.Numerics.Vector2(Screen.Width, Screen.Height) / 2)?.Name);
    }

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
        // Lays out the new form now, as Pick and the drag below go by where things are, and no
        // wait comes before them.
        LayoutBox.Refresh(Roots.UI);
        Assert.Equal("SecondClick", Framework.Get<Pointers>().Pick(Input.MousePosition)?.Name);
        // Starts where the click just was, without a rest. The list has to follow, or its offset
        // stays 0.
        Hand.Drag(Input.MousePosition, Input.MousePosition + new System.Numerics.Vector2(0, 200), 0.2f);
        Assert.True(list.Offset > 0);
    }
}
