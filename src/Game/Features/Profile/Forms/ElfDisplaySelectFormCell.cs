namespace Vantry.Game;

/// <summary>An elf in the list.</summary>
public sealed class ElfDisplaySelectFormCell : Button
{
    private readonly UIEntityAnchoring m_UIEntityAnchoring = new();
    private readonly Surface m_ImgQuality;
    private readonly UINode m_ImgSelected;
    private readonly Button m_ImgNotSelectable;

    /// <param name="onSelect">Called when the player selects or deselects the elf.</param>
    public ElfDisplaySelectFormCell(Action<int, bool> onSelect)
        : base(nameof(ElfDisplaySelectFormCell))
    {
        m_ImgQuality = Add(new Surface("Slot", Surfaces.Slot, 6).Stretched(0, 6, 0, 0));
        Add(m_UIEntityAnchoring.Stretched(12, 18, 12, 10));
        m_ImgSelected = Add(
            new Surface("Check", Surfaces.Check) { Variant = 1 }
                .Sized(40, 40)
                .AtAnchor(1, 0, -2, 6)
        );
        m_ImgNotSelectable = Add(new Button("NotSelectable").OnClicked(OnClickNotSelectableBtn).Stretched());
        Clicked += () => onSelect(ConfigId, !m_ImgSelected.ActiveSelf);
    }

    public int ConfigId { get; private set; }

    public void Init(int configId, Quality quality, bool isSelected, bool isNotSelectable)
    {
        if (ConfigId != configId)
        {
            m_UIEntityAnchoring.Show(configId);
        }

        ConfigId = configId;
        m_ImgQuality.Variant = (int)quality;
        m_ImgSelected.ActiveSelf = isSelected;
        m_ImgNotSelectable.ActiveSelf = isNotSelectable;
        m_UIEntityAnchoring.Alpha = isNotSelectable ? 0.45f : 1;
    }

    public void Close()
    {
        m_UIEntityAnchoring.Clear();
        ConfigId = 0;
    }

    private static void OnClickNotSelectableBtn() => TipsForm.ShowMessage(Texts.Get("Tips/SelectNumMax"));
}
