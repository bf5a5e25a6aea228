using System.Globalization;
using System.Numerics;

namespace Vantry.Engine;

/// <summary>A field for a line of text. It also works with input methods, whose unfinished text is shown underlined at the caret.</summary>
public sealed class InputField : UINode
{
    private readonly TextLayout m_Layout = new();
    private readonly TextLayout m_MeasureLayout = new();
    private string m_Value = "";
    private string m_Composing = "";
    private string m_LaidOutText = "\0";
    private int m_Caret;
    private int m_Anchor;
    private float m_Scroll;
    private bool m_IsSuggestion;
    private Owned? m_Typing;

    public InputField(string hint = "")
        : base("InputField")
    {
        Hint = hint;
        Preferred = SizeDelta = new Vector2(400, 60);
        IsPressTarget = true;
    }

    /// <summary>Raised when the player has changed the text.</summary>
    public event Action<string>? Changed;

    /// <summary>Raised when the player taps the field to type.</summary>
    public event Action? Tapped;

    /// <summary>Raised when the player has pressed Enter.</summary>
    public event Action<string>? Submitted;

    /// <summary>The system's clipboard. The window sets it.</summary>
    public static (Func<string> Get, Action<string> Set) Clipboard { get; set; } = (static () => "", static _ => { });

    /// <summary>The text that is shown while the field is empty.</summary>
    public string Hint { get; set; }

    /// <summary>The largest length of the value in code units, as the server counts it, or 0 for no limit.</summary>
    public int CharacterLimit { get; set; }

    public bool IsPassword { get; set; }

    /// <summary>The beginning of the value that is shown with markup, as long as the player doesn't change it.</summary>
    public string Prefix { get; set; } = "";

    public bool IsFocused => Pointers.Focused == this;

    /// <summary>How far the caret is from the left edge.</summary>
    internal float CaretX { get; private set; }

    /// <summary>The next field in the same parent; after the last comes the first.</summary>
    public InputField NextField
    {
        get
        {
            InputField[] fields = [.. Parent!.Children.OfType<InputField>().Where(static each => each.ActiveSelf)];
            return fields[(Array.IndexOf(fields, this) + 1) % fields.Length];
        }
    }

    /// <summary>The text. Setting it raises no event, only the player's typing does.</summary>
    public string Value
    {
        get => m_Value;
        set
        {
            m_Value = CharacterLimit > 0 ? Truncate(InOneLine(value), CharacterLimit) : InOneLine(value);
            m_Caret = m_Anchor = m_Value.Length;
        }
    }

    protected internal override bool HandlesClick => true;

    private int Start => Math.Min(m_Caret, m_Anchor);

    private int End => Math.Max(m_Caret, m_Anchor);

    public void Focus() => Pointers.Focused = this;

    /// <summary>Ends the typing, and removes the text together with what is being composed.</summary>
    public void Clear()
    {
        Value = "";
        m_Composing = "";
        if (IsFocused)
        {
            Pointers.Focused = null;
        }
    }

    /// <summary>Sets a text that the first tap selects, so that typing replaces it.</summary>
    public void Suggest(string text)
    {
        Value = text;
        m_IsSuggestion = true;
    }

    protected internal override void OnPress(PointerEvent e)
    {
        Pointers.Focused = this;
        m_Anchor = m_IsSuggestion ? 0 : IndexAt(e);
        m_Caret = m_IsSuggestion ? m_Value.Length : m_Anchor;
        m_IsSuggestion = false;
        Tapped?.Invoke();
    }

    protected internal override bool HandlesDrag(PointerEvent e) => IsFocused;

    protected internal override void OnDrag(PointerEvent e) => m_Caret = IndexAt(e);

    protected override void OnEnable() => m_Typing = Scope.EachFrame(ReadKeys);

