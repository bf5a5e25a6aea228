namespace Vantry.Game;

// What elves do with it.
public partial class MergeItemEntity
{
    public override ElfWorkType CheckElfInteractive(ElfInfo elf)
    {
        if (!MapMgr.Instance.isFriendMap && Info.CanHarvest && elf.DRElf.CanMatchHarvest(ItemDef))
        {
            return ElfWorkType.Harvest;
        }
        if (base.CheckElfInteractive(elf) is not ElfWorkType.None and var plays)
        {
            return plays;
        }
        return !MapMgr.Instance.isFriendMap && Info.CanCultivate && elf.DRElf.CanMatchCultivate(ItemDef)
            ? ElfWorkType.Cultivate : ElfWorkType.None;
    }

    public override void CheckElfInteractiveShowUI(ElfEntity elf)
    {
        if (CheckElfInteractive(elf.ElfInfo) is not ElfWorkType.None and var type)
        {
            ShowElfInteractiveUI(type == ElfWorkType.Harvest ? "UI/ElfInteract/CollectEnble" : "UI/ElfInteract/InteractEnble");
        }
    }

    public override bool WorkIsAvailable(ElfEntity reserver, ElfWorkingMode workingMode, bool isManualClick)
    {
        if (base.WorkIsAvailable(reserver, workingMode, isManualClick))
        {
            return true;
        }
        if (!AvailableForGeneralUse || workingMode == ElfWorkingMode.Auto && SelectCollectionManager.Instance.NeedDispatch)
        {
            return false;
        }
        var type = ElfMgr.Instance.GetElfWorkTypeByItem(this);
        bool isAvailable = type switch
        {
            ElfWorkType.Harvest => CanBeHarvestedBy(reserver, workingMode) && HasRoomForHarvest(workingMode)
                && (m_Workers.Count < ItemDef.MaxHarvesters || CheckAIWorkerAndSetWorkReservation(reserver, workingMode, false)),
            ElfWorkType.Build => m_Workers.Count == 0 || CheckAIWorkerAndSetWorkReservation(reserver, workingMode, true),
            ElfWorkType.Cultivate => (ItemDef.CultivateMaxCount <= 0 || Info.CurrCultivateResidueCount >= 1)
                && ItemDef.CanCultivateByElfCategories(reserver.ElfInfo.DRElf.Categories) && m_Workers.Count == 0,
            _ => false
        };
        if (isAvailable)
        {
            AddWorkerToWorkers(reserver);
            if (type == ElfWorkType.Build)
            {
                // Nobody else is called for.
                HideGuide();
            }
        }
        return isAvailable;
    }

    private bool CanBeHarvestedBy(ElfEntity reserver, ElfWorkingMode workingMode)
    {
        var elf = reserver.ElfInfo;
        // A tired elf that the player sends rests first.
        int capacity = workingMode == ElfWorkingMode.Manual
            ? Math.Max(elf.ElfWorkCapacityLeft, elf.DRElf.WorkCapacity) : elf.ElfWorkCapacityLeft;
        if (capacity < ItemDef.HarvestCostWorkCapacity || ItemDef.HarvestMaxCount >= 1 && Info.RemainingHarvestNum <= 0
            || !ItemDef.CanHarvestByElfCategories(elf.DRElf.Categories))
        {
            return false;
        }
        if (workingMode == ElfWorkingMode.Auto
            && GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(ItemDef.HarvestCreate) is { KeyChain: (int)Categories.GanLu }
            && TileMgr.Instance.DeadTiles.Count == 0)
        {
            Log.Warning("发生自动采集行为因为死地为空且采集物产物为生命之球所以拒绝采集");
            return false;
        }
        return true;
    }

    // On the land, or in a bubble.
    private bool HasRoomForHarvest(ElfWorkingMode workingMode)
    {
        var (w, h) = GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(ItemDef.HarvestCreate) is { } product
            ? (product.W, product.H) : (1, 1);
        if (!BubbleMgr.Instance.BubbleNumIsReachedLimit
            || TileMgr.Instance.GetNearbyEmptyMetaTile(Node.LocalPosition.ToVector2(), 1, 1, -1, w, h) != null)
        {
            return true;
        }
        if (workingMode == ElfWorkingMode.Manual)
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1202065"));
            GameEntry.Event.Fire(this, IslandFullEventArgs.Create(true));
        }
        else if (workingMode == ElfWorkingMode.Auto)
        {
            Log.Warning("发生自动采集行为因为气泡达到上限所以拒绝采集");
        }
        return false;
    }
}
