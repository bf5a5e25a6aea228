using Activity;

namespace Vantry.Server;

/// <summary>Balls with sleepers roll into a cot, and two equal ones become a larger one. The client plays the game, the server keeps the score.</summary>
internal sealed partial class BallGame : Event<BallGameData>
{
    private const int c_Exchanging = 2 * World.Day;
    private const int c_MostAtOnce = 1000;

    public BallGame() : base(GameFunctionType.MatchSuperEleven)
    {
        Tells<C_ACTIVITY_MERGE_WATERMELON_INFO, S_ACTIVITY_MERGE_WATERMELON_INFO>((player, _) => Describe(player));
        Answers<C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE, S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE>(Save);
        Answers<C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2, S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2>(Choose);
        Answers<C_ACTIVITY_MERGE_WATERMELON_GAME_END, S_ACTIVITY_MERGE_WATERMELON_GAME_END>(Finish);
        Finds<C_ACTIVITY_MERGE_WATERMELON_RANKING_LIST, S_ACTIVITY_MERGE_WATERMELON_RANKING_LIST>((people, _) =>
        {
            var town = people.ReadTown().Of<BallPlayersData>();
            var saved = town.SavedScores(people, $"{town.Start}", who => PointsOf(who, town.Start));
            return player => Rank(player, saved);
        });
        Answers<C_ACTIVITY_MERGE_WATERMELON_USE_PROP, S_ACTIVITY_MERGE_WATERMELON_USE_PROP>(UseTool);
        Answers<C_ACTIVITY_MERGE_WATERMELON_TASK_REWARD, S_ACTIVITY_MERGE_WATERMELON_TASK_REWARD>(ClaimTasks);
        Answers<C_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT, S_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT>(Exchange);
        Answers<C_ACTIVITY_MERGE_WATERMELON_ADS, S_ACTIVITY_MERGE_WATERMELON_ADS>(Watch);
        Tasks.Counts(TaskOwner.MatchSuperEleven, player => player.IsIn<BallGameData>(Run) && IsPlayed(player) ? Today(player).Tasks : []);
        Sells(ProductType.MatchElevenPack, (player, product) => IsPlayed(player) && File.Packs.Contains(product.ID));
        Due(player => !player.IsIn<BallGameData>(Run) || !IsOn(player) ? 0 : player.After(player.Of<BallGameData>().Day),
            player => Today(player));
        Due(static player => player.PeriodOf<BallGameData>() != null && player.Of<BallGameData>() is { Points: > 0, IsRanked: false } ? 1 : 0, Enter);
        Starts(static people => people.Gradually(PayFew));
        Due(static player => player.PeriodOf<BallGameData>() is { } period && !player.Of<BallGameData>().IsPaid ? PlayedUntil(period.End) : 0, PayPrizes);
    }

    private S_ACTIVITY_MERGE_WATERMELON_USE_PROP UseTool(Player player, C_ACTIVITY_MERGE_WATERMELON_USE_PROP request)
    {
        Of(player);
        Refused.Unless(request.Quantity is > 0 and <= c_MostAtOnce, Refusal.Mismatch, $"{request.Quantity} can't be opened.");
        var reply = new S_ACTIVITY_MERGE_WATERMELON_USE_PROP { Resource = new RESOURCE() };
        player.Pay(CurrencyType.MatchSuperElevenBox, request.Quantity, reply.Resource);
        player.Give(Constants.ElevenBoxReward, request.Quantity, reply.Resource);
        return reply;
    }

    private static BallFile File => World.Rows<BallFile>()[0];
    private static DRGlobalConstant Constants => World.Tables.DTGlobalConstant.Data;
    private BallWeek Week => File.Weeks.First(week => week.ID == Run!.Row);

    protected override void Settle(Player player, BallGameData data)
    {
        if (!data.IsPaid)
        {
            PayPrizes(player);
        }

        Tasks.SendLeft(player, data.Tasks);
    }

    private static IEnumerable<TaskData> Done(Player player, BallGameData data) => data.Tasks.Where(task => !task.IsClaimed && Tasks.IsDone(player, task));

    // The game ends two days before the event. In the last two days players can only exchange what they have won.
    private static int PlayedUntil(int end) => end - c_Exchanging;

    private bool IsPlayed(Player player) => IsOn(player) && World.Now < PlayedUntil(Run!.End);

    private BallGameData Today(Player player)
    {
        var data = Of(player);
        if (player.IsOver(data.Day))
        {
            Tasks.SendLeft(player, data.Tasks);
            data.Day = player.Today;
            data.Adverts.Clear();
            data.Tasks.Clear();
            data.Tasks.AddRange(World.Tables.DTMatchElevenTask.DataList.Select(static row => new TaskData { TaskId = row.MissionID }));
        }

        return data;
    }

