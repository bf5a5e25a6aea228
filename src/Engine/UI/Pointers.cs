using System.Numerics;

namespace Vantry.Engine;

/// <summary>Passes the player's presses, clicks, drags and turns of the wheel to the topmost node that handles them.</summary>
public sealed class Pointers : FrameworkComponent
{
    /// <summary>The distance in inches by which a finger moves before its press becomes a drag.</summary>
    public const float DragThreshold = 0.1f;

    // Two clicks within this time and distance are a double click.
    private const float c_DoubleClickSeconds = 0.4f;
    private const float c_DoubleClickDistance = 40;

    // No player reacts faster than this to something new on the screen.
    private const float c_ReactionSeconds = 0.2f;

    // Gets the clicks that no other node may get.
    private readonly UINode m_ClickSink = new("SecondClick");
    private readonly Dictionary<int, PointerEvent> m_Fingers = [];
    private readonly List<UINode> m_Found = [];
    private UINode? m_Hovered;
    private double m_ClickedAt = double.MinValue;
    private string? m_ClickedName;

    /// <summary>Where the player has clicked last, in the units of the UI.</summary>
    public Vector2 LastClickPosition { get; private set; }

    /// <summary>Whether the player has clicked or pressed a key just now.</summary>
    public bool HasJustClicked => Clock.RealNow - m_ClickedAt < c_DoubleClickSeconds;

    /// <summary>Whether the player has clicked at this point of the screen just now.</summary>
    public bool HasJustClickedAt(Vector2 screen) =>
        HasJustClicked && Vector2.Distance(Screen.ToUI(screen), LastClickPosition) < c_DoubleClickDistance;

    /// <summary>Whether a tap has just come too early for a price, so that the next one may have been meant for what was there before, too.</summary>
    public bool HasJustRefusedTap => PriceGuard.HasJustRefused;

    /// <summary>Whether a finger is down, or was lifted in this frame and its click isn't handled yet.</summary>
    internal bool IsAnyFingerDown => m_Fingers.Count > 0;

    internal PriceGuard PriceGuard { get; } = new();

    public override FrameStep Step => FrameStep.Arrivals;

    /// <summary>The node that gets the keyboard's input.</summary>
    public static UINode? Focused { get; set; }

    /// <summary>
    /// The topmost node that takes a press at a point of the screen. If it is null, the map gets the press. The second click of a double click only reaches the
    /// node that has handled the first one, and no node that has appeared there since. It never reaches buttons that ignore double clicks. Buttons that cost
    /// something may be blocked for a moment, see <see cref="PriceGuard"/>.
    /// </summary>
    public UINode? Pick(Vector2 screen)
    {
        var top = TopNodeAt(screen);
        var place = Screen.ToUI(screen);
        var handler = ClickHandlerOf(top);
        bool isSecond = HasJustClickedAt(screen) && (handler is Button { IgnoresDoubleClick: true } || NameOf(handler) != m_ClickedName);
        return isSecond || PriceGuard.IsBlocked(handler, place) ? m_ClickSink : top;
    }

    /// <summary>Whether a press there would reach nothing, because it is such a second click, or comes too early for a button that costs something.</summary>
    public bool IsSecondClick(Vector2 screen) => Pick(screen) == m_ClickSink;

    /// <summary>The topmost node at a point of the screen, whether or not a click would reach it. If it is null, there is the map.</summary>
    public UINode? TopNodeAt(Vector2 screen)
    {
        m_Found.Clear();
        Roots.UI.Pick(Screen.ToUI(screen), m_Found);
        return m_Found.Count > 0 ? m_Found[^1] : null;
    }

    /// <summary>
    /// Whether the player's last click or key has probably caused what appears or disappears now. The next click then counts as the second of a double click
    /// until the player can have seen the change, even if that took a while.
    /// </summary>
    public bool TryExtendClick()
    {
        if (!HasJustClicked)
        {
            return false;
        }

        m_ClickedAt = Math.Max(m_ClickedAt, Clock.RealNow + c_ReactionSeconds - c_DoubleClickSeconds);
        return true;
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
            // A key counts as a click without a place.
            LastClickPosition = new Vector2(float.MaxValue);
            m_ClickedAt = Clock.RealNow;
            PriceGuard.Reset();
        }

