namespace Vantry.Game;

/// <summary>Whoever takes one reward after the other doesn't want to leave, or to read about what he has taken, when something else comes up under the finger.</summary>
public sealed class ClaimStreak : SingLeton<ClaimStreak>
{
    private const float c_MaxPauseSeconds = 1.2f;
    private const float c_MaxDistance = 40;

    private double m_Last = double.MinValue;
    private Vector2 m_Place;

    /// <summary>Whether the click that is handled now was meant for what lies there. One that wasn't shows that the player goes on.</summary>
    public static bool AcceptClick()
    {
        bool isOver =
            Clock.Now > Instance.m_Last + c_MaxPauseSeconds
            || Vector2.Distance(Framework.Get<Pointers>().LastClickPosition, Instance.m_Place) > c_MaxDistance;
        if (!isOver)
        {
            Continue();
        }

        return isOver;
    }

    /// <summary>Called when something else has come up under the finger.</summary>
    public static void Continue() => Instance.m_Last = Clock.Now;

    /// <param name="place">The place of the click that has taken something.</param>
    public static void RecordClaim(Vector2 place) => (Instance.m_Last, Instance.m_Place) = (Clock.Now, place);
}
