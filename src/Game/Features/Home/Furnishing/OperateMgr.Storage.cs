/*
 * Keeps lists of the items that are in a store, by source and then by config id, and moves items
 * between these lists and the tiles of the map. InitStorageItemInfo has to run first: until then
 * lookups find nothing and listing an item throws. ItemStorage chooses a store, frees the tiles
 * and goes on through PutInto to AddStorageItem; ItemPlace searches with FindPlace and goes on
 * through TakeFrom to RemoveStorageItem. Both write the move into the item's edit step. Adding or
 * removing a single item fires an event, while filling or clearing the lists as a whole doesn't.
 */
namespace Vantry.Game;

// Puts items into the stores and takes them out again.
public sealed partial class OperateMgr
{
    private const float c_ShowSeconds = 0.3f;

    // How much farther away, in units, a visible place may be to be as good as one that is wholly hidden. This is about the width of the
    // screen.
    private const float c_HiddenPenalty = 60;

    // Points that are spread over the picture of an item on one tile, relative to the middle of the tile.
    private static readonly Vector2[] s_PicturePoints = [.. Enumerable.Range(0, 25).Select(static i => new Vector2(i % 5 - 2, i / 5))];

    /// <summary>
    /// The inner key is the config id. An entry exists only while it holds an item: List creates it
    /// together with its first id, and RemoveStorageItem drops it with its last.
    /// </summary>
    private readonly Dictionary<ItemSource, Dictionary<int, StorageItemInfo>> m_StorageItemInfos = [];

    /// <summary>The item that was taken out last.</summary>
    public MockItemCtrl? SelectedStorageItem { get; set; }

    public void InitStorageItemInfo()
    {
        // Opening the stores and paving both come here, so the lists may be filled already. They
        // must then stay as they are: the Operate list can't be rebuilt from the managers below,
        // and adding a source twice would throw.
        if (m_StorageItemInfos.Count > 0)
        {
            return;
        }

        foreach (var source in (ReadOnlySpan<ItemSource>)[ItemSource.Merge, ItemSource.Backpack, ItemSource.Operate])
        {
            m_StorageItemInfos.Add(source, []);
        }

        foreach (var item in ItemMgr.Instance.ItemDic.Values)
        {
            // Items of other maps count as stored if they can be placed. Nothing is listed under
            // Operate here; that list fills up as items are put away.
            if (item.Info.MapId != MapMgr.Instance.MapId && item.Info.CanPlaceStatus)
            {
                List(item.ItemId, item.ItemDef, ItemSource.Merge);
            }
        }

        foreach (var packed in BackpackMgr.Instance.TravellingBagDic.Values)
        {
            List(packed.ItemId, packed.ItemDef, ItemSource.Backpack);
        }
    }

    public void RemoveAllStorageItemInfo()
    {
        foreach (var stored in m_StorageItemInfos.Values.SelectMany(static store => store.Values))
        {
            stored.Release();
        }

        // The sources go too, not just their entries, because InitStorageItemInfo only builds the
        // lists anew if it finds no source at all.
        m_StorageItemInfos.Clear();
    }

    public StorageItemInfo? GetStorageItemInfo(int configId, ItemSource source) =>
        m_StorageItemInfos.GetValueOrDefault(source)?.GetValueOrDefault(configId);

    /// <summary>
    /// Searches every source, for callers that know the item but not its store. The result is null
    /// if no entry of this config id contains the item.
    /// </summary>
    public StorageItemInfo? GetStorageItemInfo(int configId, string itemId) =>
        m_StorageItemInfos
            .Values.Select(store => store.GetValueOrDefault(configId))
            .FirstOrDefault(stored => stored?.ItemIds.Contains(itemId) == true);

    /// <summary>
    /// These are the live dictionaries, not a copy: they change with each item that is moved and
    /// are emptied when edit mode ends.
    /// </summary>
    public IReadOnlyDictionary<ItemSource, Dictionary<int, StorageItemInfo>> GetAllStorageItemInfos() => m_StorageItemInfos;

