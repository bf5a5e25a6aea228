namespace Vantry.Game;

/// <summary>
/// Entrances at a side of the map. A long list scrolls, or turns over by the dots below it, and marks where red dots are out of sight;
/// the button at its end packs it up.
/// </summary>
public sealed class SideList : UINode
{
    private const float c_Width = 116, c_Foot = 14, c_PackedUp = 5, c_FoldTime = 0.4f, c_Almost = 60, c_More = 24, c_Fade = 24;
    private readonly float m_Longest;
    private readonly ScrollView m_View;
    private readonly UINode m_UpRedDot, m_DownRedDot;
    private readonly Button m_BtnPackUp, m_BtnLayDown, m_BtnMore;
    private Owned? m_Fold;
    private float m_Length, m_Open;

    public SideList(bool isLeft, float longest, float top) : base(isLeft ? "LeftList" : "RightList")
    {
        m_Length = m_Longest = longest;
        this.Sized(c_Width, 0).At(isLeft ? 0 : 1, 1, isLeft ? 0 : -4, top);
        m_View = Add(new ScrollView { ShowsBar = false }.Sized(c_Width, 0).At(0.5f, 1));
        // A name of two lines reaches below its button.
        (Group.Gap, Group.Padding) = (6, new Padding(0, 0, 0, c_Foot));
        m_UpRedDot = Add(new RedDot().Named("UpRedDot").Sized(18, 18).At(0.5f, 1).Hidden());
        m_DownRedDot = Add(new RedDot().Named("DownRedDot").Sized(18, 18).At(0.5f, 0, 36).Hidden());
        m_BtnMore = Add(new Button("BtnMore").OnClicked(TurnOver).Sized(90, 40).At(0.5f, 0, 0, -8).With(
            new Surface("Dots", PaintDots, 2).Sized(48, 12).At(0.5f, 0.5f)).Hidden());
        m_BtnPackUp = Add(Arrow("BtnPackUp", "HUD/packUp", PackUp));
        m_BtnLayDown = Add(Arrow("BtnLayDown", "HUD/layDown", LayDown).Hidden());
    }

    /// <summary>What the entrances stand in.</summary>
    public LinearBox Group => (LinearBox)m_View.Content;

    private bool IsExpanded => m_BtnPackUp.ActiveSelf;

    /// <summary>Follows what is in the list, and where it is scrolled to.</summary>
    public void Refresh()
    {
        float content = Group.Measure(c_Width).Y;
        bool isLong = content > m_Longest + c_Almost, isFolding = m_Fold is { IsAlive: true };
        m_Open = isLong ? LengthOfWhole(m_Longest) : content;
        m_Length = IsExpanded && !isFolding ? m_Open : m_Length;
        m_BtnMore.ActiveSelf = isLong && IsExpanded;
        var size = new Vector2(c_Width, MathF.Min(m_Open, m_Length));
        var whole = size + new Vector2(0, m_BtnMore.ActiveSelf ? c_More : 0);
        if (SizeDelta != whole)
        {
            (SizeDelta, m_View.SizeDelta) = (whole, size);
        }
        ShowWhole(isFolding);
        // Nothing needs no button.
        Alpha = content > c_Foot ? 1 : 0;
        CheckRedDots();
    }

    /// <summary>Lays the list open without a motion.</summary>
    public void ExpandAtOnce()
    {
        if (!m_BtnPackUp.IsEnabled)
        {
            m_Fold?.End();
            m_Length = m_Open;
            SetExpanded(true);
        }
    }

    public void ScrollToEnd() => m_View.NormalizedPosition = 1;

    // Without garbage: it is measured in every frame.
    private float LengthOfWhole(float room)
    {
        float length = 0;
        for (int i = 0; i < Group.ChildCount; i++)
        {
            float next = length + (Group.Children[i] is UINode { ActiveSelf: true } entry ? entry.Preferred.Y + Group.Gap : 0);
            if (next > room)
            {
                break;
            }
            length = next;
        }
        return length;
    }

    // None is cut off at an edge: it fades away there.
    private void ShowWhole(bool isFolding)
    {
        float top = -m_View.Offset;
        for (int i = 0; i < Group.ChildCount; i++)
        {
            if (Group.Children[i] is UINode { ActiveSelf: true } entry)
            {
                float end = top + entry.Preferred.Y;
                entry.Alpha = isFolding ? 1 : Math.Clamp(1 - MathF.Max(-top, end - m_View.Height) / c_Fade, 0, 1);
                top = end + Group.Gap;
            }
        }
    }

    // The first that isn't there yet comes to the top, and behind the last one the first again.
    private void TurnOver() =>
        m_View.ScrollTo(m_View.Offset < m_View.MaxOffset - 1 ? LengthOfWhole(m_View.Offset + m_View.Height + 1) : 0);

    private void PackUp()
    {
        m_BtnPackUp.IsEnabled = false;
        Fold(c_PackedUp, false);
    }

    private void LayDown()
    {
        m_BtnLayDown.IsEnabled = false;
        Fold(m_Open, true);
    }

    private void Fold(float length, bool isExpanded)
    {
        m_Fold = Scope.Tween(m_Length, length, c_FoldTime, value => m_Length = value).OnComplete(() => SetExpanded(isExpanded));
    }

    private void SetExpanded(bool isExpanded)
    {
        (m_BtnPackUp.ActiveSelf, m_BtnLayDown.ActiveSelf) = (isExpanded, !isExpanded);
        (m_BtnPackUp.IsEnabled, m_BtnLayDown.IsEnabled) = (isExpanded, !isExpanded);
    }

    private void CheckRedDots()
    {
        bool isUp = false, isDown = false;
        if (IsExpanded && m_Fold is not { IsAlive: true })
        {
            for (int i = 0; i < Group.ChildCount; i++)
            {
                if (Group.Children[i] is EntryButton { HasRedDot: true } entry)
                {
                    bool isAbove = entry.RedDotHeight > m_UpRedDot.Position.Y;
                    isUp |= isAbove;
                    isDown |= !isAbove && entry.RedDotHeight < m_DownRedDot.Position.Y;
                }
            }
        }
        (m_UpRedDot.ActiveSelf, m_DownRedDot.ActiveSelf) = (isUp, isDown);
    }

    private static void PaintDots(SKCanvas canvas, SKRect rect, Baked.Key key)
    {
        for (int i = -1; i <= 1; i++)
        {
            canvas.DrawCircle(rect.MidX + i * 18, rect.MidY, 6, Pen.Fill(Theme.Ink));
            canvas.DrawCircle(rect.MidX + i * 18, rect.MidY, 4, Pen.Fill(SKColors.White));
        }
    }

    private static Button Arrow(string name, string picture, Action clicked)
    {
        var button = new Button(name).OnClicked(clicked).Sized(64, 48).At(0.5f, 0).With(Ui.Picture(picture, 34).At(0.5f, 0.5f));
        button.Pivot = new Vector2(0.5f, 1);
        return button;
    }
}
