/*
 * Runs an elf's work on one item as a number of units that each take the same time. OnEnter takes
 * the target and the kind of work from the state machine's data, and StartWork stores the units
 * and the seconds per unit. OnUpdate compares the time in this state with them, reports each
 * finished unit but the last as a stage, and calls Complete when all the time is over. Playing
 * with an item has no units and isn't ended by time. A target of null means that there is nothing
 * to do, and the next update sends the elf to idle.
 */
namespace Vantry.Game;

/// <summary>The elf harvests, builds, tends something, or plays with an item.</summary>
public sealed class ElfWorkState : ElfStateBase
{
    private readonly EntityWidget<UIProgressMeterCommonEntity> m_UIProgressMeterCommon = new();
    private ElfWorkType m_ElfWorkType;
    private ItemEntity? m_Target;
    /// <summary>
    /// Where the target lay when the work began, so that OnUpdate notices when it has been moved.
    /// </summary>
    private MetaTile? m_Place;
    /// <summary>
    /// Seconds for one unit of work, not for the whole job.
    /// </summary>
    private float m_ActionTime;
    private int m_PreConsumeWorkCount;
    /// <summary>
    /// The stages reported so far. The last unit isn't among them, because Complete reports it.
    /// </summary>
    private int m_CurrentBuildCount;
    private int m_ResetCount;
    private int? m_HaverstSoundId;

    private ConstructionSiteEntity? Site => m_Target as ConstructionSiteEntity;

    public static ElfWorkState Create() => ReferencePool.Acquire<ElfWorkState>();

    public override bool CanChangeState<T>() => !typeof(ElfWorkState).IsAssignableFrom(typeof(T));

    protected override void OnEnter(Fsm<ElfEntity> fsm)
    {
        base.OnEnter(fsm);
        ElfMgr.Instance.TryRemovePlayerElfDic(Owner.ElfInfo.ElfServerId);
        Owner.SetBeingWorking(true);
        fsm.TakeData(ElfEntity.Order.WorkTarget, out m_Target);
        fsm.TakeData(ElfEntity.Order.WorkType, out m_ElfWorkType);
        if (m_Target?.Ctrl == null)
        {
            // OnEnter doesn't change the state itself. Without a target the first check in
            // OnUpdate does it.
            m_Target = null;
            return;
        }

        m_Place = m_Target.Ctrl.MetaTile;
        Owner.SetPosZ(m_Target.Node.LocalPosition);
        switch (m_ElfWorkType)
        {
            case ElfWorkType.Harvest:
                StartHarvest(m_Target);
                break;
            // A build order for something that isn't a construction site, or for a site without a
            // resulting item, falls through to the default and drops the target.
            case ElfWorkType.Build when Site is { PostConstructionItemDef: { } house } site:
                StartBuilding(site, house);
                break;
            case ElfWorkType.Cultivate:
                var elf = Owner.ElfInfo;
                StartWork(
                    UnitsToTend(elf, m_Target.Info),
                    elf.DRElf.CultivateMultiplier * m_Target.ItemDef.CultivateTime,
                    UIProgressMeterType.ElfBuilding
                );
                break;
            case ElfWorkType.ProductInteractive:
                StartPlaying(m_Target);
                break;
            default:
                m_Target = null;
                break;
        }
    }

