namespace Vantry.Engine;

/// <summary>The base class of everything that is advanced each frame until it ends.</summary>
public abstract class Motion : Owned
{
    /// <summary>The object that the motion belongs to. All motions of a target can be paused or ended together.</summary>
    public object? Target { get; set; }

    public bool IsPaused { get; set; }

    /// <summary>Whether the motion uses real time, so that it goes on while the game is paused.</summary>
    public bool UsesRealTime { get; set; }

    /// <summary>The real time at which the motion began.</summary>
    internal double StartTime { get; } = Clock.RealNow;

    protected Motion() => Motions.Add(this);

    internal abstract void Advance(float seconds);

    protected override void OnEnd() { }
}

/// <summary>Advances all motions: first timers and routines, then tweens.</summary>
public sealed class Motions : FrameworkComponent
{
    private const double c_SecondsBeforeOpening = 0.12;

    private static List<Motion> s_Running = [];
    private static double s_PausedSince = double.MaxValue;

    public override FrameStep Step => FrameStep.Timers;

    /// <summary>The number of motions, including those that ended in this frame.</summary>
    public static int Count => s_Running.Count;

    /// <summary>Ends all motions of this target without completing them.</summary>
    public static void EndAll(object target)
    {
        for (int i = s_Running.Count - 1; i >= 0; i--)
        {
            if (ReferenceEquals(s_Running[i].Target, target))
            {
                s_Running[i].End();
            }
        }
    }

    public static void PauseAll(object target, bool pause = true)
    {
        foreach (var motion in s_Running)
        {
            if (ReferenceEquals(motion.Target, target))
            {
                motion.IsPaused = pause;
            }
        }
    }

    internal static void Add(Motion motion) => s_Running.Add(motion);

    /// <summary>Pauses tweens that began since a form opened or just before, because they show the form, or hide what was there before it.</summary>
    internal static void PauseTweensSince(double opened) => s_PausedSince = Math.Min(s_PausedSince, opened - c_SecondsBeforeOpening);

    internal static void ResumeTweens() => s_PausedSince = double.MaxValue;

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        // Tweens that timers and routines start begin in this frame, and all other new motions in the next.
        Advance(tweens: false, elapseSeconds, realElapseSeconds);
        Advance(tweens: true, elapseSeconds, realElapseSeconds);
        s_Running.RemoveAll(static motion => !motion.IsAlive);
    }

    protected internal override void OnShutdown()
    {
        foreach (var motion in s_Running.ToArray())
        {
            motion.End();
        }

        s_Running = [];
        ResumeTweens();
    }

    private static void Advance(bool tweens, float elapseSeconds, float realElapseSeconds)
    {
        int count = s_Running.Count;
        for (int i = 0; i < count; i++)
        {
            var motion = s_Running[i];
            if (motion is Tween != tweens || !motion.IsAlive || motion.IsPaused || tweens && motion.StartTime >= s_PausedSince)
            {
                continue;
            }

            try
            {
                motion.Advance(motion.UsesRealTime ? realElapseSeconds : elapseSeconds);
            }
            catch (Exception error)
            {
                Log.Error(error, motion.Target?.ToString() ?? motion.GetType().Name);
                motion.End();
            }
        }
    }
}
