namespace Vantry.Game;

/// <summary>
/// The animations of an item on its tiles. They move only the node "AnimTarget", relative to the item's place. At rest it is unscaled, and
/// mirrored if the item is.
/// </summary>
public sealed partial class ItemEntityAnim : EntitySpineAnim
{
    private const float c_AppearSeconds = 0.2f;
    private const float c_PushSeconds = 0.2f;
    private const float c_LeanSeconds = 0.7f;
    private const float c_LeanDistance = 1.2f;
    private static readonly Vector3 s_Squash = new(1.07f, 0.93f, 1);
    private static readonly Quaternion s_Mirrored = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI);

    private BoardItemEntity m_Owner = null!;
    private SpriteNode? m_Body;
    private Sequence? m_Sequence;

    public Node AnimTarget { get; private set; } = null!;
    public Quaternion DefaultRotation { get; private set; } = Quaternion.Identity;

    public override void Init(Entity owner)
    {
        base.Init(owner);
        m_Owner = (BoardItemEntity)owner;
        AnimTarget = Node.Find("AnimTarget")!;
        m_Body = AnimTarget.Find("Body") as SpriteNode;
        SetMirrorFlip(m_Owner.Ctrl.IsFlip);
    }

    public void SetMirrorFlip(bool isFlip) => AnimTarget.LocalRotation = DefaultRotation = isFlip ? s_Mirrored : Quaternion.Identity;

    /// <summary>Ends all animations, because the item leaves the map.</summary>
    public void Close()
    {
        OnInteractCompleted = null;
        DefaultRotation = Quaternion.Identity;
        CloseAllEffects();
        ReformedAnim(0);
    }

    public void StopAllAnims()
    {
        m_Sequence?.End();
        m_Sequence = null;
        Motions.EndAll(AnimTarget);
        m_Body?.OutlineColor = default;
    }

    /// <summary>Ends all animations, and returns the picture to its resting pose.</summary>
    public void ReformedAnim(float duration)
    {
        StopAllAnims();
        if (duration <= 0)
        {
            AnimTarget.LocalPosition = Vector3.Zero;
            AnimTarget.LocalScale = Vector3.One;
            AnimTarget.LocalRotation = DefaultRotation;
            return;
        }

        AnimTarget.LocalRotation = DefaultRotation;
        if (AnimTarget.LocalPosition != Vector3.Zero)
        {
            AnimTarget.MoveTo(Vector3.Zero, duration);
        }

        if (AnimTarget.LocalScale != Vector3.One)
        {
            AnimTarget.ScaleTo(1, duration);
        }
    }

    public void PlayAppearAnim()
    {
        ReformedAnim(0);
        AnimTarget.LocalScale = Vector3.Zero;
        AnimTarget.ScaleTo(1, c_AppearSeconds);
        GameEntry.Sound.TryPlaySound(m_Owner.ItemDef.CreateAudio, m_Owner.Node);
    }

    public void PlayPutInBackpack()
    {
        AnimTarget.LocalScale = Vector3.One;
        AnimTarget.ScaleTo(0, c_AppearSeconds);
    }

    /// <summary>Plays the animation for a tap.</summary>
    public void PlaySelectedAnim()
    {
        ReformedAnim(0);
        GameEntry.Sound.PlaySound(m_Owner.ItemDef.SelectAudio, m_Owner.Node, pitch: 0.96f + Random.Shared.NextSingle() * 0.08f);
        m_Sequence = AnimTarget.Scope.Sequence();
        foreach (var (scale, seconds) in (ReadOnlySpan<(float, float)>)[(1.1f, 0.05f), (0.95f, 0.1f), (1.03f, 0.05f), (1, 0.05f)])
        {
            m_Sequence.Append(AnimTarget.ScaleTo(scale, seconds));
        }
    }

    /// <summary>Plays the animation for a tap that has no effect.</summary>
    internal void PlayRefusingAnim()
    {
        ReformedAnim(0);
        GameEntry.Sound.PlayUISound(SoundId.Refuse);
        m_Sequence = AnimTarget.Scope.Sequence();
        foreach (float x in (ReadOnlySpan<float>)[-0.35f, 0.35f, -0.2f, 0.2f, 0])
        {
            m_Sequence.Append(AnimTarget.MoveTo(new Vector3(x, 0, 0), 0.06f));
        }
    }

    /// <summary>Leaps into the air, and falls back with a splash.</summary>
    internal void PlayLeapAnim(float height, float seconds)
    {
        ReformedAnim(0);
        m_Sequence = AnimTarget
            .Scope.Sequence()
            .Append(AnimTarget.MoveTo(new Vector3(0, height, 0), seconds / 2).SetEase(Eases.OutQuad))
            .Append(AnimTarget.MoveTo(Vector3.Zero, seconds / 2).SetEase(Eases.InQuad))
            .Append(AnimTarget.ScaleTo(s_Squash, 0.08f))
            .Append(AnimTarget.ScaleTo(1, 0.12f));
    }

    /// <summary>Shifts the picture aside for an item that is dragged to the same place.</summary>
    public void PlayPushItemAnim(Vector2 offset)
    {
        StopAllAnims();
        m_Sequence = AnimTarget.Scope.Sequence().Append(AnimTarget.MoveTo(offset.ToVector3(), c_PushSeconds));
    }

    /// <summary>Leans towards the place of a merge, and swings there.</summary>
    public void PlayPreMergeAnim(Vector2 direction)
    {
        StopAllAnims();
        CloseAllEffects();
        m_Body?.OutlineColor = SKColors.White;
        var lean = direction.Length() > 1e-5f ? Vector2.Normalize(direction) * c_LeanDistance : Vector2.Zero;
        var leaning = AnimTarget.MoveTo(lean.ToVector3(), c_LeanSeconds).SetEase(Eases.OutSine);
        m_Sequence = AnimTarget
            .Scope.Sequence()
            .Append(leaning)
            .AppendCallback(() =>
            {
                AnimTarget.MoveTo(Vector3.Zero, c_LeanSeconds).SetEase(Eases.OutSine).SetLoops(-1, LoopType.Yoyo);
                AnimTarget.ScaleTo(s_Squash, c_LeanSeconds).SetEase(Eases.InElastic).SetLoops(-1, LoopType.Yoyo);
            });
    }
}
