namespace Vantry.Game;

/// <summary>Everything that a map shows. Where it stands comes from the data with which it is shown.</summary>
public abstract class Entity : EntityLogic
{
    public int Id => EntityId;

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        if (userData is not EntityData data)
        {
            Log.Error("Entity data is invalid.");
            return;
        }
        Name = $"Entity_{Id}";
        (Node.LocalPosition, Node.LocalRotation, Node.LocalScale) = (data.Position, data.Rotation, data.Scale);
    }

    /// <summary>Goes with another entity from now on, on one of its parts or on the whole.</summary>
    protected void AttachTo(Entity parentEntity, Node? parent) =>
        GameEntry.Entity.AttachEntity(this, parentEntity, parent is { IsDestroyed: false } ? parent : null);
}

/// <summary>What an entity is shown with: its id, its place, and whatever its kind needs.</summary>
public abstract class EntityData(int entityId, Vector3 position, Quaternion? rotation = null)
{
    public int Id => entityId;
    public Vector3 Position { get; set; } = position;
    public Quaternion Rotation { get; set; } = rotation ?? Quaternion.Identity;
    public Vector3 Scale { get; set; } = Vector3.One;
}
