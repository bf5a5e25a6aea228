/*
 * Runs the elves inside a stage, from their arrival to the harvest of a tapped tree. A tap picks
 * an idle elf and reserves the tree; StageElfMoveState then walks there and hands the same tree to
 * StageElfWorkState through the data of the state machine. After the work time the harvest request
 * goes out and the elf wanders off, while the reply books the gains and checks whether the elves
 * are exhausted. Both states come from a pool, so OnLeave has to clear what they hold.
 */
using Stage;

namespace Vantry.Game;

/// <summary>The elves who came along into a stage. They only wander about and harvest trees there.</summary>
public static class StageElves
{
    private const float c_ReadingSeconds = 2;

    /// <summary>Whether any elf is in a stage.</summary>
    public static bool HaveStageElf => ElfMgr.Instance.AllElfDic.Values.Any(static elf => elf.IsInStage);

    /// <summary>Creates the elves of the stage at its entrance.</summary>
    public static void TryCreateStageElf(DRStageList stage)
    {
        // Loops over a copy of the keys, so that changes to the dictionary during creation can't
        // break the loop.
        foreach (string id in ElfMgr.Instance.AllElfDic.Keys.ToArray())
        {
            ElfMgr.Instance.CreateElfEntity(id, new Vector3(stage.ElfPoint, 0), null, ElfEntityData.FromHome);
        }

        ShowTipIfTired();
    }

    /// <summary>Sends the last idle elf to a tree that the player has tapped.</summary>
    public static void ClickTryAssignedElfGoWork(StageTreeItemEntity tree)
    {
        if (tree.ItemDef.CollectType != CollectType.CutTrees)
        {
            return;
        }

        // The entity may be null for an elf that has none yet, and a null never passes the check.
        // Of several fitting elves, the last in the dictionary's order goes.
        var elf = ElfMgr
            .Instance.AllElfDic.Values.Where(static elf => elf.CanOutHouseToPlay)
            .Select(static elf => ElfMgr.Instance.GetElfEntity(elf.ElfServerId))
            .LastOrDefault(static elf => elf?.CheckCanGoWork() == true);
        if (elf == null)
        {
            // With elves in the stage the message is that none is idle, otherwise that nobody is
            // here. The check for tiredness follows after a pause, so that the first message can
            // be read.
            TipsForm.ShowMessage(Texts.Get(HaveStageElf ? "Tips/NoIdleElf" : "Stage/Nobody"));
            StageMapMgr.Instance.WhilePlayed.Delay(c_ReadingSeconds, ShowTipIfTired);
        }
        else if (tree.TryReserveForWork(elf))
        {
            elf.EnterState<StageElfMoveState>((ElfEntity.Order.MoveTarget, tree));
        }
    }

    /// <summary>Tells the player if trees are left, but no elf in the stage has the strength to harvest them.</summary>
    internal static void ShowTipIfTired()
    {
        // All is true for an empty sequence, so without HaveStageElf a stage with no elves would
        // count as tired. Trees on hidden tiles don't count as left.
        if (
            HaveStageElf
            && ElfMgr.Instance.AllElfDic.Values.Where(static elf => elf.IsInStage).All(static elf => elf.ElfWorkCapacityLeft == 0)
            && StageTileMgr.Instance.All.Any(static tile => tile is { TreeCtrl: not null, IsHidden: false })
        )
        {
            TipsForm.ShowMessage(Texts.Get("Stage/Tired"));
        }
    }

    /// <summary>Takes the elves back to the island when the player leaves.</summary>
    public static void C_STAGE_ELF_RETURN() =>
        StageMapMgr.Instance.AskForGains(
            new C_STAGE_ELF_RETURN(),
            static (S_STAGE_ELF_RETURN reply) => AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource),
            check: ProtoCheckType.Retry
        );
}

/// <summary>An elf of a stage walks to a tree.</summary>
public sealed class StageElfMoveState : ElfWalkState
{
    /// <summary>
    /// Set in OnEnter from the order's data and cleared in OnLeave, because the pooled object is
    /// used again for other walks.
    /// </summary>
    private StageTreeItemEntity? m_TreeItemTarget;

    public static StageElfMoveState Create() => ReferencePool.Acquire<StageElfMoveState>();

    /// <summary>
    /// Refuses a change into itself, so a second order can't restart a walk that is under way.
    /// </summary>
    public override bool CanChangeState<T>() => typeof(T) != typeof(StageElfMoveState);

    protected override void OnEnter(Fsm<ElfEntity> fsm)
    {
        base.OnEnter(fsm);
        fsm.TakeData(ElfEntity.Order.MoveTarget, out m_TreeItemTarget);
        Owner.SpineAnim.OnAnim_Walk();
        m_MoveSpeed = Owner.ElfInfo.DRElf.MoveSpeed;
        // The walk ends at the left point of the tree's tile, not at its center, so the elf stands
        // beside the tree.
        WalkTo(m_TreeItemTarget!.Ctrl.MetaTile!.LeftPoint, targetIsCenter: false, needGoCenter: false);
    }

