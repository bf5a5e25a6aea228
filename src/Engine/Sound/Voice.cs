namespace Vantry.Engine;

/// <summary>A playing sound. The main thread sets its values, and the mixer reads them on another thread.</summary>
internal sealed class Voice(SoundClip clip, SoundGroup group)
{
    // An immutable object, so that the mixer never reads half of a change.
    private volatile Fade m_Fade = new(1, 0, isLast: false);
    private float m_Level = 1;
    private float m_Left = -1;
    private float m_Right;
    private double m_Position;

    public bool Loops { get; init; }
    public float Volume { get; init; } = 1;
    public float Speed { get; init; } = 1;

    /// <summary>From -1 (left) to 1 (right), and the factor by which distance lowers the volume.</summary>
    public float Pan { get; set; }
    public float Nearness { get; set; } = 1;

    public bool IsOver { get; private set; }

    /// <summary>Begins at volume 0.</summary>
    public void Start(float fadeInSeconds)
    {
        m_Level = 0;
        Resume(fadeInSeconds);
    }

    public void Resume(float fadeInSeconds) => m_Fade = new Fade(1, fadeInSeconds, isLast: false);

    public void Pause(float fadeOutSeconds) => m_Fade = new Fade(0, fadeOutSeconds, isLast: false);

    public void Stop(float fadeOutSeconds) => m_Fade = new Fade(0, fadeOutSeconds, isLast: true);

    /// <summary>Advances the voice without playing it, so that it ends on time.</summary>
    public void Skip(int moments)
    {
        var fade = m_Fade;
        if (m_Level <= 0 && fade.Target <= 0)
        {
            IsOver |= fade.IsLast;
            return;
        }

        m_Level =
            m_Level < fade.Target
                ? MathF.Min(fade.Target, m_Level + fade.Step * moments)
                : MathF.Max(fade.Target, m_Level - fade.Step * moments);
        m_Position += (double)Speed * clip.Rate / Mixer.Rate * moments;
        IsOver |= m_Position >= clip.Total && (!Loops || clip.Total == 0);
    }

    /// <summary>Adds the next samples to the output, left and right in turn.</summary>
    public void Mix(Span<float> output)
    {
        var fade = m_Fade;
        if (m_Level <= 0 && fade.Target <= 0)
        {
            IsOver |= fade.IsLast;
            return;
        }

        // The volume changes gradually, because a jump would be heard as a click.
        float volume = Volume * Nearness * group.Loudness / short.MaxValue;
        float left = volume * MathF.Min(1, 1 - Pan);
        float right = volume * MathF.Min(1, 1 + Pan);
        if (m_Left < 0)
        {
            m_Left = left;
            m_Right = right;
        }

        float leftStep = (left - m_Left) * 2 / output.Length;
        float rightStep = (right - m_Right) * 2 / output.Length;
        double speed = (double)Speed * clip.Rate / Mixer.Rate;
        clip.DecodeAhead(ref m_Position, (int)(speed * output.Length / 2) + 2, Loops);
        short[] samples = clip.Samples;
        int channels = clip.Channels;
        int length = clip.Length;
        int other = Math.Min(1, channels - 1);
        for (int i = 0; i < output.Length; i += 2)
        {
            if (m_Position >= length)
            {
                if (!Loops || length == 0)
                {
                    IsOver = true;
                    return;
                }

                m_Position %= length;
            }

            m_Level = m_Level < fade.Target ? MathF.Min(fade.Target, m_Level + fade.Step) : MathF.Max(fade.Target, m_Level - fade.Step);
            m_Left += leftStep;
            m_Right += rightStep;
            int at = (int)m_Position;
            int next = at + 1;
            if (next >= length)
            {
                next = Loops ? 0 : at;
            }

            float part = (float)(m_Position - at);
            at *= channels;
            next *= channels;
            output[i] += (samples[at] + (samples[next] - samples[at]) * part) * m_Left * m_Level;
            output[i + 1] += (samples[at + other] + (samples[next + other] - samples[at + other]) * part) * m_Right * m_Level;
            m_Position += speed;
        }
    }

    /// <summary>A gradual change to a volume, after which the voice may end.</summary>
    private sealed class Fade(float target, float seconds, bool isLast)
    {
        public float Target => target;
        public bool IsLast => isLast;
        public float Step { get; } = seconds > 0 ? 1 / (seconds * Mixer.Rate) : 1;
    }
}
