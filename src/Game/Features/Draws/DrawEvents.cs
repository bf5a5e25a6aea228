namespace Vantry.Game;

/// <summary>Fired when another pool was selected.</summary>
public sealed class SelectPrizePoolEventArgs : ValueEvent<SelectPrizePoolEventArgs, DRPrizePool>
{
    public DRPrizePool pool => Value;
}

/// <summary>Fired after a draw.</summary>
public sealed class DrawCardUpdateLuckEventArgs : ValueEvent<DrawCardUpdateLuckEventArgs, DRPrizePool>
{
    public DRPrizePool pool => Value;
}

/// <summary>Fired when the tasks of a pool have changed.</summary>
public sealed class DrawCardPoolTaskEventArgs : ValueEvent<DrawCardPoolTaskEventArgs, int>
{
    public int poolID => Value;
}

/// <summary>Fired when a pool and its shop have closed.</summary>
public sealed class DrawCardTimeUpdateEntityEventArgs : ValueEvent<DrawCardTimeUpdateEntityEventArgs, int>
{
    public int shopId => Value;
}

/// <summary>Fired when a pool has opened or closed, or when a free draw has become available.</summary>
public sealed class PrizePoolsUpdateEventArgs : PlainEvent<PrizePoolsUpdateEventArgs>;
