namespace Vantry.Game;

/// <summary>A small clock that shows how much of a time is over. It replaces a larger display while the camera is far away.</summary>
/// <param name="icon">The picture on the clock.</param>
/// <param name="color">The colour of its face.</param>
internal sealed class TimeDial(string icon, SKColor color) : UINode("Dial")
{
    private const float c_Margin = 9, c_Near = 0.25f;

    /// <summary>Whether the camera is so far away that clocks are shown.</summary>
    public static bool IsEnough => GameEntry.CameraManager.GetZoomRatio() > c_Near;

    /// <summary>The part of the time that is over, from 0 to 1.</summary>
    public float Value { get; set; }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        Baked.Draw(canvas, rect, new Baked.Key(icon, rect.Width, rect.Height, color), 4, static (c, r, key) =>
        {
            c.Toy(Pen.Oval(r.MidX, r.MidY, r.Width / 2, r.Height / 2), Theme.Paper, 2.4f, 0);
            // The ring around it takes a tenth of the width.
            c.DrawCircle(r.MidX, r.MidY, r.Width * 0.4f, Pen.Around(r.MidX, r.MidY, r.Width / 2, key.Color.Light(0.3f), key.Color));
            Sprites.Get(key.Kind).Fit(c, r.Inside(c_Margin));
        }, alpha);
        Baked.Ring(canvas, rect, Value, alpha);
    }
}