    protected override void OnDisable()
    {
        m_Typing?.End();
        m_Composing = "";
        if (IsFocused)
        {
            Pointers.Focused = null;
        }
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        PaintCache.Draw(
            canvas,
            rect,
            new PaintCache.Key("Input", rect.Width, rect.Height, default, IsFocused ? 1 : 0),
            2,
            Surfaces.Input,
            alpha
        );
        var inner = new SKRect(rect.Left + 18, rect.Top, rect.Right - 18, rect.Bottom);
        string shown = MaskPassword(m_Value.Insert(m_Caret, m_Composing));
        bool isEmpty = shown == "" && !IsFocused;
        string text = isEmpty ? Hint : shown;
        if (text != m_LaidOutText)
        {
            m_LaidOutText = text;
            m_Layout.Set(Escape(text), new TextStyle(Theme.BodySize, isEmpty ? Theme.InkPale : Theme.Ink));
        }

        float caret = WidthOf(shown[..Math.Min(shown.Length, m_Caret + m_Composing.Length)]);
        // The field never scrolls beyond the end of its text, also when much of it was deleted.
        float farthest = MathF.Max(0, WidthOf(shown) - inner.Width + 4);
        float nearest = caret - inner.Width + 4;
        m_Scroll = Math.Clamp(m_Scroll, nearest, MathF.Max(nearest, MathF.Min(caret, farthest)));
        canvas.Save();
        canvas.ClipRect(inner);
        if (Start != End && IsFocused)
        {
            DrawSelection(canvas, inner, alpha);
        }

        m_Layout.Draw(canvas, inner.Left - MathF.Max(0, m_Scroll), inner.Top, inner.Width, inner.Height, alpha);
        if (IsFocused)
        {
            float x = inner.Left + caret - MathF.Max(0, m_Scroll) + 1;
            CaretX = x - rect.Left;
            DrawCaret(canvas, x, inner.MidY, alpha);
        }

        canvas.Restore();
    }

    protected override void OnDestroy()
    {
        m_Layout.Dispose();
        m_MeasureLayout.Dispose();
    }

    private void DrawSelection(SKCanvas canvas, SKRect inner, float alpha)
    {
        float from = WidthOf(MaskPassword(m_Value[..Start]));
        float to = WidthOf(MaskPassword(m_Value[..End]));
        canvas.DrawRoundRect(inner.Left + from - m_Scroll, inner.MidY - 18, to - from, 36, 4, 4, Pen.Fill(Theme.Calm.Fade(0.5f * alpha)));
    }

    // The blinking caret, and a line below the letters that an input method still composes.
    private void DrawCaret(SKCanvas canvas, float x, float middle, float alpha)
    {
        if (m_Composing != "")
        {
            float start = x - WidthOf(m_Composing);
            canvas.DrawLine(start, middle + 17, x, middle + 17, Pen.Line(Theme.Buy.Fade(alpha), 2));
        }

        if (Clock.RealNow % 1 < 0.6)
        {
            canvas.DrawLine(x, middle - 15, x, middle + 15, Pen.Line(Theme.Ink.Fade(alpha), 2.5f));
        }
    }

    private void ReadKeys()
    {
        if (!IsFocused)
        {
            // If the player taps elsewhere while an input method is composing, the text is taken as it stands.
            if (m_Composing != "")
            {
                string composed = m_Composing;
                m_Composing = "";
                Replace(composed);
            }

            return;
        }

        foreach (var key in Input.Keys)
        {
            if (key.IsComposing)
            {
                m_Composing = key.Text;
            }
            else if (key.Text != "")
            {
                m_Composing = "";
                Replace(key.Text);
            }
            else if (m_Composing == "")
            {
                HandleKey(key);
            }
        }
    }

