namespace Vantry.Game;

/// <summary>The place on an item where a finished product is shown, and the space for it.</summary>
public sealed class MountPoint : Behaviour
{
    public SKRect Bounds { get; init; } = new(-2, -2, 2, 2);
}
