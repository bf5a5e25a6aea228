using System.Diagnostics;
using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>The native window: draws on the GPU where there is one and on the processor otherwise, and reports the player's hands.</summary>
public sealed unsafe class GameWindow : IDisposable
{
    private const SDL_WindowFlags c_Flags = SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;

    private readonly string m_Title;
    private SDL_Window* m_Window;
    private SDL_GLContextState* m_Gl;
    private GRGlInterface? m_Api;
    private GRContext? m_Gpu;
    private GRBackendRenderTarget? m_Target;
    private SKSurface? m_Surface;
    private bool m_IsClosed, m_IsMinimized;
    private long m_LastFrame;

    public GameWindow(string title, int width = 0, int height = 0)
    {
        m_Title = title;
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            throw new InvalidOperationException($"No window can be opened: {SDL_GetError()}");
        }
        if (width <= 0 || height <= 0)
        {
            (width, height) = BestSize();
        }
        Open(width, height);
        Screen.Resize(width, height);
        InputField.Clipboard = (() => SDL_GetClipboardText() ?? "", text => SDL_SetClipboardText(text));
    }

    /// <summary>Frames a second at most.</summary>
    public static int FrameRate { get; set; } = 60;

    public bool IsOnGpu => m_Gpu != null;

    /// <summary>How long the last frame kept the main thread busy, before the picture went to the GPU.</summary>
    public TimeSpan BusyTime { get; private set; }

    /// <summary>Runs until the program ends or the player closes the window.</summary>
    public void Run(GameLoop loop)
    {
        while (Step(loop))
        {
        }
        loop.End();
    }

    /// <summary>One frame; false once the program has ended.</summary>
    public bool Step(GameLoop loop)
    {
        ReadEvents();
        long now = Stopwatch.GetTimestamp();
        float seconds = m_LastFrame == 0 ? 0 : (float)Stopwatch.GetElapsedTime(m_LastFrame, now).TotalSeconds;
        m_LastFrame = now;
        if (m_IsClosed || !loop.Step(seconds))
        {
            return false;
        }
        if (!m_IsMinimized)
        {
            Draw();
        }
        // Virtual screens know no vertical sync, so the frame waits here for its time.
        double left = 1.0 / (m_IsMinimized ? 10 : FrameRate) - Stopwatch.GetElapsedTime(now).TotalSeconds;
        if (left > 0.0005)
        {
            SDL_DelayPrecise((ulong)(left * 1e9));
        }
        return true;
    }

    public void Draw()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(m_Window, &width, &height);
        if (width < 1 || height < 1)
        {
            return;
        }
        if (m_Surface == null || width != Screen.Width || height != Screen.Height)
        {
            Resize(width, height);
        }
        Display.Draw(m_Surface!.Canvas);
        BusyTime = Stopwatch.GetElapsedTime(m_LastFrame);
        Present();
    }

    public void Dispose()
    {
        Display.Gpu = null;
        m_Surface?.Dispose();
        m_Target?.Dispose();
        m_Gpu?.Dispose();
        m_Api?.Dispose();
        if (m_Gl != null)
        {
            SDL_GL_DestroyContext(m_Gl);
        }
        SDL_DestroyWindow(m_Window);
        SDL_Quit();
    }

    private static (int, int) BestSize()
    {
        SDL_Rect room;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &room))
        {
            return (720, 1280);
        }
        int height = Math.Max(480, room.h - 40);
        return (Math.Min(height * 9 / 16, room.w), height);
    }

    private void Open(int width, int height)
    {
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 2);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        m_Window = SDL_CreateWindow(m_Title, width, height, c_Flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        m_Gl = m_Window == null ? null : SDL_GL_CreateContext(m_Window);
        if (m_Gl != null)
        {
            SDL_GL_SetSwapInterval(1);
            // Asking for names that begin with "egl" crashes under X11.
            m_Api = GRGlInterface.Create(name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
            m_Gpu = m_Api == null ? null : GRContext.CreateGl(m_Api);
        }
        if (m_Gpu == null)
        {
            Log.Info("There is no GPU to draw on; the processor draws.");
            if (m_Gl != null)
            {
                SDL_GL_DestroyContext(m_Gl);
                m_Gl = null;
            }
            if (m_Window != null)
            {
                SDL_DestroyWindow(m_Window);
            }
            m_Window = SDL_CreateWindow(m_Title, width, height, c_Flags);
            if (m_Window == null)
            {
                throw new InvalidOperationException($"No window can be opened: {SDL_GetError()}");
            }
        }
        else
        {
            m_Gpu.SetResourceCacheLimit(256 << 20);
        }
        Display.Gpu = m_Gpu;
        SDL_StartTextInput(m_Window);
    }

    private void Resize(int width, int height)
    {
        m_Surface?.Dispose();
        m_Target?.Dispose();
        if (m_Gpu != null)
        {
            m_Target = new GRBackendRenderTarget(width, height, 0, 8, new GRGlFramebufferInfo(0, 0x8058));
            m_Surface = SKSurface.Create(m_Gpu, m_Target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        }
        m_Surface ??= SKSurface.Create(new SKImageInfo(width, height, SKColorType.Bgra8888));
        Screen.Resize(width, height, SDL_GetDisplayContentScale(SDL_GetPrimaryDisplay()) * 96);
    }

    private void Present()
    {
        if (m_Gpu != null)
        {
            m_Gpu.Flush();
            SDL_GL_SwapWindow(m_Window);
            return;
        }
        var screen = SDL_GetWindowSurface(m_Window);
        if (screen == null)
        {
            return;
        }
        using var pixels = m_Surface!.PeekPixels();
        SDL_ConvertPixels(
            Math.Min(Screen.Width, screen->w), Math.Min(Screen.Height, screen->h), SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888, pixels.GetPixels(), pixels.RowBytes,
            screen->format, screen->pixels, screen->pitch);
        SDL_UpdateWindowSurface(m_Window);
    }

    private void ReadEvents()
    {
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            switch (e.Type)
            {
                case SDL_EventType.SDL_EVENT_QUIT:
                    m_IsClosed = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                    Input.Reset();
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED or SDL_EventType.SDL_EVENT_WINDOW_HIDDEN:
                    m_IsMinimized = true;
                    Input.Reset();
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_SHOWN:
                    m_IsMinimized = false;
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_MOTION when e.motion.which != SDL_TOUCH_MOUSEID:
                    Input.Move(0, ToScreen(e.motion.x, e.motion.y));
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.button == 1 && e.button.which != SDL_TOUCH_MOUSEID:
                    Input.Press(0, ToScreen(e.button.x, e.button.y));
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when e.button.button == 1 && e.button.which != SDL_TOUCH_MOUSEID:
                    Input.Release(0, ToScreen(e.button.x, e.button.y));
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                    Input.Wheel(e.wheel.y);
                    break;
                case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                    Input.Press(FingerOf(e.tfinger), ToScreen(e.tfinger));
                    break;
                case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                    Input.Move(FingerOf(e.tfinger), ToScreen(e.tfinger));
                    break;
                case SDL_EventType.SDL_EVENT_FINGER_UP:
                    Input.Release(FingerOf(e.tfinger), ToScreen(e.tfinger));
                    m_FingerIds.Remove(e.tfinger.fingerID);
                    break;
                case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                    Input.Type(new KeyPress(Key.None, e.text.GetText() ?? ""));
                    break;
                case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                    Input.Type(new KeyPress(Key.None, e.edit.GetText() ?? "", IsComposing: true));
                    break;
                case SDL_EventType.SDL_EVENT_KEY_DOWN when KeyOf(e.key.key) is not Key.None and var key:
                    Input.Type(new KeyPress(key, "", (e.key.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0, (e.key.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0));
                    break;
            }
        }
    }

    private readonly List<SDL_FingerID> m_FingerIds = [];

    // The first finger is 0, whatever number the device gives it.
    private int FingerOf(SDL_TouchFingerEvent touch)
    {
        int finger = m_FingerIds.IndexOf(touch.fingerID);
        if (finger < 0)
        {
            finger = m_FingerIds.Count;
            m_FingerIds.Add(touch.fingerID);
        }
        return finger;
    }

    private static Vector2 ToScreen(SDL_TouchFingerEvent touch) => new(touch.x * Screen.Width, (1 - touch.y) * Screen.Height);

    // The system counts in window units from the top.
    private Vector2 ToScreen(float x, float y)
    {
        float density = SDL_GetWindowPixelDensity(m_Window);
        return new Vector2(x * density, Screen.Height - y * density);
    }

    private static Key KeyOf(SDL_Keycode key) => key switch
    {
        SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER => Key.Enter,
        SDL_Keycode.SDLK_ESCAPE => Key.Escape,
        SDL_Keycode.SDLK_BACKSPACE => Key.Backspace,
        SDL_Keycode.SDLK_DELETE => Key.Delete,
        SDL_Keycode.SDLK_LEFT => Key.Left,
        SDL_Keycode.SDLK_RIGHT => Key.Right,
        SDL_Keycode.SDLK_UP => Key.Up,
        SDL_Keycode.SDLK_DOWN => Key.Down,
        SDL_Keycode.SDLK_HOME => Key.Home,
        SDL_Keycode.SDLK_END => Key.End,
        SDL_Keycode.SDLK_TAB => Key.Tab,
        SDL_Keycode.SDLK_A => Key.A,
        SDL_Keycode.SDLK_C => Key.C,
        SDL_Keycode.SDLK_V => Key.V,
        SDL_Keycode.SDLK_X => Key.X,
        SDL_Keycode.SDLK_F1 => Key.F1,
        SDL_Keycode.SDLK_F12 => Key.F12,
        _ => Key.None
    };
}
