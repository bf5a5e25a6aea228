namespace Vantry.Game;

/// <summary>
/// Turns what one finger does into presses, taps, selections and drags of the map's things. It and the camera keep out of each other's way:
/// nothing is taken while the map pans.
/// </summary>
public sealed class GameEntityMoverManager : FrameworkComponent
{
    private const float c_Edge = 0.035f;

    // Buttons below these leave the selection as it is; those of the info bar need it.
    private static readonly string[] s_IgnoredByMover = ["IgnoreUGUIClick", "InfoBarPanel"];

    private bool mIsObjectDragging;

    /// <summary>What the finger has right now.</summary>
    public EntityInteractive? ActiveObject { get; private set; }

    /// <summary>What was found where a press began.</summary>
    public EntityInteractive? TargetObject { get; private set; }

    /// <summary>What is selected.</summary>
    public EntityInteractive? PreviousObject { get; private set; }
    public MapType CurrMapType { get; private set; }
    public Fsm<GameEntityMoverManager>? GameEntityMoverFSM { get; private set; }

    public bool IsDraggingObject => ActiveObject != null && mIsObjectDragging;

    private GameEntityMoverStateBase? CurrentState => GameEntityMoverFSM?.CurrentState as GameEntityMoverStateBase;

    public void EnterGameEntityMover(MapType mapType)
    {
        (CurrMapType, ActiveObject, TargetObject, PreviousObject) = (mapType, null, null, null);
        CreateFSM();
    }

    public void LeaveGameEntityMover()
    {
        CurrMapType = 0;
        DestroyFSM();
    }

    public void CreateFSM()
    {
        DestroyFSM();
        if (CurrMapType == MapType.Mock)
        {
            GameEntityMoverFSM = new Fsm<GameEntityMoverManager>(this,
                GameEntityMoverMockNoneState.Create(), GameEntityMoverMockSelectState.Create(), GameEntityMoverMockDragState.Create(),
                GameEntityMoverMockLongPressState.Create());
            GameEntityMoverFSM.Start<GameEntityMoverMockNoneState>();
        }
        else if (CurrMapType is MapType.Merge or MapType.Stage or MapType.Renovate)
        {
            GameEntityMoverFSM = new Fsm<GameEntityMoverManager>(this,
                GameEntityMoverNoneState.Create(), GameEntityMoverSelectState.Create(), GameEntityMoverDragState.Create());
            GameEntityMoverFSM.Start<GameEntityMoverNoneState>();
        }
    }

    public void DestroyFSM()
    {
        if (GameEntityMoverFSM is { } fsm)
        {
            GameEntityMoverStateBase[] states = [.. fsm.States.OfType<GameEntityMoverStateBase>()];
            GameEntityMoverFSM = null;
            fsm.Destroy();
            Array.ForEach(states, static state => state.Release());
        }
    }

    /// <summary>Each frame, when the fingers have been read.</summary>
    public void OnLateUpdate()
    {
        switch (CurrMapType)
        {
            case MapType.Merge or MapType.Stage:
                OnLateUpdate(CurrentState is GameEntityMoverNoneState);
                break;
            case MapType.Mock:
                OnLateUpdate(CurrentState is GameEntityMoverMockNoneState && !OperateMgr.Instance.EnabledEditMode);
                break;
        }
    }

    public void ChangeState<T>(bool isForced) where T : GameEntityMoverStateBase
    {
        if (GameEntityMoverFSM is { } fsm && CurrentState is { } current && (isForced || current.GetType() != typeof(T))
            && fsm.HasState(typeof(T)))
        {
            current.ExternalChangeState<T>(fsm);
        }
    }

    /// <summary>As if the player had tapped it.</summary>
    public void Select(EntityInteractive interactive, float selectTime)
    {
        DeSelect();
        if (!interactive.Node.Active)
        {
            // It went with what was given up.
            return;
        }
        PreviousObject = interactive;
        interactive.SelectStart(false);
        interactive.SelectOver(selectTime);
    }

    public void DeSelect()
    {
        if (PreviousObject is { } previous)
        {
            previous.DeSelect(true, false);
            ClearActiveObject(true);
        }
    }

    /// <summary>The thing itself ends the long press.</summary>
    public void MockLongPressOver()
    {
        ActiveObject?.LongPressOver();
        EndGesture();
        ChangeState<GameEntityMoverMockNoneState>(false);
    }

