namespace Vantry.Engine;

/// <summary>A picture on an atlas page. (0, 0) of its bounds is the spot it stands on, or the joint that it turns about; y points down.</summary>
public sealed class Sprite(string name, SpritePage page, SKRect source, SKRect bounds)
{
    public static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    public string Name => name;
    public SpritePage Page => page;

    /// <summary>Where it lies on its page, in pixels.</summary>
    public SKRect Source => source;

    /// <summary>Where it is drawn, in design pixels about its own origin.</summary>
    public SKRect Bounds => bounds;

    public void Draw(SKCanvas canvas, float x, float y, float scale = 1, SKPaint? paint = null) =>
        Draw(canvas, SKRect.Create(x + bounds.Left * scale, y + bounds.Top * scale, bounds.Width * scale, bounds.Height * scale), paint);

    public void Draw(SKCanvas canvas, SKRect place, SKPaint? paint = null) => canvas.DrawImage(page.Image, source, place, Smooth, paint);

    /// <summary>Centred in a box and as large as that allows.</summary>
    public void Fit(SKCanvas canvas, SKRect box, float most = float.MaxValue, SKPaint? paint = null)
    {
        float scale = Math.Min(most, Math.Min(box.Width / bounds.Width, box.Height / bounds.Height));
        Draw(canvas, box.MidX - bounds.MidX * scale, box.MidY - bounds.MidY * scale, scale, paint);
    }
}
