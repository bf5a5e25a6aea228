namespace Vantry.Game;

/// <summary>The rewards and descriptions of tasks.</summary>
internal static class TaskRewards
{
    /// <summary>The rewards that a task's row shows: the first of each list in its reward groups.</summary>
    public static IEnumerable<ItemChanceReward> Of(IEnumerable<int> groups) =>
        groups
            .SelectMany(static group => GameEntry.ConfigTable.Tables.DTRewardGroup.GetOrDefault(group)?.RewardList ?? [])
            .Select(static list => list[0]);

    /// <summary>Lets the gains fly to their counters if all are currencies. Other gains are shown in a form.</summary>
    /// <param name="start">Where the flight begins, measured from the middle of the screen.</param>
    public static void Fly(List<CommonRewardInfo> gains, Vector2 start)
    {
        if (gains.TrueForAll(static gain => GameEntry.ConfigTable.Tables.GetConfigIdType(gain.configId) == ConfigIdType.CurrencyId))
        {
            CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(start, gains);
        }
        else
        {
            RewardInfoManager.OpenRewardInfo(gains);
        }
    }

    /// <summary>The picture of a task: its own, or one of what it asks for.</summary>
    public static string PictureOf(DRTaskDef task) =>
        task switch
        {
            { Icon: not "" } => "TaskAndAchieve/" + task.Icon,
            { TaskCondition: { HaveConditionParamA: true } asked } => UIExtension.GetUIEntityAssetName(asked.GetConditionParamA),
            { TaskCondition: { HaveConditionParamB: true } asked } => GameEntry
                .ConfigTable.Tables.DTCategoriesConfig.GetOrDefault(asked.GetConditionParamB)
                ?.Prefab
                ?? "",
            _ => "",
        };

    /// <summary>The task's condition and progress, as lists show them.</summary>
    /// <param name="completed">The current count; null if the task is done.</param>
    /// <param name="target">Replaces the count that the task asks for.</param>
    public static string Describe(DRTaskDef task, int? completed, int target = 0)
    {
        if (task.TaskDescription == "")
        {
            Log.Error($"任务id:{task.ID}对应任务描述未配置");
            return Texts.Get("UI/TaskForm/NoWords");
        }

        int goal = target > 0 ? target : task.TaskCondition?.C ?? 0;
        return completed < goal
            ? Texts.Get(task.TaskDescription, $"<color=#FF6C6C>{completed}</color>", goal)
            : Texts.Get(task.TaskDescription, goal, goal);
    }
}
