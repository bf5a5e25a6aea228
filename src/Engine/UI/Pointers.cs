using System.Numerics;

namespace Vantry.Engine;

/// <summary>Passes the player's presses, clicks, drags and turns of the wheel to the topmost node that handles them.</summary>
public sealed class Pointers : FrameworkComponent
{
    /// <summary>The distance in inches by which a finger moves before its press becomes a drag.</summary>
    public const float DragThreshold = 0.1f;

    // How long, and how near to a click, the next one still belongs to a double click; and how long nobody can have seen what has come up.
    private const float c_DoubleClickSeconds = 0.4f;
    private const float c_DoubleClickDistance = 40;
    private const float c_ReactionSeconds = 0.2f;

    // Nobody hits the same point twice. What lies this near to a tap may be hit by the next one.
    private const float c_AimTolerance = 20;
    private static readonly Vector2[] s_Around =
    [
        new(0, c_AimTolerance),
        new(0, -c_AimTolerance),
        new(c_AimTolerance, 0),
        new(-c_AimTolerance, 0),
    ];

    // Takes second clicks that were meant for something else.
    private readonly UINode m_ClickSink = new("SecondClick");
    private readonly Dictionary<int, PointerEvent> m_Fingers = [];
    private readonly List<UINode> m_Found = [];
    private readonly PriceGuard m_Prices = new();
    private UINode? m_Hovered;
    private double m_ClickedAt = double.MinValue;
    private string? m_Clicked;

    /// <summary>Where the player has clicked last, in the units of the UI.</summary>
    public Vector2 LastClickPosition { get; private set; }

    /// <summary>Whether the player has clicked or pressed a key just now.</summary>
    public bool HasJustClicked => Clock.RealNow - m_ClickedAt < c_DoubleClickSeconds;

    /// <summary>Whether a press hasn't become a click yet, or something else.</summary>
    internal bool IsAnyFingerDown => m_Fingers.Count > 0;

    public override FrameStep Step => FrameStep.Arrivals;

    /// <summary>The node that gets the keyboard's input.</summary>
    public static UINode? Focused { get; set; }

    /// <summary>
    /// The topmost node that takes a press at a point of the screen. If it is null, the map gets the press. The second click of a double click reaches only
    /// what has taken the first, and not what came up or to light there since; nor a button for which both are one. What costs something may still be asleep.
    /// </summary>
    public UINode? Pick(Vector2 screen)
    {
        var top = TopNodeAt(screen);
        var place = Screen.ToUI(screen);
        var handler = ClickHandlerOf(top);
        bool isSecond =
            HasJustClicked
            && Vector2.Distance(place, LastClickPosition) < c_DoubleClickDistance
            && (handler is Button { IgnoresDoubleClick: true } || NameOf(handler) != m_Clicked);
        return isSecond || m_Prices.IsAsleep(handler, place) ? m_ClickSink : top;
    }

    /// <summary>Whether a press there would be such a second click, or come too early, and reach nothing.</summary>
    public bool IsSecondClick(Vector2 screen) => Pick(screen) == m_ClickSink;

    /// <summary>What lies there, for whoever doesn't ask about a click. If it is null, there is the map.</summary>
    public UINode? TopNodeAt(Vector2 screen)
    {
        m_Found.Clear();
        Roots.UI.Pick(Screen.ToUI(screen), m_Found);
        return m_Found.Count > 0 ? m_Found[^1] : null;
    }

    /// <summary>Whether what comes or goes now probably does so by the player's last click or key. If it took its time, it also takes longer until the next one reaches it.</summary>
    public bool TryExtendClick()
    {
        bool isIt = HasJustClicked;
        m_ClickedAt = isIt ? Math.Max(m_ClickedAt, Clock.RealNow + c_ReactionSeconds - c_DoubleClickSeconds) : m_ClickedAt;
        return isIt;
    }

    /// <summary>The list that the wheel scrolls while the pointer is on a node; null if there is none.</summary>
    public static UINode? WheelHandlerOf(UINode? node)
    {
        while (node is { HandlesWheel: false })
        {
            node = node.Parent as UINode;
        }

        return node;
    }

