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
