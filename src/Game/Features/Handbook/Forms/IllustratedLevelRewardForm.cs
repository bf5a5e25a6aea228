namespace Vantry.Game;

/// <summary>Lists the reward of each level of the handbook, and which levels were reached.</summary>
public sealed class IllustratedLevelRewardForm : UGuiForm
{
    private IllustratedLevelRewardFormAdapter m_Adapter = null!;
    private Bar m_Progress = null!;
    private UINode m_Bonus = null!;
    private Badge m_Level = null!;

    private static int Level => IllustratedManager.Instance.UserHandbookLevel;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/Illustrated/Levels"),
                    660,
                    1000,
                    Ui.Column(
                        Ui.Row(
                                new Badge("0", Theme.Title).As(out m_Level).Sized(60, 48),
                                new Bar(Theme.Buy).As(out m_Progress).Flexible().Sized(300, 36)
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
        IllustratedForm.ShowLevel(m_Level, m_Progress);
        // The reward in a level's row is given for completing that level.
        var rows = GameEntry.ConfigTable.Tables.DTHandbookLevel.DataList.Where(static row => row.RewardItem_Ref != null);
        m_Bonus.With(HandbookBonus.CreatePills(Level));
        m_Adapter.SetItems(
            rows.Select(static row => new IllustratedLevelRewardFormItemModel(
                Texts.Get("UI/Illustrated/LevelNeeded", row.Level + 1),
                row.RewardItem_Ref!,
                row.Level < Level,
                row.Level + 1 == Level
            ))
        );
        m_Adapter.ScrollToRow(Math.Clamp(Level - 2, 0, m_Adapter.Count - 1), 0, 0);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Adapter.SetItems([]);
        m_Bonus.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }
}
