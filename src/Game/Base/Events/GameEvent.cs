namespace Vantry.Game;

/// <summary>The base of the game's events. <c>Create</c> fills an instance from the pool, and <c>Clear</c> empties it after the last handler.</summary>
public abstract class GameEvent<TSelf> : GameEventArgs
    where TSelf : GameEvent<TSelf>, new()
{
    public static readonly int EventId = EventIds.Next();

    public override int Id => EventId;

    public override void Clear() { }

    protected static TSelf Acquire() => ReferencePool.Acquire<TSelf>();
}

/// <summary>An event that only tells that something has happened.</summary>
public abstract class PlainEvent<TSelf> : GameEvent<TSelf>
    where TSelf : PlainEvent<TSelf>, new()
{
    public static TSelf Create() => Acquire();
}

/// <summary>An event with one value, to which the derived class gives a name.</summary>
public abstract class ValueEvent<TSelf, TValue> : GameEvent<TSelf>
    where TSelf : ValueEvent<TSelf, TValue>, new()
{
    protected TValue Value { get; private set; } = default!;

    public static TSelf Create(TValue value)
    {
        var e = Acquire();
        e.Value = value;
        return e;
    }

    public override void Clear() => Value = default!;
}
