/*
 * Shows one elf or dress as a card with a picture, a live figure and a name. The figure exists
 * only while the page is enabled, and selecting the page announces its entry through an event, so
 * the page needs no link to its listeners.
 */
namespace Vantry.Game;

/// <summary>The page of an elf or of one of its dresses.</summary>
public sealed class ElfStoryPageItem : PageBase
{
    private readonly int ConfigId;
    private readonly string ClothName;
    private readonly Quality quality;
    private readonly UINode BGImage;
    private readonly UINode Entity;
    private int m_EntityId;

    /// <param name="clothName">The key of the name in the texts.</param>
    /// <param name="view">The background picture.</param>
    public ElfStoryPageItem(int configId, string clothName, Quality quality, string view)
        : base("ElfStoryPageItem", 240, 300)
    {
        ConfigId = configId;
        ClothName = clothName;
        this.quality = quality;
        // The margins of -8 let this card stand out by 8 on each side, so it is seen as a frame
        // around the card above it.
        BGImage = Add(Ui.Card(true).Stretched(-8, -8, -8, -8));
        Add(Ui.Card().Stretched());
        Add(new Image(Sprites.Get("Role/" + view)).Stretched(12, 46, 12, 10));
        Entity = Add(new UINode("Entity").Stretched(20, 48, 20, 14));
        Add(Ui.Text(Texts.Get(clothName), Role.Note, 0.5f).Named("NameText").Sized(164, 32).AtAnchor(0.5f, 0, 0, 12));
    }

    /// <summary>
    /// Only the page that becomes selected fires the event; losing the selection just hides the
    /// frame.
    /// </summary>
    public override void SetSelectPool(bool isSelected)
    {
        BGImage.ActiveSelf = isSelected;
        if (isSelected)
        {
            GameEntry.Event.Fire(this, FashionSelelctedElfRedTipEventArgs.Create(ConfigId, ClothName, quality));
        }
    }

    /// <summary>
    /// The id is kept because OnDisable needs it to close this same figure.
    /// </summary>
    protected override void OnEnable() =>
        m_EntityId = GameEntry.UIEntity.OpenUIEntity(ConfigId, new UIEntityItemParam { parent = Entity, IsNotPlayAnim = true });

    protected override void OnDisable() => GameEntry.UIEntity.TryCloseUIEntity(m_EntityId);
}
