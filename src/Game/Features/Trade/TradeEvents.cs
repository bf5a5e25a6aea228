namespace Vantry.Game;

/// <summary>The player's stall has reached another level.</summary>
public sealed class SocialTradeLevelUpdateEventArgs : PlainEvent<SocialTradeLevelUpdateEventArgs>;

/// <summary>A stall has changed, because others have sold there or shares were claimed.</summary>
public sealed class SocialTradeChangedEventArgs : PlainEvent<SocialTradeChangedEventArgs>;
