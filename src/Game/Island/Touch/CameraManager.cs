namespace Vantry.Game;

/// <summary>
/// The camera of the map. It pans, glides and zooms within the map's bounds, moved by the player's fingers or by the game.
/// </summary>
public sealed class CameraManager : FrameworkComponent
{
    /// <summary>The alpha of the dark veil between a form and the map, of 255.</summary>
    public const int ScreenMaskDefaultAlpha = 143;

    private const float c_Depth = -10;
    private const float c_FirstSize = 10;
    private const float c_MaskSize = 400;
    private const float c_PositionTolerance = 0.01f;
    private const float c_HalfEntityWidth = 0.06f;
    private const float c_ReactionSeconds = 0.4f;

    private CameraStateBase[] m_States = [];
    private float mZoomMin = 10;
    private float mZoomMax = 40;
    private SKRect? mBounds;
    private bool isDoMoving;
    private Owned? m_CameraTweener;
    private BoxCollider? m_MaskCollider;

    /// <summary>How much a pinch or a turn of the wheel zooms. A higher value zooms faster.</summary>
    public float ZoomValue { get; private set; } = 0.12f;

    /// <summary>A dark veil between the map and the interface. It can also catch touches that would reach the map.</summary>
    public SpriteNode? ScreenMask { get; private set; }
    public Camera MainCamera { get; } = Camera.Main;
    public ColorFilter MainCameraPostProcessing { get; } = WorldRenderer.Filter;

    /// <summary>The states of panning with fingers; null while no map is entered.</summary>
    public Fsm<CameraManager>? CameraFSM { get; private set; }
    public bool ProhibitZooming { get; set; }

    /// <summary>Whether the player is kept from moving the camera.</summary>
    public bool IsLocked { get; set; }

    /// <summary>The seconds for which the camera glides on after the fingers have left the screen.</summary>
    public float ResidualDragTime { get; private set; } = 2;
    public float OrthographicSize { get; private set; } = c_FirstSize;
    public bool IsCameraDragging { get; private set; }

    /// <summary>The lower part of the screen, from 0 to 1, that a form hides. There the camera may look beyond its bounds.</summary>
    public float CoveredPart { get; set; }

    /// <summary>Whether the game is moving the camera to a place.</summary>
    public bool IsGliding => isDoMoving;

    public Vector3 Position => MainCamera.Position;
    public Vector2 Position2D => Position.ToVector2();
    public Vector2 Position2D_Min => new(MainCamera.View.Left, MainCamera.View.Top);
    public Vector2 Position2D_Max => new(MainCamera.View.Right, MainCamera.View.Bottom);
    public Vector2 ScreenSizeInWorldCoords => Position2D_Max - Position2D_Min;
    public Vector2 ScreenCenterWorldCoords => (Position2D_Min + Position2D_Max) / 2;

    /// <summary>Whether a touch can only pan, because a tap would be meant for the view of a moment ago.</summary>
    internal bool IgnoresTouch { get; private set; }

    // How far from the middle of the screen an entity can be without being covered by the interface, as a share of the screen's size. The
    // buttons at the sides cover a smaller part of a wide window.
    private static Vector2 Farthest => new(0.5f - 0.14f * InterfaceWidth / Screen.Width, 0.32f);
    private static float InterfaceWidth => Screen.UIScale * Screen.DesignSize.X;

    private static bool IsGuided => MapGuides.Instance.IsScreenGuideEnable;

    public void EnterCamera(float cameraZoomMin, float cameraZoomMax)
    {
        SetScreenMaskColliderStatus(false);
        mZoomMin = cameraZoomMin;
        mZoomMax = cameraZoomMax;
        IsLocked = false;
        ResidualDragTime = 0.5f;
        CreateFSM();
    }

    public void LeaveCamera()
    {
        DestroyFSM();
        mBounds = null;
        CoveredPart = 0;
        MainCamera.LocalPosition = Vector3.Zero;
    }

    public void CreateFSM()
    {
        DestroyFSM();
        m_States = [CameraIdleState.Create(), CameraPreDragState.Create(), CameraDragState.Create(), CameraDragResidualState.Create()];
        CameraFSM = new Fsm<CameraManager>(this, m_States);
        CameraFSM.Start<CameraIdleState>();
    }

