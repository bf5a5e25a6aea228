namespace Vantry.Packing;

/// <summary>Draws outlines around pictures of any shape, by stamping the silhouette all around.</summary>
internal static class Outline
{
    private const int c_Stamps = 20;

    // A silhouette has jagged edges unless it is drawn larger than it will be seen.
    private const float c_Fineness = 2;
    private static readonly SKSamplingOptions s_UpscaleSampling = new(SKCubicResampler.Mitchell);
    private static readonly SKSamplingOptions s_DownscaleSampling = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    /// <summary>Draws a picture once, with the density of the canvas or a higher one, so that it can be stamped many times.</summary>
    public static SKImage RenderImage(SKCanvas canvas, SKRect area, Action<SKCanvas> draw, float fineness = 1)
    {
        float scale = canvas.TotalMatrix.ScaleX * fineness;
        using var surface = SKSurface.Create(
            new SKImageInfo((int)MathF.Ceiling(area.Width * scale), (int)MathF.Ceiling(area.Height * scale))
        );
        surface.Canvas.Scale(scale);
        surface.Canvas.Translate(-area.Left, -area.Top);
        draw(surface.Canvas);
        return surface.Snapshot();
    }

    /// <param name="canvas">The canvas on which the picture is drawn.</param>
    /// <param name="picture">The result of <see cref="RenderImage"/>.</param>
    /// <param name="area">The area that was given to <see cref="RenderImage"/>, or the same area moved.</param>
    /// <param name="paint">How the picture is drawn, such as with a colour filter.</param>
    /// <param name="fineness">The factor that was given to <see cref="RenderImage"/>.</param>
    public static void Stamp(SKCanvas canvas, SKImage picture, SKRect area, SKPaint? paint = null, float fineness = 1)
    {
        float scale = canvas.TotalMatrix.ScaleX * fineness;
        canvas.DrawImage(
            picture,
            SKRect.Create(area.Left, area.Top, picture.Width / scale, picture.Height / scale),
            fineness > 1 ? s_DownscaleSampling
                : fineness < 1 ? s_UpscaleSampling
                : SKSamplingOptions.Default,
            paint
        );
    }

    /// <param name="color">A filter that turns the picture into its silhouette.</param>
    public static void Draw(SKCanvas canvas, SKImage picture, SKRect area, float width, SKColorFilter color)
    {
        using var paint = new SKPaint { ColorFilter = color };
        using var silhouette = RenderImage(canvas, area, sheet => Stamp(sheet, picture, area, paint, 1 / c_Fineness), c_Fineness);
        var whole = area;
        whole.Inflate(width + 1, width + 1);
        using var rim = RenderImage(
            canvas,
            whole,
            sheet =>
            {
                for (int i = 0; i < c_Stamps; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / c_Stamps);
                    var place = area;
                    place.Offset(cos * width, sin * width);
                    Stamp(sheet, silhouette, place);
                }
            },
            c_Fineness
        );
        Stamp(canvas, rim, whole, fineness: c_Fineness);
    }
}
