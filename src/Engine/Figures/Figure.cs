using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// A jointed figure: plays animations by name, wears skins, faces left or right. On the map and in forms it is the same. Its pose is worked out only
/// when somebody looks.
/// </summary>
public sealed class Figure(FigureData data, FigureSkin skin)
{
    private readonly Matrix3x2[] m_Joints = new Matrix3x2[data.Bones.Length];
    private readonly List<Track> m_Tracks = [new()];
    private bool m_IsPosed;

    public FigureData Data => data;
    public FigureSkin Skin { get; set; } = skin;

    /// <summary>What plays on the first track.</summary>
    public TrackEntry? Current => m_Tracks[0].Current;

    public float TimeScale { get; set; } = 1;

    /// <summary>1 looks left, -1 right.</summary>
    public float ScaleX { get; set; } = 1;
    public SKColor Color { get; set; } = SKColors.White;
    public float DeadGray { get; set; }

    /// <summary>Moves as another figure of its build does, in its own skin: a crowd needs one pose.</summary>
    public Figure? Leader { get; set; }

    public bool HasAnimation(string name) => data.Find(name) != null;

    /// <summary>The seconds of one turn; 0 for an animation that the figure doesn't have.</summary>
    public float GetDuration(string name) => data.Find(name)?.Animation.Duration ?? 0;

    /// <summary>Plays from the start, moving over from what played before. An unknown name leaves the figure as it is.</summary>
    /// <param name="track">Those above the first play over it, on the bones that they name.</param>
    public TrackEntry? SetAnimation(string name, bool loops, float mix = 0.2f, int track = 0) =>
        data.Find(name) is { } clip ? Play(new TrackEntry(clip, loops, mix), track) : null;

    /// <summary>Plays it when what plays now, or was added before, has ended or ended its turn.</summary>
    public TrackEntry? AddAnimation(string name, bool loops, float mix = 0.2f, int track = 0)
    {
        var entry = data.Find(name) is { } clip ? new TrackEntry(clip, loops, mix) : null;
        if (entry != null)
        {
            TrackAt(track).Queue(entry);
        }
        return entry;
    }

    /// <summary>Lets the bones rest, or come back to what the tracks below make of them.</summary>
    public TrackEntry SetEmptyAnimation(float mix = 0.2f, int track = 0) => Play(new TrackEntry(null, false, mix), track);

    public void Update(float seconds)
    {
        m_IsPosed = false;
        for (int i = 0; i < m_Tracks.Count; i++)
        {
            m_Tracks[i].Update(seconds * TimeScale);
        }
    }

    /// <summary>Adds its parts to the batch.</summary>
    /// <param name="toTarget">From the figure's own pixels, y down, standing on the origin.</param>
    internal void Emit(QuadBatch batch, Matrix3x2 toTarget, float alpha = 1)
    {
        var mover = Leader ?? this;
        mover.Pose();
        // Figures are drawn looking right.
        toTarget = Matrix3x2.CreateScale(-ScaleX, 1) * toTarget;
        var color = Color.Fade(alpha);
        byte tone = Tone.Of(DeadGray);
        for (int i = 0; i < m_Joints.Length; i++)
        {
            if (Skin.PartOf(i, mover.Current?.FaceOf(i) ?? 0) is { } part)
            {
                batch.Add(part, mover.m_Joints[i] * toTarget, color, tone);
            }
        }
    }

    private TrackEntry Play(TrackEntry entry, int track)
    {
        TrackAt(track).Play(entry);
        m_IsPosed = false;
        return entry;
    }

    private Track TrackAt(int index)
    {
        while (m_Tracks.Count <= index)
        {
            m_Tracks.Add(new Track());
        }
        return m_Tracks[index];
    }

    private void Pose()
    {
        if (m_IsPosed)
        {
            return;
        }
        m_IsPosed = true;
        int count = data.Bones.Length * FigureData.Sides;
        Span<float> pose = stackalloc float[count], values = stackalloc float[count], shares = stackalloc float[count];
        pose.Clear();
        foreach (var track in m_Tracks)
        {
            track.Apply(pose, values, shares);
        }
        foreach (int i in data.FromTheRoot)
        {
            var bone = data.Bones[i];
            var side = pose.Slice(i * FigureData.Sides, FigureData.Sides);
            var own = Matrix3x2.CreateScale(1 + side[3], 1 + side[4]) * Matrix3x2.CreateRotation(float.DegreesToRadians(side[0]))
                * Matrix3x2.CreateTranslation(bone.X + side[1], bone.Y + side[2]);
            m_Joints[i] = data.Parents[i] < 0 ? own : own * m_Joints[data.Parents[i]];
        }
    }
}
