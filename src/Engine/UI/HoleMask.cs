using System.Numerics;

namespace Vantry.Engine;

/// <summary>Darkens everything behind it and takes its presses, but for one hole that leads the eye and the finger.</summary>
public sealed class HoleMask : UINode
{
    public HoleMask() : base("HoleMask") => IsTarget = true;

    /// <summary>In the mask's own space, y down, as its <see cref="UINode.Rect"/>; an empty one is no hole.</summary>
    public SKRect Hole { get; set; }

    /// <summary>How round the corners are; half the hole's width makes it a circle.</summary>
    public float Radius { get; set; } = 24;

    /// <summary>Opens the hole around another node.</summary>
    public void Show(UINode node, float margin = 10)
    {
        var rect = node.Rect;
        Vector2 a = ToLocal(node.ToWorld(new Vector2(rect.Left, -rect.Top))), b = ToLocal(node.ToWorld(new Vector2(rect.Right, -rect.Bottom)));
        Hole = new SKRect(a.X, -a.Y, b.X, -b.Y).Inside(-margin);
    }

    protected internal override bool Hits(Vector2 local) => !IsInHole(local.X, -local.Y);

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        canvas.Save();
        if (!Hole.IsEmpty)
        {
            canvas.ClipRoundRect(new SKRoundRect(Hole, Radius), SKClipOperation.Difference, true);
        }
        canvas.DrawRect(Screen.Widen(Rect), Pen.Fill(Theme.Veil.Fade(0.62f * alpha)));
        canvas.Restore();
    }

    private bool IsInHole(float x, float y)
    {
        float radius = MathF.Min(Radius, MathF.Min(Hole.Width, Hole.Height) / 2);
        // From the nearest point of the rectangle that the corners are drawn about.
        float dx = x - Math.Clamp(x, Hole.Left + radius, Hole.Right - radius), dy = y - Math.Clamp(y, Hole.Top + radius, Hole.Bottom - radius);
        return !Hole.IsEmpty && dx * dx + dy * dy <= radius * radius;
    }
}
