using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>Reports the player's input in a window to <see cref="Input"/>.</summary>
internal sealed unsafe class WindowInput(SDL_Window* window)
{
    // The index in the list is the finger's number: the first finger is 0, whatever id the device gives it.
    private readonly List<SDL_FingerID?> m_Fingers = [];
    private InputField? m_Field;

    /// <summary>Releases all fingers and keys, because the window has lost the focus.</summary>
    public void Forget()
    {
        m_Fingers.Clear();
        Input.Reset();
    }

    /// <summary>Enables input methods only while an input field has the focus, and shows their choices beside it.</summary>
    public void FollowFocus()
    {
        var field = Pointers.Focused as InputField;
        if (field == m_Field)
        {
            return;
        }
        m_Field = field;
        // The previous field has already taken the composed text, which must not arrive a second time.
        SDL_ClearComposition(window);
        if (field == null)
        {
            SDL_StopTextInput(window);
            return;
        }
        float density = SDL_GetWindowPixelDensity(window);
        var middle = Screen.FromUI(field.ToWorld((new Vector2(0.5f) - field.Pivot) * field.Size));
        var size = field.Size * Screen.UIScale;
        var place = new SDL_Rect
        {
            x = (int)((middle.X - size.X / 2) / density),
            y = (int)((Screen.Height - middle.Y - size.Y / 2) / density),
            w = (int)(size.X / density),
            h = (int)(size.Y / density)
        };
        SDL_SetTextInputArea(window, &place, 0);
        SDL_StartTextInput(window);
    }

    public void Read(in SDL_Event e)
    {
        switch (e.Type)
        {
            // A touch is also reported as a mouse, which would press twice.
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
                Input.Press(FingerOf(e.tfinger), PlaceOf(e.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                Input.Move(FingerOf(e.tfinger), PlaceOf(e.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                Input.Release(LetGo(e.tfinger), PlaceOf(e.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                Input.Cancel(LetGo(e.tfinger), PlaceOf(e.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                Input.Type(new KeyPress(Key.None, e.text.GetText() ?? ""));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                Input.Type(new KeyPress(Key.None, e.edit.GetText() ?? "", IsComposing: true));
                break;
            // Escape that is held down leads one step back, not out of everything, and Enter sends once.
            case SDL_EventType.SDL_EVENT_KEY_DOWN when KeyOf(e.key.key) is not Key.None and var key && (key is not (Key.Escape or Key.Enter) || !e.key.repeat):
                Input.Type(new KeyPress(
                    key, "", (e.key.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0, (e.key.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0));
                break;
        }
    }

    private int FingerOf(in SDL_TouchFingerEvent touch)
    {
        int finger = m_Fingers.IndexOf(touch.fingerID);
        if (finger >= 0)
        {
            return finger;
        }
        finger = m_Fingers.IndexOf(null);
        if (finger < 0)
        {
            finger = m_Fingers.Count;
            m_Fingers.Add(null);
        }
        m_Fingers[finger] = touch.fingerID;
        return finger;
    }

    private int LetGo(in SDL_TouchFingerEvent touch)
    {
        int finger = FingerOf(touch);
        m_Fingers[finger] = null;
        return finger;
    }

    private static Vector2 PlaceOf(in SDL_TouchFingerEvent touch) => new(touch.x * Screen.Width, (1 - touch.y) * Screen.Height);

    // The system counts in window units from the top.
    private Vector2 ToScreen(float x, float y)
    {
        float density = SDL_GetWindowPixelDensity(window);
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
