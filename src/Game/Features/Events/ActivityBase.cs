namespace Vantry.Game;

/// <summary>When an activity begins and ends; 0 for never.</summary>
public record ActivityInfoBase(int StartTime, int EndTime)
{
    /// <summary>The variant of the activity's appearance, from 1, if it has several.</summary>
    public int ReskinType { get; init; }
}

/// <summary>
/// An activity that is open for a while. Derive from <see cref="ActivityBase{TInfo, TReply}"/>, and register the class with
/// <see cref="Feature.AddActivity"/>.
/// </summary>
public abstract class ActivityBase(GameFunctionType type)
{
    private const string c_NewDot = "NewUnlock";

    public GameFunctionType ActivityType => type;
    public DRActivity? DRActivity => GameEntry.ConfigTable.Tables.DTActivity.GetOrDefault(type);

    /// <summary>The entrance that leads to the activity. Several may share one.</summary>
    public virtual GameFunctionType EntranceId => GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(type)?.EntranceId ?? type;
    public bool IsUnlock { get; private set; }
    public RedDotNode? RedDot { get; private set; }
    public abstract ActivityInfoBase? Info { get; }

    /// <summary>Whether the activity closes at its end time. Others decide by themselves when to close.</summary>
    public virtual bool NeedCheckActivityClose => true;

    /// <summary>The ids of the events that run within this activity, each with its own red dot; 0 for the activity as a whole.</summary>
    protected virtual IEnumerable<int> ChildActivityIds => [0];

    /// <summary>When the server was last asked whether the activity has begun.</summary>
    internal int LastAskedAt { get; set; }

    /// <summary>Fired when the activity's data has changed. The activity's page is subscribed by its base class.</summary>
    public event Action? Changed;

    /// <summary>For requests, timers and subscriptions. It ends with the login.</summary>
    protected static Scope Scope => ActivityMgr.Instance.RequestScope;

    /// <summary>Requests the activity's data: at the login, when the activity begins, and after changes.</summary>
    public abstract void Refresh(Action? then = null);

    /// <summary>Called when the player has opened the page, to remove the mark of a new activity.</summary>
    public void HideNewUnlockRedDot()
    {
        foreach (int part in RedDot == null ? [] : ChildActivityIds.ToArray())
        {
            if (RedDotOf(part).GetChild(c_NewDot) is not { Value: > 0 } mark)
            {
                continue;
            }

            int start = GetActivityInfoStartTime(part);
            SettingManager.SetActivityStartTime(type, start > 0 ? start : (int)TimeUtility.GetClientEpochTimestamp(), NameOf(part));
            mark.ChangeValue(0);
        }
    }

    /// <summary>The activity's booths on the fair: one, unless several events run within it.</summary>
    public virtual IEnumerable<ActivityContainerFormItemModel> GetActivityContainerFormItemModel()
    {
        string skin = DRActivity is { IsReskin: true } ? $"_{Math.Max(1, Info?.ReskinType ?? 0)}" : "";
        yield return new ActivityContainerFormItemModel(
            type,
            0,
            Texts.Get(DRActivity?.LabelName + skin),
            DRActivity?.IconPath + skin,
            [RedDot!.RelativePath]
        );
    }

    /// <summary>Whether a tap on this booth runs <see cref="ActivityContainerFormItemClickAction"/> instead of opening the page.</summary>
    public virtual bool NeedActivityContainerFormItemClickAction(int childActivityId) => false;

    public virtual void ActivityContainerFormItemClickAction(int childActivityId) { }

    public virtual int GetActivityInfoStartTime(int childActivityId) => Info?.StartTime ?? 0;

    public virtual int GetActivityInfoEndTime(int childActivityId) => Info?.EndTime ?? 0;

    /// <summary>Whether there is nothing more to win in an event whose page is still open.</summary>
    public virtual bool IsOver(int childActivityId) => false;

    /// <summary>Runs at the login before the data is requested. Subscribes to events and to messages from the server.</summary>
    protected internal virtual void Init() { }

    /// <summary>Runs every second while the activity is open.</summary>
    protected internal virtual void Update(int now) { }

    /// <summary>Called when the activity has opened, or after the login if it is already open.</summary>
    protected virtual void OnBegun() { }

