using Activity;

namespace Vantry.Server;

/// <summary>A week's rankings: players and neighbours count the same things until the night before the last day. Then prizes come by letter.</summary>
internal sealed class Rankings : Event<RankingsData>
{
    private const int c_Tasks = 16, c_Letter = 18, c_Day = 86400, c_Hour = 3600, c_In = 1;
    private const float c_Liked = 1.5f;

    public Rankings() : base(GameFunctionType.RankActivity)
    {
        Answers<C_ACTIVITY_RANKING_INFO, S_ACTIVITY_RANKING_INFO>(Describe);
        Answers<C_ACTIVITY_RANKING_DATA, S_ACTIVITY_RANKING_DATA>(Show);
        Tasks.Counts(c_Tasks, static player => player.PeriodOf<RankingsData>() is { } run && run.Start <= World.Now && World.Now < EndOf(run)
            ? player.Of<RankingsData>().Lists.SelectMany(static list => list.Score != null ? [list.Score] : list.Entry.AsEnumerable()) : [], ConditionOf);
        // Lists begin for whoever comes, so that everything counts from then on.
        Due(player => player.PeriodOf<RankingsData>() is { } run && World.Now < run.End || !Tasks.IsOpen(player, GameFunctionType.RankActivity) || Run is not { IsOn: true } ? 0 : 1,
            player => Of(player).Lists.AddRange(Run!.Rows.Select(rankId => Begin(Run, rankId))));
        Due(static player => player.PeriodOf<RankingsData>() is { } run && World.Now < EndOf(run) && Ready(player).Any() ? 1 : 0, static player =>
        {
            foreach (var list in Ready(player).ToArray())
            {
                list.Score = new TaskData { RowId = list.RankId, IndexId = list.Id };
                Enter(player);
            }
        });
        Due(static player => player.PeriodOf<RankingsData>() is { } run && player.Of<RankingsData>() is { IsPaid: false } data && data.Lists.Any(static list => list.Score != null)
            ? EndOf(run) : 0, Pay);
    }

    protected override void Settle(Player player, RankingsData data)
    {
        // One that hasn't begun belongs to a clock that was ahead.
        if (!data.IsPaid && data.Lists.Any(static list => list.Score != null) && player.PeriodOf<RankingsData>()!.Start <= World.Now)
        {
            Pay(player);
        }
    }

    private static int EndOf(PeriodData run) => run.End - c_Day;

    private static ConditionParam? ConditionOf(TaskData task) => World.Tables.DTRankConfig.GetOrDefault(task.RowId) is not { } row ? null
        : task.TaskId == 0 ? row.RankCondition : row.EnterRankCondition[task.TaskId - 1];

    private static IEnumerable<RankingData> Ready(Player player) => player.Of<RankingsData>().Lists.Where(list =>
        list.Score == null && list.Entry.All(task => ConditionOf(task) is { } asked && Tasks.CountOf(player, asked, task) >= asked.C));

    private S_ACTIVITY_RANKING_INFO Describe(Player player, C_ACTIVITY_RANKING_INFO request)
    {
        var reply = new S_ACTIVITY_RANKING_INFO();
        if (Run is not { } run || !Tasks.IsOpen(player, GameFunctionType.RankActivity))
        {
            return reply;
        }
        var row = World.Rows<RankingRow>().First(row => row.ID == run.Row);
        var shown = new ACTIVITY_RANKING
        {
            ActivityId = row.ID, StartAt = run.Start, EndAt = run.End, PreviewImg = row.Picture, RankingName = row.Name, RankingDesc = row.Text
        };
        reply.ActivityList.Add(shown);
        if (run.IsOn && player.PeriodOf<RankingsData>()?.Start == run.Start)
        {
            var data = player.Of<RankingsData>();
            shown.EnterStatus = data.Lists.Any(static list => list.Score != null) ? c_In : 0;
            reply.List.AddRange(data.Lists.Where(list => request.IndexId == "" || request.IndexId == list.Id).Select(list => new ACTIVITY_RANKING_INFO_ONE
            {
                IndexId = list.Id, RankId = list.RankId, ActivityId = row.ID, StartAt = run.Start, EndAt = run.End - c_Day, CloseAt = run.End, IsStart = true,
                Score = list.Score?.Count ?? 0, EnterStatus = list.Score != null ? c_In : 0,
                EnterConditionList = { list.Entry.Select(task => new ENTER_CONDITION
                {
                    Condition = (int)ConditionOf(task)!.Condition, Count = Tasks.CountOf(player, ConditionOf(task), task)
                }) }
            }));
        }
        return reply;
    }