    /// <summary>The finger goes on with another thing.</summary>
    public void ToMockSelectState(EntityInteractive interactive)
    {
        TargetObject = ActiveObject = interactive;
        ChangeState<GameEntityMoverMockSelectState>(false);
    }

    public void SetObjectDragState(bool isObjectDragging) => mIsObjectDragging = isObjectDragging;

    public bool HasSelectedObjectAndClickOnDifferentObject() =>
        ActiveObject != null && GameEntry.InputManager.IsDown && GameEntry.InputManager.ObjectUnderCursor != ActiveObject;

    /// <summary>The finger is on the screen, not on its very edge.</summary>
    public bool MainActionSelectionArea()
    {
        var input = GameEntry.InputManager;
        return input.MouseFingerX > 0 && input.MouseFingerX < Screen.Width && input.MouseFingerY > 0 && input.MouseFingerY < Screen.Height;
    }

    /// <summary>The finger is well inside the screen, where a press while the map glides takes things.</summary>
    public bool MainActionResidesInsideSelectionArea()
    {
        var input = GameEntry.InputManager;
        return input.MouseFingerXPercent is >= c_Edge and <= 1 - c_Edge && input.MouseFingerYPercent is >= c_Edge and <= 1 - c_Edge;
    }

    public bool MainActionDownInsideSelectionArea() => GameEntry.InputManager.IsDown && IsOnMap();
    public bool MainActionDownInsideSelectionArea_Mock() => GameEntry.InputManager.InputJustPressed && IsOnMap();

    public bool IsSetTargetObjectSuccess()
    {
        TargetObject = GameEntry.InputManager.ObjectUnderCursor;
        return TargetObject != null;
    }

    /// <summary>A drag that began on a button over the map means what stands under it. Guides let nothing else be taken than what they point at.</summary>
    internal bool IsSetTargetUnderButton(Vector2 pressed)
    {
        TargetObject = ActiveObject is UIButtonEntityInteractive && !GuideManager.Instance.IsScreenGuideFingerEnable
            && GameEntry.InputManager.GetTileObjUnderScreenPoint((int)pressed.X, (int)pressed.Y)
                is { IsInASelectableState: true, IsInADraggableState: true } thing ? thing : null;
        return TargetObject != null;
    }

    public void SetTargetObjectToActive()
    {
        ActiveObject = TargetObject;
        if (ActiveObject?.IsCanShowSelectedState == true)
        {
            PreviousObject = ActiveObject;
        }
        TargetObject = null;
    }

    public void ClearActiveObject() => ActiveObject = null;
    public void ClearPreviousObject() => PreviousObject = null;

    public void ClearActiveObject(bool isClearPrevious)
    {
        ClearActiveObject();
        if (isClearPrevious)
        {
            ClearPreviousObject();
        }
    }

    /// <summary>The selection stays as long as the thing counts itself selected.</summary>
    internal void EndGesture() => ClearActiveObject(PreviousObject is { IsSelectedStatus: false });

    internal void PickUp()
    {
        ActiveObject?.OnSortingToTop();
        ActiveObject?.DragStart();
        SetObjectDragState(true);
    }

    internal void PutDown()
    {
        SetObjectDragState(false);
        ActiveObject?.OnSortingRevert();
        ActiveObject?.DragOver(GameEntry.InputManager.IsCanceled);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds) =>
        GameEntityMoverFSM?.Update(elapseSeconds, realElapseSeconds);

    private bool IsOnMap() => GameEntry.CameraManager.IsLocked || MainActionSelectionArea();

    // A press on a button ends the selection.
    private void OnLateUpdate(bool mayDeSelect)
    {
        if (GameEntry.InputManager.UGUI_Click)
        {
            // What the button has led to meanwhile stays selected.
            if (mayDeSelect && GameEntry.InputManager.IsDown && PreviousObject != null && Pointers.Focused is { } focused
                && !Array.Exists(s_IgnoredByMover, focused.FullPath.Contains))
            {
                DeSelect();
            }
        }
        else if (ActiveObject != null || !GameEntry.CameraManager.IsCameraDragging && !GameEntry.CameraManager.CheckStateIsCameraPreDrag())
        {
            CurrentState?.OnLateUpdate();
        }
    }
}
