using System.Numerics;

namespace Vantry.Engine;

/// <summary>A text in its rectangle. Too long, it is set smaller; as a paragraph it is broken into lines first.</summary>
public class Text : UINode
{
    private readonly TextLayout m_Layout = new();
    private readonly TextLayout m_Measured = new();
    private string m_Value = "";
    private TextStyle m_Style = new(Theme.Body, Theme.Ink);
    private Vector2 m_SetFor = new(-1);
    private float m_MeasuredFor = -1;

    public Text(string value = "") : base("Text") => m_Value = value;

    public string Value
    {
        get => m_Value;
        set
        {
            if (m_Value != value)
            {
                m_Value = value;
                Reset();
            }
        }
    }

    public TextStyle Style
    {
        get => m_Style;
        set
        {
            if (m_Style != value)
            {
                m_Style = value;
                Reset();
            }
        }
    }

    public SKColor Color
    {
        get => m_Style.Color;
        set => Style = m_Style with { Color = value };
    }

    public float TypeSize
    {
        get => m_Style.Size;
        set => Style = m_Style with { Size = value };
    }

    /// <summary>How much room the text takes when it isn't squeezed.</summary>
    public Vector2 PreferredSize => SizeWithin(float.PositiveInfinity);

    /// <summary>The lines as they are drawn.</summary>
    public TextLayout Layout
    {
        get
        {
            var size = Size;
            if (size != m_SetFor)
            {
                m_SetFor = size;
                // Placed at a point, without a size, it takes what it needs.
                var limit = IsFree && size == default ? new Vector2(float.PositiveInfinity) : size;
                m_Layout.Set(m_Value, m_Style, limit.X, limit.Y);
            }
            return m_Layout;
        }
    }

    protected override Vector2 MeasureContent(float maxWidth)
    {
        var size = SizeWithin(m_Style.Wraps ? MathF.Max(maxWidth, m_Style.Size) : float.PositiveInfinity);
        // A little more than the letters, so that rounding doesn't shrink them.
        return new Vector2(MathF.Ceiling(size.X) + 1, size.Y);
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        Layout.Draw(canvas, rect.Left, rect.Top, rect.Width, rect.Height, alpha);
    }

    protected override void OnDestroy()
    {
        m_Layout.Dispose();
        m_Measured.Dispose();
    }

    // Layouts ask again and again, scrolling ones in every frame.
    private Vector2 SizeWithin(float width)
    {
        if (m_MeasuredFor != width)
        {
            m_MeasuredFor = width;
            m_Measured.Set(m_Value, m_Style, width);
        }
        return m_Measured.Size;
    }

    private void Reset()
    {
        m_MeasuredFor = -1;
        m_SetFor = new Vector2(-1);
        MarkLayout();
    }
}