    private static RankingData Begin(Run run, int rankId)
    {
        var list = new RankingData { Id = $"{run.Start}-{rankId}", RankId = rankId };
        list.Entry.AddRange(World.Tables.DTRankConfig[rankId].EnterRankCondition.Select((_, i) => new TaskData { TaskId = i + 1, RowId = rankId, IndexId = list.Id }));
        return list;
    }

    private S_ACTIVITY_RANKING_DATA Show(Player player, C_ACTIVITY_RANKING_DATA request)
    {
        var list = Of(player).Lists.FirstOrDefault(list => list.Id == request.IndexId);
        Refused.Unless(list != null, Refused.Mismatch, $"There is no ranking '{request.IndexId}'.");
        var run = player.PeriodOf<RankingsData>()!;
        var all = InOrder(player, run, list!);
        return new S_ACTIVITY_RANKING_DATA
        {
            IndexId = list!.Id, EndAt = EndOf(run), CloseAt = run.End, Score = list.Score?.Count ?? 0, Ranking = all.FindIndex(each => each.Id == player.UserId) + 1,
            UserList = { all.Take(World.Tables.DTRankConfig[list.RankId].Places).Select((each, i) =>
            {
                var shown = Cards.Fill(new ACTIVITY_RANKING_USER(), player.People.See(each.Id), player);
                (shown.Score, shown.Ranking) = (each.Score, i + 1);
                return shown;
            }) }
        };
    }

    private static void Enter(Player player)
    {
        var (town, run) = (player.People.Town.Of<RankedData>(), player.PeriodOf<RankingsData>()!);
        if (town.Start != run.Start)
        {
            // Nobody may have been here since the last ones ended.
            if (town.Players.FirstOrDefault(id => IsOf(player.People.See(id), town.Start)) is > 0 and var last)
            {
                Pay(player.People[last]);
            }
            town.Start = run.Start;
            town.Players.Clear();
        }
        if (!town.Players.Contains(player.UserId))
        {
            town.Players.Add(player.UserId);
        }
    }

    private static bool IsOf(Player player, int start) => player.PeriodOf<RankingsData>()?.Start == start;

    // Everybody's prizes go out at once, whoever comes first.
    private static void Pay(Player player)
    {
        var run = player.PeriodOf<RankingsData>()!;
        Player[] all = [.. player.People.Town.Of<RankedData>().Players.Append(player.UserId).Distinct().Select(id => player.People[id]).Where(each => IsOf(each, run.Start))];
        foreach (var who in all.Where(static each => !each.Of<RankingsData>().IsPaid))
        {
            foreach (var list in who.Of<RankingsData>().Lists.Where(static list => list.Score != null))
            {
                int place = InOrder(who, run, list).FindIndex(each => each.Id == who.UserId) + 1;
                if (RankRules.PrizeOf(World.Tables, list.RankId, place, list.Score.Count) is { } prize)
                {
                    Mail.Send(who, c_Letter, Mail.GoodsOf(prize.RewardItem), null, who.Say(World.Tables.DTRankConfig[list.RankId].KeyName), place);
                }
            }
            who.Of<RankingsData>().IsPaid = true;
        }
    }

    private static List<(int Id, int Score)> InOrder(Player player, PeriodData run, RankingData list)
    {
        var row = World.Tables.DTRankConfig[list.RankId];
        int keen = World.Rows<RankingRow>().First(row => row.ID == list.RankId).Keen;
        var neighbours = World.Rows<PaceRow>().Select(each => (each.ID, (int)(keen * each.Pace * (each.Likes == list.RankId ? c_Liked : 1) * PlayedBy(each, run.Start, EndOf(run))))).ToArray();
        var players = player.People.Town.Of<RankedData>() is var town && town.Start == run.Start
            ? town.Players.Select(player.People.See).Where(each => IsOf(each, run.Start))
                .Select(each => (each.UserId, each.Of<RankingsData>().Lists.FirstOrDefault(other => other.Id == list.Id)?.Score)).Where(static each => each.Score != null)
                .Select(static each => (each.UserId, each.Score!.Count)).ToArray() : [];
        if (row.GroupSize > neighbours.Length)
        {
            // As many as there is room for beside the neighbours, in the order in which they came.
            players = players.Chunk(row.GroupSize - neighbours.Length).FirstOrDefault(group => group.Any(each => each.UserId == player.UserId)) ?? [];
        }
        return [.. players.Concat(neighbours).OrderByDescending(static each => each.Item2)];
    }

    /// <summary>The share that is over of all hours in which a neighbour plays between two midnights.</summary>
    public static float PlayedBy(PaceRow row, int start, int end)
    {
        int Hours(int until) => Enumerable.Range(0, Math.Max(0, (until - start) / c_Hour)).Count(hour =>
            Neighbours.IsWithin(row.Hours, World.DayOf(start).AddHours(hour).Hour));
        return (float)Hours(Math.Min(World.Now, end)) / Hours(end);
    }
}
