namespace Vantry.Game;

/// <summary>Fired when an activity has dropped something on the merge map.</summary>
public sealed class ActivityDropEventArgs : GameEvent<ActivityDropEventArgs>
{
    /// <summary>Seconds until the drop flies off.</summary>
    public float delay { get; private set; }
    public Vector3 StartPos { get; private set; }
    public ActivityDropType DropType { get; private set; }

    public static ActivityDropEventArgs Create(Vector3 startPos, ActivityDropType type, float delay = 0)
    {
        var e = Acquire();
        e.StartPos = startPos;
        e.DropType = type;
        e.delay = delay;
        return e;
    }

    public override void Clear() => StartPos = default;
}
