namespace Vantry.Game;

/// <summary>The player turned to another prize pool.</summary>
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

/// <summary>Something was drawn from a pool.</summary>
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

/// <summary>The tasks of a pool have changed.</summary>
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

/// <summary>The time of a pool is over, and that of its store.</summary>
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

/// <summary>Other pools are open, or something in them is free now.</summary>
public sealed class PrizePoolsUpdateEventArgs : GameEvent<PrizePoolsUpdateEventArgs>
{
    public static PrizePoolsUpdateEventArgs Create() => Take();
}
