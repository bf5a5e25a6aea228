/*
 * Moves one elf for a single reason, such as going to work or going home, and decides at the end
 * of the walk what it does next. OnEnter takes the reason and its target from the state machine's
 * data, sets the speed and starts the walk; OnUpdate then advances it until OnArrived picks the
 * follow-up for that reason. The reason stays the same when a route is changed or extended, so a
 * new walk ends in the same branch of OnArrived. Dispatching for the player's selection can
 * interrupt wandering and carrying, but not the way home.
 */
namespace Vantry.Game;

/// <summary>The elf walks or flies: about, to its work, home, or to the place for its harvest.</summary>
public sealed class ElfMoveState : ElfWalkState
{
    /// <summary>
    /// Share of the way from the middle of a place to its top point: 0 is the middle, 1 the top
    /// point.
    /// </summary>
    private const float c_HarvestOffset = 0.6f;

    private ElfMoveReason m_MoveReason;
    private ElfWorkingMode m_WorkingMode;
    /// <summary>
    /// On the way to work, the place where the item stood when the route was set, kept to notice
    /// that it moved. With a harvest, the place to put it, or null if none is known.
    /// </summary>
    private MetaTile? m_TileTarget;
    private ItemEntity? m_ItemTarget;

    // Whether the elf is harvesting for the player's choice. It stops when that choice is taken back.
    private bool m_NeedCheckStopDispatch;

    private static bool IsDispatching => SelectCollectionManager.Instance.NeedDispatch;

    public static ElfMoveState Create() => ReferencePool.Acquire<ElfMoveState>();

    public override bool CanChangeState<T>() => !typeof(ElfMoveState).IsAssignableFrom(typeof(T));

    protected override void OnEnter(Fsm<ElfEntity> fsm)
    {
        base.OnEnter(fsm);
        fsm.TakeData(ElfEntity.Order.MoveReason, out m_MoveReason);
        // On a friend's map every order turns into wandering, before any target is read.
        if (MapMgr.Instance.isFriendMap)
        {
            m_MoveReason = ElfMoveReason.Wander;
        }

        Owner.SpineAnim.OnAnim_Walk();
        var row = Owner.ElfInfo.DRElf;
        switch (m_MoveReason)
        {
            case ElfMoveReason.Wander:
                Owner.TryUnTagWorkTarget();
                m_MoveSpeed = row.CarrySpeed;
                // While dispatching, the elf wanders only if it gets no target.
                if (!IsDispatching || !ElfMgr.Instance.TrySelectCollectionTargetToWorkByElf(Owner))
                {
                    Wander();
                }

                break;
            case ElfMoveReason.GoWork:
                // Remembers whether dispatching was on at the start. Only then does its end cancel
                // the walk; an order given without it goes on.
                m_NeedCheckStopDispatch = IsDispatching;
                fsm.TakeData(ElfEntity.Order.WorkingMode, out m_WorkingMode);
                m_MoveSpeed = m_WorkingMode == ElfWorkingMode.Auto ? row.CarrySpeed : row.MoveSpeed;
                fsm.TakeData(ElfEntity.Order.MoveTarget, out m_ItemTarget);
                GoToWork();
                break;
            case ElfMoveReason.PlaceItem:
                Owner.TryUnTagWorkTarget();
                m_MoveSpeed = row.CarrySpeed;
                fsm.TakeData(ElfEntity.Order.MoveTarget, out m_TileTarget);
                CarryHarvest();
                break;
            case ElfMoveReason.GoHome:
                Owner.TryUnTagWorkTarget();
                m_MoveSpeed = row.MoveSpeed / 2;
                fsm.TakeData(ElfEntity.Order.MoveTarget, out m_ItemTarget);
                if (m_ItemTarget?.Ctrl?.MetaTile is { } home)
                {
                    WalkTo(home.Center, targetIsCenter: true, needGoCenter: true);
                }
                else
                {
                    ElfMgr.Instance.SetElfNextState(Owner, ElfState.Work);
                }

                break;
        }
    }

    protected override void OnUpdate(Fsm<ElfEntity> fsm, float elapseSeconds, float realElapseSeconds)
    {
        Owner.SpineAnim.UpdateElfTurn();
        if (m_MoveReason == ElfMoveReason.GoWork)
        {
            // A null item fails this pattern too, so the code below can rely on an available one.
            if (m_ItemTarget is not { Available: true } || m_NeedCheckStopDispatch && !IsDispatching)
            {
                ElfMgr.Instance.SetElfNextState(Owner, ElfState.Work);
                return;
            }

            if (m_ItemTarget.HasMovedFrom(m_TileTarget))
            {
                GoToWork();
            }
        }
        else if (m_MoveReason != ElfMoveReason.GoHome && IsDispatching && ElfMgr.Instance.TrySelectCollectionTargetToWorkByElf(Owner))
        {
            return;
        }

        if (AdvanceWalk())
        {
            OnArrived();
        }
    }

    protected override void OnLeave(Fsm<ElfEntity> fsm, bool isShutdown)
    {
        // Instances come from a pool, so nothing of this walk may remain for the next elf that
        // gets this one.
        base.OnLeave(fsm, isShutdown);
        m_MoveReason = default;
        m_WorkingMode = default;
        m_TileTarget = null;
        m_ItemTarget = null;
        m_NeedCheckStopDispatch = false;
    }

    private void GoToWork()
    {
        if (m_ItemTarget?.Ctrl?.MetaTile is not { } place)
        {
            ElfMgr.Instance.SetElfNextState(Owner, ElfState.Work);
            return;
        }

        m_TileTarget = place;
        bool isPlay = ElfMgr.Instance.GetElfWorkTypeByItem(m_ItemTarget) == ElfWorkType.ProductInteractive;
        WalkTo(isPlay ? place.Center + m_ItemTarget.Info.InteractElfOffset : place.LeftPoint, targetIsCenter: false, needGoCenter: false);
    }

