namespace Vantry.Game;

/// <summary>What the player has done to an item of the street since the last save.</summary>
public sealed class EditItemInfo : IReference
{
    /// <summary>The coordinates of an item that isn't on the map.</summary>
    public static readonly (int X, int Y) DefaultCoord = (int.MaxValue, int.MaxValue);

    public MockItemCtrl ItemCtrl { get; private set; } = null!;
    public bool StartIsFlip { get; private set; }
    public bool IsFlip { get; private set; }
    public (int X, int Y) Coord { get; private set; } = DefaultCoord;

    /// <summary>Where the item was at the last save.</summary>
    public ItemSource Source { get; set; }

    /// <summary>Whether the item was put into a store during this edit.</summary>
    public bool IsStorage { get; private set; }
    public ItemSource StorageLocation { get; private set; }

    /// <summary>Whether the item was taken out of a store and placed on the street during this edit.</summary>
    public bool IsPlace { get; private set; }

    /// <summary>The item's entry in the travelling bag, if it has been there.</summary>
    public TravellingBagItemInfo? BackpackItemInfo { get; private set; }

    public bool FlipHasChanged => IsFlip != StartIsFlip;
    public bool CoordHasChanged => IsPlace || !IsStorage && Coord != ItemCtrl.Info.Coord;

    /// <summary>Whether the item covers other tiles than before. An item that isn't square also does so when it is flipped in place.</summary>
    public bool LandHasChanged => CoordHasChanged || !IsStorage && FlipHasChanged && !ItemCtrl.IsSquare;

    /// <summary>The store that holds the item while it isn't on the street.</summary>
    public ItemSource Store => StorageLocation == ItemSource.None ? Source : StorageLocation;

    /// <summary>Whether the item was taken out of one store and put away into another.</summary>
    public bool IsMovedBetweenStores => Source != ItemSource.Operate && !IsPlace && Store != Source;

    public bool HasChanged =>
        Source != ItemSource.Operate && !IsPlace ? IsMovedBetweenStores : FlipHasChanged || CoordHasChanged || IsStorage || IsPlace;

    public static EditItemInfo Create(MockItemCtrl item)
    {
        var edit = ReferencePool.Acquire<EditItemInfo>();
        var info = item.Info;
        edit.ItemCtrl = item;
        edit.IsFlip = info.IsFlip;
        edit.StartIsFlip = info.IsFlip;
        edit.Coord = info.Coord;
        edit.Source = info.CanPlaceStatus
            ? GameEntry.ConfigTable.Tables.DTMapDef.GetOrDefault(info.MapId)?.MapType switch
            {
                MapType.Merge => ItemSource.Merge,
                MapType.Mock => ItemSource.Operate,
                _ => ItemSource.None,
            }
            : ItemSource.None;
        return edit;
    }

    public void Paste(EditItemStepInfo step)
    {
        IsFlip = step.IsFlip;
        Coord = step.Coord;
        IsStorage = step.IsStorage;
        StorageLocation = step.StorageLocation;
        IsPlace = step.IsPlace;
        BackpackItemInfo = step.BackpackItemInfo;
    }

    /// <summary>Whether the item can be saved where it is: a house may be stored during the edit, but not saved there.</summary>
    public bool CanSave(bool isShowErrorCode)
    {
        bool canSave = !IsStorage || ItemCtrl is not BuildItemCtrl;
        if (!canSave && isShowErrorCode)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.HouseIsStored);
        }

        return canSave;
    }

    public void ResetCoord() => Coord = DefaultCoord;

    /// <summary>Returns a placed item to its store, as if it had never been taken out.</summary>
    public void ReturnToStore() => IsPlace = false;

    public void Release() => ReferencePool.Release(this);

    public void Clear()
    {
        if (Source != ItemSource.Operate && !IsPlace)
        {
            // The controller was created for this edit only.
            ItemCtrl.Release();
        }

        ItemCtrl = null!;
        IsFlip = false;
        StartIsFlip = false;
        Coord = DefaultCoord;
        Source = ItemSource.None;
        IsStorage = false;
        StorageLocation = ItemSource.None;
        IsPlace = false;
        BackpackItemInfo = null;
    }
}

