namespace Vantry.Game;

/// <summary>Opens, fills or hides the info bar, which describes the selected entity.</summary>
public sealed class SetInfoBarPanelStateEventArgs : GameEvent<SetInfoBarPanelStateEventArgs>
{
    /// <summary>An <see cref="InfoBarState"/>.</summary>
    public int SetStateValue { get; private set; }

    /// <summary>Whether the bar is hidden whatever it shows.</summary>
    public bool IsForced { get; private set; }
    public Entity? Entity { get; private set; }

    public static SetInfoBarPanelStateEventArgs Create(int stateValue, bool isForced = false) => Create(stateValue, null, isForced);

    public static SetInfoBarPanelStateEventArgs Create(int stateValue, Entity? entity, bool isForced = false)
    {
        var e = Acquire();
        e.SetStateValue = stateValue;
        e.Entity = entity;
        e.IsForced = isForced;
        return e;
    }

    public override void Clear()
    {
        SetStateValue = 0;
        Entity = null;
        IsForced = false;
    }
}

/// <summary>A new item stands on the board.</summary>
public sealed class CreatItemDefEventArgs : ValueEvent<CreatItemDefEventArgs, ItemCtrl>
{
    public ItemCtrl? ItemCtrl => Value;
}

public sealed class ItemUpdateEventArgs : ValueEvent<ItemUpdateEventArgs, ItemCtrl>
{
    public ItemCtrl? ItemCtrl => Value;
}

/// <summary>How much of a map is loaded: 2 its data, 3 the visible part, 4 everything.</summary>
public sealed class MapLoadingStatusEventArgs : ValueEvent<MapLoadingStatusEventArgs, int>
{
    public int Status => Value;
    public bool IsLoadingComplete => Status == 4;
}

/// <summary>An item leaves the board. The only event that is handled at once: its handlers still find the item in its place.</summary>
public sealed class RemoveItemDefEventArgs : GameEvent<RemoveItemDefEventArgs>
{
    public string ItemId { get; private set; } = "";
    public int ConfigId { get; private set; }
    public ItemCtrl? ItemCtrl { get; private set; }

    public static RemoveItemDefEventArgs Create(ItemCtrl itemCtrl)
    {
        var e = Acquire();
        e.ItemId = itemCtrl.Info.ItemId;
        e.ConfigId = itemCtrl.Info.DefId;
        e.ItemCtrl = itemCtrl;
        return e;
    }

    public override void Clear()
    {
        ItemId = "";
        ConfigId = 0;
        ItemCtrl = null;
    }
}

/// <summary>An item went from the board into the backpack, or from a friend's map into the bag used there.</summary>
public sealed class PutItemInBackpackEventArgs : GameEvent<PutItemInBackpackEventArgs>
{
    public string ItemId { get; private set; } = "";
    public Vector3 StartPos { get; private set; }
    public List<int>? TempList { get; private set; }

    public static PutItemInBackpackEventArgs Create(string itemId)
    {
        var e = Acquire();
        e.ItemId = itemId;
        return e;
    }

    public static PutItemInBackpackEventArgs Create(Vector3 startPos, List<int> tempList)
    {
        var e = Acquire();
        e.StartPos = startPos;
        e.TempList = tempList;
        return e;
    }

    public override void Clear()
    {
        ItemId = "";
        StartPos = default;
        TempList = null;
    }
}

/// <summary>The camera has zoomed.</summary>
public sealed class MainCameraOrthographicSizeUpdateEventArgs : ValueEvent<MainCameraOrthographicSizeUpdateEventArgs, float>
{
    public float ZoomRatio => Value;
}

/// <summary>An automatic machine has made something, or has changed what it works on.</summary>
public sealed class AutoMachineUpdateEntityEventArgs : ValueEvent<AutoMachineUpdateEntityEventArgs, AutoMachineItemCtrl>
{
    public AutoMachineItemCtrl? ItemCtrl => Value;
}

public sealed class SelectCollectItemEventArgs : ValueEvent<SelectCollectItemEventArgs, int>
{
    public int ItemIndex => Value;
}

public sealed class FlyOutEventArgs : ValueEvent<FlyOutEventArgs, int>
{
    public int itemID => Value;
}

/// <summary>The effect of an item's star has been handled.</summary>
public sealed class StarUpCtrlUpdateEventArgs : GameEvent<StarUpCtrlUpdateEventArgs>
{
    public StarUpCtrl? StarUpCtrl { get; private set; }
    public int Star { get; private set; }

    public static StarUpCtrlUpdateEventArgs Create(StarUpCtrl starUpCtrl, int star)
    {
        var e = Acquire();
        e.StarUpCtrl = starUpCtrl;
        e.Star = star;
        return e;
    }

    public override void Clear()
    {
        StarUpCtrl = null;
        Star = 0;
    }
}
