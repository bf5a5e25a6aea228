namespace Vantry.Game;

/// <summary>The list of letters has changed.</summary>
public sealed class MailUpdateEventArgs : GameEvent<MailUpdateEventArgs>
{
    public static MailUpdateEventArgs Create() => Take();
}

/// <summary>The open letter was closed.</summary>
public sealed class MaskCloseEventArgs : GameEvent<MaskCloseEventArgs>
{
    public static MaskCloseEventArgs Create() => Take();
}
