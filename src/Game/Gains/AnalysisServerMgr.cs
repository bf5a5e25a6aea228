/*
 * Hands the resources in a server reply to the managers that hold items, currencies, healing and
 * unlocks. The first overload fetches the hints stored under the operation code and passes them to
 * the second, which releases the kept tiles and then runs the steps one after another. SyncItems
 * and SyncCurrencies go through Guard.Run. No state is kept here; the results live in the
 * managers.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>Applies what the server says has changed, always in the same order, each part by the manager that owns it.</summary>
public static class AnalysisServerMgr
{
    /// <summary>
    /// Prop changes with this id are left out by SyncCurrencies.
    /// </summary>
    private const int c_ChargingPower = 34;

    /// <summary>With what the request left under its code.</summary>
    public static void SyncAnalysisServerResourceData(RESOURCE? resource, int? operationCode, GameActionType action = GameActionType.None) =>
        SyncAnalysisServerResourceData(resource, GameEntry.Operation.Take<OperationResourceParams>(operationCode), action);

    public static void SyncAnalysisServerResourceData(RESOURCE? resource, OperationResourceParams? hints = null, GameActionType action = GameActionType.None)
    {
        // Stands before the null check, so that the tiles kept for the request are let go even
        // when the reply brings no resources.
        hints?.SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
        if (resource == null)
        {
            return;
        }
        // What fails in one part is no reason to lose the others.
        Guard.Run((resource, hints, action), static all => SyncItems(all.resource, all.hints, all.action), nameof(SyncItems));
        Guard.Run(resource, SyncCurrencies, nameof(SyncCurrencies));
        if (resource.HealPowerId != "")
        {
            // Without a start position the all-zero default goes in.
            HealingMgr.Instance.HealingTile((hints?.ItemStartPos ?? default).ToVector2(), resource.HealPower, resource.HealPowerId);
        }
        foreach (var personality in resource.AddUserPersonality)
        {
            UserDataManager.Instance.UnlockedUserPersonality((UserPersonalityType)personality.Type, personality.PersonalityId, personality.ExpirationTime);
        }
        foreach (int id in resource.AddUserEmoji)
        {
            UserDataManager.Instance.UnlockedEmoji(id);
        }
    }

    private static void SyncItems(RESOURCE resource, OperationResourceParams? hints, GameActionType action)
    {
        // A sync without hints gets an empty set, with no start position and no anchor, so the
        // fallbacks below apply.
        hints ??= new OperationResourceParams();
        ItemMgr.Instance.UpdateItem(resource.ChangeItems);
        // A thing has the same id on a map and in the bag, so each id is tried in both; the bag
        // does nothing for an id it lacks.
        foreach (string id in resource.DeleteItemIds)
        {
            ItemMgr.Instance.RemoveItem(id, action);
            BackpackMgr.Instance.RemoveTravellingBagItem(id);
        }
        ItemMgr.Instance.DealwithOccupiedAddItems(resource.AddItems, hints.ItemStartPos, hints.ItemStartScale, action: action);
        // These have no place yet. Without an anchor the search goes around the scene's item
        // point.
        ItemMgr.Instance.DealWithUnoccupiedAddItems(resource.WaitPlaceItems, hints.UnoccupiedItemSearchAnchor ?? MapMgr.GetScenePoint_Item(),
            hints.ItemStartPos, hints.ItemStartScale, action);
        BubbleMgr.Instance.CreateBubble(resource.AddBubble);
    }

    private static void SyncCurrencies(RESOURCE resource)
    {
        var player = UserDataManager.Instance;
        // Experience is set to the value sent, while the currencies and props below are passed on
        // as deltas.
        if (resource.AllCurrency?.Exp is { } exp)
        {
            player.SetExp(exp);
        }
        if (resource.ChangeCurrency is { } change)
        {
            foreach (var (type, amount) in (ReadOnlySpan<(CurrencyType, int?)>)
                [(CurrencyType.Gold, change.Gold), (CurrencyType.Diamond, change.Diamond), (CurrencyType.Wood, change.Wood),
                 (CurrencyType.HandbookPoint, change.HandbookPoint),
                 (CurrencyType.Power, change.Power), (CurrencyType.Comfort, change.Comfort), (CurrencyType.ClothbookPoint, change.DressHandbookPoint)])
            {
                // A currency that the reply leaves null is skipped: with Gold 50 and Wood null, 50
                // goes to gold and wood isn't touched.
                if (amount is { } delta)
                {
                    player.AddCurrencyOrProps((int)type, delta);
                }
            }
        }
        foreach (var prop in resource.ChangeProps.Where(static prop => prop.PropId != c_ChargingPower))
        {
            player.AddCurrencyOrProps(prop.PropId, prop.Quantity);
        }
        // A limit of 0 or less leaves the present maximum alone.
        if (resource.GoldLimit > 0)
        {
            player.SetMaxGold(resource.GoldLimit);
        }
        if (resource.WoodLimit > 0)
        {
            player.SetMaxWood(resource.WoodLimit);
        }
    }
}
