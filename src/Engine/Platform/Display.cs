namespace Vantry.Engine;

/// <summary>Draws a frame: the map, then the interface.</summary>
public static class Display
{
    // After this many frames, hidden parts are drawn without being shown, so that their pictures stay loaded.
    private const int c_FramesPerHiddenDraw = 300;

    public static SKColor Background { get; set; } = Theme.Sea;

    /// <summary>The GPU context, or null if the processor draws. Atlas pages are kept in its memory.</summary>
    public static GRContext? Gpu { get; set; }

    /// <summary>Whether frames are drawn one after another. Otherwise no picture is loaded before something draws it.</summary>
    public static bool IsRendering { get; set; }

    /// <summary>What the window shows; null without a window.</summary>
    internal static SKSurface? WindowSurface { get; set; }

    /// <summary>The transform from the interface to the canvas.</summary>
    internal static SKMatrix View => new(Screen.UIScale, 0, Screen.Width / 2f, 0, -Screen.UIScale, Screen.Height / 2f, 0, 0, 1);

    /// <summary>The number of the frame that was drawn last.</summary>
    internal static long LastFrame { get; private set; } = -1;

    public static void Draw(SKCanvas canvas)
    {
        LastFrame = Clock.Frame;
        LayoutBox.Refresh(Roots.UI);
        var cover = Roots.UI.FindCover(View);
        if (cover != null && Clock.Frame % c_FramesPerHiddenDraw == 0)
        {
            using var hiddenCanvas = new SKNoDrawCanvas(Screen.Width, Screen.Height);
            Draw(hiddenCanvas, null);
        }

        Draw(canvas, cover);
    }

    // If a node of the interface covers the whole screen, neither the map nor the nodes behind it are drawn.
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

    /// <summary>An empty canvas in the GPU's memory if there is a GPU, so that pictures needn't be copied back from there.</summary>
    internal static SKSurface CreateSurface(int width, int height)
    {
        var info = new SKImageInfo(width, height);
        return Gpu == null ? SKSurface.Create(info) : SKSurface.Create(Gpu, budgeted: true, info.WithColorType(SKColorType.Rgba8888));
    }

    /// <summary>Draws the current frame to an image, for screenshots and tools.</summary>
    public static SKImage Capture() => Capture(new SKRectI(0, 0, Screen.Width, Screen.Height));

    /// <summary>Draws a part of the current frame to an image.</summary>
    public static SKImage Capture(SKRectI part)
    {
        // Drivers compile their shaders anew for canvases of another kind than the window's.
        using var own = WindowSurface == null ? CreateSurface(Screen.Width, Screen.Height) : null;
        var surface = WindowSurface ?? own!;
        surface.Canvas.Save();
        surface.Canvas.ClipRect(part);
        Draw(surface.Canvas);
        surface.Canvas.Restore();
        using var pixels = new SKBitmap(new SKImageInfo(part.Width, part.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        surface.ReadPixels(pixels.Info, pixels.GetPixels(), pixels.RowBytes, part.Left, part.Top);
        pixels.SetImmutable();
        return SKImage.FromBitmap(pixels);
    }
}
