namespace Vantry.Engine;

/// <summary>One playing animation.</summary>
public sealed class TrackEntry
{
    private readonly FigureData.Clip? m_Clip;

    internal TrackEntry(FigureData.Clip? clip, bool loops, float mix)
    {
        m_Clip = clip;
        Loops = loops;
        Mix = mix;
    }

    /// <summary>Raised at the end of the animation, or at the end of each turn if it loops.</summary>
    public event Action<TrackEntry>? Complete;

    /// <summary>Raised when another animation plays in its place.</summary>
    public event Action<TrackEntry>? Disposed;

    /// <summary>Null for the empty animation, in which every bone rests.</summary>
    public FigureAnimation? Animation => m_Clip?.Animation;
    public string Name => Animation?.Name ?? "";
    public float Duration => Animation?.Duration ?? 0;
    public bool Loops { get; }
    public double TrackTime { get; set; }
    public float TimeScale { get; set; } = 1;

    /// <summary>The seconds of blending over from the animation before.</summary>
    public float Mix { get; set; }

    internal bool IsOver => !Loops && TrackTime >= Duration;

    /// <summary>The part of the turn that has passed, from 0 to 1.</summary>
    private float Progress => Duration <= 0 ? 1 : (float)(Loops ? TrackTime / Duration % 1 : Math.Clamp(TrackTime / Duration, 0, 1));

    /// <summary>Returns true if the animation has reached its end or the end of a turn.</summary>
    internal bool Advance(float seconds)
    {
        double before = TrackTime;
        TrackTime += seconds * TimeScale;
        return Duration > 0
            && (Loops ? Math.Floor(TrackTime / Duration) > Math.Floor(before / Duration) : before < Duration && TrackTime >= Duration);
    }

    internal void RaiseComplete() => Complete?.Invoke(this);

    internal void RaiseDisposed() => Disposed?.Invoke(this);

    internal int FaceOf(int bone) => m_Clip?.FaceOf(bone, Progress) ?? 0;

    /// <summary>Adds the animation's values to the bones' properties, weighted by its share, and sums up the shares.</summary>
    internal void AddTo(Span<float> values, Span<float> shares, float share)
    {
        if (m_Clip == null)
        {
            return;
        }

        float progress = Progress;
        for (int i = 0; i < m_Clip.Targets.Length; i++)
        {
            int target = m_Clip.Targets[i];
            values[target] += m_Clip.Animation.Curves[i].At(progress) * share;
            shares[target] += share;
        }
    }
}

/// <summary>One track of a figure: the current animation, the one before it, and those that come next.</summary>
internal sealed class Track
{
    private readonly Queue<TrackEntry> m_Next = [];
    private TrackEntry? m_Previous;
    private float m_SinceStart;

    public TrackEntry? Current { get; private set; }

    public void Play(TrackEntry entry)
    {
        m_Next.Clear();
        Enter(entry);
    }

    public void Queue(TrackEntry entry) => m_Next.Enqueue(entry);

    public void Update(float seconds)
    {
        m_SinceStart += seconds;
        m_Previous = m_SinceStart < Current?.Mix ? m_Previous : null;
        m_Previous?.Advance(seconds);
        float overrun = 0;
        if (Current is { } current && current.Advance(seconds))
        {
            overrun = (float)(current.TrackTime % current.Duration);
            current.RaiseComplete();
            if (current != Current)
            {
                return;
            }
        }
        else if (Current is { IsOver: false })
        {
            return;
        }

        if (m_Next.TryDequeue(out var next))
        {
            Enter(next);
            // The next animation begins with the time by which the last one went past its end.
            next.TrackTime = overrun;
            m_SinceStart = overrun;
        }
    }

    /// <summary>Blends this track's animations over the pose from the tracks below.</summary>
    public void Apply(Span<float> pose, Span<float> values, Span<float> shares)
    {
        if (Current == null)
        {
            return;
        }

        float share = Current.Mix <= 0 || m_Previous == null ? 1 : Math.Clamp(m_SinceStart / Current.Mix, 0, 1);
        values.Clear();
        shares.Clear();
        Current.AddTo(values, shares, share);
        if (share < 1)
        {
            m_Previous!.AddTo(values, shares, 1 - share);
        }

        for (int i = 0; i < pose.Length; i++)
        {
            pose[i] = pose[i] * (1 - shares[i]) + values[i];
        }
    }

    private void Enter(TrackEntry entry)
    {
        m_Previous = Current;
        Current = entry;
        m_SinceStart = 0;
        m_Previous?.RaiseDisposed();
    }
}
