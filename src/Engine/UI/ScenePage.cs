using System.Numerics;

namespace Vantry.Engine;

/// <summary>What is along the lower edge of a place. The place's buttons and lists are on it.</summary>
public enum SheetStyle : byte
{
    /// <summary>A sheet in its frame.</summary>
    Paper,

    /// <summary>A counter under an awning.</summary>
    Awning,

    /// <summary>A bare wooden counter.</summary>
    Wood,

    /// <summary>Nothing except the content itself.</summary>
    None,
}

/// <summary>
/// A form that shows a place: scenery across the whole screen with the main thing in it, the title on a sign that hangs from above, and a sheet or
/// counter along the lower edge.
/// </summary>
public sealed class ScenePage : UINode, IFitted
{
    private const float c_SceneryOverlap = 70;
    private const float c_Margin = 30;
    private const float c_ActionHeight = 90;
    private const float c_SignTop = -22;
    private const float c_HeaderHeight = 96;
    private const float c_SpareHeight = 16;
    private const float c_RiseTime = 0.2f;

    // The largest distance by which the sheet slides in.
    private const float c_MaxRiseDistance = 220;

    // The height from which the sign slides in.
    private const float c_SignStart = 90;

    private readonly string m_Title;
    private readonly float m_Top;
    private readonly float m_MaxHeight;
    private readonly Backdrop? m_Scenery;
    private readonly Ground? m_SheetGround;
    private readonly UINode m_Behind;
    private readonly Vector2 m_BehindAt;
    private readonly Vector2 m_BehindSize;
    private float m_MinHeight;
    private float m_FittedHeight;
    private float m_TargetHeight;
    private float m_SheetOffset;
    private float m_Height;
    private Tween? m_HeightTween;
    private UINode? m_Content;
    private UINode? m_Actions;

    /// <param name="title">If it is empty, there is neither a sign nor a close button.</param>
    /// <param name="height">The height of the sheet, or 0 for none.</param>
    public ScenePage(string title, Scenery scenery, float height = 0, SheetStyle front = SheetStyle.Paper, SKColor color = default)
        : this(title, new Backdrop(scenery).Stretched(0, MathF.Max(0, height - c_SceneryOverlap)), height, front, color) =>
        m_Scenery = GetInChildren<Backdrop>();

    /// <param name="color">The colour of the awning.</param>
    public ScenePage(string title, UINode behind, float height = 0, SheetStyle front = SheetStyle.Paper, SKColor color = default)
        : base("Place")
    {
        m_Title = title;
        m_Top = front == SheetStyle.Awning ? 54 : 30;
        m_MaxHeight = height;
        m_Height = height;
        IsPressTarget = true;
        Stretch();
        m_Behind = Add(behind);
        m_BehindAt = behind.AnchoredPosition;
        m_BehindSize = behind.SizeDelta;
        Scene = Add(Ui.Box(Screen.DesignSize.X, Screen.DesignSize.Y).Named("Stage").AtAnchor(0.5f, 0));
        Sheet = Add(Ui.Box(Screen.DesignSize.X, height).Named("Sheet").AtAnchor(0.5f, 0));
        if (height > 0 && front != SheetStyle.None)
        {
            m_SheetGround = Sheet.Add(new Ground(front, color == default ? Theme.Title : color).Stretched());
        }

        Overlay = Add(Ui.Box(Screen.DesignSize.X, Screen.DesignSize.Y).Named("Float").AtAnchor(0.5f, 0));
        Sign = Add(new Sign(title).AtAnchor(0.5f, 1, 0, c_SignTop));
        CloseButton = Add(new CloseButton().AtAnchor(1, 1, -18, -26));
        Sign.ActiveSelf = CloseButton.ActiveSelf = title != "";
    }

    /// <summary>The things in the place, behind the sheet's edge. On a taller screen they stay just above the sheet.</summary>
    public UINode Scene { get; }

    public UINode Sheet { get; }

    /// <summary>Everything in front of stage and sheet, such as bookmarks, speech bubbles and numbers.</summary>
    public UINode Overlay { get; }

    public Sign Sign { get; }
    public CloseButton CloseButton { get; }

    /// <summary>Called when the close button is clicked.</summary>
    public Action Close
    {
        init => CloseButton.Clicked += value;
    }

    /// <summary>
    /// The smallest height of the sheet. If it is set, the sheet is only as high as its content, and the constructor's height is the largest. It only grows
    /// while it is open, and a sheet with tabs always has the largest height, so that nothing moves away under the finger. The stage is enlarged to fill
    /// the rest, so buttons at the sides belong to <see cref="Overlay"/>.
    /// </summary>
    public float MinHeight
    {
        init => m_MinHeight = value;
    }

