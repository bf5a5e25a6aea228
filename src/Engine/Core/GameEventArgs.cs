namespace Vantry.Engine;

/// <summary>One kind of event; its payload is emptied and used again after the last handler.</summary>
public abstract class GameEventArgs : IReference
{
    public abstract int Id { get; }

    public abstract void Clear();
}

/// <summary>Gives each kind of event its number for this run; never 0.</summary>
public static class EventIds
{
    private static int s_Last;

    public static int Next() => Interlocked.Increment(ref s_Last);
}
