/*
 * Keeps the client's copy of the club contest in step with the server. Init calls ListenToContest,
 * after which pushed messages update single tasks and timer ticks report those whose time is over,
 * while OnCLUB_COMPETE_INFO replaces the whole board. The club's score and place are held both in
 * SelfClubInfo and in SelfClubCompeteInfo, so changes are written to both. The player's own task
 * arrives with the club's data in OnCLUB_INFO or in a pushed message. Changes are passed on to the
 * forms as events and red dots, and ClearContestData drops everything when the club is lost.
 */
using Club;
using GameExpand;

namespace Vantry.Game;

// The weekly contest: the board, the player's task, the scores and the places.
public sealed partial class SocialClubMgr
{
    private const string c_ScoreRewardDot = c_RedDot + ".ClubCompeteScoreReward";
    private const string c_TaskDot = c_RedDot + ".ClubCompeteTask";
    /// <summary>
    /// The timers for the beginning and the end share this key, so removing it cancels whichever of
    /// them is pending.
    /// </summary>
    private const string c_ContestTimer = "CompeteInfoRefeshKey";

    // The tasks that were taken and whose time isn't over.
    private readonly List<S_CLUB_COMPETE_TASK_MESSAGE> taskTimer = [];

    /// <summary>The contest's data; null until it was requested.</summary>
    public S_CLUB_COMPETE_INFO? SelfClubCompeteInfo { get; private set; }

    /// <summary>The tasks on the board, by their places.</summary>
    public Dictionary<int, S_CLUB_COMPETE_TASK_MESSAGE> CompeteTaskDic { get; } = [];

    /// <summary>The task that the player has taken; null for none.</summary>
    public S_CLUB_COMPETE_TASK_MESSAGE? CurSelfTask { get; private set; }

    /// <summary>
    /// The goal differs for an upgraded task, so progress has to be compared with this result and
    /// not with a fixed number per task id.
    /// </summary>
    public static int GoalOf(S_CLUB_COMPETE_TASK_MESSAGE task) => ClubRules.GoalOf(Tables, task.TaskId, task.IsUpgrade == 1);

    /// <summary>
    /// The reply is stored before the callback runs, so the callback can read the new board from
    /// the properties.
    /// </summary>
    public void C_CLUB_COMPETE_INFO(Action? callback = null) =>
        Scope.Ask(
            new C_CLUB_COMPETE_INFO(),
            (S_CLUB_COMPETE_INFO reply) =>
            {
                OnCLUB_COMPETE_INFO(reply);
                callback?.Invoke();
            }
        );

    /// <summary>
    /// Replaces the board and rebuilds the list of running tasks. CurSelfTask isn't touched, since
    /// it comes with the club's data.
    /// </summary>
    public void OnCLUB_COMPETE_INFO(S_CLUB_COMPETE_INFO reply)
    {
        SelfClubCompeteInfo = reply;
        // The red dot for rewards is worked out from the score in SelfClubInfo, so this copy must
        // be updated before the check at the end.
        SelfClubInfo?.CompetitionScore = reply.ClubScore;
        CompeteTaskDic.Clear();
        taskTimer.Clear();
        foreach (var task in reply.TaskList)
        {
            CompeteTaskDic[task.FieldId] = task;
            // JudgeTime is true while the given time is still ahead. Such a task is watched by
            // UpdateTime until it runs out.
            if (TimeUtility.JudgeTime(task.ExpirationAt))
            {
                taskTimer.Add(task);
            }
            else if (task.ExpirationAt > 0 && task.TaskCompleted < GoalOf(task))
            {
                // The time ran out before this reply. With a goal of 10, a task at 7 is reported,
                // while one at 10 is finished and stays. An ExpirationAt of 0 means that no time
                // was running.
                ReportTaskTimeout(task);
            }
        }

        CheckScoreRewardRedTip();
    }

    /// <summary>
    /// The reply only triggers the callback. CurSelfTask is set by OnTaskMessage when a message
    /// with the player's id arrives.
    /// </summary>
    public void C_CLUB_COMPETE_TAKE_TASK(int fieldId, int taskId, Action callback) =>
        Scope.Claim(new C_CLUB_COMPETE_TAKE_TASK { FieldId = fieldId, TaskId = taskId }, (S_CLUB_COMPETE_TAKE_TASK _) => callback());

    /// <param name="type">1 to receive every change of the board, 2 to stop that.</param>
    public void C_CLUB_COMPETE_LISTEN_TASK(int type) =>
        Scope.Ask(new C_CLUB_COMPETE_LISTEN_TASK { Type = type }, static (S_CLUB_COMPETE_LISTEN_TASK _) => { });

