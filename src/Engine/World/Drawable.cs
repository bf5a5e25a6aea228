using System.Numerics;

namespace Vantry.Engine;

/// <summary>Something that shows on the map.</summary>
public abstract class Drawable : Node
{
    private int m_Layer = SortingLayers.ItemAndElf, m_Order;

    protected Drawable(string name) : base(name) => DrawOrder = new DrawOrder(this);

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

    /// <summary>The rectangle that it covers at most, in its own space with y up.</summary>
    public abstract SKRect LocalBounds { get; }

    internal DrawOrder DrawOrder { get; }

    /// <summary>What it covered in the world when it was last looked at.</summary>
    internal SKRect Area { get; private set; }

    /// <summary>The list of the renderer in which it is, and where; none while it doesn't show.</summary>
    internal DrawableList? List { get; set; }
    internal int IndexInList { get; set; }

    /// <summary>Adds its pictures to the batch.</summary>
    internal abstract void Emit(QuadBatch batch);

    internal void Refresh()
    {
        Area = Transform(LocalBounds, World);
        DrawOrder.Refresh(m_Layer, m_Order, this);
    }

    /// <summary>Call it when the thing looks different from now on.</summary>
    protected internal void Change() => WorldRenderer.Change(this);

    protected void Set<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            Change();
        }
    }

    protected override void OnMoved() => Change();

    protected override void OnEnable() => WorldRenderer.Add(this);

    protected override void OnDisable() => List?.Remove(this);

    private static SKRect Transform(SKRect rect, Matrix3x2 m)
    {
        Vector2 a = Vector2.Transform(new Vector2(rect.Left, rect.Top), m), b = Vector2.Transform(new Vector2(rect.Right, rect.Top), m);
        Vector2 c = Vector2.Transform(new Vector2(rect.Right, rect.Bottom), m), d = Vector2.Transform(new Vector2(rect.Left, rect.Bottom), m);
        Vector2 low = Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d)), high = Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d));
        return new SKRect(low.X, low.Y, high.X, high.Y);
    }
}
