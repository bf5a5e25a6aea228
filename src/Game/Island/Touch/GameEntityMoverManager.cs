namespace Vantry.Game;

/// <summary>
/// Turns what one finger does into presses, taps, selections and drags of entities. While the camera pans, no entity can be touched.
/// </summary>
public sealed class GameEntityMoverManager : FrameworkComponent
{
    private const float c_Edge = 0.035f;

    // Taps on buttons below these nodes don't end the selection. The info bar's buttons act on what is selected, and
    // the dialog asks about it.
    private static readonly string[] s_IgnoredByMover = ["IgnoreUGUIClick", "InfoBarPanel", nameof(UIFormId.DialogImageForm)];

    private readonly ObstructionFader m_ObstructionFader = new();
    private bool mIsObjectDragging;

    /// <summary>
    /// Whether the player is furnishing the home, whether that ends with one item, whether several are selected at once, and whether a tap
    /// means land, whatever stands there. The feature for the home sets this.
    /// </summary>
    public static Func<(bool IsOn, bool IsOfOne, bool IsOfMany, bool IsOfLand)> GetEditMode { get; set; } = static () => default;

    /// <summary>The entity that is pressed or dragged.</summary>
    public EntityInteractive? ActiveObject { get; private set; }

    /// <summary>The entity found where the press began.</summary>
    public EntityInteractive? TargetObject { get; private set; }

    /// <summary>The selected entity.</summary>
    public EntityInteractive? PreviousObject { get; private set; }

    /// <summary>What the last tap has reached while the home was furnished; null if it wasn't.</summary>
    internal EntityInteractive? LastTapped { get; set; }
    public MapType CurrMapType { get; private set; }
    public Fsm<GameEntityMoverManager>? GameEntityMoverFSM { get; private set; }

    public bool IsDraggingObject => ActiveObject != null && mIsObjectDragging;

    private GameEntityMoverStateBase? CurrentState => GameEntityMoverFSM?.CurrentState as GameEntityMoverStateBase;

