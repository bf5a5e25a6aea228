using System.Numerics;

namespace Vantry.Engine;

/// <summary>A tab with a picture and a word at the upper edge of a sheet. The chosen one looks like a part of the sheet.</summary>
public sealed class SheetTab : Toggle
{
    private readonly Text m_Text;
    private readonly Image m_Picture;

    public SheetTab(string picture, string text)
        : base("Bookmark")
    {
        Preferred = SizeDelta = new Vector2(150, 88);
        m_Picture = Add(new Image(Sprites.Get(picture)));
        m_Text = Add(new Text(text));
        OnSwitched();
    }

    public override string Label
    {
        get => m_Text.Value;
        set => m_Text.Value = value;
    }

    protected override void OnMoved()
    {
        base.OnMoved();
        OnSwitched();
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        PaintCache.Draw(
            canvas,
            rect,
            new PaintCache.Key("Bookmark", rect.Width, rect.Height, default, IsOn ? 1 : 0),
            6,
            PageSurfaces.SheetTab,
            alpha
        );
    }

    protected override void OnSwitched()
    {
        // A tab that isn't chosen is lower, but its word still doesn't touch the sheet's edge.
        float top = IsOn ? 6 : 18;
        float size = IsOn ? 50 : 36;
        m_Text.Style = new TextStyle(Theme.NoteSize, IsOn ? Theme.Ink : Theme.Cream)
        {
            Align = 0.5f,
            Outline = IsOn ? default : Theme.FrameDark,
        };
        m_Picture.PlaceInParent((Width - size) / 2, top, size, size);
        m_Text.PlaceInParent(8, 54, Width - 16, 26);
    }
}
