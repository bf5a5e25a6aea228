/*
 * Taps a button twice in quick succession and checks that the second tap does nothing to what the
 * first has brought: a new question, a price, an opened chest, a line of a story or another mode.
 * TapTwice does both taps at nearly the same point, whatever lies there by then. Most tests then
 * wait and tap once more, to show that the button works again and only the hasty tap was ignored.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Whoever double-clicks everything answers nothing and pays nothing that he hasn't seen.</summary>
public sealed class DoubleClicksTest : PlayTest
{
    /// <summary>
    /// These three are counted in frames. A plain second tap comes 12 frames after the first. With
    /// a late page it comes after 21 + 5 = 26, and the page opens 5 frames before it.
    /// </summary>
    private const int c_Pause = 12;
    private const int c_SlowAnswer = 21;
    private const int c_Impatience = 5;

    /// <summary>
    /// A hand doesn't hit the same point twice, so the second tap lands slightly beside the first.
    /// </summary>
    private static readonly System.Numerics.Vector2 s_Shake = new(3, -2);

    [Fact]
    public void The_second_click_neither_answers_nor_leaves_what_the_first_has_brought()
    {
        EnterIsland();
        int answers = 0;
        static void Ask(string question, Action yes) =>
            GameEntry.UI.OpenDialog(
                new DialogParams
                {
                    Mode = DialogButtons.CancelConfirm,
                    Title = question,
                    OnClickConfirm = _ => yes(),
                }
            );
        // The second question has the same button in the same place. If the second tap reached it,
        // answers would be 1 before anybody had read it.
        Ask("Sure?", () => Ask("Really?", () => answers++));
        TapTwice("BtnConfirm");
        Hand.WaitForNode("Really?");
        Assert.Equal(0, answers);
        Hand.Tap("BtnConfirm");
        Assert.Equal(1, answers);

        // A page that takes its time comes just before the second click. Its X is where the last one was.
        GameEntry.UI.OpenUIForm(UIFormId.ElfListForm);
        Hand.Tap("BtnClose");
        GameEntry.UI.OpenUIForm(UIFormId.MailForm);
        TapTwice("BtnClose", static () => GameEntry.UI.OpenUIForm(UIFormId.ElfListForm));
        Hand.Wait(1);
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.ElfListForm));
    }

    [Fact]
    public void The_second_click_doesnt_pay_the_next_price()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 30;
            var data = player.Get<TravelData>();
            var nobody = new CommonMap.RESOURCE();
            // Journeys, cards, gold and the parts of the first two rows are given, so that the
            // second level could be paid as well. Otherwise a second tap that went through would
            // fail unnoticed.
            data.Journeys = 99;
            data.Cards.AddRange(World.Tables.DTPostcard.DataList.Take(40).Select(static card => card.CardID));
            player[CurrencyType.Gold] = 50_000;
            player.Island.Items.Take(40).ToList().ForEach(player.Island.Remove);
            foreach (
                var part in World
                    .Tables.DTTravelLevel.DataList.Take(2)
                    .SelectMany(static row => World.Tables.DTRewardGroup[row.ConsumedItem].RewardList.SelectMany(static draw => draw))
            )
            {
                player.Give(part.ID, part.Num, nobody);
            }
        });
        GameEntry.UI.OpenUIForm(UIFormId.TravelLevelUpForm);
        TapTwice("m_BtnLevelUp");
        Hand.Wait(1);
        // Just one level was gained by both taps. The single tap after it reaches 3, so the means
        // for it were there all along.
        Assert.Equal(2, TravelMgr.Instance.Level);
        Hand.Tap("m_BtnLevelUp");
        Hand.WaitFor("the next level", static () => TravelMgr.Instance.Level == 3);
    }

    [Fact]
    public void The_second_click_doesnt_open_what_the_first_has_taken()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.GoalPlan);
            // Just enough points for the first chest, whose index 0 is then the only one among the
            // rewards taken.
            player[CurrencyType.GoalPlanPoints1] = World.Tables.DTGoalPlanType[1].ProgressReward[0].Num;
        });
        GameEntry.UI.OpenUIForm(UIFormId.GoalPlanTaskForm);
        TapTwice("Chest1");
        Hand.WaitFor("its content", static () => GoalPlanTaskMgr.Instance.GetGoalInfo(0)!.GetRewards is [0]);
        Hand.Wait(0.5f);
        // A chest that is already taken shows its content when tapped, so the second tap would
        // open this form. A later tap does.
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.CommonRewardPreviewShowForm));
        Hand.Wait(1);
        Hand.Tap("Chest1");
        Hand.WaitForNode("CommonRewardPreviewShowForm");
    }

    [Fact]
    public void The_second_click_reads_no_next_line_and_presses_no_button_that_says_something_else_by_now()
    {
        const int story = 270103;
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 1));
        GameEntry.UI.OpenUIForm(UIFormId.PlotStoryForm, new PlotStoryParams(PlotStoryMode.OnItsOwn, story));
        TapTwice("m_BtnContinue");
        Hand.Wait(1);
        Assert.NotNull(Hand.Find(Texts.Get(PlotStoryManager.GetPlotStoryDic(story)[0].Dialogue)));
        Hand.CloseForms();

        // Nor does it skip the next scene of the opening, which has three.
        GameEntry.UI.OpenUIForm(UIFormId.PlotStoryForm, new PlotStoryParams(PlotStoryMode.OnItsOwn, Story.Opening));
        // Three double taps pass the three scenes, one each. If both taps counted, the first two
        // pairs would make four and InSetPlot would be there already.
        TapTwice("m_BtnContinue");
        TapTwice("m_BtnContinue");
        Assert.Null(Hand.Find("InSetPlot"));
        TapTwice("m_BtnContinue");
        Hand.WaitForNode("InSetPlot");
        Hand.CloseForms();

        Hand.GoTo(Map.Cloudrow);
        Hand.Tap(Texts.Get("Function/Edit"));
        Hand.Tap(Texts.Get("UI/Furnish/Several"));
        Hand.WaitForNode(Texts.Get("UI/Furnish/Cancel"));
        // The first tap leaves the choice of several. After that the same button leaves the edit
        // mode, which the second tap must not do.
        TapTwice("BtnCancelEdit");
        Hand.Wait(1);
        Assert.Equal((true, false), (OperateMgr.Instance.EnabledEditMode, OperateMgr.Instance.EnabledMultiSelect));
    }

    [Fact]
    public void The_second_click_doesnt_undo_the_first()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        Hand.Open(UIFormId.IllustratedForm);
        // One tap on the figure opens its chain and the next one closes it, so a second tap that
        // counted would leave nothing to see.
        TapTwice("Spine");
        Hand.Wait(1);
        Hand.WaitForNode(nameof(IllustratedFormChainCell));
        // Later it is another one.
        Hand.Tap("Spine");
        Hand.Wait(0.5f);
        Assert.Null(Hand.Find(nameof(IllustratedFormChainCell)));
    }

    /// <summary>
    /// The second tap goes to a point and not to a named button, because the button may be gone or
    /// changed by then; so the place is read before the first tap. The wait of a second keeps the
    /// first tap from being taken for the second of an earlier one. If late is given, it runs
    /// between the two taps.
    /// </summary>
    private void TapTwice(string button, Action? late = null)
    {
        Hand.WaitForNode(button);
        Hand.Wait(1);
        var place = Hand.ScreenPointOf(button);
        Hand.TapAt(place);
        RunFrames(late == null ? c_Pause : c_SlowAnswer);
        late?.Invoke();
        RunFrames(late == null ? 0 : c_Impatience);
        Hand.TapImmediately(place + s_Shake);
    }
}
