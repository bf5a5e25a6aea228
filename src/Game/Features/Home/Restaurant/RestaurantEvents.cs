namespace Vantry.Game;

/// <summary>A table has changed; without an order, all of them.</summary>
public sealed class RestaurantOrderUpdateEventArgs : GameEvent<RestaurantOrderUpdateEventArgs>
{
    public RestaurantOrder? OrderInfo { get; private set; }

    public static RestaurantOrderUpdateEventArgs Create(RestaurantOrder? order = null)
    {
        var e = Take();
        e.OrderInfo = order;
        return e;
    }

    public override void Clear() => OrderInfo = null;
}

/// <summary>A guest of the restaurant was served.</summary>
public sealed class RestaurantOrderCompleteEventArgs : GameEvent<RestaurantOrderCompleteEventArgs>
{
    public static RestaurantOrderCompleteEventArgs Create() => Take();
}

public sealed class FeastOrderUpdateEventArgs : GameEvent<FeastOrderUpdateEventArgs>
{
    public const int Exchanged = 1, Served = 2;

    public FeastOrder? FeastOrder { get; private set; }
    public int Action { get; private set; }

    public static FeastOrderUpdateEventArgs Create(FeastOrder order, int action)
    {
        var e = Take();
        (e.FeastOrder, e.Action) = (order, action);
        return e;
    }

    public override void Clear() => (FeastOrder, Action) = (null, 0);
}
