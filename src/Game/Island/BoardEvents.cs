namespace Vantry.Game;

/// <summary>The info bar shows what is selected.</summary>
public sealed class SetInfoBarPanelStateEventArgs : GameEvent<SetInfoBarPanelStateEventArgs>
{
    /// <summary>0 shows the bar, 1 fills it anew, 2 hides it.</summary>
    public int SetStateValue { get; private set; }

    /// <summary>Hides it whatever it shows.</summary>
    public bool IsForced { get; private set; }
    public Entity? Entity { get; private set; }

    public static SetInfoBarPanelStateEventArgs Create(int stateValue, bool isForced = false) => Create(stateValue, null, isForced);

    public static SetInfoBarPanelStateEventArgs Create(int stateValue, Entity? entity, bool isForced = false)
    {
        var e = Take();
        (e.SetStateValue, e.Entity, e.IsForced) = (stateValue, entity, isForced);
        return e;
    }

    public override void Clear() => (SetStateValue, Entity, IsForced) = (0, null, false);
}

/// <summary>Something new stands on the board.</summary>
public sealed class CreatItemDefEventArgs : GameEvent<CreatItemDefEventArgs>
{
    public ItemCtrl? ItemCtrl { get; private set; }

    public static CreatItemDefEventArgs Create(ItemCtrl itemCtrl)
    {
        var e = Take();
        e.ItemCtrl = itemCtrl;
        return e;
    }

    public override void Clear() => ItemCtrl = null;
}

public sealed class ItemUpdateEventArgs : GameEvent<ItemUpdateEventArgs>
{
    public ItemCtrl? ItemCtrl { get; private set; }

    public static ItemUpdateEventArgs Create(ItemCtrl itemCtrl)
    {
        var e = Take();
        e.ItemCtrl = itemCtrl;
        return e;
    }

    public override void Clear() => ItemCtrl = null;
}

/// <summary>No land is free on a map: the player is shown how to make room.</summary>
public sealed class IslandFullEventArgs : GameEvent<IslandFullEventArgs>
{
    /// <summary>Something the player wanted failed for it.</summary>
    public bool IsInTheWay { get; private set; }

    public static IslandFullEventArgs Create(bool isInTheWay)
    {
        var e = Take();
        e.IsInTheWay = isInTheWay;
        return e;
    }

    public override void Clear() => IsInTheWay = false;
}

/// <summary>How far a map is: 2 its data is there, 3 what is seen of it, 4 everything.</summary>
public sealed class MapLoadingStatusEventArgs : GameEvent<MapLoadingStatusEventArgs>
{
    public int Status { get; private set; }
    public bool IsLoadingComplete => Status == 4;

    public static MapLoadingStatusEventArgs Create(int status)
    {
        var e = Take();
        e.Status = status;
        return e;
    }
}

/// <summary>Something leaves the board. The only event that is told at once: its handlers still find the thing where it was.</summary>
public sealed class RemoveItemDefEventArgs : GameEvent<RemoveItemDefEventArgs>
{
    public string ItemId { get; private set; } = "";
    public int ConfigId { get; private set; }
    public ItemCtrl? ItemCtrl { get; private set; }

    public static RemoveItemDefEventArgs Create(ItemCtrl itemCtrl)
    {
        var e = Take();
        (e.ItemId, e.ConfigId, e.ItemCtrl) = (itemCtrl.Info.ItemId, itemCtrl.Info.DefId, itemCtrl);
        return e;
    }

    public override void Clear() => (ItemId, ConfigId, ItemCtrl) = ("", 0, null);
}

/// <summary>A thing of the board went into the backpack, or what drifted by on a friend's map went into the bag there.</summary>
public sealed class PutItemInBackpackEventArgs : GameEvent<PutItemInBackpackEventArgs>
{
    public string ItemId { get; private set; } = "";
    public Vector3 StartPos { get; private set; }
    public List<int>? TempList { get; private set; }

    public static PutItemInBackpackEventArgs Create(string itemId)
    {
        var e = Take();
        e.ItemId = itemId;
        return e;
    }

    public static PutItemInBackpackEventArgs Create(Vector3 startPos, List<int> tempList)
    {
        var e = Take();
        (e.StartPos, e.TempList) = (startPos, tempList);
        return e;
    }

    public override void Clear() => (ItemId, StartPos, TempList) = ("", default, null);
}

/// <summary>The camera is nearer or farther.</summary>
public sealed class MainCameraOrthographicSizeUpdateEventArgs : GameEvent<MainCameraOrthographicSizeUpdateEventArgs>
{
    public float ZoomRatio { get; private set; }

    public static MainCameraOrthographicSizeUpdateEventArgs Create(float zoomRatio)
    {
        var e = Take();
        e.ZoomRatio = zoomRatio;
        return e;
    }

    public override void Clear() => ZoomRatio = 0;
}

/// <summary>An automatic machine has made something, or works on something else.</summary>
public sealed class AutoMachineUpdateEntityEventArgs : GameEvent<AutoMachineUpdateEntityEventArgs>
{
    public AutoMachineItemCtrl? ItemCtrl { get; private set; }

    public static AutoMachineUpdateEntityEventArgs Create(AutoMachineItemCtrl itemCtrl)
    {
        var e = Take();
        e.ItemCtrl = itemCtrl;
        return e;
    }

    public override void Clear() => ItemCtrl = null;
}
