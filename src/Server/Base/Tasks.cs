using GameExpand;

namespace Vantry.Server;

/// <summary>
/// Counts what players do for the tasks of every feature. A feature announces its tasks with <see cref="AddOwner"/>, keeps them as
/// <see cref="TaskData"/>, and asks here how far they are.
/// </summary>
internal sealed class Tasks : Feature
{
    private static readonly List<(
        TaskOwner Owner,
        Func<Player, IEnumerable<TaskData>> Open,
        Func<TaskData, ConditionParam?> ConditionOf,
        Action<Player>? Counted
    )> s_Owners = [];

    public Tasks()
    {
        OnDeed(static (player, deed) => CountDeed(player, deed));
        Schedule(
            static player => player.NextDailyTime(player.Get<TasksData>().Day),
            static player =>
            {
                player.Get<TasksData>().Day = player.Today;
                player.Data.LoginDays++;
                player.ReportDeed(Condition.DayLogin);
            }
        );
        Conditions.AddMeasure(Condition.Level, static (player, _) => player.Data.Level);
        Conditions.AddMeasure(Condition.Power, PowerOf);
        Conditions.AddMeasure(Condition.Comfort, static (player, _) => player.HighestAmountOf(CurrencyType.Comfort));
        Conditions.AddMeasure(Condition.Comfort1, static (player, _) => Street.ComfortOf(player));
        Conditions.AddMeasure(
            Condition.HaveHealedLand,
            static (player, _) => player.Data.Tiles.Count(static tile => tile.HealingPoint is null or 0)
        );
        Conditions.AddMeasure(
            Condition.LandUnlock,
            static (player, asked) =>
                asked.HaveConditionParamA
                    ? Convert.ToInt32(player.Data.OpenFogAreas.Contains(asked.GetConditionParamA))
                    : player.Data.OpenFogAreas.Count(static id =>
                        World.Tables.DTFogArea.GetOrDefault(id) is { BuyProduct: null or 0, UnlockCondition: Condition.Power }
                    )
        );
        Conditions.AddMeasure(Condition.Have, NumberOf);
    }

    /// <summary>Announces the tasks of a feature, which are counted from then on.</summary>
    /// <param name="open">The player's current tasks. Their counts are raised here.</param>
    /// <param name="conditionOf">What a task asks for, if that isn't in the table of tasks.</param>
    /// <param name="counted">Called when one of the tasks has counted.</param>
    public static void AddOwner(
        TaskOwner owner,
        Func<Player, IEnumerable<TaskData>> open,
        Func<TaskData, ConditionParam?>? conditionOf = null,
        Action<Player>? counted = null
    ) => s_Owners.Add((owner, open, conditionOf ?? (static task => RowOf(task.TaskId)?.TaskCondition), counted));

    public static DRTaskDef? RowOf(int taskId) => World.Tables.DTTaskDef.GetOrDefault(taskId);

    /// <summary>Whether the player can do a task: its feature is open, and what it asks for is measured.</summary>
    public static bool CanDo(Player player, int taskId) =>
        RowOf(taskId) is { TaskCondition: { } condition } row
        && (row.JumpID == 0 || Conditions.IsMet(player, World.Tables.DTChannelList.GetOrDefault(row.JumpID)?.UnlockCondition))
        && (!TaskRules.IsState(condition.Condition) || Conditions.IsMeasured(condition.Condition))
        && condition.Condition switch
        {
            // These only come once the weather is open.
            Condition.TapWeatherFlotage => Conditions.IsOpen(player, GameFunctionType.Weather),
            Condition.Train => House.Find(player, BuildType.Train) is { IsRuin: false },
            _ => true,
        };

    /// <summary>Creates a task. Items that the player already has count, if they are what the task asks for or come later in the same chain.</summary>
    public static TaskData CreateTask(Player player, int taskId)
    {
        var asked = RowOf(taskId)?.TaskCondition;
        int done = asked switch
        {
            { Condition: Condition.Create, A: { } made } when World.Tables.DTItemDef.GetOrDefault(made) is { } row => ThingsOf(player)
                .Concat(Machines.MastersOf(player))
                .Count(id =>
                    World.Tables.DTItemDef.GetOrDefault(id) is { } thing && thing.KeyChain == row.KeyChain && thing.Level >= row.Level
                ),
            // Each purchase on a day raises the price, so earlier purchases of the day count.
            { Condition: Condition.Buy, A: { } goods } => Stores.BoughtToday(player, goods),
            // Areas, recipes and stages can be had only once each, so earlier ones count. A recipe in the cupboard counts when it is worked out.
            { Condition: Condition.MockLandUnlock } => Conditions.Measure(player, asked),
            { Condition: Condition.FoodDevelop } => player.Get<KitchensData>().Recipes.Keys.Count(recipe => AppliesTo(asked, recipe)),
            { Condition: Condition.Stage } => player.Get<StagesData>().Won.Count(stage => AppliesTo(asked, stage)),
            _ => 0,
        };
        return new TaskData { TaskId = taskId, Count = Math.Min(asked?.C ?? 0, done) };
    }

    public static int CountOf(Player player, TaskData task) => CountOf(player, RowOf(task.TaskId)?.TaskCondition, task);

    /// <param name="asked">What the task asks for, if that isn't in the table of tasks.</param>
    public static int CountOf(Player player, ConditionParam? asked, TaskData task) =>
        asked switch
        {
            null => task.Count,
            // Elves who are already as close as can be take no more presents. If all are, the task counts as done.
            { Condition: Condition.Gift } when ElfFriends.IsCloseToAll(player) => Math.Max(task.Count, asked.C),
            _ => TaskRules.IsState(asked.Condition) ? Conditions.Measure(player, asked) : task.Count,
        };

