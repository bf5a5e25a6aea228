namespace Vantry.Game;

public sealed class BackpackTravellingBagUpdateEventArgs : GameEvent<BackpackTravellingBagUpdateEventArgs>
{
    public static BackpackTravellingBagUpdateEventArgs Create() => Take();
}

/// <summary>The player has more or less of something.</summary>
public sealed class GameResourceUpdateEventArgs : GameEvent<GameResourceUpdateEventArgs>
{
    public int ConfigId { get; private set; }
    public int Count { get; private set; }

    public static GameResourceUpdateEventArgs Create(int configId, int count)
    {
        var e = Take();
        (e.ConfigId, e.Count) = (configId, count);
        return e;
    }
}