    /// <summary>All nodes under a point of the screen that take presses, the topmost first.</summary>
    public List<UINode> PickAll(Vector2 screen)
    {
        var found = new List<UINode>();
        Roots.UI.Pick(Screen.ToUI(screen), found);
        found.Reverse();
        return found;
    }

    /// <summary>The nearest node, from this one upwards, that handles clicks.</summary>
    public static UINode? ClickHandlerOf(UINode? node)
    {
        while (node is { HandlesClick: false })
        {
            node = node.Parent as UINode;
        }

        return node;
    }

    /// <summary>Clicks a node as a finger would.</summary>
    public static void Click(UINode node)
    {
        var place = Screen.FromUI(node.ToWorld(Vector2.Zero));
        var press = new PointerEvent
        {
            Pressed = node,
            Hovered = node,
            Position = place,
            PressPosition = place,
        };
        node.OnPress(press);
        node.OnRelease(press);
        node.OnClick(press);
    }

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (Input.Keys.Count > 0)
        {
            // It says as much as a click, but has no place.
            LastClickPosition = new Vector2(float.MaxValue);
            m_ClickedAt = Clock.RealNow;
            m_Prices.Forget();
        }

        if (m_Prices.Place is { } tapped)
        {
            m_Prices.Look(FindAimedHandler(tapped));
        }

        if (Focused is InputField field && Input.Keys.Any(static key => key.Key == Key.Tab))
        {
            field.NextField.Focus();
        }

        foreach (var touch in Input.Touches)
        {
            HandleTouch(touch);
        }

