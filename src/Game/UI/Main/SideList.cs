/*
 * Keeps entrance buttons in a scroll view that is as high as its content, up to a limit. Refresh
 * has to be called each frame: it measures the group, sets the size and chooses the red-dot hint.
 * Fold only moves the limit, m_Length, over time; the next Refresh makes the change visible.
 */
namespace Vantry.Game;

/// <summary>
/// Entrances at a side of the map. A long list scrolls, with arrows towards red dots out of sight; the button below it packs the list up.
/// </summary>
public sealed class SideList : UINode
{
    private const float c_PackedUp = 5, c_FoldTime = 0.4f;
    private readonly float m_Longest;
    private readonly ScrollView m_View;
    private readonly UINode m_UpRedDot, m_DownRedDot;
    private readonly Button m_BtnFold;
    private readonly Image m_ImgFold;
    private Owned? m_Fold;
    /// <summary>
    /// The current height limit: m_Longest when open, c_PackedUp when packed up, and in between
    /// during a fold.
    /// </summary>
    private float m_Length;
    private bool m_IsPackedUp;

    public SideList(bool isLeft, float longest, float top) : base("SideList")
    {
        m_Length = m_Longest = longest;
        this.Sized(116, 0).At(isLeft ? 0 : 1, 1, isLeft ? 0 : -4, top);
        Add(m_View = new ScrollView { ShowsBar = false }.Sized(116, 0).At(0.5f, 1));
        Group.Gap = 6;
        m_UpRedDot = m_View.Add(new RedDot().Sized(18, 18).At(0.5f, 1).Hidden());
        m_DownRedDot = m_View.Add(new RedDot().Sized(18, 18).At(0.5f, 0).Hidden());
        m_BtnFold = Add(new Button("BtnPackUp").OnClicked(() => Fold(!m_IsPackedUp)).Sized(64, 48).At(0.5f, 0));
        m_BtnFold.Pivot = new Vector2(0.5f, 1);
        m_ImgFold = m_BtnFold.Add(Ui.Picture("HUD/packUp", 34).At(0.5f, 0.5f));
    }

    /// <summary>What the entrances stand in.</summary>
    public LinearBox Group => (LinearBox)m_View.Content;

    /// <summary>Follows what is in the list, and where it is scrolled to.</summary>
    public void Refresh()
    {
        float content = Group.Measure(m_View.Width).Y;
        // With a limit of 590, content of 300 gives 300, while content of 800 gives 590 and
        // scrolls.
        var size = new Vector2(116, MathF.Min(content, m_Length));
        if (SizeDelta != size)
        {
            SizeDelta = m_View.SizeDelta = size;
        }
        m_BtnFold.ActiveSelf = content > 0;
        // When red dots are hidden both ways, only the upper hint is shown.
        bool isUp = false, isDown = false;
        // No hints while the list is packed up or folding, as its edges then don't mark where it
        // is scrolled to.
        if (!m_IsPackedUp && m_Fold is not { IsAlive: true })
        {
            for (int i = 0; i < Group.ChildCount; i++)
            {
                if (Group.Children[i] is EntryButton { HasRedDot: true } entry)
                {
                    // Heights grow upwards, so a larger value than the hint's own, at the view's
                    // top edge, means out of sight above.
                    isUp |= entry.RedDotHeight > m_UpRedDot.Position.Y;
                    isDown |= entry.RedDotHeight < m_DownRedDot.Position.Y;
                }
            }
        }
        (m_UpRedDot.ActiveSelf, m_DownRedDot.ActiveSelf) = (isUp, isDown && !isUp);
    }

    private void Fold(bool isPackedUp)
    {
        // Starts from the height really seen: a list 300 high under a limit of 590 folds from 300
        // to 5, as the way from 590 to 300 would pass without visible change.
        float from = MathF.Min(m_Length, Group.Measure(m_View.Width).Y), to = isPackedUp ? c_PackedUp : m_Longest;
        SetPackedUp(isPackedUp);
        // Has to follow SetPackedUp, which enables the button; otherwise a tap during the fold
        // could start a second tween on m_Length.
        m_BtnFold.IsEnabled = false;
        m_Fold = Scope.Tween(from, to, c_FoldTime, length => m_Length = length).OnComplete(() => m_BtnFold.IsEnabled = true);
    }

    private void SetPackedUp(bool isPackedUp)
    {
        m_IsPackedUp = isPackedUp;
        m_BtnFold.IsEnabled = true;
        m_ImgFold.Sprite = Sprites.Get(isPackedUp ? "HUD/layDown" : "HUD/packUp");
    }
}
