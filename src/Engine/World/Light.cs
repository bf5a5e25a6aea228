using System.Numerics;

namespace Vantry.Engine;

/// <summary>Keeps its surroundings bright when the map is darkened: a lamp, a window, a fire.</summary>
public sealed class Light : Behaviour
{
    internal static readonly List<Light> All = [];

    /// <summary>Where it shines from, in the node's own space.</summary>
    public Vector2 Offset { get; set; }

    /// <summary>How far it reaches, in world units.</summary>
    public float Radius { get; set; } = 5;

    /// <summary>What it makes of the darkness around it.</summary>
    public SKColor Color { get; set; } = Theme.Lamp;

    /// <summary>A rectangle that it lights evenly, in the node's own space; none for a lamp.</summary>
    public Vector2 Size { get; set; }

    internal bool IsLamp => Size == Vector2.Zero;
    internal Vector2 Place => Node.ToWorld(Offset);

    protected internal override void OnEnable() => All.Add(this);

    protected internal override void OnDisable() => All.Remove(this);
}
