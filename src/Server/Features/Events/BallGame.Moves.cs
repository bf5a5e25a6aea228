/*
 * Keeps the server's record of a ball game in step with the moves that the client reports. Save,
 * Choose and Finish get the open game from GameOf, which may refuse the request or begin a new
 * game. Save lets Move pay for the move and change the list of balls, then UpdatePlaces copies the
 * reported places onto the balls that are left. Choose sets the next ball, which the following
 * drop has to match. Finish adds the bonus and closes the game.
 */
using System.Text.RegularExpressions;
using Activity;

namespace Vantry.Server;

// The client has already made a move when it reports it, so moves are never refused. An impossible one earns nothing and adds no ball.
internal sealed partial class BallGame
{
    /// <summary>
    /// A dropped ball lies here until UpdatePlaces finds a valid reported place for it, usually
    /// within the same request.
    /// </summary>
    private const string c_DropPlace = "0,330";

    /// <summary>
    /// Accepts two numbers with up to four digits before the point and nine after it, such as
    /// "-12.5,330", but not "12345,0" or "1, 2".
    /// </summary>
    [GeneratedRegex(@"^-?\d{1,4}(\.\d{1,9})?,-?\d{1,4}(\.\d{1,9})?$")]
    private static partial Regex PlacePattern { get; }

    private S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE Save(Player player, C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE request)
    {
        var game = GameOf(player, request.MultiplierId);
        var reply = new S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE { MultiplierId = request.MultiplierId, Resource = new RESOURCE() };
        if (CanPlay(player))
        {
            Move(player, game, request, reply.Resource);
        }

        // Comes after Move, so that a ball just dropped or merged gets its place too, and because
        // Move compares the old list with the reported one to find a pinned ball.
        UpdatePlaces(game, request.CoordList);
        return reply;
    }

    /// <summary>
    /// Each case checks its conditions in its guard, before anything is paid. If a guard fails, no
    /// case runs and the game stays as it was.
    /// </summary>
    private void Move(Player player, MERGE_WATERMELON_ARCHIVE_LIST game, C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE request, RESOURCE resource)
    {
        // MultiplierId is the key of the row, and Rate is the factor for both the price of a drop
        // and the points of a merge.
        int rate = World.Tables.DTSuperElevenRate[game.MultiplierId].Rate;
        int id = request.ElevenBallId;
        switch (request.Type)
        {
            case BallRules.Drop when MayDrop(game, id) && player[CurrencyType.MatchSuperElevenEnergy] >= rate:
                player.Pay(CurrencyType.MatchSuperElevenEnergy, rate, resource);
                game.CoordList.Add(new MERGE_WATERMELON_COORD_LIST { Id = id, Coord = c_DropPlace });
                game.NextElevenBallId = 0;
                game.StepCount++;
                break;
            // The id is that of the ball that results: 4 uses up the first two balls with id 3.
            // With fewer than two of them the pattern doesn't match. ToArray ends the search
            // before the list is changed.
            case BallRules.Merge
                when World.Tables.DTElevenBall.GetOrDefault(id) is { } ball
                    && game.CoordList.Where(smaller => smaller.Id == id - 1).Take(2).ToArray() is [var first, var second]:
                game.CoordList.Remove(first);
                game.CoordList.Remove(second);
                game.CoordList.Add(new MERGE_WATERMELON_COORD_LIST { Id = id, Coord = first.Coord });
                // At a rate of 2, a ball with a PointCount of 10 adds 20, both to this game and
                // through AddPoints.
                game.Points += ball.PointCount * rate;
                AddPoints(player, ball.PointCount * rate, resource);
                if (ball.Reward > 0)
                {
                    player.Give(ball.Reward, 1, resource);
                }

                break;
            case BallRules.Pin
                when player[CurrencyType.MatchSuperElevenEliminateItem] > 0 && FindMissing(game, request.CoordList) is { } pinned:
                player.Pay(CurrencyType.MatchSuperElevenEliminateItem, 1, resource);
                game.CoordList.Remove(pinned);
                break;
            // Only grants the permission. The new ball arrives with a later request, in which
            // Choose uses MaySwap up.
            case BallRules.Swap when player[CurrencyType.MatchSuperElevenSwitchItem] > 0:
                player.Pay(CurrencyType.MatchSuperElevenSwitchItem, 1, resource);
                player.Get<BallGameData>().MaySwap = true;
                break;
        }
    }

