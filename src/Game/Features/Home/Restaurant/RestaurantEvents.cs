namespace Vantry.Game;

/// <summary>Fired when the order of a table has changed, or without an order when all may have.</summary>
public sealed class RestaurantOrderUpdateEventArgs : GameEvent<RestaurantOrderUpdateEventArgs>
{
    public RestaurantOrder? OrderInfo { get; private set; }

    public static RestaurantOrderUpdateEventArgs Create(RestaurantOrder? order = null)
    {
        var e = Acquire();
        e.OrderInfo = order;
        return e;
    }

    public override void Clear() => OrderInfo = null;
}

/// <summary>Fired when a guest of the restaurant was served.</summary>
public sealed class RestaurantOrderCompleteEventArgs : PlainEvent<RestaurantOrderCompleteEventArgs>;

public sealed class FeastOrderUpdateEventArgs : GameEvent<FeastOrderUpdateEventArgs>
{
    public const int Exchanged = 1;
    public const int Served = 2;

    public FeastOrder? FeastOrder { get; private set; }
    public int Action { get; private set; }

    public static FeastOrderUpdateEventArgs Create(FeastOrder order, int action)
    {
        var e = Acquire();
        e.FeastOrder = order;
        e.Action = action;
        return e;
    }

    public override void Clear()
    {
        FeastOrder = null;
        Action = 0;
    }
}
