namespace Vantry.Engine;

/// <summary>Something that a node carries beside its own kind, found by its type: a marker, a setting, a bit of behaviour.</summary>
public abstract class Behaviour
{
    public Node Node { get; internal set; } = null!;

    /// <summary>Called once, when it is added to its node.</summary>
    protected internal virtual void OnAttach()
    {
    }

    /// <summary>Called whenever the node begins to be part of the running scene.</summary>
    protected internal virtual void OnEnable()
    {
    }

    protected internal virtual void OnDisable()
    {
    }

    protected internal virtual void OnDestroy()
    {
    }
}
