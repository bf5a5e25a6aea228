namespace Vantry.Game;

/// <summary>A state of touching entities with a finger.</summary>
public abstract class GameEntityMoverStateBase : PooledState<GameEntityMoverManager>
{
    private const float c_DragInches = 0.1f;

    /// <summary>Where the press began, in screen coordinates.</summary>
    protected Vector2 mOriginalClickPoint { get; set; }

    /// <summary>
    /// Whether the press has ended: the finger was lifted, perhaps while the map ignored input, or a second one touches the screen.
    /// </summary>
    protected static bool IsGestureOver => GameEntry.InputManager is { InputJustReleased: true } or { FingerCount: not 1 };

    /// <summary>Whether the press was interrupted by the system or by a second finger, so that it is no tap.</summary>
    protected static bool IsGestureGivenUp => GameEntry.InputManager is { IsCanceled: true } or { FingerCount: not 1 };

    protected bool MovedFarEnoughToInitiateDrag
    {
        get
        {
            var input = GameEntry.InputManager;
            var finger = new Vector2(input.MouseFingerX, input.MouseFingerY);
            return InputManager.ScreenToInches(Vector2.Distance(finger, mOriginalClickPoint)) > c_DragInches;
        }
    }

    /// <summary>Runs each frame, after the fingers were read.</summary>
    public virtual void OnLateUpdate() { }

    protected override void OnUpdate(Fsm<GameEntityMoverManager> fsm, float elapseSeconds, float realElapseSeconds) { }

    /// <summary>Presses the entity that was found under the finger, and ends the selection of any other.</summary>
    /// <param name="isNeedSaveEdit">Whether what was done to the other one is saved.</param>
    /// <param name="isKeepingPrevious">Whether the other one stays selected, because the press may become no tap.</param>
    protected void SelectTarget(bool isNeedSaveEdit, bool isKeepingPrevious = false)
    {
        var target = Owner.TargetObject!;
        bool wasInfoBarOpen = !isKeepingPrevious && DeSelectPrevious(target, isNeedSaveEdit);
        Owner.SetTargetObjectToActive(isKeepingPrevious);
        target.SelectStart(wasInfoBarOpen);
        mOriginalClickPoint = GameEntry.InputManager.MouseFingerPosition;
    }

    /// <summary>Ends the selection of any entity but this one, if this one can be selected.</summary>
    /// <returns>Whether the info bar is still open for the other one.</returns>
    protected bool DeSelectPrevious(EntityInteractive target, bool isNeedSaveEdit)
    {
        if (!target.IsCanShowSelectedState || Owner.PreviousObject is not { } previous || previous == target)
        {
            return false;
        }

        bool wasInfoBarOpen = previous.IsCanShowInfoBarPanel;
        previous.DeSelect(!target.IsCanShowInfoBarPanel, isNeedSaveEdit);
        return wasInfoBarOpen;
    }

    /// <summary>Starts to drag the pressed entity if that is possible, and lets go of it otherwise.</summary>
    protected void DragOrLetGo<TDrag, TNone>()
        where TDrag : GameEntityMoverStateBase
        where TNone : GameEntityMoverStateBase
    {
        if (Owner.ActiveObject?.IsInADraggableState == true)
        {
            Owner.ChangeState<TDrag>(false);
        }
        else
        {
            LetGo<TNone>();
        }
    }

    /// <summary>
    /// Lets go of an entity that wasn't tapped: the finger pans the map, or stayed too long. The next tap counts as the first.
    /// </summary>
    protected void LetGo<TNone>()
        where TNone : GameEntityMoverStateBase
    {
        if (Owner.ActiveObject is { IsSelectedStatus: true, IsClearSeletedNumAfterDragOver: true } pressed)
        {
            pressed.DeSelect(isNeedHideInfoBar: true, isNeedSaveEdit: false);
        }

        EndGesture<TNone>();
    }

