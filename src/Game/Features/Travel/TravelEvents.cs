namespace Vantry.Game;

/// <summary>A journey has ended. Carries the number of journeys.</summary>
public sealed class TravelCountUpdateEventArgs : ValueEvent<TravelCountUpdateEventArgs, int>
{
    public int TravelCount => Value;
}

/// <summary>The travellers have taken a step. Carries the number of free steps that are left.</summary>
public sealed class TravelEnegryEventArgs : ValueEvent<TravelEnegryEventArgs, int>
{
    public int tickNum => Value;
}

/// <summary>The travellers have reached an event, and its name is to be shown.</summary>
public sealed class ShowTravelEventNameEventArgs : PlainEvent<ShowTravelEventNameEventArgs>;

/// <summary>The player has seen the result of a step, so the progress can be updated.</summary>
public sealed class ShowTravelSettleEventArgs : PlainEvent<ShowTravelSettleEventArgs>;

/// <summary>An event of the journey is finished.</summary>
public sealed class TravelComboEventArgs : PlainEvent<TravelComboEventArgs>;

/// <summary>A request about the journey was refused or its answer was lost, and the current state has been read again.</summary>
public sealed class TravelRestoredEventArgs : PlainEvent<TravelRestoredEventArgs>;

/// <summary>One of the three attributes has changed.</summary>
public sealed class TravelAttributeUpdateEventArgs : GameEvent<TravelAttributeUpdateEventArgs>
{
    public TravelAttributeType AttributeType { get; private set; }
    public int Count { get; private set; }

    public static TravelAttributeUpdateEventArgs Create(TravelAttributeType attributeType, int count)
    {
        var e = Acquire();
        e.AttributeType = attributeType;
        e.Count = count;
        return e;
    }

    public override void Clear()
    {
        AttributeType = default;
        Count = 0;
    }
}

public sealed class TravelLevelUpdateEventArgs : PlainEvent<TravelLevelUpdateEventArgs>;

/// <summary>The reward for a discovery in an area was claimed.</summary>
public sealed class TravelItemUnlockRewardEventArgs : ValueEvent<TravelItemUnlockRewardEventArgs, int>
{
    public int configId => Value;
}

/// <summary>The player has chosen a destination.</summary>
public sealed class TravelSelectedEventArgs : ValueEvent<TravelSelectedEventArgs, int>
{
    public int AddressId => Value;
}

/// <summary>The description of a destination has to be updated.</summary>
public sealed class TravelAddressDesEventArgs : PlainEvent<TravelAddressDesEventArgs>;

/// <summary>The server has sent the postcards and the discovered areas.</summary>
public sealed class PostCardUpdateEventArgs : PlainEvent<PostCardUpdateEventArgs>;
