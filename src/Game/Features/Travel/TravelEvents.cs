namespace Vantry.Game;

/// <summary>A journey has ended; how many there were.</summary>
public sealed class TravelCountUpdateEventArgs : GameEvent<TravelCountUpdateEventArgs>
{
    public int TravelCount { get; private set; }

    public static TravelCountUpdateEventArgs Create(int travelCount)
    {
        var e = Take();
        e.TravelCount = travelCount;
        return e;
    }

    public override void Clear() => TravelCount = 0;
}
