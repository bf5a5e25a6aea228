namespace Vantry.Game;

/// <summary>
/// What belongs to the picture of a thing: its shadow, a padlock, the light of the best, and how it lies in the player's hand.
/// </summary>
internal sealed class ItemLook : Behaviour
{
    /// <summary>How pale things are that have given all they had, until they give again.</summary>
    public const float Empty = 0.6f;

    private const int c_ShiningLevel = 5;
    private const float c_Shining = 5, c_LiftTime = 0.12f, c_Lifted = 1.2f, c_Height = 2;

    private SpriteNode m_Shadow = null!, m_Padlock = null!;
    private SpriteNode? m_Body;
    private Light? m_Light;
    private float m_Scale = 1;

    public void Refresh(ItemInfo info)
    {
        m_Scale = info.DefUIScale * info.W;
        m_Body?.LocalScale = new Vector3(m_Scale, m_Scale, 1);
        m_Shadow.LocalScale = new Vector3(0.7f * info.W, 0.7f * info.H, 1);
        m_Padlock.ActiveSelf = info.IsLock;
        Shine(Glow.Of($"Item/{info.ItemDef.Prefab}"), info.DefLevel >= c_ShiningLevel || info.ItemDef.IsElfHouse, info.Dead);
    }

    // The best shine at night, whatever they are, and so do the windows of elves.
    private void Shine(Glow? glow, bool isBest, bool isDead)
    {
        if (m_Light == null && (glow != null || isBest))
        {
            m_Light = Node.Attach(new Light());
        }
        if (m_Light is { } light)
        {
            (light.Offset, light.Color) = (new Vector2(0, glow?.Height ?? c_Height), glow?.Color ?? Theme.Lamp);
            light.Radius = isDead ? 0 : isBest ? MathF.Max(c_Shining, glow?.Radius ?? 0) : glow?.Radius ?? 0;
        }
    }

    /// <summary>It has given all it had, or gives again.</summary>
    public void SetEmpty(bool isEmpty) => m_Body?.DeadGray = isEmpty ? Empty : 0;

    /// <summary>Larger, with its shadow left on the ground.</summary>
    public void SetLifted(bool isLifted)
    {
        m_Shadow.Color = SKColors.White.Fade(isLifted ? 0.6f : 1);
        if (m_Body is { } body)
        {
            float scale = m_Scale * (isLifted ? c_Lifted : 1);
            Motions.EndAll(body);
            body.ScaleTo(new Vector3(scale, scale, 1), c_LiftTime).SetEase(Eases.OutQuad);
            body.MoveTo(new Vector3(0, isLifted ? c_Lifted : 0, 0), c_LiftTime).SetEase(Eases.OutQuad);
            body.Rim = isLifted ? Theme.Gold.Light(0.3f) : default;
        }
    }

    protected override void OnAttach()
    {
        m_Body = Node.Find("AnimTarget/Body") as SpriteNode;
        m_Shadow = Node.Add(new SpriteNode(Sprites.Get("Map/shadow"), "Shadow") { Order = -10 });
        m_Padlock = Node.Add(new SpriteNode(Sprites.Get("Common/qrhd_ts_lock"), "Padlock") { Order = 10 });
        // Where nothing that stands before it covers it.
        m_Padlock.LocalPosition = new Vector3(0.8f, 0.7f, 0);
    }
}