    private S_ACTIVITY_MERGE_WATERMELON_INFO Describe(Player player)
    {
        if (RunFor(player) is not { } run)
        {
            return new S_ACTIVITY_MERGE_WATERMELON_INFO();
        }

        var reply = new S_ACTIVITY_MERGE_WATERMELON_INFO { StartAt = run.Start, EndAt = run.End, MergeWatermelonSettlement = PlayedUntil(run.End) };
        if (!run.IsOn)
        {
            return reply;
        }

        var data = Today(player);
        if (!data.HasBegun)
        {
            data.HasBegun = true;
            data.Rate = World.Tables.DTSuperElevenRate.DataList[0].ID;
            // The points count for one week only.
            reply.Resource = new RESOURCE();
            player.Pay(CurrencyType.MatchSuperElevenPoints, player[CurrencyType.MatchSuperElevenPoints], reply.Resource);
            player.Give((int)CurrencyType.MatchSuperElevenEnergy, Constants.MatchSuperElevenFirstEnergy, reply.Resource);
        }

        reply.LastMultiplierId = data.Rate;
        reply.ArchiveList.AddRange(data.Games.Select(static game => game.Clone()));
        reply.ViewedAds.AddRange(data.Adverts);
        reply.DayTask.AddRange(data.Tasks.Select(task => new ACTIVITY_SEVEN_DAY_TASK_ITEM
        {
            TaskId = task.TaskId, ConditionParam = Tasks.GoalOf(task.TaskId), Completed = Tasks.CountOf(player, task),
            Status = Tasks.StatusOf(player, task)
        }));
        reply.MergeWatermelonPackList.AddRange(File.Packs.Select(id => World.Tables.DTProduct[id]).Select(product => new WEEK_NORMAL_PACK_LIST
        {
            PackId = product.ID, Name = player.Say(product.KeyName), Desc = player.Say(product.KeyDesc), BuyCount = Purchases.CountOf(player, product)
        }));
        reply.MergeWatermelonShopList.AddRange(Week.Shop.Select((ware, i) => new ACTIVITY_WEEK_NORMAL_SHOP
        {
            IndexId = i + 1, ConfigId = ware.ConfigID, Quantity = ware.Count, NeedQuantity = ware.Price, Limit = ware.Limit,
            BuyCount = Purchases.BoughtOf(player, ware.ConfigID, ware.Limit, data.Bought.GetValueOrDefault(i + 1))
        }));
        return reply;
    }

    private S_ACTIVITY_MERGE_WATERMELON_TASK_REWARD ClaimTasks(Player player, C_ACTIVITY_MERGE_WATERMELON_TASK_REWARD _)
    {
        var reply = new S_ACTIVITY_MERGE_WATERMELON_TASK_REWARD { Resource = new RESOURCE() };
        foreach (var task in Done(player, Today(player)))
        {
            task.IsClaimed = true;
            reply.FinishTaskIds.Add(task.TaskId);
            Tasks.RowOf(task.TaskId)!.TaskReward.ForEach(group => player.Give(group, 1, reply.Resource));
        }

        Refused.Unless(reply.FinishTaskIds.Count > 0, Refusal.NotNow, "Nothing is done yet.");
        return reply;
    }

    private S_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT Exchange(Player player, C_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT request)
    {
        // It refuses where the game isn't on, so it comes before the week.
        var data = Of(player);
        var ware = Week.Shop.ElementAtOrDefault(request.IndexId - 1);
        Refused.Unless(ware != null, Refusal.Mismatch, $"The ball game has no ware {request.IndexId}.");
        return new S_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT
        {
            IndexId = request.IndexId, Quantity = request.Quantity,
            Resource = Exchanges.Sell(player, ware, request.IndexId, request.Quantity, (int)CurrencyType.MatchSuperElevenCoin, data.Bought)
        };
    }

    private S_ACTIVITY_MERGE_WATERMELON_ADS Watch(Player player, C_ACTIVITY_MERGE_WATERMELON_ADS request)
    {
        var data = Today(player);
        var brought = ((CurrencyType[])[CurrencyType.MatchSuperElevenEliminateItem, CurrencyType.MatchSuperElevenSwitchItem, CurrencyType.MatchSuperElevenEnergy])
            .FirstOrDefault(currency => BallRules.AdvertOf(currency) == request.Type);
        Refused.Unless(brought != default, Refusal.Mismatch, $"No advert brings {request.Type}.");
        Refused.Unless(IsPlayed(player), Refusal.NotNow, "The game has ended.");
        Refused.Unless(!data.Adverts.Contains(request.Type), Refusal.Tomorrow, "It has brought one today.");
        Adverts.Use(player);
        data.Adverts.Add(request.Type);
        var reply = new S_ACTIVITY_MERGE_WATERMELON_ADS { Type = request.Type, Resource = new RESOURCE() };
        player.Give((int)brought, brought == CurrencyType.MatchSuperElevenEnergy ? Constants.MatchSuperElevenAdsEnergy : 1, reply.Resource);
        return reply;
    }
}
