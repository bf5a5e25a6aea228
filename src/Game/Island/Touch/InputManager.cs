namespace Vantry.Game;

/// <summary>Reads the player's fingers on the map once a frame, after everything else has moved.</summary>
public sealed class InputManager : FrameworkComponent
{
    private const float c_PinchFactor = 2.5f;

    private bool mOnceTouchEnd = true;
    private bool mObjectUnderCursorSet;
    private bool mTileObjUnderCursorSet;
    private bool mIsZoomTouchCurrentFrame;
    private bool mIsZoomTouchPrevFrame;
    private Touch mTouch0;
    private Touch mTouch1;
    private EntityInteractive? mObjectUnderCursor;
    private EntityInteractive? mTileObjUnderCursor;
    private float mCurrentZoomMouseScrollWheelAxisValue;
    private float mCurrentZoomFingerSeparation;
    private float mPrevZoomFingerSeparation;
    private float mTouchZoomChangeValue;
    private Vector3 mZoomFingerCenterWorldPreZoom;
    private Vector3 mPanDisplacementFromZooming;
    private Vector3 mLastMouseFingerPositionWorldSpace;
    private SpecialEffectForm? m_SpecialEffectForm;
    private MapType m_CurrMapType;
    private Board? m_Board;

    public override FrameStep Step => FrameStep.Late;

    /// <summary>Whether entities can be touched; otherwise the player can only move the map.</summary>
    public bool AllowEntityDrag { get; set; }

    /// <summary>Whether a story scene keeps the player from touching the map.</summary>
    public bool PlotStoryInputLock { get; set; }

    /// <summary>Whether only tiles and what stands on them can be touched, and no other colliders.</summary>
    public bool IsProhibitRaycast { get; set; }

    /// <summary>Whether guides are told what the player does.</summary>
    public bool GuideUpdatesAction { get; set; }

    /// <summary>Whether the press began on the interface, and not on the map.</summary>
    public bool UGUI_Click { get; set; }

    /// <summary>When the player last touched the map, by <see cref="Clock.Now"/>.</summary>
    public double LastTouchedAt { get; private set; } = double.NegativeInfinity;

    public int FingerCount { get; private set; }
    public bool InputJustPressed { get; private set; }
    public bool InputJustReleased { get; private set; }

    /// <summary>
    /// Whether the system took the finger away, for instance because another window opened. Nothing was released by the player then.
    /// </summary>
    internal bool IsCanceled => FingerCount > 0 && mTouch0.Phase == TouchPhase.Canceled;

    /// <summary>Whether the first finger has moved in this frame.</summary>
    public bool InputJustHold { get; private set; }
    public bool IsDown { get; private set; }

    /// <summary>Whether two fingers are on the screen, in this frame and the last.</summary>
    public bool ZoomTouch_IsZooming => mIsZoomTouchCurrentFrame && mIsZoomTouchPrevFrame;

    public Vector2 Touch0Position => mTouch0.Position;
    public Vector2 Touch1Position => mTouch1.Position;

    /// <summary>The point between the two fingers of a pinch.</summary>
    public Vector2 TouchCenter { get; private set; }

    /// <summary>The position of the first finger, or of the mouse. What is held stays in the window when the mouse leaves it.</summary>
    public Vector2 MouseFingerPosition =>
        FingerCount > 0
            ? Vector2.Clamp(mTouch0.Position, Vector2.One, new Vector2(Screen.Width - 1, Screen.Height - 1))
            : Input.MousePosition;
    public int MouseFingerX => (int)MouseFingerPosition.X;
    public int MouseFingerY => (int)MouseFingerPosition.Y;
    public float MouseFingerXPercent => MouseFingerX / (float)Screen.Width;
    public float MouseFingerYPercent => MouseFingerY / (float)Screen.Height;
    public Vector3 MouseFingerPositionWorldSpace => ToWorld(MouseFingerX, MouseFingerY);
    public Vector3 MouseFingerCenterPositionWorldSpace => ToWorld((int)TouchCenter.X, (int)TouchCenter.Y);

    /// <summary>How far the map was dragged in this frame. During a pinch the map stays under the fingers.</summary>
    public Vector3 MouseFingerFrameDisplacementWorldSpace => DisplacementTo(MouseFingerPositionWorldSpace);
    public Vector3 MouseFingerCenterFrameDisplacementWorldSpace => DisplacementTo(MouseFingerCenterPositionWorldSpace);

    public float TouchZoomChange => ZoomTouch_IsZooming ? mTouchZoomChangeValue : 0;

    /// <summary>How much the player zooms in this frame; positive to come nearer.</summary>
    public float ZoomUnits =>
        ZoomTouch_IsZooming
            ? mTouchZoomChangeValue / ((Screen.Width + Screen.Height) * 0.5f) * c_PinchFactor
            : mCurrentZoomMouseScrollWheelAxisValue;

