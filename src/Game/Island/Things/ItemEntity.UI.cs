namespace Vantry.Game;

// The widgets that float over it.
public abstract partial class ItemEntity
{
    private readonly EntityWidget<UIItemInteractionWheelEntity> m_UIItemInteractionWheel = new();

    /// <summary>
    /// The button over it, or what it says to an elf that is held there: the later one takes the place of the earlier one.
    /// </summary>
    protected EntityWidget<UIInteractiveEntity> m_UIInteractive { get; } = new();

    /// <summary>Whether the round buttons have anything to offer.</summary>
    protected virtual bool CheckCanShowInteractionWheelUI =>
        !MapMgr.Instance.isFriendMap && (Ctrl.StarUp != null || ItemDef.CanProduceInteractive);

    public override void TryUpdateUILayerFollow(bool isTop) =>
        m_UIInteractive.Entity?.UpdateLayer(isTop ? SortingGroup.Layer : SortingLayers.Effect);

    /// <summary>What the elf would do here.</summary>
    public virtual ElfWorkType CheckElfInteractive(ElfInfo elf) =>
        !MapMgr.Instance.isFriendMap && Info.CanProduceInteractive && elf.DRElf.CanMatchProduceInteractive(ItemDef)
            ? ElfWorkType.ProductInteractive : ElfWorkType.None;

    /// <summary>An elf is held over it.</summary>
    public virtual void CheckElfInteractiveShowUI(ElfEntity elf)
    {
        if (CheckElfInteractive(elf.ElfInfo) == ElfWorkType.ProductInteractive)
        {
            ShowElfInteractiveUI("UI/ElfInteract/InteractEnble");
        }
    }

    public void EndElfInteractiveShowUI() => m_UIInteractive.Hide();

    public override void CheckClickInteractiveShowUI()
    {
        if (!MapMgr.Instance.isFriendMap)
        {
            CheckInteractionWheelShowUI();
        }
    }

    public override void EndClickInteractiveShowUI(bool isHide)
    {
        m_UIInteractive.Hide();
        EndInteractionWheelShowUI();
    }

    public void CheckInteractionWheelShowUI()
    {
        if (CheckCanShowInteractionWheelUI)
        {
            m_UIItemInteractionWheel.Show("EntityUI/UIItemInteractionWheel", id =>
                new UIItemInteractionWheelEntityData(id, Node.LocalPosition, Vector2.Zero, SortingLayers.ItemAndElf, 9)
                {
                    OwnerItem = this
                });
        }
    }

    public void EndInteractionWheelShowUI() => m_UIItemInteractionWheel.Hide();

    protected void ShowElfInteractiveUI(string term) => m_UIInteractive.Show("EntityUI/UIInteractive",
        id => new UIInteractiveEntityData(id, Ctrl.MetaTile!.TopPoint, Vector2.Zero, SortingLayers.Effect, 5)
        {
            IsShowElfInteractiveUI = true, ElfInteractiveUIText = Texts.Get(term)
        }, "ElfHarvestUI");
}
