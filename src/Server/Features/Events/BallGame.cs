/*
 * Runs the weekly ball game on the server: its state, daily tasks, adverts, boxes, shop and packs.
 * The constructor ties requests to handlers and sets up the timed steps that renew the day, enter
 * players into the ranking and pay prizes. Handlers get the player's data through RequireData, or
 * through DataForToday where the day matters, which first closes a day that is over. A run has two
 * phases: CanPlay holds until PlayedUntil, and after that the event is still on for opening boxes
 * and exchanging coins.
 */
using Activity;

namespace Vantry.Server;

/// <summary>Balls with sleepers roll into a cot, and two equal ones become a larger one. The client plays the game, the server keeps the score.</summary>
internal sealed partial class BallGame : Event<BallGameData>
{
    private const int c_ExchangeSeconds = 2 * World.Day;
    private const int c_MaxBoxesAtOnce = 1000;
    /// <summary>
    /// Watch finds the reward by comparing BallRules.AdvertOf of these currencies with the
    /// requested type, so a currency listed here needs an advert type of its own.
    /// </summary>
    private static readonly CurrencyType[] s_AdvertRewards =
    [
        CurrencyType.MatchSuperElevenEliminateItem,
        CurrencyType.MatchSuperElevenSwitchItem,
        CurrencyType.MatchSuperElevenEnergy,
    ];

    public BallGame()
        : base(GameFunctionType.MatchSuperEleven)
    {
        OnQuery<C_ACTIVITY_MERGE_WATERMELON_INFO, S_ACTIVITY_MERGE_WATERMELON_INFO>((player, _) => Describe(player));
        OnCommand<C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE, S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE>(Save);
        OnCommand<C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2, S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2>(Choose);
        OnCommand<C_ACTIVITY_MERGE_WATERMELON_GAME_END, S_ACTIVITY_MERGE_WATERMELON_GAME_END>(Finish);
        OnQuery<C_ACTIVITY_MERGE_WATERMELON_RANKING_LIST, S_ACTIVITY_MERGE_WATERMELON_RANKING_LIST>((player, _) => Rank(player));
        OnCommand<C_ACTIVITY_MERGE_WATERMELON_USE_PROP, S_ACTIVITY_MERGE_WATERMELON_USE_PROP>(OpenBoxes);
        OnCommand<C_ACTIVITY_MERGE_WATERMELON_TASK_REWARD, S_ACTIVITY_MERGE_WATERMELON_TASK_REWARD>(ClaimTasks);
        OnCommand<C_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT, S_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT>(Exchange);
        OnCommand<C_ACTIVITY_MERGE_WATERMELON_ADS, S_ACTIVITY_MERGE_WATERMELON_ADS>(Watch);
        // Tasks are offered only to players who already have data of this run and only while the
        // game can be played. Otherwise the list is empty.
        Tasks.AddOwner(
            TaskOwner.MatchSuperEleven,
            player => player.HasDataFrom<BallGameData>(Run) && CanPlay(player) ? DataForToday(player).Tasks : []
        );
        AddProducts(ProductType.MatchElevenPack, (player, product) => CanPlay(player) && Settings.Packs.Contains(product.ID));
        // The first function gives the time at which the second is due, or 0 if there is nothing
        // to do. DataForToday moves Day on to today, which moves the next time to the following
        // day.
        Schedule(
            player => !player.HasDataFrom<BallGameData>(Run) || !IsOn(player) ? 0 : player.NextDailyTime(player.Get<BallGameData>().Day),
            player => DataForToday(player)
        );
        // A time of 1 is long past, so a player with points enters the ranking at once.
        // JoinRanking sets IsRanked, and the condition no longer holds.
        Schedule(
            static player =>
                player.PeriodOf<BallGameData>() != null && player.Get<BallGameData>() is { Points: > 0, IsRanked: false } ? 1 : 0,
            JoinRanking
        );
        // Prizes are due when playing ends, not when the event does. This looks at the period of
        // the player's data rather than at Run, so it also holds when that run is no longer on.
        Schedule(
            static player =>
                player.PeriodOf<BallGameData>() is { } period && !player.Get<BallGameData>().IsPaid ? PlayedUntil(period.End) : 0,
            SendPrizes
        );
    }

