/*
 * Registers the ball game with the activity and task systems, and keeps the event's data for its
 * forms. ParseInfo turns each info answer into the settlement time, packs, tasks, shop and watched
 * adverts. It takes over the server's saved games only if moves were lost or another run has
 * begun. The forms call the request methods, whose answers update this data and report back
 * through a callback or OnChanged. RefreshRedDot derives the dots from the same data.
 */
using Activity;

namespace Vantry.Game;

internal sealed class BallsFeature : Feature
{
    public BallsFeature()
    {
        AddActivity(static () => new MatchSuperElevenActivity());
        // The functions look the activity up when they are called, so registering them needs no
        // existing activity.
        GameTaskMgr.AddOwner(
            TaskOwner.MatchSuperEleven,
            static () => Activity.Tasks.Keys,
            static (task, count) => Activity.VerifyTaskByServer(task, count)
        );
    }

    private static MatchSuperElevenActivity Activity => ActivityMgr.Instance.Get<MatchSuperElevenActivity>();
}

/// <summary>The ball game, which runs for a week: its data, and the requests of its forms.</summary>
public sealed partial class MatchSuperElevenActivity()
    : ActivityBase<ActivityInfoBase, S_ACTIVITY_MERGE_WATERMELON_INFO>(
        GameFunctionType.MatchSuperEleven,
        static () => new C_ACTIVITY_MERGE_WATERMELON_INFO()
    )
{
    private const string c_TaskDot = "Task";
    private const string c_ShopDot = "Shop";

    /// <summary>
    /// Set after a reconnection or a refused move: the next info answer may then replace the saved
    /// games. ParseInfo clears it once they are loaded, but leaves it set while a move is still
    /// unanswered.
    /// </summary>
    private bool m_HasLostMoves;

    /// <summary>When the game ends. After that the player can only exchange the coins.</summary>
    public int SettlementTime { get; private set; }
    public bool IsPlayable => IsUnlock && TimeUtility.GetClientEpochTimestamp() < SettlementTime;

    public List<SeverShopData> Packs { get; } = [];
    public Dictionary<int, CommonTaskInfo> Tasks { get; } = [];
    public ExchangeShopInfo? ExchangeShopInfo { get; private set; }

    /// <summary>The adverts watched today: see <see cref="BallRules.AdvertOf"/>.</summary>
    public List<int> ViewedAds { get; } = [];
    /// <summary>
    /// Also true while there are no tasks at all.
    /// </summary>
    public bool IsCompleteAllTask => Tasks.Values.All(static task => task.Status == TaskState.Claimed);

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public void ReceiveTaskReward(Action onReceiveTaskReward) =>
        Scope.Claim(
            new C_ACTIVITY_MERGE_WATERMELON_TASK_REWARD(),
            (S_ACTIVITY_MERGE_WATERMELON_TASK_REWARD reply) =>
            {
                // IDs that aren't among the known tasks are skipped, as the lookup below would
                // fail for them.
                foreach (int id in reply.FinishTaskIds.Where(Tasks.ContainsKey))
                {
                    Tasks[id].Status = TaskState.Claimed;
                }

                OnChanged();
                onReceiveTaskReward();
            }
        );

    public void ShopBuyItem(int shopId, int num, Action onBuy) =>
        Scope.Claim(
            new C_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT { IndexId = shopId, Quantity = num },
            (S_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT reply) =>
            {
                // Needs an info answer to have filled ExchangeShopInfo. The quantity added is the
                // one the server confirms, not the one asked for.
                foreach (var product in ExchangeShopInfo!.ProductInfos.Where(product => product.Id == reply.IndexId))
                {
                    product.PurchaseNum += reply.Quantity;
                }

                onBuy();
            }
        );

    public void UseBox(int num, Action onUseBox) =>
        Scope.Claim(new C_ACTIVITY_MERGE_WATERMELON_USE_PROP { Quantity = num }, (S_ACTIVITY_MERGE_WATERMELON_USE_PROP _) => onUseBox());

    public void BuyPack(int packId, int num) => ShopManager.Instance.C_PRODUCT_BUY(CurrencyShopType.BattlePass, packId, num);

    public void WatchAd(CurrencyType currencyType) =>
        Scope.Claim(
            new C_ACTIVITY_MERGE_WATERMELON_ADS { Type = BallRules.AdvertOf(currencyType) },
            (S_ACTIVITY_MERGE_WATERMELON_ADS reply) =>
            {
                // One entry for each advert watched, so the same type can occur several times.
                ViewedAds.Add(reply.Type);
                OnChanged();
            },
            check: ProtoCheckType.Retry
        );

    /// <summary>
    /// Takes over a new count for a task not yet claimed. The count stops at the target: with a
    /// target of 10, a count of 12 is stored as 10 and the task is Done, while 7 leaves it Open.
    /// Claimed tasks stay as they are, or their reward would seem available again.
    /// </summary>
    public void VerifyTaskByServer(int taskId, int completeCount)
    {
        if (IsUnlock && Tasks.TryGetValue(taskId, out var task) && task.Status != TaskState.Claimed)
        {
            task.CompletedNum = Math.Min(completeCount, task.TargetNum);
            task.Status = task.CompletedNum < task.TargetNum ? TaskState.Open : TaskState.Done;
            OnChanged();
        }
    }

    /// <summary>
    /// The list is requested anew at each call, and the form opens only with the answer. A player
    /// who isn't in it gets the rank 0.
    /// </summary>
    public void OpenRankForm() =>
        Scope.Ask(
            new C_ACTIVITY_MERGE_WATERMELON_RANKING_LIST(),
            (S_ACTIVITY_MERGE_WATERMELON_RANKING_LIST reply) =>
            {
                int self = UserDataManager.Instance.GetUserId();
                GameEntry.UI.OpenUIForm(
                    UIFormId.RankForm,
                    new RankFormParam
                    {
                        IsConversionUnit = true,
                        CurrencyType = CurrencyType.MatchSuperElevenPoints,
                        TitlePath = "gg_pm_bg_2",
                        Desc = Texts.Get("UI/MatchSuperEleven/RankDetails"),
                        CountingEnd = SettlementTime,
                        EndTime = ActivityInfo?.EndTime ?? 0,
                        OnBtnTip = OpenRules,
                        SelfRanking = reply.RankScoreList.FirstOrDefault(each => each.UserId == self)?.Rank ?? 0,
                        RankInfos =
                        [
                            .. reply.RankScoreList.Select(static each => new RankInfo
                            {
                                Ranking = each.Rank,
                                UID = each.UserId,
                                NickName = each.NickName,
                                CurrencyCount = each.Score,
                                HeadId = each.HeadId,
                                HeadFrameId = each.HeadFrameId,
                                EpithetId = each.EpithetId,
                                VipLevel = each.VipLevel,
                                DressIds = each.DressIds.Count > 0 ? [.. each.DressIds.Select(static id => (int)id)] : null,
                            }),
                        ],
                        RankRewardInfos =
                        [
                            .. Tables.DTElevenMatchRank.DataList.Select(static row => new RankRewardInfo(
                                (int)row.Rank.X,
                                (int)row.Rank.Y,
                                0,
                                Tables.DTRewardGroup.GetOrDefault(row.Reward)
                            )),
                        ],
                    }
                );
            }
        );

    /// <summary>
    /// The three lines of help come from the texts PlayHelp1 to PlayHelp3.
    /// </summary>
    public static void OpenRules() =>
        GameEntry.UI.OpenUIForm(
            UIFormId.RuleTipForm,
            new RuleTipFormParam
            {
                BGPath = "Activity/MatchSuperEleven/Big/gg_jlsm",
                RuleDescKey = nameof(GameFunctionType.MatchSuperEleven),
                DescList = [.. Enumerable.Range(1, 3).Select(static line => Texts.Get($"UI/MatchSuperEleven/PlayHelp{line}"))],
            }
        );

    /// <summary>Opens the packs. The title may name what the player lacks.</summary>
    public void OpenPacks(string title) =>
        GameEntry.UI.OpenUIForm(
            UIFormId.PackShopForm,
            new PackShopFormParam(title, SettlementTime, Packs, RedDot, "", "MatchSuperElevenAds", BuyPack)
        );

    protected internal override void Init()
    {
        Scope.Subscribe<RefreshShopItemEventArgs>(args =>
        {
            // The event is also fired for products of other shops; for those the index is -1 and
            // nothing happens.
            int index = Packs.FindIndex(pack => pack.Id == args.ProductId);
            if (index >= 0)
            {
                // The entry is replaced by a changed copy, so code that holds the old object
                // doesn't see the new count.
                Packs[index] = Packs[index] with { BuyCount = args.BuyCount };
                OnChanged();
            }
        });
        // Moves may have been lost with the connection.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => m_HasLostMoves = true);
    }

    protected override ActivityInfoBase? ParseInfo(S_ACTIVITY_MERGE_WATERMELON_INFO reply)
    {
        // Set before the early return, so it is up to date even if there is no run.
        SettlementTime = reply.MergeWatermelonSettlement;
        // Without a start there is no run. The answer's other data is then ignored, and packs,
        // tasks and games stay as they were.
        if (reply.StartAt == 0)
        {
            return null;
        }

        if (reply.Resource != null)
        {
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, UIExtension.GetSceneStart());
            RewardInfoManager.OpenRewardInfo(reply.Resource);
        }

        // The client's saved games are newer than the answer, unless moves were lost or another run has begun.
        if (m_HasLostMoves || ActivityInfo?.StartTime != reply.StartAt)
        {
            // If another move is on its way, the games are requested again after its answer.
            m_HasLostMoves = m_LastMove is { IsAlive: true };
            // At the first answer ActivityInfo is null, so the start differs and the games are
            // read. If a move is still unanswered, the flag stays set, the local games are kept,
            // and OnMoved requests the info again after the move's answer.
            if (!m_HasLostMoves)
            {
                ReadGames(reply);
            }
        }

        // The old counts are noted before the list is emptied, so that the loop further down can
        // tell which packs changed. At the first answer there are none, and no event is fired.
        var bought = Packs.ToDictionary(static pack => pack.Id, static pack => pack.BuyCount);
        Packs.Clear();
        Packs.AddRange(
            reply.MergeWatermelonPackList.Select(static pack => new SeverShopData(pack.PackId, pack.BuyCount) { Image = pack.Image })
        );
        UpdateTasks(reply);

        ExchangeShopInfo = CreateShopInfo(reply);
        ViewedAds.Clear();
        ViewedAds.AddRange(reply.ViewedAds);
        // Updates an open shop.
        foreach (var pack in Packs.Where(pack => bought.TryGetValue(pack.Id, out int count) && count != pack.BuyCount).ToArray())
        {
            // The handler in Init writes to Packs when this event arrives, which would break an
            // enumeration of the list itself. That is why the loop runs over an array.
            GameEntry.Event.Fire(this, RefreshShopItemEventArgs.Create(pack.Id, pack.BuyCount));
        }

        return new ActivityInfoBase(reply.StartAt, reply.EndAt);
    }

    // Updates the known tasks in place, since an open list shows these objects.
    private void UpdateTasks(S_ACTIVITY_MERGE_WATERMELON_INFO reply)
    {
        // Tasks without a row in the table are skipped. Known tasks that the answer doesn't
        // mention are kept unchanged.
        foreach (var task in reply.DayTask.Where(static task => Tables.DTTaskDef.GetOrDefault(task.TaskId) != null))
        {
            var row = Tables.DTTaskDef[task.TaskId];
            if (!Tasks.TryGetValue(row.ID, out var info))
            {
                // A task without a condition gets the target 0.
                info = new CommonTaskInfo { TaskDef = row, TargetNum = row.TaskCondition?.C ?? 0 };
                Tasks.Add(row.ID, info);
            }

            info.CompletedNum = task.Completed;
            info.Status = task.Status;
        }
    }

    /// <summary>
    /// The shop closes at EndAt and not at SettlementTime, so coins can still be exchanged when the
    /// game itself is over.
    /// </summary>
    private static ExchangeShopInfo CreateShopInfo(S_ACTIVITY_MERGE_WATERMELON_INFO reply) =>
        new()
        {
            EndTime = reply.EndAt,
            ProductInfos =
            [
                .. reply.MergeWatermelonShopList.Select(static ware => new ExchangeShopProductInfo(
                    ware.IndexId,
                    ware.ConfigId,
                    ware.Quantity,
                    ware.Limit,
                    ware.NeedQuantity
                )
                {
                    CurrencyType = CurrencyType.MatchSuperElevenCoin,
                    PurchaseNum = ware.BuyCount,
                }),
            ],
        };

    protected override void RefreshRedDot()
    {
        RefreshPackShopRedDot();
        var node = RedDot!.GetOrAddChild(c_TaskDot);
        foreach (var task in Tasks.Values)
        {
            // Zero is written as well, so that a dot goes out once the reward is claimed or the
            // game is no longer playable.
            node.GetOrAddChild($"{task.TaskDef.ID}").ChangeValue(IsPlayable && task.Status == TaskState.Done ? 1 : 0);
        }
    }

    private void RefreshPackShopRedDot()
    {
        var node = RedDot!.GetOrAddChild(c_ShopDot);
        foreach (var pack in Packs)
        {
            // Only packs paid for with adverts and with a limit get a dot. With a limit of 3 it is
            // lit at 2 purchases and goes out at 3.
            if (Tables.DTProduct.GetOrDefault(pack.Id) is { PurchaseType: PurchaseType.AdsType, BuyLimit: >= 1 } product)
            {
                node.GetOrAddChild($"{pack.Id}").ChangeValue(IsPlayable && pack.BuyCount < product.BuyLimit ? 1 : 0);
            }
        }
    }
}
