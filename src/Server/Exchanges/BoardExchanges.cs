using Merge;
using MergeItem;
using COORD = CommonMap.COORD;

namespace Vantry.Server;

/// <summary>Everything on the board but merging.</summary>
internal static class BoardExchanges
{
    // Clocks differ a little.
    private const int c_Patience = 2;

    public static void Register()
    {
        Exchange.On<C_MERGE_MAP_INFO, S_MERGE_MAP_INFO>(static (player, _) => Map(player));
        Exchange.On<C_MERGE_ITEM_MOVE, S_MERGE_ITEM_MOVE>(Move);
        Exchange.On<C_MERGE_UNLOCK_FOG, S_MERGE_UNLOCK_FOG>(UnlockFog);
        Exchange.On<C_ITEM_WAIT_FOR_PLACE, S_ITEM_WAIT_FOR_PLACE>(FindPlaces);
        Exchange.On<C_MAP_OPEN_BUBBLE, S_MAP_OPEN_BUBBLE>(OpenBubble);
        Exchange.On<C_OPEN_HEALING_BOBBLE, S_OPEN_HEALING_BOBBLE>(OpenHealingBubble);
        Exchange.On<C_ITEM_CLICK_GENERATE, S_ITEM_CLICK_GENERATE>(Tap);
        Exchange.On<C_ITEM_NEARBY_CREATE, S_ITEM_NEARBY_CREATE>(CreateNearby);
        Exchange.On<C_ITEM_DIE_TIME, S_ITEM_DIE_TIME>(Die);
        Exchange.On<C_USE_HEAL, S_USE_HEAL>(Heal);
        Exchange.On<C_ITEM_LOCK, S_ITEM_LOCK>(static (player, request) =>
        {
            var item = player.Get(request.ItemId);
            Refused.Unless(!World.ItemOf(item.ConfigId).CantLock, Refused.NotNow, $"{item} can't be locked.");
            item.Lock = request.Lock ?? false;
            return new S_ITEM_LOCK();
        });
        Exchange.On<C_ITEM_SELL, S_ITEM_SELL>(Sell);
        Exchange.On<C_UNLOCK_COPY_ITEM, S_UNLOCK_COPY_ITEM>(UnlockCopy);
        Exchange.On<C_DELETE_COPY_ITEM, S_DELETE_COPY_ITEM>(static (player, request) =>
        {
            var pot = player.Get(request.ItemId);
            Refused.Unless(pot.ExpireTime > 0 && World.Now + c_Patience >= pot.ExpireTime, Refused.NotNow, "The copy has time left.");
            player.Remove(pot);
            return new S_DELETE_COPY_ITEM();
        });
    }

