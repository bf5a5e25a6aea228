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
