namespace Vantry.Game;

/// <summary>Something that goes on for a while.</summary>
public abstract class ActivityBase
{
    public bool IsUnlock { get; protected set; }
}

/// <summary>The activities that go on now.</summary>
public sealed class ActivityMgr : SingLeton<ActivityMgr>
{
    public ClawMachineActivity? ClawMachine => null;
    public NoviceSevenDaySignInActivity? NoviceSevenDaySignIn => null;
    public WeeklyRoutineActivity? WeeklyRoutine => null;

    public ActivityBase? GetActivity(GameFunctionType type) => null;
}

/// <summary>Something for each of the first seven days.</summary>
public sealed class NoviceSevenDaySignInActivity : ActivityBase
{
    /// <summary>The server has told of its days.</summary>
    public bool HasDays => false;
}

/// <summary>A machine full of pillows.</summary>
public sealed class ClawMachineActivity : ActivityBase
{
    /// <summary>Someone has won.</summary>
    public void AddAward_List(string nickName, string pillowName)
    {
    }
}

/// <summary>A week with a currency of its own.</summary>
public sealed class WeeklyRoutineActivity : ActivityBase
{
    public WeeklyRoutineInfo? ActivityInfo => null;
}

/// <param name="effName">The effect that carries what it gives.</param>
public sealed record WeeklyRoutineInfo(string effName);