    protected void EndGesture<TNone>()
        where TNone : GameEntityMoverStateBase
    {
        Owner.EndGesture();
        Owner.ChangeState<TNone>(false);
    }
}

/// <summary>No entity is pressed.</summary>
public sealed class GameEntityMoverNoneState : GameEntityMoverStateBase
{
    public static GameEntityMoverNoneState Create() => ReferencePool.Acquire<GameEntityMoverNoneState>();

    public override void OnLateUpdate()
    {
        if (GameEntry.InputManager.FingerCount > 1 || !Owner.MainActionDownInsideSelectionArea())
        {
            return;
        }

        if (Owner.IsSetTargetObjectSuccess() && Owner.TargetObject!.IsInASelectableState)
        {
            Owner.ChangeState<GameEntityMoverSelectState>(false);
        }
        else
        {
            Owner.DeSelect();
        }
    }
}

/// <summary>An entity is pressed. The press can become a tap or a drag.</summary>
public sealed class GameEntityMoverSelectState : GameEntityMoverStateBase
{
    private float m_SelectTime;

    public static GameEntityMoverSelectState Create() => ReferencePool.Acquire<GameEntityMoverSelectState>();

    public override void OnLateUpdate()
    {
        if (IsGestureOver)
        {
            if (IsGestureGivenUp)
            {
                Owner.ActiveObject?.SelectStartFinish();
                Owner.ActiveObject?.DeSelect(isNeedHideInfoBar: true, isNeedSaveEdit: false);
                EndGesture<GameEntityMoverNoneState>();
                return;
            }

            Owner.ActiveObject?.SelectOver(m_SelectTime);
            Owner.ActiveObject?.SelectStartFinish();
            EndGesture<GameEntityMoverNoneState>();
        }
        else if (Owner.ActiveObject != null && MovedFarEnoughToInitiateDrag)
        {
            Owner.ActiveObject.SelectStartFinish();
            if (Owner.TrySetTargetUnderButton(mOriginalClickPoint))
            {
                // The camera had begun to follow the finger, because it was on a button.
                GameEntry.CameraManager.ChangeState<CameraIdleState>(false);
                SelectTarget(false);
            }

            DragOrLetGo<GameEntityMoverDragState, GameEntityMoverNoneState>();
        }
    }

    protected override void OnEnter(Fsm<GameEntityMoverManager> fsm)
    {
        base.OnEnter(fsm);
        m_SelectTime = 0;
        SelectTarget(false);
    }

    protected override void OnUpdate(Fsm<GameEntityMoverManager> fsm, float elapseSeconds, float realElapseSeconds) =>
        m_SelectTime += elapseSeconds;
}

/// <summary>An entity is dragged.</summary>
/// <typeparam name="TNone">The state after the drag.</typeparam>
public abstract class GameEntityMoverDragStateBase<TNone> : GameEntityMoverStateBase
    where TNone : GameEntityMoverStateBase
{
    public override void OnLateUpdate()
    {
        Owner.ActiveObject?.Drag();
        if (IsGestureOver)
        {
            Owner.ChangeState<TNone>(false);
        }
    }

    protected override void OnEnter(Fsm<GameEntityMoverManager> fsm)
    {
        base.OnEnter(fsm);
        Owner.PickUp();
    }

    protected override void OnLeave(Fsm<GameEntityMoverManager> fsm, bool isShutdown)
    {
        if (!isShutdown)
        {
            Owner.PutDown(GameEntry.InputManager.IsCanceled);
            OnPutDown();
        }

        base.OnLeave(fsm, isShutdown);
    }

    protected abstract void OnPutDown();
}

public sealed class GameEntityMoverDragState : GameEntityMoverDragStateBase<GameEntityMoverNoneState>
{
    public static GameEntityMoverDragState Create() => ReferencePool.Acquire<GameEntityMoverDragState>();

    protected override void OnPutDown() => Owner.EndGesture();
}
