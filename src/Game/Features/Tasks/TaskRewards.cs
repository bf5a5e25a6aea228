namespace Vantry.Game;

/// <summary>What tasks pay.</summary>
internal static class TaskRewards
{
    /// <summary>Lists leave out what belongs to a part of the game that is closed still.</summary>
    public static bool IsOpen(int taskId)
    {
        var tables = GameEntry.ConfigTable.Tables;
        int channel = tables.DTTaskDef[taskId].JumpID;
        return channel == 0 || ConditionMgr.Instance.IsMeetCondition(tables.DTChannelList.GetOrDefault(channel)?.UnlockCondition);
    }

    /// <summary>One of each list of a task's reward groups: what its row shows.</summary>
    public static IEnumerable<ItemChanceReward> Of(IEnumerable<int> groups) => groups
        .SelectMany(static group => GameEntry.ConfigTable.Tables.DTRewardGroup.GetOrDefault(group)?.RewardList ?? []).Select(static list => list[0]);

    /// <summary>Claims of currencies alone fly off at once; other things are shown.</summary>
    /// <param name="start">Where they begin, from the middle of the screen.</param>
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

    /// <summary>A task shows its own picture, or what it is about.</summary>
    public static string PictureOf(DRTaskDef task) => task switch
    {
        { Icon: not "" } => "TaskAndAchieve/" + task.Icon,
        { TaskCondition: { HaveConditionParamA: true } asked } => UIExtension.GetUIEntityAssetName(asked.GetConditionParamA),
        { TaskCondition: { HaveConditionParamB: true } asked } =>
            GameEntry.ConfigTable.Tables.DTCategoriesConfig.GetOrDefault(asked.GetConditionParamB)?.Prefab ?? "",
        _ => ""
    };

    /// <summary>What a task asks for and how far it is, in the words of lists.</summary>
    /// <param name="completed">None when it is done.</param>
    /// <param name="target">In place of the task's own.</param>
    public static string Describe(DRTaskDef task, int? completed, int target = 0)
    {
        if (task.TaskDescription == "")
        {
            Log.Error($"任务id:{task.ID}对应任务描述未配置");
            return Texts.Say("未配置任务描述");
        }
        int goal = target > 0 ? target : task.TaskCondition?.C ?? 0;
        return completed < goal ? Texts.Get(task.TaskDescription, $"<color=#FF6C6C>{completed}</color>", goal) : Texts.Get(task.TaskDescription, goal, goal);
    }
}
