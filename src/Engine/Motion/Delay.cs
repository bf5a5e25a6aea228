namespace Vantry.Engine;

/// <summary>Runs an action later, once or repeatedly. Even without a delay it never runs inside the call that created it.</summary>
public sealed class Delay : Motion
{
    private readonly Action m_Action;
    private readonly float m_Interval;
    private int m_Times;

    internal Delay(float seconds, Action action, float interval, int times)
    {
        Remaining = seconds;
        m_Action = action;
        m_Interval = interval;
        m_Times = times;
        Target = action.Target;
    }

    public float Remaining { get; private set; }

    internal override void Advance(float seconds)
    {
        Remaining -= seconds;
        while (IsAlive && Remaining <= 0)
        {
            bool isLast = m_Times > 0 && --m_Times == 0;
            if (isLast)
            {
                End();
            }

            m_Action();
            if (isLast || m_Interval <= 0)
            {
                return;
            }

            Remaining += m_Interval;
        }
    }
}

public static class DelayExtension
{
    /// <summary>Runs the action after this many game seconds.</summary>
    public static Delay Delay(this Scope scope, float seconds, Action action) => scope.Own(new Delay(seconds, action, 0, 1));

    /// <summary>Runs the action repeatedly at this interval in game seconds. If times is 0, it goes on until it is ended.</summary>
    public static Delay Repeat(this Scope scope, float interval, Action action, int times = 0) =>
        scope.Own(new Delay(interval, action, interval, times));

    /// <summary>Runs the action in every frame, beginning with the next.</summary>
    public static Delay EachFrame(this Scope scope, Action action) => scope.Own(new Delay(0, action, 0, 0));
}
