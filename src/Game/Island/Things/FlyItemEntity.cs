namespace Vantry.Game;

/// <summary>A thing that flies over the map.</summary>
public class FlyItemEntity : Entity
{
    public bool IsInASelectableState => false;
    public bool IsInADraggableState => false;

    public Vector2 GetShadowPos() => Node.LocalPosition.ToVector2();

    public void OnClick()
    {
    }

    public void OnDoubleClick()
    {
    }

    /// <summary>It goes back to a place over open land.</summary>
    public void ToSwooping(Vector2 pos)
    {
    }

    /// <summary>The server remembers where it flies.</summary>
    public void NotifyServerFlyItemMove()
    {
    }
}
