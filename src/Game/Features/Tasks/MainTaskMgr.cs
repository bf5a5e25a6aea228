namespace Vantry.Game;

/// <summary>What the player is asked to do next on a map.</summary>
public sealed class MainTaskInfo(MapType mapType, DRTaskDef taskDef, int taskCompletedNum)
{
    public MapType MapType => mapType;
    public DRTaskDef TaskDef => taskDef;
    public int TaskCompletedNum => taskCompletedNum;

    /// <summary>Done; the reward waits.</summary>
    public bool TaskCompleteCheck => taskCompletedNum >= (taskDef.TaskCondition?.C ?? 0);
}

/// <summary>The chapters' tasks of each map.</summary>
public sealed class MainTaskMgr : SingLeton<MainTaskMgr>
{
    /// <summary>The task of each map that has one.</summary>
    public Dictionary<MapType, MainTaskInfo> MainTaskInfos { get; } = [];

    /// <summary>The task of a map, or of the one where the player is; none when all are done.</summary>
    public MainTaskInfo? GetTaskInfo(MapType mapType = 0) =>
        MainTaskInfos.GetValueOrDefault(mapType == 0 ? MapMgr.Instance.MapDef!.MapType : mapType);

    /// <summary>Nothing is left to do on a map, or on any.</summary>
    public bool IsCompleteAllTask(MapType mapType = 0) => mapType == 0 ? MainTaskInfos.Count == 0 : !MainTaskInfos.ContainsKey(mapType);

    /// <summary>Claims the reward of a finished task.</summary>
    /// <param name="onComplete">When the player has seen it.</param>
    public void Notify_GET_CHAPTER_REWARD(MapType mapType, Action onComplete) => onComplete();

    /// <summary>The server has moved the map on to another task.</summary>
    public void JumpTask(int mapType, int taskId, int taskCompletedNum, bool taskCompleteCheck)
    {
    }
}
