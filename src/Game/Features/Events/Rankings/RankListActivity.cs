/*
 * Keeps the rankings and their lists as the server sends them, and moves them through start, end
 * and close by the clock. ParseInfo builds the whole state from a full reply, and
 * RefreshActivityData merges the reply for a single list into it. Task counts arrive through
 * VerifyTaskByServer, first as progress towards entering a list and then as its score. Update
 * compares each moment with the time of the previous run, and views learn of changes through
 * RankListActivityViewUpdateEventArgs. Red dots point to affordable goods in the shop that opens
 * between a list's end and its close.
 */
using Activity;

namespace Vantry.Game;

internal sealed class RankingsFeature : Feature
{
    public RankingsFeature()
    {
        AddActivity(static () => new RankListActivity());
        // The conditions are read anew from OpenConditions on each call, so they follow lists that
        // start, close or are entered. The pair of list and condition identifies a task, as one
        // condition may occur in several lists.
        GameTaskMgr.AddOwner(
            TaskOwner.RankList,
            static () =>
                Activity.OpenConditions.Select(static each =>
                    ((ConditionParam?)each.Asked, (each.IndexId, Condition: (int)each.Asked.Condition))
                ),
            static sent => (sent.IndexId, sent.Condition),
            static (task, count) => Activity.VerifyTaskByServer(task.IndexId, task.Condition, count)
        );
        // Counts of this owner carry their own list and condition, and end in the same method as
        // those above.
        GameTaskMgr.AddOwner(TaskOwner.RankIndex, static each => Activity.VerifyTaskByServer(each.IndexId, each.Condition, each.Count));
    }

    private static RankListActivity Activity => ActivityMgr.Instance.Get<RankListActivity>();
}

/// <summary>The open rankings, each with one or more lists.</summary>
public sealed record RankListActivityInfo(int StartTime, int EndTime) : ActivityInfoBase(StartTime, EndTime)
{
    /// <summary>
    /// By ActivityId. Rankings that haven't started yet are included, so readers that need open
    /// ones go through StartedRankings.
    /// </summary>
    public Dictionary<int, ACTIVITY_RANKING> ActivityDicts { get; } = [];

    /// <summary>The lists that aren't closed yet. Some begin later than their ranking.</summary>
    public Dictionary<string, ACTIVITY_RANKING_INFO_ONE> RankInfoDicts { get; } = [];

    /// <summary>
    /// The order by RankId matters: callers that take the first list get the started one with the
    /// lowest RankId.
    /// </summary>
    public IEnumerable<ACTIVITY_RANKING_INFO_ONE> ListsOf(int activityId) =>
        RankInfoDicts.Values.Where(list => list.IsStart && list.ActivityId == activityId).OrderBy(static list => list.RankId);
}

