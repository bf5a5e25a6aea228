/*
 * Offers the player one meeting at a time and pays for it after a wait. Offer draws an event from
 * the rows that fit the player's level and keeps it in RoleEventData. ClaimReward pays for it and
 * sets Event back to 0, so that the next Offer draws again. Both get their data from DataForToday,
 * so the daily count is up to date before it is used.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Characters whom the player's figure meets on the island.</summary>
internal sealed class RoleEvents : Feature
{
    public RoleEvents()
    {
        OnCommand<C_GET_USER_PROTAGONIST_EVENT_INFO, S_GET_USER_PROTAGONIST_EVENT_INFO>(static (player, _) => Offer(player));
        OnCommand<C_GET_USER_PROTAGONIST_EVENT_REWARD, S_GET_USER_PROTAGONIST_EVENT_REWARD>(ClaimReward);
    }

    /// <summary>
    /// Only the count starts again on a new day. A pending event and its start time stay, so a
    /// character offered yesterday can still be met today.
    /// </summary>
    private static RoleEventData DataForToday(Player player)
    {
        var data = player.Get<RoleEventData>();
        if (player.IsDayOver(data.Day))
        {
            data.Received = 0;
            data.Day = player.Today;
        }

        return data;
    }

    private static S_GET_USER_PROTAGONIST_EVENT_INFO Offer(Player player)
    {
        var data = DataForToday(player);
        DRUserEventReward[] fit =
        [
            .. World.Tables.DTUserEventReward.DataList.Where(row =>
                row.Level.MinValue <= player.Data.Level && player.Data.Level <= row.Level.MaxValue
            ),
        ];
        // Asking again neither draws again nor restarts the wait. If no row fits the level, Event
        // stays 0.
        if (data.Event == 0 && fit.Length > 0)
        {
            data.Event = fit[Random.Shared.Next(fit.Length)].EventRewardID;
            data.Since = World.Now;
        }

        // Limits the time after the clock was set back, so that the player doesn't have to wait for it.
        data.Since = Math.Min(data.Since, World.Now);
        return new S_GET_USER_PROTAGONIST_EVENT_INFO
        {
            ExtendId = data.Event,
            RefreshTime = data.Since,
            AwardsReceivedNum = data.Received,
        };
    }

    private static S_GET_USER_PROTAGONIST_EVENT_REWARD ClaimReward(Player player, C_GET_USER_PROTAGONIST_EVENT_REWARD request)
    {
        var data = DataForToday(player);
        var row = World.Tables.DTUserEventReward.GetOrDefault(data.Event);
        // The wait depends on the number received today. With a wait of 60 and a tolerance of 2,
        // say, an event offered at 1000 can be claimed from 1058 on.
        Refused.Unless(
            row != null
                && data.Received < World.Tables.DTGlobalConstant.Data.UserEventRewardLimit
                && World.Now + World.ClockTolerance >= data.Since + RoleEventRules.WaitAfter(World.Tables, data.Received),
            Refusal.NotNow,
            $"There is no character to meet now, after {data.Received} today."
        );
        // One offer pays once.
        data.Event = 0;
        data.Received++;
        var reply = new S_GET_USER_PROTAGONIST_EVENT_REWARD { Resource = new RESOURCE(), AwardsReceivedNum = data.Received };
        player.Give(row!.EventReward, 1, reply.Resource);
        return reply;
    }
}
