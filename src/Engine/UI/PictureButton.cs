using System.Numerics;

namespace Vantry.Engine;

/// <summary>A round button with a picture of where it leads, such as a place on a map, a chapter or a friend's island.</summary>
public sealed class PictureButton : Button
{
    public PictureButton(Sprite picture, float size, SKColor color)
        : base("Vignette")
    {
        Picture = picture;
        Color = color;
        Preferred = SizeDelta = new Vector2(size, size);
    }

    public Sprite Picture { get; set; }
    public SKColor Color { get; set; }

    /// <summary>Whether the picture is in mist, because the player can't go there yet.</summary>
    public bool IsVeiled { get; set; }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        PaintCache.Draw(canvas, rect, new PaintCache.Key(Picture.Name, Width, Height, Color, IsVeiled ? 1 : 0), 14, Paint, alpha);
    }

    private void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float r = rect.Width / 2;
        canvas.DrawCircle(rect.MidX + 2, rect.MidY + 8, r, Pen.Fill(Theme.Plum.Fade(0.25f)));
        canvas.DrawShaded(Pen.Oval(rect.MidX, rect.MidY, r, r), key.Color, 3, 4);
        using var window = Pen.Oval(rect.MidX, rect.MidY, r - 9, r - 9);
        canvas.Save();
        canvas.ClipPath(window, SKClipOperation.Intersect, antialias: true);
        var bounds = Picture.Bounds;
        float scale = rect.Width * 1.16f / MathF.Min(bounds.Width, bounds.Height);
        Picture.Draw(canvas, rect.MidX - bounds.MidX * scale, rect.MidY - (bounds.MidY + bounds.Height * 0.04f) * scale, scale);
        if (IsVeiled)
        {
            canvas.DrawColor(Theme.Mist.Fade(0.72f), SKBlendMode.SrcOver);
        }

        canvas.Restore();
        canvas.DrawPath(window, Pen.Line(key.Color.Darken(0.25f), 2.5f));
    }
}
