/*
 * Shows a light whose animation component is ready before the data's callback receives the entity.
 * Attaching it then centres it on the node of its parent.
 */
namespace Vantry.Game;

public sealed class LightEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public Action<LightEntity>? OnShow { get; set; }
}

/// <summary>A light that follows its owner and plays the same animations.</summary>
public sealed class LightEntity : Entity
{
    public LightEntitySpineAnim SpineAnim { get; private set; } = null!;

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        // Showing the entity again finds the component that was added before; Init still runs each
        // time.
        SpineAnim = Node.GetOrAdd<LightEntitySpineAnim>();
        SpineAnim.Init(this);
        ((LightEntityData)userData!).OnShow?.Invoke(this);
    }

    protected override void OnAttachTo(EntityLogic parentEntity, Node parentNode, object? userData)
    {
        base.OnAttachTo(parentEntity, parentNode, userData);
        // Zero is relative to the parent node, so the light moves along with it.
        Node.LocalPosition = Vector3.Zero;
    }
}

public sealed class LightEntitySpineAnim : EntitySpineAnim;
