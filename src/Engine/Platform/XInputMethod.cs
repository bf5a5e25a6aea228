using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>
/// Gets along with input methods under X11. There they take each key, and some time later give it back or send a text for it. Whatever is asked of them
/// meanwhile, such as to forget what they compose, loses or mixes up what they send.
/// </summary>
internal static unsafe partial class XInputMethod
{
    private const string c_Library = "libX11.so.6";

    // How long an input method may take to answer a key, and how long a click waits for it at most.
    private const double c_AnswerSeconds = 0.3;
    private const double c_EndSeconds = 0.2;

    // What X calls these events, the keys that are held during them, and the key Pause.
    private const int c_KeyPress = 2;
    private const int c_KeyRelease = 3;
    private const uint c_Control = 4;
    private const uint c_Alt = 8;
    private const nuint c_Pause = 0xff13;

    private static long s_LastKey;

    /// <summary>Whether the player has typed just now, so that an answer may still be on its way.</summary>
    public static bool IsAnswering => Stopwatch.GetElapsedTime(s_LastKey).TotalSeconds < c_AnswerSeconds;

    /// <summary>Begins to watch the keys. Returns false on other systems, which need nothing of all this.</summary>
    public static bool Watch()
    {
        bool isX11 = SDL_GetCurrentVideoDriver() == "x11";
        if (isX11)
        {
            SDL_SetX11EventHook(&OnEvent, 0);
        }

        return isX11;
    }

    /// <summary>
    /// Lets an input method enter what it composes. The game may not even know of that, since some show it in a window of their own. But they all enter it
    /// before they give back a key that they have no use for, so this types Pause, and reads what comes before it.
    /// </summary>
    public static void EndComposing(SDL_Window* window, Action<SDL_Event> read)
    {
        var properties = SDL_GetWindowProperties(window);
        nint display = SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        var pause = new KeyEvent
        {
            Type = c_KeyPress,
            Display = display,
            Window = (nint)SDL_GetNumberProperty(properties, SDL_PROP_WINDOW_X11_WINDOW_NUMBER, 0),
            KeyCode = XKeysymToKeycode(display, c_Pause),
        };
        _ = XPutBackEvent(display, &pause);
        long start = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(start).TotalSeconds < c_EndSeconds)
        {
            SDL_PumpEvents();
            while (Take(SDL_EventType.SDL_EVENT_KEY_DOWN, out var e))
            {
                if (e.Type == SDL_EventType.SDL_EVENT_KEY_DOWN && e.key.key == SDL_Keycode.SDLK_PAUSE)
                {
                    return;
                }

                read(e);
            }

            SDL_Delay(1);
        }
    }

    /// <summary>Reads the text that a key has ended, if it has come. Such a key may be given back before its text.</summary>
    public static void ReadText(Action<SDL_Event> read)
    {
        while (Take(SDL_EventType.SDL_EVENT_TEXT_EDITING, out var e))
        {
            read(e);
            if (e.Type == SDL_EventType.SDL_EVENT_TEXT_INPUT)
            {
                return;
            }
        }
    }

    // Takes the next event from this kind up to texts out of the queue.
    private static bool Take(SDL_EventType first, out SDL_Event e)
    {
        fixed (SDL_Event* taken = &e)
        {
            return SDL_PeepEvents(taken, 1, SDL_EventAction.SDL_GETEVENT, (uint)first, (uint)SDL_EventType.SDL_EVENT_TEXT_INPUT) > 0;
        }
    }

    // Gives each key the Ctrl and Alt of its own time, not those of its return. SDL drops a text while one of them is down, and Ctrl+V could become a plain V.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool OnEvent(nint data, nint e)
    {
        var key = (KeyEvent*)e;
        if (key->Type is c_KeyPress or c_KeyRelease)
        {
            s_LastKey = Stopwatch.GetTimestamp();
            var held = SDL_GetModState() & ~(SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_ALT);
            held |= (key->State & c_Control) != 0 ? SDL_Keymod.SDL_KMOD_LCTRL : 0;
            held |= (key->State & c_Alt) != 0 ? SDL_Keymod.SDL_KMOD_LALT : 0;
            SDL_SetModState(held);
        }

        return true;
    }

    [LibraryImport(c_Library)]
    private static partial byte XKeysymToKeycode(nint display, nuint key);

    [LibraryImport(c_Library)]
    private static partial int XPutBackEvent(nint display, KeyEvent* e);

    // X copies as many bytes as its largest event has.
    [StructLayout(LayoutKind.Sequential, Size = 192)]
    private struct KeyEvent
    {
        public int Type;
        public nuint Serial;
        public int IsSent;
        public nint Display;
        public nint Window;
        public nint Root;
        public nint Child;
        public nuint Time;
        public int X;
        public int Y;
        public int RootX;
        public int RootY;
        public uint State;
        public uint KeyCode;
        public int IsSameScreen;
    }
}
