namespace Vantry.Engine;

/// <summary>Composes the picture of a frame: the map, then the interface.</summary>
public static class Display
{
    // Frames after which all that is hidden is drawn to nobody, so that what it shows is still at hand when it is seen again.
    private const int c_Reminder = 300;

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
        LayoutBox.Refresh(Roots.UI);
        var cover = Roots.UI.FindCover(View);
        if (cover != null && Clock.Frame % c_Reminder == 0)
        {
            using var nobody = new SKNoDrawCanvas(Screen.Width, Screen.Height);
            Draw(nobody, null);
        }
        Draw(canvas, cover);
    }

    // What fills the screen leaves nothing to be seen behind it.
    private static void Draw(SKCanvas canvas, UINode? cover)
    {
        canvas.ResetMatrix();
        canvas.Clear(Background);
        if (cover == null && Roots.World.Active)
        {
            WorldRenderer.Draw(canvas, Camera.Main);
        }
        canvas.Save();
        Roots.UI.DrawFrom(cover, canvas, View);
        canvas.Restore();
        canvas.ResetMatrix();
    }

    /// <summary>An empty canvas where pictures lie: what lies on the GPU would come back from there one by one.</summary>
    internal static SKSurface CreateSurface(int width, int height)
    {
        var info = new SKImageInfo(width, height);
        return Gpu == null ? SKSurface.Create(info) : SKSurface.Create(Gpu, false, info);
    }

    /// <summary>The picture for whoever wants more than to see it.</summary>
    public static SKImage Capture()
    {
        using var surface = CreateSurface(Screen.Width, Screen.Height);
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
