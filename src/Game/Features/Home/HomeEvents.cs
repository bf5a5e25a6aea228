namespace Vantry.Game;

/// <summary>Something happened to a building.</summary>
public abstract class BuildEvent<TSelf> : GameEvent<TSelf> where TSelf : BuildEvent<TSelf>, new()
{
    public BuildItemCtrl? BuildItemCtrl { get; private set; }

    public static TSelf Create(BuildItemCtrl build)
    {
        var e = Take();
        e.BuildItemCtrl = build;
        return e;
    }

    public override void Clear() => BuildItemCtrl = null;
}

public sealed class BuildLevelUpdateEventArgs : BuildEvent<BuildLevelUpdateEventArgs>;

/// <summary>A building was repaired.</summary>
public sealed class BuildUnlockEventArgs : BuildEvent<BuildUnlockEventArgs>;

/// <summary>Another elf works there, or none.</summary>
public sealed class BuildWorkElfUpdateEventArgs : BuildEvent<BuildWorkElfUpdateEventArgs>;

/// <summary>The home's store has more or less of something; how much there is now.</summary>
public sealed class HomePropUpdateEventArgs : GameEvent<HomePropUpdateEventArgs>
{
    public DRHomeItemDef? HomeItemDef { get; private set; }
    public int Num { get; private set; }

    public static HomePropUpdateEventArgs Create(DRHomeItemDef homeItemDef, int num)
    {
        var e = Take();
        (e.HomeItemDef, e.Num) = (homeItemDef, num);
        return e;
    }

    public override void Clear() => (HomeItemDef, Num) = (null, 0);
}

/// <summary>The cupboard may hold more, or less, than before; or the server has told of it anew.</summary>
public sealed class WarehouseCapacityUpdateEventArgs : GameEvent<WarehouseCapacityUpdateEventArgs>
{
    public static WarehouseCapacityUpdateEventArgs Create() => Take();
}

/// <summary>The money tree has given coins; what it gave in all.</summary>
public sealed class YaoQianShuCopperCoinCumulativeValueUpdateEventArgs : GameEvent<YaoQianShuCopperCoinCumulativeValueUpdateEventArgs>
{
    public int CumulativeValue { get; private set; }

    public static YaoQianShuCopperCoinCumulativeValueUpdateEventArgs Create(int cumulativeValue)
    {
        var e = Take();
        e.CumulativeValue = cumulativeValue;
        return e;
    }

    public override void Clear() => CumulativeValue = 0;
}

/// <summary>Some flag of the edit mode has changed.</summary>
public sealed class OperateEditSettingUpdateEventArgs : GameEvent<OperateEditSettingUpdateEventArgs>
{
    public static OperateEditSettingUpdateEventArgs Create() => Take();
}

/// <summary>A store of the street has more or fewer things of a kind.</summary>
public sealed class StorageItemUpdateEventArgs : GameEvent<StorageItemUpdateEventArgs>
{
    public int ConfigId { get; private set; }
    public ItemSource Source { get; private set; }

    /// <summary>The first of its kind there.</summary>
    public bool IsAdd { get; private set; }

    /// <summary>The last one is gone.</summary>
    public bool IsRemove { get; private set; }

    /// <summary>How many there are now, if it is neither.</summary>
    public int Count { get; private set; }

    /// <summary>The player has put it away.</summary>
    public bool IsStorageOperation { get; private set; }

    public static StorageItemUpdateEventArgs Create(int configId, ItemSource source, bool isAdd, bool isRemove, int count, bool isStorageOperation)
    {
        var e = Take();
        (e.ConfigId, e.Source, e.IsAdd, e.IsRemove, e.Count, e.IsStorageOperation) = (configId, source, isAdd, isRemove, count, isStorageOperation);
        return e;
    }
}

/// <summary>An activity gave something on the home island.</summary>
public sealed class ActivityDropEventArgs_Mock : GameEvent<ActivityDropEventArgs_Mock>
{
    /// <summary>Seconds until it flies.</summary>
    public float Delay { get; private set; }
    public Vector3 StartPos { get; private set; }
    public ActivityDropType DropType { get; private set; }

    public static ActivityDropEventArgs_Mock Create(Vector3 startPos, ActivityDropType type, float delay = 0)
    {
        var e = Take();
        (e.StartPos, e.DropType, e.Delay) = (startPos, type, delay);
        return e;
    }

    public override void Clear() => StartPos = default;
}
