using MergeItem;

namespace Vantry.Server;

/// <summary>Items that lend the rights of a month card for some days.</summary>
internal sealed class TrialCards : Feature
{
    public TrialCards() =>
        OnCommand<C_USE_TRIAL_SUBSCRIBE_ITEM, S_USE_TRIAL_SUBSCRIBE_ITEM>(
            static (player, request) =>
            {
                var item = player.Island.Get(request.ItemId);
                var card = World.Tables.DTSubscribe.GetOrDefault(item.TrialRightsId);
                Refused.Unless(
                    card != null && item is { Location: ItemLocation.OnLand, Lock: not true },
                    Refusal.Mismatch,
                    $"Item '{item.ItemId}' isn't a trial card, or can't be used now."
                );
                player.Island.Remove(item);
                // If the player already has the card, the trial begins when it ends.
                int until = Rights.EndOf(player, card!.SubscribeRights) + item.TrialRightsDay * World.Day;
                Rights.Grant(player, card.SubscribeRights, until);
                MonthCards.Lend(player, card.ID, until);
                player.ReportDeed(Condition.Use, (int)item.ConfigId);
                return new S_USE_TRIAL_SUBSCRIBE_ITEM { Resource = new RESOURCE { DeleteItemIds = { item.ItemId } } };
            }
        );

    /// <summary>Copies the card and the number of days from the row to a new item.</summary>
    public static void Prepare(ITEM item, DRItemDef row)
    {
        if (row.CustomFunction == Categories.SubscribeCard && row.CustomParameter.Split(';') is [var card, var days])
        {
            item.TrialRightsId = int.Parse(card, CultureInfo.InvariantCulture);
            item.TrialRightsDay = int.Parse(days, CultureInfo.InvariantCulture);
        }
    }
}
