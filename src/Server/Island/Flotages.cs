using GameExpand;

namespace Vantry.Server;

/// <summary>Things that drift over the island in the wind. Each weather has its own, spread over its duration; sometimes an advert comes instead.</summary>
internal sealed class Flotages : Feature
{
    private const int c_DriftSeconds = 150;
    private const int c_HoveringIdOffset = 10;
    private const int c_TaskWaitSeconds = 20;
    private const int c_HoverSeconds = 60;
    private const float c_AdvertChance = 0.1f;

    public Flotages()
    {
        OnCommand<C_GET_FLOTAGE, S_GET_FLOTAGE>(GetFlotage);
        OnCommand<C_CLICK_FLOTAGE, S_CLICK_FLOTAGE>(CatchFlotage);
    }

    private static S_GET_FLOTAGE GetFlotage(Player player, C_GET_FLOTAGE _)
    {
        var data = Of(player);
        var weather = Sky.WeatherOf(player);
        foreach (var gone in data.Flotages.Where(static each => each.DestroyTime <= World.Now).ToArray())
        {
            data.Flotages.Remove(gone);
        }

        if (weather is { Flotage: { Count: > 0 } brought } && (data.WeatherId != weather.ID || World.Now >= data.Next))
        {
            data.WeatherId = weather.ID;
            data.Next = World.Now + Sky.WeatherSeconds / Math.Max(1, brought.Sum(static each => each.Num));
            Add(player, RandomOf(brought), c_DriftSeconds);
            if (
                AdvertsLeft(data) > 0
                && data.Flotages.All(static each => each.FlotageConfigID != Flotage.Advert)
                && Random.Shared.NextSingle() < c_AdvertChance
            )
            {
                Add(player, Flotage.Advert, c_DriftSeconds);
            }
        }

        int next = data.Next;
        if (weather?.Flotage.Count > 0 && TasksMain.AsksFor(player, Condition.TapWeatherFlotage))
        {
            // For this task the next one comes soon, and one hovers over the land, where the player can't miss it.
            next = Math.Min(next, World.Now + c_TaskWaitSeconds);
            if (!data.Flotages.Any(static each => IsHovering(each.FlotageConfigID)))
            {
                Add(player, HoveringIdOf(RandomOf(weather.Flotage)), c_HoverSeconds);
            }
        }

        return new S_GET_FLOTAGE { Flotages = { data.Flotages }, NextCreateTime = weather?.Flotage.Count > 0 ? next : 0 };
    }

    private static S_CLICK_FLOTAGE CatchFlotage(Player player, C_CLICK_FLOTAGE request)
    {
        var data = Of(player);
        var caught =
            data.Flotages.FirstOrDefault(each =>
                each.FlotageID == request.FlotageID && World.Now <= each.DestroyTime + World.ClockTolerance
            ) ?? throw new Refused(Refusal.NotNow, $"There is no flotage '{request.FlotageID}', or it has drifted away.");
        var row = World.Tables.DTFlotage.Get(caught.FlotageConfigID);
        if (row.ID == Flotage.Advert)
        {
            // An advert that was watched is rewarded even if the thing has drifted away meanwhile.
            Adverts.ConsumeView(player);
            data.Adverts++;
        }
        else
        {
            Refused.Unless(
                World
                    .Tables.DTRewardGroup.Get(row.ClickOutput)
                    .RewardList.SelectMany(static draw => draw)
                    .All(reward => player.Island.HasRoomFor(reward.ID)),
                Refusal.Place,
                $"There is no room for what flotage {row.ID} brings."
            );
        }

        data.Flotages.Remove(caught);
        var reply = new S_CLICK_FLOTAGE { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        player.Give(row.ClickOutput, 1, reply.Resource);
        player.ReportDeed(Condition.TapWeatherFlotage, row.ID);
        return reply;
    }

    /// <summary>Adds a thing that drifts by for some seconds.</summary>
    public static void Add(Player player, int id, int seconds) =>
        player
            .Get<FlotagesData>()
            .Flotages.Add(
                new FLOTAGE
                {
                    FlotageID = player.NewId(),
                    FlotageConfigID = id,
                    DestroyTime = World.Now + seconds,
                }
            );

    /// <summary>The variant of a flotage that hovers over the land instead of drifting in from the sea.</summary>
    public static int HoveringIdOf(int id) => IsHovering(id) ? id : World.Tables.DTFlotage.GetOrDefault(id + c_HoveringIdOffset)?.ID ?? id;

    private static bool IsHovering(int id) => World.Tables.DTFlotage.Get(id).FlyType >= 3;

    // Limits the times after the clock was set back, so that the player doesn't have to wait for them.
    private static FlotagesData Of(Player player)
    {
        var data = player.Get<FlotagesData>();
        data.Next = Math.Min(data.Next, World.Now + Sky.WeatherSeconds);
        if (player.IsDayOver(data.AdvertsOn))
        {
            data.Adverts = 0;
            data.AdvertsOn = player.Today;
        }

        foreach (var each in data.Flotages)
        {
            each.DestroyTime = Math.Min(each.DestroyTime, World.Now + c_DriftSeconds);
        }

        return data;
    }

    private static int AdvertsLeft(FlotagesData data) => World.Tables.DTGlobalConstant.Data.AdsFlotageMax - data.Adverts;

    private static int RandomOf(List<ItemNumGroup> brought)
    {
        int place = Random.Shared.Next(brought.Sum(static each => each.Num));
        return brought.Find(each => (place -= each.Num) < 0)!.ID;
    }
}
