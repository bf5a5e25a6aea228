namespace Vantry.Game;

/// <summary>Something has happened that tasks with this condition may count.</summary>
public sealed class GameTaskEventArgs : GameEvent<GameTaskEventArgs>
{
    public Condition ConditionType { get; private set; }

    public static GameTaskEventArgs CreateByCondition(Condition conditionType)
    {
        var e = Acquire();
        e.ConditionType = conditionType;
        return e;
    }
}

/// <summary>The progress of tasks has changed.</summary>
public sealed class TasksCountedEventArgs : PlainEvent<TasksCountedEventArgs>;

/// <summary>The player has released the map while a guide was waiting for that.</summary>
public sealed class ScreenInputEventArgs : PlainEvent<ScreenInputEventArgs>;

/// <summary>Interrupts the running guide, which is continued later.</summary>
public sealed class TryHideGuideEventArgs : PlainEvent<TryHideGuideEventArgs>;

/// <summary>The moments of a guide that are announced.</summary>
public enum GuideMonment
{
    None,
    GuideStart,
    StartStep,
    NextStep,
    GuideDone,
}

public sealed class GuideEventArgs : GameEvent<GuideEventArgs>
{
    public GuideMonment GuideMonment { get; private set; }
    public GuideID GuideID { get; private set; }
    public int Step { get; private set; }

    public static GuideEventArgs Create(GuideMonment guideMonment, GuideID guideID, int step = 0)
    {
        var e = Acquire();
        e.GuideMonment = guideMonment;
        e.GuideID = guideID;
        e.Step = step;
        return e;
    }

    public override void Clear()
    {
        GuideMonment = GuideMonment.None;
        GuideID = GuideID.None;
        Step = 0;
    }
}
