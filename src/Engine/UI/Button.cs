using System.Numerics;

namespace Vantry.Engine;

/// <summary>A node that can be pressed. Its children give it its look, which may be a picture or a whole card.</summary>
public class Button : UINode
{
    public Button(string name = "Button")
        : base(name) => IsPressTarget = true;

    /// <summary>Raised at each click on any button, before the button's own action.</summary>
    public static event Action<Button>? AnyClicked;

    public event Action? Clicked;

    /// <summary>A disabled button still takes presses, but does nothing.</summary>
    public bool IsEnabled { get; set; } = true;

    /// <summary>Whether a double click counts as one click.</summary>
    public bool IgnoresDoubleClick { get; set; }

    /// <summary>The sound of a click, or 0 for none.</summary>
    public int Sound { get; set; } = 10000;

    public bool IsPressed { get; private set; }

    /// <summary>A button without an action leaves the click to the card on which it lies.</summary>
    protected internal override bool HandlesClick => Clicked != null;

    public Button OnClicked(Action action)
    {
        Clicked += action;
        return this;
    }

    /// <summary>Shows the button as pressed or released.</summary>
    public void SetPressed(bool isHeld)
    {
        if (IsPressed != isHeld)
        {
            IsPressed = isHeld;
            ShowPressed(isHeld);
        }
    }

    protected internal override void OnPress(PointerEvent e)
    {
        if (!IsEnabled)
        {
            return;
        }

        SetPressed(true);
    }

    protected internal override void OnRelease(PointerEvent e)
    {
        SetPressed(false);
    }

    protected internal override void OnClick(PointerEvent e)
    {
        if (IsEnabled)
        {
            AnyClicked?.Invoke(this);
            Clicked?.Invoke();
        }
    }

    /// <summary>By default the whole button shrinks a little while it is pressed. If it lies invisibly over a picture, that lights up.</summary>
    protected virtual void ShowPressed(bool isPressed)
    {
        if (!isPressed || PressLight.IsNeededFor(this))
        {
            ShowPressLight(isPressed);
        }

        Motions.EndAll(this);
        this.ScaleTo(isPressed ? 0.94f : 1, isPressed ? 0.08f : 0.15f).SetEase(isPressed ? Eases.OutQuad : Eases.OutBack).RunInRealTime();
    }

    protected override void OnDisable()
    {
        IsPressed = false;
        ShowPressLight(false);
        Motions.EndAll(this);
        LocalScale = Vector3.One;
    }
}

/// <summary>A coloured button with a text, a picture or both. Its colour tells what it does.</summary>
public sealed class TextButton : Button
{
    // The pictures of all coins and tickets.
    private const string c_Coins = "Item/Currency/";

    // The outline is drawn around the rectangle.
    private const float c_Margin = 5;

    // A dark red that is readable on all buttons with prices.
    private static readonly SKColor s_TooDearColor = Theme.Alarm.Darken(0.6f);

    private readonly Text m_Text;
    private readonly Image m_Icon = new() { IgnoresLayout = true };
    private SKColor m_Color;
    private bool m_IsShownTooDear;
    private bool m_IsPlaced;

    public TextButton(string text, SKColor color, Sprite? icon = null)
    {
        Preferred = SizeDelta = new Vector2(190, 68);
        m_Text = Add(new Text(text));
        m_Text.Stretch();
        m_Icon.Sprite = icon;
        Add(m_Icon);
        Color = color;
    }

    public SKColor Color
    {
        get => m_Color;
        set
        {
            m_Color = value;
            Restyle();
        }
    }

    public string Label
    {
        get => m_Text.Value;
        set
        {
            m_Text.Value = value;
            m_IsPlaced = false;
        }
    }

    /// <summary>
    /// Whether the player lacks what a click costs; null if that doesn't matter. Then the label is dark red. Each frame asks again, since purses change at any
    /// time.
    /// </summary>
    public Func<bool>? IsTooDear { get; set; }

    public Sprite? Icon
    {
        get => m_Icon.Sprite;
        set
        {
            m_Icon.Sprite = value;
            m_IsPlaced = false;
        }
    }

