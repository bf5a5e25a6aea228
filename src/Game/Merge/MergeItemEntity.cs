namespace Vantry.Game;

/// <summary>A thing of the merge map.</summary>
public partial class MergeItemEntity : Entity
{
    public ItemCtrl? Ctrl { get; protected set; }

    /// <summary>An elf that plays with it.</summary>
    public bool HasInteractiveProduceWorker => false;

    public virtual void OnDoubleClick()
    {
    }

    public virtual void JudgeAndShowSelectedUI(bool IsDelayHide)
    {
    }

    /// <summary>Offers to gather its like with the magnet.</summary>
    public void CheckUsePropInteractiveShowUI()
    {
    }

    public void RemoveProductInteractiveWorker(bool notifyServer)
    {
    }

    /// <summary>It is no longer selected.</summary>
    public void HideSeletedInteractiveUI(bool isNeedHideInfoBar) => GameEntry.GameEntityMoverManager.DeSelect();
}
