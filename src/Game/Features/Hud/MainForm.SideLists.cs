namespace Vantry.Game;

// The lists of entrances at the sides and along the top, which the player can fold.
public abstract partial class MainForm
{
    private const float c_LeftListLength = 590;

    // As far as the entrances below.
    private const float c_RightListLength = 780;
    private const float c_FoldSeconds = 0.4f;

    private readonly SideList m_LeftList = new(isLeft: true, c_LeftListLength, -200);
    private readonly SideList m_RightList = new(isLeft: false, c_RightListLength, -140);

    private void BuildSideLists()
    {
        m_Left.Add(m_LeftList);
        m_Right.Add(m_RightList);
    }

    private void LeftMenuOpen() => m_LeftList.Refresh();

    private void CheckLeftRedDot() => m_LeftList.Refresh();

    private void CheckRightRedDot() => m_RightList.Refresh();

    private void RestoreTopList()
    {
        bool isFolded = SettingManager.IsTopListFolded;
        m_TopScrollViewRectTrans.SizeDelta = m_TopScrollViewRectTrans.SizeDelta with
        {
            X = isFolded ? c_FoldedTopListWidth : c_TopListWidth,
        };
        m_TopBtnPackUp.ActiveSelf = !isFolded;
        m_TopBtnLayDown.ActiveSelf = isFolded;
        m_TopBtnPackUp.IsEnabled = !isFolded;
        m_TopBtnLayDown.IsEnabled = isFolded;
    }

    private void OnTopBtnPackUp()
    {
        m_TopBtnPackUp.IsEnabled = false;
        SettingManager.IsTopListFolded = true;
        FoldTopList(c_FoldedTopListWidth, m_TopBtnPackUp, m_TopBtnLayDown);
    }

    private void OnTopBtnLayDown()
    {
        m_TopBtnLayDown.IsEnabled = false;
        SettingManager.IsTopListFolded = false;
        FoldTopList(c_TopListWidth, m_TopBtnLayDown, m_TopBtnPackUp);
    }

    private void FoldTopList(float width, Button pressed, Button next)
    {
        var view = m_TopScrollViewRectTrans;
        Scope
            .Tween(() => view.SizeDelta.X, x => view.SizeDelta = view.SizeDelta with { X = x }, width, c_FoldSeconds)
            .OnComplete(() =>
            {
                pressed.ActiveSelf = false;
                next.IsEnabled = true;
                next.ActiveSelf = true;
            });
    }

    /// <summary>Scrolls or unfolds the list so that an entrance, or a node on it, is visible.</summary>
    public static void Reveal(UINode node)
    {
        if (node.GetInParent<EntryButton>() is { } entrance)
        {
            entrance.GetInParent<SideList>()?.Reveal(entrance);
        }
    }
}
