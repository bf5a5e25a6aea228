namespace Vantry.Packing;

/// <summary>Rims around pictures of any shape: the picture's silhouette is stamped all around it.</summary>
internal static class Outline
{
    private const int c_Stamps = 20;

    /// <summary>Draws once, at the density of the canvas, what is then stamped many times.</summary>
    public static SKImage Take(SKCanvas canvas, SKRect area, Action<SKCanvas> draw)
    {
        float scale = canvas.TotalMatrix.ScaleX;
        using var surface = SKSurface.Create(new SKImageInfo((int)MathF.Ceiling(area.Width * scale), (int)MathF.Ceiling(area.Height * scale)));
        surface.Canvas.Scale(scale);
        surface.Canvas.Translate(-area.Left, -area.Top);
        draw(surface.Canvas);
        return surface.Snapshot();
    }

    public static void Stamp(SKCanvas canvas, SKImage picture, SKRect area, SKPaint? paint = null)
    {
        float scale = canvas.TotalMatrix.ScaleX;
        canvas.DrawImage(picture, SKRect.Create(area.Left, area.Top, picture.Width / scale, picture.Height / scale), SKSamplingOptions.Default, paint);
    }

    /// <param name="color">Turns the picture into its silhouette.</param>
    public static void Draw(SKCanvas canvas, SKImage picture, SKRect area, float width, SKColorFilter color)
    {
        using var paint = new SKPaint { ColorFilter = color };
        using var silhouette = Take(canvas, area, sheet => Stamp(sheet, picture, area, paint));
        for (int i = 0; i < c_Stamps; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / c_Stamps);
            var place = area;
            place.Offset(cos * width, sin * width);
            Stamp(canvas, silhouette, place);
        }
    }
}
