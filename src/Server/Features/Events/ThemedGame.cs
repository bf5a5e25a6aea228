using Activity;

namespace Vantry.Server;

/// <summary>A series of small games that get harder, and tasks for playing them.</summary>
internal sealed class ThemedGame : TaskEvent<ThemedGameData>
{
    public ThemedGame() : base(GameFunctionType.ThemedEventGame, TaskOwner.ThemedEventGame, static data => data.Tasks)
    {
        Tells<C_ACTIVITY_THEMED_EVENT_GAME_INFO, S_ACTIVITY_THEMED_EVENT_GAME_INFO>(GetGames);
        Answers<C_ACTIVITY_THEMED_EVENT_GAME_REWARD, S_ACTIVITY_THEMED_EVENT_GAME_REWARD>((player, _) =>
        {
            var reply = new S_ACTIVITY_THEMED_EVENT_GAME_REWARD { Resource = new RESOURCE() };
            reply.FinishTaskIds.AddRange(Claim(player, Of(player).Tasks, reply.Resource));
            return reply;
        });
        Answers<C_ACTIVITY_THEMED_EVENT_GAME_SUCCESS, S_ACTIVITY_THEMED_EVENT_GAME_SUCCESS>(FinishGame);
    }

    private S_ACTIVITY_THEMED_EVENT_GAME_INFO GetGames(Player player, C_ACTIVITY_THEMED_EVENT_GAME_INFO _)
    {
        var reply = new S_ACTIVITY_THEMED_EVENT_GAME_INFO { StartAt = RunFor(player)?.Start ?? 0, EndAt = RunFor(player)?.End ?? 0, ThemedEventGameGroupGameId = RunFor(player)?.Row ?? 0 };
        if (HasBegun(player))
        {
            var data = player.Of<ThemedGameData>();
            reply.UnlockGameIds.AddRange(data.Won);
            reply.TaskData.AddRange(data.Tasks.Select(task => new TASK_INFO
            {
                TaskId = task.TaskId, ConditionParam = Tasks.GoalOf(task.TaskId), Completed = Math.Min(Tasks.CountOf(player, task), Tasks.GoalOf(task.TaskId)),
                Status = Tasks.StatusOf(player, task)
            }));
        }

        return reply;
    }

    private S_ACTIVITY_THEMED_EVENT_GAME_SUCCESS FinishGame(Player player, C_ACTIVITY_THEMED_EVENT_GAME_SUCCESS request)
    {
        var won = Of(player).Won;
        Refused.Unless(ThemedGameRules.IsOpen(World.Tables.DTThemedEventGame[Run!.Row], won, request.MiniGameId), Refusal.Mismatch,
            $"{request.MiniGameId} isn't open yet.");
        GameHouse.Win(player, request.MiniGameId);
        if (!won.Contains(request.MiniGameId))
        {
            won.Add(request.MiniGameId);
        }

        return new S_ACTIVITY_THEMED_EVENT_GAME_SUCCESS { MiniGameId = request.MiniGameId };
    }

    protected override void Begin(Player player, ThemedGameData data) =>
        data.Tasks.AddRange(World.Tables.DTThemedEventGame[Run!.Row].MissionList.Select(id => Tasks.Begin(player, id)));
}
