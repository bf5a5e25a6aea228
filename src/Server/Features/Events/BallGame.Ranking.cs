/*
 * Ranks the players of a town together with simulated neighbours by their points in the ball game,
 * and mails prizes by place when playing time is over. The town's BallPlayersData holds only the
 * ids of who joined and the start and end of their run. GetRanking works out points and order
 * afresh for both the shown list and the prizes, so no place is stored. JoinRanking enters a
 * player and first settles the run before, and SendPrizes pays the town. IsRanked and IsPaid in a
 * player's own data keep these steps from being repeated.
 */
using Activity;

namespace Vantry.Server;

// The ranking of the week's points, with players and neighbours.
internal sealed partial class BallGame
{
    private const int c_ShownPlaces = 100;

    /// <summary>
    /// Points are kept twice: in the event's data, from which the ranking is made, and as a
    /// currency, whose change goes into the reply's resource. Zero or negative points change
    /// neither.
    /// </summary>
    private static void AddPoints(Player player, int points, RESOURCE resource)
    {
        if (points > 0)
        {
            player.Get<BallGameData>().Points += points;
            player.Give((int)CurrencyType.MatchSuperElevenPoints, points, resource);
        }
    }

    private static void JoinRanking(Player player)
    {
        var town = player.People.Town.Get<BallPlayersData>();
        var period = player.PeriodOf<BallGameData>()!;
        if (!Run.IsSameStart(town.Start, period.Start))
        {
            // Nobody may have come since the week before ended.
            SendAllPrizes(player.People);
            // SendAllPrizes reads the old start, end and players, so these may only be overwritten
            // after it has run.
            town.Start = period.Start;
            town.End = period.End;
            town.Players.Clear();
        }

        if (!town.Players.Contains(player.UserId))
        {
            town.Players.Add(player.UserId);
        }

        // This ends the condition of the schedule that calls JoinRanking.
        player.Get<BallGameData>().IsRanked = true;
    }

    /// <summary>
    /// RequireData refuses if the event isn't on. Place 1 is the first entry of the sorted list,
    /// and entries beyond c_ShownPlaces are cut off, though prizes are still reckoned from the full
    /// ranking.
    /// </summary>
    private S_ACTIVITY_MERGE_WATERMELON_RANKING_LIST Rank(Player player)
    {
        var run = Run!;
        RequireData(player);
        return new S_ACTIVITY_MERGE_WATERMELON_RANKING_LIST
        {
            RankScoreList =
            {
                GetRanking(player.People, run.Start, run.End)
                    .Take(c_ShownPlaces)
                    .Select(
                        (entry, i) =>
                        {
                            var shown = PublicProfile.Fill(new MERGE_WATERMELON_RANK_SCORE_LIST(), player.People.Peek(entry.Id), player);
                            shown.Rank = i + 1;
                            shown.Score = entry.Points;
                            return shown;
                        }
                    ),
            },
        };
    }

    private static void SendPrizes(Player player)
    {
        var town = player.People.Town.Get<BallPlayersData>();
        if (HasDataOfRun(player, town.Start))
        {
            // Further east the run ends earlier than where the first one joined.
            town.End = player.PeriodOf<BallGameData>()!.End;
        }

        // This pays whoever in the town is still unpaid, not just this player, and does nothing
        // before the playing time has ended.
        SendAllPrizes(player.People);
        // Also if the player wasn't in the list.
        player.Get<BallGameData>().IsPaid = true;
    }

    // Whoever comes first after the end brings all players their prizes.
    private static void SendAllPrizes(People people)
    {
        var town = people.Town.Get<BallPlayersData>();
        if (World.Now < PlayedUntil(town.End))
        {
            return;
        }

        // Players whose data belongs to another run are left out, as their points say nothing
        // about this one. The filter is tested as the loop reaches each player, and IsPaid makes a
        // later call skip those already served.
        foreach (
            var who in town.Players.Select(id => people[id]).Where(who => HasDataOfRun(who, town.Start) && !who.Get<BallGameData>().IsPaid)
        )
        {
            // FindIndex gives -1 for a player without points, which becomes place 0. The first
            // entry has index 0 and place 1.
            int place = GetRanking(people, town.Start, town.End).FindIndex(entry => entry.Id == who.UserId) + 1;
            // Both ends of a row's range count: a row from 4 to 10 covers places 4 and 10. A place
            // outside the rows brings no letter, but the player still counts as paid.
            if (World.Tables.DTElevenMatchRank.DataList.Find(row => row.Rank.X <= place && place <= row.Rank.Y) is { } prize)
            {
                Mail.Send(
                    who,
                    LetterId.Ranked,
                    Mail.GoodsOf(prize.Reward),
                    null,
                    World.Tables.DTFunctionUnlock[GameFunctionType.MatchSuperEleven].KeyName,
                    place
                );
            }

            who.Get<BallGameData>().IsPaid = true;
        }
    }

    // A player's points in the run that began then. After its end they include the bonus of all games that are still open.
    private static int PointsOf(Player player, int start)
    {
        if (!HasDataOfRun(player, start))
        {
            return 0;
        }

        // The bonus is only added on reading and never stored, so asking again doesn't add it
        // twice.
        var data = player.Get<BallGameData>();
        return data.Points + (World.Now < PlayedUntil(player.PeriodOf<BallGameData>()!.End) ? 0 : data.Games.Sum(BonusOf));
    }

    /// <summary>
    /// Only what the factor adds beyond the game's own points: 200 points at a factor of 1.5 give
    /// 200 * 0.5 = 100. Fractions are cut off.
    /// </summary>
    private static int BonusOf(MERGE_WATERMELON_ARCHIVE_LIST game) =>
        (int)(game.Points * (BallRules.ScoreFactor(Constants, game.StepCount) - 1));

    private static bool HasDataOfRun(Player player, int start) =>
        player.PeriodOf<BallGameData>() is { } period && Run.IsSameStart(period.Start, start);

    /// <summary>
    /// If the town's list belongs to another run, only neighbours are ranked. Entries without
    /// points are dropped. The sort is stable, so on equal points players stand before neighbours,
    /// and players among themselves in the order they joined.
    /// </summary>
    private static List<(int Id, int Points)> GetRanking(People people, int start, int end)
    {
        var town = people.Town.Get<BallPlayersData>();
        var players = Run.IsSameStart(town.Start, start) ? town.Players.AsEnumerable() : [];
        // A neighbour's points grow with the time PlayedBy counts between the start and the end of
        // playing, so they need no storage.
        var neighbours = World
            .Rows<PaceRow>()
            .Select(row => (Id: row.ID, Points: (int)(Settings.Keen * row.Pace * Rankings.PlayedBy(row, start, PlayedUntil(end)))));
        return
        [
            .. players
                .Select(id => (Id: id, Points: PointsOf(people.Peek(id), start)))
                .Concat(neighbours)
                .Where(static entry => entry.Points > 0)
                .OrderByDescending(static entry => entry.Points),
        ];
    }
}
