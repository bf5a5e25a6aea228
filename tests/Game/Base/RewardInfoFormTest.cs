/*
 * Opens the card of gains in three window sizes and checks its number of rows and that its outer
 * gains can be tapped. Each round opens the form afresh and closes everything again.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class RewardInfoFormTest : PlayTest
{
    [Fact]
    public void Many_gains_lie_in_one_row_if_the_window_is_wide_and_all_answer_to_a_tap()
    {
        EnterIsland();
        int[] gains = [1, 2, 3, 7, 13, 210101, 210102, 210103];
        foreach (var (width, height, rows) in ((int, int, int)[])[(1600, 900, 1), (1280, 720, 1), (720, 1280, 2)])
        {
            Screen.Resize(width, height);
            // The first and the last gain are the likeliest to end up outside the reach of a tap.
            foreach (var outermost in (Index[])[0, ^1])
            {
                GameEntry.UI.OpenUIForm(
                    UIFormId.RewardInfoForm,
                    new ParamReward([.. gains.Select(static id => new CommonRewardInfo(id, 1))])
                );
                var list = Hand.WaitForNode("RewardInfoForm").GetInChildren<GridBox>()!;
                Hand.Wait(2);
                // Gains in one row share their Y, so the different values of Y are the rows.
                Assert.Equal(rows, list.Children.DistinctBy(static gain => gain.LocalPosition.Y).Count());
                Hand.TapAt(Hand.ScreenPointOf((UINode)list.Children[outermost]));
                Hand.WaitForNode("ItemAccessForm");
                Hand.CloseForms();
                Hand.Wait(0.5f);
            }
        }

        Assert.Empty(Errors);
    }
}
