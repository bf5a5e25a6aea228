using Activity;

namespace Vantry.Game;

/// <summary>Two goals. Their tasks bring points, and points bring rewards.</summary>
public sealed class GoalPlanTaskMgr : MonoSingLeton<GoalPlanTaskMgr>
{
    // In the server's order. Goal 1 is the first.
    private readonly List<ACTIVITY_GOAL_PLAN_INFO_TAG> m_Goals = [];

    public bool IsAllDone { get; private set; }

    /// <summary>The root of the red dots, which are named "1.progress" or "1.task.2".</summary>
    public RedDotNode StartNode { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.GoalPlan));

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public void Initialization(Action onComplete) => Scope.KeepUpToDate(RequestSync, onComplete, GameFunctionType.GoalPlan);

    /// <summary>Returns a goal by its place, from 0 on.</summary>
    public ACTIVITY_GOAL_PLAN_INFO_TAG? GetGoalInfo(int place) => m_Goals.ElementAtOrDefault(place);

    public static int PointsOf(DRGoalPlanType row) => UserDataManager.Instance.GetCurrencyOrProps(row.TaskPoint);

    /// <summary>Claims the reward of a task.</summary>
    /// <param name="complete">Called with the gains; the list is empty if the server refused.</param>
    public void C_ACTIVITY_GOAL_PLAN_REWARD(int goalPlanTaskId, Action<List<CommonRewardInfo>> complete) =>
        Scope.Claim(
            new C_ACTIVITY_GOAL_PLAN_REWARD { GoalPlanTaskId = goalPlanTaskId },
            (S_ACTIVITY_GOAL_PLAN_REWARD reply) =>
            {
                foreach (var tasks in m_Goals.SelectMany(static goal => goal.TaskTypeList).Select(static type => type.TaskList))
                {
                    if (tasks.FirstOrDefault(task => task.GoalPlanTaskId == reply.GoalPlanTaskId) is { } done)
                    {
                        tasks.Remove(done);
                        if (reply.Task is { GoalPlanTaskId: not 0 } next)
                        {
                            tasks.Add(next);
                        }
                    }
                }

                Refresh();
                complete(RewardInfoManager.GetRewardInfo(reply.Resource));
            },
            () => complete([]),
            isShown: false
        );

    /// <summary>Claims the reward for a number of points, by its place.</summary>
    public void C_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD(int tableId, int rewardIndex, Action complete) =>
        Scope.Claim(
            new C_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD { TableId = tableId, RewardIndex = rewardIndex },
            (S_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD reply) =>
            {
                GetGoalInfo(reply.TableId - 1)?.GetRewards.Add(reply.RewardIndex);
                Refresh();
                complete();
            },
            complete
        );

    public void VerifyTaskByServer(int taskId, int count)
    {
        if (!FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.GoalPlan))
        {
            Log.Error("服务器下发主线任务失败");
            return;
        }

        if (Open.FirstOrDefault(task => task.TaskId == taskId) is { } task)
        {
            task.Completed = Math.Min(GoalOf(task), count);
            CheckRedDots();
        }
    }

    public void OnACTIVITY_GOAL_PLAN_INFO(S_ACTIVITY_GOAL_PLAN_INFO reply)
    {
        m_Goals.Clear();
        m_Goals.AddRange(reply.TagList);
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.GoalPlan);
        Refresh();
    }

    internal IEnumerable<ACTIVITY_GOAL_PLAN_INFO_TAG_TASK> Open =>
        m_Goals.SelectMany(static goal => goal.TaskTypeList).SelectMany(static type => type.TaskList);

    private static int GoalOf(ACTIVITY_GOAL_PLAN_INFO_TAG_TASK task) => Tables.DTTaskDef.GetOrDefault(task.TaskId)?.TaskCondition?.C ?? 0;

    private void RequestSync(Action? onComplete) =>
        Scope.Ask(
            new C_ACTIVITY_GOAL_PLAN_INFO(),
            (S_ACTIVITY_GOAL_PLAN_INFO reply) =>
            {
                OnACTIVITY_GOAL_PLAN_INFO(reply);
                onComplete?.Invoke();
                GameEntry.Event.Fire(this, TasksCountedEventArgs.Create());
            },
            onComplete
        );

    private void Refresh()
    {
        foreach (var goal in m_Goals)
        {
            if (
                Tables.DTGoalPlanType.GetOrDefault(goal.TableId) is { } row
                && GoalRules.IsWon(row, PointsOf(row), goal.CreatedAt, TimeUtility.GetClientEpochTimestamp())
            )
            {
                // The main prize stays available, although its time will run out.
                goal.CreatedAt = int.MaxValue - row.Limit;
            }
        }

        CheckRedDots();
        // The feature stays open while a reward is left to claim.
        IsAllDone =
            m_Goals.TrueForAll(static goal =>
                goal.GetRewards.Count >= (Tables.DTGoalPlanType.GetOrDefault(goal.TableId)?.ProgressReward.Count ?? 0)
            ) && !Open.Any();
        if (IsAllDone)
        {
            FunctionUnlockMgr.Instance.LockFunction(GameFunctionType.GoalPlan, isLockEntrance: true, forcedLock: true);
        }
    }

    private void CheckRedDots()
    {
        foreach (var goal in m_Goals)
        {
            if (Tables.DTGoalPlanType.GetOrDefault(goal.TableId) is not { } row)
            {
                continue;
            }

            int points = PointsOf(row);
            bool hasReward = Enumerable
                .Range(0, row.ProgressReward.Count)
                .Any(i => points >= row.ProgressReward[i].Num && !goal.GetRewards.Contains(i));
            SetRedDot($"{goal.TableId}.progress", hasReward);
            foreach (var type in goal.TaskTypeList)
            {
                SetRedDot($"{goal.TableId}.task.{type.TaskType}", type.TaskList.Any(static task => task.Completed >= GoalOf(task)));
            }
        }
    }

    private void SetRedDot(string path, bool isLit)
    {
        GameEntry.RedDot.GetOrAddNode(path, StartNode);
        GameEntry.RedDot.ChangeValue(path, isLit ? 1 : 0, StartNode);
    }
}
