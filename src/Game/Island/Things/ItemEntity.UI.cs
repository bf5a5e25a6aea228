namespace Vantry.Game;

// The widgets over the item.
public abstract partial class ItemEntity
{
    private readonly EntityWidget<UIItemInteractionWheelEntity> m_UIItemInteractionWheel = new();

    /// <summary>
    /// The button over the item, or the hint for an elf that is dragged over it. Only one of them is visible.
    /// </summary>
    protected EntityWidget<UIInteractiveEntity> m_UIInteractive { get; } = new();

    /// <summary>Whether there are round buttons to show around the item.</summary>
    protected virtual bool CheckCanShowInteractionWheelUI => Ctrl.StarUp != null || ItemDef.CanProduceInteractive;

    public override void TryUpdateUILayerFollow(bool isTop) =>
        m_UIInteractive.Entity?.UpdateLayer(isTop ? SortingGroup.Layer : SortingLayers.Effect);

    /// <summary>What an elf could do at the item.</summary>
    public virtual ElfWorkType CheckElfInteractive(ElfInfo elf) =>
        Info.CanProduceInteractive && elf.DRElf.CanMatchProduceInteractive(ItemDef) ? ElfWorkType.ProductInteractive : ElfWorkType.None;

    /// <summary>Shows what an elf could do that is dragged over the item.</summary>
    public virtual void CheckElfInteractiveShowUI(ElfEntity elf)
    {
        if (CheckElfInteractive(elf.ElfInfo) == ElfWorkType.ProductInteractive)
        {
            ShowElfInteractiveUI("UI/ElfInteract/InteractEnble");
        }
    }

    public void EndElfInteractiveShowUI() => m_UIInteractive.Hide();

    public override void CheckClickInteractiveShowUI() => CheckInteractionWheelShowUI();

    public override void EndClickInteractiveShowUI(bool isHide)
    {
        m_UIInteractive.Hide();
        EndInteractionWheelShowUI();
    }

    public void CheckInteractionWheelShowUI()
    {
        if (CheckCanShowInteractionWheelUI)
        {
            m_UIItemInteractionWheel.Show(
                "EntityUI/UIItemInteractionWheel",
                id => new UIItemInteractionWheelEntityData(id, Node.LocalPosition, Vector2.Zero, SortingLayers.ItemAndElf, 9)
                {
                    OwnerItem = this,
                }
            );
        }
    }

    public void EndInteractionWheelShowUI() => m_UIItemInteractionWheel.Hide();

    // Over the picture, because the elf that is dragged covers what is lower.
    protected void ShowElfInteractiveUI(string term) =>
        m_UIInteractive.Show(
            "EntityUI/UIInteractive",
            id => new UIInteractiveEntityData(
                id,
                Node.LocalPosition,
                GameUtility.GetEntityUIPosOffset(AnimComponent.AnimTarget, 0.5f, 1) + Vector2.UnitY,
                SortingLayers.Effect,
                5
            )
            {
                IsShowElfInteractiveUI = true,
                ElfInteractiveUIText = Texts.Get(term),
            },
            "ElfHarvestUI"
        );
}
