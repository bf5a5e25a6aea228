/*
 * Keeps the stock of goods and the room they use in step with the server. The constructor takes
 * the used room as the server gives it, and later changes reach UpdateWarehouseProp as
 * differences, which it adds to the room and the goods before it fires events for each good. The
 * capacity isn't stored but computed from the tables and the bonuses at each read.
 */
using CommonMap;
using Home;

namespace Vantry.Game;

/// <summary>The record of the warehouse, with all goods that the buildings have made.</summary>
public sealed class WarehouseBuildingInfo : BuildingInfo
{
    public WarehouseBuildingInfo(WAREHOUSE_INFO server)
        : base(server.BuildItemId, server.ConfigId, server.Level, server.ElfId, server.Location)
    {
        CurrCapacity = server.WarehouseCurrent;
        // Goods that are no longer in the tables are skipped, so that the others still load.
        foreach (var prop in server.HomeProps)
        {
            if (prop.Quantity >= 1 && GameEntry.ConfigTable.Tables.DTHomeItemDef.GetOrDefault(prop.PropId) != null)
            {
                Props[prop.PropId] = new HomePropInfo(prop);
            }
        }
    }

    public WarehouseBuildingInfo(ItemInfo item)
        : base(item) { }

    public Dictionary<int, HomePropInfo> Props { get; } = [];
    public RedDotNode RedDot { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.Warehouse));

    /// <summary>The number of goods that take up room.</summary>
    public int CurrCapacity { get; set; }
    public int SurplusCapacity => MaxCapacity - CurrCapacity;

    public int MaxCapacity => HomeRules.WarehouseCapacity(GameEntry.ConfigTable.Tables, Bonuses);

    public int GetPropCount(int configId) => Props.GetValueOrDefault(configId)?.Num ?? 0;

    /// <summary>Updates the numbers of some goods.</summary>
    public void UpdateWarehouseProp(IEnumerable<HOME_PROP> changes)
    {
        foreach (var change in changes)
        {
            if (GameEntry.ConfigTable.Tables.DTHomeItemDef.GetOrDefault(change.PropId) is not { } row)
            {
                Log.Error($"不存在配置id为 {change.PropId} 的家园道具");
                continue;
            }

            // Goods whose row has TakeUpSpace off change their own number but not the used room.
            CurrCapacity += row.TakeUpSpace ? change.Quantity : 0;
            if (Props.TryGetValue(change.PropId, out var prop))
            {
                prop.Num += change.Quantity;
            }
            else
            {
                // With no entry yet, the difference is the whole number, so it becomes the Num of
                // the new entry.
                Props.Add(change.PropId, prop = new HomePropInfo(change));
            }

            // Used-up goods leave the dictionary: with 3 in stock, a change of -3 gives 0 and
            // removes the entry. GetPropCount below then gives 0 for both events.
            if (prop.Num < 1)
            {
                Props.Remove(change.PropId);
            }

            int count = GetPropCount(change.PropId);
            GameEntry.Event.Fire(this, HomePropUpdateEventArgs.Create(row, count));
            GameEntry.Event.Fire(this, GameResourceUpdateEventArgs.Create(change.PropId, count));
        }
    }

    public static void OnUserAttrUpdate(UserAttrUpdateEventArgs e)
    {
        if (e.AttrType == AttrType.WarehouseCapacity)
        {
            GameEntry.Event.Fire(e, WarehouseCapacityUpdateEventArgs.Create());
        }
    }
}
