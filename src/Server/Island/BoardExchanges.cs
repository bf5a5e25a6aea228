using Merge;
using MergeItem;
using COORD = CommonMap.COORD;

namespace Vantry.Server;

/// <summary>The island and what stands where on it.</summary>
internal static class BoardExchanges
{
    public static void Register()
    {
        Exchange.On<C_MERGE_MAP_INFO, S_MERGE_MAP_INFO>(static (player, _) => Map(player));
        Exchange.On<C_MERGE_ITEM_MOVE, S_MERGE_ITEM_MOVE>(Move);
        Exchange.On<C_MAGNETIC_ADSORPTION, S_MAGNETIC_ADSORPTION>(Gather);
        Exchange.On<C_MERGE_UNLOCK_FOG, S_MERGE_UNLOCK_FOG>(UnlockFog);
        Exchange.On<C_ITEM_WAIT_FOR_PLACE, S_ITEM_WAIT_FOR_PLACE>(FindPlaces);
        Exchange.On<C_MAP_OPEN_BUBBLE, S_MAP_OPEN_BUBBLE>(OpenBubble);
        Exchange.On<C_OPEN_HEALING_BOBBLE, S_OPEN_HEALING_BOBBLE>(OpenHealingBubble);
        Exchange.On<C_USE_HEAL, S_USE_HEAL>(Heal);
    }

    private static S_MERGE_MAP_INFO Map(Player player)
    {
        var info = new S_MERGE_MAP_INFO { GoldLimit = Player.RoomFor(CurrencyType.Gold), WoodLimit = Player.RoomFor(CurrencyType.Wood) };
        // Dew that was given and never fell comes back in bubbles.
        player.Data.Bubbles.AddRange(player.Data.Heals.Values.Select(power =>
            new BubbleData { BubbleId = player.NewId(), Healing = power }));
        player.Data.Heals.Clear();
        GivingExchanges.CatchUp(player);
        ChargeExchanges.SpendLeftovers(player);
        info.Map.AddRange(player.Data.Tiles);
        info.Elfs.AddRange(player.Data.Elfs);
        info.Items.AddRange(player.Data.Items);
        info.Bubbles.AddRange(player.Data.Bubbles.Select(Player.Describe));
        info.UnlockFogAreaIds.AddRange(player.Data.OpenFogAreas);
        return info;
    }