    /// <summary>
    /// Only RequireData is asked, not CanPlay, so boxes can still be opened in the last two days.
    /// The quantity is checked before Pay, so zero and negative numbers never reach it.
    /// </summary>
    private S_ACTIVITY_MERGE_WATERMELON_USE_PROP OpenBoxes(Player player, C_ACTIVITY_MERGE_WATERMELON_USE_PROP request)
    {
        RequireData(player);
        Refused.Unless(
            request.Quantity is > 0 and <= c_MaxBoxesAtOnce,
            Refusal.Mismatch,
            $"1 to {c_MaxBoxesAtOnce} boxes are opened at once, not {request.Quantity}."
        );
        var reply = new S_ACTIVITY_MERGE_WATERMELON_USE_PROP { Resource = new RESOURCE() };
        player.Pay(CurrencyType.MatchSuperElevenBox, request.Quantity, reply.Resource);
        // The quantity multiplies the reward group: 3 boxes cost 3 and give the group three times.
        player.Give(Constants.ElevenBoxReward, request.Quantity, reply.Resource);
        return reply;
    }

    private static BallFile Settings => World.Rows<BallFile>()[0];
    private static DRGlobalConstant Constants => World.Tables.DTGlobalConstant.Data;
    /// <summary>
    /// This needs a current run, so callers must make sure that the event is on. First throws if no
    /// week has the run's row id.
    /// </summary>
    private BallWeek Week => Settings.Weeks.First(week => week.ID == Run!.RowId);

    /// <summary>
    /// Brings the player what the run still owes: the ranking prize, unless it was paid, and the
    /// rewards of finished tasks.
    /// </summary>
    protected override void Settle(Player player, BallGameData data)
    {
        if (!data.IsPaid)
        {
            SendPrizes(player);
        }

        Tasks.SendUnclaimed(player, data.Tasks);
    }

    /// <summary>
    /// The result is lazy: a task is tested when the caller's loop reaches it, so marking it as
    /// claimed inside the loop is fine.
    /// </summary>
    private static IEnumerable<TaskData> UnclaimedTasks(Player player, BallGameData data) =>
        data.Tasks.Where(task => !task.IsClaimed && Tasks.IsDone(player, task));

    // The game ends two days before the event. In the last two days players can only exchange what they have won.
    private static int PlayedUntil(int end) => end - c_ExchangeSeconds;

    /// <summary>
    /// IsOn comes first because Run may be null otherwise.
    /// </summary>
    private bool CanPlay(Player player) => IsOn(player) && World.Now < PlayedUntil(Run!.End);

    /// <summary>
    /// Returns the player's data after starting a new day if needed. Use it instead of RequireData
    /// wherever tasks or adverts are read, or yesterday's would still count.
    /// </summary>
    private BallGameData DataForToday(Player player)
    {
        var data = RequireData(player);
        if (player.IsDayOver(data.Day))
        {
            // Finished tasks are sent before the list is cleared, as their rewards would be lost
            // afterwards.
            Tasks.SendUnclaimed(player, data.Tasks);
            data.Day = player.Today;
            data.Adverts.Clear();
            data.Tasks.Clear();
            data.Tasks.AddRange(World.Tables.DTMatchElevenTask.DataList.Select(static row => new TaskData { TaskId = row.MissionID }));
        }

        return data;
    }

    /// <summary>
    /// The reply has three stages: empty without a run, only the times for a run that isn't on, and
    /// the full state otherwise. The first full view also sets up the player's game, so this query
    /// changes data.
    /// </summary>
    private S_ACTIVITY_MERGE_WATERMELON_INFO Describe(Player player)
    {
        if (RunFor(player) is not { } run)
        {
            return new S_ACTIVITY_MERGE_WATERMELON_INFO();
        }

        var reply = new S_ACTIVITY_MERGE_WATERMELON_INFO
        {
            StartAt = run.Start,
            EndAt = run.End,
            MergeWatermelonSettlement = PlayedUntil(run.End),
        };
        if (!run.IsOn)
        {
            return reply;
        }

        var data = DataForToday(player);
        if (!data.HasBegun)
        {
            // HasBegun makes this happen once per set of data, or every look at the page would
            // take the points away and give the first energy again.
            data.HasBegun = true;
            data.Rate = World.Tables.DTSuperElevenRate.DataList[0].ID;
            // The points count for one week only.
            reply.Resource = new RESOURCE();
            // Paying the whole balance brings it to zero: with 350 points left over, 350 are paid.
            player.Pay(CurrencyType.MatchSuperElevenPoints, player[CurrencyType.MatchSuperElevenPoints], reply.Resource);
            player.Give((int)CurrencyType.MatchSuperElevenEnergy, Constants.MatchSuperElevenFirstEnergy, reply.Resource);
        }

        reply.LastMultiplierId = data.Rate;
        // Clones keep later changes to the saved games out of this reply.
        reply.ArchiveList.AddRange(data.Games.Select(static game => game.Clone()));
        reply.ViewedAds.AddRange(data.Adverts);
        reply.DayTask.AddRange(
            data.Tasks.Select(task => new ACTIVITY_SEVEN_DAY_TASK_ITEM
            {
                TaskId = task.TaskId,
                ConditionParam = Tasks.GoalOf(task.TaskId),
                Completed = Tasks.CountOf(player, task),
                Status = Tasks.StatusOf(player, task),
            })
        );
        reply.MergeWatermelonPackList.AddRange(
            Settings
                .Packs.Select(id => World.Tables.DTProduct[id])
                .Select(product => new WEEK_NORMAL_PACK_LIST
                {
                    PackId = product.ID,
                    Name = player.Text(product.KeyName),
                    Desc = player.Text(product.KeyDesc),
                    BuyCount = Purchases.ShownCountOf(player, product),
                })
        );
        // Week may be read here because a run that isn't on has already returned above.
        reply.MergeWatermelonShopList.AddRange(Exchanges.Describe(player, Week.Shop, data.Bought));
        return reply;
    }

