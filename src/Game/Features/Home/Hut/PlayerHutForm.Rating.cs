namespace Vantry.Game;

// The page with the hut's levels, and what visitors say of the street at each of them.
public sealed partial class PlayerHutForm
{
    private readonly List<CommonConditionItem> m_BuildLevelUpConditionItems = [];
    private UINode m_BuildLevelObj = null!;
    private Button m_BtnBuildLevelLeftArrow = null!, m_BtnBuildLevelRightArrow = null!;
    private LinearBox m_BuildLevelUpRewards = null!, m_BuildLevelUpConditionContainer = null!;
    private Text m_TxtBuildLevel = null!, m_TxtBuildEvaluate = null!, m_TxtBuildLevelUpProgress = null!, m_LevelMaxState = null!;
    private Bar m_ImgComfort = null!;
    private FaceButton m_CanLevelUpState = null!;
    private int m_CurrBuildLevel;

    private UINode BuildRating()
    {
        var content = Ui.Column(
            Ui.Stack(PageArrow.Create(-1, OnBtnBuildLevelArrow, 64).As(out m_BtnBuildLevelLeftArrow).At(0, 0.5f),
                PageArrow.Create(1, OnBtnBuildLevelArrow, 64).As(out m_BtnBuildLevelRightArrow).At(1, 0.5f),
                Ui.Text("", Role.Heading, 0.5f).As(out m_TxtBuildLevel).Sized(520, 40).At(0.5f, 1),
                Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtBuildEvaluate).Sized(520, 66).At(0.5f, 0)).Sized(0, 108),
            Ui.Row(Ui.Picture("EntityUI/Comfort", 52), new Bar(Theme.Go).As(out m_ImgComfort).Sized(0, 32).Growing(),
                Ui.Button(Texts.Get("UI/PlayerHut/Furnish"), Theme.Go, static () => GameEntry.UI.OpenItemAccessForm((int)CurrencyType.Comfort))
                    .Named("BtnFurnish").Sized(170, 58)).Sized(0, 60),
            Ui.Row().As(out m_BuildLevelUpRewards).Sized(0, 132),
            Ui.Row(Ui.Text(Texts.Get("UI/LevelExplain/Needs"), Role.Heading).Growing(), Ui.Text("", Role.Heading).As(out m_TxtBuildLevelUpProgress)).Sized(0, 38),
            Ui.Column().As(out m_BuildLevelUpConditionContainer));
        (content.Gap, m_BuildLevelUpConditionContainer.Gap) = (12, 2);
        return Ui.Stack(content.Over(0, 100),
            Ui.Button("", Theme.Buy, OnBtnLevelUp).As(out m_CanLevelUpState).Named("BtnLevelUp").Sized(420, 90).At(0.5f, 0),
            Ui.Text(Texts.Get("Common/LevelMax"), Role.Heading, 0.5f).As(out m_LevelMaxState).Sized(420, 60).At(0.5f, 0, 0, 14)).As(out m_BuildLevelObj).Over();
    }

    private void OpenRating()
    {
        WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(m_CanLevelUpState, "LevelUp")
        {
            StartNode = m_PlayerHut.RedDot, Corner = new Vector2(-6, -8)
        });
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
        (m_BtnBuildLevelLeftArrow.ActiveSelf, m_BtnBuildLevelRightArrow.ActiveSelf) = (level > 1, level + 1 < build.MaxLevel);
        m_TxtBuildLevel.Value = Texts.Get("UI/PlayerHut/HomeRating/Rating", level + 1);
        m_TxtBuildEvaluate.Value = Texts.Get($"UI/HomeLevel/Desc/{level + 1}");
        ShowGains(levels.Get(build.BuildID, level + 1));
        var step = levels.Get(build.BuildID, level);
        RefreshComfort(step?.LvUpCondition.Find(static condition => condition.Condition == Condition.Comfort)?.C ?? 0);
        foreach (var condition in step?.LvUpCondition ?? [])
        {
            m_BuildLevelUpConditionItems.Add(m_BuildLevelUpConditionContainer.Add(new CommonConditionItem(condition)));
        }
        m_TxtBuildLevelUpProgress.Value = $"{m_BuildLevelUpConditionItems.Count(static item => item.IsMeetCondition)}/{m_BuildLevelUpConditionItems.Count}";
        m_LevelMaxState.ActiveSelf = m_PlayerHut.BuildInfo.Level >= build.MaxLevel;
        m_CanLevelUpState.ActiveSelf = level == m_PlayerHut.BuildInfo.Level && !m_LevelMaxState.ActiveSelf;
        m_CanLevelUpState.Color = m_BuildLevelUpConditionItems.TrueForAll(static item => item.IsMeetCondition) ? Theme.Buy : Theme.Off;
        var price = step?.ConsumedCurrency;
        m_CanLevelUpState.Icon = price == null ? null : Sprites.Get(UIExtension.GetUIEntityAssetName(price.ID));
        m_CanLevelUpState.Label = Texts.Get("Common/LevelUp") + (price == null ? "" : "  " + GameUtility.ConversionUnitOfQuantity(price.Num, 4));
    }

    // Buildings are listed first. A level that unlocks none still raises the comfort.
    private void ShowGains(DRBuildLevel? next)
    {
        foreach (int id in next?.UnlockItem ?? [])
        {
            m_BuildLevelUpRewards.Add(LevelGain.Create(UIExtension.GetUIEntityAssetName(id), Texts.Get("Common/Unlock1", GameResourceMgr.GetResourceName(id))));
        }
        if (m_BuildLevelUpRewards.Children.Count == 0)
        {
            foreach (var attr in next?.Attr.Where(static attr => attr.Attr_Ref != null) ?? [])
            {
                m_BuildLevelUpRewards.Add(LevelGain.Create(attr.Attr_Ref!.Icon, attr.Attr_Ref.GetDesc((float)attr.Num)));
            }
        }
    }

    // Shows the comfort of the whole street and the next goal: that of this level, or else the lowest one of a later level or a fog area.
    private void RefreshComfort(int goal)
    {
        var tables = GameEntry.ConfigTable.Tables;
        int comfort = UserDataManager.Instance.GetComfort();
        int next = goal > 0 ? goal : tables.DTBuildLevel.DataList.Where(row => row.BuildID == m_PlayerHut.BuildDef.BuildID).SelectMany(static row => row.LvUpCondition)
            .Where(static condition => condition.Condition == Condition.Comfort).Select(static condition => condition.C)
            .Concat(tables.DTFogArea.DataList.Where(static area => area.UnlockCondition == Condition.Comfort1)
                .Select(static area => int.Parse(area.ConditionParam, CultureInfo.InvariantCulture)))
            .Where(needed => needed > comfort).DefaultIfEmpty().Min();
        m_ImgComfort.Value = next > 0 ? Math.Min(1, comfort / (float)next) : 1;
        m_ImgComfort.Caption = next > 0 ? $"{comfort}/{next}" : $"{comfort}";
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
            TipsForm.ShowMessage(Texts.Say("未满足所有升级条件"));
        }
        else if (GameResourceMgr.SatisfyResourceNum(step.ConsumedCurrency, true, true))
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
