using System.Numerics;

namespace Vantry.Engine;

public partial class UINode
{
    private Vector2 m_Preferred;

    /// <summary>The size that the node asks of a layout. If a side is 0, its length follows from the content.</summary>
    public Vector2 Preferred
    {
        get => m_Preferred;
        set
        {
            if (m_Preferred != value)
            {
                m_Preferred = value;
                InvalidateLayout();
            }
        }
    }

    /// <summary>The node's share of the space that is left in a row or column.</summary>
    public float FlexGrow { get; set; }

    /// <summary>Whether the node is placed by its anchors even inside a layout.</summary>
    public bool IgnoresLayout { get; set; }

    /// <summary>The size that the node would take if it had at most this width.</summary>
    public Vector2 Measure(float maxWidth)
    {
        if (m_Preferred.X > 0 && m_Preferred.Y > 0)
        {
            return m_Preferred;
        }

        var content = MeasureContent(m_Preferred.X > 0 ? m_Preferred.X : maxWidth);
        return new Vector2(m_Preferred.X > 0 ? m_Preferred.X : content.X, m_Preferred.Y > 0 ? m_Preferred.Y : content.Y);
    }

    protected virtual Vector2 MeasureContent(float maxWidth) => Vector2.Zero;

    /// <summary>Tells the layouts above that the node has changed. They arrange their children again before the next frame is drawn.</summary>
    public void InvalidateLayout()
    {
        for (Node? ancestor = this; ancestor is UINode; ancestor = ancestor.Parent)
        {
            if (ancestor is LayoutBox box)
            {
                box.IsDirty = true;
            }
        }
    }

    protected override void OnChildrenChanged() => InvalidateLayout();

    /// <summary>Places the rectangle in the parent, counted from its upper left corner with y pointing down.</summary>
    internal void PlaceInParent(float x, float y, float width, float height)
    {
        AnchorMin = AnchorMax = new Vector2(0, 1);
        SizeDelta = new Vector2(width, height);
        AnchoredPosition = new Vector2(x + Pivot.X * width, -(y + (1 - Pivot.Y) * height));
    }
}
