/*
 * Shows a picture on another entity, scaled to the room that its data gives it. OnInit collects
 * the sprites, figures and effects below the node once, and OnShow then stores the data, measures
 * the picture and attaches it to its parent. The attachment leads to OnAttachTo, which sets size
 * and position and may start the bobbing. OnHide puts back transparency, animation and position,
 * so that the entity can be shown again with other data.
 */
namespace Vantry.Game;

public sealed class CommonContentEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    public int SortingLayerID { get; set; } = SortingLayers.ItemAndElf;
    public int SortingOrder { get; set; }
    public required Entity ParentEntity { get; set; }

    /// <summary>The node of the parent entity that carries the picture; null for the entity's own node.</summary>
    public Node? Parent { get; set; }

    /// <summary>Where the middle of the picture lies on that node.</summary>
    public Vector2 Offset { get; set; }

    /// <summary>The space that the picture may fill.</summary>
    public SKRect LimitingBounds { get; set; }
    public float ScaleFactor { get; set; } = 1;

    /// <summary>Whether the picture bobs up and down.</summary>
    public bool IsPlayMountProduct { get; set; }

    /// <summary>Whether the picture is animated.</summary>
    public bool IsHealingBubble { get; set; }
    public Action<CommonContentEntity>? OnShow { get; set; }
}

/// <summary>The picture of an item on or inside another one, such as a ready product or the content of a bubble.</summary>
public sealed class CommonContentEntity : Entity
{
    /// <summary>
    /// The length of the room's shorter side at which the picture has a scale of 1.
    /// </summary>
    private const float NomalLimitArea = 5;
    private const float c_BobHeight = 0.15f;

    private readonly List<SpriteNode> m_Sprites = [];
    private readonly List<FigureNode> m_SkeletonAnimations = [];
    private readonly List<EffectTemplate> m_ParticleSystems = [];
    private SortingGroup m_SortingGroup = null!;
    private Node? m_AnimTarget;
    private SKRect? m_Bounds;
    private CommonContentEntityData? m_EntityData;

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_SortingGroup = Node.GetOrAdd<SortingGroup>();
        m_AnimTarget = Node.Find("AnimTarget");
        Node.GetAllInChildren(m_Sprites, alsoInactive: true);
        Node.GetAllInChildren(m_SkeletonAnimations, alsoInactive: true);
        Node.GetAllInChildren(m_ParticleSystems, alsoInactive: true);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (CommonContentEntityData)userData!;
        m_EntityData = data;
        // Measured at the first show and kept for later ones. This and m_EntityData have to be set
        // before AttachTo, because OnAttachTo reads both.
        m_Bounds ??= GameUtility.GetTotalBounds(m_AnimTarget ?? Node);
        m_SortingGroup.Layer = data.SortingLayerID;
        m_SortingGroup.Order = data.SortingOrder;
        SetAlive(data.IsHealingBubble);
        AttachTo(data.ParentEntity, data.Parent);
        data.OnShow?.Invoke(this);
    }

    protected override void OnAttachTo(EntityLogic parentEntity, Node parentNode, object? userData)
    {
        base.OnAttachTo(parentEntity, parentNode, userData);
        var data = m_EntityData!;
        var room = data.LimitingBounds;
        var picture = m_Bounds!.Value;
        // The shorter side of the room decides: a room of 4 by 3 gives 3 / 5 = 0.6, times
        // ScaleFactor. The size of the picture itself plays no part.
        float scale = Math.Min(room.Width, room.Height) / NomalLimitArea * data.ScaleFactor;
        Node.LocalScale = new Vector3(scale);
        // Puts the middle of the picture, not the origin of its node, on Offset. With a scale of
        // 0.6 and a middle at (0.5, 1), the node lies at Offset - (0.3, 0.6).
        Node.LocalPosition = (data.Offset - scale * new Vector2(picture.MidX, picture.MidY)).ToVector3();
        Node.LocalRotation = Quaternion.Identity;
        if (data.IsPlayMountProduct)
        {
            PlayMountProduct();
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        SetAlpha(1);
        SetAlive(true);
        StopAnim();
        m_EntityData = null;
        base.OnHide(isShutdown, userData);
    }

    public void SetAlpha(float alpha)
    {
        // Alpha has to lie between 0 and 1, and the fraction is cut off: 0.5 gives 127. Particle
        // effects keep their look.
        m_Sprites.ForEach(sprite => sprite.Color = sprite.Color.WithAlpha((byte)(alpha * 255)));
        m_SkeletonAnimations.ForEach(figure => figure.Figure.Color = figure.Figure.Color.WithAlpha((byte)(alpha * 255)));
    }

    private void PlayMountProduct()
    {
        StopAnim();
        if (m_AnimTarget != null)
        {
            // Starts at the top and takes 2 seconds to the bottom, then goes back and forth
            // without end. Only the inner node moves, so the place set in OnAttachTo stays as it
            // is.
            m_AnimTarget.LocalPosition = new Vector3(0, c_BobHeight, 0);
            m_AnimTarget.MoveYTo(-c_BobHeight, 2).SetLoops(-1, LoopType.Yoyo);
        }
    }

    private void StopAnim()
    {
        if (m_AnimTarget != null)
        {
            // The motions have to end first, or they would move the node away again after the
            // reset.
            Motions.EndAll(m_AnimTarget);
            m_AnimTarget.LocalPosition = Vector3.Zero;
            m_AnimTarget.LocalScale = Vector3.One;
            m_AnimTarget.LocalRotation = Quaternion.Identity;
        }
    }

    private void SetAlive(bool isAlive)
    {
        // Switching an effect off makes its EffectTemplate destroy its children, and switching it
        // on plays it from the start. Figures stay in place and only change to manual.
        m_ParticleSystems.ForEach(effect => effect.ActiveSelf = isAlive);
        m_SkeletonAnimations.ForEach(figure => figure.IsManual = !isAlive);
    }
}
