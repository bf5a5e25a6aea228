namespace Vantry.Game;

/// <summary>The travel level: what each level brings, and what the next one costs.</summary>
public sealed class TravelLevelUpForm : UGuiForm
{
    private static readonly (string Term, string Picture, Func<DRTravelLevel, int> Of)[] s_Limits =
    [
        ("TravelTicket", CurrencyType.TravelTicket.Picture, static row => row.MaxTicketCount),
        ("CanTravelElf", "MainUI/Function/ElfList", static row => row.MaxElfCount),
        ("TravelAction", "Travel/boots", static row => row.InitialPhysicalStrength),
        ("TravelFood", "HomeItem/711003", static row => row.FoodGrid),
        ("TravelLuckyCharm", CurrencyType.Exp.Picture, static row => row.LuckyCharmGrid),
        ("TravelShop", "MainUI/Function/ItemShop", static row => row.TravelShopGrid),
        ("TravelNewArea", "MainUI/Function/Travel", static row => row.UnlockNewArea),
    ];

    private ScenePage m_Page = null!;
    private LinearBox m_Benefits = null!;
    private LinearBox m_ConditionContainer = null!;
    private LinearBox m_MaterialContainer = null!;
    private RoundButton m_BtnLeftArrow = null!;
    private RoundButton m_BtnRightArrow = null!;
    private TextButton m_BtnLevelUp = null!;
    private int m_CurrLevel;
    private bool m_IsOnLevelUp;

    private static TravelMgr Travel => TravelMgr.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        m_Page = new ScenePage("...", Backdrops.Picture("PackageBigImg1/harbour"), 760) { MinHeight = 420, Close = Close };
        m_Page.Scene.With(Ui.Glow(520).CenteredAt(375, 390), new ElfView(Species.Petalpip, ElfBody.Cute, 380).StandingAt(375, 566));
        m_Page.Overlay.With(
            PageArrow.Create(-1, TurnPage).As(out m_BtnLeftArrow).CenteredAt(59, 440),
            PageArrow.Create(1, TurnPage).As(out m_BtnRightArrow).CenteredAt(691, 440)
        );
        var inside = Ui.Column(
            Ui.Row().As(out m_Benefits),
            Ui.Column().As(out m_ConditionContainer),
            Ui.Row().As(out m_MaterialContainer).Sized(0, 130)
        );
        inside.Gap = 14;
        m_Benefits.Gap = 10;
        m_ConditionContainer.Gap = 4;
        m_MaterialContainer.MainAlign = Align.Center;
        m_MaterialContainer.Gap = 24;
        m_Page.SetContent(inside);
        m_Page.SetButtons(Ui.Button("", Theme.Go, OnBtnLevelUp).As(out m_BtnLevelUp));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_IsOnLevelUp = false;
        WhileOpen.Subscribe<TravelLevelUpdateEventArgs>(_ =>
        {
            m_IsOnLevelUp = false;
            PlayUISound(SoundId.LevelUp);
            Effects.PlayInForm("MergeFiveEff", m_Page.Sign);
            ShowOwnStep();
        });
        // The player can get missing resources while the form is open.
        Follow<GameResourceUpdateEventArgs>(() => RefreshLevel(m_CurrLevel));
        ShowOwnStep();
    }

    // At the highest level, the form shows the last step.
    private void ShowOwnStep() =>
        RefreshLevel(Tables.DTTravelLevel.GetOrDefault(Travel.Level + 1) != null ? Travel.Level : Travel.Level - 1);

    private void TurnPage(int by) => RefreshLevel(m_CurrLevel + by);

    private void RefreshLevel(int level)
    {
        if (Tables.DTTravelLevel.GetOrDefault(level) is not { } row || Tables.DTTravelLevel.GetOrDefault(level + 1) is not { } next)
        {
            Log.Error($"旅行等级表不存在等级为 {level} 的配置信息");
            return;
        }

        m_CurrLevel = level;
        m_Page.Sign.SetTitle(Texts.Get("UI/Travel/TravelLevel", level + 1));
        m_BtnLeftArrow.ActiveSelf = level > 1;
        m_BtnRightArrow.ActiveSelf = Tables.DTTravelLevel.GetOrDefault(level + 2) != null;
        m_Benefits.DestroyChildren();
        foreach (var (term, picture, limitOf) in s_Limits)
        {
            int more = limitOf(next) - limitOf(row);
            if (more > 0)
            {
                m_Benefits.Add(LevelGain.Create(picture, Texts.Get($"UI/Travel/{term}", more)).Sized(0, 160));
            }
        }

        m_ConditionContainer.DestroyChildren();
        row.LvUpCondition.ForEach(condition => m_ConditionContainer.Add(new CommonConditionItem(condition)));
        m_MaterialContainer.DestroyChildren();
        bool isOwn = level == Travel.Level;
        foreach (var material in isOwn ? Travel.Materials : [])
        {
            int owned = Travel.CountOf(material.ID);
            m_MaterialContainer.Add(
                Needs.Create(
                    material.ID,
                    owned,
                    material.Num,
                    110,
                    () => GameEntry.UI.OpenItemAccessForm(material.ID, isShowExchange: false, material.Num - owned)
                )
            );
        }

        m_BtnLevelUp.ActiveSelf = Travel.Level <= level;
        m_BtnLevelUp.Color = isOwn && Travel.CanLevelUp() ? Theme.Go : Theme.Off;
        m_BtnLevelUp.ShowPrice((int)CurrencyType.Gold, row.ConsumedCoin);
    }

    private void OnBtnLevelUp()
    {
        if (!m_IsOnLevelUp && CheckNeeds())
        {
            m_IsOnLevelUp = true;
            Travel.LevelUp(() => m_IsOnLevelUp = false);
        }
    }

    // If something is missing, the player is told what.
    private bool CheckNeeds()
    {
        if (m_CurrLevel != Travel.Level)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Travel/TravelLevel/Unlock", m_CurrLevel));
            return false;
        }

        if (Travel.DRTravelLevel is not { } row || !ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition))
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.Unmet);
            return false;
        }

        if (Travel.Materials.Find(static part => Travel.CountOf(part.ID) < part.Num) is { } missing)
        {
            TipsForm.ShowMessage(Texts.Get("Common/ItemInsufficient", GameResourceMgr.GetResourceName(missing.ID)));
            GameEntry.UI.OpenItemAccessForm(missing.ID, isShowExchange: false, missing.Num - Travel.CountOf(missing.ID));
            return false;
        }

        return Prices.EnsureCanPay((int)CurrencyType.Gold, row.ConsumedCoin);
    }
}
