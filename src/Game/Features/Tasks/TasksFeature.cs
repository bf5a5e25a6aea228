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
        GameTaskMgr.Owns(TaskOwner.MainTask, static kind => MainTaskMgr.Instance.VerifyTask(kind),
            static each => MainTaskMgr.Instance.VerifyTaskByServer(each.TaskId, each.Count));
        GameTaskMgr.Owns(TaskOwner.MockTask, null, static each => MainTaskMgr.Instance.VerifyTaskByServer(each.TaskId, each.Count));
        GameTaskMgr.Owns(TaskOwner.DailyTask, static kind => DailyTaskMgr.Instance.VerifyTask(kind),
            static each => DailyTaskMgr.Instance.VerifyTaskByServer(each.TaskId, each.Count));
        GameTaskMgr.Owns(TaskOwner.Achievement, static kind => AchievementMgr.Instance.VerifyTask(kind),
            static each => AchievementMgr.Instance.VerifyTaskByServer(each.AchievementId, each.TaskId, each.Count));
        GameTaskMgr.Owns(TaskOwner.SevenDaysTask, static kind => SevenDaysTaskMgr.Instance.VerifyTask(kind),
            static each => SevenDaysTaskMgr.Instance.VerifyTaskByServer(each.TaskId, each.DayId, each.Count));
        GameTaskMgr.Owns(TaskOwner.GoalPlan, static kind => GoalPlanTaskMgr.Instance.VerifyTask(kind),
            static each => GoalPlanTaskMgr.Instance.VerifyTaskByServer(each.TaskId, each.Count));
        Opens(UIFormId.DailyTaskForm, static (data, open) =>
        {
            DailyTaskMgr.Instance.OnCloseTimeRedTip();
            open(UIFormId.DailyTaskForm, data);
        });
        Opens(UIFormId.GrowthPathForm, static (data, open) =>
        {
            GameEntry.UIPopupMgr.SetPopupStatus(false);
            GrowthPathMgr.Instance.C_USER_GROW_UP_INFO(() => open(UIFormId.GrowthPathForm, data));
        });
    }
}
