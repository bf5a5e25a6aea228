namespace Vantry.Game;

/// <summary>What every level of the handbook gives, and which were reached.</summary>
public sealed class IllustratedLevelRewardForm : UGuiForm
{
    private readonly List<DRHandbookLevel> m_Models = [];
    private ListView m_Adapter = null!;
    private Bar m_Progress = null!;
    private UINode m_Bonus = null!;
    private Badge m_Level = null!;

    private static int Level => IllustratedManager.Instance.UserHandbookLevel;

    protected override UINode Build() => PopUp(Ui.Window(Texts.Get("UI/Illustrated/Levels"), 660, 1000, Ui.Column(
        Ui.Row(new Badge("0", Theme.Title).As(out m_Level).Sized(60, 48), new Bar(Theme.Buy).As(out m_Progress).Growing().Sized(300, 36)).Sized(0, 56),
        Ui.Row().As(out m_Bonus).Sized(0, 54),
        new ListView(static () => Ui.Card(), Fill) { Cell = new Vector2(0, 112), Gap = 10 }.As(out m_Adapter).Growing()), Close).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var row = GameEntry.ConfigTable.Tables.DTHandbookLevel.GetOrDefault(Level);
        int points = IllustratedManager.HandbookPoint, goal = row?.Point ?? 0;
        m_Level.Label.Value = Level.ToString(CultureInfo.InvariantCulture);
        (m_Progress.Value, m_Progress.Caption) = goal > 0 ? (Math.Min(1, points / (float)goal), $"{points}/{goal}") : (1, $"{points}");
        var (power, places) = HandbookBonus.Of(Level);
        m_Bonus.With(Ui.Pill("EntityUI/Power", $"+{power}"), Ui.Pill("MainUI/Function/Backpack", $"+{places}"));
        m_Models.AddRange(GameEntry.ConfigTable.Tables.DTHandbookLevel.DataList.Where(static each => each.RewardItem_Ref != null));
        m_Adapter.SetCount(m_Models.Count);
        m_Adapter.ScrollToRow(Math.Clamp(Level - 2, 0, m_Models.Count - 1), 0, 0);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Adapter.SetCount(0);
        m_Models.Clear();
        m_Bonus.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    // The reward of a level is that for completing it.
    private void Fill(UINode cell, int index)
    {
        var row = m_Models[index];
        cell.DestroyChildren();
        bool isTaken = row.Level < Level;
        ((Surface)cell).Variant = row.Level == Level ? 1 : 0;
        cell.Add(Ui.Text(Texts.Say("图鉴等级达{0}级", row.Level + 1), Role.Body).Sized(250, 44).At(0, 0.5f, 20));
        float x = -18;
        foreach (var reward in row.RewardItem_Ref!.RewardList.SelectMany(static each => each).Take(3))
        {
            var picture = new UIEntityAnchoring();
            var slot = new Slot(null, (int)GameEntry.ConfigTable.Tables.GetItemQuality(reward.ID)) { Alpha = isTaken ? 0.55f : 1 };
            cell.Add(slot.OnClicked(() => GameEntry.UI.OpenItemAccessForm(reward.ID)).Sized(90, 88).At(1, 0.5f, x).With(picture.Over(10, 10, 10, 10),
                Ui.Text($"{reward.Num}", Role.Label, 1).Sized(70, 30).At(1, 0, -8, 4)));
            picture.Show(reward.ID);
            if (isTaken)
            {
                slot.Add(Ui.Tick(34).At(1, 1, 4, 4));
            }
            x -= 102;
        }
    }
}
