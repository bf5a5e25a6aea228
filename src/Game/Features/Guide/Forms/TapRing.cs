namespace Vantry.Game;

/// <summary>The ring on the ground where a guide's finger taps.</summary>
internal sealed class TapRing() : UINode(nameof(TapRing), 150, 75)
{
    /// <summary>How firmly the finger presses; 0 while it doesn't touch the ground.</summary>
    public float Press { get; set; }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        if (Press > 0)
        {
            float width = Width / 2 * (0.4f + 0.6f * Press);
            float height = Height / 2 * (0.4f + 0.6f * Press);
            canvas.DrawOval(0, 0, width, height, Pen.Fill(Theme.Buy.Fade(0.35f * Press * alpha)));
            canvas.DrawOval(0, 0, width, height, Pen.Line(SKColors.White.Fade(Press * alpha), 5));
        }
    }
}
