/*
 * Shows a particle effect for a limited time, or until something else hides it. OnShow copies the
 * lifetime from the data, and OnUpdate counts it down and hides the entity at the end. When the
 * effect is attached to another entity, OnAttachTo sets its place on the parent's node.
 * EffectTemplate is a separate node that plays a named effect below itself while it is enabled.
 */
namespace Vantry.Game;

public sealed class EffectEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public int SortingLayerID { get; set; } = SortingLayers.Effect;
    public int SortingOrder { get; set; }

    /// <summary>Seconds until the effect is hidden; 0 for never.</summary>
    public float ExistenceTime { get; set; } = 2;
    public bool IsNotChangeSortingLayer { get; set; }
    public Action<EffectEntity>? OnShow { get; set; }
}

/// <summary>A particle effect at a place on the map.</summary>
public sealed class EffectEntity : Entity
{
    private SortingGroup m_SortingGroup = null!;
    private float m_ExistenceTime;
    private Owned? m_Sequence;

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_SortingGroup = Node.GetOrAdd<SortingGroup>();
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (EffectEntityData)userData!;
        // With the flag set, the sorting group keeps the layer and order that it already has.
        if (!data.IsNotChangeSortingLayer)
        {
            m_SortingGroup.Layer = data.SortingLayerID;
            m_SortingGroup.Order = data.SortingOrder;
        }

        m_ExistenceTime = data.ExistenceTime;
        data.OnShow?.Invoke(this);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        // Covers effects without an end, and also keeps an effect whose time has run out from
        // being hidden a second time.
        if (m_ExistenceTime <= 0)
        {
            return;
        }

        m_ExistenceTime -= elapseSeconds;
        if (m_ExistenceTime <= 0)
        {
            GameEntry.Entity.TryHideEntity(this);
        }
    }

    protected override void OnAttachTo(EntityLogic parentEntity, Node parentNode, object? userData)
    {
        base.OnAttachTo(parentEntity, parentNode, userData);
        // Without transfer data the effect sits at the origin of the parent's node. Transfer data
        // without an offset leaves its position unchanged.
        if (userData is not TransferData data)
        {
            Node.LocalPosition = Vector3.Zero;
        }
        else if (data.HasValue("offset"))
        {
            Node.LocalPosition = data.GetValue<Vector3>("offset");
        }
    }

    /// <summary>Raises the number of particles from none to all.</summary>
    public void FadeIn(float duration) => Fade(0, 1, duration);

    /// <summary>Lowers the number of particles from all to none.</summary>
    public void FadeOut(float duration) => Fade(1, 0, duration);

    private void Fade(float from, float to, float duration)
    {
        if (Node.GetInChildren<EffectNode>()?.Particles is { } particles)
        {
            // Ends the earlier fade, since two at once would both write the density. The new one
            // starts from its fixed value: a FadeIn begins at 0, even if half of the particles are
            // visible.
            m_Sequence?.End();
            m_Sequence = WhileShown.Tween(from, to, duration, density => particles.Density = density);
        }
    }
}

/// <summary>The template of an effect, which plays from its start whenever it becomes visible.</summary>
internal sealed class EffectTemplate(string effect) : Node
{
    protected override void OnEnable() => Effects.Play(effect, this);

    /// <summary>
    /// Removes what was played, so that the next OnEnable doesn't add a second copy beside it.
    /// </summary>
    protected override void OnDisable() => DestroyChildren();
}
