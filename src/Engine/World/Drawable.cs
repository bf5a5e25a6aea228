using System.Numerics;

namespace Vantry.Engine;

/// <summary>The base class of everything that is seen on the map.</summary>
public abstract class Drawable : Node
{
    private int m_Layer = SortingLayers.ItemAndElf;
    private int m_Order;

    protected Drawable(string name)
        : base(name) => DrawOrder = new DrawOrder(this);

    public int Layer
    {
        get => m_Layer;
        set => Set(ref m_Layer, value);
    }

    public int Order
    {
        get => m_Order;
        set => Set(ref m_Order, value);
    }

    /// <summary>The largest area that the thing covers, in its own space with y pointing up.</summary>
    public abstract SKRect LocalBounds { get; }

    internal DrawOrder DrawOrder { get; }

    /// <summary>The area that the thing covered in the world when it was last updated.</summary>
    internal SKRect WorldBounds { get; private set; }

    /// <summary>The renderer's list that contains the thing, and its index there. Null while it isn't shown.</summary>
    internal DrawableList? List { get; set; }
    internal int IndexInList { get; set; }

    /// <summary>Adds the thing's pictures to the batch.</summary>
    internal abstract void AddToBatch(QuadBatch batch);

    internal void Refresh()
    {
        WorldBounds = Transform(LocalBounds, WorldTransform);
        DrawOrder.Refresh(m_Layer, m_Order, this);
    }

    /// <summary>Call this when the thing has changed its look.</summary>
    protected internal void MarkChanged() => WorldRenderer.MarkChanged(this);

    protected void Set<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            MarkChanged();
        }
    }

    protected override void OnMoved() => MarkChanged();

    protected override void OnEnable() => WorldRenderer.Add(this);

    protected override void OnDisable() => List?.Remove(this);

    private static SKRect Transform(SKRect rect, Matrix3x2 m)
    {
        Vector2 a = Vector2.Transform(new Vector2(rect.Left, rect.Top), m);
        Vector2 b = Vector2.Transform(new Vector2(rect.Right, rect.Top), m);
        Vector2 c = Vector2.Transform(new Vector2(rect.Right, rect.Bottom), m);
        Vector2 d = Vector2.Transform(new Vector2(rect.Left, rect.Bottom), m);
        Vector2 low = Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d));
        Vector2 high = Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d));
        return new SKRect(low.X, low.Y, high.X, high.Y);
    }
}
