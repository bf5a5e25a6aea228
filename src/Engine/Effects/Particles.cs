using System.Numerics;

namespace Vantry.Engine;

/// <summary>Particles of one effect, in its own space: pixels, y down.</summary>
public sealed class Particles(EffectData data, int seed = 0)
{
    private readonly Random m_Random = seed == 0 ? new Random() : new Random(seed);
    private readonly List<Particle> m_Alive = [];
    private readonly Sprite[] m_Pictures = [.. data.Pictures.Select(Sprites.Get)];
    private float m_Time, m_Due;
    private bool m_HasBurst;

    public EffectData Data => data;

    /// <summary>A part of the usual number.</summary>
    public float Density { get; set; } = 1;
    public SKColor Tint { get; set; } = SKColors.White;

    /// <summary>No new ones come, and the last has gone.</summary>
    public bool IsOver => m_HasBurst && m_Alive.Count == 0 && (IsStopped || data.Lasts >= 0 && m_Time >= data.Lasts);

    /// <summary>Lets those that are there finish.</summary>
    public bool IsStopped { get; set; }

    /// <summary>Where all fly to, and who is told of each arrival.</summary>
    public Vector2? Target { get; set; }
    public Action? Arrived { get; set; }

    public void Update(float seconds)
    {
        m_Time += seconds;
        if (!m_HasBurst)
        {
            m_HasBurst = true;
            Add(data.Burst * Density);
        }
        if (!IsStopped && (data.Lasts < 0 || m_Time < data.Lasts))
        {
            m_Due += data.Rate * seconds * Density;
            Add(MathF.Floor(m_Due));
            m_Due -= MathF.Floor(m_Due);
        }
        for (int i = m_Alive.Count - 1; i >= 0; i--)
        {
            var particle = m_Alive[i];
            particle.Age += seconds;
            if (particle.Age >= particle.Life)
            {
                m_Alive[i] = m_Alive[^1];
                m_Alive.RemoveAt(m_Alive.Count - 1);
                if (Target != null)
                {
                    Arrived?.Invoke();
                }
                continue;
            }
            particle.Velocity.Y += data.Gravity * seconds;
            particle.Velocity *= MathF.Max(0, 1 - data.Drag * seconds);
            particle.Place += particle.Velocity * seconds;
            particle.Angle += particle.Spin * seconds;
            m_Alive[i] = particle;
        }
    }

    internal void Each<T>(T target, Action<T, Sprite, Matrix3x2, SKColor> draw)
    {
        foreach (var particle in m_Alive)
        {
            float t = particle.Age / particle.Life;
            var place = particle.Place + new Vector2(MathF.Sin(particle.Age * 2.5f + particle.Phase) * data.Sway, 0);
            if (Target is { } end)
            {
                // First outwards, then faster and faster to the target.
                place = Vector2.Lerp(place, end, t * t * t);
            }
            float size = data.From + (data.To - data.From) * t;
            var color = particle.Color.Fade(t > 0.75f && Target == null ? (1 - t) * 4 : 1);
            draw(target, m_Pictures[particle.Picture], Matrix3x2.CreateScale(size) * Matrix3x2.CreateRotation(particle.Angle) * Matrix3x2.CreateTranslation(place), color);
        }
    }

    private void Add(float count)
    {
        for (int i = 0; i < count; i++)
        {
            float way = float.DegreesToRadians(data.Direction + (m_Random.NextSingle() - 0.5f) * data.Spread), speed = data.Speed * (0.6f + m_Random.NextSingle() * 0.8f);
            var color = data.Colors[m_Random.Next(data.Colors.Length)];
            m_Alive.Add(new Particle
            {
                Place = new Vector2((m_Random.NextSingle() - 0.5f) * data.Width, (m_Random.NextSingle() - 0.5f) * data.Height),
                Velocity = new Vector2(MathF.Cos(way), -MathF.Sin(way)) * speed,
                Life = data.Life * (0.75f + m_Random.NextSingle() * 0.5f),
                Angle = data.Spin == 0 ? 0 : m_Random.NextSingle() * MathF.Tau,
                Spin = float.DegreesToRadians(data.Spin) * (m_Random.NextSingle() * 2 - 1),
                Phase = m_Random.NextSingle() * MathF.Tau,
                Picture = m_Random.Next(m_Pictures.Length),
                Color = Tint == SKColors.White ? color : Tint
            });
        }
    }

    private struct Particle
    {
        public Vector2 Place, Velocity;
        public float Age, Life, Angle, Spin, Phase;
        public int Picture;
        public SKColor Color;
    }
}
