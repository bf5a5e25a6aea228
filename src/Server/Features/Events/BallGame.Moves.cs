using System.Text.RegularExpressions;
using Activity;

namespace Vantry.Server;

// The client has already made a move when it reports it, so moves are never refused. An impossible one earns nothing and adds no ball.
internal sealed partial class BallGame
{
    private const string c_Top = "0,330";

    [GeneratedRegex(@"^-?\d{1,4}(\.\d{1,9})?,-?\d{1,4}(\.\d{1,9})?$")]
    private static partial Regex Place { get; }

    private S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE Save(Player player, C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE request)
    {
        var game = GameOf(player, request.MultiplierId);
        var reply = new S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE { MultiplierId = request.MultiplierId, Resource = new RESOURCE() };
        if (CanPlay(player))
        {
            Move(player, game, request, reply.Resource);
        }

        Put(game, request.CoordList);
        return reply;
    }

    private void Move(Player player, MERGE_WATERMELON_ARCHIVE_LIST game, C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE request, RESOURCE resource)
    {
        int rate = World.Tables.DTSuperElevenRate[game.MultiplierId].Rate;
        int id = request.ElevenBallId;
        switch (request.Type)
        {
            case BallRules.Drop when MayDrop(game, id) && player[CurrencyType.MatchSuperElevenEnergy] >= rate:
                player.Pay(CurrencyType.MatchSuperElevenEnergy, rate, resource);
                game.CoordList.Add(new MERGE_WATERMELON_COORD_LIST { Id = id, Coord = c_Top });
                game.NextElevenBallId = 0;
                game.StepCount++;
                break;
            case BallRules.Merge
                when World.Tables.DTElevenBall.GetOrDefault(id) is { } ball
                    && game.CoordList.Where(each => each.Id == id - 1).Take(2).ToArray() is [var one, var other]:
                game.CoordList.Remove(one);
                game.CoordList.Remove(other);
                game.CoordList.Add(new MERGE_WATERMELON_COORD_LIST { Id = id, Coord = one.Coord });
                game.Points += ball.PointCount * rate;
                Score(player, ball.PointCount * rate, resource);
                if (ball.Reward > 0)
                {
                    player.Give(ball.Reward, 1, resource);
                }

                break;
            case BallRules.Pin
                when player[CurrencyType.MatchSuperElevenEliminateItem] > 0 && Missing(game, request.CoordList) is { } pinned:
                player.Pay(CurrencyType.MatchSuperElevenEliminateItem, 1, resource);
                game.CoordList.Remove(pinned);
                break;
            case BallRules.Swap when player[CurrencyType.MatchSuperElevenSwitchItem] > 0:
                player.Pay(CurrencyType.MatchSuperElevenSwitchItem, 1, resource);
                player.Get<BallGameData>().MaySwap = true;
                break;
        }
    }

    // If the next ball isn't known, any that can be dropped is allowed: it may have been announced to a game that ended at that moment.
    private static bool MayDrop(MERGE_WATERMELON_ARCHIVE_LIST game, int id) =>
        game.NextElevenBallId == 0 ? id is > 0 and <= BallRules.LargestToDrop : id == game.NextElevenBallId;

    private static MERGE_WATERMELON_COORD_LIST? Missing(MERGE_WATERMELON_ARCHIVE_LIST game, IEnumerable<MERGE_WATERMELON_COORD_LIST> told)
    {
        var left = told.CountBy(static each => each.Id).ToDictionary();
        return game.CoordList.FirstOrDefault(each => game.CoordList.Count(same => same.Id == each.Id) > left.GetValueOrDefault(each.Id));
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

        Put(game, request.CoordList);
        return new S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2 { MultiplierId = game.MultiplierId, ElevenBallId = game.NextElevenBallId };
    }

    private S_ACTIVITY_MERGE_WATERMELON_GAME_END Finish(Player player, C_ACTIVITY_MERGE_WATERMELON_GAME_END request)
    {
        var game = GameOf(player, request.MultiplierId);
        var reply = new S_ACTIVITY_MERGE_WATERMELON_GAME_END { Resource = new RESOURCE() };
        // A game that is still open when the lights go out has its bonus already, and keeps it: see PointsOf.
        if (CanPlay(player))
        {
            Score(player, BonusOf(game), reply.Resource);
            player.Get<BallGameData>().Games.Remove(game);
        }

        return reply;
    }

    private MERGE_WATERMELON_ARCHIVE_LIST GameOf(Player player, int rate)
    {
        var data = RequireData(player);
        var row = World.Tables.DTSuperElevenRate.GetOrDefault(rate);
        Refused.Unless(row != null && data.Points >= row.UnlockPoints, Refusal.Condition, $"Nobody plays {rate} yet.");
        data.Rate = rate;
        if (data.Games.FirstOrDefault(game => game.MultiplierId == rate) is not { } game)
        {
            data.Games.Add(game = new MERGE_WATERMELON_ARCHIVE_LIST { MultiplierId = rate });
        }

        return game;
    }

    // The client decides where the balls lie, but not which balls there are.
    private static void Put(MERGE_WATERMELON_ARCHIVE_LIST game, IEnumerable<MERGE_WATERMELON_COORD_LIST> told)
    {
        var places = told.ToLookup(static each => each.Id, static each => each.Coord);
        foreach (var kind in game.CoordList.GroupBy(static each => each.Id))
        {
            foreach (var (ball, place) in kind.Zip(places[kind.Key]).Where(static each => Place.IsMatch(each.Second)))
            {
                ball.Coord = place;
            }
        }
    }
}
