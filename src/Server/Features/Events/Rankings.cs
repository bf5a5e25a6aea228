/*
 * Keeps two records of a ranking: the player's own RankingData with entry tasks and score, and a
 * list in the town's data that names those who entered. Three schedules move a list along: one
 * creates and removes lists, one enters the player once the entry conditions are met, and one
 * sends prizes after the end. A null Score means not entered, and IsPaid means that the prize is
 * dealt with. GetRanking works out the places from the shared names, the players' own scores and
 * computed scores of the neighbours.
 */
using Activity;
using Google.Protobuf.Collections;

namespace Vantry.Server;

/// <summary>
/// Players and neighbours compete in counting the same things until the midnight before the last day. Then prizes are sent by letter. Several rankings may
/// run at a time, each with one or more lists.
/// </summary>
internal sealed class Rankings : Feature
{
    private const int c_HoursADay = 24;
    private const int c_Entered = 1;
    private const float c_LikedFactor = 1.5f;

    public Rankings()
    {
        OnQuery<C_ACTIVITY_RANKING_INFO, S_ACTIVITY_RANKING_INFO>(Describe);
        OnQuery<C_ACTIVITY_RANKING_DATA, S_ACTIVITY_RANKING_DATA>(Show);
        // An entered list counts only its Score task, any other only its entry tasks, and both
        // only from Start up to End. So the scores stand still by the time prizes are worked out.
        Tasks.AddOwner(
            TaskOwner.RankList,
            static player =>
                ListsOf(player)
                    .Where(static list => list.Start <= World.Now && World.Now < list.End)
                    .SelectMany(static list => list.Score != null ? [list.Score] : list.Entry.AsEnumerable()),
            ConditionOf
        );
        // Due at the earliest end among the entered, unpaid lists. Without any, the result is 0,
        // which means that nothing is to be done.
        Schedule(
            static player =>
                ListsOf(player)
                    .Where(static list => list is { Score: not null, IsPaid: false })
                    .Select(static list => list.End)
                    .DefaultIfEmpty()
                    .Min(),
            static player =>
            {
                foreach (
                    var list in ListsOf(player)
                        .Where(static list => list is { Score: not null, IsPaid: false } && list.End <= World.Now)
                        .ToArray()
                )
                {
                    // For a player who is already in the shared list, this call serves to send the
                    // prizes of ended lists and to clear away old ones.
                    JoinList(player, list);
                    // An update may have removed the ranking, and then nothing was sent.
                    list.IsPaid = true;
                }
            }
        );
        // The 1 is a time long past, so the work is due at once. CreateList uses the same start
        // and end that MissingLists has tested, so a new list isn't closed straight away and the
        // schedule comes to rest.
        Schedule(
            static player => ListsOf(player).Any(list => IsClosed(list, player)) || MissingLists(player).Any() ? 1 : 0,
            static player =>
            {
                // Closed lists go first, because MissingLists passes over a ranking while a list
                // with the same start is still held.
                foreach (var list in ListsOf(player).Where(list => IsClosed(list, player)).ToArray())
                {
                    ListsOf(player).Remove(list);
                }

                // A player's lists begin with the first request, so that everything done afterwards counts.
                ListsOf(player).AddRange(MissingLists(player).Select(static missing => CreateList(missing.Run, missing.Row)).ToArray());
            }
        );
        Schedule(
            static player => ListsToJoin(player).Any() ? 1 : 0,
            static player =>
            {
                foreach (var list in ListsToJoin(player).ToArray())
                {
                    // TaskId stays 0, which ConditionOf reads as the condition of the ranking
                    // itself. The count starts at 0, so what was done for the entry conditions
                    // isn't carried over.
                    list.Score = new TaskData { RowId = list.RankId, IndexId = list.Id };
                    JoinList(player, list);
                }
            }
        );
    }

    /// <summary>Whether the last day of the present rankings has begun, on which nothing counts any more.</summary>
    public static bool IsOver =>
        Calendar.RunsOf(GameFunctionType.RankActivity).All(static run => !run.IsOn || run.End - World.Day <= World.Now);

    private static RepeatedField<RankingData> ListsOf(Player player) => player.Get<RankingsData>().Lists;

