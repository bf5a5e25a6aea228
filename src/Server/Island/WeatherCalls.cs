using MergeItem;

namespace Vantry.Server;

/// <summary>Weather that a player has called. It begins with the next hour and lasts as long as other weather, but ends with the day or the night.</summary>
internal sealed class WeatherCalls : Feature
{
    public WeatherCalls() =>
        OnCommand<C_WEATHER_CALL, S_WEATHER_CALL>(
            static (player, request) =>
            {
                var item = player.Island.Get(request.ItemId);
                var call = int.TryParse(request.CallId, CultureInfo.InvariantCulture, out int id)
                    ? World.Tables.DTWeatherCall.GetOrDefault(id)
                    : null;
                Refused.Unless(
                    World.ItemDefOf(item.ConfigId) is { CustomFunction: Categories.TianQiZhaoHuan }
                        && item.Location == ItemLocation.OnLand
                        && call is { IfShow: true },
                    Refusal.Mismatch,
                    $"{item} can't call the weather '{request.CallId}'."
                );
                Refused.Unless(
                    Conditions.IsMet(player, call!.UnlockCondition),
                    Refusal.Condition,
                    $"The condition for weather call {id} isn't met yet."
                );
                var reply = new S_WEATHER_CALL { WeatherCallItemId = item.ItemId, Resource = new RESOURCE() };
                var called = Call(player, call, reply.Resource);
                reply.WeatherId = called.WeatherId;
                reply.WeatherStartTime = called.Start;
                reply.WeatherEndTime = called.End;
                player.ReportDeed(Condition.Use, (int)item.ConfigId);
                return reply;
            }
        );

    /// <summary>The player's last call.</summary>
    public static WeatherCallData Of(Player player)
    {
        var data = player.Get<WeatherCallData>();
        // A call that was made while the clock was ahead is dropped.
        if (data.Start > Sky.TimeOfGameHour(player, Sky.GameHoursOf(player) + 1))
        {
            data.WeatherId = 0;
            data.Start = 0;
            data.End = 0;
        }

        return data;
    }

    /// <summary>The called weather at a time; null if there is none then.</summary>
    public static DRWeather? WeatherAt(Player player, int time)
    {
        var called = Of(player);
        return called.Start <= time && time < called.End ? World.Tables.DTWeather.GetOrDefault(called.WeatherId) : null;
    }

    public static WeatherCallData Call(Player player, DRWeatherCall call, RESOURCE resource)
    {
        var data = Of(player);
        Refused.Unless(World.Now >= data.End, Refusal.NotNow, "The weather that was called last isn't over yet.");
        int first = Sky.GameHoursOf(player) + 1;
        var weather =
            WeatherRules.CalledWeather(call, !Sky.IsDay(first), World.Now)
            ?? throw new Refused(Refusal.NotNow, "The called weather doesn't come at this time of day.");
        player.Pay((CurrencyType)call.ConsumeItem.ID, call.ConsumeItem.Num, resource);
        data.WeatherId = weather.ID;
        data.Start = Sky.TimeOfGameHour(player, first);
        data.End = Sky.TimeOfGameHour(player, first + WeatherRules.HoursOfCall(World.Tables.DTGlobalConstant.Data, first));
        return data;
    }
}
