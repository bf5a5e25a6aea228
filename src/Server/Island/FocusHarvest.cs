/*
 * Stores which item a player's elves should harvest first and whether that choice is on, and reads
 * it back, with the right checked in both directions.
 */
using MergeItem;

namespace Vantry.Server;

/// <summary>Items that a player's elves harvest first. Choosing them needs a right.</summary>
internal sealed class FocusHarvest : Feature
{
    public FocusHarvest()
    {
        OnQuery<C_FOCUS_ITEM_GET_MASTER, S_FOCUS_ITEM_GET_MASTER>(
            static (player, _) =>
            {
                var focus = player.Get<FocusData>();
                // Without the right the status reads as 0, but the stored choice stays and shows
                // again once the right is back.
                return new S_FOCUS_ITEM_GET_MASTER
                {
                    ConfigId = focus.ConfigId,
                    Status = Rights.Has(player, RightsType.FocusHarvest) ? focus.Status : 0,
                };
            }
        );
        OnCommand<C_FOCUS_ITEM_SET_MASTER, S_FOCUS_ITEM_SET_MASTER>(SetFocus);
    }

    private static S_FOCUS_ITEM_SET_MASTER SetFocus(Player player, C_FOCUS_ITEM_SET_MASTER request)
    {
        Refused.Unless(
            Rights.Has(player, RightsType.FocusHarvest),
            Refusal.Condition,
            $"The player doesn't have the right {RightsType.FocusHarvest}."
        );
        // The pair 0 and 0 clears the choice and passes without an item lookup. Other requests
        // need a status of 0 or 1 and a harvestable item, even when they switch the choice off.
        Refused.Unless(
            request is { ConfigId: 0, Status: 0 } || request.Status is 0 or 1 && World.ItemDefOf((uint)request.ConfigId).CanHarvest,
            Refusal.Mismatch,
            $"{request.ConfigId} can't be harvested, or the status {request.Status} isn't 0 or 1."
        );
        var focus = player.Get<FocusData>();
        focus.ConfigId = request.ConfigId;
        focus.Status = request.Status;
        return new S_FOCUS_ITEM_SET_MASTER { ConfigId = focus.ConfigId, Status = focus.Status };
    }
}
