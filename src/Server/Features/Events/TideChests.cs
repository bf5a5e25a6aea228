/*
 * Lets chests gather over time and gives the contents of one when the player opens it. The data
 * holds a count and the time from which it grows, and Of derives the present state from them
 * through ChestRules. The grown count is stored only when Open takes a chest away. The number
 * opened today is likewise read as 0 on a new day, until the next opening writes it.
 */
using Activity;

namespace Vantry.Server;

/// <summary>The tide brings a chest every hour. A few a day can be opened for free, the others for an advert.</summary>
internal sealed class TideChests : Feature
{
    public TideChests()
    {
        OnQuery<C_ACTIVITY_AFK_CHEST_INFO, S_ACTIVITY_AFK_CHEST_INFO>(
            static (player, _) =>
            {
                var (count, startAt, opened) = Of(player);
                return new S_ACTIVITY_AFK_CHEST_INFO
                {
                    Count = count,
                    StartAt = startAt,
                    TodayCount = opened,
                };
            }
        );
        OnCommand<C_ACTIVITY_AFK_CHEST_GET_REWARD, S_ACTIVITY_AFK_CHEST_GET_REWARD>(Open, GameFunctionType.AFKChest);
        // The first chest is there as soon as the function is open.
        Schedule(
            static player => player.Get<TideChestsData>().HasBegun || !Conditions.IsOpen(player, GameFunctionType.AFKChest) ? 0 : 1,
            static player =>
            {
                var data = player.Get<TideChestsData>();
                // HasBegun stops the schedule from giving this first chest again.
                data.HasBegun = true;
                data.Count = 1;
                data.StartAt = World.Now;
            }
        );
    }

    private static (int Count, int StartAt, int Opened) Of(Player player)
    {
        var data = player.Get<TideChestsData>();
        // Keeps a stored start from lying in the future before the count is worked out from it.
        data.StartAt = World.CapAtNow(data.StartAt);
        var (count, startAt) = ChestRules.CountAt(World.Tables, data.Count, data.StartAt, World.Now);
        return (count, startAt, player.IsDayOver(data.Day) ? 0 : data.OpenedToday);
    }

    private static S_ACTIVITY_AFK_CHEST_GET_REWARD Open(Player player, C_ACTIVITY_AFK_CHEST_GET_REWARD request)
    {
        var (count, startAt, opened) = Of(player);
        // The word or belongs to the pattern, so a chest is needed for both ways of opening, and
        // other types are refused.
        Refused.Unless(
            count > 0 && request.Type is TideChestOpening.Free or TideChestOpening.ForAdvert,
            Refusal.NotNow,
            $"There is no chest to open, or no way {request.Type} to open it."
        );
        if (request.Type == TideChestOpening.ForAdvert)
        {
            Adverts.ConsumeView(player);
        }
        else
        {
            // Chests opened for an advert count here too. With a limit of 3, two openings for
            // adverts leave one free.
            Refused.Unless(
                opened < World.Tables.DTGlobalConstant.Data.AFKChestAdsCount,
                Refusal.Tomorrow,
                $"{opened} chests were opened today, and the next ones need an advert."
            );
        }

        var data = player.Get<TideChestsData>();
        data.Count = count - 1;
        // A start of 0 means that no time was running, so the wait for the next chest begins now.
        // Any other start is kept, and the time already waited isn't lost.
        data.StartAt = startAt == 0 ? World.Now : startAt;
        data.OpenedToday = opened + 1;
        data.Day = player.Today;
        var reply = new S_ACTIVITY_AFK_CHEST_GET_REWARD
        {
            Count = data.Count,
            StartAt = data.StartAt,
            TodayCount = data.OpenedToday,
            Resource = new RESOURCE(),
        };
        var contents = World.Tables.DTAFKChest.DataList;
        // Chance weighs the rows against each other, and the index picked is valid for this same
        // list only.
        player.Give(contents[Chance.PickIndex(contents, static row => row.Chance)].Reward, 1, reply.Resource);
        return reply;
    }
}
