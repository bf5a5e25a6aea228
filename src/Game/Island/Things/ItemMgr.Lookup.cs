/*
 * Looks up managed items in dictionaries by id, kind or role, without changing them. GetItems
 * hands out the stored list itself, so a change to it changes the dictionary's content, while
 * GetItemEntities and the GetAll methods build new lists.
 */
namespace Vantry.Game;

public partial class ItemMgr
{
    public ItemCtrl? GetItem(string itemId) => ItemDic.GetValueOrDefault(itemId);

    /// <summary>Null also if the item is of another class.</summary>
    public T? GetItem<T>(string itemId)
        where T : ItemCtrl => GetItem(itemId) as T;

    public ItemEntity? GetItemEntity(string itemId) => GetItem(itemId)?.Entity;

    /// <summary>All items of a kind; null if there are none.</summary>
    public List<ItemCtrl>? GetItems(DRItemDef row) => ItemConfigDic.GetValueOrDefault(row);

    /// <summary>
    /// Null has two causes: an id that isn't in the table, which is logged, and a known kind
    /// without items, which isn't.
    /// </summary>
    public List<ItemCtrl>? GetItems(int configId)
    {
        if (GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(configId) is { } row)
        {
            return GetItems(row);
        }

        Log.Error($"ItemMgr.GetItems(int configId)方法报错，不存在配置id为{configId}的物品");
        return null;
    }

    public List<ItemEntity> GetItemEntities(DRItemDef row) =>
        [.. (GetItems(row) ?? []).Select(static item => item.Entity).OfType<ItemEntity>()];

    public List<ItemCtrl> GetAllHarvestableItems() => [.. HarvestableItemDic.Values];

    public List<ItemCtrl> GetAllElfHouseItems(bool needCheckDead) =>
        [.. ElfHouseItemDic.Values.Where(house => !needCheckDead || !house.Info.Dead)];

    public List<ItemCtrl> GetAllCanBuildItems() => [.. ConstructionSiteItemDic.Values];

    public bool IsLastOneElfHouse(string houseItemId)
    {
        var living = GetAllElfHouseItems(true);
        if (living.Count == 0)
        {
            Log.Error("存储的屋子不对劲");
        }

        // With living houses [A], asking for A gives true and for B false; with [A, B] both give
        // false. An empty list also counts as true.
        return living.Count == 0 || living is [var only] && only.Info.ItemId == houseItemId;
    }
}