    protected override void OnUpdate(Fsm<ElfEntity> fsm, float elapseSeconds, float realElapseSeconds)
    {
        if (m_Target is not { Available: true })
        {
            Owner.ToIdle(2);
            return;
        }

        // Playing leaves the units and the time at 0, so the check for completion below would be
        // true almost at once.
        if (m_ElfWorkType == ElfWorkType.ProductInteractive)
        {
            return;
        }

        if (m_Target.HasMovedFrom(m_Place))
        {
            // The elf goes after the item under the same working mode. OnLeave clears the
            // counters, so a unit that wasn't finished has to be started again.
            Owner.ToMove_GoWork(m_Target, Owner.WorkingMode);
            return;
        }

        float time = fsm.CurrentStateTime;
        // With 3 units of 2 seconds, stages are reported at 2 and 4 seconds, and the job is
        // completed once 6 seconds have passed. With 0 units it is completed as soon as the time
        // exceeds 0.
        if (time > m_ActionTime * m_PreConsumeWorkCount)
        {
            Complete(m_Target);
            return;
        }

        if (m_CurrentBuildCount + 1 < m_PreConsumeWorkCount && time / m_ActionTime >= m_CurrentBuildCount + 1)
        {
            m_CurrentBuildCount++;
            ReportProgress(m_Target, isStage: true);
        }

        // The 0.2 brings each turn forward: with a delay of D seconds the meter is renewed after
        // 0.8 D, 1.8 D, 2.8 D and so on, so the first renewal comes before it hides.
        if (Site is { } site && m_ResetCount < (int)(time / ConstructionSiteEntity.UIProgressMeterCommonEntityDelayHideTime + 0.2f))
        {
            // Shown again from time to time, because the site's meter hides by itself while the elf still works.
            m_ResetCount++;
            site.UpdateBuildValueUI(0, onlyResetDelay: true);
        }

        m_UIProgressMeterCommon.Entity?.UpdateUIProgress_TimeDifferenceCalculation(time, m_ActionTime);
    }

    protected override void OnLeave(Fsm<ElfEntity> fsm, bool isShutdown)
    {
        if (!isShutdown)
        {
            Owner.CheckPos();
        }

        GameEntry.Sound.StopSound(m_HaverstSoundId);
        m_Target?.AnimComponent?.CloseAllEffects();
        Owner.SetBeingWorking(false);
        Owner.SetColliderStatus(false);
        // The target may have left the map during the work, and then its site has no meter to
        // renew.
        if (m_Target is { Ctrl: not null })
        {
            Site?.UpdateBuildValueUI(0, onlyResetDelay: true);
        }

        // The object comes from a pool and can serve another elf later, so nothing of this job may
        // remain. An old m_ResetCount, for example, would hold back the meter of the next site.
        m_Target = null;
        m_Place = null;
        m_HaverstSoundId = null;
        m_ElfWorkType = ElfWorkType.None;
        m_ActionTime = 0;
        m_PreConsumeWorkCount = 0;
        m_CurrentBuildCount = 0;
        m_ResetCount = 0;
        m_UIProgressMeterCommon.Hide();
    }

    /// <summary>
    /// Divides and rounds up: 7 by 3 gives (7 + 2) / 3 = 3, and 6 by 3 gives 2. A unit below 1
    /// counts as 1, which avoids a division by zero.
    /// </summary>
    private static int CeilingOf(int value, int unit) => (value + Math.Max(1, unit) - 1) / Math.Max(1, unit);

    // The elf tends the item until all products are ready, or until it is tired.
    private static int UnitsToTend(ElfInfo elf, ItemInfo info)
    {
        if (info.ItemDef.CultivateMaxCount < 1)
        {
            return Math.Max(0, elf.ElfWorkCapacityLeft);
        }

        // Each remaining product needs the full value, and a residue of 0 still counts as one
        // product. With 10 needed, a residue of 3 and a current value of 4, 10 * 3 - 4 = 26 are
        // missing. An elf that adds 4 per unit needs 7 units, or fewer if its capacity ends first.
        int missing = info.ItemDef.CultivateValueNeeded * (1 + Math.Max(0, info.CurrCultivateResidueCount - 1)) - info.CurrCultivateValue;
        return missing > 0 ? Math.Min(elf.ElfWorkCapacityLeft, CeilingOf(missing, elf.DRElf.CultivateValue)) : 0;
    }

