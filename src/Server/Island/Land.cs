/*
 * Answers the client's requests about the island: entering it, moving and gathering items, opening
 * fog areas, placing waiting items, and using bubbles and healing power. The constructor ties each
 * message to a handler, which checks the request, throws Refused if a rule isn't met, changes the
 * player's state and builds the reply. Items, tiles and bubbles are changed through player.Island,
 * while healing power not yet spent is kept in player.Data.Heals. Entering first brings the island
 * up to date and then copies it into the reply, and opening an area is shared with code outside
 * this class.
 */
using Merge;
using MergeItem;
using COORD = CommonMap.COORD;

namespace Vantry.Server;

/// <summary>The player's island: its map, and moving the items on it.</summary>
internal sealed class Land : Feature
{
    // All healing power that waits for land that needs it.
    private const string c_LeftPower = "left";

    public Land()
    {
        OnQuery<C_MERGE_MAP_INFO, S_MERGE_MAP_INFO>(static (player, _) => Enter(player));
        OnCommand<C_MERGE_ITEM_MOVE, S_MERGE_ITEM_MOVE>(Move);
        OnCommand<C_MAGNETIC_ADSORPTION, S_MAGNETIC_ADSORPTION>(Gather, GameFunctionType.Magnet);
        OnCommand<C_MERGE_UNLOCK_FOG, S_MERGE_UNLOCK_FOG>(UnlockFog);
        OnCommand<C_ITEM_WAIT_FOR_PLACE, S_ITEM_WAIT_FOR_PLACE>(FindPlaces);
        OnCommand<C_MAP_OPEN_BUBBLE, S_MAP_OPEN_BUBBLE>(OpenBubble);
        OnCommand<C_OPEN_HEALING_BOBBLE, S_OPEN_HEALING_BOBBLE>(OpenHealingBubble);
        OnCommand<C_USE_HEAL, S_USE_HEAL>(Heal);
    }

    private static S_MERGE_MAP_INFO Enter(Player player)
    {
        player.Data.LastMapId = Map.Island;
        var info = new S_MERGE_MAP_INFO
        {
            GoldLimit = Purses.BaseCapacityOf(player, CurrencyType.Gold),
            WoodLimit = Purses.BaseCapacityOf(player, CurrencyType.Wood),
        };
        // These steps must run before the lists below are filled. They can change tiles, items and
        // bubbles, and the client would otherwise get the state from before the catching up.
        ReturnUnusedPower(player);
        ItemGenerators.CatchUp(player);
        Machines.CatchUp(player);
        ElfHomes.CatchUp(player);
        Charging.SpendLeftovers(player);
        info.Map.AddRange(player.Data.Tiles);
        info.Elfs.AddRange(player.Data.Elfs);
        info.ElfPriorityDisplayElfIds.AddRange(Elves.SeenFirst(player));
        info.Items.AddRange(player.Island.Items);
        // The client also needs the houses of Cloudrow, because they go on working while the player is on the island.
        if (Conditions.IsOpen(player, GameFunctionType.OperateMap))
        {
            info.HomeItems.AddRange(player.Street.Items);
        }

        info.FlyItems.AddRange(FlyItems.ItemsOf(player));
        info.Bubbles.AddRange(player.Island.Bubbles.Select(Board.Describe));
        info.UnlockFogAreaIds.AddRange(player.Data.OpenFogAreas);
        return info;
    }

    // Healing power that was given but not used comes back in a bubble, as soon as there is dead land.
    private static void ReturnUnusedPower(Player player)
    {
        // The sum is taken before the entries are cleared, so separate gifts become one amount.
        // Entries of 30 and 20 give one bubble of 50 if a tile is dead, or else one entry of 50
        // under c_LeftPower. A sum of 0 leaves neither.
        int power = player.Data.Heals.Values.Sum();
        player.Data.Heals.Clear();
        if (power > 0 && player.Data.Tiles.Any(static tile => tile.Status == TileState.Dead))
        {
            player.Island.Bubbles.Add(new BubbleData { BubbleId = player.NewId(), Healing = power });
        }
        else if (power > 0)
        {
            player.Data.Heals[c_LeftPower] = power;
        }
    }

