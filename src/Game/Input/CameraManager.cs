namespace Vantry.Game;

/// <summary>The view of the map: it pans, glides and zooms within the map's bounds, by the player's fingers or by itself.</summary>
public sealed class CameraManager : FrameworkComponent
{
    private const float c_DragInches = 0.15f, c_ResidualDragTime = 0.5f;

    private enum Gesture
    {
        Idle,
        PreDrag,
        Drag,
        Residual
    }

    private readonly Queue<Vector2> m_History = [];
    private float m_ZoomMin = 10, m_ZoomMax = 40, m_Glide;
    private SKRect m_Bounds;
    private Gesture m_Gesture;
    private Vector2 m_PressedAt, m_Grabbed, m_GlideOffset;
    private int m_Fingers;
    private Owned? m_Animation;

    /// <summary>The player can't move the view.</summary>
    public bool IsLocked { get; set; }
    public bool ProhibitZooming { get; set; }

    /// <summary>How much a pinch or a turn of the wheel zooms.</summary>
    public float ZoomValue { get; set; } = 0.12f;
    public bool IsCameraDragging => m_Gesture == Gesture.Drag;

    /// <summary>A finger may be about to move the map.</summary>
    public bool CheckStateIsCameraPreDrag => m_Gesture == Gesture.PreDrag;

    public Vector2 Position => new(Camera.Main.Position.X, Camera.Main.Position.Y);

    /// <summary>0 nearest, 1 furthest.</summary>
    public float GetZoomRatio() => (Camera.Main.OrthographicSize - m_ZoomMin) / (m_ZoomMax - m_ZoomMin);

    /// <summary>What is to be read on the map grows with the part of it that is seen, though not as fast.</summary>
    public static float ReadableScale => (Camera.Main.OrthographicSize + 14) / 45;

    public void SetBounds(SKRect bounds) => m_Bounds = bounds;

    public void EnterCamera(float zoomMin, float zoomMax)
    {
        (m_ZoomMin, m_ZoomMax, IsLocked, m_Gesture) = (zoomMin, zoomMax, false, Gesture.Idle);
    }

    public void LeaveCamera()
    {
        m_Animation?.End();
        (m_Bounds, m_Gesture) = (default, Gesture.Idle);
        Place(Vector2.Zero);
    }

    public void SetCamera(Vector2 target)
    {
        Place(target);
        StayInBounds();
    }

    public void UpdateMainCameraOrthographicSize(float size)
    {
        size = Math.Clamp(size, m_ZoomMin, m_ZoomMax);
        if (Camera.Main.OrthographicSize != size)
        {
            Camera.Main.OrthographicSize = size;
            GameEntry.Event.Fire(this, MainCameraOrthographicSizeUpdateEventArgs.Create(GetZoomRatio()));
        }
        StayInBounds();
    }

    /// <summary>Glides to a place. A later one takes over.</summary>
    public void SetCameraMove(Vector2 target, float time, Action? moveComplete = null)
    {
        m_Animation?.End();
        m_Animation = Scope.Program.Tween(() => Position, SetCamera, target, time).OnComplete(() => moveComplete?.Invoke());
    }

    public void PlayCameraZoomAnim(float targetZoom, float duration, Action? onComplete = null)
    {
        m_Animation?.End();
        m_Animation = Scope.Program.Tween(Camera.Main.OrthographicSize, targetZoom, duration, UpdateMainCameraOrthographicSize).OnComplete(() => onComplete?.Invoke());
    }

    internal void Advance(float seconds)
    {
        var input = GameEntry.InputManager;
        Zoom(input);
        switch (m_Gesture)
        {
            case Gesture.Idle or Gesture.Residual when StartsPan(input):
                (m_Gesture, m_PressedAt, m_Fingers) = (Gesture.PreDrag, input.Position, input.FingerCount);
                break;
            case Gesture.Idle:
                ScrollAtEdges(input, seconds);
                break;
            case Gesture.PreDrag:
                PreDrag(input);
                break;
            case Gesture.Drag:
                Drag(input);
                break;
            case Gesture.Residual:
                Glide(seconds);
                break;
        }
        StayInBounds();
    }

