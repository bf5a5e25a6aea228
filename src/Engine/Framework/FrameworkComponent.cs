namespace Vantry.Engine;

/// <summary>The parts of a frame, in their order.</summary>
public enum FrameStep
{
    /// <summary>What came from the network and from other threads.</summary>
    Arrivals,
    Events,
    Procedure,
    Timers,
    Tweens,
    Forms,
    Entities,
    Others,
    /// <summary>After every update: input, the things it moves, and the camera.</summary>
    Late,
    Layout
}

/// <summary>One of the program's long-lived services, found by its type. Created at start, gone after a shutdown or restart.</summary>
public abstract class FrameworkComponent
{
    public virtual FrameStep Step => FrameStep.Others;

    /// <summary>Called once, when every component of the program exists.</summary>
    protected internal virtual void OnStart()
    {
    }

    protected internal virtual void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
    }

    protected internal virtual void OnShutdown()
    {
    }
}
