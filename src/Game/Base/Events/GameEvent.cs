namespace Vantry.Game;

/// <summary>The base of the game's events. <c>Create</c> fills an instance from the pool, and <c>Clear</c> empties it after the last handler.</summary>
public abstract class GameEvent<TSelf> : GameEventArgs where TSelf : GameEvent<TSelf>, new()
{
    public static readonly int EventId = EventIds.Next();

    public override int Id => EventId;

    public override void Clear()
    {
    }

    protected static TSelf Take() => ReferencePool.Acquire<TSelf>();
}
