/*
 * Shows a shadow that attaches itself to its parent entity as part of being shown. OnShow sets the
 * sorting and the offset from the data, then attaches, and OnAttachTo turns the offset into the
 * local position.
 */
namespace Vantry.Game;

public sealed class ShadowEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public required Entity ParentEntity { get; set; }
    public Node? Parent { get; set; }
    public Vector2 Offset { get; set; }
    public int SortingLayerID { get; set; } = SortingLayers.ItemAndElf;
    public int SortingOrder { get; set; }
    public Action<ShadowEntity>? OnShow { get; set; }
}

/// <summary>The shadow of an entity that floats or flies.</summary>
public sealed class ShadowEntity : Entity
{
    private Vector2 m_Offset;

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (ShadowEntityData)userData!;
        var group = Node.GetOrAdd<SortingGroup>();
        group.Layer = data.SortingLayerID;
        group.Order = data.SortingOrder;
        m_Offset = data.Offset;
        // Must come after m_Offset is set, because OnAttachTo reads it. The callback comes last
        // and finds the attachment already requested.
        AttachTo(data.ParentEntity, data.Parent);
        data.OnShow?.Invoke(this);
    }

    protected override void OnAttachTo(EntityLogic parentEntity, Node parentNode, object? userData)
    {
        base.OnAttachTo(parentEntity, parentNode, userData);
        Node.LocalPosition = m_Offset.ToVector3();
    }
}
