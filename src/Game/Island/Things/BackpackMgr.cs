/*
 * Keeps the content of the bag in two dictionaries that hold the same item objects, one by item id
 * and one by kind. PutInTravellingBag and RemoveTravellingBagItem change both together and then
 * fire the events, and the queries read whichever dictionary answers directly. Code that changes
 * one must change the other, or the counts by kind and by id drift apart.
 */
namespace Vantry.Game;

/// <summary>An item in the travelling bag. It keeps the id that it had on the map.</summary>
public sealed record TravellingBagItemInfo(string ItemId, DRItemDef ItemDef, int PutInTime);

/// <summary>The travelling bag, which holds items that the player has taken off the maps.</summary>
public sealed partial class BackpackMgr : MonoSingLeton<BackpackMgr>
{
    private readonly Dictionary<string, TravellingBagItemInfo> m_TravellingBagDic = [];
    private readonly Dictionary<DRItemDef, List<TravellingBagItemInfo>> m_TravellingBagItemDefDic = [];

    public IReadOnlyDictionary<string, TravellingBagItemInfo> TravellingBagDic => m_TravellingBagDic;
    public IReadOnlyDictionary<DRItemDef, List<TravellingBagItemInfo>> TravellingBagItemDefDic => m_TravellingBagItemDefDic;

    public int TravellingBagItemBaseUpperLimit { get; set; }

    /// <summary>
    /// Worked out on each read, so a changed bonus counts at once.
    /// </summary>
    public int TravellingBagItemUpperLimit => BagRules.Capacity(TravellingBagItemBaseUpperLimit, UserDataManager.Instance.Bonuses);
    public bool TravellingBagIsFull => m_TravellingBagDic.Count >= TravellingBagItemUpperLimit;

    /// <summary>
    /// Doesn't check TravellingBagIsFull. An id that is already in the bag is logged and changes
    /// nothing, and no event is fired.
    /// </summary>
    public void PutInTravellingBag(TravellingBagItemInfo item)
    {
        if (!m_TravellingBagDic.TryAdd(item.ItemId, item))
        {
            Log.Error($"id为 {item.ItemId} 的物品 {item.ItemDef.Name} 已经在行囊中了");
            return;
        }

        if (!m_TravellingBagItemDefDic.TryGetValue(item.ItemDef, out var same))
        {
            same = [];
            m_TravellingBagItemDefDic.Add(item.ItemDef, same);
        }

        same.Add(item);
        GameEntry.Event.Fire(this, BackpackTravellingBagUpdateEventArgs.Create());
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Have));
    }

    /// <summary>Removes an item from the bag, and returns it; null if it isn't in the bag.</summary>
    public TravellingBagItemInfo? RemoveTravellingBagItem(string itemId)
    {
        if (m_TravellingBagDic.Remove(itemId, out var item))
        {
            // The index access relies on both dictionaries holding the same items. The list stays
            // under its key even when this was its last item.
            m_TravellingBagItemDefDic[item.ItemDef].Remove(item);
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Have));
            int id = item.ItemDef.ID;
            GameEntry.Event.Fire(this, GameResourceUpdateEventArgs.Create(id, GameResourceMgr.GetResourceNum(id)));
        }

        return item;
    }

    public bool HasItem(string itemId) => m_TravellingBagDic.ContainsKey(itemId);

    /// <summary>
    /// Null if the kind has no list, but the list may also be empty. It is the bag's own list, so
    /// callers must not change it, and must copy it before removing items in a loop.
    /// </summary>
    public List<TravellingBagItemInfo>? GetItems(DRItemDef row) => m_TravellingBagItemDefDic.GetValueOrDefault(row);

    public int GetItemCount(DRItemDef row) => GetItems(row)?.Count ?? 0;

    /// <summary>
    /// Goes through the whole bag. An item with several categories counts for each of them.
    /// </summary>
    public int GetItemCount(Categories categories) => m_TravellingBagDic.Values.Count(item => item.ItemDef.Categories.Contains(categories));

    public int GetItemTotalCount() => m_TravellingBagDic.Count;

    /// <summary>
    /// An unknown id is logged and counts as 0.
    /// </summary>
    public int GetItemCount(int configId)
    {
        if (GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(configId) is { } row)
        {
            return GetItemCount(row);
        }

        Log.Error($"不存在配置id为{configId}的物品配置信息");
        return 0;
    }
}
