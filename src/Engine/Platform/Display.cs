namespace Vantry.Engine;

/// <summary>Composes the picture of a frame: the map, then the interface.</summary>
public static class Display
{
    public static SKColor Background { get; set; } = Theme.Sea;

    /// <summary>Set while the canvas draws on the GPU: atlas pages are then kept there.</summary>
    public static GRContext? Gpu { get; set; }

    /// <summary>From the interface to the canvas.</summary>
    internal static SKMatrix View => new(Screen.UIScale, 0, Screen.Width / 2f, 0, -Screen.UIScale, Screen.Height / 2f, 0, 0, 1);

    /// <summary>The frame of the last picture.</summary>
    internal static long LastFrame { get; private set; } = -1;

    public static void Draw(SKCanvas canvas)
    {
        LastFrame = Clock.Frame;
        canvas.ResetMatrix();
        canvas.Clear(Background);
        if (Roots.World.Active)
        {
            WorldRenderer.Draw(canvas, Camera.Main);
        }
        LayoutBox.Refresh(Roots.UI);
        canvas.Save();
        Roots.UI.DrawTree(canvas, View);
        canvas.Restore();
        canvas.ResetMatrix();
    }

    /// <summary>The picture for whoever wants more than to see it.</summary>
    public static SKImage Capture()
    {
        var info = new SKImageInfo(Screen.Width, Screen.Height);
        // What lies on the GPU would come back from there one by one.
        using var surface = Gpu == null ? SKSurface.Create(info) : SKSurface.Create(Gpu, false, info);
        Draw(surface.Canvas);
        var picture = surface.Snapshot();
        if (!picture.IsTextureBacked)
        {
            return picture;
        }
        using (picture)
        {
            return picture.ToRasterImage(true);
        }
    }
}