        if (Input.Touches.Count == 0)
        {
            Hover(TopNodeAt(Input.MousePosition));
            if (Input.MouseWheel != 0)
            {
                ScrollByWheel(Input.MouseWheel * 10);
            }
        }
    }

    // What a tap at a place may be meant for: a button there or just beside that costs something, or else what lies there.
    private UINode? FindAimedHandler(Vector2 place)
    {
        var there = ClickHandlerOf(TopNodeAt(Screen.FromUI(place)));
        if (there is TextButton { IsCostly: true })
        {
            return there;
        }

        foreach (var offset in s_Around)
        {
            if (ClickHandlerOf(TopNodeAt(Screen.FromUI(place + offset))) is TextButton { IsCostly: true } near)
            {
                return near;
            }
        }

        return there;
    }

    // A list that is at its end leaves the wheel to the one around it.
    private void ScrollByWheel(float notches)
    {
        UINode? first = WheelHandlerOf(m_Hovered);
        UINode? list = first;
        while (list is ScrollView scroll && scroll.IsAtEnd(notches))
        {
            list = WheelHandlerOf(list.Parent as UINode);
        }

        (list ?? first)?.OnWheel(notches);
        m_Prices.Forget();
    }

    private void HandleTouch(Touch touch)
    {
        if (touch.Phase == TouchPhase.Began)
        {
            m_Prices.Tap(FindAimedHandler(Screen.ToUI(touch.Position)), Screen.ToUI(touch.Position));
            var under = Pick(touch.Position);
            var press = new PointerEvent
            {
                Finger = touch.FingerId,
                Position = touch.Position,
                PressPosition = touch.Position,
                Hovered = under,
                Pressed = ClickHandlerOf(under),
            };
            m_Fingers[touch.FingerId] = press;
            Focused = press.Pressed;
            for (var node = under; node != null; node = node.Parent as UINode)
            {
                node.OnPressWithin();
                press.Watched ??= node.Get<CommonButton>();
            }

            press.Watched?.Press();
            if (press.Pressed is { } pressed)
            {
                press.PressOffset = pressed.ToLocal(Screen.ToUI(touch.Position));
                Guard.Run((pressed, press), static each => each.pressed.OnPress(each.press), pressed.Name);
            }

            return;
        }

        if (!m_Fingers.TryGetValue(touch.FingerId, out var e))
        {
            return;
        }

        e.Delta = (touch.Position - e.Position) / Screen.UIScale;
        e.Position = touch.Position;
        if (e.Watched is { Node: UINode watched } && (e.Dragged != null || !watched.HitTest(watched.ToLocal(Screen.ToUI(e.Position)))))
        {
            e.Watched.ResetState();
            e.Watched = null;
        }

        if (touch.Phase == TouchPhase.Moved && e.Dragged == null && e.HasMoved)
        {
            StartDrag(e);
        }

        if (e.Dragged is { IsDestroyed: false } dragged)
        {
            e.Hovered = Pick(touch.Position);
            Guard.Run((dragged, e), static each => each.dragged.OnDrag(each.e), dragged.Name);
        }

        if (touch.Phase is TouchPhase.Ended or TouchPhase.Canceled)
        {
            m_Fingers.Remove(touch.FingerId);
            Guard.Run((this, e, touch.Phase), static each => each.Item1.EndPress(each.e, each.Phase == TouchPhase.Ended), nameof(Pointers));
        }
    }

    // Only a second click is swallowed, and not a drag that begins where somebody has just clicked.
    private void StartDrag(PointerEvent e)
    {
        var node = e.Hovered == m_ClickSink ? TopNodeAt(e.PressPosition) : e.Hovered;
        while (node != null && !node.HandlesDrag(e))
        {
            node = node.Parent as UINode;
        }

        if (node == null)
        {
            return;
        }

        e.Dragged = node;
        m_Prices.Forget();
        if (e.Pressed is { } pressed && pressed != node)
        {
            e.Pressed = null;
            pressed.OnRelease(e);
        }

        node.OnDragStart(e);
    }

    private void EndPress(PointerEvent e, bool isDone)
    {
        // A form that shows news builds its tabs anew, maybe in this frame. The one below the finger is still meant.
        var former = e.Pressed is Toggle { IsDestroyed: true, Label: not "" } gone ? gone : null;
        if (former != null)
        {
            LayoutBox.Refresh(Roots.UI);
        }

        var under = Pick(e.Position);
        if (isDone && e is { Hovered: null, HasMoved: false } && under == null)
        {
            RememberClick(null, e);
        }

        e.Hovered = under;
        e.Watched?.PressExit();
        var pressed = former != null && ClickHandlerOf(under) is Toggle latter && latter.Label == former.Label ? latter : e.Pressed;
        if (pressed is { IsDestroyed: false })
        {
            pressed.OnRelease(e);
            if (isDone && e.Dragged == null && pressed.Active && (ClickHandlerOf(under) == pressed || IsStillMeant(pressed, e)))
            {
                RememberClick(pressed, e);
                pressed.OnClick(e);
            }
        }

        if (e.Dragged is not { IsDestroyed: false } dragged)
        {
            return;
        }

        for (var node = under; isDone && node != null; node = node.Parent as UINode)
        {
            if (node != dragged && node.OnDrop(e, dragged))
            {
                break;
            }
        }

        dragged.OnDragEnd(e);
    }

    private void RememberClick(UINode? clicked, PointerEvent e) =>
        (m_Clicked, LastClickPosition, m_ClickedAt) = (NameOf(clicked), Screen.ToUI(e.Position), Clock.RealNow);

    // A list may have been built anew since the first click, so its parts are known by their names. The map and what lies over it are one thing. A button that
    // says something else by now is another one, like the next price, and so is that of the next question.
    private static string? NameOf(UINode? node) =>
        node?.GetInParent<UIForm>() is not { } form ? null
        : node is TextButton { Label: var label } ? $"{form.SerialId} {node.FullPath} {label}"
        : node.FullPath;

    // A node that moved away below a resting finger still counts as clicked.
    private bool IsStillMeant(UINode pressed, PointerEvent e) =>
        ClickHandlerOf(Pick(Screen.FromUI(pressed.ToWorld(e.PressOffset)) + e.Position - e.PressPosition)) == pressed;

    private void Hover(UINode? node)
    {
        if (node == m_Hovered)
        {
            return;
        }

        m_Hovered?.OnPointerExit();
        m_Hovered = node;
        node?.OnPointerEnter();
    }
}
