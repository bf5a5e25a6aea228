namespace Vantry.Game;

/// <summary>The state of input on the home island while no item is held.</summary>
public sealed class GameEntityMoverMockNoneState : GameEntityMoverStateBase
{
    public static GameEntityMoverMockNoneState Create() => ReferencePool.Acquire<GameEntityMoverMockNoneState>();

    public override void OnLateUpdate()
    {
        if (GameEntry.InputManager.FingerCount > 1 || !Owner.MainActionDownInsideSelectionArea_Mock())
        {
            return;
        }

        if (Owner.IsSetTargetObjectSuccess() && Owner.TargetObject!.IsInASelectableState && IsMeant(Owner.TargetObject))
        {
            Owner.ChangeState<GameEntityMoverMockSelectState>(false);
        }
        else if (!GameEntityMoverManager.GetEditMode().IsOn)
        {
            Owner.DeSelect();
        }
    }

    // A click right after another was meant for what was there before, not for buttons that the first has brought up, and at the same place for
    // nothing else that came up either. Land doesn't come up, and what is in hand may be pulled away at once.
    private bool IsMeant(EntityInteractive target)
    {
        if (Owner.LastTapped is not { } first || target == first || target is TileEntityInteractive or { IsSelectedStatus: true })
        {
            return true;
        }

        var pointers = Framework.Get<Pointers>();
        bool isButton = target is UIButtonEntityInteractive;
        bool isTooEarly =
            isButton && first is not UIButtonEntityInteractive
                ? pointers.HasJustClicked
                : pointers.HasJustClickedAt(GameEntry.InputManager.MouseFingerPosition);
        if (isTooEarly && isButton)
        {
            // Whoever taps the same button again means it.
            Owner.LastTapped = target;
        }

        return !isTooEarly;
    }
}

/// <summary>A finger has touched an item; the touch can still become a tap, a drag or a long press.</summary>
public sealed class GameEntityMoverMockSelectState : GameEntityMoverStateBase
{
    private const float LongPressDelay = 0.6f;

    private float m_LongPressTimer;

    public static GameEntityMoverMockSelectState Create() => ReferencePool.Acquire<GameEntityMoverMockSelectState>();

    public override void OnLateUpdate()
    {
        if (IsGestureOver)
        {
            Owner.ActiveObject?.SelectStartFinish();
            if (IsGestureGivenUp)
            {
                LetGo<GameEntityMoverMockNoneState>();
                return;
            }

            FinishPress();
            EndGesture<GameEntityMoverMockNoneState>();
        }
        else if (Owner.ActiveObject == null)
        {
            return;
        }
        else if (MovedFarEnoughToInitiateDrag)
        {
            Owner.ActiveObject.SelectStartFinish();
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
        // Whoever looks for room moves the street by whatever lies below the finger. Only a tap ends the selection.
        var edit = GameEntityMoverManager.GetEditMode();
        SelectTarget(edit.IsOn, isKeepingPrevious: edit.IsOn && !edit.IsOfOne && Owner.PreviousObject != null);
    }

    protected override void OnLeave(Fsm<GameEntityMoverManager> fsm, bool isShutdown)
    {
        m_LongPressTimer = 0;
        base.OnLeave(fsm, isShutdown);
    }

    private bool DetermineLongPress() => (m_LongPressTimer += Clock.Delta) >= LongPressDelay;

    // In a multiple selection, a second tap on an item deselects it.
    private void FinishPress()
    {
        var edit = GameEntityMoverManager.GetEditMode();
        // Noted before the tap acts, because it may end the furnishing.
        Owner.LastTapped = edit.IsOn ? Owner.ActiveObject : null;
        bool isOneOfMany = edit.IsOfMany;
        if (isOneOfMany && Owner.ActiveObject is { IsSelectedStatus: true } selected)
        {
            selected.DeSelect(isNeedHideInfoBar: false, isNeedSaveEdit: false);
        }
        else if (Owner.ActiveObject is { } active && (!isOneOfMany || active.IsCanShowSelectedState))
        {
            if (!isOneOfMany)
            {
                DeSelectPrevious(active, isNeedSaveEdit: true);
            }

            Owner.SetActiveObjectToPrevious();
            active.SelectOver(m_LongPressTimer);
        }
    }
}

/// <summary>A long press on an item is under way.</summary>
public sealed class GameEntityMoverMockLongPressState : GameEntityMoverStateBase
{
    public static GameEntityMoverMockLongPressState Create() => ReferencePool.Acquire<GameEntityMoverMockLongPressState>();

    public override void OnLateUpdate()
    {
        Owner.ActiveObject?.LongPress();
        if (IsGestureOver)
        {
            Owner.ActiveObject?.SelectStartFinish();
            Owner.ActiveObject?.LongPressOver();
            LetGo<GameEntityMoverMockNoneState>();
        }
        else if (Owner.ActiveObject != null && MovedFarEnoughToInitiateDrag)
        {
            Owner.ActiveObject.SelectStartFinish();
            Owner.ActiveObject.LongPressOver();
            DragOrLetGo<GameEntityMoverMockDragState, GameEntityMoverMockNoneState>();
        }
    }

    protected override void OnEnter(Fsm<GameEntityMoverManager> fsm)
    {
        base.OnEnter(fsm);
        Owner.ActiveObject?.LongPressStart();
        mOriginalClickPoint = GameEntry.InputManager.MouseFingerPosition;
    }
}

/// <summary>The player drags an item. In edit mode the item stays selected afterwards.</summary>
public sealed class GameEntityMoverMockDragState : GameEntityMoverDragStateBase<GameEntityMoverMockNoneState>
{
    public static GameEntityMoverMockDragState Create() => ReferencePool.Acquire<GameEntityMoverMockDragState>();

    protected override void OnPutDown() =>
        Owner.ClearActiveObject(!GameEntityMoverManager.GetEditMode().IsOn && Owner.PreviousObject is { IsSelectedStatus: false });
}
