namespace Vantry.Game;

/// <summary>The base of events about a building.</summary>
public abstract class BuildEvent<TSelf> : GameEvent<TSelf>
    where TSelf : BuildEvent<TSelf>, new()
{
    public BuildItemCtrl? BuildItemCtrl { get; private set; }

    public static TSelf Create(BuildItemCtrl build)
    {
        var e = Acquire();
        e.BuildItemCtrl = build;
        return e;
    }

    public override void Clear() => BuildItemCtrl = null;
}

public sealed class BuildLevelUpdateEventArgs : BuildEvent<BuildLevelUpdateEventArgs>;

/// <summary>Fired when a building was repaired.</summary>
public sealed class BuildUnlockEventArgs : BuildEvent<BuildUnlockEventArgs>;

/// <summary>Fired when another elf works in a building, or none any more.</summary>
public sealed class BuildWorkElfUpdateEventArgs : BuildEvent<BuildWorkElfUpdateEventArgs>;

/// <summary>Fired when the number of a good in the warehouse has changed.</summary>
public sealed class HomePropUpdateEventArgs : GameEvent<HomePropUpdateEventArgs>
{
    public DRHomeItemDef? HomeItemDef { get; private set; }
    public int Num { get; private set; }

    public static HomePropUpdateEventArgs Create(DRHomeItemDef homeItemDef, int num)
    {
        var e = Acquire();
        e.HomeItemDef = homeItemDef;
        e.Num = num;
        return e;
    }

    public override void Clear()
    {
        HomeItemDef = null;
        Num = 0;
    }
}

/// <summary>Fired when the capacity of the warehouse may have changed, or when the server has sent the warehouse again.</summary>
public sealed class WarehouseCapacityUpdateEventArgs : PlainEvent<WarehouseCapacityUpdateEventArgs>;

/// <summary>Fired when the money tree has given coins, with the total so far.</summary>
public sealed class YaoQianShuCopperCoinCumulativeValueUpdateEventArgs : ValueEvent<YaoQianShuCopperCoinCumulativeValueUpdateEventArgs, int>
{
    public int CumulativeValue => Value;
}

/// <summary>Fired when a setting of edit mode has changed.</summary>
public sealed class OperateEditSettingUpdateEventArgs : PlainEvent<OperateEditSettingUpdateEventArgs>;

/// <summary>Fired when a store has more or fewer items of a kind.</summary>
public sealed class StorageItemUpdateEventArgs : GameEvent<StorageItemUpdateEventArgs>
{
    public int ConfigId { get; private set; }
    public ItemSource Source { get; private set; }

    /// <summary>Whether it is the first item of its kind in the store.</summary>
    public bool IsAdd { get; private set; }

    /// <summary>Whether the last item of its kind has left the store.</summary>
    public bool IsRemove { get; private set; }

    /// <summary>The number of items now, if neither is the case.</summary>
    public int Count { get; private set; }

    /// <summary>Whether the player has put the item away.</summary>
    public bool IsStorageOperation { get; private set; }

    public static StorageItemUpdateEventArgs Create(
        int configId,
        ItemSource source,
        bool isAdd,
        bool isRemove,
        int count,
        bool isStorageOperation
    )
    {
        var e = Acquire();
        e.ConfigId = configId;
        e.Source = source;
        e.IsAdd = isAdd;
        e.IsRemove = isRemove;
        e.Count = count;
        e.IsStorageOperation = isStorageOperation;
        return e;
    }
}

/// <summary>Fired when an activity has dropped something on the home island.</summary>
public sealed class ActivityDropEventArgs_Mock : GameEvent<ActivityDropEventArgs_Mock>
{
    /// <summary>Seconds until the drop flies off.</summary>
    public float Delay { get; private set; }
    public Vector3 StartPos { get; private set; }
    public ActivityDropType DropType { get; private set; }

    public static ActivityDropEventArgs_Mock Create(Vector3 startPos, ActivityDropType type, float delay = 0)
    {
        var e = Acquire();
        e.StartPos = startPos;
        e.DropType = type;
        e.Delay = delay;
        return e;
    }

    public override void Clear() => StartPos = default;
}
