using Activity;

namespace Vantry.Server;

// The ranking of the week's points, with players and neighbours.
internal sealed partial class BallGame
{
    private const int c_Shown = 100;

    private static void Score(Player player, int points, RESOURCE resource)
    {
        if (points > 0)
        {
            player.Of<BallGameData>().Points += points;
            player.Give((int)CurrencyType.MatchSuperElevenPoints, points, resource);
        }
    }

    // Happens by itself, because it may have to send the prizes of all who played before.
    private static void Enter(Player player)
    {
        var (town, period) = (player.People.Town.Of<BallPlayersData>(), player.PeriodOf<BallGameData>()!);
        if (!Run.IsSame(town.Start, period.Start))
        {
            // If nobody has played since the last week ended, its prizes haven't been sent yet.
            PayAll(player.People);
            (town.Start, town.End) = (period.Start, period.End);
            town.Players.Clear();
        }
        town.Players.Add(player.UserId);
        player.Of<BallGameData>().IsRanked = true;
    }

    private S_ACTIVITY_MERGE_WATERMELON_RANKING_LIST Rank(Player player)
    {
        var run = Run!;
        Of(player);
        return new S_ACTIVITY_MERGE_WATERMELON_RANKING_LIST
        {
            RankScoreList = { InOrder(player.People, run.Start, run.End).Take(c_Shown).Select((each, i) =>
            {
                var shown = Cards.Fill(new MERGE_WATERMELON_RANK_SCORE_LIST(), player.People.See(each.Id), player);
                (shown.Rank, shown.Score) = (i + 1, each.Points);
                return shown;
            }) }
        };
    }

    private static void PayPrizes(Player player)
    {
        PayAll(player.People);
        player.Of<BallGameData>().IsPaid = true;
    }

    // Sends the prizes to all players at once, as soon as the first of them comes after the end.
    private static void PayAll(People people)
    {
        var town = people.Town.Of<BallPlayersData>();
        if (town.Players.Count == 0 || World.Now < PlayedUntil(town.End))
        {
            return;
        }
        var all = InOrder(people, town.Start, town.End);
        foreach (var who in town.Players.Select(id => people[id]).Where(each => IsOf(each, town.Start) && !each.Of<BallGameData>().IsPaid))
        {
            int place = all.FindIndex(each => each.Id == who.UserId) + 1;
            if (World.Tables.DTElevenMatchRank.DataList.Find(row => row.Rank.X <= place && place <= row.Rank.Y) is { } prize)
            {
                Mail.Send(who, LetterId.Ranked, Mail.GoodsOf(prize.Reward), null, World.Tables.DTFunctionUnlock[GameFunctionType.MatchSuperEleven].KeyName, place);
            }
            who.Of<BallGameData>().IsPaid = true;
        }
    }

    private static bool IsOf(Player player, int start) => player.PeriodOf<BallGameData>() is { } period && Run.IsSame(period.Start, start);

    private static List<(int Id, int Points)> InOrder(People people, int start, int end)
    {
        var town = people.Town.Of<BallPlayersData>();
        var players = (Run.IsSame(town.Start, start) ? town.Players.ToArray() : []).Select(people.See).Where(each => IsOf(each, start))
            .Select(static each => (each.UserId, each.Of<BallGameData>().Points));
        return [.. players.Concat(World.Rows<PaceRow>().Select(row => (row.ID, (int)(File.Keen * row.Pace * Rankings.PlayedBy(row, start, PlayedUntil(end))))))
            .Where(static each => each.Item2 > 0).OrderByDescending(static each => each.Item2)];
    }
}
