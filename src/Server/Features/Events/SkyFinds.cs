/*
 * Runs an event in which a player fills numbered places, each once its item is in the handbook,
 * and gets a reward for each. The player's data keeps the filled places and the ID of the week
 * they belong to. Requests go through the local RequireData, which stamps that week before WeekOf
 * looks it up. Settle works from the stored week instead of the current run. Places count from 1
 * in the messages and in Filled, while the lists count from 0.
 */
using Activity;

namespace Vantry.Server;

/// <summary>Players collect things that appear only in some weather, and get a reward for each. Whistles to call the weather are sold there.</summary>
internal sealed class SkyFinds : Event<SkyFindsData>
{
    public SkyFinds()
        : base(GameFunctionType.WeatherActivity)
    {
        OnQuery<C_ACTIVITY_TIME_LIMIT_WEATHER_INFO, S_ACTIVITY_TIME_LIMIT_WEATHER_INFO>((player, _) => Describe(player));
        OnCommand<C_ACTIVITY_TIME_LIMIT_WEATHER_FILL, S_ACTIVITY_TIME_LIMIT_WEATHER_FILL>(FillPlace);
        AddProducts(ProductType.LimitWeatherPack, (player, product) => IsOn(player) && Settings.Packs.Contains(product.ID));
    }

    private S_ACTIVITY_TIME_LIMIT_WEATHER_FILL FillPlace(Player player, C_ACTIVITY_TIME_LIMIT_WEATHER_FILL request)
    {
        var data = RequireData(player);
        // FillId 1 is index 0. For a FillId of 0 or one past the end, ElementAtOrDefault gives
        // null, which is refused below instead of throwing.
        var fill = WeekOf(data).Fills.ElementAtOrDefault(request.FillId - 1);
        Refused.Unless(
            fill != null && IsReady(player, data, fill, request.FillId),
            Refusal.NotNow,
            $"Place {request.FillId} is filled, or its item wasn't found yet."
        );
        // From here on IsReady is false for this place, so a repeated request is refused and
        // Settle leaves the place out.
        data.Filled.Add(request.FillId);
        var reply = new S_ACTIVITY_TIME_LIMIT_WEATHER_FILL { FillId = request.FillId, Resource = new RESOURCE() };
        fill!.Reward.ForEach(gift => player.Give(gift.ID, gift.Count, reply.Resource));
        return reply;
    }

    private static SkyFindsFile Settings => World.Rows<SkyFindsFile>()[0];

    /// <summary>
    /// A week that is no longer in the settings yields no rewards here, where WeekOf would throw.
    /// The index in Where is taken before anything is filtered out, so i + 1 is the place number.
    /// This needs week IDs to be unique, because the index runs on from one matching week to the
    /// next.
    /// </summary>
    protected override void Settle(Player player, SkyFindsData data) =>
        Mail.SendUnclaimed(
            player,
            LetterId.SkyOver,
            Settings
                .Weeks.Where(week => week.ID == data.Week)
                .SelectMany(static week => week.Fills)
                .Where((fill, i) => IsReady(player, data, fill, i + 1))
                .SelectMany(static fill => fill.Reward)
        );

    /// <summary>
    /// Hides the base method, so only calls made in this class stamp the week. The base call has to
    /// come first: it refuses when the event isn't on, and Run is needed right after it.
    /// </summary>
    private new SkyFindsData RequireData(Player player)
    {
        var data = base.RequireData(player);
        data.Week = Run!.RowId;
        return data;
    }

    private static SkyWeek WeekOf(SkyFindsData data) => Settings.Weeks.First(week => week.ID == data.Week);

    /// <summary>
    /// Only the presence of the item in the handbook counts, not when it was met.
    /// </summary>
    private static bool IsReady(Player player, SkyFindsData data, SkyFill fill, int place) =>
        !data.Filled.Contains(place) && player.Get<HandbookData>().Met.ContainsKey(fill.ConfigID);

    private S_ACTIVITY_TIME_LIMIT_WEATHER_INFO Describe(Player player)
    {
        var info = new S_ACTIVITY_TIME_LIMIT_WEATHER_INFO { StartTime = RunFor(player)?.Start ?? 0, EndTime = RunFor(player)?.End ?? 0 };
        if (IsOn(player))
        {
            var data = RequireData(player);
            info.ActivityId = data.Week;
            info.FillList.AddRange(
                WeekOf(data)
                    .Fills.Select(
                        (fill, i) =>
                            new ACTIVITY_TIME_LIMIT_WEATHER_FILL
                            {
                                Id = i + 1,
                                ConfigId = fill.ConfigID,
                                Reward = RewardText.Format(fill.Reward.Select(static gift => (gift.ID, gift.Count))),
                                IsFill = data.Filled.Contains(i + 1),
                            }
                    )
            );
            info.PackList.AddRange(
                Settings.Packs.Select(id => new ACTIVITY_TIME_LIMIT_WEATHER_PACK_LIST
                {
                    PackId = id,
                    BuyCount = Purchases.ShownCountOf(player, World.Tables.DTProduct[id]),
                })
            );
        }

        return info;
    }
}
