namespace Vantry.Game;

/// <summary>A button with a picture and a name that opens something. In a list the buttons are sorted by their order.</summary>
public abstract class EntryButton : UISubViewLogic
{
    private const int c_FontSize = 20;
    private const float c_SecondLineHeight = 16;
    private const float c_Icon = 68;
    private const float c_SmallIcon = 60;
    private const float c_SmallFont = 18;

    // How far the plate of the name covers the foot of the picture, so that a side of the map has room for six.
    private const float c_PlateOverlap = 8;
    private const float c_NameWidth = 104;
    private const float c_PlateLineSpacing = 1.15f;
    private static readonly Vector2 s_Size = new(96, 100);
    private static readonly Vector2 s_TextSize = new(118, 40);
    private static readonly Vector2 s_PlateEdge = new(11, 5);

    private readonly Image m_ImgIcon;
    private readonly Surface m_Plate;
    private readonly Text m_TxtEntrance;
    private CommonEntryButtonText? m_EntryButtonText;
    private (SKColor Text, SKColor Outline) m_Colors;

    protected EntryButton()
    {
        SizeDelta = Preferred = s_Size;
        var button = Add(new Button("BtnEntrance").OnClicked(OnClick).Stretched());
        m_ImgIcon = button.Add(new Image().Sized(c_Icon, c_Icon).AtAnchor(0.5f, 1, 0, -2));
        m_Plate = button.Add(new Surface("Plate", PaintPlate, 0).AtAnchor(0.5f, 0));
        m_TxtEntrance = button.Add(new Text().Sized(s_TextSize.X, s_TextSize.Y).AtAnchor(0.5f, 0));
        RedDotParent = button.Add(new UINode("RedDot", 26, 26).AtAnchor(1, 1, -10, -4));
    }

    public int Order { get; private set; }

    public bool HasRedDot => RedDotParent.Children is [CommonRedDotUI { IsLit: true }, ..];

    /// <summary>The height of the red dot on the screen.</summary>
    public float RedDotHeight => RedDotParent.Position.Y;

    /// <summary>Whether the button is over the map. It is smaller there, with a dark plate behind its name.</summary>
    protected bool IsOverMap { get; private set; }

    protected UINode RedDotParent { get; }

    protected abstract void OnClick();

    protected void PlaceByOrder(UINode parent, int order, bool isOverMap)
    {
        Order = order;
        IsOverMap = isOverMap;
        m_Plate.ActiveSelf = isOverMap;
        m_ImgIcon.SizeDelta = new Vector2(isOverMap ? c_SmallIcon : c_Icon);
        AttachToParent(parent);
        // Reset, because the button may be reused from a list that had moved or faded it.
        AnchorMin = AnchorMax = new Vector2(0.5f);
        SizeDelta = Preferred;
        AnchoredPosition = Vector2.Zero;
        Alpha = 1;
        var next = parent.Children.OfType<EntryButton>().FirstOrDefault(button => button != this && button.Order > order);
        if (next != null)
        {
            SiblingIndex = next.SiblingIndex;
        }
    }

    protected void ShowIcon(string icon, float scale = 1)
    {
        m_ImgIcon.Sprite = Sprites.Get(icon);
        m_ImgIcon.LocalScale = new Vector3(scale, scale, 1);
    }

    /// <summary>Shows the name on the button, or in a layer of texts beside the buttons.</summary>
    protected void LoadText(string name, UINode? textParent, Vector2? place = null, int? fontSize = null)
    {
        m_EntryButtonText = null;
        m_TxtEntrance.ActiveSelf = textParent == null;
        m_TxtEntrance.AnchoredPosition = place ?? new Vector2(0, -6);
        m_TxtEntrance.Style = new TextStyle(fontSize ?? c_FontSize, SKColors.White)
        {
            Align = 0.5f,
            LineSpacing = IsOverMap ? c_PlateLineSpacing : 1,
            Wraps = true,
        };
        m_TxtEntrance.Value = name;
        if (IsOverMap)
        {
            LayPlate();
            return;
        }

        m_TxtEntrance.Sized(s_TextSize.X, s_TextSize.Y);
        // A name with two lines makes the button higher, so that it doesn't reach the next one.
        bool isLong = textParent == null && m_TxtEntrance.PreferredSize.X > s_TextSize.X;
        SizeDelta = Preferred = s_Size with { Y = s_Size.Y + (isLong ? c_SecondLineHeight : 0) };
        m_TxtEntrance.AnchoredPosition += new Vector2(0, isLong ? c_SecondLineHeight / 2 : 0);
        if (textParent != null)
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonEntryButtonText,
                new CommonEntryButtonTextParam(textParent, name)
                {
                    SiblingIndex = SiblingIndex,
                    Size = Size,
                    Pos = m_TxtEntrance.AnchoredPosition,
                    TextSize = s_TextSize,
                    FontSize = fontSize ?? c_FontSize,
                    OnOpen = label =>
                    {
                        m_EntryButtonText = label;
                        label.SetText(m_TxtEntrance.Value);
                        label.SetTextColor(m_Colors.Text, m_Colors.Outline);
                    },
                }
            );
        }
    }

    protected void SetText(string text)
    {
        m_TxtEntrance.Value = text;
        if (IsOverMap)
        {
            LayPlate();
        }

        m_EntryButtonText?.SetText(text);
    }

    protected void SetTextColor(SKColor color, SKColor outline)
    {
        m_Colors = (color, outline);
        // Names are light on the plate over the map, and dark on paper.
        m_TxtEntrance.Style = m_TxtEntrance.Style with
        {
            Color = IsOverMap ? color : outline,
        };
        m_EntryButtonText?.SetTextColor(color, outline);
    }

    // Fits the plate to the name.
    private void LayPlate()
    {
        m_TxtEntrance.FontSize = c_SmallFont;
        m_TxtEntrance.Preferred = default;
        float width = MathF.Min(m_TxtEntrance.PreferredSize.X + 1, c_NameWidth);
        var name = new Vector2(width, m_TxtEntrance.Measure(width).Y);
        m_Plate.SizeDelta = name + s_PlateEdge;
        m_TxtEntrance.SizeDelta = name;
        m_TxtEntrance.AnchoredPosition = new Vector2(0, s_PlateEdge.Y / 2);
        SizeDelta = Preferred = s_Size with { Y = c_SmallIcon + m_Plate.SizeDelta.Y - c_PlateOverlap };
    }

    private static void PaintPlate(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawRoundRect(rect, MathF.Min(rect.Height / 2, 12), MathF.Min(rect.Height / 2, 12), Pen.Fill(Theme.Ink.Fade(0.78f)));

    protected void SetIconGray(bool isGray) => m_ImgIcon.IsGray = isGray;

    protected void LoadRedDot(params string[] paths) =>
        WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(RedDotParent, paths));
}