    /// <summary>Whether a task is done. A task that isn't in this version's tables never is.</summary>
    public static bool IsDone(Player player, TaskData task) => RowOf(task.TaskId) != null && CountOf(player, task) >= GoalOf(task.TaskId);

    /// <summary>The task's <see cref="TaskState"/>.</summary>
    public static int StatusOf(Player player, TaskData task) =>
        task.IsClaimed ? TaskState.Claimed
        : IsDone(player, task) ? TaskState.Done
        : TaskState.Open;

    public static int GoalOf(int taskId) => RowOf(taskId)?.TaskCondition?.C ?? 0;

    public static RESOURCE GiveReward(Player player, int taskId)
    {
        var resource = new RESOURCE();
        foreach (int group in RowOf(taskId)?.TaskReward ?? [])
        {
            player.Give(group, 1, resource);
        }

        return resource;
    }

    /// <summary>Sends the rewards of tasks that are done and not claimed by letter.</summary>
    public static void SendUnclaimed(Player player, IEnumerable<TaskData> tasks) =>
        Mail.SendUnclaimed(player, LetterId.EventTasks, Mail.GoodsOf(TakeUnclaimed(player, tasks)));

    /// <summary>Marks tasks that are done as claimed, and returns the groups of their rewards, which are to be sent.</summary>
    public static int[] TakeUnclaimed(Player player, IEnumerable<TaskData> tasks)
    {
        TaskData[] done = [.. tasks.Where(task => !task.IsClaimed && IsDone(player, task))];
        Array.ForEach(done, static task => task.IsClaimed = true);
        return [.. done.SelectMany(static task => RowOf(task.TaskId)!.TaskReward)];
    }

    /// <summary>Raises the counts of the tasks that ask for something the player has just done.</summary>
    /// <param name="only">The feature whose tasks count this; null for all.</param>
    public static void CountDeed(Player player, Deed deed, TaskOwner? only = null)
    {
        if (TaskRules.IsState(deed.Kind) || deed.Count <= 0)
        {
            return;
        }

        foreach (var (owner, open, conditionOf, counted) in s_Owners.Where(each => only == null || each.Owner == only))
        {
            foreach (var task in open(player))
            {
                if (
                    !task.IsClaimed
                    && conditionOf(task) is { } condition
                    && condition.Condition == deed.Kind
                    && AppliesTo(condition, deed.ConfigId)
                )
                {
                    task.Count = (int)Math.Min(int.MaxValue, (long)task.Count + deed.Count);
                    PushCount(player, owner, task, condition);
                    counted?.Invoke(player);
                }
            }
        }
    }

    // All counts that a request has changed are sent in one message, with their final values.
    private static void PushCount(Player player, TaskOwner owner, TaskData task, ConditionParam asked)
    {
        var package = player.Pushes.OfType<S_TASK_COMPLETED_COUNT_PACKAGE>().FirstOrDefault();
        if (package == null)
        {
            package = new S_TASK_COMPLETED_COUNT_PACKAGE();
            player.Pushes.Add(package);
        }

        var entry = package.List.FirstOrDefault(each =>
            each.Type == (int)owner
            && each.TaskId == task.TaskId
            && each.DayId == task.DayId
            && each.AchievementId == task.AchievementId
            && each.PrizePoolId == task.PrizePoolId
            && each.IndexId == task.IndexId
        );
        if (entry == null)
        {
            entry = new S_TASK_COMPLETED_COUNT
            {
                Type = (int)owner,
                TaskId = task.TaskId,
                DayId = task.DayId,
                AchievementId = task.AchievementId,
                PrizePoolId = task.PrizePoolId,
                IndexId = task.IndexId,
                Condition = (int)asked.Condition,
            };
            package.List.Add(entry);
        }

        entry.Count = CountOf(player, asked, task);
    }

    /// <summary>Whether a condition applies to this thing: it names the thing, its category, or neither.</summary>
    public static bool AppliesTo(ConditionParam asked, int configId) =>
        asked.HaveConditionParamA
            ? asked.GetConditionParamA == configId
            : !asked.HaveConditionParamB || CategoriesOf(configId).Contains(asked.GetConditionParamB);

    private static List<Categories> CategoriesOf(int configId) =>
        World.Tables.GetConfigIdType(configId) switch
        {
            ConfigIdType.ItemId => World.Tables.DTItemDef.GetOrDefault(configId)?.Categories ?? [],
            ConfigIdType.ElfId => World.Tables.DTElfConfig.GetOrDefault(configId)?.Categories ?? [],
            _ => [],
        };

    private static int PowerOf(Player player, ConditionParam asked) =>
        asked.HaveConditionParamA || asked.HaveConditionParamB
            ? player
                .Data.Elfs.Where(elf => AppliesTo(asked, elf.ConfigId ?? 0))
                .Sum(static elf => World.Tables.DTElfConfig.GetOrDefault(elf.ConfigId ?? 0)?.Power ?? 0)
            : player.HighestAmountOf(CurrencyType.Power);

    private static int NumberOf(Player player, ConditionParam asked) =>
        World.Tables.GetConfigIdType(asked.GetConditionParamA) == ConfigIdType.CurrencyId
            ? player[(CurrencyType)asked.GetConditionParamA]
            : player.Data.Elfs.Count(elf => AppliesTo(asked, elf.ConfigId ?? 0)) + ThingsOf(player).Count(id => AppliesTo(asked, id));

    private static IEnumerable<int> ThingsOf(Player player) =>
        player
            .Island.Items.Where(static item => item.Location == ItemLocation.OnLand)
            .Concat(player.Get<BagData>().Things.Select(static packed => packed.Item))
            .Select(static item => (int)item.ConfigId);
}
