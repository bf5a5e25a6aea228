/*
 * Runs the series of small games and its tasks. OnGameStart launches a game, a good rating is
 * reported to the server, and the reply adds the game to UnlockGameIds and fires the pass event.
 * Task counts arrive through GameTaskMgr, which the feature connects to VerifyTaskByServer. Tasks
 * and won games are changed in place inside the info record, so whoever holds these lists sees the
 * new values.
 */
using Activity;

namespace Vantry.Game;

internal sealed class ThemedGameFeature : Feature
{
    public ThemedGameFeature()
    {
        AddActivity(static () => new ThemedEventGameActivity());
        GameTaskMgr.AddOwner(
            TaskOwner.ThemedEventGame,
            static each => ActivityMgr.Instance.Get<ThemedEventGameActivity>().VerifyTaskByServer(each.TaskId, each.Count)
        );
    }
}

/// <summary>Fired when a small game was won for the first time.</summary>
public sealed class ThemedEventGamePassEventArgs : PlainEvent<ThemedEventGamePassEventArgs>;

/// <param name="UnlockGameIds">The small games that were won.</param>
public sealed record ThemedEventGameActivityInfo(
    int StartTime,
    int EndTime,
    int ThemedEventGameGroupGameId,
    List<CommonTaskInfo> TaskData,
    List<int> UnlockGameIds
) : ActivityInfoBase(StartTime, EndTime)
{
    /// <summary>
    /// Looked up at each read; the group id must have a row in the table.
    /// </summary>
    public DRThemedEventGame Row => GameEntry.ConfigTable.Tables.DTThemedEventGame[ThemedEventGameGroupGameId];
}

/// <summary>A series of small games, from easy to hard, and tasks about playing them.</summary>
public sealed class ThemedEventGameActivity()
    : ActivityBase<ThemedEventGameActivityInfo, S_ACTIVITY_THEMED_EVENT_GAME_INFO>(
        GameFunctionType.ThemedEventGame,
        static () => new C_ACTIVITY_THEMED_EVENT_GAME_INFO()
    )
{
    /// <summary>
    /// The request names no task, so the ids in the reply decide which ones become claimed. The
    /// callback runs after OnChanged, when the states are already up to date.
    /// </summary>
    public void C_ACTIVITY_THEMED_EVENT_GAME_REWARD(Action onDone) =>
        Scope.Claim(
            new C_ACTIVITY_THEMED_EVENT_GAME_REWARD(),
            (S_ACTIVITY_THEMED_EVENT_GAME_REWARD reply) =>
            {
                foreach (var task in ActivityInfo!.TaskData.Where(task => reply.FinishTaskIds.Contains(task.TaskDef.ID)))
                {
                    task.Status = TaskState.Claimed;
                }

                OnChanged();
                onDone();
            }
        );

    /// <param name="isCurGame">Whether it is the next game of its series.</param>
    public void OnGameStart(int gameId, bool isCurGame)
    {
        if (isCurGame)
        {
            // The start time is stored with the game, so that the mark does not count for a later
            // run of the activity. Replaying a won game leaves the mark alone.
            SettingManager.ThemedGameSeen = (ActivityInfo!.StartTime, gameId);
            OnChanged();
        }

        MiniGameMgr.LaunchMiniGame(
            gameId,
            null,
            null,
            rating =>
            {
                // Only these three ratings count as a win; with another one nothing is sent.
                if (rating is MiniGameRating.A or MiniGameRating.B or MiniGameRating.C)
                {
                    ReportGameWon(gameId);
                }
            }
        );
    }

    public void VerifyTaskByServer(int taskId, int completeCount)
    {
        // Must stay ahead of the loop, which reads ActivityInfo without a null check.
        if (!IsUnlock)
        {
            return;
        }

        // Only open tasks are touched, so a late count cannot reopen one that is done or claimed.
        foreach (var task in ActivityInfo!.TaskData.Where(task => task.TaskDef.ID == taskId && task.Status == TaskState.Open))
        {
            // With a target of 5, a count of 7 is stored as 5 and the task is done, while a count
            // of 3 leaves it open.
            task.CompletedNum = Math.Min(completeCount, task.TargetNum);
            task.Status = task.CompletedNum >= task.TargetNum ? TaskState.Done : TaskState.Open;
        }

        OnChanged();
    }

    protected override ThemedEventGameActivityInfo? ParseInfo(S_ACTIVITY_THEMED_EVENT_GAME_INFO reply)
    {
        if (reply.EndAt == 0)
        {
            return null;
        }

        var tables = GameEntry.ConfigTable.Tables;
        // Tasks without a table row are dropped before ReadTask, whose lookup needs that row. The
        // won games are copied into a list of their own, because ReportGameWon adds to it.
        return new ThemedEventGameActivityInfo(
            reply.StartAt,
            reply.EndAt,
            reply.ThemedEventGameGroupGameId,
            [.. reply.TaskData.Where(task => tables.DTTaskDef.GetOrDefault(task.TaskId) != null).Select(ReadTask)],
            [.. reply.UnlockGameIds]
        );
    }

    // Updates a known task in place, since an open list shows this object.
    private CommonTaskInfo ReadTask(CommonMap.TASK_INFO task)
    {
        var info =
            ActivityInfo?.TaskData.Find(known => known.TaskDef.ID == task.TaskId)
            ?? new CommonTaskInfo { TaskDef = GameEntry.ConfigTable.Tables.DTTaskDef[task.TaskId] };
        info.CompletedNum = task.Completed;
        info.TargetNum = task.ConditionParam;
        info.Status = task.Status;
        return info;
    }

    protected override void RefreshRedDot()
    {
        var info = ActivityInfo!;
        var seen = SettingManager.ThemedGameSeen;
        // A mark from a run with another start time counts as 0, so the next game shows as new
        // again.
        int last = seen.StartTime == info.StartTime ? seen.GameId : 0;
        // The page looks up its dots by these child names: the group id for the tasks, "0" for the
        // easy games and "1" for the hard ones.
        RedDot!
            .GetOrAddChild($"{info.ThemedEventGameGroupGameId}")
            .ChangeValue(info.TaskData.Exists(static task => task.Status == TaskState.Done) ? 1 : 0);
        RedDot.GetOrAddChild("0").ChangeValue(IsNew(info.Row.EasyGameList) ? 1 : 0);
        RedDot
            .GetOrAddChild("1")
            .ChangeValue(ThemedGameRules.IsHardOpen(info.Row, info.UnlockGameIds) && IsNew(info.Row.HardGameList) ? 1 : 0);

        bool IsNew(List<int> games)
        {
            // Next gives 0 when there is no game to play. With next 3 and last 2 the game is new;
            // once it was started, both are 3 and the dot goes out.
            int next = ThemedGameRules.Next(games, info.UnlockGameIds);
            return next != 0 && next != last;
        }
    }

    private void ReportGameWon(int gameId) =>
        Scope.Ask(
            new C_ACTIVITY_THEMED_EVENT_GAME_SUCCESS { MiniGameId = gameId },
            (S_ACTIVITY_THEMED_EVENT_GAME_SUCCESS reply) =>
            {
                // The info may be gone when the reply comes. A game that was won before is not
                // added twice and fires no event.
                if (ActivityInfo is { } info && !info.UnlockGameIds.Contains(reply.MiniGameId))
                {
                    info.UnlockGameIds.Add(reply.MiniGameId);
                    OnChanged(ThemedEventGamePassEventArgs.Create());
                }
            },
            () => Refresh()
        );
}
