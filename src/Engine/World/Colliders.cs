using System.Numerics;

namespace Vantry.Engine;

/// <summary>The area in which a thing on the map can be touched, in its node's own space.</summary>
public abstract class Collider : Behaviour
{
    private static readonly List<Collider> s_All = [];
    private static readonly List<Drawable> s_Pictures = [];

    /// <summary>The colliders of the running scene.</summary>
    public static IReadOnlyList<Collider> All => s_All;

    public bool IsEnabled { get; set; } = true;
    public Vector2 Offset { get; set; }

    /// <summary>Whether touches go through to what is behind, for as long as it is hardly seen.</summary>
    public bool LetsTouchesThrough { get; set; }

    /// <summary>The topmost collider at a point of the world. Those below it don't get the touch.</summary>
    /// <param name="world">The point.</param>
    /// <param name="areWidgets">Whether only nodes of the interface count.</param>
    public static Collider? At(Vector2 world, bool areWidgets = false)
    {
        WorldRenderer.Refresh();
        Collider? top = null;
        DrawOrder? topOrder = null;
        foreach (var collider in s_All)
        {
            if (
                collider is { IsEnabled: true, LetsTouchesThrough: false }
                && (!areWidgets || collider is RectCollider)
                && Matrix3x2.Invert(collider.Node.WorldTransform, out var toLocal)
                && collider.Contains(Vector2.Transform(world, toLocal))
            )
            {
                var order = collider.FrontOrder();
                int front = topOrder == null ? 1 : DrawOrder.Compare(order, topOrder);
                if (front > 0 || front == 0 && Node.CompareInTree(collider.Node, top!.Node) >= 0)
                {
                    top = collider;
                    topOrder = order;
                }
            }
        }

        return top;
    }

    protected abstract bool Contains(Vector2 local);

    protected internal override void OnEnable() => s_All.Add(this);

    protected internal override void OnDisable() => s_All.Remove(this);

    // The order of a thing is that of its frontmost picture.
    private DrawOrder FrontOrder()
    {
        Node.GetAllInChildren(s_Pictures);
        DrawOrder? front = null;
        foreach (var picture in s_Pictures)
        {
            front = front == null || DrawOrder.Compare(picture.DrawOrder, front) > 0 ? picture.DrawOrder : front;
        }

        s_Pictures.Clear();
        // A node of the interface has the order of its canvas.
        front ??= Node.GetInParent<Drawable>()?.DrawOrder;
        if (front == null)
        {
            front = new DrawOrder(Node);
            front.Refresh(SortingLayers.ItemAndElf, 0, Node);
        }

        return front;
    }
}

public sealed class BoxCollider : Collider
{
    public Vector2 Size { get; set; } = Vector2.One;

    protected override bool Contains(Vector2 local)
    {
        var distance = Vector2.Abs(local - Offset);
        return distance.X <= Size.X / 2 && distance.Y <= Size.Y / 2;
    }
}

public sealed class CircleCollider : Collider
{
    public float Radius { get; set; } = 1;

    protected override bool Contains(Vector2 local) => Vector2.DistanceSquared(local, Offset) <= Radius * Radius;
}

/// <summary>Makes the whole rectangle of a node of the interface on the map touchable.</summary>
public sealed class RectCollider : Collider
{
    /// <summary>How far it reaches beyond the rectangle.</summary>
    public float Margin { get; set; }

    /// <summary>Places of the world in the rectangle whose touches go through to what is behind.</summary>
    public Predicate<Vector2> IsHole { get; init; } = static _ => false;

    protected override bool Contains(Vector2 local)
    {
        var rect = ((UINode)Node).Rect;
        rect.Inflate(Margin, Margin);
        return rect.Contains(local.X, -local.Y) && !IsHole(Vector2.Transform(local, Node.WorldTransform));
    }
}
