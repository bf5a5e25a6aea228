using System.Numerics;

namespace Vantry.Engine;

/// <summary>What a finger does to the interface, in screen points and in the interface's own design pixels.</summary>
public sealed class PointerEvent
{
    public int Finger { get; internal set; }
    public Vector2 Position { get; internal set; }

    /// <summary>Where the press began.</summary>
    public Vector2 PressPosition { get; internal set; }

    /// <summary>Movement since the last frame, in design pixels.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>The node that was pressed, and the one under the finger now.</summary>
    public UINode? Pressed { get; internal set; }
    public UINode? Under { get; internal set; }

    /// <summary>Which spot of the pressed node the finger met.</summary>
    internal Vector2 Spot { get; set; }

    /// <summary>The node that is being dragged, once the finger has moved far enough.</summary>
    public UINode? Dragged { get; internal set; }

    /// <summary>What watches the press as long as the finger stays on its node.</summary>
    internal CommonButton? Watched { get; set; }

    /// <summary>The finger is too far from its press for a tap.</summary>
    public bool HasMoved => Vector2.Distance(Position, PressPosition) > Pointers.DragThreshold * Screen.Dpi;

    /// <summary>Which way the finger left the place of its press.</summary>
    public bool IsHorizontal => MathF.Abs(Position.X - PressPosition.X) > MathF.Abs(Position.Y - PressPosition.Y);
}

public partial class UINode
{
    /// <summary>Takes presses that fall on it, or on what is drawn in it, instead of letting them through to the map.</summary>
    public virtual bool IsTarget { get; set; }

    /// <summary>Where a press reaches nothing of the node although it lies there: a hole in a mask, a round button's corner.</summary>
    protected internal virtual bool Hits(Vector2 local) => Contains(local);

    protected internal virtual bool HandlesClick => false;

    /// <summary>Asked when the finger has moved: a vertical list leaves horizontal drags to whoever is above it.</summary>
    protected internal virtual bool HandlesDrag(PointerEvent e) => false;

    protected internal virtual bool HandlesWheel => false;

    /// <summary>A finger came down on it, or on something in it, whatever that does with the press.</summary>
    protected internal virtual void OnHold()
    {
    }

    protected internal virtual void OnPress(PointerEvent e)
    {
    }

    /// <summary>The press ended: as a click when the finger is still on the node, or because a drag took it over.</summary>
    protected internal virtual void OnRelease(PointerEvent e)
    {
    }

    protected internal virtual void OnClick(PointerEvent e)
    {
    }

    protected internal virtual void OnDragStart(PointerEvent e)
    {
    }

    protected internal virtual void OnDrag(PointerEvent e)
    {
    }

    protected internal virtual void OnDragEnd(PointerEvent e)
    {
    }

    /// <summary>Something was let go above this node; the first one upwards that takes it ends the search.</summary>
    protected internal virtual bool OnDrop(PointerEvent e, UINode dragged) => false;

    protected internal virtual void OnWheel(float notches)
    {
    }

    protected internal virtual void OnEnter()
    {
    }

    protected internal virtual void OnExit()
    {
    }

    /// <summary>Adds all nodes under a point of the interface that take presses, the topmost last.</summary>
    public virtual void Pick(Vector2 point, List<UINode> found)
    {
        if (!ActiveSelf || Alpha <= 0)
        {
            return;
        }
        var local = ToLocal(point);
        bool hits = Hits(local);
        if (ClipsChildren && !hits)
        {
            return;
        }
        if (hits && IsTarget)
        {
            found.Add(this);
        }
        for (int i = 0; i < ChildCount; i++)
        {
            (Children[i] as UINode)?.Pick(point, found);
        }
    }
}
