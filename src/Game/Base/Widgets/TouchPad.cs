namespace Vantry.Game;

/// <summary>A place that hears of a finger at once, not only when it lets go.</summary>
public sealed class TouchPad : UINode
{
    // Whoever aims at something far to the side still means that, not the list.
    private const float c_Sideways = 3;

    private int? m_Finger;

    public TouchPad(string name) : base(name) => IsTarget = true;

    /// <summary>At a point of the pad's own space.</summary>
    public event Action<Vector2>? Pressed, Moved;

    /// <summary>Also when the finger was lost.</summary>
    public event Action? Released;

    /// <summary>Leaves sideways drags to the list that it lies in.</summary>
    public bool IsInRow { get; init; }

    protected override bool HandlesClick => true;

    protected override bool HandlesDrag(PointerEvent e)
    {
        var way = Vector2.Abs(e.Position - e.PressPosition);
        return !IsInRow || way.X < way.Y * c_Sideways;
    }

    // A newer finger takes over from the one before.
    protected override void OnPress(PointerEvent e)
    {
        m_Finger = e.Finger;
        Pressed?.Invoke(PlaceOf(e));
    }

    protected override void OnDrag(PointerEvent e)
    {
        if (m_Finger == e.Finger)
        {
            Moved?.Invoke(PlaceOf(e));
        }
    }

    protected override void OnRelease(PointerEvent e)
    {
        if (m_Finger == e.Finger)
        {
            m_Finger = null;
            Released?.Invoke();
        }
    }

    private Vector2 PlaceOf(PointerEvent e) => ToLocal(Screen.ToUI(e.Position));
}
