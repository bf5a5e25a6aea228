/*
 * Shows a bubble on the map, with a second entity inside it as its content, and plays its
 * floating, growing and bursting. Build makes the nodes, and OnInit finds them again by name and
 * type. OnShow then fills in the BubbleInfo and starts the motions, and OnHide stops them, hides
 * the content and makes the body visible again. Derived classes decide how a bubble opens and
 * which content it gets through ShowContent. The content is tied to the bubble only by
 * m_CurrContentEntityId.
 */
namespace Vantry.Game;

public sealed class BubbleEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public required BubbleInfo BubbleInfo { get; init; }
    public Action<BubbleEntity>? OnShow { get; set; }
}

/// <summary>A bubble that floats over the map. A tap opens it.</summary>
public abstract class BubbleEntity : Entity
{
    private const int c_ContentPriority = 95;
    private const float c_FloatSeconds = 2;
    private const float c_BurstSeconds = 0.3f;
    private const float c_TouchDelaySeconds = 0.5f;

    private CircleCollider m_Collider = null!;
    private SpriteNode m_BodyRenderer = null!;
    private Sequence? m_Sequence;
    /// <summary>
    /// 0 while there is no content.
    /// </summary>
    private int m_CurrContentEntityId;

    public string BubbleId { get; private set; } = "";

    /// <summary>The space for the content.</summary>
    public SKRect BubbleBounds { get; private set; }
    public BubbleEntityInteractive InteractiveComponent { get; private set; } = null!;

    protected Node m_Body { get; private set; } = null!;
    protected SortingGroup m_SortingGroup { get; private set; } = null!;

    /// <summary>Whether the server has been asked to open the bubble.</summary>
    protected bool m_IsOpenBubble { get; set; }

    /// <summary>
    /// True from the moment ShowContent asks for the content, because only the number is checked.
    /// Content can still be null then.
    /// </summary>
    protected bool HasContent => m_CurrContentEntityId != 0;

    private Entity? Content => m_CurrContentEntityId == 0 ? null : GameEntry.Entity.GetGameEntity(m_CurrContentEntityId);

    /// <summary>
    /// The names "AnimTarget" and "Body" must match those in OnInit. The collider sits on the root,
    /// so the area for touches keeps still while the body floats and grows. The content space is 3
    /// by 3 around (0, 2), the same middle as the collider and the sprite.
    /// </summary>
    internal static Node Build()
    {
        // The area that reacts to touches is about as wide as a tile.
        var middle = new Vector2(0, 2);
        var root = new Node();
        root.Attach(new CircleCollider { Radius = 1.9f, Offset = middle });
        var body = root.Add(new Node("AnimTarget"));
        body.Attach(new MountPoint { Bounds = new SKRect(-1.5f, 0.5f, 1.5f, 3.5f) });
        body.Add(new SpriteNode(Sprites.Get("Map/bubble"), "Body") { LocalPosition = middle.ToVector3(), LocalScale = new Vector3(0.65f) });
        return root;
    }

    /// <param name="anchorMetaTile">Where the content is put; null for the land below the bubble.</param>
    /// <param name="isNeedTipJudge">Whether the player is told if there is no free land.</param>
    public virtual void OpenBubble(MetaTile? anchorMetaTile, bool isNeedTipJudge) { }

    public virtual void OnDragStart() { }

    /// <summary>Called when a finger touches the bubble.</summary>
    public virtual void SelectStart() { }

    public virtual void SelectStartFinish() { }

    public virtual void TryShowLongPressUI() { }

    /// <summary>
    /// Overrides need to call this, or the bubble keeps the id and the open request of its previous
    /// info.
    /// </summary>
    public virtual void UpdateInfo(BubbleInfo bubbleInfo)
    {
        m_IsOpenBubble = false;
        BubbleId = bubbleInfo.BubbleId;
    }

    public virtual void SetLocalPos(Vector3 pos) => Node.LocalPosition = pos;

    public virtual void TryUpdateUILayerFollow() { }

    /// <param name="isNeedDisable">Whether an elf carries the content in its hands, so that the bubble itself is hidden.</param>
    public void SetAppearanceStatus(bool isNeedDisable) => m_Collider.IsEnabled = m_BodyRenderer.ActiveSelf = !isNeedDisable;

    /// <summary>
    /// Floats between 0.1 and -0.15, two seconds each way, without end. The earlier motions are
    /// stopped first, so that two of them don't move the body at once.
    /// </summary>
    public void PlayIdleAnim()
    {
        StopAnim();
        m_Body.LocalPosition = new Vector3(0, 0.1f, 0);
        m_Body.MoveYTo(-0.15f, c_FloatSeconds).SetLoops(-1, LoopType.Yoyo);
    }