    /// <param name="isStorageOperation">Whether the player has put the item away.</param>
    public void AddStorageItem(string itemId, DRItemDef itemDef, ItemSource source, bool isStorageOperation)
    {
        // Has to be asked before List, which creates the missing entry. The first item of a kind
        // is thus reported as new with count 0, the second as not new with count 2.
        bool isNew = GetStorageItemInfo(itemDef.ID, source) == null;
        int count = List(itemId, itemDef, source);
        GameEntry.Event.Fire(
            this,
            StorageItemUpdateEventArgs.Create(itemDef.ID, source, isNew, isRemove: false, isNew ? 0 : count, isStorageOperation)
        );
    }

    public void RemoveStorageItem(string itemId, int configId, ItemSource source)
    {
        if (GetStorageItemInfo(configId, source) is not { } stored)
        {
            return;
        }

        stored.RemoveItem(itemId);
        int count = stored.ItemIds.Count;
        if (count == 0)
        {
            // The entry leaves the dictionary before it is released, so that no lookup can return
            // a released one. Listeners are told afterwards and find the lists up to date.
            m_StorageItemInfos[source].Remove(configId);
            stored.Release();
        }

        GameEntry.Event.Fire(
            this,
            StorageItemUpdateEventArgs.Create(configId, source, isAdd: false, count == 0, count, isStorageOperation: false)
        );
    }

    /// <summary>Puts an item into its store.</summary>
    public void ItemStorage(MockItemCtrl? item)
    {
        if (item?.MetaTile == null)
        {
            return;
        }

        var info = item.Info;
        var step = GetOrAddEditItemStepInfo(item);
        // An item that was taken out during this edit goes by the store it came from; any other
        // goes by its own source.
        var origin = step.IsPlace ? step.StorageLocation : info.Source;
        var store = FurnishRules.StorageFor(
            origin,
            item.ItemDef.OccupiedTileCount,
            TileMgr.Instance.MergeEmptyLivingTileCount,
            BackpackMgr.Instance.TravellingBagIsFull
        );
        if (store == ItemSource.None)
        {
            DetectEditItemStepInfoChange(step);
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.BagFull);
            return;
        }

        // Buildings go to Operate whichever store was chosen above. PutInto then changes neither
        // the count of free tiles nor the bag.
        if (item is BuildItemCtrl)
        {
            store = ItemSource.Operate;
        }

        item.VacateOnEditMode();
        step.Coord = info.Coord;
        step.IsFlip = false;
        // Putting away what this step took out cancels the placing, so it isn't recorded as a
        // storage of its own. ItemPlace does the same the other way round with IsStorage.
        if (step.IsPlace)
        {
            step.IsPlace = false;
            step.EditItemInfo.ResetCoord();
        }
        else
        {
            step.EditItemInfo.Source = ItemSource.Operate;
            step.IsStorage = true;
        }

        step.StorageLocation = store;
        if (store == ItemSource.Backpack)
        {
            // An entry that the item already had in the bag is kept, and with it its time; only an
            // item without one gets a new entry.
            step.BackpackItemInfo ??= new TravellingBagItemInfo(item.ItemId, item.ItemDef, (int)TimeUtility.GetClientEpochTimestamp());
        }

