/*
 * Saves an edit of the street in one request, which lists the items to place and the items to put
 * back. All items are first taken from where they are, by PickUp and TakeAway, then the first
 * group is placed and the second is stored in the bag or on the island. The comfort of the street
 * is worked out once at the end. Rules about what may move, leave the island or fit somewhere come
 * from FurnishRules, and a broken one ends the request with a refusal.
 */
using Home;

namespace Vantry.Server;

/// <summary>
/// The player furnishes Cloudrow: items are moved and turned, fetched from the travelling bag or the island, and put back there. Each item is in one of
/// these three places at any time.
/// </summary>
internal sealed class Furnishing : Feature
{
    public Furnishing() => OnCommand<C_HOME_ITEM_MOVE, S_HOME_ITEM_MOVE>(Save);

    private static S_HOME_ITEM_MOVE Save(Player player, C_HOME_ITEM_MOVE request)
    {
        // Both lists are checked as one, because an item named twice would be taken from its place
        // twice, or be both placed and put away.
        string[] ids = [.. request.MoveItem.Select(static move => move.ItemId), .. request.ReturnItem.Select(static back => back.ItemId)];
        Refused.Unless(ids.Distinct().Count() == ids.Length, Refusal.Mismatch, "The request names an item twice.");
        var resource = new RESOURCE();
        // All items are lifted first, because one may take the place that another has left.
        (ITEM Item, COORD Place, bool IsNew)[] coming = [.. request.MoveItem.Select(move => PickUp(player, move))];
        (ITEM Item, ItemSource Store)[] leaving =
        [
            .. request.ReturnItem.Select(back => (TakeAway(player, back.ItemId), (ItemSource)back.Source)),
        ];
        foreach (var (item, place, isNew) in coming)
        {
            if (isNew)
            {
                player.Street.AddAt(item, place);
                resource.ChangeHomeItems.Add(item);
            }
            else
            {
                player.Street.Place(item, place.X ?? 0, place.Y ?? 0);
            }
        }

        // Storing comes last, so the room on the island is measured after the items fetched from
        // there have left it.
        foreach (var (item, store) in leaving)
        {
            PutAway(player, item, store, resource);
        }

        Street.RefreshComfort(player, resource);
        return new S_HOME_ITEM_MOVE { OperationCode = request.OperationCode, Resource = resource };
    }

    private static (ITEM Item, COORD Place, bool IsNew) PickUp(Player player, C_HOME_ITEM_MOVE_ITEM move)
    {
        // Operate stands for an item that is already on the street. Any other source means that it
        // must be fetched from a store first.
        bool isNew = move.Source != (int)ItemSource.Operate;
        ITEM item;
        if (isNew)
        {
            // The item remembers its store while it is on the street. PutAway sets this back to 0.
            item = Fetch(player, move.ItemId, (ItemSource)move.Source);
            item.Source = move.Source;
        }
        else
        {
            item = RequireMovable(player, move.ItemId);
            player.Street.Lift(item);
        }

        Refused.Unless(
            move.IsFlip is 0 or FurnishRules.Straight or FurnishRules.Flipped,
            Refusal.Mismatch,
            $"Items can't be turned in the direction {move.IsFlip}."
        );
        // A direction of 0 means that the item keeps the one it has.
        item.IsFlip = move.IsFlip == 0 ? item.IsFlip : move.IsFlip;
        // An item from the street may come without a place when it is only turned, and then keeps
        // its old one. A new item has none to fall back on and is refused.
        var place = move.AfterCoord ?? (isNew ? null : item.Coord);
        return (item, place ?? throw new Refused(Refusal.Place, $"{item} needs a place."), isNew);
    }

    // Takes an item out of the bag or off the island.
    private static ITEM Fetch(Player player, string itemId, ItemSource store)
    {
        ITEM item;
        if (store == ItemSource.Backpack)
        {
            item = Bag.Unpack(player, itemId);
        }
        else
        {
            Refused.Unless(store == ItemSource.Merge, Refusal.Mismatch, $"Items can't be fetched from {store}.");
            item = player.Island.Get(itemId);
            Refused.Unless(
                FurnishRules.CanLeaveIsland(item.Location, item.Lock == true, item.InteractElfId),
                Refusal.NotNow,
                $"{item} is locked, in use, or not on living land."
            );
            player.Island.Remove(item);
        }

        // This holds for both stores, so it is checked after either way of fetching. It also
        // covers items that TakeAway only passes from one store to the other.
        Refused.Unless(World.ItemDefOf(item.ConfigId).PlacementType != 0, Refusal.Mismatch, $"{item} has no place on the street.");
        return item;
    }

    private static ITEM TakeAway(Player player, string itemId)
    {
        if (!player.Street.Has(itemId))
        {
            // In this edit the player fetched the item from one store and put it into the other.
            return Fetch(player, itemId, player.Island.Has(itemId) ? ItemSource.Merge : ItemSource.Backpack);
        }

        var item = RequireMovable(player, itemId);
        // Being movable isn't enough here: a building may be shifted along the street but not
        // taken off it.
        Refused.Unless(
            !FurnishRules.IsBuilding(World.ItemDefOf(item.ConfigId)),
            Refusal.Mismatch,
            $"{item} is a building, which stays on the street."
        );
        player.Street.Remove(item);
        return item;
    }

    private static ITEM RequireMovable(Player player, string itemId)
    {
        var item = player.Street.Get(itemId);
        Refused.Unless(
            FurnishRules.IsEditable(World.ItemDefOf(item.ConfigId), item.Location, item.InteractElfId),
            Refusal.Place,
            $"{item} can't be moved."
        );
        return item;
    }

    private static void PutAway(Player player, ITEM item, ItemSource store, RESOURCE resource)
    {
        // Waiting items don't stand on tiles yet but will need them, so their tiles are taken off
        // the free ones. With 10 free and items of 4 and 2 waiting, 4 remain. The sum is made anew
        // for each item that is put away.
        int waiting = player
            .Island.Items.Where(static each => each.Location == ItemLocation.Waiting)
            .Sum(static each => World.ItemDefOf(each.ConfigId).OccupiedTileCount);
        Refused.Unless(
            FurnishRules.HasRoom(
                store,
                World.ItemDefOf(item.ConfigId).OccupiedTileCount,
                player.Island.FreeTileCount - waiting,
                Bag.IsFull(player)
            ),
            Refusal.Place,
            $"There is no room for {item} in {store}."
        );
        item.Source = 0;
        item.IsFlip = 0;
        if (store == ItemSource.Backpack)
        {
            Bag.Pack(player, item);
        }
        else
        {
            player.Island.AddWaiting(item);
            resource.WaitPlaceItems.Add(item);
        }
    }
}
