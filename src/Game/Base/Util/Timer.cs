namespace Vantry.Game;

/// <summary>A countdown that has to be updated by its owner.</summary>
public sealed class Timer
{
    public const float k_defaultTimerTime = 1;

    private readonly RangeF? m_timeRange;
    private float m_timeLeft;
    private float m_originalTime;

    public Timer(float seconds = k_defaultTimerTime) => Set(seconds);

    public Timer(int hours, int minutes, float seconds) => Set(GetSeconds(hours, minutes, seconds));

    public Timer(float min, float max)
        : this(new RangeF(min, max)) { }

    public Timer(RangeF lifeRange)
    {
        m_timeRange = lifeRange;
        Set(lifeRange);
    }

    public float OriginalTime => m_originalTime;
    public float Time => m_timeLeft;
    public float TimeLeft => m_timeLeft;
    public bool Done => m_timeLeft <= 0;
    public bool Going => m_timeLeft > 0;
    public float PercentElapsed => 1 - PercentLeft;
    public float PercentLeft => m_originalTime == 0 ? 0 : m_timeLeft / m_originalTime;

    public static float GetSeconds(int hours, int minutes, float seconds) => hours * 3600 + minutes * 60 + seconds;

    public void Set(float newLifetime) => m_timeLeft = m_originalTime = newLifetime;

    public void Set(RangeF newLifetimeRange) => Set(newLifetimeRange.Random());

    public void SetOriginalTime(float newLifetime)
    {
        m_originalTime = newLifetime;
        m_timeLeft = MathF.Min(m_timeLeft, newLifetime);
    }

    public void Update(float deltaTime, bool clamp = false)
    {
        m_timeLeft -= deltaTime;
        if (clamp)
        {
            m_timeLeft = deltaTime > 0 ? MathF.Max(0, m_timeLeft) : MathF.Min(m_originalTime, m_timeLeft);
        }
    }

    public void AddTime(float deltaTime) => m_timeLeft += deltaTime;

    public void ResetToPercent(float percentLeft) => m_timeLeft = m_originalTime * percentLeft;

    public void Reset() => Set(m_timeRange?.Random() ?? m_originalTime);

    public void Invert() => m_timeLeft = m_originalTime - m_timeLeft;

    public void TimeTravelTo(float updatedTime) => m_timeLeft = updatedTime;

    public override string ToString() => "Timer: " + m_timeLeft.ToString(CultureInfo.InvariantCulture);
}
