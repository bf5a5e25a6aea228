namespace Vantry.Game;

// The elves that work at the item, and the one that plays with it.
public abstract partial class ItemEntity : IWorkPlace
{
    /// <summary>The elves that have reserved the item, in that order. They may still be on their way.</summary>
    protected List<ElfEntity> m_Workers { get; } = [];

    public bool IsWorkedOn => m_Workers.Count > 0;

    /// <summary>Whether another elf can work at the item.</summary>
    public bool CanAddWorker => m_Workers.Count == 0 || ItemDef.CanHarvest && m_Workers.Count < ItemDef.MaxHarvesters;

    /// <summary>Whether the item has been moved from a place. The elves follow it then.</summary>
    internal bool HasMovedFrom(MetaTile? place) => Ctrl?.MetaTile is { } now && !now.Equals(place);

    /// <summary>Reserves the item for an elf, before it sets out.</summary>
    public bool TryReserveForWork(ElfEntity reserver, ElfWorkingMode workingMode, bool isManualClick) =>
        WorkIsAvailable(reserver, workingMode, isManualClick);

    public virtual bool WorkIsAvailable(ElfEntity reserver, ElfWorkingMode workingMode, bool isManualClick)
    {
        if (
            !AvailableForGeneralUse
            || workingMode != ElfWorkingMode.Manual
            || ElfMgr.Instance.GetElfWorkTypeByItem(this) != ElfWorkType.ProductInteractive
        )
        {
            return false;
        }

        bool isInterested = ItemDef.CanProduceInteractiveByElfCategories(reserver.ElfInfo.DRElf.Categories);
        if (isInterested && m_Workers.Count == 0)
        {
            AddWorkerToWorkers(reserver);
            return true;
        }

        TipsForm.ShowMessage(Texts.Get(isInterested ? "UI/ElfInteract/NotDisturb" : "UI/ElfInteract/NotInterested"));
        return false;
    }

    public void AddWorkerToWorkers(ElfEntity worker)
    {
        worker.SetTagWorkTarget(this);
        m_Workers.Add(worker);
    }

    public void ReleaseFromWorkReservation(ElfEntity worker)
    {
        worker.UnTagWorkTarget();
        m_Workers.Remove(worker);
        if (m_Workers.Count == 0)
        {
            AnimComponent.CloseAllEffects();
        }
    }

    /// <summary>
    /// Makes room for an elf that the player has sent: another one that chose the work itself, and hasn't begun, has to go.
    /// </summary>
    public bool CheckAIWorkerAndSetWorkReservation(ElfEntity reserver, ElfWorkingMode workingMode, bool isBuild)
    {
        if (workingMode != ElfWorkingMode.Manual)
        {
            return false;
        }

        if (m_Workers.Find(static worker => worker.WorkingMode != ElfWorkingMode.Manual && !worker.IsStatusWorking) is not { } worker)
        {
            TipsForm.ShowMessage(Texts.Get(isBuild ? "Tips/BeingBuilt" : "Tips/BeingCollected"));
            return false;
        }

        if (worker != reserver)
        {
            ReleaseFromWorkReservation(worker);
            ElfMgr.Instance.SetElfNextState(worker, ElfState.Work);
        }

        return true;
    }

    /// <summary>Starts an elf's play with the item.</summary>
    public void AddProductInteractiveWorker(ElfEntity worker)
    {
        if (worker != InteractiveProduceWorker)
        {
            SeatWorker(worker);
            ItemMgr.Instance.NotifyServerELF_INTERACT(worker.ElfInfo.ElfServerId, ItemId);
        }
    }

    public void RemoveProductInteractiveWorker(bool isNotifyServerCancelInteract)
    {
        if (isNotifyServerCancelInteract)
        {
            // Sent even if the elf no longer plays here, because the server may not know that.
            ItemMgr.Instance.NotifyServerELF_INTERACT_CANCEL(ItemId);
        }

        if (InteractiveProduceWorker is not { Available: true } worker)
        {
            return;
        }

        InteractiveProduceWorker = null;
        GameEntry.Entity.DetachEntity(worker);
        worker.Node.LocalRotation = Quaternion.Identity;
        AnimComponent.ReformedAnim(0.1f);
        AnimComponent.PlayIdleAnim();
        ElfMgr.Instance.SetElfNextState(worker, ElfState.Work);
        worker.InitSortingLayer();
    }

    /// <summary>Shows the elf that was playing with the item when the map was left.</summary>
    public void InitInteractiveElf()
    {
        if (Info.CurInteractElfId != "")
        {
            ElfMgr.Instance.CreateElfEntity(
                Info.CurInteractElfId,
                Node.LocalPosition + Info.InteractElfOffset,
                elf =>
                {
                    // Set before the elf starts, so that the server isn't told again.
                    InteractiveProduceWorker = elf;
                    elf.ToWork(this, (int)ElfWorkingMode.Manual);
                    // Several that were playing don't go on in step.
                    SeatWorker(elf, Random.Shared.NextSingle());
                },
                ElfEntityData.AtThing
            );
        }
    }

    private void SeatWorker(ElfEntity worker, float start = 0)
    {
        InteractiveProduceWorker = worker;
        GameEntry.Entity.AttachEntity(worker, this, AnimComponent.AnimTarget);
        worker.Node.LocalRotation = Quaternion.Identity;
        worker.m_SortingGroup.Layer = SortingLayers.Default;
        AnimComponent.PlayInteractAnim(false, start);
    }
}