    private void StartHarvest(ItemEntity target)
    {
        var elf = Owner.ElfInfo;
        // The harvest is paid for as a whole. With a cost of 3, an elf with a capacity of 2 looks
        // for something else, and one with 0 goes home.
        if (elf.ElfWorkCapacityLeft < target.ItemDef.HarvestCostWorkCapacity)
        {
            if (elf.ElfWorkCapacityLeft < 1)
            {
                Owner.ToMove_GoHome();
            }
            else
            {
                ElfMgr.Instance.SetElfNextState(Owner, ElfState.Work);
            }

            return;
        }

        // A harvest is a single unit whatever it costs, so it reports no stages.
        StartWork(1, elf.ElfHarvestBonus(target.ItemDef.HarvestTime), UIProgressMeterType.ElfHarvest);
        if (SettingManager.Instance.Resolution)
        {
            target.AnimComponent.PlayWorkingAnim();
        }

        m_HaverstSoundId = GameEntry.Sound.PlaySound(SoundId.Harvest, Owner.Node, loop: true);
    }

    private void StartBuilding(ConstructionSiteEntity site, DRItemDef house)
    {
        var elf = Owner.ElfInfo;
        int missing = house.BuildValueNeeded - site.CurrBuildValue;
        // If 7 points are missing and the elf adds 2 per unit, it plans 4 units, or as many as its
        // capacity allows. If nothing is missing, one unit remains, so that the site still gets
        // its final report. A BuildMultiplier of 2 halves the time per unit.
        StartWork(
            missing > 0 ? Math.Min(elf.ElfWorkCapacityLeft, CeilingOf(missing, elf.DRElf.BuildValue)) : 1,
            house.BuildTime / elf.DRElf.BuildMultiplier,
            UIProgressMeterType.ElfBuilding
        );
        if (house.BuildValueNeeded > 1)
        {
            site.UpdateBuildValueUI(site.CurrBuildValue, onlyResetDelay: false);
        }
    }

    private void StartPlaying(ItemEntity target)
    {
        if (!Owner.IsWorking)
        {
            // The elf was already playing when the map was built, so it hasn't reserved the item yet.
            target.AddWorkerToWorkers(Owner);
        }

        Owner.Node.LocalPosition = target.Node.LocalPosition + target.Info.InteractElfOffset;
        target.AddProductInteractiveWorker(Owner);
        // Turned on only for playing. OnLeave turns it off after any kind of work.
        Owner.SetColliderStatus(true);
    }

    private void StartWork(int units, float secondsPerUnit, UIProgressMeterType meter)
    {
        m_PreConsumeWorkCount = units;
        m_ActionTime = secondsPerUnit;
        // Relies on OnEnter having checked the target. The flag is true when the elf stands to the
        // right of it.
        Owner.SpineAnim.OnAnim_Turn(Owner.Node.LocalPosition.X > m_Target!.Node.LocalPosition.X);
        Owner.SpineAnim.OnAnim_Gather();
        m_UIProgressMeterCommon.Show(
            "EntityUI/UIProgressMeter_Common",
            id => new UIProgressMeterCommonEntityData(id, Owner.Node.LocalPosition, new Vector2(0, -0.7f), SortingLayers.ItemAndElf, 8)
            {
                UIProgressMeterType = meter,
            }
        );
    }

    private void Complete(ItemEntity target)
    {
        // OnUpdate comes here in each frame once the time is up, so the owner's methods have to
        // take the elf out of this state.
        if (m_ElfWorkType == ElfWorkType.Harvest)
        {
            Owner.CompleteHarvest(target, Owner.m_WorkType);
        }
        else
        {
            ReportProgress(target, isStage: false);
        }
    }

    private void ReportProgress(ItemEntity target, bool isStage)
    {
        // Only building and tending get here: a harvest has no stages and is completed separately,
        // and playing returns early from OnUpdate.
        if (m_ElfWorkType == ElfWorkType.Build)
        {
            Owner.CompleteBuild(target, isStage);
        }
        else
        {
            Owner.CompleteCultivate(target, isStage);
        }
    }
}
