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

    // What X calls these events, the keys that are held during them, and the keys Pause and Enter.
    private const int c_KeyPress = 2;
    private const int c_KeyRelease = 3;
    private const int c_FocusIn = 9;
    private const int c_FocusOut = 10;
    private const int c_Grab = 1;
    private const int c_Ungrab = 2;
    private const uint c_Control = 4;
    private const uint c_Alt = 8;
    private const nuint c_Pause = 0xff13;
    private const nuint c_Enter = 0xff0d;
    private const nuint c_ScrollLock = 0xff14;

    // Longer than an input method keeps a key before it gives it back.
    private const uint c_MaxKeptMilliseconds = 600_000;

    // Tells the keys that the game types itself from those of the player, whose times are later.
    private const uint c_OwnTime = 1;

    private static long s_LastKey;
    private static uint? s_LastKeyTime;

    // Whether the input method hasn't given back the last key that the player has pressed, so that it may be composing.
    private static bool s_IsKeyKept;
    private static bool s_IsOwnEnterTaken;
    private static int s_PausePasses;
    private static Action s_OnFocusOut = static () => { };
    private static bool s_IsLosingFocus;
    private static FocusEvent s_NextFocus;

    /// <summary>Whether the player has typed just now, so that an answer may still be on its way.</summary>
    public static bool IsAnswering => Stopwatch.GetElapsedTime(s_LastKey).TotalSeconds < c_AnswerSeconds;

    /// <summary>Begins to watch the keys. Returns false on other systems, which need nothing of all this.</summary>
    /// <param name="onFocusOut">Called when another window gets the keyboard, while the input method still has what it composes.</param>
    public static bool Watch(Action onFocusOut)
    {
        bool isX11 = SDL_GetCurrentVideoDriver() == "x11";
        if (isX11)
        {
            s_OnFocusOut = onFocusOut;
            SDL_SetX11EventHook(&OnEvent, 0);
        }

        return isX11;
    }

    /// <summary>
    /// Lets an input method enter what it composes. The game may not even know of that, since some show it in a window of their own. Many enter it before they
    /// give back a key that they have no use for, so this types Pause, and reads what comes before it. The others take it over as it stands for Enter.
    /// </summary>
    public static void EndComposing(SDL_Window* window, Action<SDL_Event> read)
    {
        s_PausePasses = 0;
        TypeKey(window, c_Pause);
        // Without an input method Pause passes once, and Enter would reach the field.
        if (ReadUntilPause(read) && s_IsKeyKept && s_PausePasses > 1)
        {
            s_IsKeyKept = false;
            s_IsOwnEnterTaken = false;
            // What is typed last comes first.
            TypeKey(window, c_Pause);
            TypeKey(window, c_Enter);
            ReadUntilPause(read);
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

    private static void TypeKey(SDL_Window* window, nuint symbol)
    {
        var properties = SDL_GetWindowProperties(window);
        nint display = SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        var key = new KeyEvent
        {
            Type = c_KeyPress,
            Display = display,
            Window = (nint)SDL_GetNumberProperty(properties, SDL_PROP_WINDOW_X11_WINDOW_NUMBER, 0),
            Time = c_OwnTime,
            KeyCode = XKeysymToKeycode(display, symbol),
        };
        _ = XPutBackEvent(display, &key);
    }

    // Returns false if the input method doesn't answer.
    private static bool ReadUntilPause(Action<SDL_Event> read)
    {
        long start = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(start).TotalSeconds < c_EndSeconds)
        {
            SDL_PumpEvents();
            while (Take(SDL_EventType.SDL_EVENT_KEY_DOWN, out var e))
            {
                if (e.Type == SDL_EventType.SDL_EVENT_KEY_DOWN && e.key.key == SDL_Keycode.SDLK_PAUSE)
                {
                    return true;
                }

                read(e);
            }

            SDL_Delay(1);
        }

        return false;
    }

    // Takes the next event from this kind up to texts out of the queue.
    private static bool Take(SDL_EventType first, out SDL_Event e)
    {
        fixed (SDL_Event* taken = &e)
        {
            return SDL_PeepEvents(taken, 1, SDL_EventAction.SDL_GETEVENT, (uint)first, (uint)SDL_EventType.SDL_EVENT_TEXT_INPUT) > 0;
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool OnEvent(nint data, nint e)
    {
        switch (*(int*)e)
        {
            case c_KeyPress or c_KeyRelease:
                NoteKey(ref *(KeyEvent*)e);
                return true;
            case c_FocusIn or c_FocusOut when ((FocusEvent*)e)->Mode is not (c_Grab or c_Ungrab):
                return TryPassFocus(*(FocusEvent*)e);
            default:
                return true;
        }
    }

    // The keyboard may come back while the input method still answers. SDL hears of that later, or it would believe that another window has it.
    private static bool TryPassFocus(in FocusEvent focus)
    {
        if (s_IsLosingFocus)
        {
            s_NextFocus = focus;
            return false;
        }

        if (focus.Type == c_FocusOut)
        {
            s_IsLosingFocus = true;
            s_NextFocus = focus;
            Guard.Run(s_OnFocusOut, nameof(XInputMethod));
            s_IsLosingFocus = false;
            if (s_NextFocus.Type == c_FocusIn)
            {
                var next = s_NextFocus;
                _ = XPutBackEvent(next.Display, &next);
            }
        }

        return true;
    }

    private static void NoteOwnKey(ref KeyEvent key)
    {
        if (key.KeyCode == XKeysymToKeycode(key.Display, c_Pause))
        {
            s_PausePasses++;
        }
        else if (s_IsOwnEnterTaken)
        {
            // However late it comes back, it must not send what is in the field.
            key.KeyCode = XKeysymToKeycode(key.Display, c_ScrollLock);
        }
        else
        {
            s_IsOwnEnterTaken = true;
        }
    }

    /// <summary>
    /// Whether a key was pressed after the last one, and isn't given back. Both times are the milliseconds since the machine began, which start anew every 49 days.
    /// </summary>
    /// <param name="last">Null for the first key.</param>
    internal static bool IsNewKey(uint time, uint? last) => last == null || last - time > c_MaxKeptMilliseconds;

    private static void NotePlayersKey(in KeyEvent key)
    {
        s_LastKey = Stopwatch.GetTimestamp();
        // A text comes as a key without a number. A key that is given back has the time at which it was pressed.
        if (key.Type == c_KeyPress && key.KeyCode != 0)
        {
            uint time = (uint)key.Time;
            bool isNew = IsNewKey(time, s_LastKeyTime);
            s_IsKeyKept = isNew || time != s_LastKeyTime && s_IsKeyKept;
            s_LastKeyTime = isNew ? time : s_LastKeyTime;
        }
    }

    private static void NoteKey(ref KeyEvent key)
    {
        if (key.Time == c_OwnTime)
        {
            NoteOwnKey(ref key);
        }
        else
        {
            NotePlayersKey(key);
        }

        // Each key gets the Ctrl and Alt of its own time, not those of its return. SDL drops a text while one of them is down, and Ctrl+V could become a plain V.
        var held = SDL_GetModState() & ~(SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_ALT);
        held |= (key.State & c_Control) != 0 ? SDL_Keymod.SDL_KMOD_LCTRL : 0;
        held |= (key.State & c_Alt) != 0 ? SDL_Keymod.SDL_KMOD_LALT : 0;
        SDL_SetModState(held);
    }

    [LibraryImport(c_Library)]
    private static partial byte XKeysymToKeycode(nint display, nuint key);

    [LibraryImport(c_Library)]
    private static partial int XPutBackEvent(nint display, void* e);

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

    [StructLayout(LayoutKind.Sequential, Size = 192)]
    private struct FocusEvent
    {
        public int Type;
        public nuint Serial;
        public int IsSent;
        public nint Display;
        public nint Window;
        public int Mode;
        public int Detail;
    }
}
