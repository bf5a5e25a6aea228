using System.Numerics;

namespace Vantry.Engine;

/// <summary>Texts that move.</summary>
public static class TextEffects
{
    /// <summary>Counts from the number shown before to another one.</summary>
    public static Tween RollTo(this Text text, double from, double to, float seconds, Func<double, string> format)
    {
        Motions.EndAll(text);
        return text.Scope.Tween(0, 1, seconds, t => text.Value = format(Math.Round(from + (to - from) * t))).SetTarget(text);
    }

    /// <summary>Writes the text letter by letter; the tags in it never show.</summary>
    public static Tween TypeOut(this Text text, string value, float secondsPerLetter = 0.06f)
    {
        Motions.EndAll(text);
        string[] steps = [.. Steps(value)];
        return text.Scope.Tween(0, steps.Length - 1, steps.Length * secondsPerLetter, at => text.Value = steps[(int)at]).SetTarget(text).SetEase(Eases.Linear);
    }

    // Every beginning of the text that ends behind a letter, not within a tag.
    private static IEnumerable<string> Steps(string value)
    {
        yield return "";
        for (int i = 0; i < value.Length; i++)
        {
            if (value[i] == '<' && value.IndexOf('>', i) is var end && end > 0 && Markup.Strip(value[i..(end + 1)]) == "")
            {
                i = end;
                continue;
            }
            if (!char.IsHighSurrogate(value[i]))
            {
                yield return value[..(i + 1)];
            }
        }
        yield return value;
    }
}

/// <summary>A line that is too long for its window: it slides until its end is seen, waits, and begins again.</summary>
public sealed class Marquee : UINode
{
    private const float c_Speed = 60, c_Pause = 1.5f;

    private readonly Text m_Text;

    public Marquee(string text, Role role = Role.Body) : base("Marquee")
    {
        ClipsChildren = true;
        m_Text = Add(Ui.Text(text, role));
    }

    public string Value
    {
        get => m_Text.Value;
        set => m_Text.Value = value;
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        float width = m_Text.PreferredSize.X + 2, beyond = width - Width;
        float turn = c_Pause * 2 + MathF.Max(0, beyond) / c_Speed;
        float at = beyond > 0 ? Math.Clamp(((float)(Clock.Now % turn) - c_Pause) * c_Speed, 0, beyond) : 0;
        m_Text.PlaceInParent(-at, 0, width, Height);
    }
}

public enum MarqueeDirection : byte
{
    Horizontal,
    Vertical
}

/// <summary>A text that is too long for its window and passes through it endlessly, followed by itself.</summary>
public sealed class MarqueeTextLoop : UINode
{
    private const float c_Speed = 50, c_Spacing = 30;

    private readonly Text textA, textB;
    private readonly MarqueeDirection m_Direction;
    private double m_Start;

    public MarqueeTextLoop(string text, TextStyle style, MarqueeDirection direction = MarqueeDirection.Horizontal) : base("Marquee")
    {
        m_Direction = direction;
        ClipsChildren = true;
        style = style with { Wraps = direction == MarqueeDirection.Vertical };
        textA = Add(new Text { Style = style });
        textB = Add(new Text { Style = style });
        SetText(text);
    }

    /// <summary>Begins again with another text.</summary>
    public void SetText(string text)
    {
        (textA.Value, textB.Value) = (text, text);
        m_Start = Clock.Now;
    }

    protected override Vector2 MeasureContent(float maxWidth) => textA.Measure(maxWidth);

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        bool isRow = m_Direction == MarqueeDirection.Horizontal;
        var window = Size;
        var size = isRow ? new Vector2(textA.PreferredSize.X + 2, window.Y) : new Vector2(window.X, textA.Measure(window.X).Y);
        float length = isRow ? size.X : size.Y, turn = length + c_Spacing;
        bool needScroll = length > (isRow ? window.X : window.Y) + 2;
        float at = needScroll ? -(float)((Clock.Now - m_Start) * c_Speed % turn) : 0;
        textB.ActiveSelf = needScroll;
        textA.PlaceInParent(isRow ? at : 0, isRow ? 0 : at, size.X, size.Y);
        textB.PlaceInParent(isRow ? at + turn : 0, isRow ? 0 : at + turn, size.X, size.Y);
    }
}

/// <summary>Words that can be pressed, with a line under them.</summary>
public sealed class TextUnderline : Button
{
    private readonly Text m_Text;

    public TextUnderline(string text, TextStyle style) : base("TextUnderline")
    {
        m_Text = Add(new Text(text));
        m_Text.Stretch();
        m_Text.Style = style with { Underline = style.Color };
    }

    public string Value
    {
        get => m_Text.Value;
        set => m_Text.Value = value;
    }

    protected override Vector2 MeasureContent(float maxWidth) => m_Text.Measure(maxWidth);

    protected override void ShowPressed(bool isPressed) =>
        m_Text.Style = m_Text.Style with { Underline = isPressed ? m_Text.Color.Fade(0.7f) : m_Text.Color };
}
