namespace Vantry.Game;

/// <summary>A cell of the bag, with or without an item.</summary>
public sealed class BagCell : Button
{
    private readonly Slot m_Slot = new();
    private readonly UIEntityAnchoring m_UIEntityAnchoring = new();
    private readonly Image m_Empty = new(Sprites.Get("Common/t_wp_pjk_kong"));
    private Action? m_OnClick;

    public BagCell()
        : base(nameof(BagCell))
    {
        this.With(m_Empty.Stretched(), m_Slot.Stretched().With(m_UIEntityAnchoring.Stretched(12, 12, 12, 12)));
        m_Slot.IsPressTarget = false;
        Clicked += () => m_OnClick?.Invoke();
    }

    public void Show(TravellingBagItemInfo? item, Action<TravellingBagItemInfo> onClick)
    {
        Clear();
        m_Empty.ActiveSelf = item == null;
        m_Slot.ActiveSelf = item != null;
        if (item != null)
        {
            m_Slot.Quality = (int)item.ItemDef.Quality;
            m_UIEntityAnchoring.Show(item.ItemDef.ID);
            m_OnClick = () => onClick(item);
        }
    }

    public void Clear()
    {
        m_UIEntityAnchoring.Clear();
        m_OnClick = null;
    }
}
