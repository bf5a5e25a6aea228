namespace Vantry.Game;

/// <summary>Asks the fog over a key to show it.</summary>
public sealed class ShowStageKeyUIEventArgs : GameEvent<ShowStageKeyUIEventArgs>
{
    public int itemId { get; private set; }

    public static ShowStageKeyUIEventArgs Create(int id)
    {
        var e = Take();
        e.itemId = id;
        return e;
    }
}

/// <summary>Stars, found items or fog of the stage have changed, so its list of tasks is out of date.</summary>
public sealed class SetStageTaskInfoStateEventArgs : GameEvent<SetStageTaskInfoStateEventArgs>
{
    public static SetStageTaskInfoStateEventArgs Create() => Take();
}

/// <summary>The shop or the bag of the stage has changed.</summary>
public sealed class StageStoreUpdateEventArgs : GameEvent<StageStoreUpdateEventArgs>
{
    public static StageStoreUpdateEventArgs Create() => Take();
}
