namespace Vantry.Game;

/// <summary>
/// Parts of an item's picture: its shadow, its padlock, its light at night, and its larger size during a drag.
/// </summary>
internal sealed class ItemLook : Behaviour
{
    /// <summary>How pale an item is that has nothing to give at present.</summary>
    public const float Empty = 0.6f;

    private const int c_ShiningLevel = 5;
    private const float c_ShiningRadius = 5;
    private const float c_LiftSeconds = 0.12f;
    private const float c_LiftedScale = 1.2f;
    private const float c_LiftHeight = 1.2f;
    private const float c_LightHeight = 2;

    private SpriteNode m_Shadow = null!;
    private SpriteNode m_Padlock = null!;
    private SpriteNode? m_Body;
    private Light? m_Light;
    private float m_Scale = 1;

    public void Refresh(ItemInfo info)
    {
        m_Scale = info.DefUIScale * info.W;
        m_Body?.LocalScale = new Vector3(m_Scale, m_Scale, 1);
        m_Shadow.LocalScale = new Vector3(0.7f * info.W, 0.7f * info.H, 1);
        m_Padlock.ActiveSelf = info.IsLock;
        UpdateLight(Glow.Of($"Item/{info.ItemDef.Prefab}"), info.DefLevel >= c_ShiningLevel || info.ItemDef.IsElfHouse, info.Dead);
    }

    // Elf houses and items of a high level always give light at night, others only if their picture does.
    private void UpdateLight(Glow? glow, bool isBest, bool isDead)
    {
        if (m_Light == null && (glow != null || isBest))
        {
            m_Light = Node.Attach(new Light());
        }

        if (m_Light is { } light)
        {
            light.Offset = new Vector2(0, glow?.Height ?? c_LightHeight);
            light.Color = glow?.Color ?? Theme.Lamp;
            light.Radius =
                isDead ? 0
                : isBest ? MathF.Max(c_ShiningRadius, glow?.Radius ?? 0)
                : glow?.Radius ?? 0;
        }
    }

    /// <summary>Sets whether the item is pale because it has nothing to give at present.</summary>
    public void SetEmpty(bool isEmpty) => m_Body?.Desaturation = isEmpty ? Empty : 0;

    /// <summary>Shows the item larger during a drag, with its shadow left on the ground.</summary>
    public void SetLifted(bool isLifted)
    {
        m_Shadow.Color = SKColors.White.Fade(isLifted ? 0.6f : 1);
        if (m_Body is { } body)
        {
            float scale = m_Scale * (isLifted ? c_LiftedScale : 1);
            Motions.EndAll(body);
            body.ScaleTo(new Vector3(scale, scale, 1), c_LiftSeconds).SetEase(Eases.OutQuad);
            body.MoveTo(new Vector3(0, isLifted ? c_LiftHeight : 0, 0), c_LiftSeconds).SetEase(Eases.OutQuad);
            body.OutlineColor = isLifted ? Theme.Gold.Lighten(0.3f) : default;
        }
    }

    protected override void OnAttach()
    {
        m_Body = Node.Find("AnimTarget/Body") as SpriteNode;
        m_Shadow = Node.Add(new SpriteNode(Sprites.Get("Map/shadow"), "Shadow") { Order = -10 });
        m_Padlock = Node.Add(new SpriteNode(Sprites.Get("Common/qrhd_ts_lock"), "Padlock") { Order = 10 });

        // At this place items in front of this one rarely cover the padlock.
        m_Padlock.LocalPosition = new Vector3(0.8f, 0.7f, 0);
    }
}
