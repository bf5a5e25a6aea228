/*
 * Wires the task managers into the rest of the game, with all the work done in the constructor. It
 * registers login steps, adds the task conditions, and gives GameTaskMgr one entry per TaskOwner
 * that says how to report progress to the server and, for most owners, which tasks are open. The
 * last part adds form openers that do some work before their form appears. The lambdas read each
 * manager's Instance when they run, not when they are registered, so building the feature doesn't
 * touch the managers.
 */
namespace Vantry.Game;

internal sealed class TasksFeature : Feature
{
    public TasksFeature()
    {
        OnLogin(nameof(MainTaskMgr), static done => MainTaskMgr.Instance.Initialization(done));
        OnLogin(nameof(DailyTaskMgr), static done => DailyTaskMgr.Instance.Initialization(done));
        OnLogin(nameof(AchievementMgr), static done => AchievementMgr.Instance.Initialization(done));
        OnLogin(nameof(SevenDaysTaskMgr), static done => SevenDaysTaskMgr.Instance.Initialization(done));
        OnLogin(nameof(GoalPlanTaskMgr), static done => GoalPlanTaskMgr.Instance.Initialization(done));
        // These two managers start without the done callback, so this step doesn't wait on them to
        // report completion.
        OnLogin(nameof(GrowthPathMgr), static _ => GrowthPathMgr.Instance.Initialization());
        OnLogin(nameof(CourseManager), static _ => CourseManager.Instance.Initialization());
        AddConditions(static () => new HaveConditionItem());
        GameTaskMgr.AddOwner(
            TaskOwner.MainTask,
            static () => MainTaskMgr.Instance.MainTaskInfos.Values.Select(static info => info.TaskDef.ID),
            static (task, count) => MainTaskMgr.Instance.VerifyTaskByServer(task, count)
        );
        // This owner gives no list of open tasks, only a way to send. Its reports go through the
        // same MainTaskMgr call as those of the main tasks.
        GameTaskMgr.AddOwner(TaskOwner.MockTask, static sent => MainTaskMgr.Instance.VerifyTaskByServer(sent.TaskId, sent.Count));
        GameTaskMgr.AddOwner(
            TaskOwner.DailyTask,
            static () => DailyTaskMgr.Instance.DayTaskDicts.Keys,
            static (task, count) => DailyTaskMgr.Instance.VerifyTaskByServer(task, count)
        );
        // Verification needs both the achievement ID and the task ID, so the pair travels as the
        // task's key, and the condition is looked up from the task ID alone.
        GameTaskMgr.AddOwner(
            TaskOwner.Achievement,
            static () =>
                AchievementMgr.Instance.AchievementDataDicts.Select(static each =>
                    (GameTaskMgr.ConditionOf(each.Value.TaskId), (AchievementId: each.Key, each.Value.TaskId))
                ),
            static sent => (sent.AchievementId, sent.TaskId),
            static (task, count) => AchievementMgr.Instance.VerifyTaskByServer(task.AchievementId, task.TaskId, count)
        );
        // The day belongs to the key because the server call takes it together with the task ID.
        GameTaskMgr.AddOwner(
            TaskOwner.SevenDaysTask,
            static () => SevenDaysTaskMgr.Instance.Open.Select(static task => (GameTaskMgr.ConditionOf(task.TaskId), task)),
            static sent => (sent.TaskId, sent.DayId),
            static (task, count) => SevenDaysTaskMgr.Instance.VerifyTaskByServer(task.TaskId, task.DayId, count)
        );
        GameTaskMgr.AddOwner(
            TaskOwner.GoalPlan,
            static () => GoalPlanTaskMgr.Instance.Open.Select(static task => task.TaskId),
            static (task, count) => GoalPlanTaskMgr.Instance.VerifyTaskByServer(task, count)
        );
        ChannelListManager.Follow = static (way, soughtItem, needCount) => GameTaskMgr.Instance.Follow(way, soughtItem, needCount);
        AddFormOpener(
            UIFormId.DailyTaskForm,
            static (data, open) =>
            {
                DailyTaskMgr.Instance.OnCloseTimeRedTip();
                open(UIFormId.DailyTaskForm, data);
            }
        );
        // The form opens only from the callback of the request. Until that runs, neither the popup
        // status nor the screen changes.
        AddFormOpener(
            UIFormId.GrowthPathForm,
            static (data, open) =>
                GrowthPathMgr.Instance.C_USER_GROW_UP_INFO(() =>
                {
                    GameEntry.UIPopupMgr.SetPopupStatus(false);
                    open(UIFormId.GrowthPathForm, data);
                })
        );
    }
}
