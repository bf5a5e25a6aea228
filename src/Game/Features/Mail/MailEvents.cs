namespace Vantry.Game;

/// <summary>The letterbox isn't as it was.</summary>
public sealed class MailUpdateEventArgs : GameEvent<MailUpdateEventArgs>
{
    public static MailUpdateEventArgs Create() => Take();
}

/// <summary>A letter was put back into its envelope.</summary>
public sealed class MaskCloseEventArgs : GameEvent<MaskCloseEventArgs>
{
    public static MaskCloseEventArgs Create() => Take();
}
