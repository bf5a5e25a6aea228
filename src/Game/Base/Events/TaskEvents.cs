namespace Vantry.Game;

/// <summary>Tasks that ask for this may have come nearer to their end.</summary>
public sealed class GameTaskEventArgs : GameEvent<GameTaskEventArgs>
{
    public Condition ConditionType { get; private set; }

    public static GameTaskEventArgs CreateByCondition(Condition conditionType)
    {
        var e = Take();
        e.ConditionType = conditionType;
        return e;
    }
}

/// <summary>Counts of open tasks have changed.</summary>
public sealed class TasksCountedEventArgs : GameEvent<TasksCountedEventArgs>
{
    public static TasksCountedEventArgs Create() => Take();
}

/// <summary>The player lets go of the map while a guide waits for it.</summary>
public sealed class ScreenInputEventArgs : GameEvent<ScreenInputEventArgs>
{
    public static ScreenInputEventArgs Create() => Take();
}

/// <summary>The running guide should come back later.</summary>
public sealed class TryHideGuideEventArgs : GameEvent<TryHideGuideEventArgs>
{
    public static TryHideGuideEventArgs Create() => Take();
}

/// <summary>What happens in a guide.</summary>
public enum GuideMonment
{
    None,
    GuideStart,
    StartStep,
    NextStep,
    GuideDone
}

public sealed class GuideEventArgs : GameEvent<GuideEventArgs>
{
    public GuideMonment GuideMonment { get; private set; }
    public GuideID GuideID { get; private set; }
    public int Step { get; private set; }

    public static GuideEventArgs Create(GuideMonment guideMonment, GuideID guideID, int step = 0)
    {
        var e = Take();
        (e.GuideMonment, e.GuideID, e.Step) = (guideMonment, guideID, step);
        return e;
    }

    public override void Clear() => (GuideMonment, GuideID, Step) = (GuideMonment.None, GuideID.None, 0);
}

/// <summary>The player has one more key to the stages.</summary>
public sealed class GetStageKeyEventArgs : GameEvent<GetStageKeyEventArgs>
{
    public static GetStageKeyEventArgs Create() => Take();
}
