/*
 * Follows one finger on the home island from touch to release, as states of the mover's state
 * machine. The none state waits for a touch on something selectable, and the select state then
 * decides between tap, drag and long press; a long press can still turn into a drag. The states
 * share the object in question through Owner, and are acquired from a reference pool, so what a
 * state stores must be reset when it is left.
 */
namespace Vantry.Game;

/// <summary>On the home island: nothing is in hand.</summary>
public sealed class GameEntityMoverMockNoneState : GameEntityMoverStateBase
{
    public static GameEntityMoverMockNoneState Create() => ReferencePool.Acquire<GameEntityMoverMockNoneState>();

    public override void OnLateUpdate()
    {
        if (GameEntry.InputManager.FingerCount > 1 || !Owner.MainActionDownInsideSelectionArea_Mock())
        {
            return;
        }
        // TargetObject is read only after IsSetTargetObjectSuccess has returned true. Otherwise
        // the touch clears the selection, except in edit mode, where it is kept.
        if (Owner.IsSetTargetObjectSuccess() && Owner.TargetObject!.IsInASelectableState)
        {
            Owner.ChangeState<GameEntityMoverMockSelectState>(false);
        }
        else if (!OperateMgr.Instance.EnabledEditMode)
        {
            Owner.DeSelect();
        }
    }
}

/// <summary>A finger is on something, and may still tap it, drag it, or stay.</summary>
public sealed class GameEntityMoverMockSelectState : GameEntityMoverStateBase
{
    private const float LongPressDelay = 0.6f;

    /// <summary>
    /// Grows only while the finger rests on an object that can be long-pressed. For others it stays
    /// 0, and SelectOver gets 0.
    /// </summary>
    private float m_LongPressTimer;

    public static GameEntityMoverMockSelectState Create() => ReferencePool.Acquire<GameEntityMoverMockSelectState>();

    public override void OnLateUpdate()
    {
        // The end of the gesture is checked first, so a release is never taken for a drag or a
        // long press. A gesture given up skips Finish and so selects nothing.
        if (IsGestureOver)
        {
            if (IsGestureGivenUp)
            {
                LetGo<GameEntityMoverMockNoneState>();
                return;
            }
            Finish();
            EndGesture<GameEntityMoverMockNoneState>();
        }
        else if (Owner.ActiveObject == null)
        {
            return;
        }
        else if (MovedFarEnoughToInitiateDrag)
        {
            // Checked before the long press, so a finger that has moved far enough drags even if
            // the delay would run out in this frame.
            DragOrLetGo<GameEntityMoverMockDragState, GameEntityMoverMockNoneState>();
        }
        else if (Owner.ActiveObject.IsInALongPressableState && DetermineLongPress())
        {
            Owner.ChangeState<GameEntityMoverMockLongPressState>(false);
        }
    }

    protected override void OnEnter(Fsm<GameEntityMoverManager> fsm)
    {
        base.OnEnter(fsm);
        SelectTarget(OperateMgr.Instance.EnabledEditMode, OperateMgr.Instance.EnabledMultiSelect);
    }

    protected override void OnLeave(Fsm<GameEntityMoverManager> fsm, bool isShutdown)
    {
        // A pooled state may be used again. With 0.5 left over, the next touch would count as long
        // after 0.1 instead of 0.6.
        m_LongPressTimer = 0;
        base.OnLeave(fsm, isShutdown);
    }

    /// <summary>
    /// Each call adds a frame's time, so it may run only once a frame. With deltas of 0.25, the
    /// third call reaches 0.75 and returns true.
    /// </summary>
    private bool DetermineLongPress() => (m_LongPressTimer += Clock.Delta) >= LongPressDelay;

    // Of several that are selected, a second tap takes one out again.
    private void Finish()
    {
        bool isOneOfMany = OperateMgr.Instance.EnabledMultiSelect;
        if (isOneOfMany && Owner.ActiveObject is { IsSelectedStatus: true } selected)
        {
            selected.DeSelect(false, false);
        }
        else if (Owner.ActiveObject is { } active && (!isOneOfMany || active.IsCanShowSelectedState))
        {
            // With multi-select on, this is reached only by an object that isn't selected yet and
            // can show that it is.
            active.SelectOver(m_LongPressTimer);
        }
    }
}

/// <summary>A finger stays on something.</summary>
public sealed class GameEntityMoverMockLongPressState : GameEntityMoverStateBase
{
    public static GameEntityMoverMockLongPressState Create() => ReferencePool.Acquire<GameEntityMoverMockLongPressState>();

    public override void OnLateUpdate()
    {
        Owner.ActiveObject?.LongPress();
        if (IsGestureOver)
        {
            // Both ways out call LongPressOver before the state is left, to match the
            // LongPressStart in OnEnter.
            Owner.ActiveObject?.LongPressOver();
            LetGo<GameEntityMoverMockNoneState>();
        }
        else if (Owner.ActiveObject != null && MovedFarEnoughToInitiateDrag)
        {
            Owner.ActiveObject.LongPressOver();
            DragOrLetGo<GameEntityMoverMockDragState, GameEntityMoverMockNoneState>();
        }
    }

    protected override void OnEnter(Fsm<GameEntityMoverManager> fsm)
    {
        base.OnEnter(fsm);
        Owner.ActiveObject?.LongPressStart();
        // Set after base.OnEnter, so that the point where the finger is now is the one that
        // stands.
        mOriginalClickPoint = GameEntry.InputManager.MouseFingerPosition;
    }
}

/// <summary>Something is in the player's hand. While the home is rearranged it stays selected afterwards.</summary>
public sealed class GameEntityMoverMockDragState : GameEntityMoverDragStateBase<GameEntityMoverMockNoneState>
{
    public static GameEntityMoverMockDragState Create() => ReferencePool.Acquire<GameEntityMoverMockDragState>();

    protected override void OnPutDown() =>
        Owner.ClearActiveObject(!OperateMgr.Instance.EnabledEditMode && Owner.PreviousObject is { IsSelectedStatus: false });
}
