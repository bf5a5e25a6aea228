/*
 * Holds the base class of an elf's states on the map, with two of them: standing idle and being
 * dragged by the player. Each state comes from the ReferencePool through Create, and the state
 * machine then calls OnEnter, OnUpdate and OnLeave. The idle state waits until its time is up and
 * then hands the elf on to its next state or sends it home. The drag state moves the elf with the
 * finger and remembers the item under it, and on release Drop offers the elf to that item. What
 * OnEnter registers or changes on the owner has to be undone in OnLeave.
 */
namespace Vantry.Game;

/// <summary>What an elf on the map is doing.</summary>
public abstract class ElfStateBase : PooledState<ElfEntity>
{
    /// <summary>
    /// Tells whether this state may give way to T. The idle, drag and work states each refuse only
    /// their own type, so a state that is already running isn't entered a second time.
    /// </summary>
    public abstract bool CanChangeState<T>()
        where T : ElfStateBase;
}

/// <summary>The elf stands still for a while, or plays a cute animation.</summary>
public sealed class ElfIdleState : ElfStateBase
{
    private const float c_GuideSeconds = 10_000;
    private const float c_SecondsBetweenChecks = 1;

    private float m_IdleTime;
    private float m_NextCheckTime;
    private ElfState m_ElfStateValue;

    public static ElfIdleState Create() => ReferencePool.Acquire<ElfIdleState>();

    public override bool CanChangeState<T>() => !typeof(ElfIdleState).IsAssignableFrom(typeof(T));

    protected override void OnEnter(Fsm<ElfEntity> fsm)
    {
        base.OnEnter(fsm);
        Owner.TryUnTagWorkTarget();
        fsm.TakeData(ElfEntity.Order.IdleTime, out m_IdleTime);
        // A negative idle time asks for the cute animation. The length of that animation then
        // replaces it, or 0 if it can't be played, so that the elf moves on as soon as the state
        // time exceeds 0.
        m_ElfStateValue = m_IdleTime < 0 ? ElfState.Cute : ElfState.Idle;
        if (m_ElfStateValue == ElfState.Idle)
        {
            Owner.SpineAnim.OnAnim_Idle();
        }
        else
        {
            m_IdleTime = Owner.SpineAnim.OnAnim_Cute() == null ? 0 : Owner.SpineAnim.GetAnimDuration(ElfBody.Cute);
        }

        m_NextCheckTime = c_SecondsBetweenChecks;
        GameEntry.InputManager.Board.IdleFigures.Add(Owner.Node);
    }

    protected override void OnUpdate(Fsm<ElfEntity> fsm, float elapseSeconds, float realElapseSeconds)
    {
        var guide = MapGuides.Instance;
        var elves = ElfMgr.Instance;
        var elf = Owner.ElfInfo;
        bool isGuideTarget = guide.IsScreenGuideFingerEnable && guide.GuideElfCheckSelected(Owner);
        if (fsm.CurrentStateTime <= m_IdleTime)
        {
            if (fsm.CurrentStateTime > m_NextCheckTime && m_ElfStateValue == ElfState.Idle && !isGuideTarget && !Owner.m_InfoBarShowStatus)
            {
                // Checks fall due after 1, 2, 3 seconds and so on. With an idle time of 2.5
                // seconds the elf is asked twice to step aside.
                m_NextCheckTime += c_SecondsBetweenChecks;
                Owner.StepAside();
            }
        }
        else if (isGuideTarget)
        {
            // An elf that the guide has selected must not walk off when its time is up. The longer
            // time leads the next frames back into the first branch, where the same flag also
            // holds back StepAside.
            m_IdleTime += c_GuideSeconds;
        }
        else if (elf.ElfWorkCapacityLeft > 0 && !elves.GoHomeElfDic.Contains(elf.ElfServerId) && !elves.SpCheck(Owner, isNeedGoHome: false))
        {
            elves.SetElfNextState(Owner, m_ElfStateValue);
        }
        else
        {
            Owner.ToMove_GoHome();
        }
    }

    protected override void OnLeave(Fsm<ElfEntity> fsm, bool isShutdown) => GameEntry.InputManager.Board.IdleFigures.Remove(Owner.Node);
}

/// <summary>The elf follows the finger, and shows what it could do at the item under it.</summary>
public sealed class ElfDragState : ElfStateBase
{
    // A finger tip covers more than a point, such as the gap between two claws.
    private static readonly Vector2[] s_FingerTip = [Vector2.Zero, new(-0.6f, 0), new(0.6f, 0)];

