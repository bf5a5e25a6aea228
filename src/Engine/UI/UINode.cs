using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// A rectangle of the user interface, placed in its parent's by anchors (shares of the parent's size), a pivot and offsets, in design
/// pixels with y up. Layouts (rows, columns, grids) place their children by the same numbers.
/// </summary>
public partial class UINode : Node
{
    /// <summary>Has a name that somebody chose, not that of its class or field.</summary>
    internal bool IsNamed { get; set; }

    private Vector2 m_AnchorMin = new(0.5f, 0.5f), m_AnchorMax = new(0.5f, 0.5f), m_Pivot = new(0.5f, 0.5f);
    private Vector2 m_AnchoredPosition, m_SizeDelta, m_Size;
    private bool m_IsWindowWide;

    public UINode(string name = "") : base(name)
    {
    }

    public UINode(string name, float width, float height) : base(name) => Preferred = m_SizeDelta = new Vector2(width, height);

    public Vector2 AnchorMin
    {
        get => m_AnchorMin;
        set => Set(ref m_AnchorMin, value);
    }

    public Vector2 AnchorMax
    {
        get => m_AnchorMax;
        set => Set(ref m_AnchorMax, value);
    }

    /// <summary>The point of the rectangle that is placed and that it turns and scales about; (0, 0) is lower left.</summary>
    public Vector2 Pivot
    {
        get => m_Pivot;
        set => Set(ref m_Pivot, value);
    }

    /// <summary>From the anchors' point to the pivot.</summary>
    public Vector2 AnchoredPosition
    {
        get => m_AnchoredPosition;
        set => Set(ref m_AnchoredPosition, value);
    }

    /// <summary>How much larger the rectangle is than the distance of its anchors: its size where they coincide.</summary>
    public Vector2 SizeDelta
    {
        get => m_SizeDelta;
        set => Set(ref m_SizeDelta, value);
    }

    /// <summary>The size as it comes out. Setting it keeps the anchors.</summary>
    public Vector2 Size
    {
        get
        {
            _ = World;
            return m_Size;
        }
        set => SizeDelta = value - (m_AnchorMax - m_AnchorMin) * ParentSize;
    }

    /// <summary>As wide as the window, where that is wider than the interface.</summary>
    public bool IsWindowWide
    {
        get => m_IsWindowWide;
        set
        {
            m_IsWindowWide = value;
            MarkMoved();
        }
    }

    public float Width => Size.X;
    public float Height => Size.Y;

    /// <summary>The rectangle in the node's own space as the canvas sees it: y down, the pivot at (0, 0).</summary>
    public SKRect Rect
    {
        get
        {
            var size = Size;
            return SKRect.Create(-m_Pivot.X * size.X, -(1 - m_Pivot.Y) * size.Y, size.X, size.Y);
        }
    }

    /// <summary>Covers the parent, less a margin on each side.</summary>
    public void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        (AnchorMin, AnchorMax) = (Vector2.Zero, Vector2.One);
        SizeDelta = new Vector2(-left - right, -bottom - top);
        AnchoredPosition = new Vector2(left - (left + right) * m_Pivot.X, bottom - (bottom + top) * m_Pivot.Y);
    }

    /// <summary>Both anchors and the pivot at one point of the parent, and the offset from it.</summary>
    public void PlaceAtAnchor(float x, float y, float offsetX = 0, float offsetY = 0)
    {
        AnchorMin = AnchorMax = Pivot = new Vector2(x, y);
        AnchoredPosition = new Vector2(offsetX, offsetY);
    }

    /// <summary>Whether a point of the node's own space (y up) lies in the rectangle.</summary>
    public bool Contains(Vector2 local)
    {
        var from = -m_Pivot * Size;
        return local.X >= from.X && local.Y >= from.Y && local.X < from.X + Size.X && local.Y < from.Y + Size.Y;
    }

    protected override void OnPlace()
    {
        m_Size = (m_AnchorMax - m_AnchorMin) * ParentSize + m_SizeDelta;
        if (m_IsWindowWide)
        {
            m_Size.X = Screen.Width / Screen.UIScale;
        }
        PlaceAt(AnchorPoint + m_AnchoredPosition);
    }

    protected override void OnLocalPositionSet(Vector3 position) => m_AnchoredPosition = new Vector2(position.X, position.Y) - AnchorPoint;

    private Vector2 ParentSize => (Parent as UINode)?.Size ?? Vector2.Zero;

    // In the parent's own space, whose origin is the parent's pivot.
    private Vector2 AnchorPoint => Parent is UINode parent
        ? (m_AnchorMin + (m_AnchorMax - m_AnchorMin) * m_Pivot - parent.m_Pivot) * parent.Size
        : Vector2.Zero;

    private void Set(ref Vector2 field, Vector2 value)
    {
        if (field == value)
        {
            return;
        }
        field = value;
        MarkMoved();
    }
}
