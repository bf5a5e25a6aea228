namespace Vantry.Game;

public sealed class BackpackTravellingBagUpdateEventArgs : GameEvent<BackpackTravellingBagUpdateEventArgs>
{
    public static BackpackTravellingBagUpdateEventArgs Create() => Take();
}

/// <summary>Whatever the server said has changed was applied.</summary>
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

/// <summary>The player has more or less of something.</summary>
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

/// <summary>More fits into the travelling bag.</summary>
public sealed class BackpackTravellingBagUpperLimitUpdateEventArgs : GameEvent<BackpackTravellingBagUpperLimitUpdateEventArgs>
{
    public static BackpackTravellingBagUpperLimitUpdateEventArgs Create() => Take();
}

/// <summary>The player looks on the map for what brings more of a currency.</summary>
public sealed class SeekOnMapEventArgs : GameEvent<SeekOnMapEventArgs>
{
    public CurrencyType Currency { get; private set; }

    public static SeekOnMapEventArgs Create(CurrencyType currency)
    {
        var e = Take();
        e.Currency = currency;
        return e;
    }

    public override void Clear() => Currency = CurrencyType.None;
}
