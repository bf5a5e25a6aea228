namespace Vantry.Game;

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
