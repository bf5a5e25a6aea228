namespace Vantry.Game;

/// <summary>A list of entrances at a side of the map. A long one scrolls, with marks that lead to red dots out of sight. The button at its end folds it.</summary>
public sealed class SideList : UINode
{
    private const float c_Width = 116;
    private const float c_BottomPadding = 14;
    private const float c_FoldedLength = 5;
    private const float c_FoldSeconds = 0.4f;
    private const float c_MarkSize = 28;

    // An entrance that is more transparent hides its red dot, too.
    private const float c_SeenAlpha = 0.4f;

    // A finger is larger than the mark, and means none of the entrances around it.
    private const float c_MarkTouchHeight = 36;
    private readonly bool m_IsLeft;
    private readonly float m_MaxLength;
    private readonly ScrollView m_View;
    private readonly UINode m_UpRedDot;
    private readonly UINode m_DownRedDot;
    private readonly Button m_BtnPackUp;
    private readonly Button m_BtnLayDown;
    private Owned? m_FoldTween;
    private float m_Length;

    public SideList(bool isLeft, float maxLength, float top)
        : base(isLeft ? "LeftList" : "RightList")
    {
        m_IsLeft = isLeft;
        m_MaxLength = maxLength;
        m_Length = maxLength;
        this.Sized(c_Width, 0).AtAnchor(isLeft ? 0 : 1, 1, isLeft ? 4 : -4, top);
        m_View = Add(new ScrollView { ShowsBar = false }.Stretched());
        // A name with two lines extends below its button.
        Group.Gap = 4;
        Group.Padding = new Padding(0, 0, 0, c_BottomPadding);
        m_UpRedDot = Add(Mark("UpRedDot", 1, () => ScrollTo(Group.Children.OfType<EntryButton>().LastOrDefault(IsRedDotAbove))));
        m_DownRedDot = Add(Mark("DownRedDot", 0, () => ScrollTo(Group.Children.OfType<EntryButton>().FirstOrDefault(IsRedDotBelow))));
        m_BtnPackUp = Add(Arrow("BtnPackUp", "HUD/packUp", PackUp));
        m_BtnLayDown = Add(Arrow("BtnLayDown", "HUD/layDown", LayDown).Hidden());
    }

    /// <summary>The parent of the entrances.</summary>
    public LinearBox Group => (LinearBox)m_View.Content;

    private bool IsExpanded => m_BtnPackUp.ActiveSelf;

    private bool IsFolded
    {
        get => m_IsLeft ? SettingManager.IsLeftListFolded : SettingManager.IsRightListFolded;
        set
        {
            if (m_IsLeft)
            {
                SettingManager.IsLeftListFolded = value;
            }
            else
            {
                SettingManager.IsRightListFolded = value;
            }
        }
    }

    /// <summary>Updates the length of the list and the marks.</summary>
    public void Refresh()
    {
        float content = Group.Measure(c_Width).Y;
        var size = new Vector2(c_Width, MathF.Min(content <= m_MaxLength ? content : WholeLength(), m_Length));
        if (SizeDelta != size)
        {
            SizeDelta = size;
        }

        // An empty list needs no button.
        Alpha = content > c_BottomPadding ? 1 : 0;
        FadeEdges();
        CheckRedDots();
    }

    /// <summary>Folds the list at once if the player has left it folded, maybe on another map.</summary>
    public void Restore()
    {
        m_FoldTween?.End();
        m_Length = IsFolded ? c_FoldedLength : m_MaxLength;
        SetExpanded(!IsFolded);
    }

    /// <summary>Unfolds the list and scrolls to an entrance, because a guide points at it.</summary>
    public void Reveal(EntryButton entry)
    {
        if (!m_BtnPackUp.IsEnabled)
        {
            m_FoldTween?.End();
            m_Length = m_MaxLength;
            SetExpanded(true);
        }

        Refresh();
        float top = TopOf(entry);
        if (top < m_View.Offset || top + entry.Preferred.Y > m_View.Offset + m_View.Height + 1)
        {
            m_View.Offset = MathF.Min(top, m_View.MaxOffset);
        }
    }

    private void ScrollTo(EntryButton? entry)
    {
        if (entry != null)
        {
            // The mark above may still be there.
            m_View.ScrollTo(TopOf(entry) - c_MarkSize);
        }
    }

    private float TopOf(EntryButton entry)
    {
        float top = 0;
        for (int i = 0; i < entry.SiblingIndex; i++)
        {
            top += LengthOf(i);
        }

        return top;
    }

