namespace Vantry.Game;

/// <summary>A hand that moves up and down and points at something. Its tip is the middle of its lower edge.</summary>
public sealed class PointingHand : UINode
{
    private const float c_NodHeight = 14;
    private const float c_NodSeconds = 0.8f;

    private float m_Time;

    public PointingHand()
        : base(nameof(PointingHand), 76, 76) => IsPressTarget = false;

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        m_Time = (m_Time + Clock.Delta) % c_NodSeconds;
        var rect = Rect;
        rect.Offset(0, -c_NodHeight * MathF.Sin(m_Time / c_NodSeconds * MathF.PI));
        Sprites.Get("EntityUI/finger").DrawFitted(canvas, rect);
    }
}