    private Vector2 mDragOffset;
    private ItemEntity? m_ActionItem;

    private static Vector2 Finger => Camera.Main.ScreenToWorld(GameEntry.InputManager.MouseFingerPosition);

    public static ElfDragState Create() => ReferencePool.Acquire<ElfDragState>();

    public override bool CanChangeState<T>() => !typeof(ElfDragState).IsAssignableFrom(typeof(T));

    protected override void OnEnter(Fsm<ElfEntity> fsm)
    {
        base.OnEnter(fsm);
        Owner.TryUnTagWorkTarget();
        // Kept so that the elf doesn't jump to the finger. If the finger takes hold at (5, 3) and
        // the elf stands at (4.6, 2.5), the offset is (0.4, 0.5), and a finger at (7, 3) puts the
        // elf at (6.6, 2.5).
        mDragOffset = Finger - Owner.Node.LocalPosition.ToVector2();
        Owner.SpineAnim.OnAnim_Idle();
        Owner.SpineAnim.PlayOverlay(ElfBody.Held);
        Owner.m_SortingGroup.Layer = SortingLayers.FlyElf;
    }

    protected override void OnUpdate(Fsm<ElfEntity> fsm, float elapseSeconds, float realElapseSeconds)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(Finger);
        var tile = GameEntry.InputManager.Board.GetTile(x, y) is { IsHidden: false, Dead: false } found ? found : null;
        bool isAtHome = MapMgr.Instance.MapDef?.MapType == MapType.Mock;
        // On a Mock map the elf needs a walkable tile; elsewhere a visible, living tile will do,
        // and a flying elf needs none. Otherwise it stays at the last allowed place while the
        // finger moves on.
        if (isAtHome ? tile is { Walkable: true } : tile != null || Owner.CanFly)
        {
            Owner.Node.LocalPosition = new Vector3(Finger - mDragOffset, Owner.Node.LocalPosition.Z);
        }

        var input = GameEntry.InputManager;
        if (Owner.IsDragging)
        {
            // The middle is tried first, so an item right under the finger wins over its
            // neighbours. The sides are searched only if the middle finds nothing.
            var aim = s_FingerTip.Select(part => Picking.FindItem(Finger + part)).FirstOrDefault(static item => item != null);
            SetHoveredItem(
                aim?.Owner is ItemEntity { Ctrl.MetaTile: { Dead: false } place } item && !place.Tiles[0].IsHidden ? item : null
            );
        }

        if (input is { FingerCount: > 1 } or { IsCanceled: true })
        {
            // With a second finger the player moves the map, so the elf isn't sent to work.
            EndHint();
            // Cleared after EndHint, which still needs the item, and before Drop, which would
            // otherwise offer the elf to it.
            m_ActionItem = null;
            Drop();
        }
        else if (input.InputJustReleased)
        {
            Drop();
        }
    }

    protected override void OnLeave(Fsm<ElfEntity> fsm, bool isShutdown)
    {
        Owner.SpineAnim.EndOverlay();
        Owner.InitSortingLayer();
        Owner.SetBeingDrag(false);
        Owner.CheckPos();
        m_ActionItem = null;
    }

    private void SetHoveredItem(ItemEntity? item)
    {
        // This runs in each frame of the drag, so an unchanged item must not start its hint again.
        if (item == m_ActionItem)
        {
            return;
        }

        EndHint();
        m_ActionItem = item;
        if (item is { Available: true })
        {
            item.CheckElfInteractiveShowUI(Owner);
        }
    }

    private void Drop()
    {
        EndHint();
        // If this returns true, the elf has been given something to do, and the choices below
        // would override it.
        if (Owner.CheckInteractiveAction(m_ActionItem, ElfWorkingMode.Manual, isManualClick: false))
        {
            return;
        }

        var guide = MapGuides.Instance;
        if (guide.IsScreenGuideFingerEnable && guide.GuideElfCheckSelected(Owner))
        {
            Owner.UpdateGuidePos();
        }
        else if (m_ActionItem is { IsWorkedOn: true, ItemDef.CanProduceInteractive: true })
        {
            // Here it would stand inside the one that plays.
            Owner.ToMove_Wander();
        }
        else
        {
            Owner.ToIdle(-1);
        }
    }

    private void EndHint()
    {
        if (m_ActionItem is { Available: true })
        {
            m_ActionItem.EndElfInteractiveShowUI();
        }
    }
}
