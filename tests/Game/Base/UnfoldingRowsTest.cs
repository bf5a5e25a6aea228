/*
 * Opens two forms with long lists, scrolls each list to its end, unfolds the last row there and
 * checks that the list has followed to its new end. The server data is filled before the player
 * enters, so the rows exist when the form opens. The layout is refreshed by hand before MaxOffset
 * is read, since it depends on the rows' current sizes.
 */
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>What is unfolded at the lower edge of a list is seen.</summary>
public sealed class UnfoldingRowsTest : PlayTest
{
    private const int c_Level = 40;
    private const int c_Journeys = 9;

    [Fact]
    public void The_last_journey_of_the_diary_unfolds_in_sight()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = c_Level;
            for (int i = 0; i < c_Journeys; i++)
            {
                player
                    .Get<Vantry.Server.TravelData>()
                    .Past.Add(
                        new USER_TRAVEL_LOG_INFO
                        {
                            DestinationId = World.Tables.DTTravelDestination.DataList[0].ID,
                            StartAt = i,
                            ElfConfigIds = { 100501 },
                            RewardIds = { ThingId.Rope },
                        }
                    );
            }
        });
        GameEntry.UI.OpenUIForm(UIFormId.TravelLogForm);
        var last = Hand.WaitForNode($"Journey{c_Journeys - 1}");
        var list = last.GetInParent<ScrollView>()!;
        Hand.Wait(1);
        LayoutBox.Refresh(Roots.UI);
        list.Offset = list.MaxOffset;
        // The end while the row is still folded, kept because MaxOffset grows once it unfolds.
        float folded = list.MaxOffset;
        Hand.Tap($"Journey{c_Journeys - 1}");
        Hand.Wait(0.5f);
        LayoutBox.Refresh(Roots.UI);
        // This fails both when the row adds less than 100 and when the list stays where it was.
        Assert.InRange(list.Offset, folded + 100, list.MaxOffset);
        Assert.Equal(list.MaxOffset, list.Offset, 1f);
    }

    [Fact]
    public void The_last_chapter_unfolds_in_sight()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = c_Level;
            player.Get<Vantry.Server.StoryData>().UnlockedId = World.Tables.DTMainPlot.DataList.Max(static row => row.ID);
        });
        GameEntry.UI.OpenUIForm(UIFormId.MainPlotReviewForm);
        var form = Hand.WaitForNode("MainPlotReviewForm");
        Hand.Wait(1);
        var list = form.GetInChildren<ScrollView>()!;
        LayoutBox.Refresh(Roots.UI);
        list.Offset = list.MaxOffset;
        float folded = list.MaxOffset;
        List<TextButton> chapters = [];
        list.GetAllInChildren(chapters);
        Hand.TryTap(chapters[^1]);
        Hand.Wait(1);
        LayoutBox.Refresh(Roots.UI);
        // Without this check the next one would also pass if nothing had unfolded, as the list
        // already stood at its end.
        Assert.InRange(list.MaxOffset, folded + 1, float.MaxValue);
        Assert.Equal(list.MaxOffset, list.Offset, 1f);
    }
}
