namespace Vantry.Game;

/// <summary>One thing in the travelling bag. It keeps the id that it has on a map.</summary>
public sealed record TravellingBagItemInfo(string ItemId, DRItemDef ItemDef, int PutInTime);

/// <summary>The travelling bag: things that the player took off the maps.</summary>
public sealed class BackpackMgr : SingLeton<BackpackMgr>
{
    private readonly Dictionary<string, TravellingBagItemInfo> m_TravellingBagDic = [];

    public IReadOnlyDictionary<string, TravellingBagItemInfo> TravellingBagDic => m_TravellingBagDic;

    public void PutInTravellingBag(TravellingBagItemInfo item)
    {
        if (!m_TravellingBagDic.TryAdd(item.ItemId, item))
        {
            Log.Error($"id为 {item.ItemId} 的物品 {item.ItemDef.Name} 已经在行囊中了");
            return;
        }
        GameEntry.Event.Fire(this, BackpackTravellingBagUpdateEventArgs.Create());
    }

    /// <summary>The thing, or none when it isn't in the bag.</summary>
    public TravellingBagItemInfo? RemoveTravellingBagItem(string itemId)
    {
        if (m_TravellingBagDic.Remove(itemId, out var item))
        {
            GameEntry.Event.Fire(this, GameResourceUpdateEventArgs.Create(item.ItemDef.ID, GameResourceMgr.GetResourceNum(item.ItemDef.ID)));
        }
        return item;
    }

    public bool HasItem(string itemId) => m_TravellingBagDic.ContainsKey(itemId);
    public int GetItemCount(int configId) => m_TravellingBagDic.Values.Count(item => item.ItemDef.ID == configId);
    public int GetItemCount(Categories categories) => m_TravellingBagDic.Values.Count(item => item.ItemDef.Categories.Contains(categories));
    public List<TravellingBagItemInfo> GetItems(DRItemDef row) => [.. m_TravellingBagDic.Values.Where(item => item.ItemDef == row)];
    public int GetItemTotalCount() => m_TravellingBagDic.Count;
}
