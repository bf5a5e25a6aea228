using System.Numerics;

namespace Vantry.Engine;

/// <summary>The tile of an item, reward or cost, with a frame by quality, a picture and a count.</summary>
public class Slot : Button
{
    private const float c_CountBottom = 0.03f;
    private const float c_CountTop = 0.3f;

    // Counts can be read in small tiles of small windows, too, but leave most of the picture free.
    private const float c_MinCountPixels = 12;
    private const float c_MaxCountShare = 0.36f;
    private const float c_MinCountSize = 17;
    private readonly Text m_Count;
    private bool m_IsPlaced;

    public Slot(Sprite? picture = null, int quality = 0, string count = "")
        : base("Slot")
    {
        Preferred = SizeDelta = new Vector2(136, 133);
        Picture = Add(new Image(picture).Named("Picture"));
        m_Count = Add(
            new Text(count)
            {
                Style = new TextStyle(26, Theme.Cream)
                {
                    Outline = Theme.Ink,
                    Align = 1,
                    LineSpacing = 1,
                },
            }.Named("Count")
        );
        // Picture and count keep their proportions to the tile, whatever its size.
        Picture.AnchorMin = new Vector2(0.103f, 0.105f);
        Picture.AnchorMax = new Vector2(0.897f, 0.91f);
        Picture.SizeDelta = default;
        m_Count.AnchorMin = new Vector2(0.074f, c_CountBottom);
        m_Count.AnchorMax = new Vector2(0.926f, c_CountTop);
        m_Count.SizeDelta = default;
        Quality = quality;
    }

    /// <summary>From 0 (C) to 4 (SS).</summary>
    public int Quality { get; set; }

    public Image Picture { get; }

    /// <summary>Whether a question mark is shown, because the player hasn't seen the item yet.</summary>
    public bool IsUnknown { get; set; }

    protected override void OnMoved()
    {
        base.OnMoved();
        m_IsPlaced = false;
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        if (!m_IsPlaced)
        {
            m_IsPlaced = true;
            float readable = MathF.Min(c_MinCountPixels / Screen.UIScale, rect.Width * c_MaxCountShare);
            float size = MathF.Max(MathF.Max(c_MinCountSize, readable), 26 * rect.Width / 136);
            m_Count.FontSize = size;
            m_Count.AnchorMax = new Vector2(0.926f, MathF.Max(c_CountTop, c_CountBottom + size / rect.Height));
        }

        Picture.ActiveSelf = !IsUnknown;
        PaintCache.Draw(canvas, rect, new PaintCache.Key("Slot", rect.Width, rect.Height, default, Quality), 6, Surfaces.Slot, alpha);
        if (IsUnknown)
        {
            PaintCache.Draw(
                canvas,
                rect,
                new PaintCache.Key("Unknown", rect.Width, rect.Height, default, Quality),
                0,
                PaintQuestion,
                alpha
            );
        }
    }

    private static void PaintQuestion(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        using var mark = new TextLayout();
        mark.Set(
            "?",
            new TextStyle(rect.Height * 0.48f, Theme.Quality[Math.Clamp(key.Variant, 0, 4)].Lighten(0.35f))
            {
                Outline = SKColors.White,
                Align = 0.5f,
            }
        );
        mark.Draw(canvas, 0, 0, rect.Width, rect.Height);
    }
}

/// <summary>A small coloured plate with a word, such as a quality or a VIP level.</summary>
public sealed class Badge : UINode
{
    private bool m_IsPale;

    public Badge(string text, SKColor color)
        : base("Badge")
    {
        Color = color;
        Label = Add(
            new Text(text)
            {
                Style = new TextStyle(Theme.NoteSize, SKColors.White) { Outline = color.Darken(0.6f), Align = 0.5f },
            }
        );
        Label.Stretch(4, 1, 4, 0);
        Preferred = SizeDelta = new Vector2(MathF.Max(44, Label.PreferredSize.X + 20), 32);
    }

    public Text Label { get; }
    public SKColor Color { get; set; }

    /// <summary>Shows the badge as one of several to choose from: pale with a dark word, unless it is chosen.</summary>
    public void SetChosen(bool isChosen)
    {
        m_IsPale = !isChosen;
        Label.Style = Label.Style with
        {
            Color = isChosen ? SKColors.White : Color.Darken(0.6f),
            Outline = isChosen ? Color.Darken(0.6f) : default,
        };
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        PaintCache.Draw(
            canvas,
            rect,
            new PaintCache.Key("Badge", rect.Width, rect.Height, m_IsPale ? Color.Lighten(0.6f) : Color),
            4,
            Surfaces.Badge,
            alpha
        );
    }
}

/// <summary>A red dot, which shows that something is waiting for the player.</summary>
public sealed class RedDot : UINode
{
    public RedDot()
        : base("RedDot") => Preferred = SizeDelta = new Vector2(26, 26);

    protected override void OnDraw(SKCanvas canvas, float alpha) =>
        PaintCache.Draw(canvas, Rect, new PaintCache.Key("Dot", 26, 26), 2, Surfaces.Dot, alpha);
}