    public void DestroyFSM()
    {
        CameraFSM?.Destroy();
        CameraFSM = null;
        Array.ForEach(m_States, static state => state.Release());
        m_States = [];
        IsCameraDragging = false;
    }

    /// <summary>Sets the area that the camera doesn't leave.</summary>
    public void SetBounds(SKRect bounds) => mBounds = bounds;

    public void SetCameraZoomValueLimit(float min, float max)
    {
        mZoomMin = min;
        mZoomMax = max;
    }

    /// <summary>The size nearest to this one that the camera takes on this map.</summary>
    public float ClampZoom(float size) => Math.Clamp(size, mZoomMin, mZoomMax);

    public void InitCamera()
    {
        MainCamera.LocalPosition = new Vector3(0, 0, c_Depth);
        UpdateMainCameraOrthographicSize(c_FirstSize);
    }

    public void SetActiveMainCamera(bool isActive) => MainCamera.ActiveSelf = isActive;

    /// <summary>Centres the camera on a place, or as near to it as the bounds allow.</summary>
    public void SetCamera(Vector2 target) => SetPosition(GetStayInBoundsPos(target));

    public void StayInBounds() => SetCamera(Position2D);

    public void DisplaceCamera(Vector2 moveBy)
    {
        if (!IsGuided)
        {
            SetCamera(Position2D + moveBy);
        }
    }

    public bool IsAt(Vector2 target) => Vector2.Distance(target, Position2D) < c_PositionTolerance;

    /// <summary>Whether a place is on the screen, and not under the buttons at the edges.</summary>
    public bool IsWellInView(Vector2 place)
    {
        var offset = (place - Position2D) / ScreenSizeInWorldCoords;
        var side = new Vector2(MathF.Sign(offset.X) * c_HalfEntityWidth * InterfaceWidth, 0);
        return MathF.Abs(offset.X) <= Farthest.X
            && MathF.Abs(offset.Y) <= Farthest.Y
            && EntityUI.FindButtonEdge(MainCamera.WorldToScreen(place) + side, 0) == null;
    }

    /// <summary>Glides to the middle between two places; if they are too far apart, the first one stays in view.</summary>
    public void ShowBoth(Vector2 spoken, Vector2 other, float time)
    {
        var reach = ScreenSizeInWorldCoords * Farthest;
        SetCameraMove(Vector2.Clamp((spoken + other) / 2, spoken - reach, spoken + reach), time);
    }

    /// <summary>
    /// Glides to a place out of sight that the game wants to show. It does so only while the player rests and nothing else moves the
    /// camera. If the player touches the screen soon afterwards, the camera returns, because the touch was meant for the former view. Only
    /// a later touch of what stands at the new place keeps the camera there. Other later touches have no further effect, because it isn't
    /// clear for which view they were meant.
    /// </summary>
    /// <returns>Whether the place is in sight, or will be.</returns>
    public bool TryShowPlace(Vector2 place, float time)
    {
        bool isInSight = IsWellInView(place);
        bool mayMove = GameEntry.UIPopupMgr.CanInterrupt && !isDoMoving && !IsLocked;
        if (mayMove && !isInSight)
        {
            var before = Position2D;
            PlayCameraZoomAndMoveAnim(place.X, place.Y, MainCamera.OrthographicSize, time);
            Scope.Program.Run(GiveBackAtTouch(before, place, time, m_CameraTweener));
        }

        return isInSight || mayMove;
    }

    private IEnumerator<Wait> GiveBackAtTouch(Vector2 place, Vector2 shown, float time, Owned? glide)
    {
        double start = Clock.Now;
        bool IsOver() => Clock.Now > start + time + c_ReactionSeconds || m_CameraTweener != null && m_CameraTweener != glide;
        yield return Wait.Until(() => Input.IsDown || IsOver());
        if (IsOver())
        {
            yield break;
        }

        StopAnimation();
        var finger = Input.MousePosition;
        bool isMeantForFormerView = Clock.Now < start + c_ReactionSeconds;
        if (
            !isMeantForFormerView
            && GameEntry.InputManager.GetObjectUnderScreenPoint((int)finger.X, (int)finger.Y)?.Node.Position.ToVector2() == shown
        )
        {
            yield break;
        }

        SetCamera(place);
        if (!isMeantForFormerView)
        {
            // The second of two quick taps was meant for the other view, too.
            IgnoresTouch = true;
            double end = Clock.Now + c_ReactionSeconds;
            yield return Wait.Until(() => !Input.IsDown && Clock.Now > end);
            IgnoresTouch = false;
        }
    }

