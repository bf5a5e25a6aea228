namespace Vantry.Game;

internal sealed class TasksFeature : Feature
{
    public TasksFeature()
    {
        AtLogin(nameof(MainTaskMgr), static done => MainTaskMgr.Instance.Initialization(done));
        AtLogin(nameof(DailyTaskMgr), static done => DailyTaskMgr.Instance.Initialization(done));
        AtLogin(nameof(AchievementMgr), static done => AchievementMgr.Instance.Initialization(done));
        AtLogin(nameof(SevenDaysTaskMgr), static done => SevenDaysTaskMgr.Instance.Initialization(done));
        AtLogin(nameof(GoalPlanTaskMgr), static done => GoalPlanTaskMgr.Instance.Initialization(done));
        AtLogin(nameof(GrowthPathMgr), static _ => GrowthPathMgr.Instance.Initialization());
        AtLogin(nameof(CourseManager), static _ => CourseManager.Instance.Initialization());
        Measures(static () => new HaveConditionItem());
        GameTaskMgr.Owns(TaskOwner.MainTask, static () => MainTaskMgr.Instance.MainTaskInfos.Values.Select(static info => info.TaskDef.ID),
            static (task, count) => MainTaskMgr.Instance.VerifyTaskByServer(task, count));
        GameTaskMgr.Owns(TaskOwner.MockTask, static sent => MainTaskMgr.Instance.VerifyTaskByServer(sent.TaskId, sent.Count));
        GameTaskMgr.Owns(TaskOwner.DailyTask, static () => DailyTaskMgr.Instance.DayTaskDicts.Keys,
            static (task, count) => DailyTaskMgr.Instance.VerifyTaskByServer(task, count));
        GameTaskMgr.Owns(TaskOwner.Achievement,
            static () => AchievementMgr.Instance.AchievementDataDicts.Select(static each => (GameTaskMgr.AskedBy(each.Value.TaskId), (AchievementId: each.Key, each.Value.TaskId))),
            static sent => (sent.AchievementId, sent.TaskId), static (task, count) => AchievementMgr.Instance.VerifyTaskByServer(task.AchievementId, task.TaskId, count));
        GameTaskMgr.Owns(TaskOwner.SevenDaysTask,
            static () => SevenDaysTaskMgr.Instance.Open.Select(static task => (GameTaskMgr.AskedBy(task.TaskId), task)),
            static sent => (sent.TaskId, sent.DayId), static (task, count) => SevenDaysTaskMgr.Instance.VerifyTaskByServer(task.TaskId, task.DayId, count));
        GameTaskMgr.Owns(TaskOwner.GoalPlan, static () => GoalPlanTaskMgr.Instance.Open.Select(static task => task.TaskId),
            static (task, count) => GoalPlanTaskMgr.Instance.VerifyTaskByServer(task, count));
        Opens(UIFormId.DailyTaskForm, static (data, open) =>
        {
            DailyTaskMgr.Instance.OnCloseTimeRedTip();
            open(UIFormId.DailyTaskForm, data);
        });
        Opens(UIFormId.GrowthPathForm, static (data, open) => GrowthPathMgr.Instance.C_USER_GROW_UP_INFO(() =>
        {
            GameEntry.UIPopupMgr.SetPopupStatus(false);
            open(UIFormId.GrowthPathForm, data);
        }));
    }
}
