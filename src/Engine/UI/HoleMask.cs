using System.Numerics;

namespace Vantry.Engine;

/// <summary>Darkens everything behind it and takes all presses, except in a hole over the node that the player is meant to press.</summary>
public sealed class HoleMask : UINode
{
    public HoleMask()
        : base("HoleMask") => IsPressTarget = true;

    /// <summary>The hole in the mask's own space, with y pointing down as in <see cref="UINode.Rect"/>. If it is empty, there is none.</summary>
    public SKRect Hole { get; set; }

    /// <summary>The radius of the hole's corners. Half of its width makes it a circle.</summary>
    public float Radius { get; set; } = 24;

    /// <summary>Opens the hole around another node.</summary>
    public void ShowHoleAround(UINode node, float margin = 10)
    {
        var rect = node.Rect;
        Vector2 a = ToLocal(node.ToWorld(new Vector2(rect.Left, -rect.Top)));
        Vector2 b = ToLocal(node.ToWorld(new Vector2(rect.Right, -rect.Bottom)));
        Hole = new SKRect(a.X, -a.Y, b.X, -b.Y).Inset(-margin);
    }

    protected internal override bool HitTest(Vector2 local) => !IsInHole(local.X, -local.Y);

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        canvas.Save();
        if (!Hole.IsEmpty)
        {
            canvas.ClipRoundRect(new SKRoundRect(Hole, Radius), SKClipOperation.Difference, antialias: true);
        }

        canvas.DrawRect(Screen.WidenToWindow(Rect), Pen.Fill(Theme.Veil.Fade(0.62f * alpha)));
        canvas.Restore();
    }

    private bool IsInHole(float x, float y)
    {
        float radius = MathF.Min(Radius, MathF.Min(Hole.Width, Hole.Height) / 2);
        // The distance from the rectangle that has the centres of the corners as its own corners.
        float dx = x - Math.Clamp(x, Hole.Left + radius, Hole.Right - radius);
        float dy = y - Math.Clamp(y, Hole.Top + radius, Hole.Bottom - radius);
        return !Hole.IsEmpty && dx * dx + dy * dy <= radius * radius;
    }
}