    /// <summary>Centres the camera on a place at once, even while the player pans.</summary>
    public void SetCenterAt(Vector2 target)
    {
        StayInBounds();
        CameraFSM?.SetData("MovePos", target);
        CameraFSM?.SetData("NeedOneFrame", value: true);
        ChangeState<CameraIdleState>(true);
    }

    /// <summary>Glides to a place. Returns false, and does nothing, while another glide is going on.</summary>
    public bool SetCameraMove(Vector2 target, float time, Action? moveComplete = null)
    {
        if (isDoMoving)
        {
            return false;
        }

        StopAnimation();
        isDoMoving = true;
        m_CameraTweener = Scope
            .Program.Tween(() => Position2D, SetPosition, GetStayInBoundsPos(target), time)
            .OnComplete(() =>
            {
                m_CameraTweener = null;
                isDoMoving = false;
                moveComplete?.Invoke();
            });

        return true;
    }

    /// <summary>Zooms without the player. An earlier animation ends, and its <c>onComplete</c> isn't called.</summary>
    public void PlayCameraZoomAnim(float targetZoom, float duration, Action? onComplete = null)
    {
        StopAnimation();
        Animate(MainCamera.OrthographicSize, ClampZoom(targetZoom), duration, UpdateMainCameraOrthographicSize, onComplete);
    }

    /// <param name="covered">The value of <see cref="CoveredPart"/> at the end.</param>
    public void PlayCameraZoomAndMoveAnim(float x, float y, float targetZoom, float duration, Action? onComplete = null, float covered = 0)
    {
        StopAnimation();
        float size = MainCamera.OrthographicSize;
        float newSize = ClampZoom(targetZoom);
        float wasCovered = CoveredPart;
        Vector2 from = Position2D;
        Vector2 to = new(x, y);
        Animate(
            0,
            1,
            duration,
            part =>
            {
                UpdateMainCameraOrthographicSize(float.Lerp(size, newSize, part));
                CoveredPart = float.Lerp(wasCovered, covered, part);
                SetCamera(Vector2.Lerp(from, to, part));
            },
            onComplete
        );
    }

    /// <summary>The camera's size after the pinch or wheel of this frame.</summary>
    public float CalculateOrthoSize() => ClampZoom(MainCamera.OrthographicSize * (1 - 10 * GameEntry.InputManager.ZoomUnits * ZoomValue));

    /// <summary>Sets how many units the camera sees above and below its middle.</summary>
    public void UpdateMainCameraOrthographicSize(float size)
    {
        OrthographicSize = ClampZoom(size);
        MainCamera.OrthographicSize = OrthographicSize;
        GameEntry.Event.Fire(this, MainCameraOrthographicSizeUpdateEventArgs.Create(GetZoomRatio()));
    }

    /// <summary>0 when the camera is nearest, 1 when it is furthest away.</summary>
    public float GetZoomRatio() => (MainCamera.OrthographicSize - mZoomMin) / (mZoomMax - mZoomMin);

    /// <summary>Zooms as the player's fingers ask, and keeps the point between them in its place.</summary>
    public void CheckForZoom()
    {
        var input = GameEntry.InputManager;
        if (ProhibitZooming || input.ZoomUnits == 0 || IsGuided)
        {
            input.ZoomSkipped();
            return;
        }

        input.PreZoom();
        UpdateMainCameraOrthographicSize(CalculateOrthoSize());
        input.PostZoom();
    }

    public void ChangeZoomValue(float value) => ZoomValue = value;

    public float GetZoomValue() => ZoomValue;

    public void ChangeState<T>(bool isForced)
        where T : CameraStateBase
    {
        if (CameraFSM is { CurrentState: CameraStateBase current } fsm && (isForced || current is not T) && fsm.HasState(typeof(T)))
        {
            current.ExternalChangeState<T>(fsm);
        }
    }

    public void ToIdelState() => ChangeState<CameraIdleState>(false);

    /// <summary>Whether a finger has touched the map but hasn't moved far enough to pan.</summary>
    public bool CheckStateIsCameraPreDrag() => CameraFSM?.CurrentState is CameraPreDragState;

    public void SetCameraDragState(bool isDragging) => IsCameraDragging = isDragging;

    public void SetCameraIsLock(bool isLocked) => IsLocked = isLocked;

