using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// A rectangle of the user interface. Its place in the parent follows from anchors (parts of the parent's size), a pivot and offsets, in design
/// pixels with y pointing up. Layouts (rows, columns, grids) place their children by the same values.
/// </summary>
public partial class UINode : Node
{
    /// <summary>Whether the name was chosen in the code, instead of being that of the node's class or field.</summary>
    internal bool IsNamed { get; set; }

    private Vector2 m_AnchorMin = new(0.5f, 0.5f);
    private Vector2 m_AnchorMax = new(0.5f, 0.5f);
    private Vector2 m_Pivot = new(0.5f, 0.5f);
    private Vector2 m_AnchoredPosition;
    private Vector2 m_SizeDelta;
    private Vector2 m_Size;
    private bool m_IsWindowWide;

    public UINode(string name = "")
        : base(name) { }

    public UINode(string name, float width, float height)
        : base(name) => Preferred = m_SizeDelta = new Vector2(width, height);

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

    /// <summary>The point of the rectangle that is placed, and about which it turns and scales. (0, 0) is the lower left corner.</summary>
    public Vector2 Pivot
    {
        get => m_Pivot;
        set => Set(ref m_Pivot, value);
    }

    /// <summary>The offset of the pivot from the point between the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get => m_AnchoredPosition;
        set => Set(ref m_AnchoredPosition, value);
    }

    /// <summary>The difference between the rectangle's size and the distance of its anchors. If the anchors coincide, it is the size.</summary>
    public Vector2 SizeDelta
    {
        get => m_SizeDelta;
        set => Set(ref m_SizeDelta, value);
    }

    /// <summary>The actual size. Setting it keeps the anchors.</summary>
    public Vector2 Size
    {
        get
        {
            _ = WorldTransform;
            return m_Size;
        }
        set => SizeDelta = value - (m_AnchorMax - m_AnchorMin) * ParentSize;
    }

    /// <summary>Whether the node is as wide as the window if that is wider than the interface.</summary>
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

    /// <summary>The rectangle in the node's own space, with y pointing down and the pivot at (0, 0).</summary>
    public SKRect Rect
    {
        get
        {
            var size = Size;
            return SKRect.Create(-m_Pivot.X * size.X, -(1 - m_Pivot.Y) * size.Y, size.X, size.Y);
        }
    }

    private Vector2 ParentSize => (Parent as UINode)?.Size ?? Vector2.Zero;

    // The point between the anchors in the parent's own space, whose origin is the parent's pivot.
    private Vector2 AnchorPoint =>
        Parent is UINode parent ? (m_AnchorMin + (m_AnchorMax - m_AnchorMin) * m_Pivot - parent.m_Pivot) * parent.Size : Vector2.Zero;

    /// <summary>Lets the node cover its parent, except for a margin on each side.</summary>
    public void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        SizeDelta = new Vector2(-left - right, -bottom - top);
        AnchoredPosition = new Vector2(left - (left + right) * m_Pivot.X, bottom - (bottom + top) * m_Pivot.Y);
    }

    /// <summary>Sets both anchors and the pivot to one point of the parent, and the offset from it.</summary>
    public void PlaceAtAnchor(float x, float y, float offsetX = 0, float offsetY = 0)
    {
        AnchorMin = AnchorMax = Pivot = new Vector2(x, y);
        AnchoredPosition = new Vector2(offsetX, offsetY);
    }

    /// <summary>Whether a point of the node's own space, with y pointing up, is in the rectangle.</summary>
    public bool Contains(Vector2 local)
    {
        var from = -m_Pivot * Size;
        return local.X >= from.X && local.Y >= from.Y && local.X < from.X + Size.X && local.Y < from.Y + Size.Y;
    }

    protected override void OnComputePosition()
    {
        m_Size = (m_AnchorMax - m_AnchorMin) * ParentSize + m_SizeDelta;
        if (m_IsWindowWide)
        {
            m_Size.X = Screen.Width / Screen.UIScale;
        }

        SetPositionSilently(AnchorPoint + m_AnchoredPosition);
    }

    protected override void OnLocalPositionSet(Vector3 position) => m_AnchoredPosition = new Vector2(position.X, position.Y) - AnchorPoint;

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
