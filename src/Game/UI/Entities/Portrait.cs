namespace Vantry.Game;

/// <summary>A player's head, or the round frame around it.</summary>
public sealed class Portrait : UINode
{
    private readonly bool m_IsFrame;

    /// <param name="picture">"Elf/1005" for the head of an elf; anything else is a frame.</param>
    public Portrait(string picture) : base("Portrait", 96, 96)
    {
        ClipsChildren = true;
        m_IsFrame = !picture.StartsWith("Elf/", StringComparison.Ordinal);
        if (!m_IsFrame)
        {
            // The face fills the circle.
            Add(new FigureView(ElfBody.Create(picture[4..]))
            {
                AnchorMin = new Vector2(0, -0.5f), AnchorMax = new Vector2(1, 1.05f), SizeDelta = Vector2.Zero
            });
        }
    }

    protected override void Clip(SKCanvas canvas)
    {
        var rect = Rect;
        using var circle = Pen.Oval(rect.MidX, rect.MidY, rect.Width / 2 - 5, rect.Height / 2 - 5);
        canvas.ClipPath(circle, SKClipOperation.Intersect, true);
    }

    protected override void OnDraw(SKCanvas canvas, float alpha) =>
        Baked.Draw(canvas, Rect, new Baked.Key("Portrait", Rect.Width, Rect.Height, default, m_IsFrame ? 1 : 0), 4, Paint, alpha);

    private static void Paint(SKCanvas canvas, SKRect rect, Baked.Key key)
    {
        if (key.Variant == 0)
        {
            canvas.DrawCircle(rect.MidX, rect.MidY, rect.Width / 2 - 3, Pen.Fill(Theme.Paper));
            return;
        }
        canvas.DrawCircle(rect.MidX, rect.MidY, rect.Width / 2 - 4, Pen.Line(Theme.Gold.Dark(0.35f), 8));
        canvas.DrawCircle(rect.MidX, rect.MidY, rect.Width / 2 - 4, Pen.Line(Theme.Gold, 5));
    }
}
