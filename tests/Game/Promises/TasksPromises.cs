/*
 * Registers how the forms for daily, weekly, goal, course and growth tasks follow progress, and
 * how their reward buttons behave. Progress is made on the server with ReportDeed, and the results
 * are read from the game's task managers. FinishOne serves the case in which a daily task becomes
 * complete.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

internal sealed class TasksPromises : Promises
{
    public TasksPromises()
    {
        AddSetup(static player =>
        {
            // Both deeds are reported beforehand, so tasks that count logins or matched shells
            // start with progress.
            player.ReportDeed(Condition.DayLogin);
            player.ReportDeed(Condition.Match, ThingId.Shell, 200);
        });
        ExpectFormUpdate(UIFormId.DailyTaskForm, static (player, _) => player.ReportDeed(Condition.HarvestFrom, 0, 1));
        // Unlike the plain report above, this one brings a task to its end.
        ExpectFormUpdate(UIFormId.DailyTaskForm, static (player, _) => FinishOne(player, player.Get<DailyTasksData>().Tasks));
        ExpectFormUpdate(UIFormId.DailyTaskForm, static (player, _) => player.ReportDeed(Condition.Match5, ThingId.Shell, 1), 3);
        ExpectFormUpdate(UIFormId.SevenDaysTaskForm, static (player, _) => player.ReportDeed(Condition.HarvestFrom, 0, 1));
        ExpectFormUpdate(
            UIFormId.GoalPlanTaskForm,
            static (player, _) => player.ReportDeed(Condition.Match, ThingId.PetalpipEgg, 1),
            tab: "Elves"
        );
        ExpectRetryWorks(UIFormId.DailyTaskForm, "BtnReceive", static () => DailyTaskMgr.Instance.ClaimedCount);
        // Same form and button as above, but opened with 3 and measured by completed achievements
        // instead of claimed daily tasks.
        ExpectRetryWorks(
            UIFormId.DailyTaskForm,
            "BtnReceive",
            static () => AchievementMgr.Instance.CurrentCompletedAchievementTaskCount,
            3
        );
        ExpectRetryWorks(
            UIFormId.SevenDaysTaskForm,
            "BtnReceive",
            static () => SevenDaysTaskMgr.Instance.FinishTaskCount,
            isNextShown: true
        );
        // Measured by the points held, since they are read like any other currency.
        ExpectRetryWorks(
            UIFormId.GoalPlanTaskForm,
            "BtnReceive",
            static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.GoalPlanPoints1),
            tab: "Houses",
            isNextShown: true
        );
        ExpectRetryWorks(UIFormId.CourseForm, "BtnReceive", static () => CourseManager.Instance.courseBranchIds.Count, tab: "BtnPageRight");
        ExpectRetryWorks(
            UIFormId.GrowthPathForm,
            "BtnGetGift",
            static () => GrowthPathMgr.Instance.GROW_Info_List.Count(static info => info.RewardStatus == 1),
            isNextShown: true
        );
        ExpectStateKept("the tasks of the day", static () => DailyTaskMgr.Instance.DayTaskDicts.Values);
        // Entries with a TaskId of 0 are left out of the comparison.
        ExpectStateKept(
            "achievements",
            static () => AchievementMgr.Instance.AchievementDataDicts.Values.Where(static task => task.TaskId != 0)
        );
        // Each value holds the tasks of one day, and SelectMany joins them into a single sequence.
        ExpectStateKept("the first week", static () => SevenDaysTaskMgr.Instance.SevenDaysTaskDicts.Values.SelectMany(static day => day));
        ExpectStateKept("the growth path", static () => GrowthPathMgr.Instance.GROW_Info_List);
        ExpectStateKept(
            "the main tasks",
            static () =>
                MainTaskMgr.Instance.MainTaskInfos.Values.Select(static info =>
                    (info.TaskDef.ID, info.TaskCompletedNum, info.TaskCompleteCheck)
                )
        );
    }

    // Does the last thing that a task asks for.
    private static void FinishOne(Player player, IEnumerable<TaskData> tasks)
    {
        // Tasks about a state are passed over, because the steps below work by a count and a
        // reported deed. First throws if no other unfinished task is left.
        var task = tasks.First(task =>
            !Tasks.IsDone(player, task) && !TaskRules.IsState(Tasks.RowOf(task.TaskId)!.TaskCondition!.Condition)
        );
        var asked = Tasks.RowOf(task.TaskId)!.TaskCondition!;
        // Has to precede the report. If the task asks for 5, the count becomes 4, and one more
        // deed completes it.
        task.Count = asked.C - 1;
        // Passes on the task's own condition and parameter, so the deed matches what the task asks
        // for.
        player.ReportDeed(asked.Condition, asked.GetConditionParamA);
    }
}
