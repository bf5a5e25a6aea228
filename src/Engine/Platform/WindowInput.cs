using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>Reports the player's input in a window to <see cref="Input"/>.</summary>
internal sealed unsafe class WindowInput
{
    // An input method that is told to forget its text may still send it. How long that takes, and how high its choices are, in window units.
    private const double c_LateTextSeconds = 0.3;
    private const int c_ChoicesHeight = 80;

    private readonly SDL_Window* m_Window;
    private readonly bool m_IsX11;

    // The index in the list is the finger's number: the first finger is 0, whatever id the device gives it.
    private readonly List<SDL_FingerID?> m_Fingers = [];
    private InputField? m_Field;
    private (int X, int Y, int Width, int Height, int Caret) m_Place;

    // What an input method shows at the caret, and what the field has taken of that by itself.
    private string m_Composed = "";
    private string m_Taken = "";
    private double m_TakenAt;

    // The key that came last, if no text followed.
    private Key m_LastKey;

    public WindowInput(SDL_Window* window)
    {
        m_Window = window;
        m_IsX11 = XInputMethod.Watch(EndComposing);
    }

    /// <summary>Releases all fingers, because the window has lost the focus.</summary>
    public void ReleaseAll()
    {
        TakeComposed();
        m_Fingers.Clear();
        Input.Reset();
    }

    /// <summary>Enables input methods only while an input field has the focus, and shows their choices beside it.</summary>
    public void UpdateTextInput()
    {
        var field = Pointers.Focused as InputField;
        if (m_IsX11 && m_Field != null && field != null)
        {
            // Whatever has moved the focus has ended the composing already, and a reset could discard the text that follows. The area is set when the input
            // method has answered.
            m_Field = field;
            if (XInputMethod.IsAnswering)
            {
                return;
            }
        }

        if (field != m_Field)
        {
            m_Field = field;
            // The previous field has taken what was composed there.
            ResetComposing();
        }

        if (field != null)
        {
            SetTextInputArea(field);
        }
    }

    private void SetTextInputArea(InputField field)
    {
        float density = SDL_GetWindowPixelDensity(m_Window);
        var middle = Screen.FromUI(field.ToWorld((new Vector2(0.5f) - field.Pivot) * field.Size));
        var size = field.Size * Screen.UIScale;
        var place = (
            X: (int)((middle.X - size.X / 2) / density),
            Y: (int)((Screen.Height - middle.Y - size.Y / 2) / density),
            Width: (int)(size.X / density),
            Height: (int)(size.Y / density),
            Caret: (int)(field.CaretX * Screen.UIScale / density)
        );
        if (m_IsX11)
        {
            // Input methods under X11 only know a point, below which they show their choices. At the window's lower edge these would cover the field.
            bool isLow = place.Y + place.Height + c_ChoicesHeight > Screen.Height / density;
            place.X += place.Caret;
            place.Y = isLow ? place.Y - place.Height - c_ChoicesHeight : place.Y;
            place.Caret = 0;
        }

        if (place != m_Place)
        {
            m_Place = place;
            var area = new SDL_Rect
            {
                x = place.X,
                y = place.Y,
                w = place.Width,
                h = place.Height,
            };
            SDL_SetTextInputArea(m_Window, &area, place.Caret);
        }
    }

    // Before the caret moves, the field gets what belongs there.
    private void EndComposing()
    {
        if (m_IsX11 && m_Field != null)
        {
            XInputMethod.EndComposing(m_Window, e => Read(e));
        }

        TakeComposed();
    }

    // The field takes what is composed as it stands, before the caret moves or another window gets the keyboard.
    private void TakeComposed()
    {
        if (m_Composed != "")
        {
            Input.TypeKey(new KeyPress(Key.None, m_Composed));
            ResetComposing();
        }
    }

    private void ResetComposing()
    {
        if (m_Composed != "")
        {
            m_Taken = m_Composed;
            m_TakenAt = Clock.RealNow;
            m_Composed = "";
        }

        // Clearing the composition does nothing on Linux.
        SDL_StopTextInput(m_Window);
        if (m_Field != null)
        {
            SDL_StartTextInput(m_Window);
        }
    }

    private bool IsTaken(string text) => text != "" && text == m_Taken && Clock.RealNow - m_TakenAt < c_LateTextSeconds;

    public void Read(in SDL_Event e)
    {
        switch (e.Type)
        {
            // A touch is also reported as a mouse, which would press twice.
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION when e.motion.which != SDL_TOUCH_MOUSEID:
                Input.Move(0, ToScreen(e.motion.x, e.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.button == 1 && e.button.which != SDL_TOUCH_MOUSEID:
                EndComposing();
                Input.Press(0, ToScreen(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when e.button.button == 1 && e.button.which != SDL_TOUCH_MOUSEID:
                Input.Release(0, ToScreen(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                Input.TurnWheel(e.wheel.y);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                EndComposing();
                Input.Press(FingerOf(e.tfinger), PlaceOf(e.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                Input.Move(FingerOf(e.tfinger), PlaceOf(e.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                Input.Release(ReleaseFinger(e.tfinger), PlaceOf(e.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                Input.Cancel(ReleaseFinger(e.tfinger), PlaceOf(e.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                ReadText(e.text.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                ReadComposedText(e.edit.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                ReadKey(e.key);
                break;
        }
    }

    private void ReadText(string text)
    {
        if (!IsTaken(text))
        {
            m_Composed = "";
            m_LastKey = Key.None;
            Input.TypeKey(new KeyPress(Key.None, text));
        }
    }

    private void ReadComposedText(string text)
    {
        if (!IsTaken(text))
        {
            m_Composed = text;
            Input.TypeKey(new KeyPress(Key.None, text, IsComposing: true));
        }
    }

    private void ReadKey(in SDL_KeyboardEvent e)
    {
        var key = KeyOf(e.key);
        if (key == Key.None)
        {
            return;
        }

        // Escape that is held down closes only one form, and Enter sends only once.
        if (key is Key.Escape or Key.Enter && IsHeld(key, e.repeat))
        {
            return;
        }

        if (m_IsX11 && m_Composed != "")
        {
            XInputMethod.ReadText(text => Read(text));
        }

        m_LastKey = key;
        bool hasControl = (e.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0;
        bool hasShift = (e.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0;
        Input.TypeKey(new KeyPress(key, "", hasControl, hasShift));
    }

    // Under X11 an input method may give a key back after its release, so that the next press seems to be a repetition. But only the last key can be held.
    private bool IsHeld(Key key, bool isRepeated) => isRepeated && (!m_IsX11 || key == m_LastKey);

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

    private int ReleaseFinger(in SDL_TouchFingerEvent touch)
    {
        int finger = FingerOf(touch);
        m_Fingers[finger] = null;
        return finger;
    }

    private static Vector2 PlaceOf(in SDL_TouchFingerEvent touch) => new(touch.x * Screen.Width, (1 - touch.y) * Screen.Height);

    // The system counts in window units from the top.
    private Vector2 ToScreen(float x, float y)
    {
        float density = SDL_GetWindowPixelDensity(m_Window);
        return new Vector2(x * density, Screen.Height - y * density);
    }

    private static Key KeyOf(SDL_Keycode key) =>
        key switch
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
            _ => Key.None,
        };
}
