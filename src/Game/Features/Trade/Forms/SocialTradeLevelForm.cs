/*
 * Fills the shared level-up form with the data of the stall. OnOpen and the subscribed events call
 * ShowLevel, which sets the current level and has the base class refresh. RefreshLevel then
 * compares the row of a level with the next one, lists each limit that grows, and shows the
 * conditions and price.
 */
namespace Vantry.Game;

/// <summary>The next level of the stall: its conditions and what it brings.</summary>
public sealed class SocialTradeLevelForm : CommonLevelUpForm
{
    /// <summary>
    /// Pairs the last part of a text key with a picture and the column to compare. The order here
    /// is the order on screen.
    /// </summary>
    private static readonly (string Term, string Picture, Func<DRSocialLevel, float> Of)[] s_Limits =
    [
        ("TotalSellCountAdd", CurrencyType.YuanBao.Picture, static row => row.TotalSell),
        ("SellCountAdd", "MainUI/Function/SocialTrade", static row => row.MaxLocalSell),
        ("FriendSellCountAdd", "Entrance/TradeRaft/base", static row => row.MaxVisitSell),
        ("EntertainCountAdd", "MainUI/Function/Friends", static row => row.ReceiveCount),
        ("VisitCountAdd", "MainUI/Function/OperateMap", static row => row.VisitCount),
        ("DividenRateAdd", "Friends/Gift/1", static row => row.Dividend),
    ];

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static SocialTradeMgr Trade => SocialTradeMgr.Instance;

    protected override bool ShowsLaterSteps => true;

    protected override UINode BuildScenery() =>
        Ui.Stack(SocialPlaces.Harbour.Stretched(0, 620), Raft.Create(2.4f).AtAnchor(0.5f, 1, 0, -60)).Stretched();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Takes the last row as the highest level, so the table must be in ascending order.
        m_MaxLevel = Tables.DTSocialLevel.DataList[^1].ID;
        ShowLevel();
        WhileOpen.Subscribe<SocialTradeLevelUpdateEventArgs>(_ => ShowLevel());
        Follow<SocialTradeChangedEventArgs>(ShowLevel);
        Follow<GainsAppliedEventArgs>(ShowLevel);
    }

    protected override void RefreshLevel(int level)
    {
        base.RefreshLevel(level);
        // Both rows are needed, as each gain is the difference between them.
        if (Tables.DTSocialLevel.GetOrDefault(level) is not { } row || Tables.DTSocialLevel.GetOrDefault(level + 1) is not { } next)
        {
            Log.Error($"集市等级表不存在等级为 {level} 的配置信息");
            return;
        }

        Page.Sign.SetTitle(Texts.Get("UI/SocialTradeHelp/Level", level + 1));
        foreach (var (term, picture, limitOf) in s_Limits)
        {
            // Limits that stay the same or drop aren't listed: 5 to 8 shows 3, while 5 to 5 shows
            // nothing.
            float more = limitOf(next) - limitOf(row);
            if (more > 0)
            {
                // The dividend is a fraction and is shown in percent: 0.1 to 0.15 gives 5%.
                // Rounding hides the float error of the subtraction.
                OpenResult(picture, Texts.Get($"UI/SocialTrade/{term}", term == "DividenRateAdd" ? $"{MathF.Round(more * 100)}%" : more));
            }
        }

        ShowLevelUpConditionMaterialsAndCurrency(
            row.LvUpCondition,
            level == Trade.Level ? PurseRules.PriceOf(Tables, row.ConsumedItem) : [],
            null
        );
    }

    protected override void OnBtnLevelUp()
    {
        if (CheckLevelUpAndShowTip())
        {
            Trade.LevelUp();
        }
    }

    private void ShowLevel()
    {
        // A level below 1 is shown as level 1.
        m_CurrLevel = Math.Max(1, Trade.Level);
        RefreshToCurrLevel();
        // Asks for the materials' counts separately and lets RecountMaterials update them when
        // they arrive.
        ItemMgr.Instance.CountElsewhere(
            PurseRules.PriceOf(Tables, Tables.DTSocialLevel.GetOrDefault(m_CurrLevel)?.ConsumedItem ?? 0).Select(static part => part.ID),
            RecountMaterials
        );
    }
}