        PutInto(store, item, step.BackpackItemInfo, isStorageOperation: true);
        DetectEditItemStepInfoChange(step);
        SaveEditStep();
    }

    /// <summary>Takes an item out of a store and places it in the middle of the screen, or near to that where there is room and little hides it.</summary>
    public void ItemPlace(DRItemDef itemDef, ItemSource source)
    {
        if (GetStorageItemInfo(itemDef.ID, source) is not { } stored)
        {
            Log.Error($"ItemPlace方法报错：未在收纳中的找到id为{itemDef.ID}，来源为{source}的收纳信息");
            return;
        }

        // The current step is confirmed, or cancelled if that fails: its item may occupy the place that is needed.
        SaveEditStep();
        GameEntry.GameEntityMoverManager.DeSelect();
        var middle = Camera.Main.ScreenToWorld(new Vector2(Screen.Width, Screen.Height) * 0.5f);
        if (FindPlace(itemDef, middle) is { } place)
        {
            // With quick storage on, the new item isn't selected.
            ItemPlace(stored, place, !EnabledQuickStorage);
            BringIntoView(place.Center.ToVector2());
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoEmptyTile"));
        }
    }

    private MetaTile? FindPlace(DRItemDef itemDef, Vector2 middle)
    {
        var board = TileMgr.Instance;
        bool HasRoomAt(BoardTile tile) =>
            board.TileMeetsOccupyRequirements(tile.X, tile.Y, itemDef.W, itemDef.H, allowOccupiedTile: false, allowDeadTile: false);

        // Only the distances are worked out for all places. The costly HiddenPart runs in the
        // loop, for as few of them as possible.
        var placesByDistance = board
            .EmptyLivingTiles.Where(HasRoomAt)
            .Select(tile => board.GetMetaTile(tile.X, tile.Y, itemDef.W, itemDef.H)!)
            // On a bridge it would stand in everybody's way.
            .Where(static place => !place.Tiles.Any(static tile => tile is TileCtrl { IsPlank: true }))
            .Select(place => (Place: place, Distance: Vector2.Distance(place.Center.ToVector2(), middle)))
            .OrderBy(static candidate => candidate.Distance);
        MetaTile? best = null;
        float leastCost = float.MaxValue;
        foreach (var (place, distance) in placesByDistance)
        {
            // Places come nearest first and hiding can only add to the cost, so neither this place
            // nor a later one can beat the best so far.
            if (distance >= leastCost)
            {
                break;
            }

            // With 15 of 25 points hidden, a place 10 units away costs 10 + 60 * 0.6 = 46. It
            // loses to an unhidden one at 30, and the search then stops at the first place that is
            // 30 or more away.
            float cost = distance + c_HiddenPenalty * HiddenPart(place);
            if (cost < leastCost)
            {
                best = place;
                leastCost = cost;
            }
        }

        return best;
    }

    // How much of an item at this place would be hidden by houses, elves and other items in front of it, from 0 to 1.
    private float HiddenPart(MetaTile place)
    {
        var foot = place.Center.ToVector2();
        // Only the width grows with the item: on 2 by 2 tiles the points reach from -4 to 4
        // sideways, but still from 0 to 4 upwards.
        var size = new Vector2((place.Width + place.Height) / 2f, 1);
        // What stands lower is in front. The list is made once, as it is searched again for each
        // of the points.
        ItemEntity[] itemsInFront = [.. Entities.Where(entity => entity.Node.Position.Y < foot.Y)];
        bool IsHidden(Vector2 point) =>
            Array.Exists(itemsInFront, entity => Picking.IsPainted(entity.AnimComponent.AnimTarget, point))
            || GameEntry.Entity.All.OfType<ElfEntity>().Any(elf => elf.IsAt(point));

        int hiddenPoints = s_PicturePoints.Count(point => IsHidden(foot + point * size));
        return hiddenPoints / (float)s_PicturePoints.Length;
    }

    // Moves the camera if the list of the store or the edge of the screen would hide the new item.
    private static void BringIntoView(Vector2 place)
    {
        // As parts of the screen, from 0 to 1 and counted from below. On a screen 1080 high, a
        // place at 400 gives 0.37 and moves the camera, while one at 600 gives 0.56 and doesn't.
        var seen = Camera.Main.WorldToScreen(place) / new Vector2(Screen.Width, Screen.Height);
        if (seen.X is < 0.1f or > 0.9f || seen.Y is < 0.47f or > 0.9f)
        {
            GameEntry.CameraManager.SetCameraMove(place, c_ShowSeconds);
        }
    }

    private void ItemPlace(StorageItemInfo stored, MetaTile place, bool isSelected)
    {
        // The source and id are read up front: TakeFrom releases the entry if this was its last
        // item, so it mustn't be used after that.
        var source = stored.Source;
        string id = stored.ItemIds[^1];
        // An item that is already part of the edit keeps its control, so that the edit and the map
        // don't end up with two for the same id.
        var ctrl =
            GetEditItemInfo(id)?.ItemCtrl
            ?? ItemCtrl.Create(ItemInfo.CreatePlaced(id, stored.ItemDef, source), MapMgr.Instance.MapId, notNew: false);
        if (ctrl is not MockItemCtrl item)
        {
            return;
        }

        item.Info.Pos = place.Center;
        var step = GetOrAddEditItemStepInfo(item);
        step.InPlace = true;
        if (step.IsStorage)
        {
            step.IsStorage = false;
        }
        else
        {
            // The server may still have the item in another store.
            step.EditItemInfo.Source = step.EditItemInfo.IsMovedBetweenStores ? step.EditItemInfo.Source : source;
            step.StorageLocation = source;
            step.IsPlace = true;
        }

        // TakeFrom returns null for the other stores, and the step then keeps the bag entry it
        // had, which ItemStorage can use again.
        step.BackpackItemInfo = TakeFrom(source, item) ?? step.BackpackItemInfo;
        SelectedStorageItem = item;
        item.OccupyMetaTileOnEditMode(place, isEdit: true);
        item.ShowEntity(
            isInit: false,
            entity =>
            {
                // By the time the entity shows, another item may have been taken out. Only the
                // latest one may be selected, which is why SelectedStorageItem is set before
                // ShowEntity.
                if (isSelected && SelectedStorageItem == entity.Ctrl && entity.InteractiveComponent is { } interactive)
                {
                    GameEntry.GameEntityMoverManager.Select(interactive, 0);
                }
            }
        );
        DetectEditItemStepInfoChange(step);
    }

    private void PutInto(ItemSource store, MockItemCtrl item, TravellingBagItemInfo? packed, bool isStorageOperation)
    {
        // TakeFrom adds the same number of tiles back. The two must stay each other's reverse, or
        // StorageFor would decide on a wrong count of free tiles.
        if (store == ItemSource.Merge)
        {
            TileMgr.Instance.MergeEmptyLivingTileCount -= item.ItemDef.OccupiedTileCount;
        }
        else if (store == ItemSource.Backpack && packed != null)
        {
            BackpackMgr.Instance.PutInTravellingBag(packed);
        }

        item.HideEntity();
        // Items in a store aren't flipped.
        item.SetIsFlip(false);
        AddStorageItem(item.ItemId, item.ItemDef, store, isStorageOperation);
    }

    /// <returns>The item's entry, if it was in the bag.</returns>
    private TravellingBagItemInfo? TakeFrom(ItemSource store, MockItemCtrl item)
    {
        if (store == ItemSource.Merge)
        {
            TileMgr.Instance.MergeEmptyLivingTileCount += item.ItemDef.OccupiedTileCount;
        }

        RemoveStorageItem(item.ItemId, item.ItemDef.ID, store);
        return store == ItemSource.Backpack ? BackpackMgr.Instance.RemoveTravellingBagItem(item.ItemId) : null;
    }

    /// <summary>
    /// Returns how many items of the kind are now listed. Items with placement type 0 are left out
    /// and give 0, so they can't be taken out through ItemPlace.
    /// </summary>
    private int List(string itemId, DRItemDef itemDef, ItemSource source)
    {
        if (itemDef.PlacementType == 0)
        {
            return 0;
        }

        if (!m_StorageItemInfos[source].TryGetValue(itemDef.ID, out var stored))
        {
            m_StorageItemInfos[source].Add(itemDef.ID, stored = StorageItemInfo.Create(source, itemDef));
        }

        stored.AddItem(itemId);
        return stored.ItemIds.Count;
    }
}