    public void C_CLUB_COMPETE_TASK_FINISH(Action callback) =>
        Scope.Claim(
            new C_CLUB_COMPETE_TASK_FINISH(),
            (S_CLUB_COMPETE_TASK_FINISH reply) =>
            {
                // Cleared before the callback and the events, so that whoever they reach already
                // finds no task.
                CurSelfTask = null;
                SelfClubCompeteInfo?.TaskCount = reply.TaskCount;
                callback();
                // The place -1 without a task names no single place, unlike the events in
                // OnTaskMessage.
                GameEntry.Event.Fire(this, ClubCompeteTaskRefreshEventArgs.Create(-1, null));
                GameEntry.Event.Fire(this, ClubCompeteSelfTaskRefreshEventArgs.Create(null));
                ClearDots(c_TaskDot);
            }
        );

    public void C_CLUB_COMPETE_TASK_REFRESH(int type, int fieldId, Action? callback = null) =>
        Scope.Claim(
            new C_CLUB_COMPETE_TASK_REFRESH { Type = type, FieldId = fieldId },
            (S_CLUB_COMPETE_TASK_REFRESH _) => callback?.Invoke()
        );

    public void C_CLUB_COMPETE_SCORE_REWARD(int index, Action callback) =>
        Scope.Claim(
            new C_CLUB_COMPETE_SCORE_REWARD { Index = index },
            (S_CLUB_COMPETE_SCORE_REWARD reply) =>
            {
                // The reward must be marked as claimed before the check, or the red dot would
                // still count it as open.
                SelfClubCompeteInfo?.GetScoreRewardIds.Add(reply.Index);
                CheckScoreRewardRedTip();
                callback();
            }
        );

    public void C_CLUB_COMPETE_RANKING_LIST(Action<S_CLUB_COMPETE_RANKING_LIST> callback) =>
        Scope.Ask(
            new C_CLUB_COMPETE_RANKING_LIST(),
            (S_CLUB_COMPETE_RANKING_LIST reply) =>
            {
                // The list may be newer than the stored place. If the own club is in it with
                // another place, both copies are corrected and the board is told before the
                // callback runs. A club that isn't listed keeps its place.
                if (
                    SelfClubInfo is { } club
                    && SelfClubCompeteInfo is { } contest
                    && reply.ClubList.FirstOrDefault(each => each.ClubId == club.ClubId) is { } own
                    && own.Ranking != contest.Ranking
                )
                {
                    contest.Ranking = club.CompetitionRanking = own.Ranking;
                    GameEntry.Event.Fire(this, ClubCompeteTaskRefreshEventArgs.Create(-1, null));
                }

                callback(reply);
            }
        );

    public void C_CLUB_COMPETE_USER_LIST(Action<S_CLUB_COMPETE_USER_LIST> callback) => Scope.Ask(new C_CLUB_COMPETE_USER_LIST(), callback);

    /// <summary>
    /// The inner braces add the ids to the collection that the message already has; they don't
    /// assign a new one.
    /// </summary>
    public void C_CLUB_COMPETE_WAIT_TASK_REFRESH(IEnumerable<int> fieldIds) =>
        Scope.Claim(new C_CLUB_COMPETE_WAIT_TASK_REFRESH { FieldIds = { fieldIds } }, static (S_CLUB_COMPETE_WAIT_TASK_REFRESH _) => { });

    /// <summary>
    /// Takes the total progress, not an increase. Counts for a task other than the player's current
    /// one, or for one missing from the table, are ignored.
    /// </summary>
    public void VerifyTaskByServer(int taskId, int count)
    {
        if (CurSelfTask is not { } task || task.TaskId != taskId || Tables.DTTaskDef.GetOrDefault(taskId) == null)
        {
            return;
        }

        int goal = GoalOf(task);
        // With a goal of 10, a count of 12 is stored as 10, so the progress never shows more than
        // the goal.
        task.TaskCompleted = Math.Min(count, goal);
        // The board has an object of its own for this task, which is replaced by the updated one.
        CompeteTaskDic[task.FieldId] = task;
        GameEntry.Event.Fire(this, ClubCompeteSelfTaskRefreshEventArgs.Create(task));
        GameEntry.Event.Fire(this, ClubCompeteTaskRefreshEventArgs.Create(task.FieldId, task));
        // The goal must be above 0, since otherwise a count of 0 would already pass as finished.
        if (goal > 0 && count >= goal)
        {
            GameEntry.RedDot.ChangeValue(c_TaskDot, 1);
        }
    }

