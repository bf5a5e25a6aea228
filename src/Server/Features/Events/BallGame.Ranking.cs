using Activity;

namespace Vantry.Server;

// The ranking of the week's points, with players and neighbours.
internal sealed partial class BallGame
{
    private const int c_ShownPlaces = 100;

    private static void Score(Player player, int points, RESOURCE resource)
    {
        if (points > 0)
        {
            player.Get<BallGameData>().Points += points;
            player.Give((int)CurrencyType.MatchSuperElevenPoints, points, resource);
        }
    }

    // Happens by itself, because others may still wait for the prizes of the week before. Then it happens with a later request.
    private static void JoinRanking(Player player)
    {
        var town = player.People.Town.Get<BallPlayersData>();
        var period = player.PeriodOf<BallGameData>()!;
        if (!Run.IsSameStart(town.Start, period.Start))
        {
            player.People.RunInBatches(SendPrizeBatch);
            if (HasPrizes(town))
            {
                return;
            }

            town.Start = period.Start;
            town.End = period.End;
            town.Paid = 0;
            town.Players.Clear();
            town.Scores.Clear();
        }

        if (!town.Players.Contains(player.UserId))
        {
            town.Players.Add(player.UserId);
        }

        player.Get<BallGameData>().IsRanked = true;
    }

    private S_ACTIVITY_MERGE_WATERMELON_RANKING_LIST Rank(Player player, Dictionary<int, int> saved)
    {
        var run = Run!;
        RequireData(player);
        return new S_ACTIVITY_MERGE_WATERMELON_RANKING_LIST
        {
            RankScoreList =
            {
                InOrder(player.People, run.Start, run.End, saved)
                    .Take(c_ShownPlaces)
                    .Select(
                        (each, i) =>
                        {
                            var shown = PublicProfile.Fill(
                                new MERGE_WATERMELON_RANK_SCORE_LIST(),
                                Friends.PeekForList(player.People, each.Id),
                                player
                            );
                            shown.Rank = i + 1;
                            shown.Score = each.Points;
                            return shown;
                        }
                    ),
            },
        };
    }

    private static void SendPrizes(Player player)
    {
        var town = player.People.Town.Get<BallPlayersData>();
        var data = player.Get<BallGameData>();
        player.People.RunInBatches(SendPrizeBatch);
        if (IsOf(player, town.Start) && HasPrizes(town))
        {
            // The prize comes soon. Until then the player may begin another week.
            town.Scores.TryAdd(player.UserId, PointsOf(player, town.Start)!.Value);
        }
        else
        {
            data.IsPaid = true;
        }
    }

    private static bool HasPrizes(BallPlayersData town) => World.Now >= PlayedUntil(town.End) && town.Paid < town.Players.Count;

    // Prizes are sent to all players as soon as the first of them comes after the end.
    private static bool SendPrizeBatch(People people) =>
        people.Town.Get<BallPlayersData>() is var town
        && HasPrizes(town)
        && town.SendPrizes(people, who => PointsOf(who, town.Start), who => SendPrize(who, town));

    private static void SendPrize(Player who, BallPlayersData town)
    {
        var data = IsOf(who, town.Start) ? who.Get<BallGameData>() : null;
        int place = InOrder(who.People, town.Start, town.End).FindIndex(each => each.Id == who.UserId) + 1;
        if (
            data?.IsPaid != true
            && World.Tables.DTElevenMatchRank.DataList.Find(row => row.Rank.X <= place && place <= row.Rank.Y) is { } prize
        )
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

        data?.IsPaid = true;
    }

    // After the end they include the bonus of all games that are still open.
    private static int? PointsOf(Player player, int start)
    {
        if (!IsOf(player, start))
        {
            return null;
        }

        var data = player.Get<BallGameData>();
        return data.Points + (World.Now < PlayedUntil(player.PeriodOf<BallGameData>()!.End) ? 0 : data.Games.Sum(BonusOf));
    }

    private static int BonusOf(MERGE_WATERMELON_ARCHIVE_LIST game) =>
        (int)(game.Points * (BallRules.ScoreFactor(Constants, game.StepCount) - 1));

    private static bool IsOf(Player player, int start) =>
        player.PeriodOf<BallGameData>() is { } period && Run.IsSameStart(period.Start, start);

    private static List<(int Id, int Points)> InOrder(People people, int start, int end, Dictionary<int, int>? saved = null)
    {
        var town = people.Town.Get<BallPlayersData>();
        var players = Run.IsSameStart(town.Start, start) ? town.ScoresOf(people, each => PointsOf(each, start), saved) : [];
        return
        [
            .. players
                .Concat(
                    World
                        .Rows<PaceRow>()
                        .Select(row => (row.ID, (int)(Settings.Keen * row.Pace * Rankings.PlayedBy(row, start, PlayedUntil(end)))))
                )
                .Where(static each => each.Item2 > 0)
                .OrderByDescending(static each => each.Item2),
        ];
    }
}
