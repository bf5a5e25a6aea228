namespace Vantry.Game;

/// <summary>How far a time has gone, seen from afar: a small clock that hides little. Who comes nearer reads the time itself.</summary>
/// <param name="icon">What it is that takes its time.</param>
/// <param name="color">Of its face.</param>
internal sealed class TimeDial(string icon, SKColor color) : UINode("Dial")
{
    private const float c_Ring = 5, c_Near = 0.25f;

    /// <summary>Whether the map is so far away that clocks are enough.</summary>
    public static bool IsEnough => GameEntry.CameraManager.GetZoomRatio() > c_Near;

    /// <summary>From 0 to 1.</summary>
    public float Value { get; set; }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        Baked.Draw(canvas, rect, new Baked.Key(icon, rect.Width, rect.Height, color), 4, static (c, r, key) =>
        {
            c.Toy(Pen.Oval(r.MidX, r.MidY, r.Width / 2, r.Height / 2), Theme.Paper, 2.4f, 0);
            c.DrawCircle(r.MidX, r.MidY, r.Width / 2 - c_Ring, Pen.Around(r.MidX, r.MidY, r.Width / 2, key.Color.Light(0.3f), key.Color));
            Sprites.Get(key.Kind).Fit(c, r.Inside(c_Ring + 4));
        }, alpha);
        canvas.DrawArc(rect.Inside(c_Ring / 2), -90, 360 * Math.Clamp(Value, 0, 1), false, Pen.Line(Theme.Go.Fade(alpha), c_Ring));
    }
}
