namespace Vantry.Game;

// Elves who work at it, and the one that plays with it.
public abstract partial class ItemEntity : IWorkPlace
{
    private const int c_StandsThere = 3;

    /// <summary>Those on their way too, the first first.</summary>
    protected List<ElfEntity> m_Workers { get; } = [];

    public bool IsWorkedOn => m_Workers.Count > 0;

    /// <summary>Nobody works at it, or there is room for another one.</summary>
    public bool CanAddWorker => m_Workers.Count == 0 || ItemDef.CanHarvest && m_Workers.Count < ItemDef.MaxHarvesters;

    /// <summary>The player has put it somewhere else: whoever works at it comes after it.</summary>
    public bool HasLeft(MetaTile? place) => Ctrl?.MetaTile is { } now && !now.Equals(place);

    /// <summary>An elf wants to work at it before it goes there.</summary>
    public bool TryReserveForWork(ElfEntity reserver, ElfWorkingMode workingMode, bool isManualClick) =>
        WorkIsAvailable(reserver, workingMode, isManualClick);

    public virtual bool WorkIsAvailable(ElfEntity reserver, ElfWorkingMode workingMode, bool isManualClick)
    {
        if (!AvailableForGeneralUse || workingMode != ElfWorkingMode.Manual
            || ElfMgr.Instance.GetElfWorkTypeByItem(this) != ElfWorkType.ProductInteractive)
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

    /// <summary>An elf that the player sends takes the place of one that came by itself and hasn't begun.</summary>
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

    /// <summary>An elf sits down on it and plays.</summary>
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
        if (InteractiveProduceWorker is not { Available: true } worker)
        {
            return;
        }
        GameEntry.Entity.DetachEntity(worker);
        worker.Node.LocalRotation = Quaternion.Identity;
        AnimComponent.ReformedAnim(0.1f);
        AnimComponent.PlayIdleAnim();
        ElfMgr.Instance.SetElfNextState(worker, ElfState.Work);
        if (isNotifyServerCancelInteract)
        {
            ItemMgr.Instance.NotifyServerELF_INTERACT_CANCEL(ItemId);
        }
        worker.InitSortingLayer();
        InteractiveProduceWorker = null;
    }

    /// <summary>The elf that played with it when the map was left still does.</summary>
    public void InitInteractiveElf()
    {
        if (Info.CurInteractElfId != "")
        {
            ElfMgr.Instance.CreateElfEntity(Info.CurInteractElfId, Node.LocalPosition + Info.InteractElfOffset, elf =>
            {
                // Known before it begins, so that the server doesn't hear of it again.
                InteractiveProduceWorker = elf;
                elf.ToWork(this, (int)ElfWorkingMode.Manual);
                SeatWorker(elf);
            }, c_StandsThere);
        }
    }

    private void SeatWorker(ElfEntity worker)
    {
        InteractiveProduceWorker = worker;
        GameEntry.Entity.AttachEntity(worker, this, AnimComponent.AnimTarget);
        worker.Node.LocalRotation = Quaternion.Identity;
        worker.m_SortingGroup.Layer = SortingLayers.Default;
        AnimComponent.PlayInteractAnim(false);
    }
}
