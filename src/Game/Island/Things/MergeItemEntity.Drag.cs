namespace Vantry.Game;

// Dragging the item over a machine that can work on it.
public partial class MergeItemEntity
{
    private MergeItemEntity? m_TargetAutoMachine;

    public override bool HasReceiver => m_TargetAutoMachine != null;

    public void SetAutoMachinePrepare(MergeItemEntity itemEntity)
    {
        ClearAutoMachineMainEntity();
        m_TargetAutoMachine = itemEntity;
        itemEntity.AnimComponent.PlayWaitToBeFilledEffect();
    }

    public void ClearAutoMachineMainEntity()
    {
        m_TargetAutoMachine?.AnimComponent.CloseAllEffects();
        m_TargetAutoMachine = null;
    }

    public override void PutIntoReceiver()
    {
        if (m_TargetAutoMachine is AutoMachineEntity { Ctrl: { MainItem: null } machine })
        {
            machine.NotifyServerSetMainEntity(ItemId);
        }
        else
        {
            if (m_TargetAutoMachine is AutoMachineEntity occupied)
            {
                TipsForm.ShowMessage(Texts.Get("Tips/Overview/Occupied", occupied.ItemDef.Name));
            }

            BackToMetaTile();
        }

        ClearAutoMachineMainEntity();
    }

    public override void HideHighlight(bool isShutdown)
    {
        base.HideHighlight(isShutdown);
        HideGuide();
    }

    protected override bool TrySetReceiver(MetaTile target) => target.CanfillingAutoMachine(this);

    protected override void ClearReceiver() => ClearAutoMachineMainEntity();
}