    // Whatever can be dragged itself is left to the mover. A finger that stays down after a pinch goes on with the map.
    private static bool StartsPan(InputManager input) =>
        !input.UGUI_Click && (input.FingerCount == 2 || input.IsDown && !GameEntry.GameEntityMoverManager.IsDraggingObject
            && GameEntry.GameEntityMoverManager.ActiveObject is not { IsInADraggableState: true });

    private void PreDrag(InputManager input)
    {
        if (!input.IsDown || m_Fingers == 2 && input.FingerCount < 2)
        {
            m_Gesture = Gesture.Idle;
        }
        else if (!IsLocked && InputManager.ScreenToInches(Vector2.Distance(input.Position, m_PressedAt)) >= c_DragInches)
        {
            m_Animation?.End();
            (m_Gesture, m_Grabbed, m_Fingers) = (Gesture.Drag, input.WorldPosition, input.FingerCount);
            m_History.Clear();
        }
    }

    // What the fingers grabbed stays under them.
    private void Drag(InputManager input)
    {
        if (!input.IsDown || input.InputJustReleased)
        {
            m_GlideOffset = m_History.Count > 1 ? m_History.SkipLast(1).Aggregate(Vector2.Add) / (m_History.Count - 1) / 3 : Vector2.Zero;
            (m_Gesture, m_Glide) = (Gesture.Residual, c_ResidualDragTime);
            return;
        }
        if (input.FingerCount != m_Fingers)
        {
            (m_Grabbed, m_Fingers) = (input.WorldPosition, input.FingerCount);
            return;
        }
        var offset = m_Grabbed - input.WorldPosition;
        Place(Position + offset);
        m_History.Enqueue(offset);
        if (m_History.Count > 4)
        {
            m_History.Dequeue();
        }
    }

    private void Glide(float seconds)
    {
        m_Glide -= seconds;
        float left = m_Glide / c_ResidualDragTime;
        var offset = m_GlideOffset * (left * left * left);
        if (m_Glide <= 0 || offset.Length() <= 0.0025f)
        {
            m_Gesture = Gesture.Idle;
            return;
        }
        // Per frame at 60 frames a second.
        Place(Position + offset * seconds * 60);
    }

    // While something is dragged near an edge of the screen, the map comes towards it.
    private void ScrollAtEdges(InputManager input, float seconds)
    {
        if (!GameEntry.GameEntityMoverManager.IsDraggingObject || IsLocked)
        {
            return;
        }
        var way = new Vector2(Edge(input.Position.X / Screen.Width), Edge(input.Position.Y / Screen.Height));
        Place(Position + way * (seconds * 0.367f * Screen.Width / Camera.Main.PixelsPerUnit));

        static float Edge(float part) => part < 0.075f ? -1 : part > 0.925f ? 1 : 0;
    }

    private void Zoom(InputManager input)
    {
        if (ProhibitZooming || input.ZoomUnits == 0)
        {
            return;
        }
        var under = input.WorldPosition;
        UpdateMainCameraOrthographicSize(Camera.Main.OrthographicSize * (1 - 10 * input.ZoomUnits * ZoomValue));
        Place(Position + under - input.WorldPosition);
    }

    private void StayInBounds()
    {
        if (m_Bounds.IsEmpty)
        {
            return;
        }
        var view = Camera.Main.View;
        Place(Position + new Vector2(Shift(view.Left, view.Right, m_Bounds.Left, m_Bounds.Right), Shift(view.Top, view.Bottom, m_Bounds.Top, m_Bounds.Bottom)));

        // A view larger than the map stands in its middle.
        static float Shift(float from, float to, float min, float max) =>
            to - from > max - min ? (min + max - from - to) / 2 : from < min ? min - from : to > max ? max - to : 0;
    }

    private static void Place(Vector2 position) => Camera.Main.LocalPosition = new Vector3(position, -10);
}
