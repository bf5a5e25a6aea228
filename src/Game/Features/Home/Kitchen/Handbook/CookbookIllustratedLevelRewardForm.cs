namespace Vantry.Game;

/// <summary>Lists the reward of each level of the recipe handbook, and which levels were reached.</summary>
public sealed class CookbookIllustratedLevelRewardForm : UGuiForm
{
    private Badge m_TxtIllustratedLevel = null!;
    private Bar m_SliderIllustratedLevelProgress = null!;
    private IllustratedLevelRewardFormAdapter m_Adapter = null!;
    private UINode m_Bonus = null!;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("Function/CookBook"),
                    660,
                    1000,
                    Ui.Column(
                        Ui.Row(
                                new Badge("0", Theme.Title).As(out m_TxtIllustratedLevel).Sized(60, 48),
                                new Bar(Theme.Buy).As(out m_SliderIllustratedLevelProgress).Flexible().Sized(300, 36)
                            )
                            .Sized(0, 56),
                        Ui.Row().As(out m_Bonus).Sized(0, 54),
                        new IllustratedLevelRewardFormAdapter().As(out m_Adapter).Flexible()
                    ),
                    Close
                )
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        int level = CookingMgr.Instance.IllustratedLevel;
        CookbookIllustratedForm.ShowLevel(m_TxtIllustratedLevel, m_SliderIllustratedLevelProgress);
        m_Bonus.Add(Ui.Pill("EntityUI/Comfort", $"+{ComfortOf(level)}"));
        // The reward in a level's row is given for completing that level.
        m_Adapter.SetItems(
            GameEntry
                .ConfigTable.Tables.DTFoodBookLevel.DataList.Where(static row => row.RewardItem_Ref != null)
                .Select(row => new IllustratedLevelRewardFormItemModel(
                    Texts.Get("UI/CookbookIllustratedLevelReward/IllustratedLevelRewardTitle", row.Level + 1),
                    row.RewardItem_Ref!,
                    row.Level < level,
                    row.Level + 1 == level
                ))
        );
        m_Adapter.ScrollToRow(Math.Clamp(level - 2, 0, m_Adapter.Count - 1), 0, 0);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Adapter.SetItems([]);
        m_Bonus.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    /// <summary>The comfort that all levels up to this one give together.</summary>
    internal static int ComfortOf(int level) =>
        (int)
            GameEntry
                .ConfigTable.Tables.DTFoodBookLevel.DataList.Where(row => row.Level < level)
                .SelectMany(static row => row.RewardAttr)
                .Where(static gain => gain.Attr_Ref!.AttrType == AttrType.ComfortAttr)
                .Sum(static gain => gain.Num);
}
