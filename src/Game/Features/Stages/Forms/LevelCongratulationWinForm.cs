namespace Vantry.Game;

/// <summary>Shown when a stage is won: the items that were found, and the finished stage as a small world.</summary>
public sealed class LevelCongratulationWinForm : UGuiForm
{
    private UINode m_World = null!;
    private LinearBox m_Rewards = null!;
    private Action? m_OnClose;

    protected override UINode Build()
    {
        var page = new ScenePage("", Scenery.Evening, 380, SheetStyle.Awning, Theme.Stop);
        page.Scene.With(
            new Rays(SKColors.White, 1250).CenteredAt(375, 477),
            new Rays(Theme.Lamp, 1000).CenteredAt(375, 477),
            new UINode().As(out m_World).Stretched(),
            Ui.Ribbon(Texts.Get("Stage/Won"), 560).CenteredAt(375, 857)
        );
        var inside = Ui.Column(Ui.Text(Texts.Get("Stage/Found"), Role.Heading, 0.5f), Ui.Row().As(out m_Rewards).Sized(0, 150));
        m_Rewards.MainAlign = Align.Center;
        inside.Gap = 12;
        page.SetContent(inside);
        page.SetButtons(Ui.Button(Texts.Get("Stage/Take"), Theme.Buy, Close).Named("BtnTake"));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (ParamReward)userData!;
        m_OnClose = param.onClose;
        var chapter = StageMapMgr.Instance.Stage?.ChapterID_Ref ?? GameEntry.ConfigTable.Tables.DTChapterList.DataList[0];
        m_World.With(
            new StageWorld(chapter, 600, hasDome: false).CenteredAt(375, 377),
            new ElfView(Species.Ladlekin, ElfBody.Cute, 220).StandingAt(91, 804),
            new ElfView(Species.Honeybop, ElfBody.Cute, 220, isTurned: true).StandingAt(659, 804)
        );
        foreach (var reward in RewardInfoManager.Merge(param.list ?? []))
        {
            var tile = m_Rewards.Add(new UINode("Reward", 130, 130));
            WhileOpen.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    ConfigId = reward.configId,
                    EntityNum = reward.Count,
                    Parent = tile,
                    IsClickable = true,
                    IsShowQualityBg = true,
                    TxtEntityNumFontSize = 24,
                }
            );
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_World.DestroyChildren();
        m_Rewards.DestroyChildren();
        base.OnClose(isShutdown, userData);
        var onClose = m_OnClose;
        m_OnClose = null;
        if (!isShutdown)
        {
            onClose?.Invoke();
        }
    }
}
