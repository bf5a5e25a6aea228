using GameExpand;

namespace Vantry.Game;

// The tasks of each pool, whose rewards return a part of the price of its draws.
public sealed partial class DrawCardManager
{
    private readonly Dictionary<int, List<CommonTaskInfo>> m_prizePoolTaskInfo = [];

    /// <summary>The tasks of a pool; null until they are loaded. The list object stays the same when its tasks change.</summary>
    public List<CommonTaskInfo>? GetAllPoolTask(int poolId) => m_prizePoolTaskInfo.GetValueOrDefault(poolId);

    /// <summary>The next unfinished task, or the last one if all are finished.</summary>
    public CommonTaskInfo? GetShowTaskInfo(int poolId)
    {
        var tasks = GetAllPoolTask(poolId) ?? [];
        return tasks.Where(static task => task.Status == TaskState.Open).MinBy(static task => task.TaskDef.Priority)
            ?? tasks.MaxBy(static task => task.TaskDef.Priority);
    }

    public void C_PRIZE_POOL_TASK_DATA(int poolId) =>
        Scope.Ask(
            new C_PRIZE_POOL_TASK_DATA { PrizePoolId = poolId },
            (S_PRIZE_POOL_TASK_DATA reply) =>
            {
                if (!m_prizePoolTaskInfo.TryGetValue(reply.PrizePoolId, out var tasks))
                {
                    tasks = [];
                    m_prizePoolTaskInfo.Add(reply.PrizePoolId, tasks);
                }

                // The tasks stay in the same order, since their list may be open.
                int[] order = [.. tasks.Select(static task => task.TaskDef.ID)];
                tasks.Clear();
                tasks.AddRange(
                    reply
                        .List.Where(static task => Tables.DTTaskDef.GetOrDefault(task.TaskId) != null)
                        .OrderBy(task => Array.IndexOf(order, task.TaskId))
                        .Select(static task => new CommonTaskInfo
                        {
                            TaskDef = Tables.DTTaskDef[task.TaskId],
                            TargetNum = task.ConditionParam,
                            CompletedNum = Math.Min(task.Completed, task.ConditionParam),
                            Status = task.Status,
                        })
                );
                ShowTasks(reply.PrizePoolId);
                // Updates open forms that show the tasks.
                GameEntry.Event.Fire(this, TasksCountedEventArgs.Create());
            }
        );

    public void VerifyTaskByServer(int poolId, int taskId, int count)
    {
        foreach (var task in (GetAllPoolTask(poolId) ?? []).Where(task => task.TaskDef.ID == taskId))
        {
            task.CompletedNum = Math.Min(count, task.TargetNum);
            task.Status =
                task.Status == TaskState.Claimed ? TaskState.Claimed
                : task.CompletedNum < task.TargetNum ? TaskState.Open
                : TaskState.Done;
        }

        ShowTasks(poolId);
    }

    public void ReceiveTaskReward(int poolId, int taskId, Action onDone) =>
        Scope.Claim(
            new C_PRIZE_POOL_TASK_FINISH { PrizePoolId = poolId, TaskId = taskId },
            (S_PRIZE_POOL_TASK_FINISH reply) =>
            {
                if (GetAllPoolTask(reply.PrizePoolId)?.Find(task => task.TaskDef.ID == reply.TaskId) is { } task)
                {
                    task.Status = TaskState.Claimed;
                }

                onDone();
                ShowTasks(reply.PrizePoolId);
            }
        );

    private void ShowTasks(int poolId)
    {
        SetRedDot(poolId, "Task", GetAllPoolTask(poolId)?.Exists(static task => task.Status == TaskState.Done) == true);
        GameEntry.Event.Fire(this, DrawCardPoolTaskEventArgs.Create(poolId));
    }
}
