namespace Vantry.Game;

/// <summary>Celebrates a new level of the friendship with the whole island.</summary>
public sealed class ElfUpgradeForm : UGuiForm
{
    private Text m_TxtNextLevelShow = null!;
    private UINode m_Elves = null!;
    private UINode m_Steps = null!;

    protected override UINode Build()
    {
        var place = new Place(Texts.Get("UI/ElfDetail/Favor/IslandFavorLevel"), Scenery.Evening with { Depth = 470, Clearing = 0.76f }, 330) { Least = 300 };
        place.CloseButton.ActiveSelf = false;
        place.Stage.With(new Rays(Theme.Lamp).Put(-225, -80, 1200), new UINode("Elves").As(out m_Elves).Over());
        place.Float.With(Ui.Picture("Particle/heart", 280).Mid(375, 360), Ui.Shout("", 110, Theme.Alarm.Dark(0.5f)).As(out m_TxtNextLevelShow).Put(245, 278, 250, 150));
        place.Lay(Ui.Column().As(out m_Steps));
        place.Act(Ui.Button(Texts.Say("真好"), Theme.Go, Close));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var tables = GameEntry.ConfigTable.Tables;
        int before = userData as int? ?? 0;
        int now = UserDataManager.Instance.GetIslandElfFavorLevel();
        m_TxtNextLevelShow.Value = $"{now}";
        var bonus = Ui.Row(Ui.Spacer(), Ui.Text(Texts.Get("UI/ElfDetail/IsFavor/NextLevelRights")),
            Ui.Becomes($"{FavorRules.BonusOf(tables, before)}", $"{FavorRules.BonusOf(tables, now)}"), Ui.Spacer());
        m_Steps.With(Ui.Row(Ui.Spacer(), Ui.Becomes(Texts.Get("Common/Level1", before), Texts.Get("Common/Level1", now), Theme.Heading), Ui.Spacer()), bonus);
        string[] kinds = [.. ElfListManager.Instance.ElfDic.Values.Select(static elves => elves[^1].DRElf.Prefab).Take(3)];
        for (int i = 0; i < kinds.Length; i++)
        {
            m_Elves.Add(new ElfView(kinds[i], ElfBody.Cute, 300).Stand(375 + (i - (kinds.Length - 1) / 2f) * 220, i == 1 ? 930 : 900));
        }

        Effects.PlayInForm("FavorUp/FavorUpEff", m_TxtNextLevelShow);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_Elves.DestroyChildren();
        m_Steps.DestroyChildren();
    }
}
