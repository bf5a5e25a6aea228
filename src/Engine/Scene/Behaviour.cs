namespace Vantry.Engine;

/// <summary>Something that a node carries besides its own type, such as a marker, a setting or some behaviour. It is found by its type.</summary>
public abstract class Behaviour
{
    public Node Node { get; internal set; } = null!;

    /// <summary>Called once, when it is added to its node.</summary>
    protected internal virtual void OnAttach() { }

    /// <summary>Called whenever the node becomes part of the running scene.</summary>
    protected internal virtual void OnEnable() { }

    protected internal virtual void OnDisable() { }

    protected internal virtual void OnDestroy() { }
}
