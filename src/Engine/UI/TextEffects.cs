using System.Numerics;

namespace Vantry.Engine;

/// <summary>A line that may be too long for its window. It then slides until its end is seen, waits, and begins again.</summary>
public sealed class PaoMaDengText : UINode
{
    private const float c_Speed = 60;
    private const float c_PauseSeconds = 1.5f;

    private readonly Text m_Text;

    public PaoMaDengText(string text, Role role = Role.Body)
        : base(nameof(PaoMaDengText))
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
        float width = m_Text.PreferredSize.X + 2;
        float beyond = width - Width;
        float cycleSeconds = c_PauseSeconds * 2 + MathF.Max(0, beyond) / c_Speed;
        float offset = beyond > 0 ? Math.Clamp(((float)(Clock.Now % cycleSeconds) - c_PauseSeconds) * c_Speed, 0, beyond) : 0;
        m_Text.PlaceInParent(-offset, 0, width, Height);
    }
}

public enum MarqueeDirection : byte
{
    Horizontal,
    Vertical,
}

/// <summary>A text that is too long for its window. It passes through endlessly, followed by a copy of itself.</summary>
public sealed class MarqueeTextLoop : UINode
{
    private const float c_Speed = 50;
    private const float c_Spacing = 30;

    private readonly Text textA;
    private readonly Text textB;
    private readonly MarqueeDirection m_Direction;
    private double m_Start;

    public MarqueeTextLoop(string text, TextStyle style, MarqueeDirection direction = MarqueeDirection.Horizontal)
        : base("Marquee")
    {
        m_Direction = direction;
        ClipsChildren = true;
        style = style with { Wraps = direction == MarqueeDirection.Vertical };
        textA = Add(new Text { Style = style });
        textB = Add(new Text { Style = style });
        SetText(text);
    }

    /// <summary>Sets the text and begins again.</summary>
    public void SetText(string text)
    {
        textA.Value = text;
        textB.Value = text;
        m_Start = Clock.Now;
    }

    protected override Vector2 MeasureContent(float maxWidth) => textA.Measure(maxWidth);

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        bool isRow = m_Direction == MarqueeDirection.Horizontal;
        var window = Size;
        var size = isRow ? new Vector2(textA.PreferredSize.X + 2, window.Y) : new Vector2(window.X, textA.Measure(window.X).Y);
        float length = isRow ? size.X : size.Y;
        float period = length + c_Spacing;
        bool needScroll = length > (isRow ? window.X : window.Y) + 2;
        float at = needScroll ? -(float)((Clock.Now - m_Start) * c_Speed % period) : 0;
        textB.ActiveSelf = needScroll;
        textA.PlaceInParent(isRow ? at : 0, isRow ? 0 : at, size.X, size.Y);
        textB.PlaceInParent(isRow ? at + period : 0, isRow ? 0 : at + period, size.X, size.Y);
    }
}

/// <summary>Underlined words that can be pressed.</summary>
public sealed class TextUnderline : Button
{
    private readonly Text m_Text;

    public TextUnderline(string text, TextStyle style)
        : base("TextUnderline")
    {
        m_Text = Add(new Text(text));
        m_Text.Stretch();
        m_Text.Style = style with { Underline = style.Color };
    }

    protected override Vector2 MeasureContent(float maxWidth) => m_Text.Measure(maxWidth);

    protected override void ShowPressed(bool isPressed) =>
        m_Text.Style = m_Text.Style with { Underline = isPressed ? m_Text.Color.Fade(0.7f) : m_Text.Color };
}
