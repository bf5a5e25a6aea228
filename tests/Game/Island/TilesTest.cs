/*
 * Checks that a scrolling list of 200 entries holds tiles only for the rows in sight, by counting
 * open tiles against those open before it was added.
 */
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class TilesTest : PlayTest
{
    [Fact]
    public void A_long_list_opens_only_the_tiles_in_sight_and_a_tap_tells_what_they_are()
    {
        EnterIsland();
        Hand.Wait(2);
        int before = OpenTiles;
        var list = GameEntry
            .UI.GetUIGroup(UIGroupId.Default)
            .Node.Add(new CommonEntityUIItemGridAdapter().Sized(600, 400).AtAnchor(0.5f, 0.5f));
        LayoutBox.Refresh(Roots.UI);
        list.SetItems(
            Enumerable
                .Range(0, 200)
                .Select(static i => new CommonEntityUIItemParams
                {
                    ConfigId = 1 + i % 3,
                    EntityNum = i + 1,
                    IsClickable = true,
                })
        );
        Hand.Wait(0.5f);
        Assert.InRange(OpenTiles - before, 12, 16);
        list.ScrollToRow(196, 0, 0);
        Hand.Wait(0.5f);
        Assert.InRange(OpenTiles - before, 4, 16);

        // The label is i + 1, so "197" is entry 196. Its ConfigId is 1 + 196 % 3 = 2, which the
        // form calls Wood.
        Hand.Tap("197");
        Assert.Equal("Wood", ((Window)Hand.WaitForNode("ItemAccessForm/Window")).Title);
        list.ActiveSelf = false;
        Assert.Equal(before + 1, OpenTiles);
    }

    private static int OpenTiles => GameEntry.UISubView.All.Count(static view => view is CommonEntityUIItem);
}
