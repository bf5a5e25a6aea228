namespace Vantry.Engine;

/// <summary>Composes the picture of a frame: the map, then the interface.</summary>
public static class Display
{
    public static SKColor Background { get; set; } = Theme.Sea;

    /// <summary>Set while the canvas draws on the GPU: atlas pages are then kept there.</summary>
    public static GRContext? Gpu { get; set; }

    public static void Draw(SKCanvas canvas)
    {
        canvas.ResetMatrix();
        canvas.Clear(Background);
        if (Roots.World.Active)
        {
            WorldRenderer.Draw(canvas, Camera.Main);
        }
        LayoutBox.Refresh(Roots.UI);
        canvas.Save();
        float scale = Screen.UIScale;
        Roots.UI.DrawTree(canvas, new SKMatrix(scale, 0, Screen.Width / 2f, 0, -scale, Screen.Height / 2f, 0, 0, 1));
        canvas.Restore();
        canvas.ResetMatrix();
    }

    /// <summary>The picture without a window.</summary>
    public static SKImage Capture()
    {
        using var surface = SKSurface.Create(new SKImageInfo(Screen.Width, Screen.Height));
        Draw(surface.Canvas);
        return surface.Snapshot();
    }
}
