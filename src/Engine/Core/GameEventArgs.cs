namespace Vantry.Engine;

/// <summary>The base class of all events. An instance is cleared and used again after its last handler.</summary>
public abstract class GameEventArgs : IReference
{
    public abstract int Id { get; }

    public abstract void Clear();
}

/// <summary>Gives each kind of event a number for this run of the program. It is never 0.</summary>
public static class EventIds
{
    private static int s_Last;

    public static int Next() => Interlocked.Increment(ref s_Last);
}
