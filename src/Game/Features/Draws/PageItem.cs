namespace Vantry.Game;

/// <summary>One prize pool in the carousel of a tab.</summary>
public sealed class PageItem : PageBase
{
    public const float c_Width = 216;
    public const float c_Height = 136;

    // Beside the chosen pool of a carousel the pages are smaller.
    private const float c_TitleSizeBeside = 30;

    private readonly DRPrizePool m_pool;
    private readonly Surface BGImage;
    private readonly Text m_Title;

    public PageItem(DRPrizePool pool)
        : base("PageItem", c_Width, c_Height)
    {
        m_pool = pool;
        BGImage = Add(Ui.Card().Stretched());
        Add(Ui.Picture("DrawCards/" + pool.PoolsIcon, 84).AtAnchor(0.5f, 0.5f, 0, 16));
        m_Title = Add(Ui.Text(pool.Name, Role.Note, 0.5f).Named("Title").Sized(c_Width - 16, 36).AtAnchor(0.5f, 0, 0, 6));
        Add(new DrawCardDot($"{pool.Tab}.{pool.ID}").AtAnchor(1, 1, -2, -2));
    }

    /// <summary>Selects the pool that is in front.</summary>
    public override void SetSelectPool(bool isSelected)
    {
        BGImage.Variant = isSelected ? 1 : 0;
        m_Title.FontSize = isSelected || !IsDrag ? Theme.NoteSize : c_TitleSizeBeside;
        if (isSelected && DrawCardManager.Instance.CurrentPoolId != m_pool.ID)
        {
            DrawCardManager.Instance.CurrentPoolId = m_pool.ID;
            GameEntry.Event.Fire(this, SelectPrizePoolEventArgs.Create(m_pool));
        }
    }
}
