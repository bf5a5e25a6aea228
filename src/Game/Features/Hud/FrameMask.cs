namespace Vantry.Game;

/// <summary>
/// Catches touches on the buttons around the map while they slide. The map itself is free again after a moment, in which a tap may still have been meant
/// for the form before.
/// </summary>
internal sealed class FrameMask : UINode
{
    private const float c_ReactionSeconds = 0.2f;

    private double m_MapFreeFrom;

    public FrameMask() => IsPressTarget = true;

    /// <param name="seconds">How long the view still moves.</param>
    public void Show(float seconds)
    {
        ActiveSelf = true;
        m_MapFreeFrom = Clock.Now + MathF.Max(seconds, c_ReactionSeconds);
    }

    public override void Pick(Vector2 point, List<UINode> found)
    {
        if (found.Count > 0 || Clock.Now < m_MapFreeFrom)
        {
            base.Pick(point, found);
        }
    }
}
