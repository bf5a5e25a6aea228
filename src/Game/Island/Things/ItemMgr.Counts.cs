using GameExpand;
using MergeItem;

namespace Vantry.Game;

// Counts items, and says what can be done with them. Items on dead land don't count. If no map is given, items are counted by category on
// all maps, and by kind on the present one.
public partial class ItemMgr
{
    /// <summary>Receives the numbers of items on the merge map and in the bag.</summary>
    public delegate void ItemNumCallback(List<ITEM_NUM_INFO> mergeMap, List<ITEM_NUM_INFO> backpack);

    public bool HaveNeedChargeItems => GetNeedChargeItems().Any();

    public int GetItemCount(int configId) => GetItemCount(configId, MapMgr.Instance.MapId);

    public int GetItemCount(DRItemDef row) => GetItemCount(row, MapMgr.Instance.MapId);

    public int GetItemCount(Categories category) =>
        ItemDic.Values.Count(item => !item.Info.Dead && item.Info.DefCategories.Contains(category));

    public int GetItemTotalCount() => ItemDic.Values.Count(static item => !item.Info.Dead);

    public int GetItemCount(int configId, int mapId)
    {
        if (GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(configId) is { } row)
        {
            return GetItemCount(row, mapId);
        }

        Log.Error($"不存在配置id为{configId}的物品配置信息");
        return 0;
    }

    public int GetItemCount(DRItemDef row, int mapId) => GetItems(row)?.Count(item => !item.Info.Dead && item.Info.MapId == mapId) ?? 0;

    /// <summary>How many items of a kind the present map has that can be used up. Those with a padlock can't.</summary>
    public int GetUsableCount(int configId) =>
        GetItems(configId)?.Count(static item => item.Info.CanActiveInteractive && item.Info.MapId == MapMgr.Instance.MapId) ?? 0;

    public int GetItemTotalCount(int mapId) => ItemDic.Values.Count(item => !item.Info.Dead && item.Info.MapId == mapId);

    public int GetItemCount(Categories category, int mapId) =>
        ItemDic.Values.Count(item => !item.Info.Dead && item.Info.MapId == mapId && item.Info.DefCategories.Contains(category));

    public static (int Width, int Height) GetSizeByConfigId(int configId) =>
        GameEntry.ConfigTable.Tables.GetConfigIdType(configId) == ConfigIdType.ItemId
        && GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(configId) is { } row
            ? (row.W, row.H)
            : (1, 1);

    /// <summary>Whether at least one item of this kind has to stay on the board.</summary>
    public static bool IsMustExistAnItem(ItemCtrl item) => item.Info.ItemDef.IsElfHouse;

    public bool CanRemoveItem(ItemCtrl item, bool showTip)
    {
        bool canRemove = !IsMustExistAnItem(item) || GetItemCount(item.Info.DefCustomFunction) > 1;
        if (!canRemove && showTip)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/LastElfHouseNeeded"));
        }

        return canRemove;
    }

    public static void SellItem(ItemCtrl? item)
    {
        // An elf may have finished a building site while the player was asked.
        item = item == null ? null : Instance.GetItem(item.ItemId);
        if (item == null)
        {
            return;
        }

        if (!item.Info.ItemDef.CouldSell)
        {
            Log.Error($"物品 {item.Info.ItemDef.Name} 不可出售");
            return;
        }

        if (item is MergeItemCtrl merged && merged.TryUseUp())
        {
            SendOptimistic(new C_ITEM_SELL { ItemId = item.Info.ItemId });
        }
    }

    /// <summary>Items that can be charged with power now. Those that are charged with items aren't among them.</summary>
    internal IEnumerable<ItemCtrl> GetNeedChargeItems() =>
        ItemDic.Values.Where(static item =>
            item is { Entity: not null, IsMerging: false } and not MergeItemCtrl { IsAboutToDie: true } && GetMissingCharge(item) > 0
        );

    internal static int GetMissingCharge(ItemCtrl item) =>
        item.Info.NeedCharge
        && GameEntry.ConfigTable.Tables.DTRewardGroup.GetOrDefault(item.Info.ItemDef.ChargingRequire)?.RewardList
            is [[{ ID: (int)CurrencyType.ChargingPower } required, ..], ..]
            ? required.Num - item.Info.ChargedValue
            : 0;

    /// <summary>Moves an item from the map into the travelling bag.</summary>
    public void PutInTravellingBag(string itemId, bool showTips)
    {
        if (BackpackMgr.Instance.TravellingBagIsFull)
        {
            if (showTips)
            {
                GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.BagFull);
            }
        }
        else if (GetItem(itemId) is MergeItemCtrl { Info.ItemDef.CantStorage: false } item && item.TryUseUp())
        {
            SendOptimistic(new C_MAP_ITEM_ADD_PACK { ItemId = itemId });
        }
    }

    /// <summary>Asks the server how many items are on the merge map and in the bag.</summary>
    public void GetItemCountByServer(IEnumerable<int> configIds, ItemNumCallback callback) =>
        m_Listeners.Ask(
            new C_GET_ITEM_NUM { ConfigIds = { configIds } },
            (S_GET_ITEM_NUM reply) => callback([.. reply.MergeMap], [.. reply.Backpack])
        );

    /// <summary>
    /// Counts items of the merge map and the bag by kinds. On the merge map the result is empty, because callers can count there
    /// themselves.
    /// </summary>
    public void CountElsewhere(IEnumerable<int> configIds, Action<Dictionary<int, int>> callback)
    {
        if (MapMgr.Instance.MapId == Map.Island && !MapMgr.Instance.isFriendMap)
        {
            callback([]);
            return;
        }

        GetItemCountByServer(
            configIds,
            (onLand, inBag) =>
                callback(
                    onLand
                        .Concat(inBag)
                        .GroupBy(static info => info.ConfigId)
                        .ToDictionary(static kind => kind.Key, static kind => kind.Sum(static info => info.Num))
                )
        );
    }
}
