namespace Vantry.Game;

/// <summary>The fingers on the map: read once a frame, after everything else has moved.</summary>
public sealed class InputManager : FrameworkComponent
{
    private SpecialEffectForm? m_SpecialEffectForm;
    private bool m_IsEntered, m_IsUnderCursorKnown, m_WasPinching;
    private EntityInteractive? m_ObjectUnderCursor;
    private float m_LastSeparation;

    public override FrameStep Step => FrameStep.Late;

    /// <summary>Things may be taken; otherwise only the map moves.</summary>
    public bool AllowEntityDrag { get; set; }

    /// <summary>The story has the map to itself.</summary>
    public bool PlotStoryInputLock { get; set; }

    /// <summary>The press began on the interface.</summary>
    public bool UGUI_Click { get; private set; }

    public int FingerCount { get; private set; }
    public bool InputJustPressed { get; private set; }
    public bool InputJustReleased { get; private set; }
    public bool IsDown { get; private set; }

    /// <summary>Two fingers now and in the last frame.</summary>
    public bool IsPinching { get; private set; }

    /// <summary>The first finger, or between two.</summary>
    public Vector2 Position { get; private set; }

    /// <summary>Positive brings the map nearer.</summary>
    public float ZoomUnits { get; private set; }

    public Vector2 WorldPosition => Camera.Main.ScreenToWorld(Position);

    /// <summary>What a press reaches: the thing itself, or what stands on the tile there.</summary>
    public EntityInteractive? ObjectUnderCursor
    {
        get
        {
            if (!m_IsUnderCursorKnown)
            {
                m_IsUnderCursorKnown = true;
                m_ObjectUnderCursor = Find(WorldPosition);
            }
            return m_ObjectUnderCursor;
        }
    }

    public void SetInputSpecialEffectForm(SpecialEffectForm? form) => m_SpecialEffectForm = form;

    public static float ScreenToInches(float pixels) => pixels / Screen.Dpi;

    public void EnterInput() => m_IsEntered = AllowEntityDrag = true;
    public void LeaveInput() => m_IsEntered = AllowEntityDrag = UGUI_Click = false;

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (!m_IsEntered || PlotStoryInputLock)
        {
            return;
        }
        m_IsUnderCursorKnown = false;
        Read();
        if (AllowEntityDrag && !MapMgr.Instance.IsOutOfDate)
        {
            GameEntry.GameEntityMoverManager.Advance(elapseSeconds);
        }
        GameEntry.CameraManager.Advance(elapseSeconds);
    }

    private static EntityInteractive? Find(Vector2 world)
    {
        if (Collider.At(world) is { } collider)
        {
            return collider.Node.GetAbove<EntityInteractive>();
        }
        var (x, y) = GameUtility.GetCoordByTilePos(world);
        return TileMgr.Instance.GetTile(x, y)?.Entity?.GetInteractiveComponent();
    }

    private void Read()
    {
        var touches = Input.Touches;
        for (int i = 0; i < touches.Count; i++)
        {
            if (touches[i].Phase == TouchPhase.Began)
            {
                m_SpecialEffectForm?.ShowClickEff(touches[i].Position);
            }
        }
        FingerCount = touches.Count;
        (InputJustPressed, InputJustReleased) = (Input.WentDown, Input.WentUp);
        // The other finger may stay when the first one leaves.
        IsDown = FingerCount > 0 && touches[0].Phase is not (TouchPhase.Ended or TouchPhase.Canceled);
        bool isPinch = FingerCount == 2;
        Position = isPinch ? (touches[0].Position + touches[1].Position) / 2 : FingerCount > 0 ? touches[0].Position : Input.MousePosition;
        float separation = isPinch ? Vector2.Distance(touches[0].Position, touches[1].Position) : 0;
        IsPinching = isPinch && m_WasPinching;
        ZoomUnits = IsPinching ? (separation - m_LastSeparation) / ((Screen.Width + Screen.Height) * 0.5f) * 2.5f : Input.MouseWheel;
        (m_WasPinching, m_LastSeparation) = (isPinch, separation);
        if (InputJustPressed)
        {
            UGUI_Click = Framework.Get<Pointers>().Pick(Position) != null;
        }
        // The wheel belongs to a list that the pointer is over.
        else if (Input.MouseWheel != 0 && Framework.Get<Pointers>().Pick(Position) != null)
        {
            ZoomUnits = 0;
        }
    }
}