    /// <summary>Updates the activity's red dots.</summary>
    protected virtual void RefreshRedDot() { }

    /// <summary>Called when the activity has ended. Closes its page and locks its function.</summary>
    protected internal virtual void Close()
    {
        IsUnlock = false;
        if (
            GameEntry.ConfigTable.Tables.DTEntranceList.DataList.Find(row => row.ID == EntranceId) is { } entrance
            && GameEntry.UI.GetUIForm(entrance.UIFormId) is { } form
        )
        {
            if (form is ActivityContainerForm fair)
            {
                fair.CloseViewOrFormByActivityType(type);
            }
            else
            {
                GameEntry.UI.CloseUIForm(form);
            }
        }

        RedDot?.Parent?.RemoveChild(RedDot.Name);
        RedDot = null;
        FunctionUnlockMgr.Instance.LockFunction(type);
    }

    /// <summary>Updates the red dots and the page after a change.</summary>
    protected void OnChanged()
    {
        RefreshIfOpen();
        Changed?.Invoke();
    }

    /// <summary>Updates the red dots, and fires the activity's own event.</summary>
    protected void OnChanged(GameEventArgs args)
    {
        RefreshIfOpen();
        GameEntry.Event.Fire(this, args);
    }

    protected void SetRunning(bool isRunning)
    {
        if (!isRunning)
        {
            if (IsUnlock)
            {
                Close();
            }

            return;
        }

        RedDot ??= GameEntry.RedDot.GetOrAddNode(EntranceId == type ? $"{type}" : $"{EntranceId}.{type}");
        foreach (int part in ChildActivityIds)
        {
            int seen = SettingManager.GetActivityStartTime(type, NameOf(part));
            int start = GetActivityInfoStartTime(part);
            bool isNew = start < 1 ? seen < 1 : seen != start;
            RedDotOf(part).GetOrAddChild(c_NewDot).ChangeValue(isNew && !IsOver(part) ? 1 : 0);
        }

        // The red dots depend on <see cref="IsUnlock"/>, so it is set first.
        bool hasBegun = !IsUnlock;
        IsUnlock = true;
        RefreshRedDot();
        if (hasBegun)
        {
            FunctionUnlockMgr.Instance.UnlockFunction(type);
            OnBegun();
        }

        Changed?.Invoke();
    }

    /// <summary>The red dot of an event within the activity.</summary>
    protected RedDotNode RedDotOf(int part) => part == 0 ? RedDot! : RedDot!.GetOrAddChild(NameOf(part));

    private static string NameOf(int part) => part == 0 ? "" : $"{part}";

    private void RefreshIfOpen()
    {
        if (IsUnlock)
        {
            RefreshRedDot();
        }
    }
}

/// <param name="ask">Creates the request for the activity's data.</param>
/// <typeparam name="TInfo">The activity's data while it is open.</typeparam>
public abstract class ActivityBase<TInfo, TReply>(GameFunctionType type, Func<Google.Protobuf.IMessage> ask) : ActivityBase(type)
    where TInfo : ActivityInfoBase
    where TReply : Google.Protobuf.IMessage<TReply>, new()
{
    public TInfo? ActivityInfo { get; protected set; }
    public sealed override ActivityInfoBase? Info => ActivityInfo;

    public sealed override void Refresh(Action? then = null)
    {
        Scope.Ask(
            ask(),
            (TReply reply) =>
            {
                Guard.Run(() => OnInitializationProto(reply), $"{ActivityType}");
                then?.Invoke();
            },
            then
        );
    }

    /// <summary>Takes over the data from the server, and opens or closes the activity.</summary>
    public void OnInitializationProto(TReply reply)
    {
        ActivityInfo = ParseInfo(reply);
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        SetRunning(ActivityInfo is { } info && info.StartTime <= now && (info.EndTime <= 0 || now < info.EndTime));
        GameEntry.Event.Fire(this, TasksCountedEventArgs.Create());
    }

    /// <summary>
    /// Reads the activity's data; null if it is closed. If it begins later, it has data too, and is requested again at that time.
    /// </summary>
    protected abstract TInfo? ParseInfo(TReply reply);
}
