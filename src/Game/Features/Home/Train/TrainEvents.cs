namespace Vantry.Game;

public sealed class TrainBuildUpdateEventArgs : GameEvent<TrainBuildUpdateEventArgs>
{
    public TrainOrder? OrderInfo { get; private set; }

    public static TrainBuildUpdateEventArgs Create(TrainOrder order)
    {
        var e = Take();
        e.OrderInfo = order;
        return e;
    }

    public override void Clear() => OrderInfo = null;
}

/// <summary>Fired when the presents of a train were taken.</summary>
public sealed class TrainOrderCompleteEventArgs : GameEvent<TrainOrderCompleteEventArgs>
{
    public static TrainOrderCompleteEventArgs Create() => Take();
}
