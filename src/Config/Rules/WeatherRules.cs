using System.Globalization;

namespace Vantry.Config;

/// <summary>Which weather a player can call.</summary>
public static class WeatherRules
{
    /// <summary>The weather that a call brings by day or at night; null if it isn't possible now.</summary>
    /// <param name="now">The current time in Unix time.</param>
    public static DRWeather? Of(DRWeatherCall call, bool isNight, long now) =>
        (isNight ? call.NightWeather_Ref : call.DayWeather_Ref) is { } weather && IsInSeason(weather, now) ? weather : null;

    /// <summary>Whether the time is in the weather's season. Weather with a season that can't be read never comes.</summary>
    public static bool IsInSeason(DRWeather weather, long now) =>
        !weather.IfLimit || TimeOf(weather.EffectiveTime) <= now && now <= TimeOf(weather.FailureTime);

    private static long? TimeOf(string text) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeLocal, out var time) ? time.ToUnixTimeSeconds() : null;
}
