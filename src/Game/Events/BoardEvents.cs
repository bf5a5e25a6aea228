namespace Vantry.Game;

/// <summary>The selected thing of the board, or none: the info bar follows.</summary>
public sealed class SetInfoBarPanelStateEventArgs : GameEvent<SetInfoBarPanelStateEventArgs>
{
    public ItemCtrl? Item { get; private set; }

    public static SetInfoBarPanelStateEventArgs Create(ItemCtrl? item)
    {
        var e = Take();
        e.Item = item;
        return e;
    }

    public override void Clear() => Item = null;
}

/// <summary>Something new stands on the board.</summary>
public sealed class CreatItemDefEventArgs : GameEvent<CreatItemDefEventArgs>
{
    public ItemCtrl? Item { get; private set; }

    public static CreatItemDefEventArgs Create(ItemCtrl item)
    {
        var e = Take();
        e.Item = item;
        return e;
    }

    public override void Clear() => Item = null;
}

public sealed class ItemUpdateEventArgs : GameEvent<ItemUpdateEventArgs>
{
    public ItemCtrl? Item { get; private set; }

    public static ItemUpdateEventArgs Create(ItemCtrl item)
    {
        var e = Take();
        e.Item = item;
        return e;
    }

    public override void Clear() => Item = null;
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
