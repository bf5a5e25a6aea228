namespace Vantry.Game;

/// <summary>
/// Whatever comes by itself waits until the player rests: no finger is down, and the last touch of the map and the last gain are a moment ago.
/// </summary>
internal sealed class PlayerRest
{
    // Somebody who thinks between two moves needs a second or two.
    private const double c_ThinkingSeconds = 1.5;
    private const double c_FlightSeconds = 1;

    private double m_ThinkingUntil;
    private double m_LandingUntil;

    public bool IsResting => !Input.IsDown && Clock.Now >= Math.Max(m_ThinkingUntil, m_LandingUntil);

    public void OnTouched() => m_ThinkingUntil = Clock.Now + c_ThinkingSeconds;

    public void DelayForGains() => m_LandingUntil = Clock.Now + c_FlightSeconds;

    /// <summary>A form has closed. Touches of it were no play, so nothing waits for them.</summary>
    public void OnFormClosed() => m_ThinkingUntil = 0;
}
