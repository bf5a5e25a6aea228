namespace Vantry.Game;

/// <summary>A head, frame or title in its list.</summary>
public sealed class PersonalitySettingFormCell : Button
{
    private readonly UIEntityAnchoring m_UIEntityAnchoring = new();
    private readonly Surface m_SelectedStateBG;
    private readonly UINode m_UsedState;
    private readonly UINode m_RedTip;
    private readonly UINode m_LockState;

    /// <param name="onSelected">Called when the player taps the entry.</param>
    public PersonalitySettingFormCell(bool isTitle, Action<PersonalitySettingFormCell> onSelected)
        : base(nameof(PersonalitySettingFormCell))
    {
        m_SelectedStateBG = Add(Ui.Card().Stretched(0, 5, 0, 0));
        Add(isTitle ? m_UIEntityAnchoring.Stretched(8, 20, 8, 16) : m_UIEntityAnchoring.Sized(112, 112).AtAnchor(0.5f, 0.5f, 0, 2));
        m_UsedState = Add(
            new Surface("Check", Surfaces.Check) { Variant = 1 }
                .Sized(36, 36)
                .AtAnchor(1, 0, -2, 4)
        );
        m_LockState = Add(Ui.Picture("Common/qrhd_ts_lock", 38).AtAnchor(1, 0, -2, 4));
        m_RedTip = Add(new RedDot().AtAnchor(1, 1, 2, 2));
        Clicked += () => onSelected(this);
    }

    public int ConfigId { get; private set; }
    public bool IsNew { get; private set; }

    public void Init(int configId, bool isUnlock, bool isNew, bool isUsed, bool isSelected)
    {
        if (ConfigId != configId)
        {
            m_UIEntityAnchoring.Show(configId);
        }

        ConfigId = configId;
        IsNew = isNew;
        m_LockState.ActiveSelf = !isUnlock;
        m_RedTip.ActiveSelf = isNew;
        m_UsedState.ActiveSelf = isUsed;
        m_UIEntityAnchoring.Alpha = isUnlock ? 1 : 0.6f;
        SetSelected(isSelected);
    }

    public void SetSelected(bool isSelected)
    {
        m_SelectedStateBG.Variant = isSelected ? 1 : 0;
        m_RedTip.ActiveSelf &= !isSelected;
    }

    public void Close()
    {
        m_UIEntityAnchoring.Clear();
        ConfigId = 0;
    }
}