    /// <summary>The largest factor by which the stage is enlarged. 1 is for stages that already fill the width.</summary>
    public float MaxZoom { private get; init; } = 1.4f;

    /// <summary>The level that is shown beside the title.</summary>
    public int Level
    {
        init => Sign.SetTitle(m_Title, value);
    }

    /// <summary>Whether the buttons at the foot of the sheet are shown. Otherwise the content takes their space.</summary>
    public bool ShowsButtons
    {
        set
        {
            m_Actions?.ActiveSelf = value;
            PlaceContent();
        }
    }

    private bool HasInnerTabs => m_Content!.GetInChildren<SheetTab>() != null || m_Content!.GetInChildren<Tab>() != null;

    // The space that the content leaves free at the foot of the sheet.
    private float BottomMargin => m_Actions is not { ActiveSelf: true } ? c_Margin : c_Margin + c_ActionHeight + 14;

    /// <summary>Adds tabs at the sheet's upper edge.</summary>
    public LinearBox AddTabs(int chosen, Action<int> changed, params ReadOnlySpan<(string Picture, string Text)> tabs) =>
        Overlay.Add(Ui.SheetTabs(chosen, changed, tabs).AtAnchor(0, 0, 56, m_MaxHeight - 6));

    /// <summary>Adds the content of the sheet, above its buttons.</summary>
    public T SetContent<T>(T content)
        where T : UINode
    {
        m_Content = Sheet.Add(content);
        if (content is LinearBox column)
        {
            column.MainAlign = Align.Center;
        }

        if (m_MinHeight > 0)
        {
            ScrollView.SizeAllToContent(content);
        }

        PlaceContent();
        return content;
    }

    /// <summary>Adds the main button, which is large, at the foot of the sheet. Other buttons are smaller and to the left of it.</summary>
    public T SetButtons<T>(T main, params ReadOnlySpan<UINode> others)
        where T : UINode
    {
        var row = new LinearBox(true)
        {
            Name = "Actions",
            Gap = 18,
            MainAlign = Align.Center,
        }.With(others);
        m_Actions = Sheet.Add(row.Sized(Screen.DesignSize.X - c_Margin * 2, c_ActionHeight).AtAnchor(0.5f, 0, 0, c_Margin));
        PlaceContent();
        return row.Add(others.Length == 0 ? main.Sized(420, c_ActionHeight) : main.Sized(0, c_ActionHeight).Flexible());
    }

    /// <summary>The place takes all taps, also those at the sides of a wide window.</summary>
    protected internal override bool HitTest(Vector2 local) => true;

    void IFitted.FitHeight()
    {
        if (m_MinHeight <= 0 || m_Content == null)
        {
            return;
        }

        bool hasInnerTabs = HasInnerTabs;
        if (m_Content is LinearBox column)
        {
            column.MainAlign = hasInnerTabs ? Align.Start : Align.Center;
        }

        if (hasInnerTabs || Overlay.GetInChildren<SheetTab>() != null)
        {
            m_FittedHeight = m_MaxHeight;
        }
        else
        {
            float contentHeight = MathF.Ceiling(m_Content.Measure(Screen.DesignSize.X - c_Margin * 2).Y);
            float height = contentHeight + BottomMargin + m_Top + c_SpareHeight;
            m_FittedHeight = Math.Clamp(height, MathF.Max(m_MinHeight, m_FittedHeight), m_MaxHeight);
        }

        AnimateHeight(m_FittedHeight);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        m_FittedHeight = m_TargetHeight = 0;
        m_HeightTween = null;
        SlideIn(-MathF.Min(m_Height, c_MaxRiseDistance), 0, SetSheetOffset);
        SlideIn(c_SignStart, c_SignTop, SetSignOffset);
    }

    private void SlideIn(float from, float to, Action<float> move)
    {
        move(from);
        Scope.Tween(from, to, c_RiseTime, move).SetEase(Eases.OutBack);
    }

    private void SetSignOffset(float y) => Sign.AnchoredPosition = Sign.AnchoredPosition with { Y = y };

    // Nodes in front of the sheet move with its upper edge.
    private void SetSheetOffset(float y)
    {
        m_SheetOffset = y;
        Sheet.AnchoredPosition = new Vector2(0, y);
        Overlay.AnchoredPosition = new Vector2(0, y + m_Height - m_MaxHeight);
    }

