namespace Vantry.Packing;

/// <summary>Adds painted pictures to a page, with any density.</summary>
internal static class SheetPainting
{
    private const int c_Border = 4;

    public static void Paint(this SpriteSheet sheet, string name, SKRect area, float density, Action<SKCanvas> draw)
    {
        using var picture = Paint(area, density, draw);
        sheet.Cut(name, picture, area, area, density);
    }

    public static SKImage Paint(SKRect area, float density, Action<SKCanvas> draw)
    {
        using var surface = SKSurface.Create(
            new SKImageInfo(
                (int)MathF.Ceiling(area.Width * density) + c_Border * 2,
                (int)MathF.Ceiling(area.Height * density) + c_Border * 2
            )
        );
        surface.Canvas.Translate(c_Border, c_Border);
        surface.Canvas.Scale(density);
        surface.Canvas.Translate(-area.Left, -area.Top);
        draw(surface.Canvas);
        return surface.Snapshot();
    }

    public static void Cut(this SpriteSheet sheet, string name, SKImage picture, SKRect area, SKRect place, float density)
    {
        var part = SKRect.Create(
            c_Border + (place.Left - area.Left) * density,
            c_Border + (place.Top - area.Top) * density,
            place.Width * density,
            place.Height * density
        );
        sheet.Add(name, picture, part, place, c_Border);
    }
}
