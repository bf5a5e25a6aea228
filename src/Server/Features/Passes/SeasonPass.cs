using Activity;

namespace Vantry.Server;

/// <summary>The pass of a season: four weeks of tasks, levels with rewards, and a shop for the coins among them.</summary>
internal sealed partial class SeasonPass : Event<SeasonData>
{
    public SeasonPass() : base(GameFunctionType.BattlePass)
    {
        Tells<C_ACTIVITY_BP_INFO, S_ACTIVITY_BP_INFO>((player, _) => new S_ACTIVITY_BP_INFO { Bp1 = IsOn(player) ? Describe(player, Of(player)) : null });
        Answers<C_ACTIVITY_BP_GET_REWARD, S_ACTIVITY_BP_GET_REWARD>((player, _) =>
        {
            var data = Of(player);
            var resource = Passes.Claim(player, data.Pass, RoadOf(data));
            return new S_ACTIVITY_BP_GET_REWARD { Resource = resource, GetFreeRewardLevel = data.Pass.FreeTaken, GetPayRewardLevel = data.Pass.PaidTaken };
        });
        Answers<C_ACTIVITY_BP_GET_TASK_REWARD, S_ACTIVITY_BP_GET_TASK_REWARD>((player, request) => request.BpType == PassRules.Newcomer
            ? NewcomerPass.ClaimTasks(player, request) : Passes.Claim(player, request, Of(player).Pass, TasksOf(player, Of(player), request.TaskType)));
        Answers<C_ACTIVITY_BP_SHOP_BUY, S_ACTIVITY_BP_SHOP_BUY>(Exchange);
        Gives(CurrencyType.BPExp, (player, id, count, resource) =>
        {
            if (IsOn(player))
            {
                var pass = Of(player).Pass;
                (pass.Level, pass.Exp) = PassRules.Walk(World.Tables, pass.Level, pass.Exp, count, Top);
            }

            player[(CurrencyType)id] += count;
            resource.ChangeProps.Add(new PROP { PropId = id, Quantity = count });
        });
        Sells(ProductType.BPPack, (player, product) => IsOn(player) && Passes.IsOffered(player, Of(player).Pass, ProductsOf(Of(player)), product.ID), (player, product, _) =>
        {
            // If the pass is delivered after its season, Passes.Settle has already sent the rewards.
            if (IsOn(player) && ProductsOf(Of(player)).Contains(product.ID))
            {
                Passes.Raise(Of(player).Pass, ProductsOf(Of(player)), product.ID);
            }
        });
        Sells(ProductType.BPShopPack, (player, product) => IsOn(player) && SeasonOf(Of(player)).Packs.Exists(pack => pack.Product == product.ID));
        Tasks.Counts(TaskOwner.BattlePass, static player => player.PeriodOf<SeasonData>()?.End > World.Now ? player.Of<SeasonData>().Pass.Tasks : []);
        // Begins each day at midnight, and with it a new season.
        Due(player => !Conditions.IsOpen(player, GameFunctionType.BattlePass) ? 0 : player.Of<SeasonData>().Day is var day && !player.IsOver(day) ? player.After(day) : IsOn(player) ? 1 : 0,
            player => BeginDay(player, Of(player)));
    }

    protected override Run? Run =>
        Calendar.Next(World.Rows<Season>().SelectMany(static season => season.Weeks.Select(week => (week, season.Day, season.Days, new List<int> { season.ID }))));

    private static int Top => World.Rows<SeasonLevel>().Count + 1;

    protected override void Settle(Player player, SeasonData data)
    {
        if (data.Pass != null)
        {
            Passes.Settle(player, data.Pass, TasksOf(player, data, PassRules.Daily).Concat(TasksOf(player, data, PassRules.Challenge)), CurrencyType.BPExp,
                RoadOf(data), Top, ProductsOf(data), SeasonOf(data).KeyTitle[0]);
        }
    }

    private new SeasonData Of(Player player)
    {
        var data = base.Of(player);
        if (data.Pass == null)
        {
            data.Season = Run!.Row;
            data.Pass = new PassData();
        }

        return data;
    }

    private static void BeginDay(Player player, SeasonData data)
    {
        Passes.Walk(player, data.Pass, TasksOf(player, data, PassRules.Daily), CurrencyType.BPExp, Top);
        data.Day = player.Today;
        foreach (var row in World.Tables.DTNormalBPMission.DataList)
        {
            // Tasks are added at the beginning of a season, and when a new version brings more.
            var task = data.Pass.Tasks.FirstOrDefault(task => task.TaskId == row.NormalBPMission);
            if (task == null)
            {
                data.Pass.Tasks.Add(new TaskData { TaskId = row.NormalBPMission });
            }
            else if (row.MissionType == PassRules.Daily)
            {
                task.Count = 0;
                task.IsClaimed = false;
            }
        }
    }

    // Who comes back after years may bring a season that is no longer in the file.
    private static Season SeasonOf(SeasonData data) => World.Rows<Season>().FirstOrDefault(season => season.ID == data.Season) ?? World.Rows<Season>()[0];

    private static int[] ProductsOf(SeasonData data) => SeasonOf(data) is var season ? [season.Upgrade.Product, season.Luxury.Product, season.Luxury.PriceDiff] : [];

    private static Passes.Road RoadOf(SeasonData data) => (level, isPaid) =>
        World.Rows<SeasonLevel>().FirstOrDefault(row => row.Level == level) is { } row ? isPaid ? row.Paid : row.Free : isPaid ? SeasonOf(data).Last.Paid : SeasonOf(data).Last.Free;

    private static IEnumerable<TaskData> TasksOf(Player player, SeasonData data, int type) => Passes.Shown(player, data.Pass,
        World.Tables.DTNormalBPMission.DataList.Where(row => row.MissionType == type).Select(static row => (row.NormalBPMission, row.FrontTask)));

    private S_ACTIVITY_BP_SHOP_BUY Exchange(Player player, C_ACTIVITY_BP_SHOP_BUY request)
    {
        var data = Of(player);
        var row = World.Rows<SeasonWare>().FirstOrDefault(row => row.ID == request.GoodsId);
        Refused.Unless(row != null && request.BpType == PassRules.Season, Refusal.Mismatch, $"The season's shop has no ware {request.GoodsId}.");
        return new S_ACTIVITY_BP_SHOP_BUY
        {
            BpType = request.BpType, GoodsId = row.ID, Quantity = request.Quantity,
            Resource = Exchanges.Sell(player, row.Ware, row.ID, request.Quantity, row.PriceType, data.Exchanged)
        };
    }
}
