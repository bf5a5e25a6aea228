namespace Vantry.Game;

/// <summary>The list of letters has changed.</summary>
public sealed class MailUpdateEventArgs : PlainEvent<MailUpdateEventArgs>;

/// <summary>The open letter was closed.</summary>
public sealed class MaskCloseEventArgs : PlainEvent<MaskCloseEventArgs>;