    // A list that is too long ends between two entrances, with room for the mark. Called in every frame, so it must not allocate memory.
    private float WholeLength()
    {
        float length = c_MarkSize;
        for (int i = 0; i < Group.ChildCount && length + LengthOf(i) <= m_MaxLength; i++)
        {
            length += LengthOf(i);
        }

        return length;
    }

    private float LengthOf(int i) => Group.Children[i] is UINode { ActiveSelf: true } entry ? entry.Preferred.Y + Group.Gap : 0;

    // Fades entrances that are partly cut off, so that hardly anything is seen of a narrow rest. Called in every frame, so it must not allocate memory.
    private void FadeEdges()
    {
        float top = -m_View.Offset;
        for (int i = 0; i < Group.ChildCount; i++)
        {
            if (Group.Children[i] is UINode { ActiveSelf: true } entry)
            {
                float height = entry.Preferred.Y;
                float hidden = MathF.Max(-top, top + height - m_View.Height);
                float seen = Math.Clamp(1 - hidden / height, 0, 1);
                entry.Alpha = seen * seen;
                top += height + Group.Gap;
            }
        }
    }

    private void PackUp()
    {
        m_BtnPackUp.IsEnabled = false;
        IsFolded = true;
        AnimateLength(c_FoldedLength, isExpanded: false);
    }

    private void LayDown()
    {
        m_BtnLayDown.IsEnabled = false;
        IsFolded = false;
        AnimateLength(m_MaxLength, isExpanded: true);
    }

    private void AnimateLength(float length, bool isExpanded)
    {
        m_FoldTween = Scope.Tween(SizeDelta.Y, length, c_FoldSeconds, value => m_Length = value).OnComplete(() => SetExpanded(isExpanded));
    }

    private void SetExpanded(bool isExpanded)
    {
        m_BtnPackUp.ActiveSelf = isExpanded;
        m_BtnLayDown.ActiveSelf = !isExpanded;
        m_BtnPackUp.IsEnabled = isExpanded;
        m_BtnLayDown.IsEnabled = !isExpanded;
    }

    private void CheckRedDots()
    {
        bool isUp = false;
        bool isDown = false;
        if (IsExpanded && m_FoldTween is not { IsAlive: true })
        {
            for (int i = 0; i < Group.ChildCount; i++)
            {
                if (Group.Children[i] is EntryButton entry)
                {
                    isUp |= IsRedDotAbove(entry);
                    isDown |= IsRedDotBelow(entry);
                }
            }
        }

        m_UpRedDot.ActiveSelf = isUp;
        m_DownRedDot.ActiveSelf = isDown;
    }

    // New entrances get their places later, so that their dots may seem to be above the first one.
    private bool IsRedDotAbove(EntryButton entry) => m_View.Offset > 0 && entry.HasRedDot && entry.RedDotHeight > m_UpRedDot.Position.Y;

    private bool IsRedDotBelow(EntryButton entry) =>
        entry.HasRedDot && !IsRedDotAbove(entry) && (entry.RedDotHeight < m_DownRedDot.Position.Y || entry.Alpha < c_SeenAlpha);

    /// <param name="edge">The edge of the list at which the mark is: 1 for the upper one.</param>
    private static Button Mark(string name, int edge, Action clicked) =>
        new Button(name)
            .OnClicked(clicked)
            .Sized(c_Width, c_MarkTouchHeight)
            .AtAnchor(0.5f, edge)
            .With(
                new Surface("Mark", PaintMark, 2) { Variant = 1 - edge }
                    .Sized(c_MarkSize, c_MarkSize)
                    .AtAnchor(0.5f, edge)
            )
            .Hidden();

    // A red dot with an arrow.
    private static void PaintMark(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.Translate(rect.MidX, rect.MidY);
        canvas.Scale(1, key.Variant == 0 ? 1 : -1);
        canvas.DrawCircle(0, 0, 13, Pen.Fill(SKColors.White));
        canvas.DrawCircle(0, 0, 10.4f, Pen.Fill(Theme.Alarm));
        canvas.DrawLine(-4.5f, 2.2f, 0, -2.8f, Pen.Line(SKColors.White, 3.2f));
        canvas.DrawLine(4.5f, 2.2f, 0, -2.8f, Pen.Line(SKColors.White, 3.2f));
    }

    private static Button Arrow(string name, string picture, Action clicked)
    {
        var button = new Button(name).OnClicked(clicked).Sized(64, 44).AtAnchor(0.5f, 0).With(Ui.Picture(picture, 30).AtAnchor(0.5f, 0.5f));
        button.Pivot = new Vector2(0.5f, 1);
        return button;
    }
}
