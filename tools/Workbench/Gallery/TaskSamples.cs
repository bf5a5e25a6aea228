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
            tasks[id] = new DAY_TASK
            {
                TaskId = id,
                ConditionParam = goal,
                Completed = isDone ? goal : goal / 3,
                Status = isDone ? 2 : 1,
            };
        }

        ConfigDataManager.Instance.RefreshDailyTask(tasks);
        foreach (var row in GameEntry.ConfigTable.Tables.DTAchievementMission.DataList)
        {
            var steps = row.AchievementMission;
            int step = steps[Math.Min(1, steps.Count - 1)];
            int goal = GameEntry.ConfigTable.Tables.DTTaskDef[step].TaskCondition!.C;
            AchievementMgr.Instance.AchievementDataDicts[row.ID] = new ACHIEVEMENT_TASK
            {
                AchievementId = row.ID,
                TaskId = step,
                ConditionParam = goal,
                Completed = goal - 1,
                GetRewardTaskId = { row.Priority == 1 ? 0 : steps[0] },
            };
        }

        return null;
    }

    [Sample(UIFormId.CommonTaskForm)]
    private static object SomeTasks() =>
        new CommonTaskFormParam
        {
            Title = "Function/DrawCard",
            Desc1 = "UI/MainTask/MergeDesc",
            Desc2 = "UI/MainTask/MockDesc",
            TaskInfos =
            [
                .. Enumerable
                    .Range(250010, 5)
                    .Select(static id => new CommonTaskInfo
                    {
                        TaskDef = GameEntry.ConfigTable.Tables.DTTaskDef[id],
                        TargetNum = GameEntry.ConfigTable.Tables.DTTaskDef[id].TaskCondition!.C,
                        Status = 1 + id % 3,
                    }),
            ],
        };

    [Sample(UIFormId.SevenDaysTaskForm)]
    private static object? FirstWeek()
    {
        var reply = new S_USER_7DAY_TASK_INFO
        {
            FinishTaskCount = 11,
            ProcessIds = { 1 },
            EndTime = (int)TimeUtility.GetClientEpochTimestamp() + 400000,
        };
        foreach (var row in GameEntry.ConfigTable.Tables.DTSevenDaysTask.DataList.Take(4))
        {
            reply.DayList.Add(
                new S_USER_7DAY_TASK_INFO_DAY
                {
                    DayId = row.ID,
                    DayTaskList =
                    {
                        row.DailyTask.Select(
                            static (id, i) =>
                                new S_USER_7DAY_TASK_INFO_DAY_TASK
                                {
                                    TaskId = id,
                                    ConditionParam = 10,
                                    Completed = i * 2,
                                    Status = 1 + i % 3,
                                }
                        ),
                    },
                }
            );
        }

        SevenDaysTaskMgr.Instance.OnUSER_7DAY_TASK_INFO(reply);
        return null;
    }

    [Sample(UIFormId.GrowthPathForm)]
    private static object? GrowthPath()
    {
        GrowthPathMgr.Instance.S_USER_GROW_UP_INFO(
            new S_USER_GROW_UP_INFO
            {
                GrowUpList =
                {
                    GameEntry.ConfigTable.Tables.DTGrowthPath.DataList.Select(static row => new USER_GROW_UP_INFO
                    {
                        UnlockId = row.ID,
                        Count = row.UnlockConditions switch
                        {
                            Condition.Level => 9,
                            Condition.Power => 100,
                            _ => 1,
                        },
                        RewardStatus = row.SortID < 80 ? 1 : 0,
                    }),
                },
            }
        );
        return null;
    }

    [Sample(UIFormId.GoalPlanTaskForm)]
    private static object? GoalPlan()
    {
        UserDataManager.Instance.SetCurrencyOrProps(49, 70);
        var goal = new Activity.ACTIVITY_GOAL_PLAN_INFO_TAG
        {
            TableId = 1,
            CreatedAt = (int)TimeUtility.GetClientEpochTimestamp(),
            GetRewards = { 0 },
        };
        foreach (
            var kind in GameEntry
                .ConfigTable.Tables.DTGoalPlanTask.DataList.Where(static row => row.TableID == 1)
                .GroupBy(static row => row.TaskType)
        )
        {
            goal.TaskTypeList.Add(
                new Activity.ACTIVITY_GOAL_PLAN_INFO_TAG_TASK_TYPE
                {
                    TaskType = kind.Key,
                    TaskList =
                    {
                        kind.Take(3)
                            .Select(
                                static (row, i) =>
                                    new Activity.ACTIVITY_GOAL_PLAN_INFO_TAG_TASK
                                    {
                                        TaskId = row.Task,
                                        GoalPlanTaskId = row.ID,
                                        Completed = i == 0 && row.TaskType == 1 ? 1000 : i,
                                    }
                            ),
                    },
                }
            );
        }

        GoalPlanTaskMgr.Instance.OnACTIVITY_GOAL_PLAN_INFO(new Activity.S_ACTIVITY_GOAL_PLAN_INFO { TagList = { goal } });
        return null;
    }

    [Sample(UIFormId.CourseForm)]
    private static object? Course()
    {
        var book = CourseManager.Instance;
        book.S_COURSE_INFO(new S_COURSE_INFO { CourseBranchIds = { 1012 } });
        // All pages are open, whatever the player's level is.
        foreach (var tab in GameEntry.ConfigTable.Tables.DTCourse.DataList.GroupBy(static row => row.TableID))
        {
            book.dicCourse_Page[tab.Key] = tab.GroupBy(static row => row.CourseID)
                .ToDictionary(static course => course.Key, static course => course.ToList());
            book.dicCourseTable[tab.Key] = GameEntry.ConfigTable.Tables.DTCourseTable.GetOrDefault(tab.Key);
        }

        return null;
    }
}