    // All are lifted first: what is pushed aside may take the place that was left.
    private static S_MERGE_ITEM_MOVE Move(Player player, C_MERGE_ITEM_MOVE request)
    {
        var moved = player.At(request.MoveItem.BeforeCoord);
        var forced = request.ForcedItem.Select(each => (Item: player.At(each.BeforeCoord), each.AfterCoord, each.Type)).ToArray();
        foreach (var item in forced.Select(static each => each.Item).Prepend(moved))
        {
            Refused.Unless(item is { Location: Player.OnLand, Lock: not true } && !World.ItemOf(item.ConfigId).Unmovable, Refused.Place,
                $"{item} can't be moved.");
            player.Lift(item);
        }
        player.Place(moved, request.MoveItem.AfterCoord.X ?? 0, request.MoveItem.AfterCoord.Y ?? 0);
        foreach (var (item, after, type) in forced)
        {
            if (type == 1)
            {
                player.Place(item, after.X ?? 0, after.Y ?? 0);
            }
        }
        var reply = new S_MERGE_ITEM_MOVE { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        if (player.Pack([.. forced.Where(static each => each.Type != 1).Select(static each => each.Item)]) is { } bubble)
        {
            reply.Resource.AddBubble.Add(bubble);
        }
        return reply;
    }

    // One magnet brings everything of a kind together.
    private static S_MAGNETIC_ADSORPTION Gather(Player player, C_MAGNETIC_ADSORPTION request)
    {
        Refused.Unless(player[CurrencyType.Magnet] > 0, Refused.NotEnough, "There is no magnet.");
        var moves = request.MoveItem.Select(move => (Item: player.Get(move.ItemId), move.AfterCoord, move.Type)).ToArray();
        foreach (var (item, _, _) in moves)
        {
            Refused.Unless(item is { Location: Player.OnLand, Lock: not true } && !World.ItemOf(item.ConfigId).Unmovable, Refused.Place,
                $"{item} can't be moved.");
            player.Lift(item);
        }
        foreach (var (item, after, _) in moves.Where(static move => move.Type == 1))
        {
            player.Place(item, after.X ?? 0, after.Y ?? 0);
        }
        var reply = new S_MAGNETIC_ADSORPTION { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        player.Give((int)CurrencyType.Magnet, -1, reply.Resource);
        if (player.Pack([.. moves.Where(static move => move.Type != 1).Select(static move => move.Item)]) is { } bubble)
        {
            reply.Resource.AddBubble.Add(bubble);
        }
        return reply;
    }

    private static S_MERGE_UNLOCK_FOG UnlockFog(Player player, C_MERGE_UNLOCK_FOG request)
    {
        int id = (int)request.FogAreaId;
        var row = World.Tables.DTFogArea.GetOrDefault(id) ?? throw new Refused(Refused.Mismatch, $"There is no area {id}.");
        var reply = new S_MERGE_UNLOCK_FOG();
        if (!player.Data.OpenFogAreas.Contains(id))
        {
            Refused.Unless(row.UnlockCondition == Condition.Power
                && (row.PreviousId == 0 || player.Data.OpenFogAreas.Contains(row.PreviousId)),
                Refused.Condition, "Another area comes first.");
            Refused.Unless(player[CurrencyType.Power] >= int.Parse(row.ConditionParam, System.Globalization.CultureInfo.InvariantCulture),
                Refused.Condition, "Too little power.");
            List<ITEM> found = [];
            player.OpenArea(id, found);
            reply.AddItems.AddRange(found);
        }
        reply.UnlockFogAreaIds.Add(request.FogAreaId);
        reply.AddMap.AddRange(player.TilesOf(id));
        return reply;
    }

    private static S_ITEM_WAIT_FOR_PLACE FindPlaces(Player player, C_ITEM_WAIT_FOR_PLACE request)
    {
        List<ITEM> homeless = [];
        foreach (var place in request.Places)
        {
            var item = player.Get(place.ItemId);
            Refused.Unless(item.Location == Player.Waiting, Refused.Mismatch, $"{item} has a place.");
            if (place.Type == 1)
            {
                player.Place(item, place.X ?? 0, place.Y ?? 0);
            }
            else
            {
                homeless.Add(item);
            }
        }
        return new S_ITEM_WAIT_FOR_PLACE { OperationCode = request.OperationCode, Bubble = player.Pack(homeless) };
    }

    private static S_MAP_OPEN_BUBBLE OpenBubble(Player player, C_MAP_OPEN_BUBBLE request)
    {
        var bubble = BubbleOf(player, request.BubbleId);
        var reply = new S_MAP_OPEN_BUBBLE { OperationCode = request.OperationCode };
        foreach (var coord in request.Coord)
        {
            Refused.Unless(bubble.Items.Remove(coord.BubbleItemIndex ?? -1, out var item), Refused.Mismatch, "That isn't in the bubble.");
            player.Unpack(item!, new COORD { X = coord.X, Y = coord.Y });
            reply.ChangeItems.Add(item);
        }
        if (bubble.Items.Count == 0)
        {
            player.Data.Bubbles.Remove(bubble);
        }
        reply.ChangeBubble = Player.Describe(bubble);
        return reply;
    }

    private static S_OPEN_HEALING_BOBBLE OpenHealingBubble(Player player, C_OPEN_HEALING_BOBBLE request)
    {
        var bubble = BubbleOf(player, request.BubbleId);
        Refused.Unless(bubble.Healing > 0, Refused.Mismatch, "There is no dew in it.");
        player.Data.Bubbles.Remove(bubble);
        var reply = new S_OPEN_HEALING_BOBBLE { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        player.Give((int)CurrencyType.HealPower, bubble.Healing, reply.Resource);
        return reply;
    }

    private static BubbleData BubbleOf(Player player, string id) =>
        player.Data.Bubbles.FirstOrDefault(bubble => bubble.BubbleId == id)
            ?? throw new Refused(Refused.Mismatch, $"There is no bubble '{id}'.");

    private static S_USE_HEAL Heal(Player player, C_USE_HEAL request)
    {
        Refused.Unless(player.Data.Heals.Remove(request.HealPowerId, out int power), Refused.Mismatch, "That dew is used up.");
        Refused.Unless(request.Coord.All(static coord => coord.HealPower > 0)
            && request.Coord.Sum(static coord => (long)coord.HealPower!.Value) <= power, Refused.NotEnough, "Too little dew.");
        foreach (var coord in request.Coord)
        {
            player.Heal(coord.X ?? 0, coord.Y ?? 0, coord.HealPower!.Value);
        }
        return new S_USE_HEAL { OperationCode = request.OperationCode, Resource = new RESOURCE() };
    }
}
