using System.Numerics;

namespace Vantry.Engine;

/// <summary>A panel with its title on a ribbon and a close button.</summary>
public sealed class Window : UINode, IFitted
{
    private const float c_Margin = 38;
    private const float c_TopMargin = 62;
    private const float c_MaxHeight = 1180;

    private readonly Text m_Title;
    private readonly Surface m_Ribbon;
    private readonly UINode m_Content;
    private float m_MinHeight;
    private float m_FittedHeight;
    private float m_MaxHeight;

    internal Window(string title, float width, float height, UINode content, Action? close)
        : base("Window")
    {
        Preferred = SizeDelta = new Vector2(width, height);
        Add(Ui.Panel().Named("Panel").Stretched());
        m_Content = Add(content.Stretched(c_Margin, c_Margin, c_Margin, c_TopMargin));
        m_Title = new Text(title)
        {
            Style = new TextStyle(Theme.BannerSize, SKColors.White) { Outline = Theme.Title.Darken(0.55f), Align = 0.5f },
        };
        m_Ribbon = Add(
            new Surface("Ribbon", Surfaces.Ribbon, 50) { Color = Theme.Title }
                .Named("Ribbon")
                .AtAnchor(0.5f, 1, 0, 24)
        );
        m_Ribbon.Add(m_Title.Named("Title").Stretched(60, 8, 60, 0));
        Title = title;
        CloseButton = Add(new CloseButton().AtAnchor(1, 1, 8, 10));
        if (close != null)
        {
            CloseButton.Clicked += close;
        }
        else
        {
            CloseButton.ActiveSelf = false;
        }
    }

    public Button CloseButton { get; }

    public string Title
    {
        get => m_Title.Value;
        set
        {
            m_Title.Value = value;
            m_Ribbon.SizeDelta = new Vector2(Math.Clamp(m_Title.PreferredSize.X + 150, 330, Preferred.X - 40), 64);
            m_Ribbon.ActiveSelf = value != "";
        }
    }

    /// <summary>Makes the window as high as its content, between these limits. While it is open it only grows, so that tabs stay under the finger.</summary>
    public Window FitHeight(float min, float max = c_MaxHeight)
    {
        m_MinHeight = min;
        m_MaxHeight = max;
        ScrollView.SizeAllToContent(m_Content);
        return this;
    }

    /// <summary>Adds a figure behind the window that looks over its upper edge.</summary>
    /// <param name="shown">The height of the part that is seen.</param>
    public Window AddBehind(UINode hero, float x, float shown)
    {
        Add(hero.AtAnchor(0.5f, 1, x, shown)).SiblingIndex = 0;
        return this;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        m_FittedHeight = 0;
    }

    void IFitted.FitHeight()
    {
        if (m_MinHeight > 0)
        {
            m_FittedHeight = Math.Clamp(
                MathF.Ceiling(m_Content.Measure(Preferred.X - c_Margin * 2).Y) + c_Margin + c_TopMargin,
                MathF.Max(m_MinHeight, m_FittedHeight),
                m_MaxHeight
            );
            this.Sized(Preferred.X, m_FittedHeight);
        }
    }
}

public sealed class CloseButton : Button
{
    /// <summary>Whether a tap only leads back to the page before. Then the button shows an arrow in place of the cross.</summary>
    public bool LeadsBack { get; set; }

    public CloseButton()
        : base("BtnClose") => Preferred = SizeDelta = new Vector2(60, 60);

    protected override void OnDraw(SKCanvas canvas, float alpha) =>
        PaintCache.Draw(
            canvas,
            Rect,
            new PaintCache.Key(LeadsBack ? "Back" : "Close", 60, 60, default, IsPressed ? 3 : 0),
            2,
            LeadsBack ? Surfaces.Back : Surfaces.Close,
            alpha
        );
}
