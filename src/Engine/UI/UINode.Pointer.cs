using System.Numerics;

namespace Vantry.Engine;

/// <summary>A press, drag or click on the interface. Positions are points of the screen, movements are in design pixels.</summary>
public sealed class PointerEvent
{
    public int Finger { get; internal set; }
    public Vector2 Position { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    /// <summary>The movement since the last frame, in design pixels.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>The node that was pressed, and the one under the finger now.</summary>
    public UINode? Pressed { get; internal set; }
    public UINode? Hovered { get; internal set; }

    /// <summary>The point of the pressed node at which the finger pressed, in the node's own space.</summary>
    internal Vector2 PressOffset { get; set; }

    /// <summary>The node that is being dragged. Null until the finger has moved far enough.</summary>
    public UINode? Dragged { get; internal set; }

    /// <summary>The button that waits for a double click or long press while the finger stays on its node.</summary>
    internal CommonButton? Watched { get; set; }

    /// <summary>Whether the finger has moved too far for a tap.</summary>
    public bool HasMoved => Vector2.Distance(Position, PressPosition) > Pointers.DragThreshold * Screen.Dpi;

    /// <summary>Whether the finger has moved more sideways than up or down.</summary>
    public bool IsHorizontal => MathF.Abs(Position.X - PressPosition.X) > MathF.Abs(Position.Y - PressPosition.Y);
}

public partial class UINode
{
    private PressLight? m_PressLight;

    /// <summary>Whether the node takes presses on it and its children, instead of letting them through to the map.</summary>
    public virtual bool IsPressTarget { get; set; }

    protected internal virtual bool HandlesClick => false;

    protected internal virtual bool HandlesWheel => false;

    /// <summary>
    /// Whether a press at this point counts as on the node. Overridden for nodes with holes or round corners. A node that covers the whole interface, such as a
    /// mask, also takes the presses beside the interface in a wider window.
    /// </summary>
    protected internal virtual bool HitTest(Vector2 local) =>
        Contains(local) || Size.X >= Screen.DesignSize.X && Size.Y >= Screen.DesignSize.Y && TakesSides(local);

    /// <summary>Whether the node takes this drag. A vertical list, for example, leaves horizontal drags to the nodes above it.</summary>
    protected internal virtual bool HandlesDrag(PointerEvent e) => false;

    /// <summary>Called when a finger presses the node or one below it, whatever that one does with the press.</summary>
    protected internal virtual void OnPressWithin() { }

    protected internal virtual void OnPress(PointerEvent e) { }

    /// <summary>Called when the press ends: with a click if the finger is still on the node, or because a drag took it over.</summary>
    protected internal virtual void OnRelease(PointerEvent e) { }

    protected internal virtual void OnClick(PointerEvent e) { }

    protected internal virtual void OnDragStart(PointerEvent e) { }

    protected internal virtual void OnDrag(PointerEvent e) { }

    protected internal virtual void OnDragEnd(PointerEvent e) { }

    /// <summary>Called when a dragged node is released over this one. The first node, from here upwards, that returns true gets it.</summary>
    protected internal virtual bool OnDrop(PointerEvent e, UINode dragged) => false;

    protected internal virtual void OnWheel(float notches) { }

    protected internal virtual void OnPointerEnter() { }

    protected internal virtual void OnPointerExit() { }

    /// <summary>Adds all nodes at a point of the interface that take presses, the topmost last.</summary>
    public virtual void Pick(Vector2 point, List<UINode> found)
    {
        if (!ActiveSelf || Alpha <= 0 || !HasExtent)
        {
            return;
        }

        var local = ToLocal(point);
        bool hits = HitTest(local);
        if (hits && IsPressTarget)
        {
            found.Add(this);
        }

        if (ClipsChildren && !Contains(local))
        {
            return;
        }

        for (int i = 0; i < ChildCount; i++)
        {
            (Children[i] as UINode)?.Pick(point, found);
        }
    }

    /// <summary>Lights up what the player sees at the node, as long as it is pressed. For nodes that don't show a press themselves.</summary>
    public void ShowPressLight(bool isPressed)
    {
        if (isPressed)
        {
            m_PressLight = PressLight.At(this);
        }
        else if (Active)
        {
            m_PressLight?.Release();
        }
        else
        {
            // What is hidden during a press comes back without a light.
            m_PressLight = null;
        }
    }

    private void DrawPressLight(SKCanvas canvas, in SKMatrix view, float alpha)
    {
        if (m_PressLight is { IsOver: true })
        {
            m_PressLight = null;
        }

        m_PressLight?.Draw(canvas, view, alpha);
    }

    // Whether a press beside the interface belongs to this node, which is as large as the interface. Its middle has to be in the middle of the screen, because
    // pages of that size may also wait beside it.
    private bool TakesSides(Vector2 local)
    {
        var middle = local with { X = (0.5f - m_Pivot.X) * Size.X };
        return Contains(middle) && MathF.Abs(ToWorld(local).X) >= Screen.DesignSize.X / 2 && MathF.Abs(ToWorld(middle).X) < 1;
    }
}
