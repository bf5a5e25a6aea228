/*
 * Serves a series of small games, remembers which were won, and rewards the tasks that go with
 * them. The row of the current run in DTThemedEventGame names the tasks, which Begin creates once
 * for each player and run. FinishGame lets ThemedGameRules decide from the earlier wins whether a
 * game is open, then records the win. Claiming and the letter for unclaimed tasks come from
 * TaskEvent.
 */
using Activity;

namespace Vantry.Server;

/// <summary>A series of small games that get harder, and tasks for playing them.</summary>
internal sealed class ThemedGame : TaskEvent<ThemedGameData>
{
    public ThemedGame()
        : base(GameFunctionType.ThemedEventGame, TaskOwner.ThemedEventGame, static data => data.Tasks)
    {
        OnQuery<C_ACTIVITY_THEMED_EVENT_GAME_INFO, S_ACTIVITY_THEMED_EVENT_GAME_INFO>(GetGames);
        OnCommand<C_ACTIVITY_THEMED_EVENT_GAME_REWARD, S_ACTIVITY_THEMED_EVENT_GAME_REWARD>(
            (player, _) =>
            {
                var reply = new S_ACTIVITY_THEMED_EVENT_GAME_REWARD { Resource = new RESOURCE() };
                // Claim gives the rewards of all done tasks at once and returns their ids. If none
                // is done it refuses, and nothing is sent.
                reply.FinishTaskIds.AddRange(Claim(player, RequireData(player).Tasks, reply.Resource));
                return reply;
            }
        );
        OnCommand<C_ACTIVITY_THEMED_EVENT_GAME_SUCCESS, S_ACTIVITY_THEMED_EVENT_GAME_SUCCESS>(FinishGame);
    }

    private S_ACTIVITY_THEMED_EVENT_GAME_INFO GetGames(Player player, C_ACTIVITY_THEMED_EVENT_GAME_INFO _)
    {
        var reply = new S_ACTIVITY_THEMED_EVENT_GAME_INFO
        {
            StartAt = RunFor(player)?.Start ?? 0,
            EndAt = RunFor(player)?.End ?? 0,
            ThemedEventGameGroupGameId = RunFor(player)?.RowId ?? 0,
        };
        // IsOn alone isn't enough, because the data may still lack the tasks of this run until
        // Begin was called.
        if (HasBegun(player))
        {
            var data = player.Get<ThemedGameData>();
            reply.UnlockGameIds.AddRange(data.Won);
            // Completed is capped at the goal: a count of 7 for a goal of 5 is shown as 5.
            reply.TaskData.AddRange(
                data.Tasks.Select(task => new TASK_INFO
                {
                    TaskId = task.TaskId,
                    ConditionParam = Tasks.GoalOf(task.TaskId),
                    Completed = Math.Min(Tasks.CountOf(player, task), Tasks.GoalOf(task.TaskId)),
                    Status = Tasks.StatusOf(player, task),
                })
            );
        }

        return reply;
    }

    private S_ACTIVITY_THEMED_EVENT_GAME_SUCCESS FinishGame(Player player, C_ACTIVITY_THEMED_EVENT_GAME_SUCCESS request)
    {
        // This is the list in the player's data, so adding to it below stores the win. RequireData
        // must come before the use of Run, which needs an event that is on.
        var won = RequireData(player).Won;
        Refused.Unless(
            ThemedGameRules.IsOpen(World.Tables.DTThemedEventGame[Run!.RowId], won, request.MiniGameId),
            Refusal.Mismatch,
            $"The game {request.MiniGameId} isn't open yet."
        );
        // Each accepted win is passed on, also a repeated one, but Won keeps an id only once.
        MiniGames.RecordWin(player, request.MiniGameId);
        if (!won.Contains(request.MiniGameId))
        {
            won.Add(request.MiniGameId);
        }

        return new S_ACTIVITY_THEMED_EVENT_GAME_SUCCESS { MiniGameId = request.MiniGameId };
    }

    /// <summary>
    /// Appends without clearing, so a second call in the same run would double the tasks. The
    /// schedule in TaskEvent prevents that by asking for data from this run first.
    /// </summary>
    protected override void Begin(Player player, ThemedGameData data) =>
        data.Tasks.AddRange(World.Tables.DTThemedEventGame[Run!.RowId].MissionList.Select(id => Tasks.CreateTask(player, id)));
}
