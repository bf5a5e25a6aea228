namespace Vantry.Game;

/// <summary>When something began that goes on for a while, and when it ends; 0 is never.</summary>
public record ActivityInfoBase(int StartTime, int EndTime)
{
    /// <summary>Which of its looks it wears this time, from 1 on, if it has several.</summary>
    public int ReskinType { get; init; }
}

/// <summary>Something that goes on for a while. Derive from <see cref="ActivityBase{TInfo, TReply}"/>, and announce it with <c>Runs</c>.</summary>
public abstract class ActivityBase(GameFunctionType type)
{
    private const string c_New = "NewUnlock";
    private const int c_Again = 10;
    private long m_Midnight;

    public GameFunctionType ActivityType => type;
    public DRActivity? DRActivity => GameEntry.ConfigTable.Tables.DTActivity.GetOrDefault(type);

    /// <summary>The button that leads to it; several may share one.</summary>
    public virtual GameFunctionType EntranceId => GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(type)?.EntranceId ?? type;
    public bool IsUnlock { get; private set; }
    public RedDotNode? RedDot { get; private set; }
    public abstract ActivityInfoBase? Info { get; }

    /// <summary>It ends when its time is over. Others know themselves when.</summary>
    public virtual bool NeedCheckActivityClose => true;

    /// <summary>The ids of what goes on at once, each with marks of its own; 0 is all of it.</summary>
    protected virtual IEnumerable<int> Parts => [0];

    /// <summary>Another day brings something else, so that it is asked for again at midnight.</summary>
    protected virtual bool ChangesDaily => false;

    /// <summary>When the server was last asked whether it has begun.</summary>
    internal int AskedAt { get; set; }

    /// <summary>Something about it is different now. Its page hears of it by itself.</summary>
    public event Action? Changed;

    /// <summary>For requests, timers and subscriptions: ends with the login.</summary>
    protected static Scope Scope => ActivityMgr.Instance.Asking;

    /// <summary>Asks the server how it stands. Also later on, when its time has come or something has changed.</summary>
    public abstract void Refresh(Action? then = null);

    /// <summary>The player has seen that it is there.</summary>
    public void HideNewUnlockRedDot()
    {
        foreach (int part in RedDot == null ? [] : Parts.ToArray())
        {
            if (MarkOf(part).GetChild(c_New) is { Value: > 0 } mark)
            {
                SettingManager.SetActivityStartTime(type, GetActivityInfoStartTime(part) is > 0 and var start ? start : (int)TimeUtility.GetClientEpochTimestamp(), NameOf(part));
                mark.ChangeValue(0);
            }
        }
    }

    /// <summary>Its booths on the fair: one, unless several things go on at once.</summary>
    public virtual IEnumerable<ActivityContainerFormItemModel> GetActivityContainerFormItemModel()
    {
        string skin = DRActivity is { IsReskin: true } ? $"_{Math.Max(1, Info?.ReskinType ?? 0)}" : "";
        yield return new ActivityContainerFormItemModel(type, 0, Texts.Get(DRActivity?.LabelName + skin), DRActivity?.IconPath + skin, [RedDot!.RelativePath]);
    }

    /// <summary>A tap on such a booth does something else than open its page.</summary>
    public virtual bool NeedActivityContainerFormItemClickAction(int childActivityId) => false;

    public virtual void ActivityContainerFormItemClickAction(int childActivityId)
    {
    }

    public virtual int GetActivityInfoStartTime(int childActivityId) => Info?.StartTime ?? 0;
    public virtual int GetActivityInfoEndTime(int childActivityId) => Info?.EndTime ?? 0;

    /// <summary>At the login, before it is asked for: subscriptions, and what the server tells unasked.</summary>
    protected internal virtual void Init()
    {
    }

    internal void Tick(int now)
    {
        if (ChangesDaily && now >= m_Midnight)
        {
            // Until it answers.
            m_Midnight = now + c_Again;
            Refresh();
        }
        Update(now);
    }

    /// <summary>Every second, while it goes on.</summary>
    protected internal virtual void Update(int now)
    {
    }

    /// <summary>The player can go there from now on: after the login, or when it has begun.</summary>
    protected virtual void OnBegun()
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
        if (GameEntry.ConfigTable.Tables.DTEntranceList.DataList.Find(row => row.ID == EntranceId) is { } entrance && GameEntry.UI.GetUIForm(entrance.UIFormId) is { } form)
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

    /// <summary>Lights and shows anew what has changed.</summary>
    protected void OnChanged()
    {
        RefreshIfOpen();
        Changed?.Invoke();
    }

    /// <summary>The same for what an event of its own tells of.</summary>
    protected void OnChanged(GameEventArgs told)
    {
        RefreshIfOpen();
        GameEntry.Event.Fire(this, told);
    }

    protected void Take(bool isOn)
    {
        m_Midnight = TimeUtility.GetNextDayZeroTimeStamp();
        if (!isOn)
        {
            if (IsUnlock)
            {
                Close();
            }
            return;
        }
        RedDot ??= GameEntry.RedDot.GetOrAddNode(EntranceId == type ? $"{type}" : $"{EntranceId}.{type}");
        foreach (int part in Parts)
        {
            int seen = SettingManager.GetActivityStartTime(type, NameOf(part)), start = GetActivityInfoStartTime(part);
            MarkOf(part).GetOrAddChild(c_New).AsNews().ChangeValue((start < 1 ? seen < 1 : seen != start) ? 1 : 0);
        }
        // Marks look at what goes on.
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

    /// <summary>The mark of something that goes on beside others.</summary>
    protected RedDotNode MarkOf(int part) => part == 0 ? RedDot! : RedDot!.GetOrAddChild(NameOf(part));

    private static string NameOf(int part) => part == 0 ? "" : $"{part}";

    private void RefreshIfOpen()
    {
        if (IsUnlock)
        {
            RefreshRedDot();
        }
    }
}

/// <param name="ask">The question for how it stands.</param>
/// <typeparam name="TInfo">What is known of it while it goes on.</typeparam>
public abstract class ActivityBase<TInfo, TReply>(GameFunctionType type, Func<Google.Protobuf.IMessage> ask) : ActivityBase(type)
    where TInfo : ActivityInfoBase where TReply : Google.Protobuf.IMessage<TReply>, new()
{
    public TInfo? ActivityInfo { get; protected set; }
    public sealed override ActivityInfoBase? Info => ActivityInfo;

    public sealed override void Refresh(Action? then = null) => Scope.Ask(ask(), (TReply reply) =>
    {
        Guard.Run(() => OnInitializationProto(reply), $"{ActivityType}");
        then?.Invoke();
    }, then);

    /// <summary>The server says how it stands.</summary>
    public void OnInitializationProto(TReply reply)
    {
        ActivityInfo = Read(reply);
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        Take(ActivityInfo is { } info && info.StartTime <= now && (info.EndTime <= 0 || now < info.EndTime));
    }

    /// <summary>None when it is closed. One that begins later is asked again then.</summary>
    protected abstract TInfo? Read(TReply reply);
}
