using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>The native window. It runs the program's frames at an even pace, shows them, and reports the player's input.</summary>
public sealed unsafe class GameWindow : IDisposable
{
    private const double c_HiddenFrameRate = 10;
    private const double c_UnfocusedFrameRate = 30;
    private const SDL_WindowFlags c_HiddenFlags =
        SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_OCCLUDED;

    private readonly WindowCanvas m_Canvas;
    private readonly WindowInput m_Input;

    // Null if the window was opened with a size, which then stays.
    private readonly WindowFit? m_Fit;
    private GCHandle m_Self;
    private GameLoop? m_Loop;
    private bool m_IsClosed;
    private long m_LastFrame;

    /// <summary>Opens a window of 9:16 that is as high as the screen allows, unless a size in window units is given.</summary>
    public GameWindow(string title, int width = 0, int height = 0)
    {
        NativeMemory.GiveBackLargeBlocks();
        // The system shows this name in its lists of windows and sounds.
        SDL_SetAppMetadata(title, (string?)null, title);
        // Input fields show the composed text of an input method themselves.
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        // The click that brings the window to the front counts in the game, too.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        // Otherwise the whole desktop would lose its effects while the game is open.
        SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"u8);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            throw new PlatformNotSupportedException($"No window can be opened: {SDL_GetError()}");
        }

        XErrors.InstallHandler();
        // SDL would keep the screen awake, but the game may stay open all day.
        SDL_EnableScreenSaver();
        bool isSized = width > 0 && height > 0;
        if (!isSized)
        {
            (width, height) = WindowFit.BestSize();
        }

        m_Canvas = new WindowCanvas(title, width, height);
        SDL_SetWindowMinimumSize(m_Canvas.Window, WindowFit.MinWidth, WindowFit.MinHeight);
        if (!isSized)
        {
            m_Fit = new WindowFit(m_Canvas.Window);
            m_Fit.FitNew();
        }

        m_Input = new WindowInput(m_Canvas.Window);
        Display.Gpu = m_Canvas.Gpu;
        Display.IsRendering = true;
        FormWarmup.IsEnabled = true;
        m_Self = GCHandle.Alloc(this);
        SDL_AddEventWatch(&OnSystemEvent, GCHandle.ToIntPtr(m_Self));
        InputField.Clipboard = (static () => SDL_GetClipboardText() ?? "", static text => SDL_SetClipboardText(text));
    }

    /// <summary>How many frames a second are wanted. Screens of another rate show a few more or less.</summary>
    public static int FrameRate { get; set; } = 60;

    public bool IsOnGpu => m_Canvas.Gpu != null;

    /// <summary>How long the main thread worked on the last frame before the picture went to the GPU.</summary>
    public TimeSpan BusyTime { get; private set; }

    /// <summary>Runs until the program ends or the player closes the window.</summary>
    public void Run(GameLoop loop)
    {
        while (Step(loop)) { }

        loop.End();
    }

    /// <summary>Runs one frame. Returns false if the program has ended.</summary>
    public bool Step(GameLoop loop)
    {
        ReadEvents();
        m_Fit?.FitChangedScreen();
        long start = Stopwatch.GetTimestamp();
        var flags = SDL_GetWindowFlags(m_Canvas.Window);
        bool isSeen = (flags & c_HiddenFlags) == 0;
        double rate = isSeen ? GetVisibleFrameRate(flags) : c_HiddenFrameRate;
        double seconds = isSeen ? m_Canvas.SetFrameRate(rate) : 1 / rate;
        if (!Play(loop, isSeen))
        {
            return false;
        }

        // Virtual screens have no vertical sync, so the loop itself waits until the next frame is due.
        double left = seconds - Stopwatch.GetElapsedTime(start).TotalSeconds;
        if (!isSeen)
        {
            // The exact wait wakes the processor every millisecond.
            SDL_Delay((uint)(Math.Max(0, left) * 1e3));
        }
        else if (left > 0.0005)
        {
            SDL_DelayPrecise((ulong)(left * 1e9));
        }

        return true;
    }

    /// <summary>Sets the window's icon in the system's lists of programs.</summary>
    public void SetIcon(SKImage picture)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(picture.Width, picture.Height, SKColorType.Bgra8888, SKAlphaType.Unpremul));
        picture.ReadPixels(bitmap.Info, bitmap.GetPixels(), bitmap.RowBytes, 0, 0);
        var surface = SDL_CreateSurfaceFrom(
            bitmap.Width,
            bitmap.Height,
            SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888,
            bitmap.GetPixels(),
            bitmap.RowBytes
        );
        SDL_SetWindowIcon(m_Canvas.Window, surface);
        SDL_DestroySurface(surface);
    }

    public void Resize(int width, int height)
    {
        SDL_SetWindowSize(m_Canvas.Window, width, height);
        SDL_SyncWindow(m_Canvas.Window);
    }

    public void Dispose()
    {
        Display.Gpu = null;
        Display.IsRendering = false;
        FormWarmup.IsEnabled = false;
        SDL_RemoveEventWatch(&OnSystemEvent, GCHandle.ToIntPtr(m_Self));
        m_Self.Free();
        m_Canvas.Dispose();
        SDL_Quit();
    }

    private bool Play(GameLoop loop, bool isSeen)
    {
        // No other frame comes between.
        m_Loop = null;
        isSeen = isSeen && m_Canvas.FitToWindow();
        long now = Stopwatch.GetTimestamp();
        float seconds = m_LastFrame == 0 ? 0 : (float)Stopwatch.GetElapsedTime(m_LastFrame, now).TotalSeconds;
        m_LastFrame = now;
        if (m_IsClosed || !loop.Step(seconds))
        {
            return false;
        }

        m_Input.UpdateTextInput();
        if (isSeen)
        {
            Display.Draw(m_Canvas.Canvas);
            BusyTime = Stopwatch.GetElapsedTime(now);
            m_Canvas.Present();
        }

        m_Loop = loop;
        return true;
    }

    // Not every system says that a window is covered. But then another window has the keyboard, so fewer frames are enough.
    private static double GetVisibleFrameRate(SDL_WindowFlags flags) =>
        (flags & SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS) != 0 ? FrameRate : Math.Min(FrameRate, c_UnfocusedFrameRate);

    // Windows keeps the program inside SDL_PollEvent while the player moves the window or changes its size, and only this asks for frames then.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool OnSystemEvent(nint self, SDL_Event* e)
    {
        if (
            e->Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED
            && e->window.data1 != 0
            && GCHandle.FromIntPtr(self).Target is GameWindow { m_Loop: { } loop } window
        )
        {
            Guard.Run(
                (window, loop),
                static call => call.window.m_IsClosed |= !call.window.Play(call.loop, isSeen: true),
                nameof(GameWindow)
            );
        }

        return true;
    }

    private void ReadEvents()
    {
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            m_Fit?.Read(e.Type);
            switch (e.Type)
            {
                case SDL_EventType.SDL_EVENT_QUIT:
                    m_IsClosed = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST
                or SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED
                or SDL_EventType.SDL_EVENT_WINDOW_HIDDEN:
                    m_Input.ReleaseAll();
                    break;
                default:
                    m_Input.Read(e);
                    break;
            }
        }
    }
}
