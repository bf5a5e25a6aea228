/*
 * Keeps a player's floating things in FlyItemsData, from their creation through taps to their end.
 * New ones come from gifts of the FlyItemId kind, which choose a place and report the thing in the
 * resource. Moving and tapping look it up through ItemsOf, which first corrects the times, so the
 * checks work on capped values. A thing leaves the list after its last tap, if its row says so, or
 * when the scheduled job finds its time over.
 */
using MergeItem;

namespace Vantry.Server;

/// <summary>Things that float over the island and drop items when tapped.</summary>
internal sealed class FlyItems : Feature
{
    // A floating thing is drawn so high that it seems to be this many tiles further back.
    private const int c_HeightInTiles = 2;

    public FlyItems()
    {
        // Each of the count things is created on its own, so a later one already keeps its
        // distance from those before it.
        OnGive(
            ConfigIdType.FlyItemId,
            static (player, id, count, resource) =>
            {
                for (int i = 0; i < count; i++)
                {
                    resource.AddFlyItems.Add(Add(player, id));
                }
            }
        );
        OnCommand<C_FLY_ITEM_MOVE, S_FLY_ITEM_MOVE>(
            static (player, request) =>
            {
                var item = Get(player, request.FlyItemId);
                // X and Y are optional one by one: a request with only X leaves Y as it was.
                item.X = request.X ?? item.X;
                item.Y = request.Y ?? item.Y;
                return new S_FLY_ITEM_MOVE();
            }
        );
        OnCommand<C_FLY_ITEM_CLICK, S_FLY_ITEM_CLICK>(Tap);
        // Removes things whose time is over.
        Schedule(
            static player => ItemsOf(player).Select(static item => item.DieTime).Where(static time => time > 0).DefaultIfEmpty(0).Min(),
            static player =>
            {
                var items = ItemsOf(player);
                // The array is a copy, because removing from the list while it is being enumerated
                // would throw. A DieTime of 0 means no end, so such things are skipped.
                foreach (var item in items.Where(static item => item.DieTime > 0 && item.DieTime <= World.Now).ToArray())
                {
                    items.Remove(item);
                }
            }
        );
    }

    /// <summary>The things that float over the island. Their times are shortened if the clock was set back.</summary>
    public static IList<FLY_ITEM> ItemsOf(Player player)
    {
        // This is the player's own list, not a copy: adding to or removing from the result changes
        // the stored data, and Add and Tap rely on that.
        var items = player.Get<FlyItemsData>().Items;
        foreach (var item in items)
        {
            item.LastClickTime = World.CapAtNow(item.LastClickTime);
            // With a lifetime of 600, a DieTime of now + 1000 becomes now + 600. A DieTime of 0
            // stays 0, and a thing without a row is due at once.
            item.DieTime = Math.Min(item.DieTime, World.Now + (World.Tables.DTFlyItemDef.GetOrDefault(item.ConfigId)?.Lifetime ?? 0));
        }

        return items;
    }

    private static FLY_ITEM Get(Player player, string id) =>
        ItemsOf(player).FirstOrDefault(item => item.FlyItemId == id)
        ?? throw new Refused(Refusal.Mismatch, $"There is no floating thing '{id}'.");

    private static FLY_ITEM Add(Player player, int id)
    {
        var row = World.Tables.DTFlyItemDef.Get(id);
        var place = ChoosePlace(player.Data.Tiles, ItemsOf(player));
        var item = new FLY_ITEM
        {
            FlyItemId = player.NewId(),
            ConfigId = id,
            X = place.X,
            Y = place.Y,
            CanClickCount = 1,
            ResidueClickCount = row.TapMaxCount,
            DieTime = row.Lifetime > 0 ? World.Now + row.Lifetime : 0,
        };
        ItemsOf(player).Add(item);
        return item;
    }

    // A place in the middle of the far edge of open land, where a new thing hides few items and no button hides it, and away from the others.
    private static (int X, int Y) ChoosePlace(IEnumerable<MAP> tiles, IList<FLY_ITEM> others)
    {
        // With a height of 2, tile (5, 5) qualifies if (7, 7) is open and (8, 8) is not. If no
        // tile qualifies, the first open one is used, so there must be at least one tile.
        var open = tiles.Select(static tile => (X: tile.X ?? 0, Y: tile.Y ?? 0)).ToHashSet();
        (int X, int Y)[] places =
        [
            .. open.Where(tile =>
                    open.Contains((tile.X + c_HeightInTiles, tile.Y + c_HeightInTiles))
                    && !open.Contains((tile.X + c_HeightInTiles + 1, tile.Y + c_HeightInTiles + 1))
                )
                .DefaultIfEmpty(open.First())
                .OrderBy(static tile => tile.X - tile.Y),
        ];
        // Cuts a quarter off both ends of the sorted edge: of 10 places, those at index 2 to 7
        // stay. With fewer than 4 places nothing is cut, so one is left to choose.
        int quarter = places.Length / 4;
        // A place scores its distance to the nearest other thing, so distances 3 and 9 score 3,
        // and the highest score wins. Without others each place gets a random score.
        return places[quarter..^quarter]
            .MaxBy(place =>
                others
                    .Select(other => Math.Abs(other.X - place.X) + Math.Abs(other.Y - place.Y))
                    .DefaultIfEmpty(Random.Shared.Next(places.Length))
                    .Min()
            );
    }

    private static S_FLY_ITEM_CLICK Tap(Player player, C_FLY_ITEM_CLICK request)
    {
        var item = Get(player, request.FlyItemId);
        var row = World.Tables.DTFlyItemDef.Get(item.ConfigId);
        int now = World.Now;
        // A TapMaxCount below 1 means unlimited taps. Both refusals come before the first change,
        // so a refused tap costs nothing.
        Refused.Unless(
            (row.TapMaxCount < 1 || item.ResidueClickCount > 0) && now + World.ClockTolerance >= item.LastClickTime + row.TapRechargeCD,
            Refusal.NotNow,
            $"{item} has no taps left, or isn't ready yet."
        );
        Refused.Unless(player.Island.HasRoomFor(row.TapCreate), Refusal.Place, $"There is no room for {row.TapCreate}.");
        item.LastClickTime = now;
        item.CanClickCount = 0;
        item.ResidueClickCount -= row.TapMaxCount > 0 ? 1 : 0;
        var reply = new S_FLY_ITEM_CLICK
        {
            OperationCode = request.OperationCode,
            Resource = new RESOURCE { ChangeFlyItems = { item } },
        };
        player.Give(row.TapCreate, 1, reply.Resource);
        // Things without TapMaxThenDie stay afloat with no taps left, until their DieTime if they
        // have one.
        if (row.TapMaxThenDie && row.TapMaxCount > 0 && item.ResidueClickCount < 1)
        {
            ItemsOf(player).Remove(item);
        }

        return reply;
    }
}