    /// <summary>
    /// Whether a click costs something, if the button's picture doesn't show it: some prices are in words, and some coins are what the player gets. Null
    /// if the picture decides.
    /// </summary>
    public bool? IsPriced { get; set; }

    /// <summary>What the price is for, if the button doesn't always sell the same.</summary>
    public string Offer { get; set; } = "";

    /// <summary>Whether a hasty tap is held back only once, because a click leads elsewhere, or asks something.</summary>
    public bool LeadsAway { get; set; }

    /// <summary>All buttons that are part of the running scene.</summary>
    internal static List<TextButton> Shown { get; } = [];

    /// <summary>Whether a click buys something or gives something away.</summary>
    internal bool HasPrice => IsPriced ?? Icon?.Name.StartsWith(c_Coins, StringComparison.Ordinal) == true;

    /// <summary>Whether hasty clicks have to be kept from the button now. A grey one only says what is missing.</summary>
    internal bool IsGuarded => (HasPrice || LeadsAway) && IsEnabled && m_Color != Theme.Off;

    /// <summary>Set by <see cref="PriceGuard"/> as soon as the player can see what a click costs.</summary>
    internal PriceTag? PriceTag { get; set; }

    /// <summary>How much of the button has its colour, from 0 to 1. At 1 it takes any click, see <see cref="PriceGuard"/>.</summary>
    internal float ColorProgress { get; set; } = 1;

    protected override void OnEnable()
    {
        base.OnEnable();
        Shown.Add(this);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Shown.Remove(this);
        Framework.Find<Pointers>()?.PriceGuard.OnHidden(this);
        PriceTag = null;
    }

    protected override void OnMoved()
    {
        base.OnMoved();
        m_IsPlaced = false;
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        if (m_IsShownTooDear != (IsTooDear?.Invoke() == true))
        {
            m_IsShownTooDear = !m_IsShownTooDear;
            Restyle();
        }

        if (!m_IsPlaced)
        {
            m_IsPlaced = true;
            PlaceContent();
        }

        var rect = Rect;
        DrawFace(canvas, rect, IsEnabled && ColorProgress >= 1 ? m_Color : Theme.Off, alpha);
        if (ColorProgress < 1)
        {
            canvas.Save();
            canvas.ClipRect(
                SKRect.Create(rect.Left - c_Margin, rect.Top - c_Margin, rect.Width * ColorProgress + c_Margin, rect.Height + c_Margin * 2)
            );
            DrawFace(canvas, rect, m_Color, alpha);
            canvas.Restore();
        }
    }

    private void DrawFace(SKCanvas canvas, SKRect rect, SKColor color, float alpha) =>
        PaintCache.Draw(
            canvas,
            rect,
            new PaintCache.Key("Button", rect.Width, rect.Height, color, IsPressed ? 1 : 0),
            c_Margin,
            Surfaces.Button,
            alpha
        );

    protected override void ShowPressed(bool isPressed) => PlaceContent();

    private void Restyle()
    {
        m_Text.Style = m_IsShownTooDear
            ? new TextStyle(30, s_TooDearColor) { Align = 0.5f }
            : new TextStyle(30, SKColors.White) { Outline = m_Color.Darken(0.58f), Align = 0.5f };
        m_IsPlaced = false;
    }

    private void PlaceContent()
    {
        float height = Height;
        float lip = Surfaces.LipOf(height);
        float sink = IsPressed ? lip - 1 : 0;
        float size = MathF.Min(height * 0.46f, 32);
        m_Text.FontSize = size;
        float iconSize = m_Icon.Sprite == null ? 0 : size * 1.35f;
        m_Icon.ActiveSelf = iconSize > 0;
        float textWidth = m_Text.Value == "" ? 0 : MathF.Min(m_Text.PreferredSize.X, Width - 24 - iconSize);
        float gap = textWidth > 0 && iconSize > 0 ? size * 0.25f : 0;
        float start = (Width - textWidth - gap - iconSize) / 2;
        m_Icon.PlaceInParent(start, (height - lip - iconSize) / 2 + sink, iconSize, iconSize);
        m_Text.PlaceInParent(iconSize > 0 ? start + iconSize + gap : 12, sink, iconSize > 0 ? textWidth + 2 : Width - 24, height - lip);
    }
}