    private void ListenToContest()
    {
        Scope.Handle<S_CLUB_COMPETE_TASK_MESSAGE>(OnTaskMessage);
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => UpdateTime());
    }

    // The club's data is requested again when the contest begins and when it ends.
    private void CheckClubCompeteTimer()
    {
        // This runs after each reply with the club's data, so the former timer is removed before
        // the times are looked at anew.
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_ContestTimer);
        if (SelfClubInfo is not { } club)
        {
            return;
        }

        // The timers form a chain. For a contest from 100 to 200, a check at 50 sets a timer for
        // 100. Its request leads back here through OnCLUB_INFO, and the timer for 200 is set. Once
        // both times are over, none is set.
        if (TimeUtility.JudgeTime(club.CompetitionStartTime))
        {
            GameEntry.SyncServerTimeMgr.AddTimer(
                new TimerData(c_ContestTimer, club.CompetitionStartTime, () => C_CLUB_INFO(OnClubChanged))
            );
        }
        else if (TimeUtility.JudgeTime(club.CompetitionEndTime))
        {
            GameEntry.SyncServerTimeMgr.AddTimer(
                new TimerData(
                    c_ContestTimer,
                    club.CompetitionEndTime,
                    () =>
                    {
                        C_CLUB_INFO(OnClubChanged);
                        // The dots go out at once, without waiting for the reply to the request
                        // above.
                        ClearDots(c_ScoreRewardDot, c_TaskDot);
                    }
                )
            );
        }
    }

    /// <summary>
    /// Handles a pushed change of one place on the board. The order matters: lists and scores are
    /// updated first, then the player's own task, and the event for the board comes last.
    /// </summary>
    private void OnTaskMessage(S_CLUB_COMPETE_TASK_MESSAGE task)
    {
        CompeteTaskDic[task.FieldId] = task;
        // The older object for this place may hold another expiry time. If it stayed, UpdateTime
        // would report the place by outdated data.
        taskTimer.RemoveAll(each => each.FieldId == task.FieldId);
        if (TimeUtility.JudgeTime(task.ExpirationAt))
        {
            taskTimer.Add(task);
        }

        if (task.AddClubScore > 0)
        {
            // The message carries an increase: 30 on a score of 200 gives 230 in both copies,
            // which may lift the club over the next reward.
            SelfClubInfo?.CompetitionScore += task.AddClubScore;
            SelfClubCompeteInfo?.ClubScore += task.AddClubScore;
            CheckScoreRewardRedTip();
        }

        if (task.UserId == UserDataManager.Instance.GetUserId())
        {
            CurSelfTask = task;
            GameEntry.Event.Fire(this, ClubCompeteSelfTaskRefreshEventArgs.Create(task));
        }
        else if (CurSelfTask?.FieldId == task.FieldId)
        {
            // The place of the player's task no longer bears his id, so the task has ended for
            // him. The points in the message are added to his own score before the task is
            // dropped.
            SelfClubCompeteInfo?.MyScore += task.AddClubScore;
            CurSelfTask = null;
            GameEntry.Event.Fire(this, ClubCompeteSelfTaskRefreshEventArgs.Create(null));
            ClearDots(c_TaskDot);
        }

        GameEntry.Event.Fire(this, ClubCompeteTaskRefreshEventArgs.Create(task.FieldId, task));
    }

    private void UpdateTime()
    {
        // Runs backwards because RemoveAt moves the later entries down, and a forward loop would
        // skip one.
        for (int i = taskTimer.Count - 1; i >= 0; i--)
        {
            if (!TimeUtility.JudgeTime(taskTimer[i].ExpirationAt))
            {
                ReportTaskTimeout(taskTimer[i]);
                // Removing the entry keeps the next tick from reporting the same task again.
                taskTimer.RemoveAt(i);
            }
        }
    }

    private void ReportTaskTimeout(S_CLUB_COMPETE_TASK_MESSAGE task) => C_CLUB_COMPETE_TASK_REFRESH(ClubRules.TaskExpired, task.FieldId);

    // Shows a red dot if the club's score has reached a reward that the player hasn't claimed.
    private void CheckScoreRewardRedTip() =>
        GameEntry.RedDot.ChangeValue(
            c_ScoreRewardDot,
            SelfClubInfo is { CompetitionStatus: ClubRules.ContestRunning } club
            && SelfClubCompeteInfo is { } contest
            && ClubRules.MarksLeft(Tables, club.CompetitionLevel, club.CompetitionScore, contest.GetScoreRewardIds).Any()
                ? 1
                : 0
        );

    /// <summary>
    /// Only lights the dot, and never clears it. That is done where the task ends, at the end of
    /// the contest and when the club is lost.
    /// </summary>
    private void CheckTaskRedTip()
    {
        // A task with an id of 0 counts as none.
        if (CurSelfTask is not { TaskId: > 0 } task)
        {
            return;
        }

        int goal = GoalOf(task);
        if (goal > 0 && task.TaskCompleted >= goal)
        {
            GameEntry.RedDot.ChangeValue(c_TaskDot, 1);
        }
    }

    /// <summary>
    /// Called by ClearClubData, which puts out the contest's red dots itself.
    /// </summary>
    private void ClearContestData()
    {
        SelfClubCompeteInfo = null;
        CurSelfTask = null;
        CompeteTaskDic.Clear();
        taskTimer.Clear();
        // A timer left over would request the data of a club that the player is no longer in.
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_ContestTimer);
        GameEntry.Event.Fire(this, ClubCompeteSelfTaskRefreshEventArgs.Create(null));
    }
}