    /// <summary>
    /// Puts the body back to its resting position and full size, so that the next motion starts
    /// from a known state. The content is a node of its own, so its motions are ended separately;
    /// its scale isn't reset.
    /// </summary>
    public void StopAnim()
    {
        m_Sequence?.End();
        m_Sequence = null;
        Motions.EndAll(m_Body);
        m_Body.LocalPosition = Vector3.Zero;
        m_Body.LocalScale = Vector3.One;
        if (Content is { } content)
        {
            Motions.EndAll(content.Node);
        }
    }

    /// <summary>Lets the bubble burst.</summary>
    public void PlayOpenAnim(Action? onComplete)
    {
        StopAnim();
        GameEntry.Sound.PlaySound(SoundId.Bubble, Node);
        Content?.Node.ScaleTo(0, 0.2f);
        // The content is gone after 0.2 seconds, before the body reaches 1.3 times its size at 0.3
        // seconds.
        m_Sequence = m_Body
            .Scope.Sequence()
            .Append(m_Body.ScaleTo(1.3f, c_BurstSeconds).SetEase(Eases.OutQuad))
            .AppendCallback(() =>
            {
                // Cleared before onComplete, which may hide the bubble: StopAnim would otherwise
                // end the sequence from within its own callback.
                m_Sequence = null;
                // Attached to the map and not to the bubble, so that the effect can outlast it.
                // With the bounds from Build it plays 2 units above the body's position.
                Effects.Play("ObtainEff", MapMgr.Instance.Root, m_Body.Position + new Vector3(BubbleBounds.MidX, BubbleBounds.MidY, 0));
                onComplete?.Invoke();
            });
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_SortingGroup = Node.GetOrAdd<SortingGroup>();
        m_SortingGroup.Layer = SortingLayers.Fly;
        m_Collider = Node.Get<CircleCollider>()!;
        m_Body = Node.Find("AnimTarget")!;
        m_BodyRenderer = (SpriteNode)m_Body.Find("Body")!;
        BubbleBounds = m_Body.Get<MountPoint>()!.Bounds;
        InteractiveComponent = Node.GetOrAdd<BubbleEntityInteractive>();
        InteractiveComponent.Init(this);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        // The user data must be a BubbleEntityData; anything else makes the cast throw.
        var data = (BubbleEntityData)userData!;
        SetAppearanceStatus(false);
        UpdateInfo(data.BubbleInfo);
        PlayIdleAnim();
        // Must follow PlayIdleAnim, whose StopAnim sets the scale back to 1 and ends the body's
        // motions.
        GrowFromNothing(0.35f);

        // It may appear under a finger that is tapping the item from which its content comes.
        m_Collider.IsEnabled = false;
        // Takes the body's visibility instead of plain true, so a bubble that SetAppearanceStatus
        // has hidden in the meantime doesn't start to react to touches.
        WhileShown.Delay(c_TouchDelaySeconds, () => m_Collider.IsEnabled = m_BodyRenderer.ActiveSelf);
        // Comes last, so the callback gets a bubble that is filled in and moving, though it can't
        // be touched yet.
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_IsOpenBubble = false;
        // Comes before HideContent, because StopAnim needs the content's id to end its motions.
        StopAnim();
        HideContent(isShutdown);
        SetAppearanceStatus(false);
        base.OnHide(isShutdown, userData);
    }

    /// <summary>
    /// Changes only the scale, so it can run together with the floating, which changes only the
    /// position. OutBack goes a little beyond full size before it settles at 1.
    /// </summary>
    protected void GrowFromNothing(float seconds)
    {
        m_Body.LocalScale = Vector3.Zero;
        m_Body.ScaleTo(1, seconds).SetEase(Eases.OutBack);
    }

    /// <summary>
    /// The content hangs on the body, so it floats and grows with it, and its sorting order is one
    /// lower, so that it is drawn behind the bubble's sprite.
    /// </summary>
    protected void ShowContent(string assetName, float scaleFactor, bool isHealingBubble)
    {
        // The old content must go first: its id is overwritten next, and after that nothing here
        // could hide it.
        HideContent(false);
        m_CurrContentEntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<CommonContentEntity>(
            assetName,
            EntityGroup.Name,
            c_ContentPriority,
            new CommonContentEntityData(m_CurrContentEntityId, Node.LocalPosition)
            {
                SortingLayerID = m_BodyRenderer.Layer,
                SortingOrder = m_BodyRenderer.Order - 1,
                ParentEntity = this,
                Parent = m_Body,
                Offset = new Vector2(BubbleBounds.MidX, BubbleBounds.MidY),
                LimitingBounds = BubbleBounds,
                ScaleFactor = scaleFactor,
                IsHealingBubble = isHealingBubble,
            }
        );
    }

    /// <summary>
    /// Also called when there is no content; the id is then 0. Setting it to 0 afterwards keeps a
    /// later call from using the old id again.
    /// </summary>
    protected void HideContent(bool isShutdown)
    {
        GameEntry.Entity.TryHideEntity(m_CurrContentEntityId, null, isShutdown);
        m_CurrContentEntityId = 0;
    }
}
