namespace Vantry.Game;

/// <summary>What gives things on the map: each says itself where they fly, see <c>Drops</c>.</summary>
public enum ActivityDropType
{
    None = -1,
    WeekRoutine_BackPack,
    MainPlot
}

/// <summary>An activity gave something on the merge map.</summary>
public sealed class ActivityDropEventArgs : GameEvent<ActivityDropEventArgs>
{
    /// <summary>Seconds until it flies.</summary>
    public float delay { get; private set; }
    public Vector3 StartPos { get; private set; }
    public ActivityDropType DropType { get; private set; }

    public static ActivityDropEventArgs Create(Vector3 startPos, ActivityDropType type, float delay = 0)
    {
        var e = Take();
        (e.StartPos, e.DropType, e.delay) = (startPos, type, delay);
        return e;
    }

    public override void Clear() => StartPos = default;
}
