namespace Vantry.Game;

/// <summary>Dead land, and what stands on it: what is still missing until it lives, as decided and as seen.</summary>
public sealed class FilledWithDeath_Component
{
    private const float c_Shown = 3;

    private readonly Entity m_Owner;
    private readonly bool m_IsNeedSetAlignVisuals;
    private MapLabel? m_Meter;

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

    public void Release()
    {
        SetDeadGray(0);
        m_Meter?.Destroy();
    }

    public void SetCurrHP(int value) => CurrHP = value;
    public void SetVirtualCurrHP(int value) => VirtualCurrHP = value;
    public void SetDisplayedCurrHP(int value) => DisplayedCurrHP = value;

    /// <summary>The owner may have got other pictures.</summary>
    public void UpdateRendererSetAndAlignVisuals() => SetDeadGray(1);

    public void ShowDeadProgressMeter(Vector2 offset)
    {
        m_Meter?.Destroy();
        m_Meter = m_Owner.Node.Add(new MapLabel($"{MaxHP - DisplayedCurrHP}/{MaxHP}", "Item/Currency/4") { LocalPosition = new Vector3(offset, -0.01f) });
        m_Meter.Scope.Delay(c_Shown, m_Meter.Destroy);
    }

    /// <param name="displayedCurrHP">What is missing from now on.</param>
    /// <param name="offset">Where the meter floats above the owner.</param>
    /// <param name="onRefreshUIComplete">The player has seen it.</param>
    public void SetDisplayedCurrHPAndRefreshProgressMeter(int displayedCurrHP, Vector2 offset, Action? onRefreshUIComplete)
    {
        DisplayedCurrHP = Math.Max(0, displayedCurrHP);
        ShowDeadProgressMeter(offset);
        onRefreshUIComplete?.Invoke();
    }

    private void SetDeadGray(float value)
    {
        if (m_IsNeedSetAlignVisuals)
        {
            List<SpriteNode> pictures = [];
            m_Owner.Node.GetAllBelow(pictures);
            pictures.ForEach(picture => picture.DeadGray = value);
        }
    }
}
