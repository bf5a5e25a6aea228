/*
 * Base of the entrance buttons: it builds picture, name and red dot holder, and sorts itself among
 * its siblings. A derived OnOpen calls Show to place and fill the button, then SetGray and
 * LoadRedDot as needed; presses arrive in its OnClick.
 */
namespace Vantry.Game;

/// <summary>A picture with its name that leads somewhere. Buttons of one list stand by their order.</summary>
public abstract class EntryButton : UISubViewLogic
{
    private readonly Button m_Button;
    private readonly Image m_ImgIcon;

    protected EntryButton()
    {
        SizeDelta = Preferred = new Vector2(96, 100);
        m_Button = Add(new Button("BtnEntrance").Over());
        m_ImgIcon = m_Button.Add(new Image { PreserveAspect = true }.Sized(68, 68).At(0.5f, 1, 0, -2));
        TxtEntrance = m_Button.Add(new Text { Style = Ui.StyleOf(Role.Label) with { Align = 0.5f } }.Sized(110, 32).At(0.5f, 0));
        RedDotParent = m_Button.Add(new UINode("RedDot", 26, 26).At(1, 1, -10, -4));
        m_Button.Clicked += OnClick;
    }

    public int Order { get; private set; }

    /// <summary>
    /// Looks at the first child only, which is the view that LoadRedDot opens; without one it is
    /// false.
    /// </summary>
    public bool HasRedDot => RedDotParent.Children is [CommonRedDotUI { IsShown: true }, ..];

    /// <summary>Where its red dot is on the screen.</summary>
    public float RedDotHeight => RedDotParent.Position.Y;

    protected Text TxtEntrance { get; }
    protected UINode RedDotParent { get; }

    protected abstract void OnClick();

    protected void Show(UINode parent, int order, string icon, string name)
    {
        Order = order;
        PlaceIn(parent);
        // Finds the first sibling with a greater order and takes its place. Beside 1, 3 and 5, a
        // new 3 goes before the 5, so equal orders keep the order of opening. With none greater,
        // it stays where PlaceIn put it.
        var next = parent.Children.OfType<EntryButton>().FirstOrDefault(button => button != this && button.Order > order);
        if (next != null)
        {
            SiblingIndex = next.SiblingIndex;
        }
        m_ImgIcon.Sprite = Sprites.Get(icon);
        TxtEntrance.Value = name;
    }

    protected void SetGray(bool isGray)
    {
        m_ImgIcon.IsGray = isGray;
        TxtEntrance.Color = isGray ? Theme.Paper.Dark(0.2f) : SKColors.White;
    }

    protected void LoadRedDot(params string[] paths) => WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(RedDotParent, paths));
}
