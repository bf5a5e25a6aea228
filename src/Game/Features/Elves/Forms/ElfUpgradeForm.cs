namespace Vantry.Game;

/// <summary>Celebrates a new level of the friendship with the whole island.</summary>
public sealed class ElfUpgradeForm : UGuiForm
{
    private Text m_TxtNextLevelShow = null!;
    private UINode m_Elves = null!;
    private UINode m_Steps = null!;

    protected override UINode Build()
    {
        var page = new ScenePage(
            Texts.Get("UI/ElfDetail/Favor/IslandFavorLevel"),
            Scenery.Evening with
            {
                HorizonHeight = 470,
                Clearing = 0.76f,
            },
            330
        )
        {
            MinHeight = 300,
        };
        page.CloseButton.ActiveSelf = false;
        page.Scene.With(new Rays(Theme.Lamp).FromTopLeft(-225, -80, 1200), new UINode("Elves").As(out m_Elves).Stretched());
        page.Overlay.With(
            Ui.Picture("Particle/heart", 280).CenteredAt(375, 360),
            Ui.OutlinedText("", 110, Theme.Alarm.Darken(0.5f)).As(out m_TxtNextLevelShow).FromTopLeft(245, 278, 250, 150)
        );
        page.SetContent(Ui.Column().As(out m_Steps));
        page.SetButtons(Ui.Button(Texts.Get("Common/Btn/Lovely"), Theme.Go, Close));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var tables = GameEntry.ConfigTable.Tables;
        int before = userData as int? ?? 0;
        int now = UserDataManager.Instance.GetIslandElfFavorLevel();
        m_TxtNextLevelShow.Value = $"{now}";
        var bonus = Ui.Row(
            Ui.Spacer(),
            Ui.Text(Texts.Get("UI/ElfDetail/IsFavor/NextLevelRights")),
            Ui.ValueChange($"{FavorRules.BagBonusOf(tables, before)}", $"{FavorRules.BagBonusOf(tables, now)}"),
            Ui.Spacer()
        );
        m_Steps.With(
            Ui.Row(
                Ui.Spacer(),
                Ui.ValueChange(Texts.Get("Common/Level1", before), Texts.Get("Common/Level1", now), Theme.HeadingSize),
                Ui.Spacer()
            ),
            bonus
        );
        string[] kinds = [.. ElfListManager.Instance.ElfDic.Values.Select(static elves => elves[^1].DRElf.Prefab).Take(3)];
        for (int i = 0; i < kinds.Length; i++)
        {
            m_Elves.Add(new ElfView(kinds[i], ElfBody.Cute, 300).StandingAt(375 + (i - (kinds.Length - 1) / 2f) * 220, i == 1 ? 930 : 900));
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