    /// <summary>
    /// Throws if there is no such row, which is why SendPrize looks for the row before it asks for
    /// the ranking.
    /// </summary>
    private static RankingRow RowOf(int rankId) => World.Rows<RankingRow>().First(row => row.ID == rankId);

    /// <summary>
    /// Day counts from 1. In a run of seven days, a row with Day 3 starts two days after the run
    /// does, stops counting after the sixth day and stays open through the seventh.
    /// </summary>
    private static int StartOf(Run run, RankingRow row) => run.Start + (row.Day - 1) * World.Day;

    // A list that begins in the future was started while the clock was ahead, so it isn't open.
    private static bool IsOpen(int start, int end, int now) => start <= now && now < end + World.Day;

    /// <summary>
    /// An entered list is kept past its time until IsPaid is set, or its prize would be lost. Only
    /// a start in the future removes it regardless.
    /// </summary>
    private static bool IsClosed(RankingData list, Player player) =>
        !IsOpen(list.Start, list.End, player.Now) && (list.Score == null || list.IsPaid || list.Start > player.Now);

    /// <summary>
    /// Yields the rows whose list should be open now but isn't held yet. The window reaches to the
    /// end of the run, so a list is also created on the last day, when it can be seen but no longer
    /// entered.
    /// </summary>
    private static IEnumerable<(Run Run, RankingRow Row)> MissingLists(Player player)
    {
        if (!Conditions.IsOpen(player, GameFunctionType.RankActivity))
        {
            yield break;
        }

        foreach (var run in Calendar.RunsOf(GameFunctionType.RankActivity))
        {
            foreach (var row in run.RowIds.Select(RowOf))
            {
                int start = StartOf(run, row);
                if (
                    IsOpen(start, run.End - World.Day, player.Now)
                    && !ListsOf(player).Any(list => list.RankId == row.ID && Run.IsSameStart(list.Start, start))
                )
                {
                    yield return (run, row);
                }
            }
        }
    }

    /// <summary>
    /// TaskId 0 is the score, and a higher one is the entry condition at the index one below it, as
    /// CreateList numbers them. The result is null if the ranking is gone from the table, and
    /// ListsToJoin then takes an entry task as not met.
    /// </summary>
    private static ConditionParam? ConditionOf(TaskData task) =>
        World.Tables.DTRankConfig.GetOrDefault(task.RowId) is not { } row ? null
        : task.TaskId == 0 ? row.RankCondition
        : row.EnterRankCondition[task.TaskId - 1];

    /// <summary>
    /// A list without entry conditions is joined at once, since All holds for an empty list.
    /// </summary>
    private static IEnumerable<RankingData> ListsToJoin(Player player) =>
        ListsOf(player)
            .Where(list =>
                list.Score == null
                && World.Now < list.End
                && list.Entry.All(task => ConditionOf(task) is { } asked && Tasks.CountOf(player, asked, task) >= asked.C)
            );

    private static S_ACTIVITY_RANKING_INFO Describe(Player player, C_ACTIVITY_RANKING_INFO request)
    {
        var reply = new S_ACTIVITY_RANKING_INFO();
        foreach (var run in Conditions.IsOpen(player, GameFunctionType.RankActivity) ? Calendar.RunsOf(GameFunctionType.RankActivity) : [])
        {
            var ranking = RowOf(run.RowId);
            // Takes the player's own list where there is one, and otherwise a fresh one that is
            // made for the reply and not stored. This way lists that start on a later day are
            // shown too. A run that isn't on yet is announced without lists.
            RankingData[] lists =
            [
                .. (run.IsOn ? run.RowIds : [])
                    .Select(id => CreateList(run, RowOf(id)))
                    .Select(list =>
                        ListsOf(player).FirstOrDefault(own => own.RankId == list.RankId && Run.IsSameStart(own.Start, list.Start)) ?? list
                    ),
            ];
            reply.ActivityList.Add(
                new ACTIVITY_RANKING
                {
                    ActivityId = ranking.ID,
                    StartAt = run.Start,
                    EndAt = run.End,
                    PreviewImg = ranking.Picture,
                    RankingName = ranking.Name,
                    RankingDesc = ranking.Text,
                    EnterStatus = lists.Any(static list => list.Score != null) ? c_Entered : 0,
                }
            );
            reply.List.AddRange(
                lists
                    .Where(list => request.IndexId == "" || request.IndexId == list.Id)
                    .Select(list => new ACTIVITY_RANKING_INFO_ONE
                    {
                        IndexId = list.Id,
                        RankId = list.RankId,
                        ActivityId = ranking.ID,
                        StartAt = list.Start,
                        EndAt = list.End,
                        CloseAt = run.End,
                        IsStart = list.Start <= World.Now,
                        Score = list.Score?.Count ?? 0,
                        EnterStatus = list.Score != null ? c_Entered : 0,
                        EnterConditionList =
                        {
                            list.Entry.Select(task => new ENTER_CONDITION
                            {
                                Condition = (int)ConditionOf(task)!.Condition,
                                Count = Tasks.CountOf(player, ConditionOf(task), task),
                            }),
                        },
                    })
            );
        }

        return reply;
    }

