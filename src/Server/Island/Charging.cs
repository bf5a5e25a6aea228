using MergeItem;

namespace Vantry.Server;

/// <summary>Items that give something once they are charged with power or with other items.</summary>
internal sealed class Charging : Feature
{
    private const int c_ChargingPower = (int)CurrencyType.ChargingPower;

    public Charging()
    {
        OnCommand<C_USE_CHARGE, S_USE_CHARGE>(UsePower);
        OnCommand<C_USE_ITEM_CHARGE, S_USE_ITEM_CHARGE>(UseItems);
        OnCommand<C_GET_CHARGE_REWARD, S_GET_CHARGE_REWARD>(Collect);
    }

    /// <summary>Power that was given but not used goes to items that need it. The rest waits for later ones.</summary>
    public static void SpendLeftovers(Player player)
    {
        int power = player.Data.Charges.Values.Sum();
        player.Data.Charges.Clear();
        Spend(player, power, new RESOURCE());
    }

    /// <summary>Gives the player the reward of a full item that is about to be removed, or what it was charged with.</summary>
    public static void GiveContents(Player player, ITEM item, RESOURCE resource)
    {
        var (id, neededCharge) = NeedOf(item);
        if (item.Charge <= 0)
        {
            return;
        }

        if (item.Charge >= neededCharge)
        {
            player.Give(World.ItemDefOf(item.ConfigId).ChargingCreate, 1, resource);
        }
        else
        {
            player.Give(id, item.Charge, resource);
        }
    }

    private static void Spend(Player player, int power, RESOURCE resource)
    {
        foreach (
            var item in player.Island.Items.Where(static item => item.Location == ItemLocation.OnLand && NeedOf(item).Id == c_ChargingPower)
        )
        {
            power -= Fill(item, power, resource);
        }

        if (power > 0)
        {
            player.Data.Charges.Add(player.NewId(), power);
        }
    }

    private static int Fill(ITEM item, int power, RESOURCE resource)
    {
        int share = Math.Min(power, MissingIn(item));
        if (share > 0)
        {
            item.Charge += share;
            resource.ChangeItems.Add(item);
        }

        return share;
    }

    private static S_USE_CHARGE UsePower(Player player, C_USE_CHARGE request)
    {
        Refused.Unless(
            player.Data.Charges.Remove(request.ChargeId, out int power),
            Refusal.Mismatch,
            $"There is no power '{request.ChargeId}', or it was used."
        );
        long used = request.ItemList.Sum(static each => (long)each.ChargeQuantity);
        Refused.Unless(
            request.ItemList.All(static each => each.ChargeQuantity > 0) && used <= power,
            Refusal.NotEnough,
            $"{used} of {power} power are asked for, and each item must get some."
        );
        // Power that the client doesn't use is kept. Items that have just come from a merge need it, but the client doesn't show them yet.
        if (used < power)
        {
            player.Data.Charges.Add(player.NewId(), power - (int)used);
            power = (int)used;
        }

        var reply = new S_USE_CHARGE { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        foreach (var charged in request.ItemList.GroupBy(static each => each.ItemId))
        {
            var item = player.Island.Get(charged.Key);
            Refused.Unless(
                item.Location == ItemLocation.OnLand && NeedOf(item).Id == c_ChargingPower,
                Refusal.NotNow,
                $"{item} isn't charged with power."
            );
            power -= Fill(item, charged.Sum(static each => each.ChargeQuantity), reply.Resource);
        }

        // Earlier power may have filled these items while the request was on its way. What is left goes to others.
        Spend(player, power, reply.Resource);
        return reply;
    }

    private static S_USE_ITEM_CHARGE UseItems(Player player, C_USE_ITEM_CHARGE request)
    {
        ITEM[] used = [.. request.ConsumeItemIds.Distinct().Select(player.Island.Get)];
        var item = player.Island.Get(request.ItemId);
        Refused.Unless(
            used.Length > 0
                && used.All(each =>
                    each is { Location: ItemLocation.OnLand, Lock: not true } && each != item && each.ConfigId == used[0].ConfigId
                ),
            Refusal.Mismatch,
            "Items are charged with unlocked items of one kind on living land."
        );
        var reply = new S_USE_ITEM_CHARGE { ItemId = request.ItemId, Resource = new RESOURCE() };
        Charge(item, (int)used[0].ConfigId, used.Length, reply.Resource);
        foreach (var usedItem in used)
        {
            player.Island.Remove(usedItem);
            reply.Resource.DeleteItemIds.Add(usedItem.ItemId);
        }

        return reply;
    }

    private static S_GET_CHARGE_REWARD Collect(Player player, C_GET_CHARGE_REWARD request)
    {
        var item = player.Island.Get(request.ItemId);
        var row = World.ItemDefOf(item.ConfigId);
        Refused.Unless(
            item.Location == ItemLocation.OnLand && row.CanCharge && item.Charge >= NeedOf(item).Num,
            Refusal.NotNow,
            $"{item} isn't fully charged."
        );
        item.Charge = 0;
        item.ChargeCdTime = World.Now + row.ChargingCD;
        var reply = new S_GET_CHARGE_REWARD
        {
            ItemId = request.ItemId,
            Resource = new RESOURCE { ChangeItems = { item } },
        };
        player.Give(row.ChargingCreate, 1, reply.Resource);
        player.ReportDeed(Condition.Use, row.ID);
        return reply;
    }

    private static void Charge(ITEM item, int id, int count, RESOURCE resource)
    {
        Refused.Unless(
            item.Location == ItemLocation.OnLand && NeedOf(item).Id == id && MissingIn(item) >= count,
            Refusal.NotNow,
            $"{item} can't be charged with {count} of {id} now."
        );
        item.Charge += count;
        resource.ChangeItems.Add(item);
    }

    // The thing that charges an item, and how much of it is needed in all.
    private static (int Id, int Num) NeedOf(ITEM item) =>
        World.Tables.DTRewardGroup.GetOrDefault(World.ItemDefOf(item.ConfigId).ChargingRequire)?.RewardList is [[var need, ..], ..]
            ? (need.ID, need.Num)
            : default;

    // An item can't be charged for a while after it has given something. After an update it may hold more than it needs.
    private static int MissingIn(ITEM item) =>
        World.Now + World.ClockTolerance >= item.ChargeCdTime ? Math.Max(0, NeedOf(item).Num - item.Charge) : 0;
}
