namespace Vantry.Engine;

/// <summary>What a routine waits for: the next frame, a time, or a condition.</summary>
public readonly struct Wait
{
    internal readonly float Time;
    internal readonly Func<bool>? Condition;
    internal readonly Owned? Thing;

    private Wait(float time, Func<bool>? condition, Owned? thing)
    {
        Time = time;
        Condition = condition;
        Thing = thing;
    }

    public static Wait Frame => default;

    public static Wait Seconds(float seconds) => new(seconds, null, null);

    public static Wait Until(Func<bool> condition) => new(0, condition, null);

    /// <summary>Waits until a tween, routine or other owned thing has ended.</summary>
    public static Wait For(Owned thing) => new(0, null, thing);
}

/// <summary>Runs steps that are spread over frames. They are an iterator that yields what to wait for.</summary>
public sealed class Routine : Motion
{
    private readonly IEnumerator<Wait> m_Steps;
    private float m_Time;
    private Wait m_Wait;

    internal Routine(IEnumerator<Wait> steps) => m_Steps = steps;

    internal override void Advance(float seconds)
    {
        m_Time += seconds;
        if (m_Time < m_Wait.Time || m_Wait.Condition?.Invoke() == false || m_Wait.Thing?.IsAlive == true)
        {
            return;
        }

        // The time by which a frame was late is taken off the next wait, so that long routines stay on schedule.
        m_Time = m_Wait.Time > 0 ? m_Time - m_Wait.Time : 0;
        if (m_Steps.MoveNext())
        {
            m_Wait = m_Steps.Current;
        }
        else
        {
            End();
        }
    }

    protected override void OnEnd() => m_Steps.Dispose();
}

public static class RoutineExtension
{
    /// <summary>Runs the first step now, and each later one when its wait is over.</summary>
    public static Routine Run(this Scope scope, IEnumerator<Wait> steps)
    {
        var routine = scope.Own(new Routine(steps));
        if (routine.IsAlive)
        {
            routine.Advance(0);
        }

        return routine;
    }
}
