using GameExpand;

namespace Vantry.Server;

/// <summary>The main tasks: one series for the island, and one for Cloudrow.</summary>
internal sealed class TasksMain : Feature
{
    // From about this level on, it takes long to reach the next level or area. Until then the player gets errands: small tasks that can be repeated. Whoever
    // does little else comes to the first task that asks for a level at 11, with two levels to go.
    private const int c_ErrandLevel = 10;

    // An errand pays this much experience for each level of the player.
    private const int c_ExperiencePerLevel = 4;
    private const int c_MaxSimpleLevel = 3;
    private const int c_ThingsToMerge = 3;

    // Things that take long, are limited to a number a day, or get more expensive. If the player has just done one, it counts for the next task.
    private static readonly Condition[] s_Outings =
    [
        Condition.Travel,
        Condition.Stage,
        Condition.FinishMiniGame,
        Condition.Train,
        Condition.DrawCard,
        Condition.Buy,
        Condition.Gift,
        Condition.Lantern,
        Condition.VisitFriend,
        Condition.WaterCount,
        Condition.GuildDonate,
        Condition.FinishDailyMission,
    ];

    public TasksMain()
    {
        OnQuery<C_CHAPTER_INFO, S_CHAPTER_INFO>(
            static (player, _) =>
                new S_CHAPTER_INFO
                {
                    MergeChapterTaskInfo = Describe(player, GetOrBeginTask(player, Map.Island)),
                    HomeChapterTaskInfo = Describe(player, GetOrBeginTask(player, Map.Cloudrow)),
                }
        );
        OnCommand<C_GET_CHAPTER_REWARD, S_GET_CHAPTER_REWARD>(Claim);
        OnCommand<C_GM_JUMP_CHAPTER_TASK, S_GM_JUMP_CHAPTER_TASK>(Jump);
        OnDeed(
            static (player, deed) =>
            {
                // A home can't be built twice in a row. Other buildings can.
                if (s_Outings.Contains(deed.Kind) || deed.Kind == Condition.Build && World.ItemDefOf((uint)deed.ConfigId).IsElfHouse)
                {
                    var outings = player.Get<ChapterTasksData>().Outings;
                    outings[(int)deed.Kind] = outings.GetValueOrDefault((int)deed.Kind) + deed.Count;
                }
            }
        );
        Tasks.AddOwner(
            TaskOwner.MainTask,
            static player => new[] { player.Get<ChapterTasksData>().Island, player.Get<ChapterTasksData>().Home }.OfType<TaskData>()
        );
    }

    /// <summary>Whether the island's present task asks for something that the player hasn't done yet.</summary>
    public static bool AsksFor(Player player, Condition kind) =>
        player.Get<ChapterTasksData>().Island is { IsClaimed: false } task
        && Tasks.RowOf(task.TaskId)?.TaskCondition?.Condition == kind
        && !Tasks.IsDone(player, task);

    private static S_GET_CHAPTER_REWARD Claim(Player player, C_GET_CHAPTER_REWARD request)
    {
        var task = GetOrBeginTask(player, request.MapId);
        Refused.Unless(task != null && Tasks.IsDone(player, task), Refusal.NotNow, $"Map {request.MapId} has no task that is done.");
        // The next task is created after the reward was given, so that it doesn't count it.
        task!.IsClaimed = true;
        player.ReportDeed(Condition.Task, task.TaskId);
        player.Get<ChapterTasksData>().Outings.Remove((int)(Tasks.RowOf(task.TaskId)?.TaskCondition?.Condition ?? 0));
        var resource = Tasks.GiveReward(player, task.TaskId);
        if (IsErrand(task.TaskId))
        {
            player.Give((int)CurrencyType.Exp, c_ExperiencePerLevel * player.Data.Level, resource);
        }

        var next = GetOrBeginTask(player, request.MapId);
        if (next != null)
        {
            GiveTaskItems(player, next, resource);
        }

        return new S_GET_CHAPTER_REWARD
        {
            MapId = request.MapId,
            Resource = resource,
            TaskId = next?.TaskId ?? 0,
            NextTaskCompleted = next == null ? 0 : Tasks.CountOf(player, next),
        };
    }

    private static S_GM_JUMP_CHAPTER_TASK Jump(Player player, C_GM_JUMP_CHAPTER_TASK request)
    {
        bool exists =
            request.MapId == Map.Island
                ? World.Tables.DTChapterMission.GetOrDefault(request.TaskId) != null
                : World.Tables.DTMockTask.GetOrDefault(request.TaskId) != null;
        Refused.Unless(World.IsDebug && exists, Refusal.NotNow, "This server isn't for tests, or there is no such task.");
        var task = new TaskData { TaskId = request.TaskId };
        SetTask(player, request.MapId, task);
        return new S_GM_JUMP_CHAPTER_TASK
        {
            TaskId = task.TaskId,
            MapId = request.MapId,
            Check = Tasks.IsDone(player, task),
            Completed = Tasks.CountOf(player, task),
            ConditionParam = Tasks.GoalOf(task.TaskId),
        };
    }

    private static void SetTask(Player player, int map, TaskData task)
    {
        var data = player.Get<ChapterTasksData>();
        if (map == Map.Island)
        {
            data.Island = task;
        }
        else
        {
            data.Home = task;
        }
    }

