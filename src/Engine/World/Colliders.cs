using System.Numerics;

namespace Vantry.Engine;

/// <summary>Where a thing on the map can be touched, in its node's own space.</summary>
public abstract class Collider : Behaviour
{
    private static readonly List<Collider> s_All = [];

    public bool IsEnabled { get; set; } = true;
    public Vector2 Offset { get; set; }

    /// <summary>The topmost touchable thing at a world point. It answers alone: nothing falls through to what lies below.</summary>
    public static Collider? At(Vector2 world)
    {
        Collider? top = null;
        SortKey topKey = default;
        foreach (var collider in s_All)
        {
            if (!collider.IsEnabled || !collider.Contains(collider.Node.ToLocal(world)))
            {
                continue;
            }
            var key = KeyOf(collider.Node);
            if (top == null || key.CompareTo(topKey) > 0)
            {
                (top, topKey) = (collider, key);
            }
        }
        return top;
    }

    protected abstract bool Contains(Vector2 local);

    protected internal override void OnEnable() => s_All.Add(this);

    protected internal override void OnDisable() => s_All.Remove(this);

    // A collider lies where the frontmost picture of its thing lies.
    private static SortKey KeyOf(Node node)
    {
        var drawable = node.GetBelow<Drawable>() ?? node.GetAbove<Drawable>();
        if (drawable == null)
        {
            return new SortKey(SortKey.Of(SortingLayers.ItemAndElf, 0, node.Position.Z), 0, 0);
        }
        if (drawable.IsStale)
        {
            drawable.Refresh();
        }
        return drawable.Key;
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
