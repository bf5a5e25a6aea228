namespace Vantry.Game;

/// <summary>The place on a thing where its product shows, and the room that the product has there.</summary>
public sealed class MountPoint : Behaviour
{
    public SKRect Bounds { get; init; } = new(-2, -2, 2, 2);
}
