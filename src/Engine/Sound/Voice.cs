namespace Vantry.Engine;

/// <summary>One sound that plays. The main thread sets what it shall do; the mixer reads it.</summary>
internal sealed class Voice(SoundClip clip, SoundGroup group)
{
    private double m_Position;
    private float m_Fade = 1, m_FadeTarget = 1, m_FadeStep;

    public SoundGroup Group => group;
    public SoundClip Clip => clip;
    public bool Loops { get; init; }
    public float Volume { get; init; } = 1;
    public float Speed { get; init; } = 1;
    public int Priority { get; init; }

    /// <summary>-1 left, 1 right; and how much of it is heard from there.</summary>
    public float Pan { get; set; }
    public float Nearness { get; set; } = 1;

    public bool IsOver { get; private set; }
    public bool IsPaused { get; private set; }

    private bool m_EndsFaded, m_PausesFaded;

    public void FadeIn(float seconds)
    {
        IsPaused = m_PausesFaded = false;
        (m_Fade, m_FadeTarget) = (seconds > 0 ? 0 : 1, 1);
        m_FadeStep = seconds > 0 ? 1 / (seconds * Mixer.Rate) : 1;
    }

    public void Stop(float seconds)
    {
        m_EndsFaded = true;
        FadeOut(seconds);
    }

    public void Pause(float seconds)
    {
        m_PausesFaded = true;
        FadeOut(seconds);
    }

    /// <summary>Adds its next samples.</summary>
    public void Mix(Span<float> output)
    {
        if (IsPaused || IsOver)
        {
            return;
        }
        float[] samples = clip.Samples;
        int frames = samples.Length / 2;
        float volume = Volume * Nearness * group.Loudness, left = volume * MathF.Min(1, 1 - Pan), right = volume * MathF.Min(1, 1 + Pan);
        for (int i = 0; i < output.Length; i += 2)
        {
            if (m_Position >= frames)
            {
                if (!Loops || frames == 0)
                {
                    IsOver = true;
                    return;
                }
                m_Position -= frames;
            }
            if (m_Fade != m_FadeTarget)
            {
                m_Fade = m_Fade < m_FadeTarget ? MathF.Min(m_FadeTarget, m_Fade + m_FadeStep) : MathF.Max(m_FadeTarget, m_Fade - m_FadeStep);
            }
            if (m_Fade <= 0 && m_FadeTarget <= 0)
            {
                (IsOver, IsPaused) = (m_EndsFaded, m_PausesFaded && !m_EndsFaded);
                return;
            }
            int at = (int)m_Position * 2;
            output[i] += samples[at] * left * m_Fade;
            output[i + 1] += samples[at + 1] * right * m_Fade;
            m_Position += Speed;
        }
    }

    private void FadeOut(float seconds)
    {
        m_FadeTarget = 0;
        m_FadeStep = seconds > 0 ? 1 / (seconds * Mixer.Rate) : 1;
    }
}
