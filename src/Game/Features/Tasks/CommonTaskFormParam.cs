namespace Vantry.Game;

/// <summary>A task in the list of a feature.</summary>
public sealed class CommonTaskInfo
{
    public required DRTaskDef TaskDef { get; init; }
    public int Order { get; set; }
    public int CompletedNum { get; set; }
    public int TargetNum { get; set; }
    public int Status { get; set; } = TaskState.Open;
}

/// <summary>What <see cref="CommonTaskForm"/> shows. The feature that opens the form stores the tasks and claims their rewards.</summary>
public sealed class CommonTaskFormParam
{
    /// <summary>The ids of texts.</summary>
    public string Title = "";
    public string Desc1 = "";
    public string Desc2 = "";
    public bool timeClose;

    /// <summary>When the form closes by itself; 0 for never.</summary>
    public int EndTime;

    /// <summary>The tasks in any order. The form sorts them.</summary>
    public required List<CommonTaskInfo> TaskInfos;

    /// <summary>Claims a task, and calls back when its state has changed.</summary>
    public Action<CommonTaskInfo, Action>? OnReceive;
}