    private void CarryHarvest()
    {
        if (IsDispatching)
        {
            // An exhausted elf can't take the selected target, so it goes home and the other elves
            // are asked instead.
            if (Owner.ElfInfo.ElfWorkCapacityLeft < 1)
            {
                Owner.ToMove_GoHome();
                ElfMgr.Instance.TrySelectCollectionTargetToWorkByAllElf(true);
                return;
            }

            if (ElfMgr.Instance.TrySelectCollectionTargetToWorkByElf(Owner))
            {
                return;
            }
        }

        GoToPlace(m_TileTarget);
    }

    private void GoToPlace(MetaTile? place)
    {
        m_TileTarget = place;
        if (place == null)
        {
            // The reason is still PlaceItem, so an elf with a harvest looks for a place again when
            // this stroll ends.
            Wander();
        }
        else
        {
            // With a harvest the elf stands behind the middle of the place, so that it doesn't hide it.
            WalkTo(
                Vector3.Lerp(place.Center, place.TopPoint, Owner.HarvestBubbleEntity == null ? 0 : c_HarvestOffset),
                targetIsCenter: true,
                needGoCenter: true
            );
        }
    }

    private void OnArrived()
    {
        var elves = ElfMgr.Instance;
        switch (m_MoveReason)
        {
            case ElfMoveReason.Wander when elves.SpCheck(Owner, isNeedGoHome: false):
                Owner.ToMove_GoHome();
                break;
            // SetElfNextState runs only if SpCheck was false. If it returns true, no case matches
            // and the new state is left alone; if false, the elf strolls on.
            case ElfMoveReason.Wander when !elves.SetElfNextState(Owner, ElfState.Walk):
                Wander();
                break;
            case ElfMoveReason.GoWork:
                BeginWork();
                break;
            case ElfMoveReason.PlaceItem when m_TileTarget is { Occupied: false } || Owner.HarvestBubbleEntity == null:
                // An elf without a harvest only steps aside, for which the place needn't be free.
                Owner.TryPutHarvest(m_TileTarget);
                break;
            case ElfMoveReason.PlaceItem:
                // The place was taken in the meantime, or there was none before.
                GoToPlace(
                    m_TileTarget == null
                        ? Owner.FindPlaceForHarvest()
                        : TileMgr.Instance.GetNearbyEmptyMetaTile(m_TileTarget, -1, m_TileTarget.Width, m_TileTarget.Height)
                );
                break;
            case ElfMoveReason.GoHome:
                EnterHome();
                break;
        }
    }

    /// <summary>
    /// The order of the checks matters: with a capacity of 0 the elf goes home, while with 2 left
    /// and a harvest that costs 3 it isn't exhausted and only looks for something else. The setting
    /// and the free land count for Auto alone; other modes go straight to work.
    /// </summary>
    private void BeginWork()
    {
        var elves = ElfMgr.Instance;
        int capacity = Owner.ElfInfo.ElfWorkCapacityLeft;
        // Not null, because OnUpdate gives up a walk to work before arrival if its item is
        // missing.
        var target = m_ItemTarget!;

        if (capacity < 1)
        {
            TellIfSentByPlayer("Tips/NoWorkCapacity");
            Owner.ToMove_GoHome();
        }
        else if (m_WorkingMode == ElfWorkingMode.Auto && IsDispatching)
        {
            Owner.ToIdle(1);
        }
        else if (target.ItemDef.CanHarvest && target.ItemDef.HarvestCostWorkCapacity > capacity)
        {
            TellIfSentByPlayer("Tips/WorkCapacityNotEnough");
            elves.SetElfNextState(Owner, ElfState.Work);
        }
        else if (m_WorkingMode != ElfWorkingMode.Auto || SettingManager.Instance.Elf_AutoCollect && HasFreeLandFor(target.Info))
        {
            Owner.ToWork(target, (int)m_WorkingMode);
        }
        else
        {
            elves.SetElfNextState(Owner, ElfState.Work);
        }

        void TellIfSentByPlayer(string term)
        {
            if (m_WorkingMode == ElfWorkingMode.Manual)
            {
                TipsForm.ShowMessage(Texts.Get(term, Owner.ElfInfo.DRElf.Name));
            }
        }
    }

    private bool HasFreeLandFor(ItemInfo item) =>
        TileMgr.Instance.EmptyLivingTiles.Count > 0
        && TileMgr.Instance.GetNearbyEmptyMetaTile(Owner.Node.LocalPosition.ToVector2(), 1, 1, -1, item.W, item.H) != null;

    private void EnterHome()
    {
        var elves = ElfMgr.Instance;
        if (m_ItemTarget is not { Available: true, Ctrl.MetaTile.Center: var center })
        {
            // SetElfToBackHome, which otherwise takes the elf off this list, isn't reached without
            // a house.
            elves.GoHomeElfDic.Remove(Owner.ElfInfo.ElfServerId);
            Owner.ToMove_Wander();
        }
        else if (Vector2.Distance(Owner.Node.LocalPosition.ToVector2(), center.ToVector2()) > c_ArrivalDistance)
        {
            WalkTo(center, targetIsCenter: true, needGoCenter: true);
        }
        else if (
            elves.GoHomeElfDic.Contains(Owner.ElfInfo.ElfServerId)
            || elves.IsOverWorkerElf(needIgnoreGoHome: true, 0)
            || Owner.ElfInfo.ElfWorkCapacityLeft < 1
        )
        {
            elves.SetElfToBackHome(Owner);
        }
        else
        {
            Owner.ToMove_Wander();
        }
    }
}
