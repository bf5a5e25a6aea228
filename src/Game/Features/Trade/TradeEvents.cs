namespace Vantry.Game;

/// <summary>The player's stall has reached another level.</summary>
public sealed class SocialTradeLevelUpdateEventArgs : GameEvent<SocialTradeLevelUpdateEventArgs>
{
    public static SocialTradeLevelUpdateEventArgs Create() => Take();
}

/// <summary>A stall isn't as it was: others have sold there, or their shares were taken.</summary>
public sealed class SocialTradeChangedEventArgs : GameEvent<SocialTradeChangedEventArgs>
{
    public static SocialTradeChangedEventArgs Create() => Take();
}
