namespace Vantry.Game;

/// <summary>Something that goes on for a while.</summary>
public abstract class ActivityBase
{
    public bool IsUnlock { get; protected set; }
}

/// <summary>The activities that go on now.</summary>
public sealed class ActivityMgr : SingLeton<ActivityMgr>
{
    public ActivityBase? GetActivity(GameFunctionType type) => null;
}