/// <summary>
/// Rankings, which a player enters by meeting a condition. After the end there is a day to spend the currency that was earned.
/// </summary>
public sealed class RankListActivity()
    : ActivityBase<RankListActivityInfo, S_ACTIVITY_RANKING_INFO>(GameFunctionType.RankActivity, static () => new C_ACTIVITY_RANKING_INFO())
{
    private const string c_ExchangeDot = "Exchange";

    /// <summary>
    /// Currencies of the products that CanExchange has looked at. A gain in any other currency
    /// doesn't cause a new check of the shops.
    /// </summary>
    private readonly HashSet<int> m_NeedCheckCurrencyTypes = [];
    /// <summary>
    /// The time up to which Update has handled starts, ends and closes; ParseInfo also sets it.
    /// </summary>
    private int m_LastUpdate;
    /// <summary>
    /// Keeps RefreshRedDot from subscribing again each time it runs.
    /// </summary>
    private bool m_IsListening;

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();

    public override IEnumerable<ActivityContainerFormItemModel> GetActivityContainerFormItemModel() =>
        StartedRankings.Select(each => new ActivityContainerFormItemModel(
            ActivityType,
            each.ActivityId,
            Texts.Get(each.RankingName),
            DRActivity?.IconPath ?? "",
            [RedDotOf(each.ActivityId).RelativePath]
        ));

    public override int GetActivityInfoStartTime(int childActivityId) => Find(childActivityId)?.StartAt ?? 0;

    /// <summary>When scores stop counting, as on the ranking's page.</summary>
    public override int GetActivityInfoEndTime(int childActivityId) =>
        ActivityInfo?.ListsOf(childActivityId).FirstOrDefault(static list => Now < list.EndAt)?.EndAt ?? Find(childActivityId)?.EndAt ?? 0;

    /// <summary>
    /// The length check is needed because TrueForAll is true for an empty array, so a ranking with
    /// no started list would count as over. With lists that end at 100 and 200, the result is false
    /// at 150 and true at 200.
    /// </summary>
    public override bool IsOver(int childActivityId) =>
        ActivityInfo?.ListsOf(childActivityId).ToArray() is { Length: > 0 } lists
        && Array.TrueForAll(lists, static list => list.EndAt <= Now);

    /// <summary>Until the player has entered a ranking, a tap on its booth shows the announcement.</summary>
    public override bool NeedActivityContainerFormItemClickAction(int childActivityId) => Find(childActivityId) is { EnterStatus: 0 };

    public override void ActivityContainerFormItemClickAction(int childActivityId)
    {
        if (Find(childActivityId) is { } ranking)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.GeneralActivityStartForm,
                CreateStartParam(
                    ranking,
                    HideNewUnlockRedDot,
                    isWanted =>
                    {
                        // Looks the list up again, because the state may have changed while the
                        // announcement was open.
                        if (isWanted && ActivityInfo?.ListsOf(childActivityId).FirstOrDefault() is { } list)
                        {
                            TellHowToEnter(list);
                            WayToEnter(list)?.Invoke();
                        }
                    }
                )
            );
        }
    }

    public static void TellHowToEnter(ACTIVITY_RANKING_INFO_ONE list)
    {
        if (HowToEnter(list) is { Length: > 0 } condition)
        {
            TipsForm.ShowMessage(condition);
        }
    }

    // The condition that the player still has to meet to enter, or the message that the ranking has ended.
    private static string HowToEnter(ACTIVITY_RANKING_INFO_ONE list)
    {
        // Comes before the conditions, since meeting them is of no use once the list has ended.
        if (Now >= list.EndAt)
        {
            return Texts.Get("UITips/RankTimeIsUp");
        }

        if (FindMissingCondition(list) is not var (asked, count))
        {
            return "";
        }

        string condition = Texts.Get(Tables.DTConditionDef[asked.Condition].KeyDesc, count, asked.C);
        return Texts.Get("UI/RankActivity/Condition", condition);
    }

    // Leads to where the player can do what is missing, such as a restaurant that still lies in ruins; null if that can be done anywhere.
    private static Action? WayToEnter(ACTIVITY_RANKING_INFO_ONE list) =>
        Now < list.EndAt ? ConditionMgr.Instance.GetJumpAction(FindMissingCondition(list)?.Asked) : null;

    /// <summary>
    /// Returns the first unmet condition in the order of the table, with the progress so far. If 10
    /// are asked for and 3 are done, the result holds 3; at 10 the search moves on to the next
    /// condition.
    /// </summary>
    private static (ConditionParam Asked, int Count)? FindMissingCondition(ACTIVITY_RANKING_INFO_ONE list)
    {
        foreach (var asked in Tables.DTRankConfig[list.RankId].EnterRankCondition)
        {
            var progress = list.EnterConditionList.FirstOrDefault(each => each.Condition == (int)asked.Condition);
            // Without a progress entry the comparison with null is false, so that condition is
            // passed over here, whereas VerifyTaskByServer treats it as unmet.
            if (progress?.Count < asked.C)
            {
                return (asked, progress.Count);
            }
        }

        return null;
    }

    /// <summary>
    /// Serves both the announcement on a tap and the popup after entering. The condition and the
    /// way to it are filled in only while EnterStatus is 0. If no list has started, the condition
    /// and the prize stay empty.
    /// </summary>
    private GeneralActivityStartFormParam CreateStartParam(ACTIVITY_RANKING ranking, Action? onOpen, Action<bool> onClose)
    {
        var list = ActivityInfo?.ListsOf(ranking.ActivityId).FirstOrDefault();
        return new GeneralActivityStartFormParam(
            Texts.Get(ranking.RankingName),
            Texts.Get(ranking.RankingDesc),
            ranking.PreviewImg,
            OnOpen: onOpen,
            OnClose: onClose
        )
        {
            Condition = ranking.EnterStatus == 0 && list != null ? HowToEnter(list) : "",
            HasWay = ranking.EnterStatus == 0 && list != null && WayToEnter(list) != null,
            FirstPrize =
                list != null && RankRewardInfo.Of(list.RankId).FirstOrDefault()?.DRRewardGroup is { } prize
                    ? RewardInfoManager.GetRewardInfoByRewardGroupId(prize.ID)
                    : [],
        };
    }

    /// <summary>
    /// Stores the progress of a condition. If all conditions of a list are met, asks the server whether the player has entered it.
    /// </summary>
    public void VerifyTaskByServer(string indexId, int condition, int completeCount)
    {
        if (!IsUnlock || ActivityInfo?.RankInfoDicts.GetValueOrDefault(indexId) is not { } list)
        {
            return;
        }

        // Once the list is entered, OpenConditions asks for the ranking's own condition, so the
        // count is the score and the server needn't be asked.
        if (list.EnterStatus != 0)
        {
            list.Score = completeCount;
            return;
        }

        // The count is a total that replaces the old one, not an increment.
        foreach (var each in list.EnterConditionList.Where(each => each.Condition == condition))
        {
            each.Count = completeCount;
        }

        // If 5 and 2 are asked for, progress of 5 and 1 isn't enough, while 5 and 2 sends the
        // request. EnterStatus isn't changed here; it changes when the reply replaces the list.
        if (
            Tables
                .DTRankConfig[list.RankId]
                .EnterRankCondition.All(asked =>
                    list.EnterConditionList.Any(each => each.Condition == (int)asked.Condition && each.Count >= asked.C)
                )
        )
        {
            RefreshActivityData(indexId);
        }
    }

    /// <summary>Updates the red dot for products in a ranking's shop that the player can afford.</summary>
    public void UpdateDot(string? indexId)
    {
        // Null or "" stands for all lists, whose currencies are then collected from scratch. For a
        // single list the set is kept, as it also holds the currencies of the others.
        if (string.IsNullOrEmpty(indexId))
        {
            m_NeedCheckCurrencyTypes.Clear();
        }

        foreach (var list in Lists.Where(list => string.IsNullOrEmpty(indexId) || list.IndexId == indexId))
        {
            var row = Tables.DTRankConfig[list.RankId];
            if (row is not { RankType: RankType.GlobalRank, Store: > 0, Store_Ref.Type: var type })
            {
                continue;
            }

            // Turns the dot off at once; only the shop's answer can turn it on again. With EndAt
            // 1000 and CloseAt 5000, the shop is asked from 1000 up to 4999.
            SetExchangeDot(list, 0);
            // Only players who have entered the ranking can open its shop.
            if (list.EndAt <= Now && Now < list.CloseAt && list.EnterStatus != 0)
            {
                ExchangeMgr.Instance.C_GET_STORE_SHOP(
                    type,
                    () =>
                    {
                        // CanExchange also records currencies as a side effect, up to the first
                        // product that passes.
                        var goods = ExchangeMgr.Instance.GetShopInfoByShopId(type, row.Store)?.GoodsList ?? [];
                        SetExchangeDot(list, goods.ToArray().Any(CanExchange) ? 1 : 0);
                    }
                );
            }
        }
    }

    protected override IEnumerable<int> ChildActivityIds => StartedRankings.Select(static each => each.ActivityId);

    /// <summary>
    /// Runs while ActivityInfo still holds the previous state, which is needed to find the rankings
    /// that are gone. Null means that no ranking is running or to come.
    /// </summary>
    protected override RankListActivityInfo? ParseInfo(S_ACTIVITY_RANKING_INFO reply)
    {
        ACTIVITY_RANKING[] all = [.. reply.ActivityList.Where(static each => each.EndAt > Now).OrderBy(static each => each.StartAt)];
        if (all.Length == 0)
        {
            return null;
        }

        // The span starts with the earliest ranking and ends with the latest end among those
        // started. At 100, rankings of 50–200, 80–300 and 150–900 give 50–300. The first one
        // counts even if it lies ahead, so Max has at least one value.
        var info = new RankListActivityInfo(
            all[0].StartAt,
            all.Where(static (each, i) => i == 0 || each.StartAt <= Now).Max(static each => each.EndAt)
        );
        foreach (var each in all)
        {
            info.ActivityDicts[each.ActivityId] = each;
        }

        foreach (int ended in ActivityInfo?.ActivityDicts.Keys.Except(info.ActivityDicts.Keys).ToArray() ?? [])
        {
            End(ended);
        }

        // Lists without a row in the table are dropped, because other methods index the table by
        // RankId without a check.
        foreach (var list in reply.List.Where(static list => list.CloseAt > Now && Tables.DTRankConfig.GetOrDefault(list.RankId) != null))
        {
            info.RankInfoDicts[list.IndexId] = list;
        }

        // Moments up to now are already part of this state, so Update must not report them as new.
        m_LastUpdate = Now;
        return info;
    }

    protected override void RefreshRedDot()
    {
        if (!m_IsListening)
        {
            m_IsListening = true;
            Scope.Subscribe<CurrencyUpdateEventArgs>(OnCurrencyUpdate);
        }

        UpdateDot(null);
    }

    protected internal override void Update(int now)
    {
        int last = m_LastUpdate;
        var info = ActivityInfo!;
        m_LastUpdate = now;
        // The range leaves out the last run and includes this one, so a moment is caught once even
        // if runs are far apart. From 100 to 105, a time of 101 or 105 counts, and 100 doesn't.
        bool IsJustReached(int time) => last < time && time <= now;
        // Works on a copy, because closed lists are removed inside the loop.
        foreach (var list in info.RankInfoDicts.Values.ToArray())
        {
            // Tested before the end: if both fall between two runs, the list is just closed and
            // its shop isn't asked for.
            if (IsJustReached(list.CloseAt))
            {
                SetExchangeDot(list, 0);
                info.RankInfoDicts.Remove(list.IndexId);
                GameEntry.Event.Fire(this, RankListActivityViewUpdateEventArgs.Create(list.ActivityId, ""));
            }
            else if (IsJustReached(list.EndAt))
            {
                // The shop opens at this moment, so the dot is worked out for this list.
                UpdateDot(list.IndexId);
                GameEntry.Event.Fire(this, RankListActivityViewUpdateEventArgs.Create(list.ActivityId, list.IndexId));
            }
            else if (!list.IsStart && list.StartAt <= now)
            {
                // Set before the reply arrives, or each run until then would send another request.
                // Unlike the other cases this one relies on the flag, so a start that was missed
                // is still caught up.
                list.IsStart = true;
                RefreshActivityData(list.IndexId);
            }
        }

        foreach (var ranking in info.ActivityDicts.Values.Where(each => IsJustReached(each.EndAt)).ToArray())
        {
            // Other rankings stay open.
            info.ActivityDicts.Remove(ranking.ActivityId);
            // The ranking is already out of the dictionary here, so a late shop answer finds
            // nothing and can't bring the dot back.
            End(ranking.ActivityId);
        }

        // A full refresh is needed because ParseInfo leaves later rankings that haven't started
        // out of the overall end time.
        if (info.ActivityDicts.Values.Any(each => IsJustReached(each.StartAt)))
        {
            Refresh();
        }
    }

    /// <summary>
    /// Removes what a finished ranking leaves on screen: its branch of red dots and its view in the
    /// container form. Does nothing for the view if that form isn't open.
    /// </summary>
    private void End(int activityId)
    {
        RedDot?.RemoveChild($"{activityId}");
        (GameEntry.UI.GetUIForm(UIFormId.ActivityRegularContainerForm) as ActivityContainerForm)?.CloseViewOrFormByActivityType(
            ActivityType,
            activityId
        );
    }

    private IEnumerable<ACTIVITY_RANKING> StartedRankings =>
        (ActivityInfo?.ActivityDicts.Values.ToArray() ?? []).Where(static each => each.StartAt <= Now).OrderBy(static each => each.EndAt);

    // What the lists count: before the player has entered, the conditions for that, then the score.
    internal IEnumerable<(string IndexId, ConditionParam Asked)> OpenConditions =>
        Lists.SelectMany(static list =>
        {
            var row = Tables.DTRankConfig[list.RankId];
            // This switch must match the one in VerifyTaskByServer, which takes the count as
            // progress while EnterStatus is 0 and as the score afterwards.
            var conditions = list.EnterStatus == 0 ? row.EnterRankCondition : [row.RankCondition!];
            return conditions.Select(asked => (list.IndexId, asked));
        });

    /// <summary>
    /// Empty while the feature is locked. The array is a snapshot, so the dictionary may change
    /// while a caller goes through it. Lists that have ended but not closed are included.
    /// </summary>
    private IEnumerable<ACTIVITY_RANKING_INFO_ONE> Lists =>
        IsUnlock ? ActivityInfo?.RankInfoDicts.Values.Where(static list => list.IsStart).ToArray() ?? [] : [];

    private ACTIVITY_RANKING? Find(int activityId) => ActivityInfo?.ActivityDicts.GetValueOrDefault(activityId);

    private void RefreshActivityData(string indexId) =>
        Scope.Ask(
            new C_ACTIVITY_RANKING_INFO { IndexId = indexId },
            (S_ACTIVITY_RANKING_INFO reply) =>
            {
                // The rankings may be gone by the time the reply arrives.
                if (ActivityInfo is not { } info)
                {
                    return;
                }

                // Lists are stored first, because the announcement below reads its condition and
                // prize from them.
                foreach (var list in reply.List)
                {
                    info.RankInfoDicts[list.IndexId] = list;
                }

                // Picks rankings that go from not entered to entered with this reply; others in
                // the reply are ignored.
                foreach (
                    var ranking in reply.ActivityList.Where(ranking =>
                        ranking.EnterStatus == 1 && info.ActivityDicts.GetValueOrDefault(ranking.ActivityId) is { EnterStatus: 0 }
                    )
                )
                {
                    // Stored before the announcement, so that a further reply with the same status
                    // doesn't announce it twice.
                    info.ActivityDicts[ranking.ActivityId] = ranking;
                    FirstStartRank(ranking);
                }

                // Fired in a loop of its own, after all lists and rankings are stored, so that
                // listeners don't see a half-updated state.
                foreach (var list in reply.List)
                {
                    GameEntry.Event.Fire(this, RankListActivityViewUpdateEventArgs.Create(list.ActivityId, list.IndexId));
                }
            }
        );

    // Announces a ranking that the player has just entered.
    private void FirstStartRank(ACTIVITY_RANKING ranking) =>
        GameEntry.UIPopupMgr.AddPopup(
            new UIPopupParams(UIFormId.GeneralActivityStartForm) { IsStillNeeded = () => Find(ranking.ActivityId) != null },
            CreateStartParam(
                ranking,
                null,
                isWanted =>
                {
                    if (isWanted)
                    {
                        ChannelListManager.Instance.JumpUIForm(
                            UIFormId.ActivityRegularContainerForm,
                            new ActivityBaseViewParam(ActivityType, ranking.ActivityId)
                        );
                    }
                }
            )
        );

    private void SetExchangeDot(ACTIVITY_RANKING_INFO_ONE list, int value)
    {
        // The shop's answer may arrive after the ranking has ended.
        if (IsUnlock && Find(list.ActivityId) != null)
        {
            // The path is ranking, list, then shop. GetOrAddChild creates what is missing, so
            // without the check above it would bring back a branch that End has removed.
            RedDotOf(list.ActivityId).GetOrAddChild($"{list.RankId}").GetOrAddChild(c_ExchangeDot).ChangeValue(value);
        }
    }

    private bool CanExchange(GameExpand.STORE_SHOP_GOODS goods)
    {
        if (Tables.DTStoreProduct.GetOrDefault(goods.GoodsId) is not { } row)
        {
            return false;
        }

        // Recorded before the price is checked, since a product that is still too dear is the one
        // whose currency must be watched.
        m_NeedCheckCurrencyTypes.Add(row.CostCurrency);
        // A Max of 0 means no limit, and a CostCurrency of 0 skips the price check. With a Max of
        // 3 and 3 bought, the result is false whatever the player owns.
        return (row.Max == 0 || goods.PurchaseQuantity < row.Max)
            && (row.CostCurrency == 0 || GameResourceMgr.SatisfyResourceNum(row.CostCurrency, row.CostCount));
    }

    private void OnCurrencyUpdate(CurrencyUpdateEventArgs e)
    {
        // Only a gain can make a product affordable, so spending doesn't ask the shops again.
        if (e.addCount > 0 && m_NeedCheckCurrencyTypes.Contains((int)e.CurrencyType))
        {
            UpdateDot(null);
        }
    }
}
