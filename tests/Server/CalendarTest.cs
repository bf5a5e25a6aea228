using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

public sealed class CalendarTest
{
    private const int c_DaysPerWeek = 7;

    /// <summary>Players couldn't find an event without an entry in the list of events, and a banner for an event that isn't on would lead nowhere.</summary>
    [Fact]
    public void Every_event_has_its_booth_and_is_on_in_the_week_of_its_banner()
    {
        World.Load(ContentFolder.Path);
        var tables = World.Tables;
        var runs = World.Rows<CalendarFile>()[0].Runs;
        Assert.DoesNotContain(
            runs.Select(static run => run.Kind).Distinct(),
            kind =>
                tables.DTFunctionUnlock[kind].EntranceId == GameFunctionType.RegularActivity && tables.DTActivity.GetOrDefault(kind) == null
        );
        Assert.DoesNotContain(
            World.Rows<BoardRow>().SelectMany(board => board.Banners.Select(banner => (Week: board.ID, Kind: KindOf(banner)))),
            banner =>
                !runs.Exists(run =>
                    run.Kind == banner.Kind && run.Week <= banner.Week && banner.Week <= run.Week + (run.Day + run.Days - 2) / c_DaysPerWeek
                )
        );

        GameFunctionType KindOf(BoardBanner banner) => (GameFunctionType)tables.DTChannelList[banner.Channel].UnlockCondition!.C;
    }
}