/// <summary>What has happened to an item since the player picked it up. Confirmed, it becomes part of the edit; cancelled, it is undone.</summary>
public sealed class EditItemStepInfo : IReference
{
    public EditItemInfo EditItemInfo { get; private set; } = null!;
    public MockItemCtrl ItemCtrl => EditItemInfo.ItemCtrl;
    public bool IsFlip { get; set; }
    public (int X, int Y) Coord { get; set; } = EditItemInfo.DefaultCoord;
    public bool IsStorage { get; set; }
    public ItemSource StorageLocation { get; set; }
    public bool IsPlace { get; set; }
    public TravellingBagItemInfo? BackpackItemInfo { get; set; }

    /// <summary>Whether the item was taken out of its store in this step.</summary>
    public bool InPlace { get; set; }

    public bool FlipHasChanged => IsFlip != EditItemInfo.IsFlip;
    public bool CoordHasChanged => !IsStorage && Coord != EditItemInfo.Coord;
    public bool LandHasChanged => CoordHasChanged || !IsStorage && FlipHasChanged && !ItemCtrl.IsSquare;
    public bool StorageHasChanged => IsStorage != EditItemInfo.IsStorage;
    public bool PlaceHasChanged => IsPlace != EditItemInfo.IsPlace;
    public bool HasChanged =>
        StorageHasChanged
        || PlaceHasChanged
        || FlipHasChanged
        || CoordHasChanged
        || !IsPlace
            && EditItemInfo.Source != ItemSource.Operate
            && StorageLocation != ItemSource.None
            && StorageLocation != EditItemInfo.Store;

    /// <summary>Whether the item was in a store when the step began.</summary>
    public bool WasStored => PlaceHasChanged && !EditItemInfo.IsPlace || StorageHasChanged && EditItemInfo.IsStorage;

    /// <summary>Whether the item was on the street when the step began, and is in a store now.</summary>
    public bool WasTakenAway => PlaceHasChanged && EditItemInfo.IsPlace || StorageHasChanged && !EditItemInfo.IsStorage;

    public static EditItemStepInfo Create(EditItemInfo edit)
    {
        var step = ReferencePool.Acquire<EditItemStepInfo>();
        step.EditItemInfo = edit;
        step.IsFlip = edit.IsFlip;
        step.Coord = edit.Coord;
        step.IsStorage = edit.IsStorage;
        step.StorageLocation = edit.StorageLocation;
        step.IsPlace = edit.IsPlace;
        step.BackpackItemInfo = edit.BackpackItemInfo;
        step.InPlace = false;
        return step;
    }

    public void Release() => ReferencePool.Release(this);

    public void Clear()
    {
        EditItemInfo = null!;
        IsFlip = false;
        Coord = EditItemInfo.DefaultCoord;
        IsStorage = false;
        StorageLocation = ItemSource.None;
        IsPlace = false;
        BackpackItemInfo = null;
        InPlace = false;
    }
}

/// <summary>All items of a kind in one store.</summary>
public sealed class StorageItemInfo : IReference
{
    public ItemSource Source { get; private set; }
    public DRItemDef ItemDef { get; private set; } = null!;
    public List<string> ItemIds { get; } = [];

    public static StorageItemInfo Create(ItemSource source, DRItemDef itemDef)
    {
        var stored = ReferencePool.Acquire<StorageItemInfo>();
        stored.Source = source;
        stored.ItemDef = itemDef;
        return stored;
    }

    public void AddItem(string itemId) => ItemIds.Add(itemId);

    public void RemoveItem(string itemId) => ItemIds.Remove(itemId);

    public void Release() => ReferencePool.Release(this);

    public void Clear()
    {
        Source = ItemSource.None;
        ItemDef = null!;
        ItemIds.Clear();
    }
}
