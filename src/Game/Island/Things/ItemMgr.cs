namespace Vantry.Game;

/// <summary>All items of the present map, and those of other maps that were created meanwhile.</summary>
public sealed partial class ItemMgr : MonoSingLeton<ItemMgr>
{
    private int m_LastUpdateTime;

    public Dictionary<string, ItemCtrl> ItemDic { get; } = [];
    public ItemMerging Merging { get; } = new();

    /// <summary>Whether the animation of a merge is playing.</summary>
    public bool IsReplaying => Merging.IsReplaying;

    public override void Init()
    {
        Scope.EachFrame(Update);
        Scope.Subscribe<GuideEventArgs>(OnItemGuideDone);
    }

    /// <summary>Creates an item and puts it onto its tiles. An item of another map is only added to the lists.</summary>
    /// <param name="notNew">Whether the item was there before, so that it doesn't count as a gain.</param>
    public ItemCtrl? CreateItem(ItemInfo itemInfo, bool isShowEntity, Action<ItemEntity>? onComplete = null, bool notNew = false)
    {
        if (ItemDic.ContainsKey(itemInfo.ItemId))
        {
            Log.Error($"物品id为{itemInfo.ItemId}的物品已经存在了");
            return null;
        }

        if (ItemCtrl.Create(itemInfo, 0, notNew) is not { } item || itemInfo.MapId == MapMgr.Instance.MapId && !TryOccupyPlace(item))
        {
            return null;
        }

        OnCreateItem(item, notNew);
        if (item.MetaTile != null && isShowEntity)
        {
            item.ShowEntity(
                notNew,
                entity =>
                {
                    onComplete?.Invoke((ItemEntity)entity);
                    OnCreateItemToChackGuide(item);
                }
            );
        }

        if (!notNew)
        {
            RaiseCountChanged(item);
        }

        return item;
    }

    /// <summary>Removes an item from the board.</summary>
    /// <param name="isRelease">Whether its entity is hidden too. Otherwise it stays for the animation of a merge.</param>
    public void RemoveItem(ItemCtrl? item, GameActionType action, bool isRelease)
    {
        if (item == null)
        {
            return;
        }

        // An elf that plays with the item stays on the map.
        (item.Entity as ItemEntity)?.RemoveProductInteractiveWorker(false);
        GameEntry.Event.FireNow(this, RemoveItemDefEventArgs.Create(item));
        if (
            action is not (GameActionType.None or GameActionType.Merge or GameActionType.PutItemInBackpack or GameActionType.ItemMove)
            && item.Entity is { } entity
        )
        {
            entity.AnimComponent.PlayDisappearAnim();
        }

        Unregister(item, action);
        RaiseCountChanged(item);
        if (isRelease)
        {
            item.Release();
        }
    }

    /// <summary>Removes an item by its id, if it is on the board.</summary>
    public void RemoveItem(string itemId, GameActionType action) => RemoveItem(GetItem(itemId), action, isRelease: true);

    public void RemoveItem(IEnumerable<string> itemIds, GameActionType action)
    {
        foreach (string id in itemIds)
        {
            RemoveItem(id, action);
        }
    }

    /// <summary>Removes all items, because the map is left.</summary>
    public void RemoveAllItem()
    {
        Merging.Reset();
        foreach (var item in ItemDic.Values)
        {
            item.Release();
        }

        ClearRegistries();
    }

    /// <summary>Tells others that the number of items of this kind has changed.</summary>
    internal void RaiseCountChanged(ItemCtrl item) =>
        GameEntry.Event.Fire(this, GameResourceUpdateEventArgs.Create(item.Info.DefId, GameResourceMgr.GetResourceNum(item.Info.DefId)));

    private static bool TryOccupyPlace(ItemCtrl item)
    {
        var info = item.Info;
        var metaTile = TileMgr.Instance.GetMetaTile(info.CoordX, info.CoordY, info.W, info.H);
        if (metaTile == null || metaTile.Occupied)
        {
            Log.Error($"物品 {info.DefName} ，物品id为 {info.ItemId} ，占用的位置[{info.CoordX},{info.CoordY}]是无效的");
            item.Release();
            return false;
        }

        item.OccupyMetaTile(metaTile);
        return true;
    }

    // Updates all items once a second, and sends their collected requests.
    private void Update()
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        if (MapMgr.Instance.IsOutOfDate)
        {
            return;
        }

        if (m_LastUpdateTime != now)
        {
            m_LastUpdateTime = now;
            foreach (var item in ItemDic.Values)
            {
                if (item is { NeedUpdate: true, Info.Dead: false })
                {
                    item.Update(now);
                }
            }
        }

        if (m_ItemNearbyCreateInfo is { } pending)
        {
            m_ItemNearbyCreateInfo = null;
            NotificationServerItemNearbyCreate(pending);
        }

        NotificationServerItemDieTime();
    }
}