    /// <summary>The tiles of the present map.</summary>
    public Board Board => m_Board ?? TileMgr.Instance;

    /// <summary>The entity under the finger, found by its collider or by the tile there.</summary>
    public EntityInteractive? ObjectUnderCursor
    {
        get
        {
            if (!mObjectUnderCursorSet)
            {
                mObjectUnderCursor = !IsProhibitRaycast
                    ? GetObjectUnderScreenPoint(MouseFingerX, MouseFingerY)
                    : Collider.At(Camera.Main.ScreenToWorld(MouseFingerPosition), areWidgets: true)?.Node.GetInParent<EntityInteractive>()
                        ?? Picking.FindFurniture(Camera.Main.ScreenToWorld(MouseFingerPosition));
                mObjectUnderCursorSet = true;
            }

            return mObjectUnderCursor;
        }
    }

    public EntityInteractive? TileObjUnderCursor
    {
        get
        {
            if (!mTileObjUnderCursorSet)
            {
                mTileObjUnderCursor = GetTileObjUnderScreenPoint(MouseFingerX, MouseFingerY);
                mTileObjUnderCursorSet = true;
            }

            return mTileObjUnderCursor;
        }
    }

    public static float ScreenToInches(float pixels) => pixels / Screen.Dpi;

    /// <param name="mapType">The map that is entered.</param>
    /// <param name="board">The tiles of the map; null for those of the merge map or the home.</param>
    public void EnterInput(MapType mapType, Board? board = null)
    {
        m_CurrMapType = mapType;
        m_Board = board;
        AllowEntityDrag = true;
        IsProhibitRaycast = false;
    }

    public void LeaveInput()
    {
        m_CurrMapType = 0;
        m_Board = null;
        AllowEntityDrag = false;
        UGUI_Click = false;
    }

    public void SwichAllowEntityDrag(bool isAllowed) => AllowEntityDrag = isAllowed;

    public void SetInputSpecialEffectForm(SpecialEffectForm? form) => m_SpecialEffectForm = form;

    public void SetIsProhibitRaycast(bool isProhibited) => IsProhibitRaycast = isProhibited;

    public EntityInteractive? GetObjectUnderScreenPoint(int x, int y)
    {
        var world = Camera.Main.ScreenToWorld(new Vector2(x, y));
        var guide = MapGuides.Instance;
        var collider = Collider.At(world);
        var found = collider?.Node.GetInParent<EntityInteractive>();

        // What is painted before a figure is taken, not the face behind it. A lesson's finger means the figure.
        if (
            found is ElfEntityInteractive or PlayerRoleEntityInterative or NPCRoleEntityInterative
            && !guide.IsScreenGuideFingerEnable
            && Picking.FindBefore(found.Node, world) is { } before
        )
        {
            return before;
        }

        // Elves at work often stand before items, so items are looked for first.
        if (collider != null && (found is not ElfEntityInteractive { IsAtWork: true } || guide.IsScreenGuideFingerEnable))
        {
            Log.Info("Object clicked: " + collider.Node.Name);
            return found == null || !guide.IsScreenGuideFingerEnable || guide.CheckGuideSelectEntityInteractive(found) ? found : null;
        }

        var elf = GameEntry.Entity.All.OfType<ElfEntity>().FirstOrDefault(elf => elf.IsAt(world));
        if (!guide.IsScreenGuideFingerEnable)
        {
            return Picking.Find(world, elf);
        }

        if (elf != null && guide.CheckGuideSelectEntityInteractive(elf.InteractiveComponent))
        {
            return elf.InteractiveComponent;
        }

        var (tileX, tileY) = GameUtility.GetCoordByTilePos(world);

        // The guide's hand points at a tile. It means the elf that stands there, unless that one has begun to work.
        if (!guide.CheckGuideInputSelect(tileX, tileY))
        {
            return null;
        }

        var guideElf = GameEntry.Entity.All.OfType<ElfEntity>().FirstOrDefault(elf => !elf.IsWorking && guide.GuideElfCheckSelected(elf));
        return guideElf?.InteractiveComponent ?? Picking.OnTile(tileX, tileY);
    }

    public EntityInteractive? GetTileObjUnderScreenPoint(int x, int y)
    {
        var (tileX, tileY) = GameUtility.GetCoordByTilePos(Camera.Main.ScreenToWorld(new Vector2(x, y)));
        return Picking.OnTile(tileX, tileY);
    }

    /// <summary>Call it before the camera zooms.</summary>
    public void PreZoom()
    {
        if (mIsZoomTouchCurrentFrame)
        {
            mZoomFingerCenterWorldPreZoom = MouseFingerCenterPositionWorldSpace;
        }
    }

