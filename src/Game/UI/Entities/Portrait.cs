namespace Vantry.Game;

/// <summary>A player's head in its round frame.</summary>
public sealed class Portrait : UINode
{
    /// <param name="picture">"Elf/1005" for the head of an elf; anything else is an empty frame.</param>
    public Portrait(string picture) : base("Portrait", 96, 96)
    {
        ClipsChildren = true;
        if (picture.StartsWith("Elf/", StringComparison.Ordinal))
        {
            Add(new FigureView(ElfBody.Create(picture[4..])) { AnchorMin = new Vector2(-0.5f, -1.15f), AnchorMax = new Vector2(1.5f, 1.1f) });
        }
    }

    protected override void Clip(SKCanvas canvas)
    {
        var rect = Rect;
        using var circle = Pen.Oval(rect.MidX, rect.MidY, rect.Width / 2 - 5, rect.Height / 2 - 5);
        canvas.ClipPath(circle, SKClipOperation.Intersect, true);
    }

    protected override void OnDraw(SKCanvas canvas, float alpha) =>
        Baked.Draw(canvas, Rect, new Baked.Key("Portrait", Rect.Width, Rect.Height), 4, static (painter, area, _) =>
        {
            painter.Toy(Pen.Oval(area.MidX, area.MidY, area.Width / 2, area.Height / 2), Theme.Gold, 3, 4);
            painter.DrawCircle(area.MidX, area.MidY, area.Width / 2 - 5, Pen.Fill(Theme.Paper));
        }, alpha);
}
