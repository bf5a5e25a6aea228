/*
 * Shows short messages over various forms and window sizes and checks by their boxes that they
 * cover nothing that has to be read or tapped. Toasts yields the messages now on screen, BoxOf
 * turns a node into a rectangle, and FindCovered compares those of a form with those of the
 * messages. Both sides must be measured while a message is up, so the waits between showing and
 * checking matter. Tests that go through several sizes wait until the old messages are gone before
 * the next round.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Short messages belong to what is open, and leave it legible.</summary>
public sealed class TipsTest : PlayTest
{
    private const string c_Reason = "Not enough diamonds";
    private const string c_LongReason =
        "There are more of them in the shop, behind the counter, on the second shelf from above, beside the eggs.";

    [Theory]
    [InlineData(UIFormId.DialogForm)]
    [InlineData(UIFormId.BackpackForm)]
    [InlineData(UIFormId.StoreForm)]
    [InlineData(UIFormId.UnlimitPackForm)]
    [InlineData(UIFormId.SettingForm)]
    [InlineData(UIFormId.NoviceSevenDaySignInForm)]
    [InlineData(UIFormId.CommonExpansionSucceededForm)]
    [InlineData(UIFormId.RewardInfoForm)]
    public void Messages_cover_neither_titles_nor_buttons(UIFormId opened)
    {
        HasSamples = true;
        EnterIsland();
        foreach (var (width, height) in ((int, int)[])[(720, 1280), (1280, 720), (1080, 2340)])
        {
            Screen.Resize(width, height);
            // One was there before, and one comes from the form itself.
            TipsForm.ShowMessage(c_Reason);
            var form = Hand.Open(opened);
            Hand.Wait(1);
            // FindCovered also fails without a message, so one must still be there after this
            // wait.
            Assert.Empty(FindCovered(form));
            // The second check is about a message that comes when the form already stands, so the
            // earlier ones have to be gone.
            Hand.WaitFor("its end", static () => Hand.Find("Toast") == null);
            TipsForm.ShowMessage(c_Reason);
            Hand.Wait(0.5f);
            Assert.Empty(FindCovered(form));
            Hand.CloseForms();
            Hand.WaitFor("its end", static () => Hand.Find("Toast") == null);
        }
    }

    [Theory]
    [InlineData(UIFormId.WarehouseForm)]
    [InlineData(UIFormId.RestaurantForm)]
    public void Messages_leave_the_tabs_and_buttons_of_a_house_free(UIFormId house)
    {
        EnterIslandAfter(static player => Vantry.Workbench.LateGame.PrepareStreet(player, 1));
        Hand.GoTo(Map.Cloudrow);
        Hand.CloseForms();
        FormOpeners.Open(house, null, static (form, data) => GameEntry.UI.OpenUIForm(form, data));
        var form = Hand.WaitForNode($"{house}");
        Hand.Wait(1);
        TipsForm.ShowMessage(c_Reason);
        Hand.Wait(0.5f);
        Assert.Empty(FindCovered(form));
    }

    [Fact]
    public void Several_long_messages_leave_a_question_legible()
    {
        EnterIsland();
        var form = Hand.Open(UIFormId.DialogForm);
        TipsForm.ShowMessage(c_LongReason);
        TipsForm.ShowMessage(c_Reason);
        TipsForm.ShowMessage(c_LongReason + c_Reason);
        Hand.Wait(1);
        // All three must be up at once, or the check for overlaps would compare too few.
        Assert.Equal(3, Toasts.Count());
        Assert.Empty(FindCovered(form));
        var places = Toasts.Select(BoxOf).ToList();
        // The comparison with "place" keeps a message from being found to overlap itself.
        Assert.DoesNotContain(places, place => places.Exists(other => other != place && other.IntersectsWith(place)));
        // Top is the lower edge here, as y points up. With a UI 1280 high and a message of 80, it
        // may lie from -640 to 560, which keeps the whole message on the screen.
        Assert.All(places, static place => Assert.InRange(place.Top, -Screen.UISize.Y / 2, Screen.UISize.Y / 2 - place.Height));
    }

    [Theory]
    [InlineData(null)]
    [InlineData(UIFormId.DialogForm)]
    [InlineData(UIFormId.StoreForm)]
    [InlineData(UIFormId.SettingForm)]
    public void Messages_leave_the_card_of_gains_free(UIFormId? below)
    {
        EnterIsland();
        foreach (var (width, height) in ((int, int)[])[(540, 960), (1280, 720), (1080, 2340)])
        {
            Screen.Resize(width, height);
            // Null stands for the island without a page, so the card comes up alone.
            if (below is { } page)
            {
                Hand.Open(page);
            }

            TipsForm.ShowMessage(c_LongReason);
            TipsForm.ShowMessage(c_Reason);
            // It comes while they are there, and another one while it is.
            GameEntry.UI.OpenUIForm(
                UIFormId.RewardInfoForm,
                new ParamReward([new CommonRewardInfo((int)CurrencyType.Gold, 5), new CommonRewardInfo((int)CurrencyType.Diamond, 5)])
            );
            var card = Hand.WaitForNode("RewardInfoForm/Reward/Card");
            Hand.Wait(0.6f);
            AssertFree();
            TipsForm.ShowMessage(c_LongReason + c_Reason);
            Hand.Wait(0.6f);
            // The first two must not have given way to the third, so that all of them are checked
            // against the card.
            Assert.Equal(3, Toasts.Count());
            AssertFree();
            Hand.CloseForms();
            // A message left over would spoil the count of three in the next size.
            Hand.WaitFor("their end", static () => Hand.Find("Toast") == null);

            void AssertFree()
            {
                // Takes two opposite corners to the screen, so the box has the size the card
                // really has there, and not just its own width and height.
                var from = card.ToWorld(-card.Pivot * card.Size);
                var to = card.ToWorld((System.Numerics.Vector2.One - card.Pivot) * card.Size);
                var box = new SKRect(from.X, from.Y, to.X, to.Y);
                Assert.DoesNotContain(Toasts, toast => BoxOf(toast).IntersectsWith(box));
            }
        }
    }

    [Fact]
    public void A_question_that_pauses_the_game_is_legible_too()
    {
        EnterIsland();
        // Shown before the question, so it has to make room for a dialog that comes later and
        // pauses the game.
        TipsForm.ShowMessage(c_Reason);
        Hand.Wait(0.5f);
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Title = "Wait",
                Message = string.Join('\n', Enumerable.Repeat("Why?", 12)),
                PauseGame = true,
            }
        );
        var form = Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        Assert.Empty(FindCovered(form));
        Hand.Tap("BtnConfirm");
        Hand.Wait(1);
    }

    /// <summary>
    /// Evaluated anew at each use, so it follows messages that come and go. Inactive ones are left
    /// out.
    /// </summary>
    private static IEnumerable<UINode> Toasts =>
        GameEntry.UI.GetUIGroup(UIGroupId.Tips).Node.Children.OfType<TipInstance>().Where(static toast => toast.ActiveSelf);

    private static List<string> FindCovered(UINode form)
    {
        List<Button> buttons = [];
        form.GetAllInChildren(buttons);
        List<Text> texts = [];
        form.GetAllInChildren(texts);
        // Measured once, before the nodes of the form are gone through. Without any message an
        // empty result would mean nothing, hence the assertion.
        var toasts = Toasts.Select(BoxOf).ToList();
        Assert.NotEmpty(toasts);
        // Returns the paths of covered nodes, so a failure names them. Buttons as high as the
        // screen are left out, since a message can't avoid them, and so is what lies in a
        // ScrollView. Of the texts only titles, the message of a dialog and those on a ribbon
        // count.
        return
        [
            .. buttons
                .Cast<UINode>()
                // The scene above the sheet of a page has room for them.
                .Where(static button => button.Parent?.Name != "m_Markets" && button.Height < Screen.UISize.Y)
                .Concat(
                    texts.Where(static text =>
                        text.Name.Contains("Title") || text.Name == "m_MessageText" || text.Parent?.Name == "m_Ribbon"
                    )
                )
                .Where(node => node.GetInParent<ScrollView>() == null && toasts.Exists(BoxOf(node).IntersectsWith))
                .Select(static node => node.FullPath),
        ];
    }

    // On the screen, with y pointing up.
    private static SKRect BoxOf(UINode node)
    {
        // The corner with the smallest x and y: a node of 200 by 100 with its pivot in the middle
        // starts at (-100, -50) from it. Top is therefore the lower edge and Bottom the upper one,
        // which is the same for all boxes and so doesn't disturb IntersectsWith.
        var from = node.ToWorld(-node.Pivot * node.Size);
        return SKRect.Create(from.X, from.Y, node.Width, node.Height);
    }
}