    private static S_MERGE_MAP_INFO Map(Player player)
    {
        var info = new S_MERGE_MAP_INFO { GoldLimit = Player.RoomFor(CurrencyType.Gold), WoodLimit = Player.RoomFor(CurrencyType.Wood) };
        // Dew that was given and never fell comes back in bubbles.
        player.Data.Bubbles.AddRange(player.Data.Heals.Values.Select(power => new BubbleData { BubbleId = player.NewId(), Healing = power }));
        player.Data.Heals.Clear();
        info.Map.AddRange(player.Data.Tiles);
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

    private static S_MERGE_UNLOCK_FOG UnlockFog(Player player, C_MERGE_UNLOCK_FOG request)
    {
        int id = (int)request.FogAreaId;
        var row = World.Tables.DTFogArea.GetOrDefault(id) ?? throw new Refused(Refused.Mismatch, $"There is no area {id}.");
        var reply = new S_MERGE_UNLOCK_FOG();
        if (!player.Data.OpenFogAreas.Contains(id))
        {
            Refused.Unless(row.UnlockCondition == Condition.Power && (row.PreviousId == 0 || player.Data.OpenFogAreas.Contains(row.PreviousId)),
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
        player.Data.Bubbles.FirstOrDefault(bubble => bubble.BubbleId == id) ?? throw new Refused(Refused.Mismatch, $"There is no bubble '{id}'.");

    private static S_ITEM_CLICK_GENERATE Tap(Player player, C_ITEM_CLICK_GENERATE request)
    {
        var item = player.At(new COORD { X = request.X, Y = request.Y });
        var row = World.ItemOf(item.ConfigId);
        int now = World.Now;
        Recharge(item, row, now);
        Refused.Unless(row.TapCreate != 0 && item is { Location: Player.OnLand, CanClickCount: > 0 }, Refused.NotNow, $"{item} gives nothing now.");
        // The first tap on a full store starts its clock.
        if (item.CanClickCount >= row.TapStorageCount)
        {
            item.LastClickTime = (uint)now;
        }
        item.CanClickCount--;
        var reply = new S_ITEM_CLICK_GENERATE { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        if (row.TapMaxCount > 0 && --item.ResidueClickCount <= 0 && row.TapMaxThenDie)
        {
            player.Remove(item);
            reply.Resource.DeleteItemIds.Add(item.ItemId);
        }
        else
        {
            reply.Resource.ChangeItems.Add(item);
        }
        player.Give(row.TapCreate, Math.Max(1, row.TapCreationCount), reply.Resource);
        return reply;
    }

    private static void Recharge(ITEM item, DRItemDef row, int now)
    {
        if (row.TapRechargeCD > 0)
        {
            int ticks = (now + c_Patience - (int)item.LastClickTime) / row.TapRechargeCD;
            int most = row.TapMaxCount > 0 ? Math.Min(row.TapStorageCount, item.ResidueClickCount) : row.TapStorageCount;
            item.CanClickCount = (uint)Math.Max((int)item.CanClickCount, Math.Min(most, (int)item.CanClickCount + ticks));
            item.LastClickTime += (uint)(ticks * row.TapRechargeCD);
        }
    }

    private static S_ITEM_NEARBY_CREATE CreateNearby(Player player, C_ITEM_NEARBY_CREATE request)
    {
        var reply = new S_ITEM_NEARBY_CREATE { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        int now = World.Now;
        foreach (var batch in request.Batch)
        {
            var item = player.Get(batch.ItemId);
            var row = World.ItemOf(item.ConfigId);
            Refused.Unless(
                row.NearbyCreate != 0 && item.Location == Player.OnLand && (row.NearbyMaxCount == 0 || item.NearbyCreateResidueCount > 0)
                && now + c_Patience >= item.NearbyCreateLastTime + row.NearbyCreateCD && batch.NewItemCoords.Count <= row.NearbyCreationNum,
                    Refused.NotNow, $"{item} makes nothing now.");
            item.NearbyCreateLastTime = now;
            item.NearbyCreateResidueCount -= row.NearbyMaxCount > 0 ? 1 : 0;
            reply.Resource.ChangeItems.Add(item);
            reply.Resource.AddItems.AddRange(batch.NewItemCoords.Select(coord => player.Create(row.NearbyCreate, new COORD { X = coord.X, Y = coord.Y })));
        }
        return reply;
    }

    private static S_ITEM_DIE_TIME Die(Player player, C_ITEM_DIE_TIME request)
    {
        var reply = new S_ITEM_DIE_TIME { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        foreach (var batch in request.Batch)
        {
            var item = player.Get(batch.ItemId);
            Refused.Unless(item.DieTime > 0 && World.Now + c_Patience >= item.DieTime, Refused.NotNow, $"{item} has time left.");
            player.Remove(item);
            reply.Resource.DeleteItemIds.Add(item.ItemId);
            foreach (var (id, count) in RewardText.Parse(World.ItemOf(item.ConfigId).DieCreate))
            {
                player.Give(id, count, reply.Resource);
            }
        }
        return reply;
    }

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

    private static S_UNLOCK_COPY_ITEM UnlockCopy(Player player, C_UNLOCK_COPY_ITEM request)
    {
        var pot = player.At(request.BeforeCoord);
        Refused.Unless(pot.ConfigId == World.Tables.DTGlobalConstant.Data.CopyJarID && World.Now <= pot.ExpireTime + c_Patience, Refused.NotNow,
            "There is no copy any more.");
        int cost = World.ItemOf(pot.ItemConfigId).CopyCost;
        Refused.Unless(player[CurrencyType.Diamond] >= cost, Refused.NotEnough, "Too few diamonds.");
        var reply = new S_UNLOCK_COPY_ITEM { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        player.Remove(pot);
        reply.Resource.DeleteItemIds.Add(pot.ItemId);
        player.Give((int)CurrencyType.Diamond, -cost, reply.Resource);
        var copy = player.Create((int)pot.ItemConfigId, request.AfterCoord);
        if (request.AfterCoord != null)
        {
            reply.Resource.AddItems.Add(copy);
        }
        else
        {
            reply.Resource.AddBubble.Add(player.Pack([copy]));
        }
        return reply;
    }

    private static S_ITEM_SELL Sell(Player player, C_ITEM_SELL request)
    {
        var item = player.Get(request.ItemId);
        var row = World.ItemOf(item.ConfigId);
        Refused.Unless(row.CouldSell && item is { Location: Player.OnLand, Lock: not true }, Refused.NotNow, $"{item} can't be sold.");
        bool isLastHouse = row.IsElfHouse && player.Data.Items.Count(static each =>
            each.Location == Player.OnLand && World.ItemOf(each.ConfigId).IsElfHouse) <= 1;
        Refused.Unless(!isLastHouse, Refused.NotNow, "The elves need one home.");
        player.Remove(item);
        var reply = new S_ITEM_SELL { Resource = new RESOURCE() };
        reply.Resource.DeleteItemIds.Add(item.ItemId);
        player.Give((int)CurrencyType.Gold, row.SellValue, reply.Resource);
        return reply;
    }
}
