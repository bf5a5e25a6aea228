using GameExpand;

namespace Vantry.Server;

/// <summary>
/// Counts what players do for the tasks of every feature. A feature announces its tasks with <see cref="Counts"/>, keeps them as
/// <see cref="TaskData"/>, and asks here how far they are.
/// </summary>
internal sealed class Tasks : Feature
{
    private const int c_Month = 31;
    private static readonly List<(int Type, Func<Player, IEnumerable<TaskData>> Open, Func<TaskData, ConditionParam?> ConditionOf, Action<Player>? Counted)> s_Owners = [];
    private static readonly Dictionary<Condition, Func<Player, ConditionParam, int>> s_Measures = [];

    public Tasks()
    {
        Hears(Count);
        Due(static player => After(player.Of<TasksData>().Day), static player =>
        {
            player.Of<TasksData>().Day = Today;
            player.Did(Condition.DayLogin);
        });
        Measures(Condition.Level, static (player, _) => player.Data.Level);
        Measures(Condition.Power, PowerOf);
        Measures(Condition.Comfort, static (player, _) => player.MostOf(CurrencyType.Comfort));
        Measures(Condition.Comfort1, static (player, _) => Street.ComfortOf(player));
        Measures(Condition.HaveHealedLand, static (player, _) => player.Data.Tiles.Count(static tile => tile.HealingPoint is null or 0));
        Measures(Condition.LandUnlock, static (player, asked) => asked.HaveConditionParamA
            ? player.Data.OpenFogAreas.Contains(asked.GetConditionParamA) ? 1 : 0
            : player.Data.OpenFogAreas.Count(static id => World.Tables.DTFogArea.GetOrDefault(id) is { BuyProduct: null or 0, UnlockCondition: Condition.Power }));
        Measures(Condition.Have, NumberOf);
    }

    /// <summary>Days are counted by the clock on the player's wall.</summary>
    public static int Today => DayOf(World.Now);

    public static int DayOf(int time) => (World.DayOf(time) - DateTime.UnixEpoch).Days;

    /// <summary>
    /// Whether what is limited to a day begins anew since that one. A clock that is set back begins no day, or a day's gifts would come again and again; but
    /// nobody waits for more than a month until it is that late again.
    /// </summary>
    public static bool IsOver(int day) => IsOver(day, Today);

    public static bool IsOver(int day, int today) => day < today || day > today + c_Month;

    /// <summary>When what comes once a day comes next, after it came on one.</summary>
    public static int After(int day) => IsOver(day) ? 1 : StartOf(day + 1);

    /// <summary>When a day begins, in the server's time.</summary>
    public static int StartOf(int day) =>
        (int)(DateTime.SpecifyKind(DateTime.UnixEpoch.AddDays(day), DateTimeKind.Local).ToUniversalTime() - DateTime.UnixEpoch).TotalSeconds;

    /// <summary>Announces tasks that count from now on.</summary>
    /// <param name="type">The owner, as the message about counts numbers them.</param>
    /// <param name="open">The tasks that a player has now; their counts go up here.</param>
    /// <param name="conditionOf">What a task asks for, if it is no row of the table of tasks.</param>
    /// <param name="counted">Hears that one of them has counted.</param>
    public static void Counts(int type, Func<Player, IEnumerable<TaskData>> open, Func<TaskData, ConditionParam?>? conditionOf = null,
        Action<Player>? counted = null) => s_Owners.Add((type, open, conditionOf ?? (static task => RowOf(task.TaskId)?.TaskCondition), counted));

    /// <summary>Everything that counts now, by its owner.</summary>
    public static IEnumerable<(int Type, TaskData Task, ConditionParam? Asked)> OpenTo(Player player) =>
        s_Owners.SelectMany(owner => owner.Open(player).Select(task => (owner.Type, task, owner.ConditionOf(task))));

    /// <summary>Announces how to tell how things are with a player: <see cref="TaskRules.IsState"/>. What several announce adds up.</summary>
    public static void Measures(Condition kind, Func<Player, ConditionParam, int> measure) =>
        s_Measures[kind] = s_Measures.TryGetValue(kind, out var other) ? (player, asked) => other(player, asked) + measure(player, asked) : measure;

    public static DRTaskDef? RowOf(int taskId) => World.Tables.DTTaskDef.GetOrDefault(taskId);

    /// <summary>How things are with a player; 0 when nobody knows.</summary>
    public static int Measure(Player player, ConditionParam asked) => s_Measures.GetValueOrDefault(asked.Condition)?.Invoke(player, asked) ?? 0;

    /// <summary>Whether a row's condition for opening something is met.</summary>
    public static bool IsMet(Player player, ConditionParam? condition) => condition switch
    {
        null => true,
        { Condition: Condition.UnlockFunction } => IsOpen(player, (GameFunctionType)condition.C),
        // It names a house, and no number.
        { Condition: Condition.UnlockMockBuild } => Measure(player, condition) > 0,
        _ => Measure(player, condition) >= condition.C
    };

    public static bool IsOpen(Player player, GameFunctionType function) =>
        IsMet(player, World.Tables.DTFunctionUnlock.GetOrDefault(function)?.UnlockCondition);

    /// <summary>A task whose feature is closed, or about things that nobody knows yet, is passed over.</summary>
    public static bool CanDo(Player player, int taskId) => RowOf(taskId) is { TaskCondition: { } condition } row
        && (row.JumpID == 0 || IsMet(player, World.Tables.DTChannelList.GetOrDefault(row.JumpID)?.UnlockCondition))
        && (!TaskRules.IsState(condition.Condition) || s_Measures.ContainsKey(condition.Condition))
        // Nothing drifts by without weather.
        && (condition.Condition != Condition.TapWeatherFlotage || IsOpen(player, GameFunctionType.Weather));

