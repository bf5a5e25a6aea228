using Activity;

namespace Vantry.Game;

// The tasks of the passes.
public sealed partial class BattlePassMgr
{
    internal IEnumerable<ACTIVITY_BP_TASK> AllTasks =>
        [.. BPData?.DayTaskList ?? [], .. BPData?.ChallengeTaskList ?? [], .. NewBPData?.taskList ?? []];

    public static bool IsReady(ACTIVITY_BP_TASK task) => task.Status != PassTaskState.Claimed && task.Completed >= GoalOf(task);

    /// <summary>Claims the rewards of all finished tasks of a kind.</summary>
    /// <param name="bpType">The pass: <see cref="PassRules.Season"/> or <see cref="PassRules.Newcomer"/>.</param>
    /// <param name="taskType"><see cref="PassRules.Daily"/> or <see cref="PassRules.Challenge"/>.</param>
    public void C_ACTIVITY_BP_GET_TASK_REWARD(int bpType, int taskType) =>
        Scope.Claim(
            new C_ACTIVITY_BP_GET_TASK_REWARD { BpType = bpType, TaskType = taskType },
            (S_ACTIVITY_BP_GET_TASK_REWARD reply) =>
            {
                foreach (var task in AllTasks.Where(task => reply.TaskIds.Contains(task.TaskId)))
                {
                    task.Status = PassTaskState.Claimed;
                }

                if (reply.BpType == PassRules.Newcomer && NewBPData != null)
                {
                    if (NewBPData.BpNewLevel < reply.Level)
                    {
                        ThinkingAnalyticsMgr.BPRewardResult(PassRules.Newcomer, reply.Level);
                    }

                    NewBPData.BpNewLevel = reply.Level;
                    NewBPData.BpNewExp = reply.BpExp;
                }

                OnChanged();
                // The server sends new tasks after these.
                if (reply.BpType == PassRules.Newcomer)
                {
                    RequestSync_NewBattlePass();
                }
                else
                {
                    RequestSync_BattlePass();
                }
            }
        );

    public void VerifyTaskByServer(int taskId, int count)
    {
        foreach (var task in AllTasks.Where(task => task.TaskId == taskId && task.Status != PassTaskState.Claimed))
        {
            task.Completed = Math.Min(count, GoalOf(task));
        }

        CheckTaskRedDot();
    }

    // At the highest level, tasks have no use any more, so they get no red dot.
    private void CheckTaskRedDot()
    {
        bool isUnderWay = BP1_Level < BP1_MaxLevel;
        SetRedDot(StartNode_BP, c_DailyTaskDot, isUnderWay && BPData!.DayTaskList.Any(IsReady));
        SetRedDot(StartNode_BP, c_BPTaskDot, isUnderWay && BPData!.ChallengeTaskList.Any(IsReady));
        SetRedDot(
            StartNode_NewBP,
            c_TaskDot,
            NewBP_Level < Tables.DTNewBPPack.DataList.Count && NewBPData?.taskList.Exists(IsReady) == true
        );
    }

    private static int GoalOf(ACTIVITY_BP_TASK task) => Tables.DTTaskDef.GetOrDefault(task.TaskId)?.TaskCondition?.C ?? 0;
}
