namespace Vantry.Game;

/// <summary>
/// Entrances at a side of the map. A long list scrolls, with arrows towards red dots out of sight; the button below it packs the list up.
/// </summary>
public sealed class SideList : UINode
{
    private const float c_Width = 116, c_Foot = 14, c_PackedUp = 5, c_FoldTime = 0.4f, c_Peek = 46, c_Almost = 60;
    private readonly float m_Longest;
    private readonly ScrollView m_View;
    private readonly UINode m_UpRedDot, m_DownRedDot;
    private readonly Button m_BtnPackUp, m_BtnLayDown;
    private Owned? m_Fold;
    private float m_Length;

    public SideList(bool isLeft, float longest, float top) : base(isLeft ? "LeftList" : "RightList")
    {
        m_Length = m_Longest = longest;
        this.Sized(c_Width, 0).At(isLeft ? 0 : 1, 1, isLeft ? 0 : -4, top);
        m_View = Add(new ScrollView { ShowsBar = false }.Sized(c_Width, 0).At(0.5f, 1));
        // A name of two lines reaches below its button.
        (Group.Gap, Group.Padding) = (6, new Padding(0, 0, 0, c_Foot));
        m_UpRedDot = Add(new RedDot().Named("UpRedDot").Sized(18, 18).At(0.5f, 1).Hidden());
        m_DownRedDot = Add(new RedDot().Named("DownRedDot").Sized(18, 18).At(0.5f, 0).Hidden());
        m_BtnPackUp = Add(Arrow("BtnPackUp", "HUD/packUp", PackUp));
        m_BtnLayDown = Add(Arrow("BtnLayDown", "HUD/layDown", LayDown).Hidden());
    }

    /// <summary>What the entrances stand in.</summary>
    public LinearBox Group => (LinearBox)m_View.Content;

    private bool IsExpanded => m_BtnPackUp.ActiveSelf;

    // A long list ends in the middle of a picture, so that everybody sees that it goes on.
    private float Open
    {
        get
        {
            float content = Group.Measure(c_Width).Y, top = 0, nearest = content;
            for (int i = 0; i < Group.ChildCount && content > m_Longest + c_Almost; i++)
            {
                if (Group.Children[i] is UINode { ActiveSelf: true } entry)
                {
                    nearest = MathF.Abs(top + c_Peek - m_Longest) < MathF.Abs(nearest - m_Longest) ? top + c_Peek : nearest;
                    top += entry.Preferred.Y + Group.Gap;
                }
            }
            return nearest;
        }
    }

    /// <summary>Follows what is in the list, and where it is scrolled to.</summary>
    public void Refresh()
    {
        float content = Group.Measure(c_Width).Y;
        if (IsExpanded && m_Fold is not { IsAlive: true })
        {
            m_Length = Open;
        }
        var size = new Vector2(c_Width, MathF.Min(content, m_Length));
        if (SizeDelta != size)
        {
            SizeDelta = m_View.SizeDelta = size;
        }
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
            m_Length = Open;
            SetExpanded(true);
        }
    }

    public void ScrollToEnd() => m_View.NormalizedPosition = 1;

    private void PackUp()
    {
        m_BtnPackUp.IsEnabled = false;
        Fold(c_PackedUp, false);
    }

    private void LayDown()
    {
        m_BtnLayDown.IsEnabled = false;
        Fold(Open, true);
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
        bool isUp = false, isDown = false, isSeen = false;
        if (IsExpanded && m_Fold is not { IsAlive: true })
        {
            for (int i = 0; i < Group.ChildCount; i++)
            {
                if (Group.Children[i] is EntryButton { HasRedDot: true } entry)
                {
                    bool isAbove = entry.RedDotHeight > m_UpRedDot.Position.Y;
                    isUp |= isAbove;
                    isDown |= !isAbove && entry.RedDotHeight < m_DownRedDot.Position.Y;
                    isSeen |= !isAbove && entry.RedDotHeight - m_DownRedDot.Position.Y is >= 0 and < c_Peek;
                }
            }
        }
        // The one that is cut off says it already.
        (m_UpRedDot.ActiveSelf, m_DownRedDot.ActiveSelf) = (isUp, isDown && !isSeen);
    }

    private static Button Arrow(string name, string picture, Action clicked)
    {
        var button = new Button(name).OnClicked(clicked).Sized(64, 48).At(0.5f, 0).With(Ui.Picture(picture, 34).At(0.5f, 0.5f));
        button.Pivot = new Vector2(0.5f, 1);
        return button;
    }
}
