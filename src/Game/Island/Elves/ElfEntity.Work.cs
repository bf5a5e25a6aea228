namespace Vantry.Game;

// What it works at, what it tells the server of that, and what it brings.
public partial class ElfEntity
{
    private const float c_WaitForAnswer = 20, c_Hands = 2.4f, c_HandsInFlight = 3.3f;

    private IWorkPlace? m_WorkTarget;
    private ItemBubbleEntity? m_HarvestBubble;

    /// <summary>Who sent it to work.</summary>
    public ElfWorkingMode WorkingMode { get; private set; }

    /// <summary>What the server hears with a harvest: 0 nobody sent the elf, 1 the player carried it there, 2 the player tapped the thing.</summary>
    public int m_WorkType { get; private set; }

    /// <summary>It is busy with its hands, not just on its way.</summary>
    public bool IsStatusWorking { get; private set; }
    public bool IsElfWorkState => m_ElfFSM?.CurrentState is ElfWorkState;

    /// <summary>Something is kept for it.</summary>
    public bool IsWorking => m_WorkTarget != null;

    /// <summary>What it carries in a bubble over its head.</summary>
    public ItemBubbleEntity? HarvestBubbleEntity => m_HarvestBubble is { Available: true } ? m_HarvestBubble : null;

    public void SetBeingWorking(bool isWorking) => IsStatusWorking = isWorking;

    /// <summary>It works at this from now on, and gives up what it had in mind before.</summary>
    public void SetTagWorkTarget(IWorkPlace target)
    {
        TryUnTagWorkTarget();
        m_WorkTarget = target;
    }

    /// <summary>Somebody else may work there.</summary>
    public void TryUnTagWorkTarget() => m_WorkTarget?.ReleaseFromWorkReservation(this);

    public void UnTagWorkTarget() => m_WorkTarget = null;

    /// <summary>What it plays with is free for others.</summary>
    public void GetUp()
    {
        if (m_WorkTarget is ItemEntity item && item.InteractiveProduceWorker == this)
        {
            item.RemoveProductInteractiveWorker(false);
        }
    }

    /// <summary>The player may send it: it has nothing to do, or is only on its way to what it chose itself.</summary>
    public bool CheckCanGoWork() => !IsWorking || !InStageLocation && WorkingMode != ElfWorkingMode.Manual && !IsElfWorkState;

    /// <summary>Offers it some work; false when the thing doesn't want it.</summary>
    public bool CheckInteractiveAction(ItemEntity? target, ElfWorkingMode workingMode, bool isManualClick)
    {
        if (target is not { Available: true } || !target.TryReserveForWork(this, workingMode, isManualClick))
        {
            return false;
        }
        (WorkingMode, m_WorkType) = (workingMode, isManualClick ? 2 : workingMode == ElfWorkingMode.Manual ? 1 : 0);
        ToMove_GoWork(target, workingMode);
        return true;
    }

    /// <summary>It has harvested; the answer tells it where to carry that.</summary>
    public void CompleteHarvest(ItemEntity target, int workType)
    {
        if (!BubbleMgr.HasRoomFor(target.ItemDef.HarvestCreate, Node.LocalPosition.ToVector2()))
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1202065"));
            ToIdle(1);
            return;
        }
        ToIdle(NotifyServerElfHarvestCheck(target, workType) ? c_WaitForAnswer : 2);
    }

    /// <summary>False while the player holds the thing: then nothing was harvested.</summary>
    public bool NotifyServerElfHarvestCheck(ItemEntity target, int action)
    {
        bool isThere = target.AvailableForGeneralUse && !IsMerging;
        if (isThere)
        {
            ElfMgr.Instance.NotifyServerElfHarvest(ElfInfo.ElfServerId, target.ItemId, action);
        }
        return isThere;
    }

    /// <param name="target">The building site.</param>
    /// <param name="isStage">There is more to do.</param>
    public void CompleteBuild(ItemEntity target, bool isStage)
    {
        NotifyServerElfBuildCheck(target, 1);
        if (!isStage)
        {
            ToIdle(c_WaitForAnswer);
        }
    }

    public void NotifyServerElfBuildCheck(ItemEntity target, int action) =>
        ElfMgr.Instance.NotifyServerElfConstruct(ElfInfo.ElfServerId, target.ItemId, action);

    public void CompleteCultivate(ItemEntity target, bool isStage)
    {
        ItemMgr.Instance.NotifyServerITEM_CULTIVATE(ElfInfo.ElfServerId, target.ItemId);
        if (!isStage)
        {
            ElfMgr.Instance.SetElfNextState(this, ElfState.Work);
        }
    }

    /// <summary>Carries a bubble to where there is room for what is in it.</summary>
    public void GoPutHarvest(ItemBubbleEntity bubbleEntity)
    {
        bubbleEntity.SetHarvestBubbleEntityAnimPlay();
        m_HarvestBubble = bubbleEntity;
        SpineAnim.PlayOver(ElfBody.Carry);
        bubbleEntity.SetAppearanceStatus(true);
        bubbleEntity.InteractiveComponent.OnSortingToValue(FliesOver ? "FlyElf" : "ItemAndElf", 0);
        ToMove_PutHarvest(FindPlaceForHarvest());
    }

    public MetaTile? FindPlaceForHarvest() => HarvestBubbleEntity?.GetFirstBubbleContentInfoDef() is { } row
        ? TileMgr.Instance.GetNearbyEmptyMetaTile(Node.LocalPosition.ToVector2(), 1, 1, -1, row.W, row.H) : null;

    /// <summary>It has arrived there.</summary>
    public void TryPutHarvest(MetaTile? anchorMetaTile)
    {
        if (HarvestBubbleEntity == null)
        {
            ToIdle(2);
            return;
        }
        PutHarvestBubble(anchorMetaTile);
        if (ElfInfo.ElfWorkCapacityLeft < 1)
        {
            ToMove_GoHome();
        }
        else
        {
            ElfMgr.Instance.SetElfNextState(this, ElfState.Work);
        }
    }

    /// <summary>Without a place the bubble finds one itself, or floats on.</summary>
    public void PutHarvestBubble(MetaTile? anchorMetaTile)
    {
        var bubble = HarvestBubbleEntity;
        m_HarvestBubble = null;
        SpineAnim.EndOver();
        if (bubble != null)
        {
            bubble.InteractiveComponent.OnSortingRevert();
            bubble.OpenBubble(anchorMetaTile, false);
        }
    }

    /// <summary>What lies in a bubble here lies on its hands.</summary>
    public Vector3 GetHarvestPos() => Node.LocalPosition + new Vector3(0, CanFly ? c_HandsInFlight : c_Hands, 0);
}
