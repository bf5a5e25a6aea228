namespace Vantry.Game;

/// <summary>When something began that goes on for a while, and when it ends; 0 is never.</summary>
public record ActivityInfoBase(int StartTime, int EndTime);

/// <summary>Something that goes on for a while. Derive from <see cref="ActivityBase{TInfo, TReply}"/>, and announce it with <c>Runs</c>.</summary>
public abstract class ActivityBase(GameFunctionType type)
{
    private const string c_New = "NewUnlock";

    public GameFunctionType ActivityType => type;
    public DRActivity? DRActivity => GameEntry.ConfigTable.Tables.DTActivity.GetOrDefault(type);

    /// <summary>The button that leads to it; several may share one.</summary>
    public GameFunctionType EntranceId => GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(type)?.EntranceId ?? type;
    public bool IsUnlock { get; private set; }
    public RedDotNode? RedDot { get; private set; }
    public abstract ActivityInfoBase? Info { get; }

    /// <summary>What carries things that the island gives for it to the button, if it gives any.</summary>
    public virtual string DropEffect => "";

    /// <summary>For requests, timers and subscriptions: ends with the login.</summary>
    protected static Scope Scope => ActivityMgr.Instance.Asking;

    /// <summary>Asks the server how it stands. Also later on, when its time has come or something has changed.</summary>
    public abstract void Refresh(Action? then = null);

    /// <summary>Every second, while it goes on.</summary>
    protected internal virtual void Update(int now)
    {
    }

    /// <summary>Lights what waits for the player.</summary>
    protected virtual void RefreshRedDot()
    {
    }

    /// <summary>It is over, and nobody reaches it any more.</summary>
    protected internal virtual void Close()
    {
        IsUnlock = false;
        RedDot?.Parent?.RemoveChild(RedDot.Name);
        RedDot = null;
        FunctionUnlockMgr.Instance.LockFunction(type);
    }

    protected void Take(bool isOn)
    {
        if (!isOn)
        {
            if (IsUnlock)
            {
                Close();
            }
            return;
        }
        RedDot ??= GameEntry.RedDot.GetOrAddNode(EntranceId == type ? $"{type}" : $"{EntranceId}.{type}");
        RefreshRedDot();
        if (!IsUnlock)
        {
            IsUnlock = true;
            FunctionUnlockMgr.Instance.UnlockFunction(type);
        }
    }
}

/// <param name="ask">The question for how it stands.</param>
/// <typeparam name="TInfo">What is known of it while it goes on.</typeparam>
public abstract class ActivityBase<TInfo, TReply>(GameFunctionType type, Func<Google.Protobuf.IMessage> ask) : ActivityBase(type)
    where TInfo : ActivityInfoBase where TReply : Google.Protobuf.IMessage<TReply>, new()
{
    public TInfo? ActivityInfo { get; private set; }
    public sealed override ActivityInfoBase? Info => ActivityInfo;

    public sealed override void Refresh(Action? then = null) => Scope.Ask(ask(), (TReply reply) =>
    {
        Guard.Run(() =>
        {
            ActivityInfo = Read(reply);
            int now = (int)TimeUtility.GetClientEpochTimestamp();
            Take(ActivityInfo is { } info && info.StartTime <= now && (info.EndTime <= 0 || now < info.EndTime));
        }, $"{ActivityType}");
        then?.Invoke();
    }, then);

    /// <summary>None when it is closed. One that begins later is asked again then.</summary>
    protected abstract TInfo? Read(TReply reply);
}