        PriceGuard.Update(PriceGuard.LastTapPosition is { } tapped ? ClickHandlerOf(TopNodeAt(Screen.FromUI(tapped))) : null);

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
        PriceGuard.Reset();
    }

    private void HandleTouch(Touch touch)
    {
        if (touch.Phase == TouchPhase.Began)
        {
            BeginPress(touch);
        }
        else if (m_Fingers.TryGetValue(touch.FingerId, out var e))
        {
            ContinuePress(e, touch);
        }
    }

    private void BeginPress(Touch touch)
    {
        var target = Pick(touch.Position);
        PriceGuard.OnTapped(ClickHandlerOf(TopNodeAt(touch.Position)), Screen.ToUI(touch.Position));
        var press = new PointerEvent
        {
            Finger = touch.FingerId,
            Position = touch.Position,
            PressPosition = touch.Position,
            Hovered = target,
            Pressed = ClickHandlerOf(target),
        };
        m_Fingers[touch.FingerId] = press;
        Focused = press.Pressed;
        for (var node = target; node != null; node = node.Parent as UINode)
        {
            node.OnPressWithin();
            press.Watched ??= node.Get<CommonButton>();
        }

        press.Watched?.Press();
        if (press.Pressed is { } pressed)
        {
            press.PressOffset = pressed.ToLocal(Screen.ToUI(touch.Position));
            Guard.Run((pressed, press), static call => call.pressed.OnPress(call.press), pressed.Name);
        }
    }

    private void ContinuePress(PointerEvent e, Touch touch)
    {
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
            Guard.Run((dragged, e), static call => call.dragged.OnDrag(call.e), dragged.Name);
        }

        if (touch.Phase is TouchPhase.Ended or TouchPhase.Canceled)
        {
            m_Fingers.Remove(touch.FingerId);
            bool isDone = touch.Phase == TouchPhase.Ended;
            Guard.Run((pointers: this, e, isDone), static call => call.pointers.EndPress(call.e, call.isDone), nameof(Pointers));
        }
    }

    private void StartDrag(PointerEvent e)
    {
        // Only second clicks are held back, and not drags that begin where the player has just clicked.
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
        if (e.Pressed is { } pressed && pressed != node)
        {
            e.Pressed = null;
            pressed.OnRelease(e);
        }

        node.OnDragStart(e);
    }

    /// <param name="isDone">Whether the finger was lifted. Otherwise the system has cancelled the press.</param>
    private void EndPress(PointerEvent e, bool isDone)
    {
        // A form may have rebuilt its tabs during the press, maybe in this frame. Then the new tab with the same label is clicked.
        var oldTab = e.Pressed is Toggle { IsDestroyed: true, Label: not "" } toggle ? toggle : null;
        if (oldTab != null)
        {
            LayoutBox.Refresh(Roots.UI);
        }

        var target = Pick(e.Position);
        if (isDone && e is { Hovered: null, HasMoved: false } && target == null)
        {
            RememberClick(null, e);
        }

        e.Hovered = target;
        e.Watched?.PressExit();
        var pressed = e.Pressed;
        if (oldTab != null && ClickHandlerOf(target) is Toggle newTab && newTab.Label == oldTab.Label)
        {
            pressed = newTab;
        }

        if (pressed is { IsDestroyed: false })
        {
            pressed.OnRelease(e);
            if (isDone && e.Dragged == null && pressed.Active && (ClickHandlerOf(target) == pressed || IsStillMeant(pressed, e)))
            {
                RememberClick(pressed, e);
                pressed.OnClick(e);
            }
        }

        PriceGuard.OnReleased(Screen.ToUI(e.PressPosition), Screen.ToUI(e.Position));
        if (e.Dragged is not { IsDestroyed: false } dragged)
        {
            return;
        }

        for (var node = target; isDone && node != null; node = node.Parent as UINode)
        {
            if (node != dragged && node.OnDrop(e, dragged))
            {
                break;
            }
        }

        dragged.OnDragEnd(e);
    }

    private void RememberClick(UINode? clicked, PointerEvent e)
    {
        m_ClickedName = NameOf(clicked);
        LastClickPosition = Screen.ToUI(e.Position);
        m_ClickedAt = Clock.RealNow;
    }

    // Identifies the node of a click by its name, because a list may have been rebuilt since. Everything that isn't in a form counts as the map, and has no name.
    // A text button counts as another one if its label has changed, for example to the next price, or if it is in another form.
    private static string? NameOf(UINode? node)
    {
        if (node?.GetInParent<UIForm>() is not { } form)
        {
            return null;
        }

        return node is TextButton button ? $"{form.SerialId} {node.FullPath} {button.Label}" : node.FullPath;
    }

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
