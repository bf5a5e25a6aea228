namespace Vantry.Game;

/// <summary>The main task of a map. Fires an event whenever its progress changes.</summary>
public sealed class MainTaskInfo
{
    /// <param name="taskCompleteCheck">Whether the task is done, if the server says so; otherwise it follows from the count.</param>
    public MainTaskInfo(MapType mapType, int taskId, int taskCompletedNum, bool? taskCompleteCheck)
    {
        MapType = mapType;
        TaskDef = GameEntry.ConfigTable.Tables.DTTaskDef[taskId];
        UpdateInfo(taskCompletedNum, taskCompleteCheck, isNew: true);
    }

    public MapType MapType { get; }
    public DRTaskDef TaskDef { get; private set; }
    public int TaskCompletedNum { get; private set; }

    /// <summary>Whether the task is done and its reward can be claimed.</summary>
    public bool TaskCompleteCheck { get; private set; }

    public void JumpTask(int taskId, int taskCompletedNum, bool? taskCompleteCheck = null)
    {
        TaskDef = GameEntry.ConfigTable.Tables.DTTaskDef[taskId];
        UpdateInfo(taskCompletedNum, taskCompleteCheck, isNew: true);
    }

    public void UpdateInfo(int taskCompletedNum, bool? taskCompleteCheck = null) =>
        UpdateInfo(taskCompletedNum, taskCompleteCheck, isNew: false);

    // Fires the event only if something has changed, since the tasks are measured after every change of the items.
    private void UpdateInfo(int taskCompletedNum, bool? taskCompleteCheck, bool isNew)
    {
        bool isDone = taskCompleteCheck ?? taskCompletedNum >= (TaskDef.TaskCondition?.C ?? 0);
        if (!isNew && taskCompletedNum == TaskCompletedNum && isDone == TaskCompleteCheck)
        {
            return;
        }

        TaskCompletedNum = taskCompletedNum;
        TaskCompleteCheck = isDone;
        GameEntry.Event.Fire(this, MainTaskUpdateEventArgs.Create(MapType, this));
    }
}

/// <summary>The main task of a map has progressed or was replaced by a new one.</summary>
public sealed class MainTaskUpdateEventArgs : GameEvent<MainTaskUpdateEventArgs>
{
    public MapType MapType { get; private set; }

    /// <summary>The task; null if all are done.</summary>
    public MainTaskInfo? MainTaskInfo { get; private set; }

    public static MainTaskUpdateEventArgs Create(MapType mapType, MainTaskInfo? mainTaskInfo)
    {
        var e = Acquire();
        e.MapType = mapType;
        e.MainTaskInfo = mainTaskInfo;
        return e;
    }

    public override void Clear() => MainTaskInfo = null;
}
