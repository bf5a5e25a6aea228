namespace Vantry.Game;

/// <summary>A state of panning the map with fingers. In each of them the camera can zoom, and stays within its bounds.</summary>
public abstract class CameraStateBase : PooledState<CameraManager>
{
    protected const string FingerCountName = "FingerCount";
    protected const string TapLocationName = "InitialDragTapLocation_Screen";
    protected const string ResidualName = "DragDisplacementResidual";

    protected static InputManager Fingers => GameEntry.InputManager;

    /// <summary>Whether the finger is on an entity that can be dragged, so the map isn't panned.</summary>
    protected static bool IsLeftToMover =>
        !GameEntry.CameraManager.IgnoresTouch && Fingers is { AllowEntityDrag: true, ObjectUnderCursor.IsInADraggableState: true };

    /// <summary>How far the fingers have moved over the map in this frame.</summary>
    protected static Vector2 Movement =>
        (
            Fingers.FingerCount == 2 ? Fingers.MouseFingerCenterFrameDisplacementWorldSpace : Fingers.MouseFingerFrameDisplacementWorldSpace
        ).ToVector2();

    /// <summary>Runs each frame in which the finger or the mouse is on the screen.</summary>
    public virtual void OnLateUpdate()
    {
        Owner.CheckForZoom();
        Owner.StayInBounds();
    }

    protected void StartPan(Vector2 place)
    {
        Owner.CameraFSM!.SetData(TapLocationName, place);
        Owner.ChangeState<CameraPreDragState>(true);
    }
}

/// <summary>The player doesn't pan. If an entity is dragged to an edge of the screen, the map scrolls.</summary>
public sealed class CameraIdleState : CameraStateBase
{
    private const float c_Edge = 0.075f;
    private const float c_Step = 0.05f;
    private const float c_SpeedFactor = 0.55f;
    private const float c_ScrollDelaySeconds = 0.5f;

    private bool m_NeedOneFrame;
    private bool m_WasInside;
    private float m_AtEdge;

    public static CameraIdleState Create() => ReferencePool.Acquire<CameraIdleState>();

    public override void OnLateUpdate()
    {
        if (m_NeedOneFrame)
        {
            m_NeedOneFrame = false;
        }
        else if (!Fingers.UGUI_Click && StartsPan())
        {
            Owner.CameraFSM!.SetData(FingerCountName, Fingers.FingerCount);
            StartPan(Fingers.FingerCount == 2 ? Fingers.TouchCenter : Fingers.MouseFingerPosition);
        }
        else
        {
            ScrollAtEdges();
        }

        base.OnLateUpdate();
    }

    protected override void OnEnter(Fsm<CameraManager> fsm)
    {
        base.OnEnter(fsm);
        fsm.TakeData("NeedOneFrame", out m_NeedOneFrame);
        if (fsm.TakeData("MovePos", out Vector2 place))
        {
            Owner.SetCamera(place);
        }
    }

    protected override void OnLeave(Fsm<CameraManager> fsm, bool isShutdown)
    {
        m_NeedOneFrame = false;
        base.OnLeave(fsm, isShutdown);
    }

    // Two fingers always pan the map, even if they touch entities.
    private static bool StartsPan() =>
        Fingers.FingerCount == 2
        || (Fingers.InputJustPressed || Fingers.InputJustHold && GameEntry.GameEntityMoverManager.ActiveObject == null) && !IsLeftToMover;

    // Scrolls only if the finger has come from further inside and stays at the edge. An item may also be picked up at the edge, or be
    // dropped on the last visible tile.
    private void ScrollAtEdges()
    {
        var direction = new Vector2(StepAt(Fingers.MouseFingerXPercent), StepAt(Fingers.MouseFingerYPercent));
        m_WasInside = GameEntry.GameEntityMoverManager.IsDraggingObject && (m_WasInside || direction == Vector2.Zero);
        m_AtEdge = direction != Vector2.Zero && m_WasInside ? m_AtEdge + Clock.Delta : 0;
        if (m_AtEdge > c_ScrollDelaySeconds && !Owner.IsLocked)
        {
            Owner.DisplaceCamera(direction * Owner.ScreenLengthToWorldLength(Clock.Delta / c_Edge * c_SpeedFactor * Screen.Width));
        }

        static float StepAt(float part) =>
            part < c_Edge ? -c_Step
            : part > 1 - c_Edge ? c_Step
            : 0;
    }
}

/// <summary>A finger has touched the map, and starts to pan once it has moved far enough.</summary>
public sealed class CameraPreDragState : CameraStateBase
{
    private const float c_DragInches = 0.15f;

    private int mLastFrameFingerCount;
    private Vector2 mInitialDragTapLocation_Screen;

    public static CameraPreDragState Create() => ReferencePool.Acquire<CameraPreDragState>();

