/*
 * Keeps steps sorted by start time and turns the sequence's own eased progress into a time on that
 * line. Going forwards, it seeks the tweens and runs the callbacks that lie between the last time
 * and the new one; going backwards, it only seeks tweens. Added tweens are paused and taken from
 * their owner, so the sequence drives, completes and ends them.
 */
namespace Vantry.Engine;

/// <summary>Plays tweens, waits and callbacks one after another or side by side, as a single tween.</summary>
public sealed class Sequence : Tween
{
    private readonly List<Step> m_Steps = [];
    private float m_LastStart;
    private float m_Reached = -1;

    internal Sequence() => SetEase(Eases.Linear);

    /// <summary>Plays the tween after all others so far.</summary>
    public Sequence Append(Tween tween) => Insert(Duration, tween);

    /// <summary>Plays the tween together with the one added last.</summary>
    public Sequence Join(Tween tween) => Insert(m_LastStart, tween);

    public Sequence Insert(float at, Tween tween)
    {
        // From now on only the sequence advances the tween.
        tween.IsPaused = true;
        tween.Owner?.Remove(tween);
        Target ??= tween.Target;
        m_LastStart = at;
        // FullDuration is read now, so delay and loops must be set before the tween is added.
        // Endless loops count as one.
        return Add(new Step(at, at + tween.FullDuration, tween, null));
    }

    public Sequence AppendInterval(float seconds)
    {
        Duration += seconds;
        m_LastStart = Duration;
        return this;
    }

    public Sequence AppendCallback(Action callback) => InsertCallback(Duration, callback);

    public Sequence InsertCallback(float at, Action callback) => Add(new Step(at, at, null, callback));

    protected override void Begin() { }

    protected override void Rewind()
    {
        // Goes from last to first, so that where several tweens change one value, the earliest has
        // the last word.
        for (int i = m_Steps.Count - 1; i >= 0; i--)
        {
            m_Steps[i].Tween?.Seek(0);
        }

        m_Reached = -1;
    }

    protected override void Apply(float part, float eased)
    {
        float now = Duration * eased;
        float reached = m_Reached;
        m_Reached = now;
        if (now < reached)
        {
            for (int i = m_Steps.Count - 1; i >= 0; i--)
            {
                m_Steps[i].Tween?.Seek(MathF.Max(0, now - m_Steps[i].Start));
            }

            return;
        }

        for (int i = 0; i < m_Steps.Count && IsAlive; i++)
        {
            var step = m_Steps[i];
            // A callback at 2 runs when the time goes from 1.9 to 2.1, and is skipped afterwards
            // because its end is no longer beyond the reached time. Starting from -1 lets
            // callbacks at 0 run too.
            if (step.Start > now || step.End <= reached)
            {
                continue;
            }

            step.Tween?.Seek(now - step.Start);
            step.Callback?.Invoke();
            if (step.End <= now)
            {
                step.Tween?.RaiseComplete();
            }
        }
    }

    protected override void OnEnd()
    {
        foreach (var step in m_Steps)
        {
            step.Tween?.End();
        }

        base.OnEnd();
    }

    private Sequence Add(Step step)
    {
        // Steps with the same start stay in the order in which they were added. If none starts
        // earlier, -1 + 1 puts the step first.
        int place = m_Steps.FindLastIndex(earlier => earlier.Start <= step.Start) + 1;
        m_Steps.Insert(place, step);
        Duration = MathF.Max(Duration, step.End);
        return this;
    }

    private readonly record struct Step(float Start, float End, Tween? Tween, Action? Callback);
}

public static class SequenceExtension
{
    public static Sequence Sequence(this Scope scope) => scope.Own(new Sequence());
}
