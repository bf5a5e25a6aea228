namespace Vantry.Game;

/// <summary>Stars, found items or fog of the stage have changed, so its list of tasks is out of date.</summary>
public sealed class SetStageTaskInfoStateEventArgs : PlainEvent<SetStageTaskInfoStateEventArgs>;

/// <summary>The shop or the bag of the stage has changed.</summary>
public sealed class StageStoreUpdateEventArgs : PlainEvent<StageStoreUpdateEventArgs>;

/// <summary>The player has got a key to the stages.</summary>
public sealed class GetStageKeyEventArgs : PlainEvent<GetStageKeyEventArgs>;
