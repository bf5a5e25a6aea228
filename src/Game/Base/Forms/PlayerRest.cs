namespace Vantry.Game;

/// <summary>
/// Whatever comes by itself waits until the player rests: no finger is down, and the last touch of the map and the last gain are a moment ago.
/// </summary>
internal sealed class PlayerRest
{
    // Somebody who thinks between two moves needs a second or two.
    private const double c_Thought = 1.5;
    private const double c_Flight = 1;

    private double m_Thought;
    private double m_Landing;

    public bool IsHere => !Input.IsDown && Clock.Now >= Math.Max(m_Thought, m_Landing);

    public void Touch() => m_Thought = Clock.Now + c_Thought;
    public void LetLand() => m_Landing = Clock.Now + c_Flight;

    /// <summary>A form has closed. Touches of it were no play, so nothing waits for them.</summary>
    public void EndForm() => m_Thought = 0;
}
