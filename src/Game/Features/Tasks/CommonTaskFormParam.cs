namespace Vantry.Game;

/// <summary>A task in a feature's own list.</summary>
public sealed class CommonTaskInfo
{
    public const int Open = 1, Done = 2, Claimed = 3;

    public required DRTaskDef TaskDef { get; init; }
    public int Order { get; set; }
    public int CompletedNum { get; set; }
    public int TargetNum { get; set; }
    public int Status { get; set; } = Open;
}

/// <summary>What <c>CommonTaskForm</c> shows. Whoever opens it keeps the tasks and claims them.</summary>
public sealed class CommonTaskFormParam
{
    /// <summary>Terms.</summary>
    public string Title = "", Desc1 = "", Desc2 = "";
    public bool timeClose;

    /// <summary>When the form closes by itself; 0 is never.</summary>
    public int EndTime;

    /// <summary>The form puts them into its order.</summary>
    public required List<CommonTaskInfo> TaskInfos;

    /// <summary>Claims a task, and calls back when its record says so.</summary>
    public Action<CommonTaskInfo, Action>? OnReceive;
}
