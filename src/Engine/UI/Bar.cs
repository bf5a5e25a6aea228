using System.Numerics;
using static Vantry.Engine.Theme;

namespace Vantry.Engine;

/// <summary>A bar that shows how much of something is done.</summary>
public class Bar : UINode
{
    private const float c_EdgeWidth = 2.5f;
    private static readonly SKRoundRect s_FilledPart = new();

    private readonly TextLayout m_Layout = new();
    private string m_LaidOutCaption = "";
    private float m_LaidOutHeight;

    public Bar(SKColor color)
        : base("Bar")
    {
        Color = color;
        Preferred = SizeDelta = new Vector2(260, 24);
    }

    public SKColor Color { get; set; }

    /// <summary>From 0 to 1.</summary>
    public float FillAmount { get; set; }

    public string Caption { get; set; } = "";

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        PaintCache.Draw(
            canvas,
            rect,
            new PaintCache.Key("BarBack", rect.Width, rect.Height),
            2,
            static (c, r, _) => c.DrawPlate(r, r.Height / 2, PaperLine.Darken(0.18f), PaperLine.Darken(0.04f), Ink.Fade(0.55f), 2),
            alpha
        );
        if (FillAmount > 0)
        {
            // The fill is painted once at its full length. Only a part of it is shown, with a round end.
            var inner = rect.Inset(3);
            float width = inner.Height + (inner.Width - inner.Height) * Math.Clamp(FillAmount, 0, 1);
            canvas.Save();
            s_FilledPart.SetRect(SKRect.Create(inner.Left, inner.Top, width, inner.Height), inner.Height / 2, inner.Height / 2);
            canvas.ClipRoundRect(s_FilledPart, SKClipOperation.Intersect, antialias: true);
            PaintCache.Draw(
                canvas,
                inner,
                new PaintCache.Key("BarFill", inner.Width, inner.Height, Color),
                0,
                static (c, r, key) =>
                {
                    c.DrawPlate(r, r.Height / 2, key.Color.Lighten(0.25f), key.Color);
                    c.DrawRoundRect(r.Left + 5, r.Top + 2.5f, r.Width - 10, r.Height * 0.3f, 3, 3, Pen.Fill(SKColors.White.Fade(0.5f)));
                },
                alpha
            );
            canvas.Restore();
            if (FillAmount < 1)
            {
                DrawEdge(canvas, SKRect.Create(inner.Left + width - inner.Height, inner.Top, inner.Height, inner.Height), alpha);
            }
        }

        if (Caption == "")
        {
            return;
        }

        if (Caption != m_LaidOutCaption || m_LaidOutHeight != rect.Height)
        {
            m_LaidOutCaption = Caption;
            m_LaidOutHeight = rect.Height;
            // Words reach higher and lower than figures.
            float size = rect.Height * (Caption.Any(char.IsLetter) ? 0.64f : 0.78f);
            m_Layout.Set(Caption, new TextStyle(size, SKColors.White) { Outline = Ink, Align = 0.5f }, rect.Width - 8);
        }

        m_Layout.Draw(canvas, rect.Left, rect.Top - 1, rect.Width, rect.Height, alpha);
    }

    protected override void OnDestroy() => m_Layout.Dispose();

    // Many eyes see the fill and the wood behind it alike.
    private void DrawEdge(SKCanvas canvas, SKRect end, float alpha) =>
        PaintCache.Draw(
            canvas,
            end,
            new PaintCache.Key("BarEdge", end.Width, end.Height, Color),
            0,
            static (c, r, key) =>
            {
                using var end = Pen.Oval(r.MidX, r.MidY, r.Width / 2, r.Height / 2);
                using var fill = Pen.Oval(r.MidX - c_EdgeWidth, r.MidY, r.Width / 2, r.Height / 2);
                using var edge = end.Op(fill, SKPathOp.Difference);
                c.DrawPath(edge, Pen.Fill(key.Color.Darken(0.45f)));
            },
            alpha
        );
}

/// <summary>A bar with a knob that can be dragged.</summary>
public sealed class Slider : Bar
{
    private float m_KnobValue;

    public Slider()
        : base(Go)
    {
        Preferred = SizeDelta = new Vector2(320, 44);
        IsPressTarget = true;
    }

    public event Action<float>? Changed;

    public float MaxValue { get; set; } = 1;
    public bool WholeNumbers { get; set; }

    /// <summary>The value at the knob, from 0 to the largest.</summary>
    public float KnobValue
    {
        get => m_KnobValue;
        set
        {
            float before = m_KnobValue;
            SetSilently(value);
            if (m_KnobValue != before)
            {
                Changed?.Invoke(m_KnobValue);
            }
        }
    }

    protected internal override bool HandlesClick => true;

    /// <summary>Moves the knob without raising an event.</summary>
    public void SetSilently(float value)
    {
        m_KnobValue = Math.Clamp(WholeNumbers ? MathF.Round(value) : value, 0, MathF.Max(0, MaxValue));
        if (MaxValue > 0)
        {
            FillAmount = m_KnobValue / MaxValue;
        }
        else
        {
            // If there is just one value, the bar is full.
            FillAmount = MaxValue < 0 ? 0 : 1;
        }
    }

    protected internal override bool HandlesDrag(PointerEvent e) => e.IsHorizontal;

    protected internal override void OnPress(PointerEvent e) => MoveKnobTo(e);

    protected internal override void OnDrag(PointerEvent e) => MoveKnobTo(e);

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        DrawTrack(canvas, alpha, rect);
        float x = rect.Left + 20 + (rect.Width - 40) * FillAmount;
        PaintCache.Draw(canvas, SKRect.Create(x - 20, rect.MidY - 20, 40, 40), new PaintCache.Key("Knob", 40, 40), 4, Surfaces.Knob, alpha);
    }

    private void DrawTrack(SKCanvas canvas, float alpha, SKRect rect)
    {
        var track = SKRect.Create(rect.Left, rect.MidY - 11, rect.Width, 22);
        PaintCache.Draw(
            canvas,
            track,
            new PaintCache.Key("BarBack", track.Width, 22),
            2,
            static (c, r, _) => c.DrawPlate(r, r.Height / 2, PaperLine.Darken(0.18f), PaperLine.Darken(0.04f), Ink.Fade(0.55f), 2),
            alpha
        );
        float width = 20 + (rect.Width - 40) * FillAmount;
        PaintCache.Pill(canvas, SKRect.Create(track.Left + 3, track.Top + 3, width, 16), Color, alpha);
    }

    private void MoveKnobTo(PointerEvent e)
    {
        float x = ToLocal(Screen.ToUI(e.Position)).X + Pivot.X * Width;
        KnobValue = Math.Clamp((x - 20) / (Width - 40), 0, 1) * MaxValue;
    }
}
