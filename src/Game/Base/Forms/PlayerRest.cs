namespace Vantry.Game;

/// <summary>
/// Tells whether the player rests: no finger is down, and the last touch of the map and the last gain are a moment ago. Everything that opens by itself
/// waits for that.
/// </summary>
internal sealed class PlayerRest
{
    // A player who thinks between two moves isn't interrupted.
    private const double c_ThinkingSeconds = 1.5;
    private const double c_FlightSeconds = 1;

    private double m_ThinkingUntil;
    private double m_LandingUntil;

    public bool IsResting => !Input.IsDown && Clock.Now >= Math.Max(m_ThinkingUntil, m_LandingUntil);

    public void OnTouched() => m_ThinkingUntil = Clock.Now + c_ThinkingSeconds;

    public void DelayForGains() => m_LandingUntil = Clock.Now + c_FlightSeconds;

    /// <summary>Called when a form has closed. Its touches weren't moves on the map, so nothing has to wait after them.</summary>
    public void OnFormClosed() => m_ThinkingUntil = 0;
}
