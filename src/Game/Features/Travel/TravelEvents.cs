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

/// <summary>The travellers have taken a step, and have so many left that cost nothing.</summary>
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

/// <summary>The travellers stand before something, and its name is to be shown.</summary>
public sealed class ShowTravelEventNameEventArgs : GameEvent<ShowTravelEventNameEventArgs>
{
    public static ShowTravelEventNameEventArgs Create() => Take();
}

/// <summary>The player has seen what came of a step, which now counts among those behind.</summary>
public sealed class ShowTravelSettleEventArgs : GameEvent<ShowTravelSettleEventArgs>
{
    public static ShowTravelSettleEventArgs Create() => Take();
}

/// <summary>What the travellers met is over.</summary>
public sealed class TravelComboEventArgs : GameEvent<TravelComboEventArgs>
{
    public static TravelComboEventArgs Create() => Take();
}

/// <summary>An answer about the journey was refused or lost, and how things are has been asked anew.</summary>
public sealed class TravelRestoredEventArgs : GameEvent<TravelRestoredEventArgs>
{
    public static TravelRestoredEventArgs Create() => Take();
}

/// <summary>The journey has changed one of the three attributes.</summary>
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

/// <summary>The reward for something that was found in an area has been taken.</summary>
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

/// <summary>The player points at a place to go to.</summary>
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

/// <summary>What is said of a place is to be shown anew.</summary>
public sealed class TravelAddressDesEventArgs : GameEvent<TravelAddressDesEventArgs>
{
    public static TravelAddressDesEventArgs Create() => Take();
}

/// <summary>Postcards and explored areas are known anew.</summary>
public sealed class PostCardUpdateEventArgs : GameEvent<PostCardUpdateEventArgs>
{
    public static PostCardUpdateEventArgs Create() => Take();
}