    // The current task of a map. After the last one, the series goes on when tasks are added or a closed function opens.
    private static TaskData? GetOrBeginTask(Player player, int map)
    {
        var data = player.Get<ChapterTasksData>();
        var task = map == Map.Island ? data.Island : data.Home;
        if (!Conditions.IsOpen(player, map == Map.Island ? GameFunctionType.Task : GameFunctionType.OperateMap))
        {
            return null;
        }

        if (task is not { IsClaimed: false } || !Tasks.CanDo(player, task.TaskId))
        {
            int id =
                task == null ? FirstOf(map)
                : IsErrand(task.TaskId) ? task.RowId
                : NextOf(map, task.TaskId);
            while (id != 0 && !Tasks.CanDo(player, id))
            {
                id = NextOf(map, id);
            }

            if (id == 0)
            {
                return null;
            }

            task = IsFarOff(player, id) ? ErrandAfter(player, task, id) : CreateTask(player, id);
            SetTask(player, map, task);
        }

        return task;
    }

    private static TaskData CreateTask(Player player, int id)
    {
        var task = Tasks.CreateTask(player, id);
        if (Tasks.RowOf(id)?.TaskCondition is { HaveConditionParamA: false } asked)
        {
            int done = player.Get<ChapterTasksData>().Outings.GetValueOrDefault((int)asked.Condition);
            task.Count = Math.Clamp(done, task.Count, asked.C);
        }

        return task;
    }

    // Gives the player most of what a new task needs, in case it was used up or sold.
    private static void GiveTaskItems(Player player, TaskData task, RESOURCE resource)
    {
        var things = ThingsOf(player);
        switch (Tasks.IsDone(player, task) ? null : Tasks.RowOf(task.TaskId)?.TaskCondition)
        {
            case { Condition: Condition.Travel }:
                TravelBooks.WakeTravellers(player, resource);
                break;
            case { Condition: Condition.Use } asked
                when !things.Any(item =>
                    item is { Location: not ItemLocation.OnDeadLand, Lock: not true } && Tasks.AppliesTo(asked, (int)item.ConfigId)
                ):
                player.Give(World.Tables.DTItemDef.DataList.First(row => Tasks.AppliesTo(asked, row.ID)).ID, 1, resource);
                break;
            case { Condition: Condition.Match, HaveConditionParamB: true, GetConditionParamB: Categories.Egg } asked
                when !things
                    .Where(static item => item is { Location: not ItemLocation.OnDeadLand, Lock: not true })
                    .GroupBy(static item => (int)item.ConfigId)
                    .Any(same => same.Count() >= c_ThingsToMerge && Tasks.AppliesTo(asked, same.Key)):
                player.Give(ThingId.PetalpipEgg, c_ThingsToMerge, resource);
                break;
            case { Condition: Condition.Create, A: { } asked }
                when World.Tables.DTItemDef.GetOrDefault(asked) is { } made
                    && World.Tables.DTItemDef.DataList.Find(row => row.CombosObj1 == asked) is { } part:
                int missing =
                    (made.Level > c_MaxSimpleLevel ? 2 : 3)
                    - things.Count(item => item.ConfigId == part.ID || item.ItemConfigId == part.ID);
                if (missing > 0)
                {
                    player.Give(part.ID, missing, resource);
                }

                break;
        }
    }

    private static IEnumerable<ITEM> ThingsOf(Player player) =>
        player.Island.Items.Concat(player.Get<BagData>().Things.Select(static packed => packed.Item));

    // Whether a task asks for a level that the player hasn't reached, or for fog that the elves can't clear yet. Errands come before it.
    private static bool IsFarOff(Player player, int id) =>
        player.Data.Level >= c_ErrandLevel
        && Tasks.RowOf(id)?.TaskCondition is { } asked
        && asked.Condition switch
        {
            Condition.Level => asked.C > player.Data.Level,
            Condition.LandUnlock => Conditions.Measure(player, asked) < asked.C
                && !World.Tables.DTFogArea.DataList.Exists(row => row.BuyProduct is null or 0 && Land.CanOpenArea(player, row)),
            _ => false,
        };

    private static bool IsErrand(int id) => id / 100 == TaskId.FirstErrand / 100;

    // The next errand after the last task. Its RowId is the main task that it comes before.
    private static TaskData ErrandAfter(Player player, TaskData? last, int mainTask)
    {
        var all = World.Tables.DTTaskDef.DataList.FindAll(row => IsErrand(row.ID) && Tasks.CanDo(player, row.ID));
        int place = last != null && IsErrand(last.TaskId) ? all.FindIndex(row => row.ID > last.TaskId) : mainTask % all.Count;
        var errand = CreateTask(player, all[Math.Max(0, place)].ID);
        errand.RowId = mainTask;
        return errand;
    }

    private static int FirstOf(int map) =>
        map == Map.Island
            ? World.Tables.DTChapterMission.DataList.FirstOrDefault()?.ID ?? 0
            : World.Tables.DTMockTask.DataList.FirstOrDefault()?.ID ?? 0;

    private static int NextOf(int map, int id) =>
        map == Map.Island
            ? World.Tables.DTChapterMission.GetOrDefault(id)?.NextTask ?? 0
            : World.Tables.DTMockTask.GetOrDefault(id)?.NextTask ?? 0;

    private static CHAPTER_INFO? Describe(Player player, TaskData? task) =>
        task == null
            ? null
            : new CHAPTER_INFO
            {
                TaskId = task.TaskId,
                Check = Tasks.IsDone(player, task),
                ConditionParam = Tasks.GoalOf(task.TaskId),
                Completed = Tasks.CountOf(player, task),
            };
}