    /// <summary>Runs each frame, after the fingers were read and have moved entities.</summary>
    public void LateUpdate_Custom()
    {
        if (GameEntry.InputManager.FingerCount == 0 && (IsCameraDragging || CheckStateIsCameraPreDrag()))
        {
            // The last finger has left unnoticed: outside the screen, after the first one, or while the map didn't listen.
            ChangeState<CameraIdleState>(false);
        }

        if (GameEntry.GameEntityMoverManager.MainActionSelectionArea())
        {
            (CameraFSM?.CurrentState as CameraStateBase)?.OnLateUpdate();
        }
        else if (IsCameraDragging && GameEntry.InputManager.InputJustReleased)
        {
            ChangeState<CameraIdleState>(false);
        }
    }

    public float ScreenLengthToWorldLength(float pixels) => pixels / MainCamera.PixelsPerUnit;

    public void SetScreenMaskStatus(bool isShown)
    {
        GetMask().ActiveSelf = isShown;
        if (isShown)
        {
            SetScreenMaskImg(Sprites.Bake("ScreenMask", new SKRect(-4, -4, 4, 4), static canvas => canvas.Clear(SKColors.White)));
        }
    }

    public void SetScreenMaskAlpha(int alpha) => GetMask().Color = GetMask().Color.WithAlpha((byte)alpha);

    public bool GetScreenMaskStatus() => ScreenMask is { ActiveSelf: true };

    /// <summary>Sets the picture of the veil, unless it has one.</summary>
    public void SetScreenMaskImg(Sprite sprite)
    {
        var mask = GetMask();
        if (mask.Sprite == null)
        {
            mask.Sprite = sprite;
            mask.LocalScale = new Vector3(c_MaskSize / mask.LocalBounds.Width, c_MaskSize / mask.LocalBounds.Height, 1);
        }
    }

    /// <summary>Sets whether the veil catches touches that would reach the map.</summary>
    public void SetScreenMaskColliderStatus(bool isEnabled)
    {
        if (isEnabled || m_MaskCollider != null)
        {
            GetMask();
            m_MaskCollider!.IsEnabled = isEnabled;
        }
    }

    private void SetPosition(Vector2 position) => MainCamera.LocalPosition = new Vector3(position, c_Depth);

    // Moves a target back into the bounds. A map smaller than the view is centred. Without bounds the camera stays where it is.
    private Vector2 GetStayInBoundsPos(Vector2 target)
    {
        if (mBounds is not { } bounds)
        {
            return Position2D;
        }

        var displacement = target - Position2D;
        var min = Position2D_Min + displacement;
        var max = Position2D_Max + displacement;
        return target
            + new Vector2(
                Shift(min.X, max.X, bounds.Left, bounds.Right),
                Shift(min.Y + CoveredPart * (max.Y - min.Y), max.Y, bounds.Top, bounds.Bottom)
            );

        static float Shift(float from, float to, float lowest, float highest)
        {
            if (to - from > highest - lowest)
            {
                return (lowest + highest - from - to) / 2;
            }

            if (from < lowest)
            {
                return lowest - from;
            }

            return to > highest ? highest - to : 0;
        }
    }

    private void StopAnimation()
    {
        m_CameraTweener?.End();
        m_CameraTweener = null;
        isDoMoving = false;
        Motions.EndAll(MainCamera);
    }

    private void Animate(float from, float to, float seconds, Action<float> step, Action? onComplete) =>
        m_CameraTweener = Scope
            .Program.Tween(from, to, seconds, step)
            .OnComplete(() =>
            {
                m_CameraTweener = null;
                onComplete?.Invoke();
            });

    private SpriteNode GetMask()
    {
        if (ScreenMask is not { IsDestroyed: false })
        {
            ScreenMask = MainCamera.Add(
                new SpriteNode(null, "ScreenMask")
                {
                    // Entities that are lifted to the top of the map are drawn over the veil.
                    Layer = SortingLayers.Default,
                    Order = -1,
                    Color = SKColors.Black.WithAlpha(ScreenMaskDefaultAlpha),
                    LocalPosition = new Vector3(0, 0, 1),
                    ActiveSelf = false,
                }
            );

            m_MaskCollider = ScreenMask.Attach(new BoxCollider { Size = new Vector2(c_MaskSize), IsEnabled = false });
        }

        return ScreenMask;
    }
}
