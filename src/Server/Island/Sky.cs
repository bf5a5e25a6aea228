using GameExpand;
using User;

namespace Vantry.Server;

/// <summary>The time of day on the islands, and their weather.</summary>
internal sealed class Sky : Feature
{
    public Sky()
    {
        OnQuery<C_INIT_GAME_TIME, S_INIT_GAME_TIME>(static (player, _) => GameTime(player));
        OnQuery<C_GET_WEATHER_INFO, S_GET_WEATHER_INFO>(static (player, _) => WeatherInfo(player));
    }

    internal static int WeatherSeconds => WeatherRules.WeatherHours * HourLength;

    private static int HourLength => World.Hour / World.Tables.DTGlobalConstant.Data.TimeRatio;

    // Hours in the game's time. New players begin in the morning, and a clock that was set back doesn't lead to an earlier time.
    internal static int GameHoursOf(Player player) => GameHoursOf(player, World.Now);

    private static int GameHoursOf(Player player, int time) =>
        World.Tables.DTGlobalConstant.Data.TimeInitial + Math.Max(0, time - BeginningOf(player)) / HourLength;

    internal static int TimeOfGameHour(Player player, int hours) =>
        BeginningOf(player) + (hours - World.Tables.DTGlobalConstant.Data.TimeInitial) * HourLength;

    private static int BeginningOf(Player player) => World.CapAtNow(player.Data.RegisteredAt);

    internal static bool IsDay(int hours) => WeatherRules.IsDay(World.Tables.DTGlobalConstant.Data, hours);

    // The client goes on counting from the beginning of the hour, so that its hours change together with those of the server.
    private static S_INIT_GAME_TIME GameTime(Player player) =>
        new()
        {
            GameTime = GameHoursOf(player) % WeatherRules.GameHours,
            SystemTime = World.CapAtNow(TimeOfGameHour(player, GameHoursOf(player))),
        };

    /// <summary>
    /// The weather now. If the player hasn't called any, it is the same for all players at the same hour. It changes every six hours, with others by night.
    /// </summary>
    internal static DRWeather? WeatherOf(Player player) => WeatherAt(player, World.Now);

    /// <summary>The weather at another time.</summary>
    internal static DRWeather? WeatherAt(Player player, int time)
    {
        if (WeatherCalls.WeatherAt(player, time) is { } called)
        {
            return called;
        }

        int hours = GameHoursOf(player, time);
        bool isDay = IsDay(hours);
        var weathers = World.Tables.DTWeather.DataList.FindAll(row => row.DayNight == isDay && row.UnlockLevel <= player.Data.Level);
        int place = new Random(hours / WeatherRules.WeatherHours).Next(Math.Max(1, weathers.Sum(static row => row.Probability)));
        return weathers.Find(row => (place -= row.Probability) < 0);
    }

    internal static S_GET_WEATHER_INFO WeatherInfo(Player player)
    {
        int next = TimeOfGameHour(player, (GameHoursOf(player) / WeatherRules.WeatherHours + 1) * WeatherRules.WeatherHours);
        var called = WeatherCalls.Of(player);
        int change = called.Start > World.Now ? called.Start : called.End;
        return new S_GET_WEATHER_INFO
        {
            WeatherID = WeatherOf(player)?.ID ?? 0,
            WeatherNextRefreshTime = change > World.Now && (change < next || called.Start <= World.Now) ? change : next,
            NextWeatherID = called.End > World.Now ? called.WeatherId : 0,
            NextWeatherStartTime = called.Start,
            NextWeatherEndTime = called.End,
        };
    }
}
