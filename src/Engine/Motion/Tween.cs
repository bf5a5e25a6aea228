using System.Numerics;

namespace Vantry.Engine;

public enum LoopType : byte
{
    /// <summary>Each turn begins at the start value.</summary>
    Restart,

    /// <summary>Turns go back and forth.</summary>
    Yoyo,
}

/// <summary>Changes something over time. If it is ended by hand, the value stays where it is and the tween never completes.</summary>
public abstract class Tween : Motion
{
    private Ease m_Ease = Eases.OutQuad;
    private Action? m_Complete;
    private Action? m_Kill;
    private float m_Delay;

    // These are doubles because some tweens go on for days.
    private double m_Time;
    private double m_Loop;
    private int m_Loops = 1;
    private LoopType m_LoopType;
    private bool m_Started;

    /// <summary>The seconds of one turn, without the delay.</summary>
    public float Duration { get; protected set; }

    internal float FullDuration => m_Delay + Duration * Math.Max(1, m_Loops);

    public Tween SetEase(Ease ease)
    {
        m_Ease = ease;
        return this;
    }

    public Tween SetDelay(float seconds)
    {
        m_Delay = seconds;
        return this;
    }

    /// <summary>Repeats the tween. -1 means for ever.</summary>
    public Tween SetLoops(int loops, LoopType type = LoopType.Restart)
    {
        m_Loops = loops;
        m_LoopType = type;
        return this;
    }

    public Tween SetTarget(object target)
    {
        Target = target;
        return this;
    }

    /// <summary>Lets the tween go on while the game is paused.</summary>
    public Tween RunInRealTime()
    {
        UsesRealTime = true;
        return this;
    }

    public Tween OnComplete(Action action)
    {
        m_Complete += action;
        return this;
    }

    /// <summary>Adds an action that runs whenever the tween ends, completed or not.</summary>
    public Tween OnKill(Action action)
    {
        m_Kill += action;
        return this;
    }

    internal override void Advance(float seconds)
    {
        m_Time += seconds;
        Seek(m_Time);
        if (IsAlive && m_Loops >= 0 && m_Time >= FullDuration)
        {
            End();
            RaiseComplete();
        }
    }

    /// <summary>Shows the state at a time, which includes the delay.</summary>
    internal void Seek(double time)
    {
        time -= m_Delay;
        if (time < 0)
        {
            return;
        }

        if (!m_Started)
        {
            m_Started = true;
            Begin();
        }

        double passedLoops = Duration > 0 ? time / Duration : double.MaxValue;
        bool isOver = m_Loops >= 0 && passedLoops >= m_Loops;
        double loop = isOver ? m_Loops - 1 : Math.Floor(passedLoops);
        float part = isOver ? 1 : (float)(passedLoops - loop);
        if (m_LoopType == LoopType.Yoyo)
        {
            part = (long)loop % 2 == 1 ? 1 - part : part;
        }
        else if (loop != m_Loop)
        {
            Rewind();
        }

        m_Loop = loop;
        Apply(part, m_Ease(part));
    }

    /// <summary>Stores the values from which the tween starts.</summary>
    protected abstract void Begin();

    /// <summary>Called before the next loop begins from the start.</summary>
    protected virtual void Rewind() { }

    /// <summary>Shows the state at a part of the loop, given as it is and eased.</summary>
    protected abstract void Apply(float part, float eased);

    protected override void OnEnd() => m_Kill?.Invoke();

    internal void RaiseComplete() => m_Complete?.Invoke();
}

/// <summary>Moves a value from what it is at the start to an end value.</summary>
internal sealed class ValueTween<T> : Tween
{
    private readonly Func<T> m_Get;
    private readonly Action<T> m_Set;
    private readonly Func<T, T, float, T> m_Blend;
    private readonly T m_End;
    private T m_Start = default!;

    public ValueTween(Func<T> get, Action<T> set, T end, float duration, Func<T, T, float, T> blend)
    {
        m_Get = get;
        m_Set = set;
        m_End = end;
        m_Blend = blend;
        Duration = duration;
        Target = set.Target;
    }

    protected override void Begin() => m_Start = m_Get();

    protected override void Apply(float part, float eased) => m_Set(m_Blend(m_Start, m_End, eased));
}

public static class TweenExtension
{
    /// <summary>Moves a value from what it is now to an end value.</summary>
    public static Tween Tween(this Scope scope, Func<float> get, Action<float> set, float end, float duration) =>
        scope.Own(new ValueTween<float>(get, set, end, duration, static (a, b, t) => a + (b - a) * t));

    public static Tween Tween(this Scope scope, float start, float end, float duration, Action<float> set) =>
        scope.Tween(() => start, set, end, duration);

    public static Tween Tween(this Scope scope, Func<Vector2> get, Action<Vector2> set, Vector2 end, float duration) =>
        scope.Own(new ValueTween<Vector2>(get, set, end, duration, Vector2.Lerp));

    public static Tween Tween(this Scope scope, Func<Vector3> get, Action<Vector3> set, Vector3 end, float duration) =>
        scope.Own(new ValueTween<Vector3>(get, set, end, duration, Vector3.Lerp));
}
