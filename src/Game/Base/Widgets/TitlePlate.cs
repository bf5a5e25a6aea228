namespace Vantry.Game;

/// <summary>The plate with a player's title, in the colour of its quality.</summary>
public sealed class TitlePlate(DRUserPersonality row) : UINode("TitlePlate")
{
    private const float c_AspectRatio = 5;
    private const string c_KindPrefix = "Title ";

    private readonly string m_Kind = c_KindPrefix + row.Name;
    private readonly SKColor m_Color = Theme.Quality[Math.Clamp((int)row.Quality, 0, Theme.Quality.Length - 1)];

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        float height = MathF.Min(rect.Height, rect.Width / c_AspectRatio);
        float width = MathF.Min(rect.Width, height * c_AspectRatio);
        var plate = SKRect.Create(rect.MidX - width / 2, rect.MidY - height / 2, width, height);
        PaintCache.Draw(canvas, plate, new PaintCache.Key(m_Kind, width, height, m_Color), 4, Paint, alpha);
    }

    private static void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float w = rect.Width;
        float h = rect.Height;
        float notch = h * 0.3f;
        canvas.DrawShaded(
            Pen.RoundedPolygon(3, 0, 3, w, 3, w - notch, h / 2, w, h - 3, 0, h - 3, notch, h / 2),
            key.Color.Darken(0.2f),
            2.4f,
            2
        );
        canvas.DrawShaded(Pen.Box(notch * 1.1f, 0, w - notch * 2.2f, h, notch), key.Color, 2.4f);
        using var name = new TextLayout();
        var style = new TextStyle(h * 0.5f, SKColors.White) { Outline = key.Color.Darken(0.6f), Align = 0.5f };
        name.Set(key.Kind[c_KindPrefix.Length..], style, w - h * 0.8f);
        name.Draw(canvas, h * 0.4f, 0, w - h * 0.8f, h);
    }
}
