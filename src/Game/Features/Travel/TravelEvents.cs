namespace Vantry.Game;

/// <summary>A journey has ended. Carries the number of journeys.</summary>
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

/// <summary>The travellers have taken a step. Carries the number of free steps that are left.</summary>
public sealed class TravelEnegryEventArgs : GameEvent<TravelEnegryEventArgs>
{
    public int tickNum { get; private set; }

    public static TravelEnegryEventArgs Create(int count)
    {
        var e = Take();
        e.tickNum = count;
        return e;
    }

    public override void Clear() => tickNum = 0;
}

/// <summary>The travellers have reached an event, and its name is to be shown.</summary>
public sealed class ShowTravelEventNameEventArgs : GameEvent<ShowTravelEventNameEventArgs>
{
    public static ShowTravelEventNameEventArgs Create() => Take();
}

/// <summary>The player has seen the result of a step, so the progress can be updated.</summary>
public sealed class ShowTravelSettleEventArgs : GameEvent<ShowTravelSettleEventArgs>
{
    public static ShowTravelSettleEventArgs Create() => Take();
}

/// <summary>An event of the journey is finished.</summary>
public sealed class TravelComboEventArgs : GameEvent<TravelComboEventArgs>
{
    public static TravelComboEventArgs Create() => Take();
}

/// <summary>A request about the journey was refused or its answer was lost, and the current state has been read again.</summary>
public sealed class TravelRestoredEventArgs : GameEvent<TravelRestoredEventArgs>
{
    public static TravelRestoredEventArgs Create() => Take();
}

/// <summary>One of the three attributes has changed.</summary>
public sealed class TravelAttributeUpdateEventArgs : GameEvent<TravelAttributeUpdateEventArgs>
{
    public TravelAttributeType AttributeType { get; private set; }
    public int Count { get; private set; }

    public static TravelAttributeUpdateEventArgs Create(TravelAttributeType attributeType, int count)
    {
        var e = Take();
        (e.AttributeType, e.Count) = (attributeType, count);
        return e;
    }

    public override void Clear() => (AttributeType, Count) = (default, 0);
}

public sealed class TravelLevelUpdateEventArgs : GameEvent<TravelLevelUpdateEventArgs>
{
    public static TravelLevelUpdateEventArgs Create() => Take();
}

/// <summary>The reward for a discovery in an area was claimed.</summary>
public sealed class TravelItemUnlockRewardEventArgs : GameEvent<TravelItemUnlockRewardEventArgs>
{
    public int configId { get; private set; }

    public static TravelItemUnlockRewardEventArgs Create(int configId)
    {
        var e = Take();
        e.configId = configId;
        return e;
    }

    public override void Clear() => configId = 0;
}

/// <summary>The player has chosen a destination.</summary>
public sealed class TravelSelectedEventArgs : GameEvent<TravelSelectedEventArgs>
{
    public int AddressId { get; private set; }

    public static TravelSelectedEventArgs Create(int addressId)
    {
        var e = Take();
        e.AddressId = addressId;
        return e;
    }

    public override void Clear() => AddressId = 0;
}

/// <summary>The description of a destination has to be updated.</summary>
public sealed class TravelAddressDesEventArgs : GameEvent<TravelAddressDesEventArgs>
{
    public static TravelAddressDesEventArgs Create() => Take();
}

/// <summary>The server has sent the postcards and the discovered areas.</summary>
public sealed class PostCardUpdateEventArgs : GameEvent<PostCardUpdateEventArgs>
{
    public static PostCardUpdateEventArgs Create() => Take();
}
