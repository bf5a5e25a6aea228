namespace Vantry.Game;

/// <summary>Dead land, and what stands on it: what is still missing until it lives, as decided and as seen.</summary>
public sealed class FilledWithDeath_Component
{
    private const float c_DeadGray = 0.95f;

    private readonly Entity m_Owner;
    private readonly List<SpriteNode> m_SpriteRenderers = [];
    private readonly bool m_IsNeedSetAlignVisuals;
    private FigureNode? m_SkeletonAnimation;
    private UIProgressMeterDeadEntity? m_UIProgressMeterDead;
    private int m_UIProgressMeterDeadId;

    private FilledWithDeath_Component(Entity owner, int currHp, int maxHp, bool isNeedSetAlignVisuals)
    {
        (m_Owner, CurrHP, DisplayedCurrHP, MaxHP, m_IsNeedSetAlignVisuals) = (owner, currHp, currHp, maxHp, isNeedSetAlignVisuals);
        UpdateRendererSetAndAlignVisuals();
    }

    public int MaxHP { get; }

    /// <summary>After all that is on its way.</summary>
    public int CurrHP { get; private set; }

    /// <summary>What a healing that is being planned would leave.</summary>
    public int VirtualCurrHP { get; private set; }

    /// <summary>What the player sees.</summary>
    public int DisplayedCurrHP { get; private set; }

    /// <param name="owner">The tile, or the thing on dead land.</param>
    /// <param name="currHp">What is missing.</param>
    /// <param name="maxHp">What was missing in all.</param>
    /// <param name="isNeedSetAlignVisuals">The owner loses its colour meanwhile.</param>
    public static FilledWithDeath_Component Create(Entity owner, int currHp, int maxHp, bool isNeedSetAlignVisuals) =>
        new(owner, currHp, maxHp, isNeedSetAlignVisuals);

    /// <summary>The owner lives again. The meter goes by itself.</summary>
    public void Release()
    {
        m_SpriteRenderers.ForEach(static picture => picture.DeadGray = 0);
        if (m_SkeletonAnimation?.Figure is { } figure)
        {
            figure.DeadGray = 0;
            figure.SetAnimation("Idle", true);
        }
        m_SpriteRenderers.Clear();
        m_SkeletonAnimation = null;
    }

    public void SetCurrHP(int value) => CurrHP = value;
    public void SetVirtualCurrHP(int value) => VirtualCurrHP = value;
    public void SetDisplayedCurrHP(int value) => DisplayedCurrHP = value;

    /// <summary>The owner may have got other pictures.</summary>
    public void UpdateRendererSetAndAlignVisuals()
    {
        if (!m_IsNeedSetAlignVisuals)
        {
            return;
        }
        m_SpriteRenderers.Clear();
        m_Owner.Node.GetAllBelow(m_SpriteRenderers, true);
        m_SpriteRenderers.ForEach(static picture => picture.DeadGray = c_DeadGray);
        m_SkeletonAnimation = m_Owner.Node.GetBelow<FigureNode>(true);
        if (m_SkeletonAnimation?.Figure is { } figure)
        {
            figure.SetEmptyAnimation(0);
            figure.DeadGray = c_DeadGray;
        }
    }

    /// <summary>Shows for a while how much dew the land has had.</summary>
    public void ShowDeadProgressMeter(Vector2 offset)
    {
        if (m_UIProgressMeterDeadId == 0)
        {
            ShowMeter(offset, meter => meter.UpdateInfo(MaxHP - DisplayedCurrHP, MaxHP));
        }
    }

    /// <param name="displayedCurrHP">What is missing from now on.</param>
    /// <param name="offset">Where the meter floats above the owner.</param>
    /// <param name="onRefreshUIComplete">The player has seen it.</param>
    public void SetDisplayedCurrHPAndRefreshProgressMeter(int displayedCurrHP, Vector2 offset, Action? onRefreshUIComplete)
    {
        int from = MaxHP - DisplayedCurrHP, to = MaxHP - displayedCurrHP;
        DisplayedCurrHP = displayedCurrHP;
        if (m_UIProgressMeterDead != null)
        {
            Refresh(m_UIProgressMeterDead);
            return;
        }
        GameEntry.Entity.TryHideEntity(m_UIProgressMeterDeadId);
        ShowMeter(offset, Refresh);

        void Refresh(UIProgressMeterDeadEntity meter) => meter.UpdateInfo(from, MaxHP, to, onRefreshUIComplete);
    }

    private void ShowMeter(Vector2 offset, Action<UIProgressMeterDeadEntity> update)
    {
        m_UIProgressMeterDeadId = GameEntry.Entity.GenerateSerialId();
        var place = m_Owner.Node.LocalPosition;
        var data = new UIProgressMeterDeadEntityData(m_UIProgressMeterDeadId, place, offset, SortingLayers.ItemAndElf, 8)
        {
            OnShow = meter =>
            {
                m_UIProgressMeterDead = meter;
                update(meter);
            },
            OnHide = _ => (m_UIProgressMeterDead, m_UIProgressMeterDeadId) = (null, 0)
        };
        GameEntry.Entity.ShowEntity<UIProgressMeterDeadEntity>("EntityUI/UIProgressMeter_Dead", "ItemUI", 90, data);
    }
}