    // If the next ball isn't known, any that can be dropped is allowed. It may have been chosen for a game that ended at that moment.
    private static bool MayDrop(MERGE_WATERMELON_ARCHIVE_LIST game, int id) =>
        game.NextElevenBallId == 0 ? id is > 0 and <= BallRules.LargestToDrop : id == game.NextElevenBallId;

    // A ball that the server knows and the client doesn't report any more.
    private static MERGE_WATERMELON_COORD_LIST? FindMissing(
        MERGE_WATERMELON_ARCHIVE_LIST game,
        IEnumerable<MERGE_WATERMELON_COORD_LIST> reported
    )
    {
        var reportedCounts = reported.CountBy(static ball => ball.Id).ToDictionary();
        // If the server has 3, 3 and 5 and the client reports 3 and 5, the first 3 is returned.
        // Which of two equal balls goes doesn't matter, since UpdatePlaces hands out their places
        // anew. Null means that none is missing, and then no item is paid for.
        return game.CoordList.FirstOrDefault(ball =>
            game.CoordList.Count(same => same.Id == ball.Id) > reportedCounts.GetValueOrDefault(ball.Id)
        );
    }

    private S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2 Choose(Player player, C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2 request)
    {
        var game = GameOf(player, request.MultiplierId);
        var data = player.Get<BallGameData>();
        int id = request.ElevenBallId;
        if ((data.MaySwap || game.NextElevenBallId == 0) && id is > 0 and <= BallRules.LargestToDrop)
        {
            game.NextElevenBallId = id;
            data.MaySwap = false;
        }

        UpdatePlaces(game, request.CoordList);
        // If the choice wasn't accepted, this returns the ball that was set before, not the
        // requested one.
        return new S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2 { MultiplierId = game.MultiplierId, ElevenBallId = game.NextElevenBallId };
    }

    private S_ACTIVITY_MERGE_WATERMELON_GAME_END Finish(Player player, C_ACTIVITY_MERGE_WATERMELON_GAME_END request)
    {
        var game = GameOf(player, request.MultiplierId);
        var reply = new S_ACTIVITY_MERGE_WATERMELON_GAME_END { Resource = new RESOURCE() };
        // Games that are still open at the end of the playing time are counted with their bonus there: see PointsOf.
        if (CanPlay(player))
        {
            AddPoints(player, BonusOf(game), reply.Resource);
            player.Get<BallGameData>().Games.Remove(game);
        }

        return reply;
    }

    private MERGE_WATERMELON_ARCHIVE_LIST GameOf(Player player, int rate)
    {
        var data = RequireData(player);
        var row = World.Tables.DTSuperElevenRate.GetOrDefault(rate);
        Refused.Unless(
            row != null && data.Points >= row.UnlockPoints,
            Refusal.Condition,
            $"There is no rate {rate}, or it needs more than {data.Points} points."
        );
        // Set only after the check, so a rate that is still locked is never remembered.
        data.Rate = rate;
        var game = data.Games.FirstOrDefault(game => game.MultiplierId == rate);
        if (game == null)
        {
            game = new MERGE_WATERMELON_ARCHIVE_LIST { MultiplierId = rate };
            data.Games.Add(game);
        }

        return game;
    }

    // The client decides where the balls lie, but not which balls there are.
    private static void UpdatePlaces(MERGE_WATERMELON_ARCHIVE_LIST game, IEnumerable<MERGE_WATERMELON_COORD_LIST> reported)
    {
        var places = reported.ToLookup(static ball => ball.Id, static ball => ball.Coord);
        foreach (var kind in game.CoordList.GroupBy(static ball => ball.Id))
        {
            // Balls of one kind are paired in order, and Zip stops at the shorter list. If the
            // server has two and the client reports three, the third is ignored. If it reports
            // one, the second ball keeps its old place.
            foreach (var (ball, place) in kind.Zip(places[kind.Key]))
            {
                if (PlacePattern.IsMatch(place))
                {
                    ball.Coord = place;
                }
            }
        }
    }
}
