namespace Vantry.Game;

// The elf's work: the item at which it works, the requests to the server, and the harvest that it carries.
public partial class ElfEntity
{
    private const float c_MaxReplySeconds = 20;
    private const float c_HandsHeight = 2.4f;
    private const float c_FlyingHandsHeight = 3.3f;

    private IWorkPlace? m_WorkTarget;
    private ItemBubbleEntity? m_HarvestBubble;

    /// <summary>Who has sent the elf to its work.</summary>
    public ElfWorkingMode WorkingMode { get; private set; }

    /// <summary>
    /// Who has started the harvest, for the server: 0 the elf itself, 1 the player by carrying it there, 2 the player by a tap on the item.
    /// </summary>
    public int m_WorkType { get; private set; }

    /// <summary>Whether the elf is working, and not only on its way to work.</summary>
    public bool IsStatusWorking { get; private set; }
    public bool IsElfWorkState => m_ElfFSM?.CurrentState is ElfWorkState;

    /// <summary>Whether the elf has reserved something to work at.</summary>
    public bool IsWorking => m_WorkTarget != null;

    /// <summary>The bubble with the harvest that the elf carries; null if it carries none.</summary>
    public ItemBubbleEntity? HarvestBubbleEntity => m_HarvestBubble is { Available: true } ? m_HarvestBubble : null;

    /// <summary>The item to which the player has sent the elf; null if it does something else.</summary>
    public ItemEntity? OrderedWork => WorkingMode == ElfWorkingMode.Manual ? m_WorkTarget as ItemEntity : null;

    public void SetBeingWorking(bool isWorking) => IsStatusWorking = isWorking;

    /// <summary>Sets what the elf works at, and releases what it had reserved before.</summary>
    public void SetTagWorkTarget(IWorkPlace target)
    {
        TryUnTagWorkTarget();
        m_WorkTarget = target;
    }

    /// <summary>Releases what the elf has reserved, so that others can work there.</summary>
    public void TryUnTagWorkTarget() => m_WorkTarget?.ReleaseFromWorkReservation(this);

    public void UnTagWorkTarget() => m_WorkTarget = null;

    /// <summary>Ends the elf's play with an item, which is free for others then.</summary>
    internal void StopInteracting()
    {
        if (m_WorkTarget is ItemEntity item && item.InteractiveProduceWorker == this)
        {
            item.RemoveProductInteractiveWorker(false);
        }
    }

    /// <summary>Whether the player can send the elf to work: it is idle, or on its way to work that it has chosen itself.</summary>
    public bool CheckCanGoWork() => !IsWorking || !InStageLocation && WorkingMode != ElfWorkingMode.Manual && !IsElfWorkState;

    /// <summary>Sends the elf to work at an item. Returns false if the item doesn't need it.</summary>
    public bool CheckInteractiveAction(ItemEntity? target, ElfWorkingMode workingMode, bool isManualClick)
    {
        if (target is not { Available: true } || !target.TryReserveForWork(this, workingMode, isManualClick))
        {
            return false;
        }

        WorkingMode = workingMode;
        m_WorkType =
            isManualClick ? 2
            : workingMode == ElfWorkingMode.Manual ? 1
            : 0;
        ToMove_GoWork(target, workingMode);
        return true;
    }

    /// <summary>Reports the end of a harvest. The server's answer brings the bubble that the elf carries away.</summary>
    public void CompleteHarvest(ItemEntity target, int workType)
    {
        if (!BubbleMgr.HasRoomFor(target.ItemDef.HarvestCreate, Node.LocalPosition.ToVector2()))
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1202065"));
            ToIdle(1);
            return;
        }

        ToIdle(NotifyServerElfHarvestCheck(target, workType) ? c_MaxReplySeconds : 2);
    }

    /// <summary>Returns false if the player is dragging the item, because then nothing is harvested.</summary>
    public bool NotifyServerElfHarvestCheck(ItemEntity target, int action)
    {
        bool isAvailable = target.AvailableForGeneralUse && !IsMerging;
        if (isAvailable)
        {
            ElfMgr.Instance.NotifyServerElfHarvest(ElfInfo.ElfServerId, target.ItemId, action);
        }

        return isAvailable;
    }

    /// <param name="target">The building site.</param>
    /// <param name="isStage">Whether the elf goes on building afterwards.</param>
    public void CompleteBuild(ItemEntity target, bool isStage)
    {
        NotifyServerElfBuildCheck(target, 1);
        if (!isStage)
        {
            ToIdle(c_MaxReplySeconds);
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

    /// <summary>Carries a bubble to a place with room for its content.</summary>
    public void GoPutHarvest(ItemBubbleEntity bubbleEntity)
    {
        bubbleEntity.SetHarvestBubbleEntityAnimPlay();
        m_HarvestBubble = bubbleEntity;
        SpineAnim.PlayOverlay(ElfBody.Carry);
        bubbleEntity.SetAppearanceStatus(true);
        bubbleEntity.InteractiveComponent.OnSortingToValue(FliesOver ? "FlyElf" : "ItemAndElf", 0);
        ToMove_PutHarvest(FindPlaceForHarvest());
    }

    internal MetaTile? FindPlaceForHarvest() =>
        HarvestBubbleEntity?.GetFirstBubbleContentInfoDef() is { } row
            ? TileMgr.Instance.GetNearbyEmptyMetaTile(Node.LocalPosition.ToVector2(), 1, 1, -1, row.W, row.H)
            : null;

    /// <summary>Called when the elf has arrived with its harvest.</summary>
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

    /// <summary>Puts the bubble down. Without a place it finds one itself, or floats on.</summary>
    public void PutHarvestBubble(MetaTile? anchorMetaTile)
    {
        var bubble = HarvestBubbleEntity;
        m_HarvestBubble = null;
        SpineAnim.EndOverlay();
        if (bubble != null)
        {
            bubble.InteractiveComponent.OnSortingRevert();
            bubble.OpenBubble(anchorMetaTile, isNeedTipJudge: false);
        }
    }

    /// <summary>The position of a bubble that lies on the elf's hands.</summary>
    public Vector3 GetHarvestPos() => Node.LocalPosition + new Vector3(0, CanFly ? c_FlyingHandsHeight : c_HandsHeight, 0);
}
