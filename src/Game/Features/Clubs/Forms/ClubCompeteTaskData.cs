using Club;

namespace Vantry.Game;

/// <summary>A place on the contest's board, with the rows of its task.</summary>
internal sealed record ClubCompeteTaskData(S_CLUB_COMPETE_TASK_MESSAGE taskInfo, DRTaskDef config, DRCompeteTask competeTaskConfig)
{
    public int Goal => SocialClubMgr.GoalOf(taskInfo);
    public bool IsOwn => taskInfo.UserId == UserDataManager.Instance.GetUserId();
    public bool IsDone => taskInfo.TaskCompleted >= Goal;

    /// <summary>The rewards of the task: first the points, then the coins.</summary>
    public List<ItemNumGroup> Reward => ClubRules.RewardOf(competeTaskConfig, taskInfo.IsUpgrade == 1);

    public string Picture => TaskRewards.PictureOf(config);
    public string Progress => $"{taskInfo.TaskCompleted}/{Goal}";

    /// <summary>Returns null for a task that isn't in this version's tables.</summary>
    public static ClubCompeteTaskData? Of(S_CLUB_COMPETE_TASK_MESSAGE task)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return tables.DTTaskDef.GetOrDefault(task.TaskId) is { } config && tables.DTCompeteTask.GetOrDefault(task.TaskId) is { } contest
            ? new ClubCompeteTaskData(task, config, contest)
            : null;
    }
}
