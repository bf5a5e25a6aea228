namespace Vantry.Game;

/// <summary>What the player is asked to do next on a map. Tells whenever something about it is new.</summary>
public sealed class MainTaskInfo
{
    /// <param name="taskCompleteCheck">Whether the reward waits, if the server says so itself.</param>
    public MainTaskInfo(MapType mapType, int taskId, int taskCompletedNum, bool? taskCompleteCheck)
    {
        MapType = mapType;
        TaskDef = GameEntry.ConfigTable.Tables.DTTaskDef[taskId];
        UpdateInfo(taskCompletedNum, taskCompleteCheck, true);
    }

    public MapType MapType { get; }
    public DRTaskDef TaskDef { get; private set; }
    public int TaskCompletedNum { get; private set; }

    /// <summary>Done; the reward waits.</summary>
    public bool TaskCompleteCheck { get; private set; }

    public void JumpTask(int taskId, int taskCompletedNum, bool? taskCompleteCheck = null)
    {
        TaskDef = GameEntry.ConfigTable.Tables.DTTaskDef[taskId];
        UpdateInfo(taskCompletedNum, taskCompleteCheck, true);
    }

    public void UpdateInfo(int taskCompletedNum, bool? taskCompleteCheck = null) => UpdateInfo(taskCompletedNum, taskCompleteCheck, false);

    // Things come and go all the time, and most of them change nothing here.
    private void UpdateInfo(int taskCompletedNum, bool? taskCompleteCheck, bool isNew)
    {
        var now = (taskCompletedNum, taskCompleteCheck ?? taskCompletedNum >= (TaskDef.TaskCondition?.C ?? 0));
        if (isNew || now != (TaskCompletedNum, TaskCompleteCheck))
        {
            (TaskCompletedNum, TaskCompleteCheck) = now;
            GameEntry.Event.Fire(this, MainTaskUpdateEventArgs.Create(MapType, this));
        }
    }
}

/// <summary>The player has come on with the main task of a map, or has a new one.</summary>
public sealed class MainTaskUpdateEventArgs : GameEvent<MainTaskUpdateEventArgs>
{
    public MapType MapType { get; private set; }

    /// <summary>None when all are done.</summary>
    public MainTaskInfo? MainTaskInfo { get; private set; }

    public static MainTaskUpdateEventArgs Create(MapType mapType, MainTaskInfo? mainTaskInfo)
    {
        var e = Take();
        (e.MapType, e.MainTaskInfo) = (mapType, mainTaskInfo);
        return e;
    }

    public override void Clear() => MainTaskInfo = null;
}