    /// <summary>
    /// Claims the rewards of all finished tasks at once; the request names none.
    /// </summary>
    private S_ACTIVITY_MERGE_WATERMELON_TASK_REWARD ClaimTasks(Player player, C_ACTIVITY_MERGE_WATERMELON_TASK_REWARD _)
    {
        var reply = new S_ACTIVITY_MERGE_WATERMELON_TASK_REWARD { Resource = new RESOURCE() };
        foreach (var task in UnclaimedTasks(player, DataForToday(player)))
        {
            task.IsClaimed = true;
            reply.FinishTaskIds.Add(task.TaskId);
            Tasks.RowOf(task.TaskId)!.TaskReward.ForEach(group => player.Give(group, 1, reply.Resource));
        }

        // The count is only known after the loop. If it is zero, the loop has changed no task and
        // given nothing, so refusing this late leaves nothing half done.
        Refused.Unless(reply.FinishTaskIds.Count > 0, Refusal.NotNow, "No task is done, or all were claimed.");
        return reply;
    }

    private S_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT Exchange(Player player, C_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT request)
    {
        // This refuses if the event isn't on, and there is no Week then.
        var data = RequireData(player);
        // The client counts wares from 1: index 1 is the first in the list. Index 0 becomes -1,
        // for which ElementAtOrDefault gives null, as it does beyond the end, and both are
        // refused.
        var ware = Week.Shop.ElementAtOrDefault(request.IndexId - 1);
        Refused.Unless(ware != null, Refusal.Mismatch, $"The ball game has no ware {request.IndexId}.");
        return new S_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT
        {
            IndexId = request.IndexId,
            Quantity = request.Quantity,
            Resource = Exchanges.Sell(player, ware, request.IndexId, request.Quantity, (int)CurrencyType.MatchSuperElevenCoin, data.Bought),
        };
    }

    /// <summary>
    /// An advert type can be watched once a day, as DataForToday clears the list of watched ones
    /// when the day changes.
    /// </summary>
    private S_ACTIVITY_MERGE_WATERMELON_ADS Watch(Player player, C_ACTIVITY_MERGE_WATERMELON_ADS request)
    {
        var data = DataForToday(player);
        // Find gives the enum's default if no currency fits the type, and the next check refuses
        // that.
        var reward = Array.Find(s_AdvertRewards, currency => BallRules.AdvertOf(currency) == request.Type);
        Refused.Unless(reward != default, Refusal.Mismatch, $"There is no advert of type {request.Type}.");
        Refused.Unless(CanPlay(player), Refusal.NotNow, "The playing time of the ball game is over.");
        Refused.Unless(!data.Adverts.Contains(request.Type), Refusal.Tomorrow, $"The advert of type {request.Type} was watched today.");
        // The view is used up only after the checks above, so a refused request costs none.
        Adverts.ConsumeView(player);
        data.Adverts.Add(request.Type);
        var reply = new S_ACTIVITY_MERGE_WATERMELON_ADS { Type = request.Type, Resource = new RESOURCE() };
        // Energy comes in the amount set in the constants, the two items one at a time.
        player.Give((int)reward, reward == CurrencyType.MatchSuperElevenEnergy ? Constants.MatchSuperElevenAdsEnergy : 1, reply.Resource);
        return reply;
    }
}
