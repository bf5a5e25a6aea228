namespace Vantry.Game;

/// <summary>Whoever takes one reward after the other doesn't want to leave when another button comes up under the finger.</summary>
internal sealed class TakingHabit
{
    private const float c_Time = 1.2f;

    private double m_Last = -c_Time;

    public bool IsOver => Clock.Now > m_Last + c_Time;

    public void Take() => m_Last = Clock.Now;
}
