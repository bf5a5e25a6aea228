namespace Vantry.Game;

public enum TaskTipEnum
{
    None,
    MainTask,
    DailyTask,
    Achieve,
}

/// <summary>A finished task, and the kind of list that it belongs to.</summary>
public sealed record TaskTipParams(int TaskID, TaskTipEnum Type);
