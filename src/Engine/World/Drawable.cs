using System.Numerics;

namespace Vantry.Engine;

/// <summary>Something that shows on the map.</summary>
public abstract class Drawable : Node
{
    private int m_Layer = SortingLayers.ItemAndElf, m_Order;

    internal int Index = -1;
    internal bool IsStale = true;
    internal SKRect Area;
    internal SortKey Key;

    protected Drawable(string name) : base(name)
    {
    }

    public int Layer
    {
        get => m_Layer;
        set
        {
            if (m_Layer != value)
            {
                m_Layer = value;
                Change();
            }
        }
    }

    public int Order
    {
        get => m_Order;
        set
        {
            if (m_Order != value)
            {
                m_Order = value;
                Change();
            }
        }
    }

    /// <summary>The rectangle that it covers at most, in its own space with y up.</summary>
    public abstract SKRect LocalBounds { get; }

    /// <summary>The same in the world.</summary>
    public SKRect WorldBounds => Transform(LocalBounds, World);

    /// <summary>Adds its pictures to the batch.</summary>
    internal abstract void Emit(QuadBatch batch);

    internal static void MarkSorting(Node node)
    {
        (node as Drawable)?.Change();
        for (int i = 0; i < node.ChildCount; i++)
        {
            MarkSorting(node.Children[i]);
        }
    }

    internal void Refresh()
    {
        IsStale = false;
        Area = WorldBounds;
        SortingGroup? group = null;
        for (Node? node = this; node != null; node = node.Parent)
        {
            group = node.Get<SortingGroup>() ?? group;
        }
        Key = group == null
            ? new SortKey(SortKey.Of(m_Layer, m_Order, Position.Z), 0, 0)
            : new SortKey(SortKey.Of(group.Layer, group.Order, group.Node.Position.Z), group.Node.Sequence, SortKey.Of(m_Layer, m_Order, Position.Z));
    }

    /// <summary>Call it when the thing looks different from now on.</summary>
    protected void Change()
    {
        IsStale = true;
        WorldRenderer.MarkChanged();
    }

    protected override void OnMoved() => Change();

    protected override void OnEnable() => WorldRenderer.Add(this);

    protected override void OnDisable() => WorldRenderer.Remove(this);

    private static SKRect Transform(SKRect rect, Matrix3x2 m)
    {
        Vector2 a = Vector2.Transform(new Vector2(rect.Left, rect.Top), m), b = Vector2.Transform(new Vector2(rect.Right, rect.Top), m);
        Vector2 c = Vector2.Transform(new Vector2(rect.Right, rect.Bottom), m), d = Vector2.Transform(new Vector2(rect.Left, rect.Bottom), m);
        Vector2 low = Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d)), high = Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d));
        return new SKRect(low.X, low.Y, high.X, high.Y);
    }
}

/// <summary>Where a thing lies between the others; smaller is further back.</summary>
internal readonly record struct SortKey(ulong Outer, long Group, ulong Inner) : IComparable<SortKey>
{
    /// <summary>Layer, then order, then depth, where a larger z is further away.</summary>
    public static ulong Of(int layer, int order, float z)
    {
        ulong depth = uint.MaxValue - (uint)Math.Clamp((z + 1000) * 1_000_000d, 0, uint.MaxValue);
        return (ulong)(byte)layer << 56 | (ulong)(uint)(Math.Clamp(order, -0x7FFFFF, 0x7FFFFF) + 0x800000) << 32 | depth;
    }

    public int CompareTo(SortKey other)
    {
        int order = Outer.CompareTo(other.Outer);
        order = order != 0 ? order : Group.CompareTo(other.Group);
        return order != 0 ? order : Inner.CompareTo(other.Inner);
    }
}
