using System.Collections.Concurrent;

namespace Vantry.Server;

/// <summary>One time that something goes on, by the clock of this machine.</summary>
/// <param name="Rows">What it takes from the table or file of its name.</param>
internal sealed record Run(int Start, int End, IReadOnlyList<int> Rows)
{
    /// <summary>The end of what goes on for ever.</summary>
    public const int Never = int.MaxValue;

    public bool IsOn => Start <= World.Now && World.Now < End;
    public int Row => Rows.FirstOrDefault();
}

/// <summary>What runs when: weeks that begin again after the last.</summary>
internal static class Calendar
{
    private const int c_Weeks = 8, c_DaysOfWeek = 7;

    private static CalendarFile File => World.Rows<CalendarFile>()[0];

    // Everybody's requests ask for them all.
    private static readonly ConcurrentDictionary<GameFunctionType, (int From, int Until, Run[] Runs)> s_Known = [];

    /// <summary>The run that goes on, or else the next one; none for what never comes.</summary>
    public static Run? Of(GameFunctionType kind) => AllOf(kind).FirstOrDefault();

    /// <summary>Everything of a kind that goes on, and what comes next.</summary>
    public static IReadOnlyList<Run> AllOf(GameFunctionType kind)
    {
        int now = World.Now;
        if (!s_Known.TryGetValue(kind, out var known) || now < known.From || known.Until <= now)
        {
            Run[] coming = [.. Coming(File.Runs.Where(run => run.Kind == kind).Select(static run => (run.Week, run.Day, run.Days, run.Rows)))];
            Run[] runs = [.. coming.TakeWhile(static run => run.IsOn), .. coming.SkipWhile(static run => run.IsOn).Take(1)];
            s_Known[kind] = known = (now, runs.Select(static run => run.IsOn ? run.End : run.Start).DefaultIfEmpty(int.MaxValue).Min(), runs);
        }
        return known.Runs;
    }

    /// <summary>The same for whatever counts its weeks and days itself.</summary>
    /// <param name="runs">Day 1 is a Monday.</param>
    public static Run? Next(IEnumerable<(int Week, int Day, int Days, List<int> Rows)> runs) => Coming(runs).FirstOrDefault();

    private static IEnumerable<Run> Coming(IEnumerable<(int Week, int Day, int Days, List<int> Rows)> runs)
    {
        int first = (DateTime.Parse(File.Begins, CultureInfo.InvariantCulture) - DateTime.UnixEpoch).Days, length = c_Weeks * c_DaysOfWeek;
        int round = (Tasks.Today - first) / length - 1;
        return from run in runs
            from begin in Enumerable.Range(round, 3).Select(each => first + each * length + (run.Week - 1) * c_DaysOfWeek + run.Day - 1)
            let time = new Run(Tasks.StartOf(begin), Tasks.StartOf(begin + run.Days), run.Rows)
            where time.End > World.Now
            orderby time.Start
            select time;
    }
}
