namespace Vantry.Game;

/// <summary>The player's stall has reached another level.</summary>
public sealed class SocialTradeLevelUpdateEventArgs : GameEvent<SocialTradeLevelUpdateEventArgs>
{
    public static SocialTradeLevelUpdateEventArgs Create() => Take();
}

/// <summary>Others have sold at the player's stall, or their shares were taken.</summary>
public sealed class SocialTradeLogEventArgs : GameEvent<SocialTradeLogEventArgs>
{
    public static SocialTradeLogEventArgs Create() => Take();
}