    private void HandleKey(KeyPress key)
    {
        switch (key.Key)
        {
            case Key.Backspace:
                Delete(m_Caret == m_Anchor ? StepFrom(m_Caret, -1) : m_Anchor);
                break;
            case Key.Delete:
                Delete(m_Caret == m_Anchor ? StepFrom(m_Caret, 1) : m_Anchor);
                break;
            case Key.Left or Key.Right:
                MoveTo(StepFrom(m_Caret, key.Key == Key.Left ? -1 : 1), key.Shift);
                break;
            case Key.Home:
                MoveTo(0, key.Shift);
                break;
            case Key.End:
                MoveTo(m_Value.Length, key.Shift);
                break;
            case Key.Enter:
                Submitted?.Invoke(m_Value);
                break;
            case Key.A when key.Control:
                m_Anchor = 0;
                m_Caret = m_Value.Length;
                break;
            case Key.C or Key.X when key.Control && Start != End && !IsPassword:
                Clipboard.Set(m_Value[Start..End]);
                if (key.Key == Key.X)
                {
                    Replace("");
                }

                break;
            case Key.V when key.Control:
                Replace(Clipboard.Get());
                break;
        }
    }

    private void MoveTo(int index, bool selects)
    {
        m_Caret = index;
        m_Anchor = selects ? m_Anchor : index;
    }

    private void Delete(int other)
    {
        m_Anchor = other;
        Replace("");
    }

    private void Replace(string text)
    {
        text = InOneLine(text);
        int start = Start;
        string before = m_Value;
        string rest = m_Value.Remove(start, End - start);
        if (CharacterLimit > 0)
        {
            // Of the new text, only as much is inserted as fits, so that the text behind the caret stays.
            text = Truncate(text, CharacterLimit - rest.Length);
        }

        string next = rest.Insert(start, text);
        m_Value = next;
        m_Caret = m_Anchor = Math.Min(start + text.Length, next.Length);
        if (next != before)
        {
            Changed?.Invoke(next);
        }
    }

    // What is pasted may have line breaks and tabs.
    private static string InOneLine(string text) =>
        string.Concat(text.ReplaceLineEndings(" ").Select(static letter => char.IsControl(letter) ? ' ' : letter));

    // Ends before a character that doesn't fit as a whole, because an emoji consists of several code units.
    private static string Truncate(string text, int length)
    {
        length = Math.Max(0, length);
        return text.Length <= length ? text : text[..StringInfo.ParseCombiningCharacters(text).Last(start => start <= length)];
    }

    private int StepFrom(int index, int direction)
    {
        int[] starts = [.. StringInfo.ParseCombiningCharacters(m_Value), m_Value.Length];
        int at = Array.FindIndex(starts, start => start >= index);
        return starts[Math.Clamp(at + direction, 0, starts.Length - 1)];
    }

    private int IndexAt(PointerEvent e)
    {
        float x = ToLocal(Screen.ToUI(e.Position)).X + Pivot.X * Width - 18 + MathF.Max(0, m_Scroll);
        int[] starts = [.. StringInfo.ParseCombiningCharacters(m_Value), m_Value.Length];
        int first = 0;
        int last = starts.Length - 1;
        // A binary search, because measuring a long text up to each letter would take too long.
        while (first < last)
        {
            int middle = (first + last) / 2;
            bool isBefore =
                (WidthOf(MaskPassword(m_Value[..starts[middle]])) + WidthOf(MaskPassword(m_Value[..starts[middle + 1]]))) / 2 > x;
            if (isBefore)
            {
                last = middle;
            }
            else
            {
                first = middle + 1;
            }
        }

        return starts[first];
    }

    private string MaskPassword(string text) => IsPassword ? new string('●', text.Length) : text;

    private string Escape(string text) =>
        Prefix != "" && text.StartsWith(Prefix, StringComparison.Ordinal)
            ? Prefix + Markup.Escape(text[Prefix.Length..])
            : Markup.Escape(text);

    private float WidthOf(string text)
    {
        // The prefix has markup, and a part of a tag would be measured as text.
        bool isWithin = text.Length < Prefix.Length && Prefix.StartsWith(text, StringComparison.Ordinal);
        m_MeasureLayout.Set(isWithin ? "" : Escape(text), new TextStyle(Theme.BodySize, Theme.Ink));
        return m_MeasureLayout.Size.X;
    }
}
