/*
 * Supplies PassForm with the data of the running season. The base class builds the layout, then
 * reads the properties overridden here when it opens and refreshes; they take their values from
 * Passes.BPData through Season. The task type held in m_TaskType links the tabs, the list that
 * Tasks returns and the request that claims task rewards, so the three have to agree. A change of
 * day triggers a refresh on top of the events that the base class follows.
 */
using Activity;

namespace Vantry.Game;

/// <summary>The season's pass, with buttons to its shop and its exchange.</summary>
public sealed class BattlePassForm() : PassForm(GameFunctionType.BattlePass)
{
    private int m_TaskType = PassRules.Daily;

    protected override (string Title, string Line, int Hero, (int Id, string Caption)[] Others) Showcase
    {
        get
        {
            string[] title = Season.Bp1ActText.Split('|');
            // The caption pairs take the first and the last id of the list: "a;b" gives a and b,
            // while a single entry appears under both captions.
            int[] others = [.. Season.Bp1ShowItem.Split(';').Select(SeasonLook.IdOf)];
            return (
                title[0],
                title.ElementAtOrDefault(1) ?? "",
                SeasonLook.IdOf(Season.Bp1ShowElf),
                [(others[0], Season.Bp1ShowItem1Text), (others[^1], Season.Bp1ShowItem2Text)]
            );
        }
    }

    protected override UINode Scene => SeasonLook.Create(Season.Bp1EntranceStyle);
    protected override int Tier => Season.Bp1PayType;
    protected override int Level => Passes.BP1_Level;
    protected override int Exp => Season.Bp1Exp;
    protected override long EndAt => Season.Bp1EndAt;
    protected override (int Paid, int Luxury) Products => (Season.Bp1UpgradePackId, Season.Bp1LuxuryPackId);

    /// <summary>
    /// Both sides of a row compare the same level with their own claimed level. At level 5 with
    /// paid rewards claimed up to 3, rows 1 to 3 are taken, 4 and 5 are ready, and 6 is still
    /// ahead.
    /// </summary>
    protected override List<BattlePassRewardModel> Rewards =>
        [
            .. Season.Bp1RewardList.Select(static row => new BattlePassRewardModel(
                row.Level,
                Passes.BP1_IsPay,
                BattlePassRewardData.ForLevel(
                    row.Level,
                    Passes.BP1_Level,
                    Season.Bp1PayRewardLevel,
                    RewardInfoManager.ParseRewardString(row.RewardPay)
                ),
                BattlePassRewardData.ForLevel(
                    row.Level,
                    Passes.BP1_Level,
                    Season.Bp1FreeRewardLevel,
                    RewardInfoManager.ParseRewardString(row.RewardFree)
                )
            )),
        ];

    protected override IEnumerable<ACTIVITY_BP_TASK> Tasks => m_TaskType == PassRules.Daily ? Season.DayTaskList : Season.ChallengeTaskList;

    protected override string[] TaskRedDotPaths => ["DailyTask", "BPTask"];

    protected override UINode TaskHead
    {
        get
        {
            var tabs = Ui.Tabs(
                i =>
                {
                    // Tabs count from 0 and task types from 1, so the first tab selects type 1.
                    // The type must be set before Show, which reads Tasks.
                    m_TaskType = i + 1;
                    Show(false);
                },
                Texts.Get("Pass/EveryDay"),
                Texts.Get("Pass/AllSeason")
            );
            // Matches paths to tabs by position, so TaskRedDotPaths must keep the order of the tab
            // captions and can't be longer than the row of tabs.
            for (int i = 0; i < TaskRedDotPaths.Length; i++)
            {
                AddRedDot((UINode)tabs.Children[i], TaskRedDotPaths[i]);
            }

            return tabs;
        }
    }

    /// <summary>
    /// Falls back to a new, unfilled object while there is no season data, so the properties above
    /// can read it without null checks.
    /// </summary>
    private static ACTIVITY_BP1 Season => Passes.BPData ?? new ACTIVITY_BP1();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Follow<BattlePassCrossDayEventArgs>(() => Show(true));
    }

    protected override void BuildSides(UINode sheet)
    {
        var shop = Ui.Button(Texts.Get("Function/ItemShop"), Theme.Calm, static () => GameEntry.UI.OpenUIForm(UIFormId.BattlePassShopForm))
            .Named("BtnShop")
            .FromTopLeft(396, 34, 144, 52);
        AddRedDot(shop, "Shop");
        sheet.With(
            shop,
            Ui.Button(Texts.Get("Common/Btn/Exchange"), Theme.Calm, static () => GameEntry.UI.OpenUIForm(UIFormId.BattlePassExchangeForm))
                .Named("BtnExchange")
                .FromTopLeft(552, 34, 144, 52)
        );
    }

    protected override void RewardOnClick() => Passes.C_ACTIVITY_BP_GET_REWARD();

    protected override void OpenPayPage() => GameEntry.UI.OpenUIForm(UIFormId.BattlePassPayForm);

    protected override void OnClickTask() => Passes.C_ACTIVITY_BP_GET_TASK_REWARD(PassRules.Season, m_TaskType);
}
