namespace Vantry.Game;

public sealed class BackpackTravellingBagUpdateEventArgs : GameEvent<BackpackTravellingBagUpdateEventArgs>
{
    public static BackpackTravellingBagUpdateEventArgs Create() => Take();
}

/// <summary>A change-set of the server has been applied.</summary>
public sealed class GainsTakenEventArgs : GameEvent<GainsTakenEventArgs>
{
    public CommonMap.RESOURCE Gains { get; private set; } = null!;

    public static GainsTakenEventArgs Create(CommonMap.RESOURCE gains)
    {
        var e = Take();
        e.Gains = gains;
        return e;
    }

    public override void Clear() => Gains = null!;
}

/// <summary>The amount of something that the player has may have changed.</summary>
public sealed class GameResourceUpdateEventArgs : GameEvent<GameResourceUpdateEventArgs>
{
    public int ConfigId { get; private set; }
    public int Num { get; private set; }

    public static GameResourceUpdateEventArgs Create(int configId, int num)
    {
        var e = Take();
        (e.ConfigId, e.Num) = (configId, num);
        return e;
    }
}

/// <summary>The travelling bag holds more items than before.</summary>
public sealed class BackpackTravellingBagUpperLimitUpdateEventArgs : GameEvent<BackpackTravellingBagUpperLimitUpdateEventArgs>
{
    public static BackpackTravellingBagUpperLimitUpdateEventArgs Create() => Take();
}

/// <summary>Shows on the map an item, or where the player can get more of it or of a currency.</summary>
public sealed class SeekOnMapEventArgs : GameEvent<SeekOnMapEventArgs>
{
    public int ConfigId { get; private set; }

    public static SeekOnMapEventArgs Create(int configId)
    {
        var e = Take();
        e.ConfigId = configId;
        return e;
    }

    public override void Clear() => ConfigId = 0;
}
