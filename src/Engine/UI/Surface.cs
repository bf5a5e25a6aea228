namespace Vantry.Engine;

/// <summary>A node that shows one baked surface in its rectangle.</summary>
public class Surface(string kind, Action<SKCanvas, SKRect, Baked.Key> paint, float margin = 8) : UINode(kind)
{
    private readonly string m_Kind = kind;

    public SKColor Color { get; set; }

    /// <summary>Which of its looks the surface has: lit, pressed, on, a quality.</summary>
    public int Variant { get; set; }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        Baked.Draw(canvas, rect, new Baked.Key(m_Kind, rect.Width, rect.Height, Color, Variant), margin, paint, alpha);
    }
}
