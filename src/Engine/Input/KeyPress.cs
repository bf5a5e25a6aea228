namespace Vantry.Engine;

/// <summary>The keys that input fields and forms ask for; everything else comes as text.</summary>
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
    F12
}

/// <summary>A key that went down, or text that was typed. Composing text is what an input method shows before it is chosen.</summary>
public readonly record struct KeyPress(Key Key, string Text = "", bool Control = false, bool Shift = false, bool IsComposing = false);
