using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

internal sealed class TasksPromises : Promises
{
    public TasksPromises()
    {
        Begins(static player =>
        {
            player.Did(Condition.DayLogin);
            player.Did(Condition.Match, ThingId.Shell, 200);
        });
        Follows(UIFormId.DailyTaskForm, static (player, _) => player.Did(Condition.HarvestFrom, 0, 1));
        Follows(UIFormId.DailyTaskForm, static (player, _) => FinishOne(player, player.Of<DailyTasksData>().Tasks));
        Follows(UIFormId.DailyTaskForm, static (player, _) => player.Did(Condition.Match5, ThingId.Shell, 1), 3);
        Follows(UIFormId.SevenDaysTaskForm, static (player, _) => player.Did(Condition.HarvestFrom, 0, 1));
        Follows(UIFormId.GoalPlanTaskForm, static (player, _) => player.Did(Condition.Match, ThingId.PetalpipEgg, 1), tab: "Elves");
        Retries(UIFormId.DailyTaskForm, "BtnReceive", static () => DailyTaskMgr.Instance.ClaimedCount);
        Retries(UIFormId.DailyTaskForm, "BtnReceive", static () => AchievementMgr.Instance.CurrentCompletedAchievementTaskCount, 3);
        Retries(UIFormId.SevenDaysTaskForm, "BtnReceive", static () => SevenDaysTaskMgr.Instance.FinishTaskCount, isNextShown: true);
        Retries(UIFormId.GoalPlanTaskForm, "BtnReceive", static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.GoalPlanPoints1), tab: "Houses");
        Retries(UIFormId.CourseForm, "BtnReceive", static () => CourseManager.Instance.courseBranchIds.Count, tab: "BtnPageRight");
        Retries(UIFormId.GrowthPathForm, "BtnGetGift", static () => GrowthPathMgr.Instance.GROW_Info_List.Count(static info => info.RewardStatus == 1), isNextShown: true);
        Keeps("the tasks of the day", static () => DailyTaskMgr.Instance.DayTaskDicts.Values);
        Keeps("achievements", static () => AchievementMgr.Instance.AchievementDataDicts.Values.Where(static task => task.TaskId != 0));
        Keeps("the first week", static () => SevenDaysTaskMgr.Instance.SevenDaysTaskDicts.Values.SelectMany(static day => day));
        Keeps("the growth path", static () => GrowthPathMgr.Instance.GROW_Info_List);
        Keeps("the main tasks", static () => MainTaskMgr.Instance.MainTaskInfos.Values.Select(static info => (info.TaskDef.ID, info.TaskCompletedNum, info.TaskCompleteCheck)));
    }

    // Does the last thing that a task asks for.
    private static void FinishOne(Player player, IEnumerable<TaskData> tasks)
    {
        var task = tasks.First(task => !Tasks.IsDone(player, task) && !TaskRules.IsState(Tasks.RowOf(task.TaskId)!.TaskCondition!.Condition));
        var asked = Tasks.RowOf(task.TaskId)!.TaskCondition!;
        task.Count = asked.C - 1;
        player.Did(asked.Condition, asked.GetConditionParamA);
    }
}
