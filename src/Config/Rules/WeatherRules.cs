using System.Globalization;

namespace Vantry.Config;

/// <summary>Which weather can be called for.</summary>
public static class WeatherRules
{
    /// <summary>What a call brings by day or at night; none when that can't come now.</summary>
    /// <param name="now">Seconds since 1970.</param>
    public static DRWeather? Of(DRWeatherCall call, bool isNight, long now) =>
        (isNight ? call.NightWeather_Ref : call.DayWeather_Ref) is { } weather && IsInSeason(weather, now) ? weather : null;

    /// <summary>Some weather has its season; without both ends it has none.</summary>
    public static bool IsInSeason(DRWeather weather, long now) =>
        !weather.IfLimit || TimeOf(weather.EffectiveTime) <= now && now <= TimeOf(weather.FailureTime);

    private static long? TimeOf(string text) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeLocal, out var time) ? time.ToUnixTimeSeconds() : null;
}