    private static RankingData CreateList(Run run, RankingRow row)
    {
        // A run that starts at 1000 and row 7 give the Id 1000-7. It doesn't depend on the player,
        // and by it the players' own lists and the shared one are matched.
        var list = new RankingData
        {
            Id = $"{run.Start}-{row.ID}",
            RankId = row.ID,
            Start = StartOf(run, row),
            End = run.End - World.Day,
        };
        list.Entry.AddRange(
            World
                .Tables.DTRankConfig[row.ID]
                .EnterRankCondition.Select(
                    (_, i) =>
                        new TaskData
                        {
                            TaskId = i + 1,
                            RowId = row.ID,
                            IndexId = list.Id,
                        }
                )
        );
        return list;
    }

    /// <summary>
    /// Only a list that the player holds can be shown. Ranking is 0 for a player who isn't among
    /// the entries, because FindIndex gives -1 then.
    /// </summary>
    private static S_ACTIVITY_RANKING_DATA Show(Player player, C_ACTIVITY_RANKING_DATA request)
    {
        var list = ListsOf(player).FirstOrDefault(list => list.Id == request.IndexId);
        Refused.Unless(list != null, Refusal.NotNow, $"There is no ranking '{request.IndexId}'.");
        var all = GetRanking(player, list!);
        var row = World.Tables.DTRankConfig[list!.RankId];
        return new S_ACTIVITY_RANKING_DATA
        {
            IndexId = list.Id,
            EndAt = list.End,
            CloseAt = list.End + World.Day,
            Score = list.Score?.Count ?? 0,
            Ranking = all.FindIndex(entry => entry.Id == player.UserId) + 1,
            // A player in a group sees the whole group.
            UserList =
            {
                all.Take(Math.Max(RankRules.PlaceCountOf(row), row.GroupSize))
                    .Select(
                        (entry, i) =>
                        {
                            var shown = PublicProfile.Fill(new ACTIVITY_RANKING_USER(), player.People.Peek(entry.Id), player);
                            shown.Score = entry.Score;
                            shown.Ranking = i + 1;
                            return shown;
                        }
                    ),
            },
        };
    }

    private static RankedListData? FindSharedList(Player town, string id) =>
        town.Get<RankedData>().Lists.FirstOrDefault(list => list.Id == id);

    // Adds the player to the list that all who take part share. Whoever comes first after a list has ended brings all its players their prizes.
    private static void JoinList(Player player, RankingData list)
    {
        var lists = player.People.Town.Get<RankedData>().Lists;
        var shared = FindSharedList(player.People.Town, list.Id);
        if (shared == null)
        {
            shared = new RankedListData
            {
                Id = list.Id,
                Start = list.Start,
                End = list.End,
            };
            lists.Add(shared);
        }

        // The schedules call this more than once for a list. A second entry would take up another
        // place in a group, since groups are cut from the order of Players.
        if (!shared.Players.Contains(player.UserId))
        {
            shared.Players.Add(player.UserId);
        }

        // Goes through all ended lists, not only the one being joined. A repeated pass sends
        // nothing twice, because SendPrize skips a list with IsPaid.
        foreach (var ended in lists.Where(static each => each.End <= World.Now))
        {
            foreach (int id in ended.Players)
            {
                SendPrize(player.People[id], ended.Id);
            }
        }

        // Removal comes after the prizes, because GetRanking needs the names in the shared list.
        // The copy is needed as the loop removes from the collection that the query reads.
        foreach (var closed in lists.Where(static each => !IsOpen(each.Start, each.End, World.Now)).ToArray())
        {
            lists.Remove(closed);
        }
    }

