namespace Vantry.Game;

/// <summary>Something that floats over the map.</summary>
public abstract class FloatingEntity : Entity
{
    /// <summary>Where the player touches it.</summary>
    public Vector2 Middle => Node.LocalPosition.ToVector2() + Collider.Offset;

    protected BoxCollider Collider { get; private set; } = null!;

    /// <summary>Whether it covers a place on the map.</summary>
    public bool Covers(Vector2 place) => Vector2.Distance(Middle, place) < Collider.Size.Y / 2;

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        Collider = Node.Attach(new BoxCollider());
    }
}
