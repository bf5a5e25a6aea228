namespace Vantry.Game;

/// <summary>The health of dead land, or of an item on it: how much dew it still needs before it lives.</summary>
public sealed class FilledWithDeath_Component
{
    private const float c_DeadDesaturation = 0.95f;

    private readonly Entity m_Owner;
    private readonly List<SpriteNode> m_SpriteRenderers = [];
    private readonly bool m_IsNeedSetAlignVisuals;
    private FigureNode? m_SkeletonAnimation;
    private UIProgressMeterDeadEntity? m_UIProgressMeterDead;
    private int m_UIProgressMeterDeadId;

    private FilledWithDeath_Component(Entity owner, int currHp, int maxHp, bool isNeedSetAlignVisuals)
    {
        m_Owner = owner;
        CurrHP = currHp;
        DisplayedCurrHP = currHp;
        MaxHP = maxHp;
        m_IsNeedSetAlignVisuals = isNeedSetAlignVisuals;
        UpdateRendererSetAndAlignVisuals();
    }

    public int MaxHP { get; }

    /// <summary>The dew still needed after all dew that is already on its way.</summary>
    public int CurrHP { get; private set; }

    /// <summary>The dew that would still be needed after a healing that is being planned.</summary>
    public int VirtualCurrHP { get; private set; }

    /// <summary>The dew still needed, as the player sees it.</summary>
    public int DisplayedCurrHP { get; private set; }

    /// <param name="owner">The dead tile, or the item on dead land.</param>
    /// <param name="currHp">The dew still needed.</param>
    /// <param name="maxHp">The dew needed at first.</param>
    /// <param name="isNeedSetAlignVisuals">Whether the owner is drawn grey while it is dead.</param>
    public static FilledWithDeath_Component Create(Entity owner, int currHp, int maxHp, bool isNeedSetAlignVisuals) =>
        new(owner, currHp, maxHp, isNeedSetAlignVisuals);

    /// <summary>Gives the owner its colours back. The meter hides by itself.</summary>
    public void Release()
    {
        m_SpriteRenderers.ForEach(static picture => picture.Desaturation = 0);
        if (m_SkeletonAnimation?.Figure is { } figure)
        {
            figure.Desaturation = 0;
            figure.SetAnimation("Idle", loops: true);
        }

        m_SpriteRenderers.Clear();
        m_SkeletonAnimation = null;
    }

    public void SetCurrHP(int value) => CurrHP = value;

    public void SetVirtualCurrHP(int value) => VirtualCurrHP = value;

    public void SetDisplayedCurrHP(int value) => DisplayedCurrHP = value;

    /// <summary>Makes the owner's pictures grey. Call it again when the owner gets other pictures.</summary>
    public void UpdateRendererSetAndAlignVisuals()
    {
        if (!m_IsNeedSetAlignVisuals)
        {
            return;
        }

        m_SpriteRenderers.Clear();
        m_Owner.Node.GetAllInChildren(m_SpriteRenderers, alsoInactive: true);
        m_SpriteRenderers.ForEach(static picture => picture.Desaturation = c_DeadDesaturation);
        m_SkeletonAnimation = m_Owner.Node.GetInChildren<FigureNode>(true);
        if (m_SkeletonAnimation?.Figure is { } figure)
        {
            figure.SetEmptyAnimation(0);
            figure.Desaturation = c_DeadDesaturation;
        }
    }

    /// <summary>Shows for a moment how much dew the land has received.</summary>
    public void ShowDeadProgressMeter(Vector2 offset)
    {
        if (m_UIProgressMeterDeadId == 0)
        {
            ShowMeter(offset, meter => meter.UpdateInfo(MaxHP - DisplayedCurrHP, MaxHP));
        }
    }

    /// <param name="displayedCurrHP">The dew still needed from now on.</param>
    /// <param name="offset">Where the meter floats above the owner.</param>
    /// <param name="onRefreshUIComplete">Called when the meter has shown the change.</param>
    public void SetDisplayedCurrHPAndRefreshProgressMeter(int displayedCurrHP, Vector2 offset, Action? onRefreshUIComplete)
    {
        int from = MaxHP - DisplayedCurrHP;
        int to = MaxHP - displayedCurrHP;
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
            OnHide = _ =>
            {
                m_UIProgressMeterDead = null;
                m_UIProgressMeterDeadId = 0;
            },
        };

        GameEntry.Entity.ShowEntity<UIProgressMeterDeadEntity>("EntityUI/UIProgressMeter_Dead", "ItemUI", 90, data);
    }
}
