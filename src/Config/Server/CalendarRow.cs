namespace Vantry.Config;

/// <summary>What runs when, in weeks that begin again.</summary>
/// <param name="Begins">The Monday from which weeks are counted.</param>
[ServerFile("Calendar")]
public sealed record CalendarFile(string Begins, List<CalendarRun> Runs);

/// <param name="Rows">What it takes from the table or file of its name.</param>
public sealed record CalendarRun(int Week, GameFunctionType Kind, int Day, int Days, List<int> Rows);
