using System.Numerics;

namespace Vantry.Engine;

/// <summary>A text in its rectangle. If it is too long, it is made smaller. A paragraph is first broken into lines.</summary>
public class Text : UINode
{
    private readonly TextLayout m_Layout = new();
    private readonly TextLayout m_Measured = new();
    private string m_Value = "";
    private TextStyle m_Style = new(Theme.BodySize, Theme.Ink);
    private Vector2 m_SetFor = new(-1);
    private float m_MeasuredFor = -1;

    public Text(string value = "")
        : base("Text") => m_Value = value;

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

    /// <summary>The smallest size of letters that the lines behind the first one are worth. Otherwise it is shown alone. 0 means that all stay.</summary>
    public float MinSizeWithRest { get; set; }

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

    public float FontSize
    {
        get => m_Style.Size;
        set => Style = m_Style with { Size = value };
    }

    /// <summary>The size that the text takes if it isn't squeezed.</summary>
    public Vector2 PreferredSize => SizeWithin(float.PositiveInfinity);

    /// <summary>The text as it is laid out for the node's size.</summary>
    public TextLayout Layout
    {
        get
        {
            var size = Size;
            if (size != m_SetFor)
            {
                m_SetFor = size;
                // A text that is placed at a point and has no size takes the space that it needs.
                var limit = IgnoresLayout && size == default ? new Vector2(float.PositiveInfinity) : size;
                m_Layout.Set(m_Value, m_Style, limit.X, limit.Y);
                if (MinSizeWithRest > 0 && (m_Layout.FontSize < MinSizeWithRest || m_Layout.Size.Y > limit.Y + 1))
                {
                    m_Layout.Set(m_Value.Split('\n')[0], m_Style, limit.X, limit.Y);
                }
            }

            return m_Layout;
        }
    }

    /// <summary>Whether the text would have two lines in this width, and the first would end where a reader pauses.</summary>
    internal bool IsPartedAtPauseWithin(float width)
    {
        SizeWithin(width);
        return m_Measured.IsPartedAtPause;
    }

    protected override Vector2 MeasureContent(float maxWidth)
    {
        var size = SizeWithin(m_Style.Wraps ? MathF.Max(maxWidth, m_Style.Size) : float.PositiveInfinity);
        // One pixel more than the letters need, because the text would shrink by rounding otherwise.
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

    // The size is stored, because layouts ask for it repeatedly, and scrolling ones in every frame.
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
        InvalidateLayout();
    }
}
