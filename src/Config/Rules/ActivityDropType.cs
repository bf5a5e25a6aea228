namespace Vantry.Config;

/// <summary>The activities whose items drop on the map. Each one declares with <c>AddActivityDrop</c> where its items fly.</summary>
public enum ActivityDropType
{
    None = -1,
    WeekRoutine_BackPack,
    MainPlot,
}
