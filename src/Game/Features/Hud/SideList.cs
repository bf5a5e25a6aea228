namespace Vantry.Game;

/// <summary>
/// A list of entrances at a side of the map. It shows the first few, and a button with dots unfolds the others until the player does something else.
/// If there are still more, the button scrolls on. Marks show where red dots are out of sight. The button at the end folds the whole list.
/// </summary>
public sealed class SideList : UINode
{
    private const int c_Few = 3;
    private const float c_Width = 116, c_Foot = 14, c_PackedUp = 5, c_FoldTime = 0.4f, c_Almost = 60, c_More = 40, c_Fade = 24, c_Beside = 20;
    private readonly bool m_IsLeft;
    private readonly float m_Longest;
    private readonly ScrollView m_View;
    private readonly UINode m_UpRedDot, m_DownRedDot, m_Sheet, m_Feet;
    private readonly Button m_BtnPackUp, m_BtnLayDown, m_BtnMore;
    private Owned? m_Fold;
    private float m_Length, m_Open;
    private bool m_IsLaidOpen;

    public SideList(bool isLeft, float longest, float top) : base(isLeft ? "LeftList" : "RightList")
    {
        m_IsLeft = isLeft;
        m_Length = m_Longest = longest;
        this.Sized(c_Width, 0).At(isLeft ? 0 : 1, 1, isLeft ? 0 : -4, top);
        m_Sheet = Add(Ui.Panel(false).Hidden());
        m_View = Add(new ScrollView { ShowsBar = false }.Sized(c_Width, 0).At(0.5f, 1));
        // A name with two lines extends below its button.
        (Group.Gap, Group.Padding) = (6, new Padding(0, 0, 0, c_Foot));
        m_UpRedDot = Add(new RedDot().Named("UpRedDot").Sized(18, 18).At(0.5f, 1).Hidden());
        m_DownRedDot = Add(new RedDot().Named("DownRedDot").Sized(18, 18).At(0.5f, 0, 2, 22).Hidden());
        m_BtnMore = new Button("BtnMore").OnClicked(TurnOver).Sized(60, 40).With(new Surface("Dots", PaintDots, 2).Sized(48, 12).At(0.5f, 0.5f)).Hidden();
        m_BtnPackUp = Arrow("BtnPackUp", "HUD/packUp", PackUp);
        m_BtnLayDown = Arrow("BtnLayDown", "HUD/layDown", LayDown).Hidden();
        // The buttons are in one row, to cover little of the map.
        var feet = Ui.Row(m_BtnMore, m_BtnPackUp, m_BtnLayDown).Named("Feet");
        (feet.Gap, feet.Main) = (4, Align.Center);
        m_Feet = Add(feet.Sized(c_Width, 40).At(0.5f, 0));
        m_Feet.Pivot = new Vector2(0.5f, 1);
        this.Attach(new UIOutAreaClickButton()).OnOutAreaClick += ShowFew;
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

    /// <summary>Updates the length of the list, the marks and the buttons.</summary>
    public void Refresh()
    {
        float content = Group.Measure(c_Width).Y;
        float few = LengthOfWhole(m_Longest, c_Few);
        // If only one entrance were hidden, it is shown in place of the button.
        bool isLong = LengthOfWhole(float.MaxValue) > LengthOfWhole(m_Longest, c_Few + 1), isFolding = m_Fold is { IsAlive: true };
        m_IsLaidOpen &= isLong;
        m_Open = !isLong ? content : !m_IsLaidOpen ? few : content > m_Longest + c_Almost ? LengthOfWhole(m_Longest) : content;
        m_Length = IsExpanded && !isFolding ? m_Open : m_Length;
        m_BtnMore.ActiveSelf = isLong && IsExpanded;
        m_View.IsScrollable = m_IsLaidOpen;
        m_Sheet.ActiveSelf = m_IsLaidOpen && IsExpanded;
        var size = new Vector2(c_Width, MathF.Min(m_Open, m_Length));
        var whole = size + new Vector2(0, m_BtnMore.ActiveSelf ? c_More : 0);
        m_Feet.AnchoredPosition = new Vector2(0, whole.Y - size.Y);
        if (SizeDelta != whole)
        {
            (SizeDelta, m_View.SizeDelta) = (whole, size);
            m_Sheet.Over(-c_Beside / 2, -c_Beside, -c_Beside / 2, -c_Beside);
        }
        ShowWhole(isFolding);
        // An empty list needs no button.
        Alpha = content > c_Foot ? 1 : 0;
        CheckRedDots();
    }

    /// <summary>Folds the list at once if the player has left it folded, maybe on another map.</summary>
    public void Restore()
    {
        if (IsFolded)
        {
            m_Fold?.End();
            m_Length = c_PackedUp;
            SetExpanded(false);
        }
        else
        {
            ExpandAtOnce();
        }
    }

    /// <summary>Unfolds the list without an animation.</summary>
    public void ExpandAtOnce()
    {
        if (!m_BtnPackUp.IsEnabled)
        {
            m_Fold?.End();
            m_Length = m_Open;
            SetExpanded(true);
        }
    }

    /// <summary>Unfolds the list and scrolls to an entrance, because a guide points at it.</summary>
    public void Reveal(EntryButton entry)
    {
        float top = 0;
        for (int i = 0; i < entry.SiblingIndex; i++)
        {
            top += LengthOf(i);
        }
        if (IsOut())
        {
            ExpandAtOnce();
            m_IsLaidOpen = true;
            Refresh();
        }
        if (IsOut())
        {
            m_View.Offset = MathF.Min(top, m_View.MaxOffset);
        }

        bool IsOut() => top < m_View.Offset || top + entry.Preferred.Y > m_View.Offset + m_View.Height + 1;
    }

    // Measured in every frame, so it must not allocate memory.
    private float LengthOfWhole(float room, int most = int.MaxValue)
    {
        float length = 0;
        for (int i = 0; i < Group.ChildCount && most > 0; i++)
        {
            float next = LengthOf(i);
            if (length + next > room)
            {
                break;
            }
            length += next;
            most -= next > 0 ? 1 : 0;
        }
        return length;
    }

    private float LengthOf(int i) => Group.Children[i] is UINode { ActiveSelf: true } entry ? entry.Preferred.Y + Group.Gap : 0;

    // Entrances at the edge of the list fade out as a whole, so that none is cut off.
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

    // Unfolds the list, or scrolls to the first hidden entrance. After the last one it folds again.
    private void TurnOver()
    {
        if (!m_IsLaidOpen)
        {
            m_IsLaidOpen = true;
        }
        else if (m_View.Offset < m_View.MaxOffset - 1)
        {
            m_View.ScrollTo(LengthOfWhole(m_View.Offset + m_View.Height + 1));
        }
        else
        {
            ShowFew();
        }
    }

    private void ShowFew()
    {
        if (m_IsLaidOpen)
        {
            m_IsLaidOpen = false;
            Motions.EndAll(m_View);
            m_View.Offset = 0;
        }
    }

    private void PackUp()
    {
        m_BtnPackUp.IsEnabled = false;
        IsFolded = true;
        Fold(c_PackedUp, false);
    }

    private void LayDown()
    {
        m_BtnLayDown.IsEnabled = false;
        IsFolded = false;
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

    private static Button Arrow(string name, string picture, Action clicked) =>
        new Button(name).OnClicked(clicked).Sized(44, 40).With(Ui.Picture(picture, 30).At(0.5f, 0.5f));
}