    /// <summary>A task that begins now. Whoever has made what it asks for, or something better from it, needn't make it again.</summary>
    public static TaskData Begin(Player player, int taskId)
    {
        var asked = RowOf(taskId)?.TaskCondition;
        int done = asked switch
        {
            { Condition: Condition.Create, A: { } made } when World.Tables.DTItemDef.GetOrDefault(made) is { } row =>
                ThingsOf(player).Count(id => World.Tables.DTItemDef.GetOrDefault(id) is { } thing && thing.KeyChain == row.KeyChain && thing.Level >= row.Level),
            // Each piece costs more than the last one that day: whoever was early pays no more for it.
            { Condition: Condition.Buy, A: { } goods } => Stalls.BoughtToday(player, goods),
            // There are only so many of these, and whoever was quick would wait long for the next.
            { Condition: Condition.MockLandUnlock or Condition.FoodDevelop } => Measure(player, asked),
            _ => 0
        };
        return new TaskData { TaskId = taskId, Count = Math.Min(asked?.C ?? 0, done) };
    }

    public static int CountOf(Player player, TaskData task) => CountOf(player, RowOf(task.TaskId)?.TaskCondition, task);

    /// <param name="asked">What the task asks for, if it is no row of the table of tasks.</param>
    public static int CountOf(Player player, ConditionParam? asked, TaskData task) =>
        asked != null && TaskRules.IsState(asked.Condition) ? Measure(player, asked) : task.Count;

    public static bool IsDone(Player player, TaskData task) => CountOf(player, task) >= GoalOf(task.TaskId);

    public static int GoalOf(int taskId) => RowOf(taskId)?.TaskCondition?.C ?? 0;

    public static RESOURCE Reward(Player player, int taskId)
    {
        var resource = new RESOURCE();
        foreach (int group in RowOf(taskId)?.TaskReward ?? [])
        {
            player.Give(group, 1, resource);
        }
        return resource;
    }

    private static void Count(Player player, Deed deed)
    {
        if (TaskRules.IsState(deed.Kind) || deed.Count <= 0)
        {
            return;
        }
        foreach (var (type, open, conditionOf, counted) in s_Owners)
        {
            foreach (var task in open(player))
            {
                if (!task.IsClaimed && conditionOf(task) is { } condition && condition.Condition == deed.Kind && IsAbout(condition, deed.ConfigId))
                {
                    task.Count = (int)Math.Min(int.MaxValue, (long)task.Count + deed.Count);
                    Tell(player, type, task, deed.Kind);
                    counted?.Invoke(player);
                }
            }
        }
    }

    // All counts of a request go out together, each as it is in the end.
    private static void Tell(Player player, int type, TaskData task, Condition kind)
    {
        var package = player.Pushes.OfType<S_TASK_COMPLETED_COUNT_PACKAGE>().FirstOrDefault();
        if (package == null)
        {
            player.Pushes.Add(package = new S_TASK_COMPLETED_COUNT_PACKAGE());
        }
        var entry = package.List.FirstOrDefault(each => each.Type == type && each.TaskId == task.TaskId && each.DayId == task.DayId
            && each.AchievementId == task.AchievementId && each.PrizePoolId == task.PrizePoolId && each.IndexId == task.IndexId);
        if (entry == null)
        {
            package.List.Add(entry = new S_TASK_COMPLETED_COUNT
            {
                Type = type, TaskId = task.TaskId, DayId = task.DayId, AchievementId = task.AchievementId, PrizePoolId = task.PrizePoolId,
                IndexId = task.IndexId, Condition = (int)kind
            });
        }
        entry.Count = task.Count;
    }

    /// <summary>Whether a condition asks for this: for one thing, or a category; or for anything.</summary>
    public static bool IsAbout(ConditionParam asked, int configId) =>
        asked.HaveConditionParamA ? asked.GetConditionParamA == configId
        : !asked.HaveConditionParamB || CategoriesOf(configId).Contains(asked.GetConditionParamB);

    private static List<Categories> CategoriesOf(int configId) => World.Tables.GetConfigIdType(configId) switch
    {
        ConfigIdType.ItemId => World.Tables.DTItemDef.GetOrDefault(configId)?.Categories ?? [],
        ConfigIdType.ElfId => World.Tables.DTElfConfig.GetOrDefault(configId)?.Categories ?? [],
        _ => []
    };

    private static int PowerOf(Player player, ConditionParam asked) => asked.HaveConditionParamA || asked.HaveConditionParamB
        ? player.Data.Elfs.Where(elf => IsAbout(asked, elf.ConfigId ?? 0)).Sum(static elf => World.Tables.DTElfConfig.GetOrDefault(elf.ConfigId ?? 0)?.Power ?? 0)
        : player.MostOf(CurrencyType.Power);

    private static int NumberOf(Player player, ConditionParam asked) =>
        World.Tables.GetConfigIdType(asked.GetConditionParamA) == ConfigIdType.CurrencyId ? player[(CurrencyType)asked.GetConditionParamA]
        : player.Data.Elfs.Count(elf => IsAbout(asked, elf.ConfigId ?? 0))
            + ThingsOf(player).Count(id => IsAbout(asked, id));

    private static IEnumerable<int> ThingsOf(Player player) => player.Island.Items.Where(static item => item.Location == Board.OnLand)
        .Concat(player.Of<BagData>().Things.Select(static packed => packed.Item)).Select(static item => (int)item.ConfigId);
}
