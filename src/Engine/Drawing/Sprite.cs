using System.Numerics;

namespace Vantry.Engine;

/// <summary>A picture on an atlas page. (0, 0) of its bounds is the spot it stands on, or the joint that it turns about; y points down.</summary>
public sealed class Sprite(string name, SpritePage page, SKRect source, SKRect bounds)
{
    // Smaller copies of a page cost time, and make blurred what is drawn at nearly its own size.
    private const float c_Fine = 0.6f;

    private static readonly SKSamplingOptions s_Plain = new(SKFilterMode.Linear);

    /// <summary>For pictures that may be drawn at any size.</summary>
    public static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    public string Name => name;
    public SpritePage Page => page;

    /// <summary>Where it lies on its page, in pixels.</summary>
    public SKRect Source => source;

    /// <summary>Where it is drawn, in design pixels about its own origin.</summary>
    public SKRect Bounds => bounds;

    public void Draw(SKCanvas canvas, float x, float y, float scale = 1, SKPaint? paint = null) =>
        Draw(canvas, SKRect.Create(x + bounds.Left * scale, y + bounds.Top * scale, bounds.Width * scale, bounds.Height * scale), paint);

    public void Draw(SKCanvas canvas, SKRect place, SKPaint? paint = null)
    {
        var view = canvas.TotalMatrix;
        float scale = MathF.Min(MathF.Abs(place.Width) / source.Width, MathF.Abs(place.Height) / source.Height);
        canvas.DrawImage(page.Image, source, place, SamplingFor(scale * new Vector2(view.ScaleX, view.SkewY).Length()), paint);
    }

    /// <summary>Whether a page looks best as it is, without a smaller copy of it.</summary>
    /// <param name="scale">Pixels of the screen for each pixel of the page.</param>
    internal static bool IsFine(float scale) => scale >= c_Fine;

    internal static SKSamplingOptions SamplingFor(float scale) => IsFine(scale) ? s_Plain : Smooth;

    /// <summary>Centred in a box and as large as that allows.</summary>
    public void Fit(SKCanvas canvas, SKRect box, float most = float.MaxValue, SKPaint? paint = null)
    {
        float scale = Math.Min(most, Math.Min(box.Width / bounds.Width, box.Height / bounds.Height));
        Draw(canvas, box.MidX - bounds.MidX * scale, box.MidY - bounds.MidY * scale, scale, paint);
    }
}
