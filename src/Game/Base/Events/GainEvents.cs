namespace Vantry.Game;

public sealed class BackpackTravellingBagUpdateEventArgs : PlainEvent<BackpackTravellingBagUpdateEventArgs>;

/// <summary>A change-set of the server has been applied.</summary>
public sealed class GainsAppliedEventArgs : ValueEvent<GainsAppliedEventArgs, CommonMap.RESOURCE>
{
    public CommonMap.RESOURCE Gains => Value;
}

/// <summary>The amount of something that the player has may have changed.</summary>
public sealed class GameResourceUpdateEventArgs : GameEvent<GameResourceUpdateEventArgs>
{
    public int ConfigId { get; private set; }
    public int Num { get; private set; }

    public static GameResourceUpdateEventArgs Create(int configId, int num)
    {
        var e = Acquire();
        e.ConfigId = configId;
        e.Num = num;
        return e;
    }
}

/// <summary>The travelling bag holds more items than before.</summary>
public sealed class BackpackTravellingBagUpperLimitUpdateEventArgs : PlainEvent<BackpackTravellingBagUpperLimitUpdateEventArgs>;

/// <summary>Shows on the map an item, or where the player can get more of it or of a currency.</summary>
public sealed class ShowOnMapEventArgs : ValueEvent<ShowOnMapEventArgs, int>
{
    public int ConfigId => Value;
}
