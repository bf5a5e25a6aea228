namespace Vantry.Game;

/// <summary>Shows on the ground where a guide's finger taps or takes hold.</summary>
internal sealed class TapRing() : UINode(nameof(TapRing), 150, 75)
{
    /// <summary>0 while the finger is in the air.</summary>
    public float Press { get; set; }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        if (Press > 0)
        {
            float width = Width / 2 * (0.4f + 0.6f * Press), height = Height / 2 * (0.4f + 0.6f * Press);
            canvas.DrawOval(0, 0, width, height, Pen.Fill(Theme.Buy.Fade(0.35f * Press * alpha)));
            canvas.DrawOval(0, 0, width, height, Pen.Line(SKColors.White.Fade(Press * alpha), 5));
        }
    }
}
