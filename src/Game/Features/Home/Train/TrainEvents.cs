namespace Vantry.Game;

public sealed class TrainBuildUpdateEventArgs : ValueEvent<TrainBuildUpdateEventArgs, TrainOrder>
{
    public TrainOrder? OrderInfo => Value;
}

/// <summary>Fired when the presents of a train were taken.</summary>
public sealed class TrainOrderCompleteEventArgs : PlainEvent<TrainOrderCompleteEventArgs>;
