namespace Vantry.Game;

/// <summary>A picture with its name that leads somewhere. Buttons of one list stand by their order.</summary>
public abstract class EntryButton : UISubViewLogic
{
    private const int c_FontSize = 20;
    private const float c_SecondLine = 16;
    private static readonly Vector2 s_Size = new(96, 100), s_TextSize = new(118, 40);

    private readonly Image m_ImgIcon;
    private readonly Text m_TxtEntrance;
    private CommonEntryButtonText? m_EntryButtonText;
    private (SKColor Text, SKColor Outline) m_Colors;

    protected EntryButton()
    {
        SizeDelta = Preferred = s_Size;
        var button = Add(new Button("BtnEntrance").OnClicked(OnClick).Over());
        m_ImgIcon = button.Add(new Image().Sized(68, 68).At(0.5f, 1, 0, -2));
        m_TxtEntrance = button.Add(new Text().Sized(s_TextSize.X, s_TextSize.Y).At(0.5f, 0));
        RedDotParent = button.Add(new UINode("RedDot", 26, 26).At(1, 1, -10, -4));
    }

    public int Order { get; private set; }

    public bool HasRedDot => RedDotParent.Children is [CommonRedDotUI { IsShown: true }, ..];

    /// <summary>Where its red dot is on the screen.</summary>
    public float RedDotHeight => RedDotParent.Position.Y;

    protected UINode RedDotParent { get; }

    protected abstract void OnClick();

    protected void PlaceByOrder(UINode parent, int order)
    {
        Order = order;
        PlaceIn(parent);
        // Where a list had it in its last life it isn't seen in the cell of a menu.
        AnchorMin = AnchorMax = new Vector2(0.5f);
        (SizeDelta, AnchoredPosition) = (Preferred, Vector2.Zero);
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

    /// <summary>Names the button, by a text of its own or by one in a layer of texts beside the buttons.</summary>
    protected void LoadText(string name, UINode? textParent, Vector2? place = null, int? fontSize = null)
    {
        m_EntryButtonText = null;
        m_TxtEntrance.ActiveSelf = textParent == null;
        m_TxtEntrance.AnchoredPosition = place ?? new Vector2(0, -6);
        m_TxtEntrance.Style = new TextStyle(fontSize ?? c_FontSize, SKColors.White) { Align = 0.5f, LineSpacing = 1, Wraps = true };
        m_TxtEntrance.Value = name;
        // A name of two lines keeps off the next picture.
        bool isLong = textParent == null && m_TxtEntrance.PreferredSize.X > s_TextSize.X;
        SizeDelta = Preferred = s_Size with { Y = s_Size.Y + (isLong ? c_SecondLine : 0) };
        m_TxtEntrance.AnchoredPosition += new Vector2(0, isLong ? c_SecondLine / 2 : 0);
        if (textParent != null)
        {
            WhileOpen.OpenUISubView(UISubViewId.CommonEntryButtonText, new CommonEntryButtonTextParam(textParent, name)
            {
                SiblingIndex = SiblingIndex, Size = Size, Pos = m_TxtEntrance.AnchoredPosition, TextSize = s_TextSize,
                FontSize = fontSize ?? c_FontSize, OnOpen = label =>
                {
                    m_EntryButtonText = label;
                    label.SetText(m_TxtEntrance.Value);
                    label.SetTextColor(m_Colors.Text, m_Colors.Outline);
                }
            });
        }
    }

    protected void SetText(string text)
    {
        m_TxtEntrance.Value = text;
        m_EntryButtonText?.SetText(text);
    }

    protected void SetTextColor(SKColor color, SKColor outline)
    {
        m_Colors = (color, outline);
        m_TxtEntrance.Style = m_TxtEntrance.Style with { Color = color, Outline = outline };
        m_EntryButtonText?.SetTextColor(color, outline);
    }

    protected void SetIconGray(bool isGray) => m_ImgIcon.IsGray = isGray;

    protected void LoadRedDot(params string[] paths) =>
        WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(RedDotParent, paths));
}
