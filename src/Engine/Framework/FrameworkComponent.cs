namespace Vantry.Engine;

/// <summary>The steps of a frame, in their order.</summary>
public enum FrameStep
{
    /// <summary>Messages from the network and results of other threads.</summary>
    Arrivals,
    Events,
    Procedure,
    Timers,
    Forms,
    Entities,
    Others,

    /// <summary>After all other updates: input, what it moves, and the camera.</summary>
    Late,
}

/// <summary>A long-lived service of the program, found by its type. It is created at the start and removed at a shutdown or restart.</summary>
public abstract class FrameworkComponent
{
    public virtual FrameStep Step => FrameStep.Others;

    /// <summary>Called once, when all components of the program exist.</summary>
    protected internal virtual void OnStart() { }

    protected internal virtual void OnUpdate(float elapseSeconds, float realElapseSeconds) { }

    protected internal virtual void OnShutdown() { }
}
