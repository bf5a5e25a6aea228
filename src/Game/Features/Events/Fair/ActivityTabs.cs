/*
 * Shows one tab for each model, with picture, remaining time and red dot, and reports which page
 * is wanted. Fill rebuilds the row; afterwards OnSelected fires when a tab is switched on or when
 * scrolling comes to rest near another one. The tabs don't open pages themselves: the owner
 * handles the event and calls Show, which marks the tab and scrolls it to the middle. Two further
 * red dots at the edges stand for tabs that are scrolled out of view.
 */
namespace Vantry.Game;

/// <summary>A row of tabs for all open activities, along the lower edge of a page.</summary>
public sealed class ActivityTabs : UINode
{
    private const float c_ScrollTime = 0.1f;
    private const float c_Left = 98;
    private const float c_Right = 22;

    private readonly ScrollView m_Scroll = new(false) { ShowsBar = false };
    private readonly RedDot m_LeftRedDot = new();
    private readonly RedDot m_RightRedDot = new();
    /// <summary>
    /// Holds the tabs' red dots and the update of each frame. Clear restarts it, so that nothing
    /// keeps working on destroyed tabs.
    /// </summary>
    private readonly Scope m_Scope = new(nameof(ActivityTabs));
    /// <summary>
    /// In the order of the models given to Fill. OnSelected and Show use positions in this array.
    /// </summary>
    private (ActivityContainerFormItemModel Model, Choice Tab, Badge Left)[] m_Tabs = [];

    /// <param name="back">Returns to the booths.</param>
    public ActivityTabs(Action back)
        : base("Bottom")
    {
        Add(new ScenePage.Ground(SheetStyle.Paper, Theme.Title).Stretched());
        Add(m_Scroll.Stretched(c_Left, 4, c_Right, 6));
        // The tabs scroll behind the card with the button that returns to the booths.
        Add(Ui.Card().FromTopLeft(10, 4, c_Left - 2, ActivityUISubView.Foot - 10));
        Add(new RoundButton("Fair/tent", "", Theme.Calm, 76) { Name = "BtnBack" }.FromTopLeft(20, 50, 76)).Clicked += back;
        ((LinearBox)m_Scroll.Content).Gap = 8;
        m_Scroll.Rested += ChooseNearest;
        Add(m_LeftRedDot.AtAnchor(0, 0.5f, c_Left - 14, 10));
        Add(m_RightRedDot.AtAnchor(1, 0.5f, -6, 10));
    }

    public event Action<int>? OnSelected;

    public void Fill(IReadOnlyList<ActivityContainerFormItemModel> models)
    {
        Clear();
        var group = new ToggleGroup();
        m_Tabs =
        [
            .. models.Select(
                (model, index) =>
                {
                    var left = new Badge("", Theme.Title);
                    var tab = m_Scroll.Content.Add(new Choice(Ui.Picture(model.ImagePath, 70), model.ActivityName) { Group = group });
                    tab.Add(left.Sized(108, 28).AtAnchor(0.5f, 1));
                    tab.Changed += isOn =>
                    {
                        if (isOn)
                        {
                            OnSelected?.Invoke(index);
                        }
                    };
                    m_Scope.OpenUISubView(
                        UISubViewId.CommonRedDotUI,
                        new CommonRedDotUIParam(tab, model.RedDotPath) { Corner = new Vector2(2, 2) }
                    );
                    return (model, tab, left);
                }
            ),
        ];
        m_Scope.EachFrame(UpdateEdgeRedDots);
        RefreshCountDown();
    }

    public void Clear()
    {
        m_Scope.Restart();
        m_Scroll.Content.DestroyChildren();
        m_Tabs = [];
    }

    /// <summary>Selects the tab of the open page; -1 for none.</summary>
    public void Show(int index)
    {
        // Set silently, because Changed would raise OnSelected and ask for the page once more.
        for (int i = 0; i < m_Tabs.Length; i++)
        {
            m_Tabs[i].Tab.SetSilently(i == index);
        }

        if (index >= 0)
        {
            // Tabs that were just added have no final position or width yet, and the scroll target
            // depends on both.
            LayoutBox.Refresh(this);
            // Puts the tab in the middle: with its edge at 600, a width of 100 and a view of 500,
            // the target is 600 - (500 - 100) / 2 = 400.
            m_Scroll.ScrollTo(EdgeOf(index) - (m_Scroll.Width - m_Tabs[index].Tab.Width) / 2, c_ScrollTime);
        }
    }

    public void RefreshCountDown()
    {
        foreach (var (model, _, left) in m_Tabs)
        {
            left.Label.Value = model.TimeTxt;
            left.ActiveSelf = left.Label.Value != "";
        }
    }

    // After scrolling, the page of the tab nearest to the middle opens.
    private void ChooseNearest()
    {
        // Tabs without a page are left out, so that mere scrolling doesn't set off their click
        // action. Without any candidate the result is -1.
        int nearest = Enumerable
            .Range(0, m_Tabs.Length)
            .Where(i => m_Tabs[i].Model.HasPage)
            .OrderBy(i => MathF.Abs(MiddleOf(i) - m_Scroll.Width / 2))
            .FirstOrDefault(-1);
        // A tab that is already on isn't reported again, for instance after Show has scrolled to
        // it.
        if (nearest >= 0 && !m_Tabs[nearest].Tab.IsOn)
        {
            OnSelected?.Invoke(nearest);
        }
    }

    // The middle of a tab, relative to the visible area.
    private float MiddleOf(int index) => EdgeOf(index) + m_Tabs[index].Tab.Width / 2 - m_Scroll.Offset;

    /// <summary>
    /// The position is that of the pivot: at 250, with pivot 0.5 and width 100, the left edge is
    /// 200.
    /// </summary>
    private float EdgeOf(int index)
    {
        var tab = m_Tabs[index].Tab;
        return tab.AnchoredPosition.X - tab.Pivot.X * tab.Width;
    }

    private void UpdateEdgeRedDots()
    {
        bool isLeft = false;
        bool isRight = false;
        for (int i = 0; i < m_Tabs.Length; i++)
        {
            float middle = MiddleOf(i);
            // A tab counts as out of view once its middle is past the edge, even if part of it can
            // still be seen.
            isLeft |= middle < 0 && m_Tabs[i].Model.HasRedDot;
            isRight |= middle > m_Scroll.Width && m_Tabs[i].Model.HasRedDot;
        }

        m_LeftRedDot.ActiveSelf = isLeft;
        m_RightRedDot.ActiveSelf = isRight;
    }
}