    /// <summary>Call it after the camera has zoomed. It measures how far the map has moved under the fingers.</summary>
    public void PostZoom()
    {
        if (mIsZoomTouchCurrentFrame)
        {
            mPanDisplacementFromZooming = MouseFingerCenterPositionWorldSpace - mZoomFingerCenterWorldPreZoom;
        }
    }

    public void ZoomSkipped() => mPanDisplacementFromZooming = Vector3.Zero;

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (m_CurrMapType == 0 || PlotStoryInputLock)
        {
            return;
        }

        ReadTouches();
        if (AllowEntityDrag && !MapMgr.Instance.IsOutOfDate)
        {
            GameEntry.GameEntityMoverManager.OnLateUpdate();
        }

        if (GuideUpdatesAction && !MapGuides.Instance.IsGuideRunning)
        {
            MapGuides.Instance.Update();
        }

        GameEntry.CameraManager.LateUpdate_Custom();
        FinalUpdate();
    }

    private static Vector3 ToWorld(int x, int y) =>
        Camera.Main.ScreenToWorld(new Vector2(Math.Clamp(x, 1, Screen.Width - 1), Math.Clamp(y, 1, Screen.Height - 1))).ToVector3();

    private Vector3 DisplacementTo(Vector3 world) =>
        world + (ZoomTouch_IsZooming ? mPanDisplacementFromZooming : Vector3.Zero) - mLastMouseFingerPositionWorldSpace;

    private void ReadTouches()
    {
        var touches = Input.Touches;
        FingerCount = touches.Count;
        mCurrentZoomMouseScrollWheelAxisValue = Input.MouseWheel;
        InputJustPressed = Input.WasPressedThisFrame;
        InputJustReleased = Input.WasReleasedThisFrame;
        IsDown = false;
        if (FingerCount > 0)
        {
            mTouch0 = touches[0];
            InputJustHold = mTouch0.Phase == TouchPhase.Moved;

            // The second finger may still be down when the first one leaves.
            IsDown = mTouch0.Phase is not (TouchPhase.Ended or TouchPhase.Canceled);
        }

        ReadPinch(touches);
        var touched = InputJustPressed || Input.MouseWheel != 0 ? Framework.Get<Pointers>().Pick(MouseFingerPosition) : null;
        if (InputJustPressed)
        {
            UGUI_Click = touched != null || GameEntry.UIPopupMgr.IsOpening;
            LastTouchedAt = UGUI_Click ? LastTouchedAt : Clock.Now;
        }
        else if (
            GameEntry.UIPopupMgr.IsOpening
            || touched != null
                && (Pointers.WheelHandlerOf(touched) != null || touched.GetInParent<UIForm>()?.UIGroup.Name != nameof(UIGroupId.Main))
        )
        {
            // The wheel scrolls the list under the pointer. It zooms over the buttons around the map, but not behind a form.
            mCurrentZoomMouseScrollWheelAxisValue = 0;
        }

        // Guides wait until the player has done nothing for a while. The press counts at once, because the quickest finger is up again in
        // the next frame.
        if ((InputJustPressed || !mOnceTouchEnd) && GuideUpdatesAction)
        {
            MapGuides.Instance.RestInterval();
        }

        mOnceTouchEnd = mOnceTouchEnd ? !InputJustPressed : InputJustReleased;
        foreach (var touch in touches)
        {
            if (touch.Phase == TouchPhase.Began)
            {
                m_SpecialEffectForm?.ShowClickEff(touch.Position);
            }
        }
    }

    private void ReadPinch(IReadOnlyList<Touch> touches)
    {
        mIsZoomTouchCurrentFrame = FingerCount == 2;
        if (FingerCount < 2)
        {
            return;
        }

        mTouch1 = touches[1];
        mCurrentZoomFingerSeparation = Vector2.Distance(mTouch0.Position, mTouch1.Position);
        if (mIsZoomTouchCurrentFrame)
        {
            TouchCenter = (mTouch0.Position + mTouch1.Position) * 0.5f;
            if (mIsZoomTouchPrevFrame)
            {
                mTouchZoomChangeValue = mCurrentZoomFingerSeparation - mPrevZoomFingerSeparation;
            }
        }
    }

    private void FinalUpdate()
    {
        InputJustHold = false;
        mCurrentZoomMouseScrollWheelAxisValue = 0;

        // Searched again in the next frame, because the entity under the finger may be gone by then.
        mObjectUnderCursorSet = false;
        mTileObjUnderCursorSet = false;
        mObjectUnderCursor = null;
        mTileObjUnderCursor = null;
        if (UGUI_Click)
        {
            return;
        }

        mLastMouseFingerPositionWorldSpace = FingerCount == 2 ? MouseFingerCenterPositionWorldSpace : MouseFingerPositionWorldSpace;
        mIsZoomTouchPrevFrame = mIsZoomTouchCurrentFrame;
        mPrevZoomFingerSeparation = mCurrentZoomFingerSeparation;
    }
}
