using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.MainTaskForm)]
    private static object? MainTask()
    {
        MainTaskMgr.Instance.MainTaskInfos[MapType.Merge] = new MainTaskInfo(MapType.Merge, 250010, 12, null);
        return null;
    }

    [Sample(UIFormId.TaskTipForm)]
    private static object TaskTip() => new TaskTipParams(250001, TaskTipEnum.MainTask);

    [Sample(UIFormId.DailyTaskForm)]
    private static object? Daily()
    {
        var tasks = DailyTaskMgr.Instance.DayTaskDicts;
        foreach (int id in ConfigDataManager.Instance.DailyTaskList.Skip(3))
        {
            int goal = GameEntry.ConfigTable.Tables.DTTaskDef[id].TaskCondition!.C;
            bool isDone = id == 250106;
            tasks[id] = new DAY_TASK { TaskId = id, ConditionParam = goal, Completed = isDone ? goal : goal / 3, Status = isDone ? 2 : 1 };
        }
        ConfigDataManager.Instance.RefreshDailyTask(tasks);
        foreach (var row in GameEntry.ConfigTable.Tables.DTAchievementMission.DataList)
        {
            var steps = row.AchievementMission;
            int step = steps[Math.Min(1, steps.Count - 1)], goal = GameEntry.ConfigTable.Tables.DTTaskDef[step].TaskCondition!.C;
            AchievementMgr.Instance.AchievementDataDicts[row.ID] = new ACHIEVEMENT_TASK
            {
                AchievementId = row.ID, TaskId = step, ConditionParam = goal, Completed = goal - 1, GetRewardTaskId = { row.Priority == 1 ? 0 : steps[0] }
            };
        }
        return null;
    }
}
