namespace Vantry.Game;

/// <summary>One dress of an elf, with its story.</summary>
public sealed class ElfStoryPageItem : PageBase
{
    private readonly DRElfCloth m_Cloth;
    private readonly UINode BGImage, Entity;
    private int m_EntityId;

    public ElfStoryPageItem(DRElfCloth cloth) : base("ElfStoryPageItem", 240, 300)
    {
        m_Cloth = cloth;
        BGImage = Add(Ui.Card(true).Over(-8, -8, -8, -8));
        Add(Ui.Card().Over());
        Entity = Add(new UINode("Entity").Over(20, 60, 20, 20));
        Add(Ui.Text(ConfigEnv.Text(cloth.ElfClothName), Role.Note, 0.5f).Named("NameText").Over(10, 14, 10, 246));
    }

    public override void SetSelectPool(bool isSelected)
    {
        BGImage.ActiveSelf = isSelected;
        if (isSelected)
        {
            var e = FashionSelelctedElfRedTipEventArgs.Create(m_Cloth.ElfClothID, m_Cloth.ElfClothName, m_Cloth.Quality);
            GameEntry.Event.Fire(this, e);
        }
    }

    protected override void OnEnable() =>
        m_EntityId = GameEntry.UIEntity.OpenUIEntity(m_Cloth.ElfClothID, new UIEntityItemParam { parent = Entity, IsNotPlayAnim = true });

    protected override void OnDisable() => GameEntry.UIEntity.TryCloseUIEntity(m_EntityId);
}
