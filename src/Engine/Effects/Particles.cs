using System.Numerics;

namespace Vantry.Engine;

/// <summary>A playing effect in its own space, in pixels with y pointing down. It is the same on the map and in forms.</summary>
public sealed class Particles
{
    private const float c_PopSpeed = 9;
    private const float c_FadeInRate = 8;

    private readonly Emitter[] m_Emitters;

    public Particles(EffectData data)
    {
        var random = new Random();
        m_Emitters = [.. data.With.Select(Effects.Find).OfType<EffectData>().Append(data).Select(each => new Emitter(this, each, random))];
        Reach = m_Emitters.Max(static emitter => emitter.Data.Reach);
    }

    /// <summary>The number of particles relative to the usual number.</summary>
    public float Density { get; set; } = 1;

    /// <summary>A colour that tints all particles. White changes nothing.</summary>
    public SKColor Tint { get; set; } = SKColors.White;

    /// <summary>The point to which all particles fly, and what is called when one arrives.</summary>
    public Vector2? Target { get; set; }
    public Action? Arrived { get; set; }

    /// <summary>Whether the last particle is gone and no more will come.</summary>
    public bool IsOver => Array.TrueForAll(m_Emitters, static emitter => emitter.IsOver);

    /// <summary>The largest distance of a particle from the middle.</summary>
    public float Reach { get; }

    public void Update(float seconds)
    {
        foreach (var emitter in m_Emitters)
        {
            emitter.Update(seconds);
        }
    }

    /// <summary>Moves weather when the camera moves, so that it stays in place on the map. What leaves the view comes in again on the other side.</summary>
    internal void Shift(Vector2 by)
    {
        foreach (var emitter in m_Emitters)
        {
            emitter.Shift(by);
        }
    }

    internal void AddToBatch(QuadBatch batch, Matrix3x2 toTarget, float alpha = 1)
    {
        foreach (var emitter in m_Emitters)
        {
            emitter.AddToBatch(batch, toTarget, alpha);
        }
    }

    private struct Particle
    {
        public Vector2 Place;
        public Vector2 Velocity;
        public float Age;
        public float Life;
        public float Angle;
        public float Spin;
        public float Phase;
        public Sprite Picture;
        public SKColor Color;
    }

    private sealed class Emitter(Particles owner, EffectData data, Random random)
    {
        private const float c_Margin = 40;

        private readonly List<Particle> m_Alive = [];
        private readonly Sprite[] m_Pictures = [.. data.Pictures.Select(Sprites.Get)];
        private float m_Time = -data.Delay;
        private float m_Due = data.Lasts == 0 ? 0 : 1;
        private bool m_HasBurst;

        public EffectData Data => data;
        public bool IsOver => m_Alive.Count == 0 && m_HasBurst && !Lasts;

        private bool Lasts => data.Lasts < 0 || m_Time < data.Lasts;

        // The size of the view in design pixels, also of a wide window.
        private static Vector2 Sight => new(Screen.DesignSize.Y / Screen.Height * Screen.Width, Screen.DesignSize.Y);

        public void Update(float seconds)
        {
            m_Time += seconds;
            if (!m_HasBurst && m_Time >= 0)
            {
                m_HasBurst = true;
                Add(data.Burst * owner.Density);
            }

            if (m_HasBurst && Lasts)
            {
                m_Due += data.Rate * seconds * owner.Density * (data.IsEverywhere ? Sight.X / Screen.DesignSize.X : 1);
                float count = MathF.Floor(m_Due);
                Add(count);
                m_Due -= count;
            }

            for (int i = m_Alive.Count - 1; i >= 0; i--)
            {
                var particle = m_Alive[i];
                particle.Age += seconds;
                if (particle.Age >= particle.Life)
                {
                    m_Alive[i] = m_Alive[^1];
                    m_Alive.RemoveAt(m_Alive.Count - 1);
                    if (owner.Target != null)
                    {
                        owner.Arrived?.Invoke();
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

        public void Shift(Vector2 by)
        {
            var half = Sight / 2 + new Vector2(c_Margin);
            for (int i = 0; data.IsEverywhere && i < m_Alive.Count; i++)
            {
                var particle = m_Alive[i];
                var place = particle.Place + by;
                particle.Place = new Vector2(Wrap(particle.Place.X, place.X, half.X), Wrap(particle.Place.Y, place.Y, half.Y));
                m_Alive[i] = particle;
            }

            // Only particles that were in sight are wrapped. The others are still on their way into the view.
            static float Wrap(float from, float to, float half) =>
                MathF.Abs(from) > half || MathF.Abs(to) <= half ? to : MathF.IEEERemainder(to, half * 2);
        }

        public void AddToBatch(QuadBatch batch, in Matrix3x2 toTarget, float alpha)
        {
            foreach (var particle in m_Alive)
            {
                float t = particle.Age / particle.Life;
                var place = particle.Place + new Vector2(MathF.Sin(particle.Age * 2.5f + particle.Phase) * data.Sway, 0);
                float visible = MathF.Min(1, (1 - t) / (1 - data.Fades));
                if (owner.Target is { } end)
                {
                    // Particles first fly outwards, then faster and faster to the target.
                    place = Vector2.Lerp(place, end, t * t * t);
                    visible = 1;
                }

                // Particles grow quickly when they appear, and those of weather fade in.
                float size = float.Lerp(data.From, data.To, t) * (data.IsEverywhere ? 1 : MathF.Min(1, 0.3f + particle.Age * c_PopSpeed));
                visible *= data.IsEverywhere ? MathF.Min(1, t * c_FadeInRate) : 1;
                var matrix = Matrix3x2.CreateScale(size) * Matrix3x2.CreateRotation(particle.Angle) * Matrix3x2.CreateTranslation(place);
                batch.Add(particle.Picture, matrix * toTarget, particle.Color.Fade(visible * alpha));
            }
        }

        private void Add(float count)
        {
            for (int i = 0; i < count; i++)
            {
                float angle = float.DegreesToRadians(data.Direction + (random.NextSingle() - 0.5f) * data.Spread);
                float speed = data.Speed * (0.6f + random.NextSingle() * 0.8f);
                float life = data.Life * (0.75f + random.NextSingle() * 0.5f);
                var velocity = new Vector2(MathF.Cos(angle), -MathF.Sin(angle)) * speed;
                var place =
                    (new Vector2(random.NextSingle(), random.NextSingle()) - new Vector2(0.5f))
                    * (data.IsEverywhere ? Sight : new Vector2(data.Width, data.Height));
                m_Alive.Add(
                    new Particle
                    {
                        // Weather comes from outside the view, so its particles begin somewhere on their way.
                        Place = data.IsEverywhere ? place - velocity * life * random.NextSingle() : place,
                        Velocity = velocity,
                        Life = life,
                        Angle = data.Spin == 0 ? 0 : random.NextSingle() * MathF.Tau,
                        Spin = float.DegreesToRadians(data.Spin) * (random.NextSingle() * 2 - 1),
                        Phase = random.NextSingle() * MathF.Tau,
                        Picture = m_Pictures[random.Next(m_Pictures.Length)],
                        Color = owner.Tint == SKColors.White ? data.Colors[random.Next(data.Colors.Length)] : owner.Tint,
                    }
                );
            }
        }
    }
}
