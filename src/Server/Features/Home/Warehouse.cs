/*
 * Stores goods by id in HomeData.Goods and sells them for copper. Goods given to a player arrive
 * through the OnGive handler, which changes the stock and notes the change for the client.
 * Capacity and used space are worked out anew whenever they are asked for, so no stored total has
 * to be kept in step.
 */
using Home;
using HomeBuild;

namespace Vantry.Server;

/// <summary>The big cupboard, in which all goods of the street are stored.</summary>
internal sealed class Warehouse : Facility
{
    public Warehouse()
        : base(BuildType.Warehouse)
    {
        OnGive(
            ConfigIdType.HomeItemId,
            static (player, id, count, resource) =>
            {
                var goods = player.Get<HomeData>().Goods;
                // An id without an entry starts from 0. The client is told the change and not the
                // new total, and an entry that falls to 0 or below is removed.
                goods[id] = goods.GetValueOrDefault(id) + count;
                resource.ChangeHomeProps.Add(new HOME_PROP { PropId = id, Quantity = count });
                if (goods[id] <= 0)
                {
                    goods.Remove(id);
                }
            }
        );
        OnCommand<C_HOME_PROP_SELL, S_HOME_PROP_SELL>(Sell);
    }

    /// <summary>How many more goods fit.</summary>
    public static int FreeSpaceOf(Player player) => CapacityOf(player) - UsedBy(player);

    public override void Describe(House house, BUILD_INFO info) =>
        info.WarehouseInfo = new WAREHOUSE_INFO
        {
            BuildItemId = house.Item.ItemId,
            ConfigId = house.Row.BuildID,
            Location = house.Item.Location,
            Level = house.Data.Level,
            ElfId = house.Data.ElfId,
            WarehouseMax = CapacityOf(house.Player),
            WarehouseCurrent = UsedBy(house.Player),
            HomeProps =
            {
                house.Player.Get<HomeData>().Goods.Select(static each => new HOME_PROP { PropId = each.Key, Quantity = each.Value }),
            },
        };

    /// <summary>
    /// Only goods marked TakeUpSpace fill the cupboard; others, and ids without a row, count as
    /// nothing.
    /// </summary>
    private static int UsedBy(Player player) =>
        player
            .Get<HomeData>()
            .Goods.Sum(static each => World.Tables.DTHomeItemDef.GetOrDefault(each.Key) is { TakeUpSpace: true } ? each.Value : 0);

    /// <summary>
    /// Without a warehouse to ask, the player's general bonuses are used.
    /// </summary>
    private static int CapacityOf(Player player) =>
        HomeRules.WarehouseCapacity(World.Tables, House.Find(player, BuildType.Warehouse)?.Bonuses ?? player.Bonuses);

    private static S_HOME_PROP_SELL Sell(Player player, C_HOME_PROP_SELL request)
    {
        var row = World.Tables.DTHomeItemDef.GetOrDefault(request.PropId);
        // An unknown good gets the price 0, which the check below refuses. A good without a known
        // recipe is priced at 0 stars.
        int price =
            row == null
                ? 0
                : KitchenRules.PriceOf(World.Tables, row, player.Get<KitchensData>().Recipes.GetValueOrDefault(row.ID)?.Stars ?? 0);
        Refused.Unless(price > 0 && request.Quantity > 0, Refusal.Mismatch, $"{request.Quantity} of {request.PropId} can't be sold.");
        var reply = new S_HOME_PROP_SELL { Resource = new RESOURCE() };
        // The goods are taken before the copper is given, so a refused payment brings no copper.
        player.Pay(request.PropId, request.Quantity, reply.Resource);
        player.Give((int)CurrencyType.CopperCoin, price * request.Quantity, reply.Resource);
        return reply;
    }
}
