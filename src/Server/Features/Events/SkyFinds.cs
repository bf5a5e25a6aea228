using Activity;

namespace Vantry.Server;

/// <summary>Players collect things that appear only in some weather, and get a reward for each. Whistles to call the weather are sold there.</summary>
internal sealed class SkyFinds : Event<SkyFindsData>
{
    public SkyFinds() : base(GameFunctionType.WeatherActivity)
    {
        Tells<C_ACTIVITY_TIME_LIMIT_WEATHER_INFO, S_ACTIVITY_TIME_LIMIT_WEATHER_INFO>((player, _) => Describe(player));
        Answers<C_ACTIVITY_TIME_LIMIT_WEATHER_FILL, S_ACTIVITY_TIME_LIMIT_WEATHER_FILL>(FillPlace);
        Sells(ProductType.LimitWeatherPack, (player, product) => IsOn(player) && File.Packs.Contains(product.ID));
    }

    private S_ACTIVITY_TIME_LIMIT_WEATHER_FILL FillPlace(Player player, C_ACTIVITY_TIME_LIMIT_WEATHER_FILL request)
    {
        var data = Of(player);
        var fill = WeekOf(data).Fills.ElementAtOrDefault(request.FillId - 1);
        Refused.Unless(fill != null && IsReady(player, data, fill, request.FillId), Refusal.NotNow, $"{request.FillId} can't be hung up.");
        data.Filled.Add(request.FillId);
        var reply = new S_ACTIVITY_TIME_LIMIT_WEATHER_FILL { FillId = request.FillId, Resource = new RESOURCE() };
        fill!.Reward.ForEach(gift => player.Give(gift.ID, gift.Count, reply.Resource));
        return reply;
    }

    private static SkyFindsFile File => World.Rows<SkyFindsFile>()[0];

    protected override void Settle(Player player, SkyFindsData data) => Mail.SendLeft(player, LetterId.SkyOver, File.Weeks.Where(week => week.ID == data.Week)
        .SelectMany(static week => week.Fills).Where((fill, i) => IsReady(player, data, fill, i + 1)).SelectMany(static fill => fill.Reward));

    private new SkyFindsData Of(Player player)
    {
        var data = base.Of(player);
        data.Week = Run!.Row;
        return data;
    }

    private static SkyWeek WeekOf(SkyFindsData data) => File.Weeks.First(week => week.ID == data.Week);

    private static bool IsReady(Player player, SkyFindsData data, SkyFill fill, int place) =>
        !data.Filled.Contains(place) && player.Of<HandbookData>().Met.ContainsKey(fill.ConfigID);

    private S_ACTIVITY_TIME_LIMIT_WEATHER_INFO Describe(Player player)
    {
        var info = new S_ACTIVITY_TIME_LIMIT_WEATHER_INFO { StartTime = RunFor(player)?.Start ?? 0, EndTime = RunFor(player)?.End ?? 0 };
        if (IsOn(player))
        {
            var data = Of(player);
            info.ActivityId = data.Week;
            info.FillList.AddRange(WeekOf(data).Fills.Select((fill, i) => new ACTIVITY_TIME_LIMIT_WEATHER_FILL
            {
                Id = i + 1, ConfigId = fill.ConfigID, Reward = RewardText.Of(fill.Reward.Select(static gift => (gift.ID, gift.Count))), IsFill = data.Filled.Contains(i + 1)
            }));
            info.PackList.AddRange(File.Packs.Select(id => new ACTIVITY_TIME_LIMIT_WEATHER_PACK_LIST
            {
                PackId = id, BuyCount = Purchases.CountOf(player, World.Tables.DTProduct[id])
            }));
        }

        return info;
    }
}
