namespace Vantry.Game;

/// <summary>
/// Remembers where and when the player has claimed something last. A player who claims one reward after the other taps quickly at one place, and these taps
/// must not leave the page or open a description when another button appears there.
/// </summary>
public sealed class ClaimStreak : SingLeton<ClaimStreak>
{
    private const float c_MaxPauseSeconds = 1.2f;
    private const float c_MaxDistance = 40;

    private double m_LastClaimTime = double.MinValue;
    private Vector2 m_LastClaimPosition;

    /// <summary>Whether the current click was meant for what is there now. If not, the player is still claiming.</summary>
    public static bool IsOver =>
        Clock.Now > Instance.m_LastClaimTime + c_MaxPauseSeconds
        || Vector2.Distance(Framework.Get<Pointers>().LastClickPosition, Instance.m_LastClaimPosition) > c_MaxDistance;

    /// <param name="place">Where the player has clicked to claim.</param>
    internal static void RecordClaim(Vector2 place)
    {
        Instance.m_LastClaimTime = Clock.Now;
        Instance.m_LastClaimPosition = place;
    }
}
