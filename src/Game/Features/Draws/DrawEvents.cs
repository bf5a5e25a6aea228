namespace Vantry.Game;

/// <summary>Fired when another pool was selected.</summary>
public sealed class SelectPrizePoolEventArgs : GameEvent<SelectPrizePoolEventArgs>
{
    public DRPrizePool pool { get; private set; } = null!;

    public static SelectPrizePoolEventArgs Create(DRPrizePool pool)
    {
        var e = Take();
        e.pool = pool;
        return e;
    }
}

/// <summary>Fired after a draw.</summary>
public sealed class DrawCardUpdateLuckEventArgs : GameEvent<DrawCardUpdateLuckEventArgs>
{
    public DRPrizePool pool { get; private set; } = null!;

    public static DrawCardUpdateLuckEventArgs Create(DRPrizePool pool)
    {
        var e = Take();
        e.pool = pool;
        return e;
    }
}

/// <summary>Fired when the tasks of a pool have changed.</summary>
public sealed class DrawCardPoolTaskEventArgs : GameEvent<DrawCardPoolTaskEventArgs>
{
    public int poolID { get; private set; }

    public static DrawCardPoolTaskEventArgs Create(int poolID)
    {
        var e = Take();
        e.poolID = poolID;
        return e;
    }
}

/// <summary>Fired when a pool and its shop have closed.</summary>
public sealed class DrawCardTimeUpdateEntityEventArgs : GameEvent<DrawCardTimeUpdateEntityEventArgs>
{
    public int shopId { get; private set; }

    public static DrawCardTimeUpdateEntityEventArgs Create(int shopId)
    {
        var e = Take();
        e.shopId = shopId;
        return e;
    }
}

/// <summary>Fired when a pool has opened or closed, or when a free draw has become available.</summary>
public sealed class PrizePoolsUpdateEventArgs : GameEvent<PrizePoolsUpdateEventArgs>
{
    public static PrizePoolsUpdateEventArgs Create() => Take();
}
