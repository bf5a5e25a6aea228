using System.Numerics;

namespace Vantry.Engine;

/// <summary>Keeps its surroundings bright when the map is dark, for example as a lamp, a window or a fire.</summary>
public sealed class Light : Behaviour
{
    internal static readonly List<Light> All = [];

    /// <summary>The place of the light, in the node's own space.</summary>
    public Vector2 Offset { get; set; }

    /// <summary>The light's reach, in world units.</summary>
    public float Radius { get; set; } = 5;

    /// <summary>The colour of the lit surroundings.</summary>
    public SKColor Color { get; set; } = Theme.Lamp;

    /// <summary>The size of a rectangle that is lit evenly, in the node's own space. For a lamp it is 0.</summary>
    public Vector2 Size { get; set; }

    internal bool IsLamp => Size == Vector2.Zero;
    internal Vector2 Position => Node.ToWorld(Offset);

    protected internal override void OnEnable() => All.Add(this);

    protected internal override void OnDisable() => All.Remove(this);
}
