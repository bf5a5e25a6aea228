using System.Globalization;

namespace Vantry.Config;

/// <summary>Which weather a player can call.</summary>
public static class WeatherRules
{
    /// <summary>For how many hours a weather stays.</summary>
    public const int WeatherHours = 6;

    /// <summary>The hours of the game's own day.</summary>
    public const int GameHours = 24;

    /// <summary>Whether it is day at an hour of the game's time.</summary>
    public static bool IsDay(DRGlobalConstant constants, int hours) =>
        constants.DayTime is [var from, var to] && hours % GameHours >= from && hours % GameHours <= to;

    /// <summary>For how many hours a called weather stays. It also ends with the day or the night.</summary>
    /// <param name="first">The hour with which it begins.</param>
    public static int HoursOfCall(DRGlobalConstant constants, int first)
    {
        int hours = 1;
        while (hours < WeatherHours && IsDay(constants, first + hours) == IsDay(constants, first))
        {
            hours++;
        }

        return hours;
    }

    /// <summary>The weather that a call brings by day or at night; null if it isn't possible now.</summary>
    /// <param name="now">The current time in Unix time.</param>
    public static DRWeather? CalledWeather(DRWeatherCall call, bool isNight, long now) =>
        (isNight ? call.NightWeather_Ref : call.DayWeather_Ref) is { } weather && IsInSeason(weather, now) ? weather : null;

    /// <summary>Whether the time is in the weather's season. Weather with a season that can't be read never comes.</summary>
    public static bool IsInSeason(DRWeather weather, long now) =>
        !weather.IfLimit || TimeOf(weather.EffectiveTime) <= now && now <= TimeOf(weather.FailureTime);

    private static long? TimeOf(string text) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal, out var time)
            ? (long)(WallClock.ToUtc(time) - DateTime.UnixEpoch).TotalSeconds
            : null;
}
