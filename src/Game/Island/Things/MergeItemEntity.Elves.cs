namespace Vantry.Game;

// The work of elves at the item.
public partial class MergeItemEntity
{
    private const string c_NothingYet = "UITips/1202050";
    private const string c_NotInterested = "UI/ElfInteract/NotInterested";

    public override ElfWorkType CheckElfInteractive(ElfInfo elf)
    {
        if (Info.CanHarvest && elf.DRElf.CanMatchHarvest(ItemDef))
        {
            return ElfWorkType.Harvest;
        }

        var type = base.CheckElfInteractive(elf);
        if (type != ElfWorkType.None)
        {
            return type;
        }

        return Info.CanCultivate && elf.DRElf.CanMatchCultivate(ItemDef) ? ElfWorkType.Cultivate : ElfWorkType.None;
    }

    public override void CheckElfInteractiveShowUI(ElfEntity elf)
    {
        var type = CheckElfInteractive(elf.ElfInfo);
        if (type != ElfWorkType.None)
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
            ElfWorkType.Harvest => CanBeHarvestedBy(reserver, workingMode)
                && EnsureRoomForHarvest(workingMode)
                && (m_Workers.Count < ItemDef.MaxHarvesters || CheckAIWorkerAndSetWorkReservation(reserver, workingMode, isBuild: false)),
            ElfWorkType.Build => m_Workers.Count == 0 || CheckAIWorkerAndSetWorkReservation(reserver, workingMode, isBuild: true),
            ElfWorkType.Cultivate => CanBeCultivatedBy(reserver, workingMode),
            _ => false,
        };
        if (isAvailable)
        {
            AddWorkerToWorkers(reserver);
            if (type == ElfWorkType.Build)
            {
                // An elf is on its way, so the hint to call one is hidden.
                HideGuide();
            }
        }

        return isAvailable;
    }

    private bool CanBeCultivatedBy(ElfEntity reserver, ElfWorkingMode workingMode) =>
        EnsureAccepted(workingMode, GetCultivationRefusal(reserver.ElfInfo), reserver);

    // Why an elf can't tend the item; null if it can.
    private string? GetCultivationRefusal(ElfInfo elf)
    {
        if (ItemDef.CultivateMaxCount > 0 && Info.CurrCultivateResidueCount < 1)
        {
            return c_NothingYet;
        }

        if (!ItemDef.CanCultivateByElfCategories(elf.DRElf.Categories))
        {
            return c_NotInterested;
        }

        return m_Workers.Count > 0 ? "Tips/BeingCollected" : null;
    }

    private bool CanBeHarvestedBy(ElfEntity reserver, ElfWorkingMode workingMode)
    {
        if (!EnsureAccepted(workingMode, GetHarvestRefusal(reserver.ElfInfo, workingMode), reserver))
        {
            return false;
        }

        if (workingMode != ElfWorkingMode.Auto)
        {
            return true;
        }

        // Elves use up an item with a padlock only if the player sends them.
        if (IsLock && ItemDef.HarvestMaxCount > 0 && Info.RemainingHarvestNum <= m_Workers.Count + 1)
        {
            return false;
        }

        return GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(ItemDef.HarvestCreate) is not { KeyChain: (int)Categories.GanLu }
            || ElfMgr.Instance.CheckAutoHarvest(
                TileMgr.Instance.DeadTiles.Count > 0,
                "发生自动采集行为因为死地为空且采集物产物为生命之球所以拒绝采集"
            );
    }

    // Why an elf can't harvest the item; null if it can.
    private string? GetHarvestRefusal(ElfInfo elf, ElfWorkingMode workingMode)
    {
        if (ItemDef.HarvestMaxCount >= 1 && Info.RemainingHarvestNum <= 0)
        {
            return c_NothingYet;
        }

        if (!ItemDef.CanHarvestByElfCategories(elf.DRElf.Categories))
        {
            return c_NotInterested;
        }

        // A tired elf that the player sends goes there all the same, and says so on arrival. So its full strength counts here.
        int capacity =
            workingMode == ElfWorkingMode.Manual ? Math.Max(elf.ElfWorkCapacityLeft, elf.DRElf.WorkCapacity) : elf.ElfWorkCapacityLeft;
        return capacity < ItemDef.HarvestCostWorkCapacity ? "Tips/WorkCapacityNotEnough" : null;
    }

    // Returns whether there is no reason to refuse an elf. The player is told the reason if he has sent it.
    private static bool EnsureAccepted(ElfWorkingMode workingMode, string? refusal, ElfEntity elf)
    {
        if (refusal != null && workingMode == ElfWorkingMode.Manual)
        {
            TipsForm.ShowMessage(Texts.Get(refusal, elf.ElfInfo.DRElf.Name));
        }

        return refusal == null;
    }

    private bool EnsureRoomForHarvest(ElfWorkingMode workingMode)
    {
        bool hasRoom = BubbleMgr.HasRoomFor(ItemDef.HarvestCreate, Node.LocalPosition.ToVector2());
        if (workingMode == ElfWorkingMode.Auto)
        {
            return ElfMgr.Instance.CheckAutoHarvest(hasRoom, ElfMgr.NoRoomToPick);
        }

        if (!hasRoom && workingMode == ElfWorkingMode.Manual)
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1202065"));
        }

        return hasRoom;
    }
}
