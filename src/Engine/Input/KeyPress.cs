namespace Vantry.Engine;

/// <summary>The keys that input fields and forms use. All others arrive as text.</summary>
public enum Key : byte
{
    None,
    Enter,
    Escape,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Tab,
    A,
    C,
    V,
    X,
    F1,
    F12,
}

/// <summary>A pressed key, or typed text. Text that is being composed is shown by an input method and isn't chosen yet.</summary>
public readonly record struct KeyPress(Key Key, string Text = "", bool Control = false, bool Shift = false, bool IsComposing = false);
