using System.Collections.Concurrent;

namespace Vantry.Server;

/// <summary>One period in which an event runs, by the clock of this machine.</summary>
/// <param name="RowIds">The ids of its rows in the event's table or file.</param>
internal sealed record Run(int Start, int End, IReadOnlyList<int> RowIds)
{
    /// <summary>The end of a run that never ends.</summary>
    public const int Never = int.MaxValue;

    // The time between the midnights of the first and the last time zone in which a day begins.
    private const int c_TimeZoneSpan = 26 * World.Hour;

    /// <summary>Whether it begins at this machine's midnight, which changes with its time zone.</summary>
    public bool IsLocal { get; init; }

    public bool IsOn => Start <= World.Now && World.Now < End;
    public int RowId => RowIds.FirstOrDefault();

    /// <summary>Whether it is the run that began then.</summary>
    public bool HasStart(int start) => start == Start || IsLocal && IsSameStart(start, Start);

    /// <summary>Whether two times may be the same midnight in different time zones. Runs of one kind begin days apart.</summary>
    public static bool IsSameStart(int start, int other) => Math.Abs((long)start - other) <= c_TimeZoneSpan;
}

/// <summary>When each event runs. The calendar's weeks repeat after the last one.</summary>
internal static class Calendar
{
    private const int c_Weeks = 8;
    private const int c_DaysPerWeek = 7;

    private static CalendarFile Settings => World.Rows<CalendarFile>()[0];

    // Kept until the next run begins or ends, because nearly every request asks for it.
    private static readonly ConcurrentDictionary<GameFunctionType, (int From, int Until, Run[] Runs)> s_KnownRuns = [];

    /// <summary>The current run of an event, or else the next one; null if there is none.</summary>
    public static Run? RunOf(GameFunctionType kind) => RunsOf(kind).FirstOrDefault();

    /// <summary>All current runs of an event, and the next one.</summary>
    public static IReadOnlyList<Run> RunsOf(GameFunctionType kind)
    {
        int now = World.Now;
        if (!s_KnownRuns.TryGetValue(kind, out var known) || now < known.From || known.Until <= now)
        {
            Run[] coming =
            [
                .. Coming(Settings.Runs.Where(run => run.Kind == kind).Select(static run => (run.Week, run.Day, run.Days, run.Rows))),
            ];
            Run[] runs = [.. coming.TakeWhile(static run => run.IsOn), .. coming.SkipWhile(static run => run.IsOn).Take(1)];
            int until = runs.Select(static run => run.IsOn ? run.End : run.Start).DefaultIfEmpty(int.MaxValue).Min();
            known = (now, until, runs);
            s_KnownRuns[kind] = known;
        }

        return known.Runs;
    }

    /// <summary>The current or next run of an event whose times aren't in the calendar's file.</summary>
    /// <param name="runs">When it runs. Day 1 is a Monday.</param>
    public static Run? Next(IEnumerable<(int Week, int Day, int Days, List<int> Rows)> runs) => Coming(runs).FirstOrDefault();

    private static IEnumerable<Run> Coming(IEnumerable<(int Week, int Day, int Days, List<int> Rows)> runs)
    {
        int firstDay = (DateTime.Parse(Settings.Begins, CultureInfo.InvariantCulture) - DateTime.UnixEpoch).Days;
        int daysPerRound = c_Weeks * c_DaysPerWeek;
        int lastRound = (World.Today - firstDay) / daysPerRound - 1;
        return from run in runs
            let dayInRound = (run.Week - 1) * c_DaysPerWeek + run.Day - 1
            from round in Enumerable.Range(lastRound, 3)
            let begin = firstDay + round * daysPerRound + dayInRound
            let time = new Run(World.StartOf(begin), World.StartOf(begin + run.Days), run.Rows) { IsLocal = true }
            where time.End > World.Now
            orderby time.Start
            select time;
    }
}
