namespace Vantry.Game;

/// <summary>Anything that a map shows. Its data says where it stands.</summary>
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
        Node.LocalPosition = data.Position;
        Node.LocalRotation = data.Rotation;
        Node.LocalScale = data.Scale;
    }

    /// <summary>
    /// Attaches this entity to another one, which it follows from now on. If <c>parent</c> is null, it hangs on the other entity's own
    /// node.
    /// </summary>
    protected void AttachTo(Entity parentEntity, Node? parent) =>
        GameEntry.Entity.AttachEntity(this, parentEntity, parent is { IsDestroyed: false } ? parent : null);
}

/// <summary>What an entity needs to be shown: an id, a place, and more for some kinds.</summary>
public abstract class EntityData(int entityId, Vector3 position, Quaternion? rotation = null)
{
    public int Id => entityId;
    public Vector3 Position { get; set; } = position;
    public Quaternion Rotation { get; set; } = rotation ?? Quaternion.Identity;
    public Vector3 Scale { get; set; } = Vector3.One;
}
