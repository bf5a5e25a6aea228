/*
 * Keeps lookups beside ItemDic, so that questions by kind, harvest state or egg chain need no
 * search through the items. CreateItem calls OnCreateItem once an item has its place, RemoveItem
 * undoes the entries through Unregister, and RemoveAllItem empties everything with
 * ClearRegistries. Eggs pass through ChangeEggs both ways, so an item's row must stay the same
 * while it is listed.
 */
namespace Vantry.Game;

// Lists of items for frequent questions. Callers must not change them.
public partial class ItemMgr
{
    /// <summary>
    /// Nothing is filtered on the way in: dead items and those of other maps are listed too.
    /// </summary>
    public Dictionary<DRItemDef, List<ItemCtrl>> ItemConfigDic { get; } = [];

    /// <summary>Items that can be harvested.</summary>
    public Dictionary<string, ItemCtrl> HarvestableItemDic { get; } = [];
    public Dictionary<string, ItemCtrl> ElfHouseItemDic { get; } = [];
    public Dictionary<string, ItemCtrl> ConstructionSiteItemDic { get; } = [];
    /// <summary>
    /// Filed by the row's KeyChain, whereas the next two go by Quality alone.
    /// </summary>
    public Dictionary<int, List<ItemCtrl>> CommonEggChainDic { get; } = [];
    public Dictionary<Quality, List<ItemCtrl>> UniversalEggChainDic { get; } = [];
    public Dictionary<Quality, List<ItemCtrl>> MysteryEggChainDic { get; } = [];

    public void OnCreateItem(ItemCtrl item, bool notNew)
    {
        var info = item.Info;
        var row = info.ItemDef;
        ItemDic[info.ItemId] = item;
        AddTo(ItemConfigDic, row, item);
        bool isNew = !notNew && info.CreateGameActionType != GameActionType.BackpackTackOut;
        if (row.IsEgg)
        {
            ChangeEggs(item, isAdded: true);
            if (isNew && !info.Dead)
            {
                GameEntry.Event.Fire(this, EggStatusUpdateEventArgs.Create());
            }
        }

        if (row.IsElfHouse)
        {
            ElfHouseItemDic.TryAdd(info.ItemId, item);
        }

        if (row.CanBuild)
        {
            ConstructionSiteItemDic.TryAdd(info.ItemId, item);
        }

        // Looks at CanHarvest only now; an item that becomes ready later needs its own call.
        AddHarvestableItem(item);

        // Raised even when the map was loaded again, because it may have items that the player has never seen.
        if (info is { CreateGameActionType: not GameActionType.BackpackTackOut, CoordX: < int.MaxValue, CoordY: < int.MaxValue })
        {
            GameEntry.Event.Fire(this, CreatItemDefEventArgs.Create(item));
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Have));
        }
    }

    public void AddHarvestableItem(ItemCtrl? item)
    {
        if (item?.Info.CanHarvest == true)
        {
            HarvestableItemDic.TryAdd(item.Info.ItemId, item);
        }
    }

    /// <summary>
    /// Doesn't ask CanHarvest, so an item can still be taken out after that state has changed.
    /// </summary>
    public void RemoveHarvestableItem(ItemCtrl? item)
    {
        if (item != null)
        {
            HarvestableItemDic.Remove(item.Info.ItemId);
        }
    }

    private void Unregister(ItemCtrl item, GameActionType action)
    {
        string id = item.Info.ItemId;
        // Raised only if the id was still listed, so removing an item twice doesn't raise it
        // twice.
        if (ItemDic.Remove(id))
        {
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Have));
        }

        RemoveHarvestableItem(item);
        RemoveFrom(ItemConfigDic, item.Info.ItemDef, item);
        if (item.Info.ItemDef.IsEgg)
        {
            ChangeEggs(item, isAdded: false);
            // Mirrors OnCreateItem: an egg's way into the backpack and out again raises no egg
            // status event.
            if (action != GameActionType.PutItemInBackpack)
            {
                GameEntry.Event.Fire(this, EggStatusUpdateEventArgs.Create());
            }
        }

        ElfHouseItemDic.Remove(id);
        ConstructionSiteItemDic.Remove(id);
    }

    /// <summary>
    /// Raises no events. RemoveAllItem releases the items first, because it reaches them through
    /// ItemDic. A new registry must be emptied here too, or it would keep released items.
    /// </summary>
    private void ClearRegistries()
    {
        ItemDic.Clear();
        ItemConfigDic.Clear();
        HarvestableItemDic.Clear();
        ElfHouseItemDic.Clear();
        ConstructionSiteItemDic.Clear();
        CommonEggChainDic.Clear();
        UniversalEggChainDic.Clear();
        MysteryEggChainDic.Clear();
        m_NotNeedUIPromptAfterCreationOrUnlockingItem.Clear();
        guideItemDic.Clear();
    }

    /// <summary>
    /// The first flag that matches decides, so an egg is in one chain at most.
    /// </summary>
    private void ChangeEggs(ItemCtrl item, bool isAdded)
    {
        var row = item.Info.ItemDef;
        if (row.IsCommonEgg)
        {
            AddOrRemove(CommonEggChainDic, row.KeyChain, item, isAdded);
        }
        else if (row.IsUniversalEgg)
        {
            AddOrRemove(UniversalEggChainDic, row.Quality, item, isAdded);
        }
        else if (row.IsMysteryEgg)
        {
            AddOrRemove(MysteryEggChainDic, row.Quality, item, isAdded);
        }
    }

    private static void AddOrRemove<TKey>(Dictionary<TKey, List<ItemCtrl>> registry, TKey key, ItemCtrl item, bool isAdded)
        where TKey : notnull
    {
        if (isAdded)
        {
            AddTo(registry, key, item);
        }
        else
        {
            RemoveFrom(registry, key, item);
        }
    }

    private static void AddTo<TKey>(Dictionary<TKey, List<ItemCtrl>> registry, TKey key, ItemCtrl item)
        where TKey : notnull
    {
        if (!registry.TryGetValue(key, out var items))
        {
            items = [];
            registry.Add(key, items);
        }

        items.Add(item);
    }

    private static void RemoveFrom<TKey>(Dictionary<TKey, List<ItemCtrl>> registry, TKey key, ItemCtrl item)
        where TKey : notnull
    {
        // An emptied list goes together with its key, so a key that is present has at least one
        // item. Of two items under a key, the first removal leaves a list of one and the second
        // drops the key.
        if (registry.TryGetValue(key, out var items) && items.Remove(item) && items.Count == 0)
        {
            registry.Remove(key);
        }
    }
}
