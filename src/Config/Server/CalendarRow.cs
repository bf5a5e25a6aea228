namespace Vantry.Config;

/// <summary>When events run. The weeks repeat after the last one.</summary>
/// <param name="Begins">The Monday from which weeks are counted.</param>
[ServerFile("Calendar")]
public sealed record CalendarFile(string Begins, List<CalendarRun> Runs);

/// <param name="Rows">The ids of its rows in the event's table or file.</param>
public sealed record CalendarRun(int Week, [Names("FunctionUnlock", "{0:D}")] GameFunctionType Kind, int Day, int Days, List<int> Rows);
