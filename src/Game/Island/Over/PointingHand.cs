namespace Vantry.Game;

/// <summary>A hand that moves up and down and points at something. Its tip is the middle of its lower edge.</summary>
public sealed class PointingHand : UINode
{
    private const float c_Nod = 14;
    private const float c_Time = 0.8f;

    private float m_Time;

    public PointingHand() : base(nameof(PointingHand), 76, 76) => IsTarget = false;

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        m_Time = (m_Time + Clock.Delta) % c_Time;
        var rect = Rect;
        rect.Offset(0, -c_Nod * MathF.Sin(m_Time / c_Time * MathF.PI));
        Sprites.Get("EntityUI/finger").Fit(canvas, rect);
    }
}
