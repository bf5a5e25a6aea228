using GameExpand;
using User;

namespace Vantry.Server;

/// <summary>The time of day on the islands, and their weather.</summary>
internal sealed class Sky : Feature
{
    public Sky()
    {
        Tells<C_INIT_GAME_TIME, S_INIT_GAME_TIME>(static (player, _) => GameTime(player));
        Tells<C_GET_WEATHER_INFO, S_GET_WEATHER_INFO>(static (player, _) => Weather(player));
    }

    internal static int SkySeconds => WeatherRules.SkyHours * HourLength;

    private static int HourLength => World.Hour / World.Tables.DTGlobalConstant.Data.TimeRatio;

    // Hours in the game's time. New players begin in the morning, and a clock that was set back doesn't lead to an earlier time.
    internal static int HoursOf(Player player) => HoursOf(player, World.Now);

    private static int HoursOf(Player player, int time) =>
        World.Tables.DTGlobalConstant.Data.TimeInitial + Math.Max(0, time - BeginningOf(player)) / HourLength;

    internal static int TimeOf(Player player, int hours) =>
        BeginningOf(player) + (hours - World.Tables.DTGlobalConstant.Data.TimeInitial) * HourLength;

    private static int BeginningOf(Player player) => World.Past(player.Data.RegisteredAt);

    internal static bool IsDay(int hours) => WeatherRules.IsDay(World.Tables.DTGlobalConstant.Data, hours);

    // The client counts on from the beginning of the hour, so that its hours change with those of the server.
    private static S_INIT_GAME_TIME GameTime(Player player) =>
        new() { GameTime = HoursOf(player) % WeatherRules.GameHours, SystemTime = World.Past(TimeOf(player, HoursOf(player))) };

    /// <summary>
    /// The weather now. If the player hasn't called any, it is the same for all players at the same hour. It changes every six hours, with others by night.
    /// </summary>
    internal static DRWeather? SkyOf(Player player) => SkyAt(player, World.Now);

    /// <summary>The weather at another time.</summary>
    internal static DRWeather? SkyAt(Player player, int time)
    {
        if (WeatherCalls.SkyAt(player, time) is { } called)
        {
            return called;
        }

        int hours = HoursOf(player, time);
        bool isDay = IsDay(hours);
        var skies = World.Tables.DTWeather.DataList.FindAll(row => row.DayNight == isDay && row.UnlockLevel <= player.Data.Level);
        int place = new Random(hours / WeatherRules.SkyHours).Next(Math.Max(1, skies.Sum(static row => row.Probability)));
        return skies.Find(row => (place -= row.Probability) < 0);
    }

    internal static S_GET_WEATHER_INFO Weather(Player player)
    {
        int next = TimeOf(player, (HoursOf(player) / WeatherRules.SkyHours + 1) * WeatherRules.SkyHours);
        var called = WeatherCalls.Of(player);
        int change = called.Start > World.Now ? called.Start : called.End;
        return new S_GET_WEATHER_INFO
        {
            WeatherID = SkyOf(player)?.ID ?? 0, WeatherNextRefreshTime = change > World.Now && (change < next || called.Start <= World.Now) ? change : next,
            NextWeatherID = called.End > World.Now ? called.WeatherId : 0, NextWeatherStartTime = called.Start, NextWeatherEndTime = called.End
        };
    }
}