    public override void OnLateUpdate()
    {
        bool isPinch = mLastFrameFingerCount == 2;
        if (isPinch ? Fingers.FingerCount < 2 : Fingers.InputJustReleased)
        {
            Owner.ChangeState<CameraIdleState>(false);
        }
        else if (!Owner.IsLocked)
        {
            var place = isPinch ? Fingers.TouchCenter : Fingers.MouseFingerPosition;
            if (InputManager.ScreenToInches(Vector2.Distance(place, mInitialDragTapLocation_Screen)) >= c_DragInches)
            {
                // On a slow computer, a large part of a swipe may happen within this frame.
                if (Fingers.FingerCount == mLastFrameFingerCount)
                {
                    Owner.DisplaceCamera(-Movement);
                }

                Owner.CameraFSM!.SetData(FingerCountName, Fingers.FingerCount);
                Owner.ChangeState<CameraDragState>(false);
            }
        }

        base.OnLateUpdate();
    }

    protected override void OnEnter(Fsm<CameraManager> fsm)
    {
        base.OnEnter(fsm);
        mLastFrameFingerCount = fsm.TakeData(FingerCountName, out int count) ? count : 1;
        mInitialDragTapLocation_Screen = fsm.TakeData(TapLocationName, out Vector2 place) ? place : Fingers.MouseFingerPosition;
    }
}

/// <summary>The map follows the fingers.</summary>
public sealed class CameraDragState : CameraStateBase
{
    private const int c_HistoryFrames = 4;

    private readonly Queue<Vector2> m_dragDisplacementHistory = [];
    private int mLastFrameFingerCount;

    public static CameraDragState Create() => ReferencePool.Acquire<CameraDragState>();

    public override void OnLateUpdate()
    {
        int count = Fingers.FingerCount;
        if (count == 3 || mLastFrameFingerCount == 3)
        {
            mLastFrameFingerCount = count;
            if (count == 0)
            {
                Owner.ChangeState<CameraIdleState>(false);
            }
        }
        else if ((mLastFrameFingerCount, count) is (1, 2) or (2, 1))
        {
            // With another number of fingers the map follows another point, so this frame doesn't move it.
            mLastFrameFingerCount = count;
        }
        else
        {
            Follow(Movement);
        }

        base.OnLateUpdate();
    }

    protected override void OnEnter(Fsm<CameraManager> fsm)
    {
        base.OnEnter(fsm);
        m_dragDisplacementHistory.Clear();
        Owner.SetCameraDragState(true);
        mLastFrameFingerCount = fsm.TakeData(FingerCountName, out int count) ? count : 1;
    }

    protected override void OnLeave(Fsm<CameraManager> fsm, bool isShutdown)
    {
        Owner.SetCameraDragState(false);
        base.OnLeave(fsm, isShutdown);
    }

    private void Follow(Vector2 displacement)
    {
        Owner.DisplaceCamera(-displacement);
        m_dragDisplacementHistory.Enqueue(-displacement);
        if (m_dragDisplacementHistory.Count > c_HistoryFrames)
        {
            m_dragDisplacementHistory.Dequeue();
        }

        if (Fingers.InputJustReleased)
        {
            // The last frame isn't counted: the movement of a finger that is leaving is too small.
            int counted = m_dragDisplacementHistory.Count - 1;
            var glide = counted < 1 ? Vector2.Zero : m_dragDisplacementHistory.SkipLast(1).Aggregate(Vector2.Add) / counted / 3;
            Owner.CameraFSM!.SetData(ResidualName, glide);
            Owner.ChangeState<CameraDragResidualState>(false);
        }
    }
}

/// <summary>The map glides on after the fingers have left.</summary>
public sealed class CameraDragResidualState : CameraStateBase
{
    private const float c_MinSpeed = 0.0025f;

    private Timer m_residualDragTime = null!;
    private Vector2 m_DragDisplacementResidual;

    public static CameraDragResidualState Create() => ReferencePool.Acquire<CameraDragResidualState>();

    public override void OnLateUpdate()
    {
        bool isPressed = !Fingers.UGUI_Click && (Fingers.InputJustPressed || Fingers.InputJustHold);
        if (isPressed && (!IsLeftToMover || !GameEntry.GameEntityMoverManager.MainActionResidesInsideSelectionArea()))
        {
            StartPan(Fingers.MouseFingerPosition);
        }
        else
        {
            Glide();
        }

        base.OnLateUpdate();
    }

    protected override void OnEnter(Fsm<CameraManager> fsm)
    {
        base.OnEnter(fsm);
        m_residualDragTime = new Timer(Owner.ResidualDragTime);
        fsm.TakeData(ResidualName, out m_DragDisplacementResidual);
    }

    private void Glide()
    {
        float left = m_residualDragTime.PercentLeft;
        var velocity = m_DragDisplacementResidual * (left * left * left);
        if (m_residualDragTime.Done || velocity.Length() <= c_MinSpeed)
        {
            Owner.ChangeState<CameraIdleState>(false);
            return;
        }

        Owner.DisplaceCamera(velocity);
        m_residualDragTime.Update(Clock.Delta);
    }
}
