namespace Vantry.Game;

/// <summary>An area that reports touches at once, and not only when the finger is lifted.</summary>
public sealed class TouchPad : UINode
{
    // How much further sideways than up or down a drag must go before it scrolls the list.
    private const float c_MinSidewaysRatio = 3;

    private int? m_Finger;

    public TouchPad(string name)
        : base(name) => IsPressTarget = true;

    /// <summary>Raised with the position on the pad.</summary>
    public event Action<Vector2>? Pressed,
        Moved;

    /// <summary>Raised also if the touch was interrupted.</summary>
    public event Action? Released;

    /// <summary>Whether the last touch ended because another window came to the front, and not by the player's will.</summary>
    public bool WasInterrupted { get; private set; }

    /// <summary>Whether sideways drags scroll the list that contains the pad.</summary>
    public bool IsInRow { get; init; }

    protected override bool HandlesClick => true;

    protected override bool HandlesDrag(PointerEvent e)
    {
        var distance = Vector2.Abs(e.Position - e.PressPosition);
        return !IsInRow || distance.X < distance.Y * c_MinSidewaysRatio;
    }

    // If there are two fingers, the newer one counts.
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
            WasInterrupted = Input.Touches.Any(touch => touch.FingerId == e.Finger && touch.Phase == TouchPhase.Canceled);
            Released?.Invoke();
        }
    }

    private Vector2 PlaceOf(PointerEvent e) => ToLocal(Screen.ToUI(e.Position));
}
