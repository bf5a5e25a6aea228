using SDL;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>A window and the canvas that fills it. The GPU draws if there is one, otherwise the processor.</summary>
internal sealed unsafe class WindowCanvas : IDisposable
{
    private const SDL_WindowFlags c_Flags = SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
    private const uint c_Rgba8 = 0x8058;
    private const long c_KeptMilliseconds = 1000;

    private SDL_GLContextState* m_Gl;
    private GRGlInterface? m_Api;
    private GRBackendRenderTarget? m_Target;
    private SKSurface? m_Surface;
    private int m_SwapInterval = 1;

    public WindowCanvas(string title, int width, int height)
    {
        // On other systems the default profile is as new, and drivers that lack a feature don't crash with it.
        if (OperatingSystem.IsMacOS())
        {
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 2);
        }

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        Window = SDL_CreateWindow(title, width, height, c_Flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        if (Window != null && StartGpu())
        {
            return;
        }

        Log.Info("There is no GPU to draw on; the processor draws.");
        Dispose();
        Window = SDL_CreateWindow(title, width, height, c_Flags);
        if (Window == null)
        {
            throw new PlatformNotSupportedException($"No window can be opened: {SDL_GetError()}");
        }
    }

    public SDL_Window* Window { get; private set; }
    public GRContext? Gpu { get; private set; }
    public SKCanvas Canvas => m_Surface!.Canvas;

    // Skia expects framebuffer objects, and crashes at the first picture if a driver has none.
    private static bool HasFramebuffers =>
        OperatingSystem.IsMacOS()
        || SDL_GL_ExtensionSupported("GL_ARB_framebuffer_object")
        || SDL_GL_ExtensionSupported("GL_EXT_framebuffer_object");

    /// <summary>Adapts the canvas to the window's size. Returns false if there is nothing to draw on.</summary>
    public bool FitToWindow()
    {
        int width;
        int height;
        if (!SDL_GetWindowSizeInPixels(Window, &width, &height) || width < 1 || height < 1)
        {
            return false;
        }

        if (m_Surface != null && width == Screen.Width && height == Screen.Height)
        {
            return true;
        }

        m_Surface?.Dispose();
        m_Target?.Dispose();
        m_Target = Gpu == null ? null : new GRBackendRenderTarget(width, height, 0, 8, new GRGlFramebufferInfo(0, c_Rgba8));
        m_Surface =
            Gpu == null
                ? SKSurface.Create(new SKImageInfo(width, height, SKColorType.Bgra8888))
                : SKSurface.Create(Gpu, m_Target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        Display.WindowSurface = m_Surface;
        Screen.Resize(width, height, SDL_GetWindowDisplayScale(Window) * 96);
        return m_Surface != null;
    }

    /// <summary>
    /// Lets each picture stay for the same number of the screen's refreshes, so that about this many come in a second; otherwise the map jerks while it moves.
    /// Returns the seconds after which the next one has to be begun, a little early, so that the screen sets the pace.
    /// </summary>
    public double SetFrameRate(double rate)
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(Window));
        double refreshes = Gpu == null || mode == null ? 0 : mode->refresh_rate / rate;
        // Halfway between two numbers the smoother one is better.
        int interval = Math.Max(1, (int)Math.Ceiling(refreshes - 0.6));
        if (interval != m_SwapInterval)
        {
            m_SwapInterval = interval;
            SDL_GL_SetSwapInterval(interval);
        }

        return refreshes > 1 ? 0.97 * interval / mode->refresh_rate : 1 / rate;
    }

    public void Present()
    {
        if (Gpu != null)
        {
            Gpu.Flush();
            // Without this, the GPU would keep the old copy of each page to which pictures were added.
            Gpu.PurgeUnusedResources(c_KeptMilliseconds);
            SDL_GL_SwapWindow(Window);
            return;
        }

        var screen = SDL_GetWindowSurface(Window);
        if (screen == null)
        {
            return;
        }

        using var pixels = m_Surface!.PeekPixels();
        SDL_ConvertPixels(
            Math.Min(Screen.Width, screen->w),
            Math.Min(Screen.Height, screen->h),
            SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888,
            pixels.GetPixels(),
            pixels.RowBytes,
            screen->format,
            screen->pixels,
            screen->pitch
        );
        SDL_UpdateWindowSurface(Window);
    }

    /// <summary>The order matters: first Skia, then OpenGL, then the window.</summary>
    public void Dispose()
    {
        Display.WindowSurface = null;
        m_Surface?.Dispose();
        m_Target?.Dispose();
        // Pictures in the GPU's memory may be disposed later, when the context no longer exists.
        Gpu?.AbandonContext(true);
        Gpu?.Dispose();
        m_Api?.Dispose();
        m_Surface = null;
        m_Target = null;
        Gpu = null;
        m_Api = null;
        if (m_Gl != null)
        {
            SDL_GL_DestroyContext(m_Gl);
            m_Gl = null;
        }

        if (Window != null)
        {
            SDL_DestroyWindow(Window);
            Window = null;
        }
    }

    private bool StartGpu()
    {
        m_Gl = SDL_GL_CreateContext(Window);
        if (m_Gl == null || !HasFramebuffers)
        {
            return false;
        }

        SDL_GL_SetSwapInterval(1);
        // Under X11, asking for names that begin with "egl" crashes.
        m_Api = GRGlInterface.Create(static name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
        Gpu = m_Api == null ? null : GRContext.CreateGl(m_Api);
        Gpu?.SetResourceCacheLimit(256 << 20);
        return Gpu != null && FitToWindow();
    }
}
