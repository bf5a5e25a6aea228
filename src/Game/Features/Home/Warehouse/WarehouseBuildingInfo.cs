using CommonMap;
using Home;

namespace Vantry.Game;

/// <summary>The big cupboard, and all that the street has made.</summary>
public sealed class WarehouseBuildingInfo : BuildingInfo
{
    private const int c_PercentRight = 1000, c_AddedRight = 1001;

    public WarehouseBuildingInfo(WAREHOUSE_INFO server) : base(server.BuildItemId, server.ConfigId, server.Level, server.ElfId, server.Location)
    {
        CurrCapacity = server.WarehouseCurrent;
        foreach (var prop in server.HomeProps.Where(static prop => prop.Quantity >= 1))
        {
            Props[prop.PropId] = HomePropInfo.Create(prop);
        }
    }

    public WarehouseBuildingInfo(ItemInfo item) : base(item)
    {
    }

    public Dictionary<int, HomePropInfo> Props { get; } = [];
    public RedDotNode RedDot { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.Warehouse));

    /// <summary>What is in it that takes up room.</summary>
    public int CurrCapacity { get; set; }
    public int SurplusCapacity => MaxCapacity - CurrCapacity;

    public int MaxCapacity
    {
        get
        {
            var player = UserDataManager.Instance;
            int added = player.GetEffectiveRightsValue((RightsType.AddAttr, c_AddedRight)) + (int)player.CalculateAttrValue(AttrType.WarehouseCapacity, true);
            decimal percent = player.GetEffectiveRightsValue((RightsType.AddAttr, c_PercentRight))
                + 100 * (decimal)player.CalculateAttrValue(AttrType.WarehouseCapacity, false);
            foreach (var work in ElfMgr.Instance.GetElf(WorkInBuildElfId)?.DRElf.WorkAttr ?? [])
            {
                if (GameEntry.ConfigTable.Tables.DTAttributeDef.GetOrDefault(work.Attr) is { AttrType: AttrType.WarehouseCapacity } row)
                {
                    added += row.IsFixedValue ? (int)row.Value(work.Num) : 0;
                    percent += row.IsFixedValue ? 0 : 100 * (decimal)row.Value(work.Num);
                }
            }
            return HomeRules.Capacity(GameEntry.ConfigTable.Tables, added, percent);
        }
    }

    public int GetPropCount(int configId) => Props.GetValueOrDefault(configId)?.Num ?? 0;

    /// <summary>More or less of some things.</summary>
    public void UpdateWarehouseProp(IEnumerable<HOME_PROP> changes)
    {
        foreach (var change in changes)
        {
            if (GameEntry.ConfigTable.Tables.DTHomeItemDef.GetOrDefault(change.PropId) is not { } row)
            {
                Log.Error($"不存在配置id为 {change.PropId} 的家园道具");
                continue;
            }
            CurrCapacity += row.TakeUpSpace ? change.Quantity : 0;
            if (Props.TryGetValue(change.PropId, out var prop))
            {
                prop.Num += change.Quantity;
            }
            else
            {
                Props.Add(change.PropId, prop = HomePropInfo.Create(change));
            }
            if (prop.Num < 1)
            {
                Props.Remove(change.PropId);
                prop.Release();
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