    public void EnterGameEntityMover(MapType mapType)
    {
        CurrMapType = mapType;
        ActiveObject = null;
        TargetObject = null;
        PreviousObject = null;
        LastTapped = null;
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
            GameEntityMoverFSM = new Fsm<GameEntityMoverManager>(
                this,
                GameEntityMoverMockNoneState.Create(),
                GameEntityMoverMockSelectState.Create(),
                GameEntityMoverMockDragState.Create(),
                GameEntityMoverMockLongPressState.Create()
            );

            GameEntityMoverFSM.Start<GameEntityMoverMockNoneState>();
        }
        else if (CurrMapType is MapType.Merge or MapType.Stage or MapType.Renovate)
        {
            GameEntityMoverFSM = new Fsm<GameEntityMoverManager>(
                this,
                GameEntityMoverNoneState.Create(),
                GameEntityMoverSelectState.Create(),
                GameEntityMoverDragState.Create()
            );

            GameEntityMoverFSM.Start<GameEntityMoverNoneState>();
        }
    }

    public void DestroyFSM()
    {
        if (GameEntityMoverFSM is { } fsm)
        {
            GameEntityMoverStateBase[] states = [.. fsm.States.OfType<GameEntityMoverStateBase>()];
            GameEntityMoverFSM = null;
            m_ObstructionFader.ShowAll();
            fsm.Destroy();
            Array.ForEach(states, static state => state.Release());
        }
    }

    /// <summary>Runs each frame, after the fingers were read.</summary>
    public void OnLateUpdate()
    {
        switch (CurrMapType)
        {
            case MapType.Merge or MapType.Stage:
                OnLateUpdate(CurrentState is GameEntityMoverNoneState);
                break;
            case MapType.Mock:
                OnLateUpdate(CurrentState is GameEntityMoverMockNoneState && !GetEditMode().IsOn);
                break;
        }
    }

    public void ChangeState<T>(bool isForced)
        where T : GameEntityMoverStateBase
    {
        if (
            GameEntityMoverFSM is { } fsm
            && CurrentState is { } current
            && (isForced || current.GetType() != typeof(T))
            && fsm.HasState(typeof(T))
        )
        {
            current.ExternalChangeState<T>(fsm);
        }
    }

    /// <summary>Selects an entity as if the player had tapped it.</summary>
    public void Select(EntityInteractive interactive, float selectTime)
    {
        DeSelect();
        if (!interactive.Node.Active)
        {
            // Ending the old selection has hidden the entity.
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
            if (IsDraggingObject)
            {
                // A key has ended the selection before the finger could.
                PutDown(isCanceled: true);
            }

            previous.DeSelect(isNeedHideInfoBar: true, isNeedSaveEdit: false);
            ClearActiveObject(true);
        }
    }

    /// <summary>Ends a selection, unless a finger still holds what is selected. Returns false if nothing is.</summary>
    public bool TryDeSelect()
    {
        bool isSelected = PreviousObject is { IsSelectedStatus: true };
        if (isSelected && ActiveObject == null)
        {
            DeSelect();
        }

        return isSelected;
    }

    /// <summary>Ends the long press, for the pressed entity.</summary>
    public void MockLongPressOver()
    {
        ActiveObject?.LongPressOver();
        EndGesture();
        ChangeState<GameEntityMoverMockNoneState>(false);
    }

    /// <summary>Goes on with another entity under the same finger.</summary>
    public void ToMockSelectState(EntityInteractive interactive)
    {
        TargetObject = interactive;
        ActiveObject = interactive;
        ChangeState<GameEntityMoverMockSelectState>(false);
    }

    public void SetObjectDragState(bool isObjectDragging) => mIsObjectDragging = isObjectDragging;

    public bool HasSelectedObjectAndClickOnDifferentObject() =>
        ActiveObject != null && GameEntry.InputManager.IsDown && GameEntry.InputManager.ObjectUnderCursor != ActiveObject;

    /// <summary>Whether the finger is on the screen and not on its outermost pixels.</summary>
    public bool MainActionSelectionArea()
    {
        var input = GameEntry.InputManager;
        return input.MouseFingerX > 0 && input.MouseFingerX < Screen.Width && input.MouseFingerY > 0 && input.MouseFingerY < Screen.Height;
    }

    /// <summary>Whether the finger is far enough from the edges to touch an entity while the map glides.</summary>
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

    /// <summary>
    /// Finds the entity under a button of the map when a drag began on the button. It isn't used while a guide points at something.
    /// </summary>
    internal bool TrySetTargetUnderButton(Vector2 pressed)
    {
        TargetObject =
            ActiveObject is UIButtonEntityInteractive
            && !MapGuides.Instance.IsScreenGuideFingerEnable
            && Picking.FindItem(Camera.Main.ScreenToWorld(pressed)) is { IsInASelectableState: true, IsInADraggableState: true } thing
                ? thing
                : null;

        return TargetObject != null;
    }

    public void SetTargetObjectToActive(bool isKeepingPrevious = false)
    {
        ActiveObject = TargetObject;
        TargetObject = null;
        if (!isKeepingPrevious)
        {
            SetActiveObjectToPrevious();
        }
    }

    internal void SetActiveObjectToPrevious()
    {
        if (ActiveObject?.IsCanShowSelectedState == true)
        {
            PreviousObject = ActiveObject;
        }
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

    /// <summary>Ends the press. The selected entity stays selected, unless it has ended the selection itself.</summary>
    internal void EndGesture() => ClearActiveObject(PreviousObject is { IsSelectedStatus: false });

    internal void PickUp()
    {
        ActiveObject?.OnSortingToTop();
        ActiveObject?.DragStart();
        SetObjectDragState(true);
        if (ActiveObject is BoardItemInteractive { Owner.Ctrl: { ItemDef.Mergable: true } item })
        {
            // Figures become transparent where they hide something with which the item can merge.
            m_ObstructionFader.Fade([.. item.GetMergeableItems().Select(static other => other.MetaTile!.Center.ToVector2())], null);
        }
    }

    internal void PutDown(bool isCanceled)
    {
        SetObjectDragState(false);
        m_ObstructionFader.ShowAll();
        ActiveObject?.OnSortingRevert();
        ActiveObject?.DragOver(isCanceled);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds) =>
        GameEntityMoverFSM?.Update(elapseSeconds, realElapseSeconds);

    private bool IsOnMap() => GameEntry.CameraManager.IsLocked || MainActionSelectionArea();

    // A press on a button ends the selection.
    private void OnLateUpdate(bool mayDeSelect)
    {
        if (GameEntry.InputManager.UGUI_Click)
        {
            // Only while the finger is down: what the button selects when it is released stays selected.
            if (
                mayDeSelect
                && GameEntry.InputManager.IsDown
                && PreviousObject != null
                && Pointers.Focused is { } focused
                && !Array.Exists(s_IgnoredByMover, focused.FullPath.Contains)
            )
            {
                DeSelect();
            }
        }
        else if (
            ActiveObject != null
            || GameEntry.CameraManager is { IgnoresTouch: false, IsCameraDragging: false } camera && !camera.CheckStateIsCameraPreDrag()
        )
        {
            CurrentState?.OnLateUpdate();
        }
    }
}
