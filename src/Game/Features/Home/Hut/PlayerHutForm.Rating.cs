namespace Vantry.Game;

// The page with the hut's levels, and what visitors say of the street at each of them.
public sealed partial class PlayerHutForm
{
    private readonly List<CommonConditionItem> m_BuildLevelUpConditionItems = [];
    private UINode m_BuildLevelObj = null!;
    private Button m_BtnBuildLevelLeftArrow = null!;
    private Button m_BtnBuildLevelRightArrow = null!;
    private LinearBox m_BuildLevelUpRewards = null!;
    private LinearBox m_BuildLevelUpConditionContainer = null!;
    private Text m_TxtBuildLevel = null!;
    private Text m_TxtBuildEvaluate = null!;
    private Text m_TxtBuildLevelUpProgress = null!;
    private Text m_LevelMaxState = null!;
    private TextButton m_CanLevelUpState = null!;
    private int m_CurrBuildLevel;

    private UINode BuildRating()
    {
        var content = Ui.Column(
            Ui.Stack(
                    PageArrow.Create(-1, OnBtnBuildLevelArrow, 64).As(out m_BtnBuildLevelLeftArrow).AtAnchor(0, 0.5f),
                    PageArrow.Create(1, OnBtnBuildLevelArrow, 64).As(out m_BtnBuildLevelRightArrow).AtAnchor(1, 0.5f),
                    Ui.Text("", Role.Heading, 0.5f).As(out m_TxtBuildLevel).Sized(520, 40).AtAnchor(0.5f, 1),
                    Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtBuildEvaluate).Sized(520, 66).AtAnchor(0.5f, 0)
                )
                .Sized(0, 108),
            Ui.Row().As(out m_BuildLevelUpRewards).Sized(0, 132),
            Ui.Row(
                    Ui.Text(Texts.Get("UI/LevelExplain/Needs"), Role.Heading).Flexible(),
                    Ui.Text("", Role.Heading).As(out m_TxtBuildLevelUpProgress)
                )
                .Sized(0, 38),
            Ui.Column().As(out m_BuildLevelUpConditionContainer)
        );
        content.Gap = 12;
        m_BuildLevelUpConditionContainer.Gap = 2;
        return Ui.Stack(
                content.Stretched(0, 100),
                Ui.Button("", Theme.Buy, OnBtnLevelUp).As(out m_CanLevelUpState).Named("BtnLevelUp").Sized(420, 90).AtAnchor(0.5f, 0),
                Ui.Text(Texts.Get("Common/LevelMax"), Role.Heading, 0.5f).As(out m_LevelMaxState).Sized(420, 60).AtAnchor(0.5f, 0, 0, 14)
            )
            .As(out m_BuildLevelObj)
            .Stretched();
    }

    private void OpenRating()
    {
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(m_CanLevelUpState, "LevelUp") { StartNode = m_PlayerHut.RedDot, Corner = new Vector2(-6, -8) }
        );
        WhileOpen.Subscribe<ComfortUpdateEventArgs>(_ =>
        {
            if (m_BuildLevelObj.ActiveSelf)
            {
                RefreshBuildLevel(m_CurrBuildLevel);
            }
        });
    }

    /// <summary>Shows the hut's next level, or the last one if there is no next.</summary>
    private void OnBtnBuildLevelUp()
    {
        int level = m_PlayerHut.BuildInfo.Level;
        RefreshBuildLevel(level >= m_PlayerHut.BuildDef.MaxLevel ? level - 1 : level);
    }

    private void RefreshBuildLevel(int level)
    {
        CloseBuildLevel();
        m_BuildLevelObj.ActiveSelf = true;
        m_CurrBuildLevel = level;
        var levels = GameEntry.ConfigTable.Tables.DTBuildLevel;
        var build = m_PlayerHut.BuildDef;
        m_BtnBuildLevelLeftArrow.ActiveSelf = level > 1;
        m_BtnBuildLevelRightArrow.ActiveSelf = level + 1 < build.MaxLevel;
        m_TxtBuildLevel.Value = Texts.Get("UI/PlayerHut/HomeRating/Rating", level + 1);
        m_TxtBuildEvaluate.Value = Texts.Get($"UI/HomeLevel/Desc/{level + 1}");
        foreach (int id in levels.Get(build.BuildID, level + 1)?.UnlockItem ?? [])
        {
            m_BuildLevelUpRewards.Add(LevelGain.CreateThing(id));
        }

        m_BuildLevelUpRewards.ActiveSelf = m_BuildLevelUpRewards.Children.Count > 0;
        var step = levels.Get(build.BuildID, level);
        foreach (var condition in step?.LvUpCondition ?? [])
        {
            m_BuildLevelUpConditionItems.Add(m_BuildLevelUpConditionContainer.Add(new CommonConditionItem(condition)));
        }

        m_TxtBuildLevelUpProgress.Value =
            $"{m_BuildLevelUpConditionItems.Count(static item => item.IsMeetCondition)}/{m_BuildLevelUpConditionItems.Count}";
        m_LevelMaxState.ActiveSelf = m_PlayerHut.BuildInfo.Level >= build.MaxLevel;
        m_CanLevelUpState.ActiveSelf = level == m_PlayerHut.BuildInfo.Level && !m_LevelMaxState.ActiveSelf;
        m_CanLevelUpState.Color = m_BuildLevelUpConditionItems.TrueForAll(static item => item.IsMeetCondition) ? Theme.Buy : Theme.Off;
        m_CanLevelUpState.ShowPrice(Texts.Get("Common/LevelUp"), step?.ConsumedCurrency);
    }

    private void OnBtnBuildLevelArrow(int direction)
    {
        if (direction != 0)
        {
            RefreshBuildLevel(m_CurrBuildLevel + Math.Sign(direction));
        }
    }

    // The button raises the hut's current level, whichever level the page shows.
    protected override void OnBtnLevelUp()
    {
        if (m_PlayerHut.BuildInfo.DRBuildLevel is not { } step)
        {
            return;
        }

        if (!ConditionMgr.Instance.IsMeetCondition(step.LvUpCondition))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/UpgradeNotReady"));
        }
        else if (GameResourceMgr.SatisfyResourceNum(step.ConsumedCurrency, isShowTip: true, isShowItemAccess: true))
        {
            m_PlayerHut.BuildLevelUp();
        }
    }

    private void CloseBuildLevel()
    {
        m_BuildLevelObj.ActiveSelf = false;
        m_BuildLevelUpConditionItems.Clear();
        m_BuildLevelUpConditionContainer.DestroyChildren();
        m_BuildLevelUpRewards.DestroyChildren();
    }
}