    private static S_MERGE_ITEM_MOVE Move(Player player, C_MERGE_ITEM_MOVE request)
    {
        var reply = new S_MERGE_ITEM_MOVE { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        // The moved item must have a target, because a missing place has its own meaning below: it
        // is what a forced item gets when its type isn't 1.
        Refused.Unless(request.MoveItem?.AfterCoord != null, Refusal.Mismatch, "The request names no item to move, or no place for it.");
        // The list is complete before Island.Move starts, so each BeforeCoord is looked up on the
        // board as it was before the request. Looking items up between moves could find one that
        // has just arrived there.
        var bubble = player.Island.Move([
            (player.Island.ItemAt(request.MoveItem.BeforeCoord), request.MoveItem.AfterCoord),
            .. request.ForcedItem.Select(forced => (player.Island.ItemAt(forced.BeforeCoord), forced.Type == 1 ? forced.AfterCoord : null)),
        ]);
        if (bubble != null)
        {
            reply.Resource.AddBubble.Add(bubble);
        }

        return reply;
    }

    // One magnet gathers all items of a kind.
    private static S_MAGNETIC_ADSORPTION Gather(Player player, C_MAGNETIC_ADSORPTION request)
    {
        // The free use is tried first, so a magnet is paid only when none is left.
        bool isFree = Rights.TryUse(player, RightsType.MagnetFreeTimePerDay);
        Refused.Unless(
            isFree || player[CurrencyType.Magnet] > 0,
            Refusal.NotEnough,
            "The player has no magnet, and no free use of one left today."
        );
        var reply = new S_MAGNETIC_ADSORPTION { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        if (!isFree)
        {
            player.Give((int)CurrencyType.Magnet, -1, reply.Resource);
        }

        // Unlike in Move, items are named by their id here, so no old coordinates are needed.
        var bubble = player.Island.Move([
            .. request.MoveItem.Select(move => (player.Island.Get(move.ItemId), move.Type == 1 ? move.AfterCoord : null)),
        ]);
        if (bubble != null)
        {
            reply.Resource.AddBubble.Add(bubble);
        }

        return reply;
    }

    private static S_MERGE_UNLOCK_FOG UnlockFog(Player player, C_MERGE_UNLOCK_FOG request)
    {
        int id = (int)request.FogAreaId;
        var row = World.Tables.DTFogArea.GetOrDefault(id) ?? throw new Refused(Refusal.Mismatch, $"There is no area {id}.");
        // An area that is already open passes without the other checks, since && binds tighter
        // than ||. A repeated request therefore gets the tiles again instead of a refusal.
        Refused.Unless(
            player.Data.OpenFogAreas.Contains(id) || CanOpenArea(player, row) && !LandPacks.IsForSale(player, row),
            Refusal.Condition,
            $"Area {id} needs the one before it and {row.ConditionParam} power, and must not be for sale in a pack."
        );
        return OpenArea(player, id);
    }

    /// <summary>Whether an area is the next to be opened, and the player's elves have enough power for it.</summary>
    public static bool CanOpenArea(Player player, DRFogArea row) =>
        !player.Data.OpenFogAreas.Contains(row.Id)
        && row.UnlockCondition == Condition.Power
        && (row.PreviousId == 0 || player.Data.OpenFogAreas.Contains(row.PreviousId))
        && Purses.PowerOf(player) >= int.Parse(row.ConditionParam, CultureInfo.InvariantCulture);

    /// <summary>Opens an area if it isn't open yet, and returns what is there.</summary>
    public static S_MERGE_UNLOCK_FOG OpenArea(Player player, int id)
    {
        var reply = new S_MERGE_UNLOCK_FOG { UnlockFogAreaIds = { (uint)id } };
        // Items are handed out and the deed is reported only on the first opening; a second call
        // skips both.
        if (!player.Data.OpenFogAreas.Contains(id))
        {
            List<ITEM> found = [];
            player.Island.OpenArea(id, found);
            reply.AddItems.AddRange(found);
            player.ReportDeed(Condition.LandUnlock, id);
        }

        // Read after the opening, so that the reply shows the tiles as they are now.
        reply.AddMap.AddRange(player.Island.TilesOf(id));
        return reply;
    }

    private static S_ITEM_WAIT_FOR_PLACE FindPlaces(Player player, C_ITEM_WAIT_FOR_PLACE request)
    {
        List<ITEM> unplaced = [];
        // Stages have a board of their own; any other map id means the island.
        var board = request.MapId == Map.Stage ? StageLevel.Of(player).Board : player.Island;
        foreach (var place in request.Places)
        {
            var item = board.Get(place.ItemId);
            Refused.Unless(item.Location == ItemLocation.Waiting, Refusal.Mismatch, $"{item} isn't waiting for a place.");
            if (place.Type == 1)
            {
                // A coordinate that the request leaves out counts as 0.
                board.Place(item, place.X ?? 0, place.Y ?? 0);
            }
            else
            {
                unplaced.Add(item);
            }
        }

        // Items without a place of type 1 are packed together after the loop, so one request leads
        // to at most one bubble.
        return new S_ITEM_WAIT_FOR_PLACE { OperationCode = request.OperationCode, Bubble = board.PackIntoBubble(unplaced) };
    }

    private static S_MAP_OPEN_BUBBLE OpenBubble(Player player, C_MAP_OPEN_BUBBLE request)
    {
        // Each pair names an item by its index in the bubble and the place where it should go.
        // What comes back as left is sent to the client as the changed bubble.
        var (left, items) = player.Island.OpenBubble(
            request.BubbleId,
            request.Coord.Select(static coord => (coord.BubbleItemIndex, new COORD { X = coord.X, Y = coord.Y }))
        );
        return new S_MAP_OPEN_BUBBLE
        {
            OperationCode = request.OperationCode,
            ChangeBubble = left,
            ChangeItems = { items },
        };
    }

    private static S_OPEN_HEALING_BOBBLE OpenHealingBubble(Player player, C_OPEN_HEALING_BOBBLE request)
    {
        var bubble = BubbleOf(player, request.BubbleId);
        Refused.Unless(bubble.Healing > 0, Refusal.Mismatch, $"Bubble '{request.BubbleId}' holds no healing power.");
        // The bubble goes before its power is given, so the same id can't be opened a second time.
        player.Island.Bubbles.Remove(bubble);
        var reply = new S_OPEN_HEALING_BOBBLE { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        player.Give((int)CurrencyType.HealPower, bubble.Healing, reply.Resource);
        return reply;
    }

    private static BubbleData BubbleOf(Player player, string id) =>
        player.Island.Bubbles.FirstOrDefault(bubble => bubble.BubbleId == id)
        ?? throw new Refused(Refusal.Mismatch, $"There is no bubble '{id}'.");

    private static S_USE_HEAL Heal(Player player, C_USE_HEAL request)
    {
        // Remove finds the entry and takes it out in one step, so its power can't be used twice.
        // The whole entry is gone from here on, and what isn't used must be stored again below.
        Refused.Unless(
            player.Data.Heals.Remove(request.HealPowerId, out int power),
            Refusal.Mismatch,
            $"There is no healing power '{request.HealPowerId}', or it was used."
        );
        // Summed as long, because several large int values could overflow to a small or negative
        // sum and pass the check against the power.
        long used = request.Coord.Sum(static coord => (long)(coord.HealPower ?? 0));
        Refused.Unless(
            request.Coord.All(static coord => coord.HealPower > 0) && used <= power,
            Refusal.NotEnough,
            $"There are only {power} points of healing power, and each tile must get some."
        );
        foreach (var coord in request.Coord)
        {
            // The value can't be null here, since the check above demands more than 0 for each
            // tile.
            player.Island.Heal(coord.X ?? 0, coord.Y ?? 0, coord.HealPower!.Value);
        }

        // The rest is added to what already waits: with 50 points, 30 used and 10 waiting, 30 wait
        // afterwards. If the entry used was the waiting one itself, Remove has taken it out, so
        // nothing is counted twice. A request without tiles moves all its power here.
        if (used < power)
        {
            player.Data.Heals[c_LeftPower] = player.Data.Heals.GetValueOrDefault(c_LeftPower) + power - (int)used;
        }

        return new S_USE_HEAL { OperationCode = request.OperationCode, Resource = new RESOURCE() };
    }
}
