namespace Vantry.Game;

/// <summary>The player's stall has reached another level.</summary>
public sealed class SocialTradeLevelUpdateEventArgs : GameEvent<SocialTradeLevelUpdateEventArgs>
{
    public static SocialTradeLevelUpdateEventArgs Create() => Take();
}

/// <summary>A stall has changed, because others have sold there or shares were claimed.</summary>
public sealed class SocialTradeChangedEventArgs : GameEvent<SocialTradeChangedEventArgs>
{
    public static SocialTradeChangedEventArgs Create() => Take();
}