    // While the sheet slides in, a new height is set at once.
    private void AnimateHeight(float height)
    {
        if (height == m_TargetHeight)
        {
            return;
        }

        m_TargetHeight = height;
        m_HeightTween?.End();
        if (m_SheetOffset == 0)
        {
            m_HeightTween = Scope.Tween(m_Height, height, c_RiseTime, SetHeight).SetEase(Eases.OutCubic);
        }
        else
        {
            SetHeight(height);
        }
    }

    private void SetHeight(float height)
    {
        if (height == m_Height)
        {
            return;
        }

        m_Height = height;
        Sheet.SizeDelta = Sheet.SizeDelta with { Y = height };
        SetSheetOffset(m_SheetOffset);
        float availableHeight = Screen.DesignSize.Y - c_HeaderHeight;
        float zoom = Math.Clamp((availableHeight - height) / (availableHeight - m_MaxHeight), 1, MaxZoom);
        Scene.LocalScale = new Vector3(zoom, zoom, 1);
        Scene.AnchoredPosition = new Vector2(0, height - m_MaxHeight * zoom);
        // Both are painted only once, at their largest size. What isn't needed of them is outside the screen.
        m_SheetGround?.Stretched(0, height - m_MaxHeight);
        m_Scenery?.Stretched(0, height - c_SceneryOverlap, 0, m_MinHeight - height);
        if (m_Scenery == null && m_BehindSize.Y < 0)
        {
            // The background ends behind the sheet's edge, so it is extended when the sheet is lower.
            m_Behind.SizeDelta = m_BehindSize + new Vector2(0, m_MaxHeight - height);
            m_Behind.AnchoredPosition = m_BehindAt - new Vector2(0, (m_MaxHeight - height) * (1 - m_Behind.Pivot.Y));
        }
    }

    private void PlaceContent() => m_Content?.Stretched(c_Margin, BottomMargin, c_Margin, m_Top);

    /// <summary>The sheet or counter. A sheet is in the middle of a wide window, while a counter reaches to its sides.</summary>
    public sealed class Ground(SheetStyle front, SKColor color) : UINode("Ground")
    {
        protected override void OnDraw(SKCanvas canvas, float alpha)
        {
            var rect = Rect;
            if (front == SheetStyle.Paper)
            {
                rect.Inflate(3, 0);
                PaintCache.Draw(canvas, rect, new PaintCache.Key("Sheet", rect.Width, rect.Height), 40, PageSurfaces.Sheet, alpha);
                return;
            }

            rect = Screen.WidenToWindow(rect);
            PaintCache.Draw(
                canvas,
                rect,
                new PaintCache.Key("Counter", rect.Width, rect.Height, color, front == SheetStyle.Wood ? 1 : 0),
                36,
                PageSurfaces.Counter,
                alpha
            );
        }
    }
}

/// <summary>A title on a ribbon that hangs on two strings, with a level if there is one.</summary>
public sealed class Sign : UINode
{
    private readonly Text m_Title;
    private readonly LevelStar m_Level;

    public Sign(string title, int level = 0)
        : base("Sign")
    {
        Add(new Surface("Sign", PageSurfaces.Sign, 50) { Color = Theme.Title }.Stretched());
        m_Title = Add(
            new Text
            {
                Style = new TextStyle(Theme.BannerSize, SKColors.White) { Outline = Theme.Title.Darken(0.55f), Align = 0.5f },
            }.Named("TxtTitle")
        );
        m_Level = Add(new LevelStar("", 68, Theme.Buy).AtAnchor(0, 0.5f, 22, 2));
        SetTitle(title, level);
    }

    /// <summary>A level of 0 isn't shown.</summary>
    public void SetTitle(string title, int level = 0)
    {
        m_Title.Value = title;
        m_Level.Level = $"{level}";
        m_Level.ActiveSelf = level > 0;
        this.Sized(Math.Clamp(m_Title.PreferredSize.X + (level > 0 ? 186 : 150), 300, 520), 64);
        m_Title.Stretched(level > 0 ? 94 : 60, 8, 60);
    }
}

/// <summary>A level on a star with many points.</summary>
public sealed class LevelStar : UINode
{
    private readonly Text m_Level;

    public LevelStar(string level, float size, SKColor color = default)
        : base("LevelStar", size, size)
    {
        color = color == default ? Theme.Title : color;
        Add(new Surface("LevelStar", PageSurfaces.LevelStar, 12) { Color = color }.Stretched());
        m_Level = Add(
            new Text(level)
            {
                Style = new TextStyle(size * 0.46f, SKColors.White) { Outline = color.Darken(0.55f), Align = 0.5f },
            }.Stretched(4, 4, 4)
        );
    }

    public string Level
    {
        get => m_Level.Value;
        set => m_Level.Value = value;
    }
}
