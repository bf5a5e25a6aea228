namespace Vantry.Game;

public enum TaskTipEnum
{
    None,
    MainTask,
    DailyTask,
    Achieve
}

/// <summary>A task that is done, and of which kind it is.</summary>
public sealed record TaskTipParams(int TaskID, TaskTipEnum Type);