    private static void SendPrize(Player who, string id)
    {
        if (
            ListsOf(who).FirstOrDefault(list => list.Id == id) is { Score: not null, IsPaid: false } list
            && World.Rows<RankingRow>().Any(row => row.ID == list.RankId)
        )
        {
            // Paying one player doesn't shift the places of the next, because GetRanking looks at
            // Score and not at IsPaid.
            int place = GetRanking(who, list).FindIndex(entry => entry.Id == who.UserId) + 1;
            if (RankRules.PrizeOf(World.Tables, list.RankId, place, list.Score.Count) is { } prize)
            {
                Mail.Send(
                    who,
                    LetterId.Ranked,
                    Mail.GoodsOf(prize.RewardItem),
                    null,
                    World.Tables.DTRankConfig[list.RankId].KeyName,
                    place
                );
            }

            // Set even if the place earns no prize, so that the list isn't tried again and
            // IsClosed lets it go.
            list.IsPaid = true;
        }
    }

    /// <summary>
    /// The shared list holds only names, so each score is read from that player's own data. The
    /// sort is stable: with equal scores players stand before neighbours, and among players whoever
    /// joined first.
    /// </summary>
    private static List<(int Id, int Score)> GetRanking(Player player, RankingData list)
    {
        var row = World.Tables.DTRankConfig[list.RankId];
        int keen = RowOf(list.RankId).Keen;
        (int Id, int Score)[] neighbours = [.. World.Rows<PaceRow>().Select(neighbour => (neighbour.ID, ScoreOf(neighbour)))];
        (int Id, int Score)[] players =
        [
            .. (FindSharedList(player.People.Town, list.Id)?.Players ?? []).SelectMany(id =>
                ListsOf(player.People.Peek(id)).Where(own => own.Id == list.Id && own.Score != null).Select(own => (id, own.Score.Count))
            ),
        ];
        // GroupSize includes the neighbours: with 50 places and 20 neighbours, players are split
        // by 30, and the 31st is in the second group. If the size isn't above the number of
        // neighbours, all players stay together.
        if (row.GroupSize > neighbours.Length)
        {
            // Players are put into groups in the order in which they joined; the neighbours are in each group.
            players =
                players.Chunk(row.GroupSize - neighbours.Length).FirstOrDefault(group => group.Any(entry => entry.Id == player.UserId))
                ?? [];
        }

        return [.. players.Concat(neighbours).OrderByDescending(static entry => entry.Score)];

        int ScoreOf(PaceRow neighbour)
        {
            float interest = neighbour.Likes == list.RankId ? c_LikedFactor : 1;
            // With a keen of 100, a pace of 2, a liked ranking and half of the playing hours
            // passed, 100 * 2 * 1.5 * 0.5 gives 150. Fractions are cut off.
            return (int)(keen * neighbour.Pace * interest * PlayedBy(neighbour, list.Start, list.End));
        }
    }

    /// <summary>Which share of a neighbour's playing hours between two midnights has passed.</summary>
    public static float PlayedBy(PaceRow row, int start, int end)
    {
        // Only full hours count, and a time before the start gives 0. The start has to be a
        // midnight, or the remainder wouldn't be the hour of the day.
        int Hours(int until) =>
            Enumerable
                .Range(0, Math.Max(0, (until - start) / World.Hour))
                .Count(hour => Neighbours.IsWithin(row.Hours, hour % c_HoursADay));
        // Time is held at the end, so the share stays 1 afterwards. With 4 playing hours a day
        // over two days, 5 hours passed give 5 / 8 = 0.625. Without the cast, whole-number
        // division would give 0 until the end.
        return (float)Hours(Math.Min(World.Now, end)) / Hours(end);
    }
}
