namespace Vantry.Config;

public sealed partial class DRMiniGameHouse
{
    /// <summary>Whether the game is open on a day. The table counts days backwards: Sunday is 1, Saturday 2, and Monday 7.</summary>
    public bool IsOpenOn(DateTime day) => OpenDate.Contains(day.DayOfWeek == DayOfWeek.Sunday ? 1 : 8 - (int)day.DayOfWeek);
}
