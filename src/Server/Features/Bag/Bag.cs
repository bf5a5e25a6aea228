using GameExpand;

namespace Vantry.Server;

/// <summary>The travelling bag, which keeps items that the player took off the maps.</summary>
internal sealed class Bag : Feature
{
    public Bag()
    {
        OnQuery<C_PACK_ITEM_LIST, S_PACK_ITEM_LIST>(
            static (player, _) =>
                new S_PACK_ITEM_LIST
                {
                    PackItemCountMax = LimitOf(player),
                    PackItemList = { player.Get<BagData>().Things.Select(Describe) },
                }
        );
        OnCommand<C_MAP_ITEM_ADD_PACK, S_MAP_ITEM_ADD_PACK>(PutIn, GameFunctionType.Backpack);
        OnCommand<C_PACK_TACK_OUT, S_PACK_TACK_OUT>(TakeOut, GameFunctionType.Backpack);
        OnCommand<C_ADD_PACK_ITEM_COUNT, S_ADD_PACK_ITEM_COUNT>(Expand, GameFunctionType.Backpack);
    }

    /// <summary>
    /// Items that the player can use: first those on the island, then those in the bag, then those that wait until the player is on the island.
    /// </summary>
    public static IEnumerable<ITEM> UsableItems(Player player) =>
        UsableIslandItems(player)
            .Where(static item => item.Location == ItemLocation.OnLand)
            .Concat(player.Get<BagData>().Things.Select(static packed => packed.Item))
            .Concat(UsableIslandItems(player).Where(static item => item.Location == ItemLocation.Waiting));

    /// <summary>Items of the island that can be used from anywhere: those that aren't locked, and don't lie on dead land.</summary>
    public static IEnumerable<ITEM> UsableIslandItems(Player player) =>
        player.Island.Items.Where(static item => item is { Location: ItemLocation.OnLand or ItemLocation.Waiting, Lock: not true });

    /// <summary>Uses up an item from the island or the bag.</summary>
    public static void Use(Player player, ITEM item)
    {
        var things = player.Get<BagData>().Things;
        if (things.FirstOrDefault(packed => packed.Item == item) is { } packed)
        {
            things.Remove(packed);
        }
        else
        {
            player.Island.Remove(item);
        }
    }

    /// <summary>Takes a price, which may also be an item on the island or in the bag. Refuses if the player has too few.</summary>
    public static void Pay(Player player, int configId, int count, RESOURCE resource)
    {
        if (World.Tables.GetConfigIdType(configId) != ConfigIdType.ItemId)
        {
            player.Pay(configId, count, resource);
            return;
        }

        ITEM[] things = [.. UsableItems(player).Where(item => item.ConfigId == configId).Take(count)];
        Refused.Unless(
            things.Length == count,
            Refusal.NotEnough,
            $"The price is {count} of {configId}, and the player has {things.Length}."
        );
        foreach (var item in things)
        {
            Use(player, item);
            resource.DeleteItemIds.Add(item.ItemId);
        }
    }

    public static bool IsFull(Player player) => player.Get<BagData>().Things.Count >= CapacityOf(player);

    /// <summary>Puts an item into the bag. It must have been removed from its map.</summary>
    public static PackedData Pack(Player player, ITEM item)
    {
        Refused.Unless(!IsFull(player), Refusal.NotNow, "The bag is full.");
        var packed = new PackedData { Item = item, PackedAt = World.Now };
        player.Get<BagData>().Things.Add(packed);
        return packed;
    }

    /// <summary>Takes an item out of the bag. Refuses if it isn't there.</summary>
    public static ITEM Unpack(Player player, string itemId)
    {
        var things = player.Get<BagData>().Things;
        var packed =
            things.FirstOrDefault(each => each.Item.ItemId == itemId)
            ?? throw new Refused(Refusal.Mismatch, $"'{itemId}' isn't in the bag.");
        things.Remove(packed);
        return packed.Item;
    }

    private static int LimitOf(Player player) => BagRules.BaseCapacity(World.Tables, player.Get<BagData>().Expansions);

    private static int CapacityOf(Player player) => BagRules.Capacity(LimitOf(player), player.Bonuses);

    private static PACK_ITEM Describe(PackedData packed) =>
        new()
        {
            ItemId = packed.Item.ItemId,
            ConfigId = (int)packed.Item.ConfigId,
            CreatedAt = packed.PackedAt,
        };

    private static S_MAP_ITEM_ADD_PACK PutIn(Player player, C_MAP_ITEM_ADD_PACK request)
    {
        var item = player.Island.Get(request.ItemId);
        Refused.Unless(
            item is { Location: ItemLocation.OnLand, Lock: not true } && !World.ItemDefOf(item.ConfigId).CantStorage,
            Refusal.NotNow,
            $"{item} is locked, can't be stored, or isn't on living land."
        );
        player.Island.Remove(item);
        // The item isn't reported as deleted, because the client shows how it moves into the bag.
        return new S_MAP_ITEM_ADD_PACK { PackItem = Describe(Pack(player, item)), Resource = new RESOURCE() };
    }

    private static S_PACK_TACK_OUT TakeOut(Player player, C_PACK_TACK_OUT request)
    {
        var item = Unpack(player, request.ItemId);
        player.Island.AddWaiting(item);
        return new S_PACK_TACK_OUT { Resource = new RESOURCE { WaitPlaceItems = { item } } };
    }

    private static S_ADD_PACK_ITEM_COUNT Expand(Player player, C_ADD_PACK_ITEM_COUNT request)
    {
        player.Pay(CurrencyType.BagExpansionItem, World.Tables.DTGlobalConstant.Data.PackingExpansionCount, new RESOURCE());
        var data = player.Get<BagData>();
        data.Expansions++;
        return new S_ADD_PACK_ITEM_COUNT
        {
            // In this reply the field holds the number of expansions, not the size of the bag.
            PackItemCountMax = data.Expansions,
            PackExpand = player[CurrencyType.BagExpansionItem],
        };
    }
}
