using System.Numerics;

namespace Vantry.Engine;

/// <summary>One animation as it plays.</summary>
public sealed class TrackEntry(FigureAnimation? animation, bool loops)
{
    /// <summary>It reached its end: once, or at the end of each turn when it loops.</summary>
    public event Action<TrackEntry>? Complete;

    /// <summary>None for the empty animation, in which every bone rests.</summary>
    public FigureAnimation? Animation => animation;
    public string Name => animation?.Name ?? "";
    public bool Loops => loops;
    public float TrackTime { get; set; }

    internal bool IsOver => animation == null || !loops && TrackTime >= animation.Duration;

    internal void Advance(float seconds)
    {
        if (animation == null || IsOver)
        {
            return;
        }
        float before = TrackTime;
        TrackTime += seconds;
        if ((int)(TrackTime / animation.Duration) > (int)(before / animation.Duration))
        {
            Complete?.Invoke(this);
        }
    }
}

/// <summary>A jointed figure: plays animations by name, wears skins, faces left or right. On the map and in forms it is the same.</summary>
public sealed class Figure(FigureData data)
{
    private readonly Matrix3x2[] m_Joints = new Matrix3x2[data.Bones.Length];
    private readonly float[] m_Angles = new float[data.Bones.Length];
    private readonly Queue<(string Name, bool Loops)> m_Next = [];
    private TrackEntry? m_Former;
    private float m_Mix, m_MixLeft, m_Bob, m_Size;

    public FigureData Data => data;
    public FigureSkin? Skin { get; set; }
    public TrackEntry? Current { get; private set; }

    public float TimeScale { get; set; } = 1;

    /// <summary>1 looks left, -1 right.</summary>
    public float ScaleX { get; set; } = 1;
    public SKColor Color { get; set; } = SKColors.White;
    public float DeadGray { get; set; }

    public bool HasAnimation(string name) => data.Find(name) != null;

    /// <summary>The seconds of one turn; 0 for an animation that the figure doesn't have.</summary>
    public float GetDuration(string name) => data.Find(name)?.Duration ?? 0;

    /// <summary>Plays from the start, moving over from what played before. An unknown name leaves the figure as it is.</summary>
    public TrackEntry? SetAnimation(string name, bool loops, float mix = 0.2f) => data.Find(name) is { } animation ? Enter(new TrackEntry(animation, loops), mix) : null;

    /// <summary>Plays it when what plays now has ended, or ended its turn.</summary>
    public void AddAnimation(string name, bool loops) => m_Next.Enqueue((name, loops));

    public TrackEntry SetEmptyAnimation(float mix = 0.2f) => Enter(new TrackEntry(null, false), mix);

    public void Update(float seconds)
    {
        seconds *= TimeScale;
        Current?.Advance(seconds);
        m_Former?.Advance(seconds);
        m_MixLeft = MathF.Max(0, m_MixLeft - seconds);
        if (m_Next.Count > 0 && (Current == null || Current.IsOver || Current.Loops && Current.TrackTime >= Current.Animation!.Duration))
        {
            var (name, loops) = m_Next.Dequeue();
            var rest = m_Next.ToArray();
            SetAnimation(name, loops);
            Array.ForEach(rest, m_Next.Enqueue);
        }
        Pose();
    }

    /// <summary>Hands over each part with the matrix that maps its pixels, y down, to the figure's own space.</summary>
    internal void EachPart<T>(T target, Action<T, Sprite, Matrix3x2> draw)
    {
        if (Skin == null)
        {
            return;
        }
        string face = Current?.Animation?.Face ?? "awake";
        // Figures are drawn looking right.
        float size = 1 + m_Size / 100;
        var whole = Matrix3x2.CreateScale(-ScaleX * size, size) * Matrix3x2.CreateTranslation(0, -m_Bob);
        for (int i = 0; i < data.Bones.Length; i++)
        {
            if (Skin.PartOf(data.Bones[i].Name, face) is { } part)
            {
                draw(target, part, m_Joints[i] * whole);
            }
        }
    }

    private TrackEntry Enter(TrackEntry entry, float mix)
    {
        m_Next.Clear();
        m_Former = mix > 0 ? Current : null;
        (m_Mix, m_MixLeft) = (mix, m_Former == null ? 0 : mix);
        Current = entry;
        return entry;
    }

    private void Pose()
    {
        Array.Clear(m_Angles);
        (m_Bob, m_Size) = (0, 0);
        float former = m_Mix > 0 ? m_MixLeft / m_Mix : 0;
        Add(Current, 1 - former);
        if (former > 0)
        {
            Add(m_Former, former);
        }
        for (int i = 0; i < m_Joints.Length; i++)
        {
            m_Joints[i] = Joint(i);
        }
    }

    private Matrix3x2 Joint(int index)
    {
        var bone = data.Bones[index];
        var own = Matrix3x2.CreateRotation(float.DegreesToRadians(m_Angles[index])) * Matrix3x2.CreateTranslation(bone.X, bone.Y);
        return data.Parents[index] < 0 ? own : own * Joint(data.Parents[index]);
    }

    private void Add(TrackEntry? entry, float weight)
    {
        if (entry?.Animation is not { } animation)
        {
            return;
        }
        float turn = entry.Loops ? entry.TrackTime / animation.Duration : Math.Clamp(entry.TrackTime / animation.Duration, 0, 1);
        foreach (var swing in animation.Swings)
        {
            float value = (swing.Angle + swing.Width * MathF.Sin((turn + swing.Phase) * MathF.Tau)) * weight;
            switch (swing.Bone)
            {
                case "bob":
                    m_Bob += MathF.Abs(value);
                    break;
                case "size":
                    m_Size += value;
                    break;
                default:
                    if (data.IndexOf(swing.Bone) is var index and >= 0)
                    {
                        m_Angles[index] += value;
                    }
                    break;
            }
        }
    }
}