    protected override void OnUpdate(Fsm<ElfEntity> fsm, float elapseSeconds, float realElapseSeconds)
    {
        Owner.SpineAnim.UpdateElfTurn();
        // The tree can vanish during the walk, for example through a merge, so it is checked on
        // each update before the next step.
        if (m_TreeItemTarget is not { Available: true } tree)
        {
            Owner.ToIdle(1);
        }
        else if (AdvanceWalk())
        {
            // Strength is compared on arrival, not at the tap. An elf with 2 left reaches a tree
            // that costs 3, but only gets the message and is given its next state. Equal values
            // are enough.
            if (Owner.ElfInfo.ElfWorkCapacityLeft >= tree.Ctrl.Info.HarvestCost)
            {
                Owner.EnterState<StageElfWorkState>((ElfEntity.Order.WorkTarget, tree));
                // The elf is already in its work state here, so nothing more of this state may
                // run.
                return;
            }

            TipsForm.ShowMessage(Texts.Get("Tips/NoWorkCapacity"));
            ElfMgr.Instance.SetElfNextState(Owner, ElfState.Work);
        }
    }

    protected override void OnLeave(Fsm<ElfEntity> fsm, bool isShutdown)
    {
        base.OnLeave(fsm, isShutdown);
        m_TreeItemTarget = null;
    }
}

/// <summary>An elf harvests a tree once. The server then creates the items.</summary>
public sealed class StageElfWorkState : ElfStateBase
{
    private const int c_ByElf = 1;
    private const float m_CommonHarverstTime = 1.5f;

    private readonly EntityWidget<UIProgressMeterCommonEntity> m_UIProgressMeterCommon = new();
    private StageTreeItemEntity? m_TargetTree;
    /// <summary>
    /// Seconds in this state after which the harvest is sent.
    /// </summary>
    private float m_ActionTime;
    private int? m_HaverstSoundId;

    public static StageElfWorkState Create() => ReferencePool.Acquire<StageElfWorkState>();

    public override bool CanChangeState<T>() => typeof(T) != typeof(StageElfWorkState);

    protected override void OnEnter(Fsm<ElfEntity> fsm)
    {
        base.OnEnter(fsm);
        fsm.TakeData(ElfEntity.Order.WorkTarget, out m_TargetTree);
        var tree = m_TargetTree!;
        Owner.SetBeingWorking(true);
        Owner.SetPosZ(tree.Node.LocalPosition);
        uint time = tree.Ctrl.Info.HarvestTime;
        // A harvest time of 0 gives a short gathering of 1.5 seconds without a progress meter. A
        // time of 4 takes 4 seconds and shows the meter.
        m_ActionTime = time == 0 ? m_CommonHarverstTime : time;
        if (time > 0)
        {
            m_UIProgressMeterCommon.Show(
                "EntityUI/UIProgressMeter_Common",
                id => new UIProgressMeterCommonEntityData(id, Owner.Node.LocalPosition, new Vector2(0, -0.7f), SortingLayers.ItemAndElf, 8)
                {
                    UIProgressMeterType = UIProgressMeterType.ElfHarvest,
                }
            );
        }

        tree.AnimComponent.PlayWorkingAnim();
        // The sound loops until OnLeave stops it, so its id has to be kept.
        m_HaverstSoundId = GameEntry.Sound.PlaySound(SoundId.Harvest, Owner.Node, loop: true);
        // True if the elf stands to the right of the tree, so the turn depends on which side it
        // came from.
        Owner.SpineAnim.OnAnim_Turn(Owner.Node.LocalPosition.X > tree.Node.LocalPosition.X);
        Owner.SpineAnim.OnAnim_Gather();
    }

    protected override void OnUpdate(Fsm<ElfEntity> fsm, float elapseSeconds, float realElapseSeconds)
    {
        // Checked before the time, so a tree that became unavailable during the work sends no
        // request.
        if (m_TargetTree is not { AvailableForGeneralUse: true } tree)
        {
            Owner.ToIdle(2);
        }
        else if (fsm.CurrentStateTime > m_ActionTime)
        {
            // Kept in a local because the reply arrives after the elf has left this state, when
            // m_TargetTree is already null.
            var place = tree.Ctrl.MetaTile!;
            StageMapMgr.Instance.AskForGains<S_STAGE_HARVEST_FINISH>(
                new C_STAGE_HARVEST_FINISH
                {
                    X = place.CoordXLowerLeft,
                    Y = place.CoordYLowerLeft,
                    Type = c_ByElf,
                },
                reply =>
                {
                    AnalysisServerMgr.SyncAnalysisServerResourceData(
                        reply.Resource,
                        new OperationResourceParams { UnoccupiedItemSearchAnchor = place, ItemStartPos = place.Center },
                        GameActionType.Harvest
                    );
                    // Has to follow the sync above, so that the check sees the state after this
                    // harvest.
                    StageElves.ShowTipIfTired();
                }
            );
            // Leaves the state at once without waiting for the reply, so the next update can't
            // send the harvest a second time.
            Owner.ToMove_Wander();
        }
        else
        {
            m_UIProgressMeterCommon.Entity?.UpdateUIProgress_TimeDifferenceCalculation(fsm.CurrentStateTime, m_ActionTime);
        }
    }

    protected override void OnLeave(Fsm<ElfEntity> fsm, bool isShutdown)
    {
        GameEntry.Sound.StopSound(m_HaverstSoundId);
        // On shutdown the tree and the elf may be going away as well, so only the sound, the meter
        // and the fields are dealt with.
        if (!isShutdown)
        {
            m_TargetTree?.AnimComponent.CloseAllEffects();
            Owner.CheckPos();
            Owner.SetBeingWorking(false);
        }

        m_UIProgressMeterCommon.Hide(isShutdown);
        m_TargetTree = null;
        m_HaverstSoundId = null;
    }
}
