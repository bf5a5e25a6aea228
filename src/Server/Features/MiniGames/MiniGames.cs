/*
 * Accepts results of small games and pays for them in two ways. Finish counts wins in the house
 * towards a daily reward, which TakeReward pays once, while OpenCase uses up an item on the island
 * and pays at once by rating. The daily state is in GameHouseData and must be reached through
 * DataForToday, which resets it when the day has changed. RecordWin is shared with other code and
 * keeps a minimum time between wins.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>The house of small games. The server trusts the client about the result, but decides which games there are and what they pay.</summary>
internal sealed class MiniGames : Feature
{
    public MiniGames()
    {
        OnQuery<C_MINI_GAME_INFO, S_MINI_GAME_INFO>(
            static (player, _) =>
            {
                // Goes through DataForToday, so the first query of a new day shows 0 and unclaimed
                // instead of the values of the day before.
                var today = DataForToday(player);
                return new S_MINI_GAME_INFO { DailyRewardStatus = today.IsRewarded ? 1 : 0, DailyTaskCount = today.Finished };
            }
        );
        OnCommand<C_MINI_GAME_COLLECTION_REWARD, S_MINI_GAME_COLLECTION_REWARD>(Finish);
        OnCommand<C_MINI_GAME_COLLECTION_DAILY_REWARD, S_MINI_GAME_COLLECTION_DAILY_REWARD>(TakeReward);
        OnCommand<C_MINI_GAME_REWARD, S_MINI_GAME_REWARD>(OpenCase);
    }

    private static GameHouseData DataForToday(Player player)
    {
        var data = player.Get<GameHouseData>();
        // WonAt isn't reset, so the minimum time between two wins also holds across midnight.
        if (player.IsDayOver(data.Day))
        {
            data.Day = player.Today;
            data.Finished = 0;
            data.IsRewarded = false;
        }

        return data;
    }

    // The games of yesterday and tomorrow count as well: a game may have begun before midnight, and for players further east it is already tomorrow.
    private static S_MINI_GAME_COLLECTION_REWARD Finish(Player player, C_MINI_GAME_COLLECTION_REWARD request)
    {
        var house = World.Tables.DTMiniGameHouse.DataList.Find(row => row.GameID.Contains(request.MiniGameId));
        // C is enough to win here. An unknown rating is read as D by RatingOf and refused with it.
        Refused.Unless(
            house != null && RatingOf(request.Rank) != MiniGameRating.D,
            Refusal.Mismatch,
            $"The house has no game {request.MiniGameId}, or it wasn't won: its rating is '{request.Rank}'."
        );
        Refused.Unless(
            Conditions.IsOpen(player, GameFunctionType.MiniGameHouse),
            Refusal.Condition,
            "The house of games isn't open to the player yet."
        );
        // Range takes a start and a count, so this tries -1, 0 and 1: the game passes if it is
        // open on at least one of the three days.
        Refused.Unless(
            Enumerable.Range(-1, 3).Any(days => house!.IsOpenOn(World.DateOf(World.Today + days))),
            Refusal.NotNow,
            $"Game {request.MiniGameId} can't be played today."
        );
        // Must come before the count goes up: it throws if the last win was too recent, and such a
        // win mustn't bring the daily reward closer.
        RecordWin(player, request.MiniGameId);
        DataForToday(player).Finished++;
        return new S_MINI_GAME_COLLECTION_REWARD();
    }

    /// <summary>Accepts a won game, but not before the shortest time in which one can be played.</summary>
    public static void RecordWin(Player player, int game)
    {
        var today = DataForToday(player);
        Refused.Unless(
            World.HasElapsed(today.WonAt, MiniGameRules.MinSecondsPerGame),
            Refusal.NotNow,
            $"A game takes at least {MiniGameRules.MinSecondsPerGame} seconds, and the player has won another since."
        );
        // Set only for an accepted win, so attempts that come too early don't make the player wait
        // longer.
        today.WonAt = World.Now;
        player.ReportDeed(Condition.FinishMiniGame, game);
    }

    private static S_MINI_GAME_COLLECTION_DAILY_REWARD TakeReward(Player player, C_MINI_GAME_COLLECTION_DAILY_REWARD request)
    {
        var today = DataForToday(player);
        var task = World.Tables.DTTaskDef[TaskId.ThreeGames];
        // The number of wins needed comes from the task table, and so does the reward. Finished
        // may be higher than that, as further wins still count.
        Refused.Unless(
            !today.IsRewarded && today.Finished >= task.TaskCondition!.C,
            Refusal.Condition,
            $"The reward is for {task.TaskCondition?.C} games won in a day, of which the player has won {today.Finished}, or it was claimed."
        );
        // Marks the day as paid before giving anything. DataForToday clears it on the next day.
        today.IsRewarded = true;
        var reply = new S_MINI_GAME_COLLECTION_DAILY_REWARD { Resource = new RESOURCE(), DailyRewardStatus = 1 };
        task.TaskReward.ForEach(reward => player.Give(reward, 1, reply.Resource));
        return reply;
    }

    private static S_MINI_GAME_REWARD OpenCase(Player player, C_MINI_GAME_REWARD request)
    {
        var item = player.Island.Get(request.ItemId);
        // The item must lie on the land, be of the kind that holds games, and list the requested
        // game. Without the last check, a client could name a game with better rewards than those
        // in the item.
        Refused.Unless(
            item is { Location: ItemLocation.OnLand, Lock: not true }
                && World.ItemDefOf(item.ConfigId) is { CustomFunction: Categories.MiniGame } row
                && row.MiniGameIds.Contains(request.Id),
            Refusal.Mismatch,
            $"Item '{item.ItemId}' contains no game {request.Id}, or can't be used now."
        );
        var game = World.Tables.DTMiniGameInfo[request.Id];
        // Throws for D before the item is removed, so a lost game doesn't use it up.
        int reward = RatingOf(request.Rank) switch
        {
            MiniGameRating.A => game.RankAReward,
            MiniGameRating.B => game.RankBReward,
            MiniGameRating.C => game.RankCReward,
            _ => throw new Refused(Refusal.Mismatch, $"The game wasn't won: its rating is '{request.Rank}'."),
        };
        player.Island.Remove(item);
        // Names the removed item, so that the client takes it away too. The reward is added to the
        // same resource.
        var reply = new S_MINI_GAME_REWARD { Resource = new RESOURCE { DeleteItemIds = { item.ItemId } } };
        player.Give(reward, 1, reply.Resource);
        player.ReportDeed(Condition.FinishMiniGame, request.Id);
        // Reported for each win, but with 1 only for an A and 0 for B and C. These wins don't
        // raise Finished, so they don't count for the daily reward.
        player.ReportDeed(Condition.MiniGameS, request.Id, RatingOf(request.Rank) == MiniGameRating.A ? 1 : 0);
        return reply;
    }

    /// <summary>
    /// Matches the exact capital letter. Anything else, such as "a", an empty text or null, becomes
    /// D, which the callers treat as not won.
    /// </summary>
    private static MiniGameRating RatingOf(string rank) =>
        rank switch
        {
            "A" => MiniGameRating.A,
            "B" => MiniGameRating.B,
            "C" => MiniGameRating.C,
            _ => MiniGameRating.D,
        };
}
