using Activity;

namespace Vantry.Game;

/// <summary>Holds all activities, which are found by their class or their function. <c>IsUnlock</c> tells whether one is open.</summary>
public sealed class ActivityMgr : MonoSingLeton<ActivityMgr>
{
    private const int c_MaxDrops = 5;
    private const int c_MinSecondsBetweenRequests = 60;
    private const float c_SecondsBetweenDrops = 0.1f;

    private static readonly List<Func<ActivityBase>> s_Factories = [];
    private static readonly Dictionary<ActivityDropType, (GameFunctionType Home, Func<string> Effect)> s_Drops = [];
    private readonly List<ActivityBase> m_All = [.. s_Factories.Select(static make => make())];

    internal static void Add(Func<ActivityBase> make) => s_Factories.Add(make);

    internal static void Add(ActivityDropType type, GameFunctionType home, Func<string> effect) => s_Drops.Add(type, (home, effect));

    /// <summary>The function to which a drop flies (none for the bag), and the effect that carries it.</summary>
    public static (GameFunctionType Home, string Effect) FlightOf(ActivityDropType type) =>
        s_Drops.TryGetValue(type, out var drop) ? (drop.Home, drop.Effect()) : default;

    /// <summary>The scope of the activities' requests. Their answers count even if the page has been closed.</summary>
    internal Scope RequestScope => Scope;

    public override void Init()
    {
        Scope.Handle<S_ACTIVITY_PROP_DROP>(static push => ApplyDrop(push.Resource, push.Coord, push.Count, (ActivityDropType)push.Type));
        Scope.Delay(1, Tick);
        // An answer may have been lost with the connection, so all data is requested again.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => RefreshOpen());
        Scope.Subscribe<GameTimerNewDayEventArgs>(_ => RefreshOpen());
        m_All.ForEach(static each => each.Init());
    }

    /// <summary>Calls back when each activity has answered or failed.</summary>
    public void Initialization(Action onComplete)
    {
        int waiting = m_All.Count + 1;
        void Done()
        {
            if (--waiting == 0)
            {
                onComplete();
            }
        }

        foreach (var each in m_All)
        {
            // An activity that fails counts as done, so that the login can go on.
            bool isDone = false;
            void DoneOnce()
            {
                if (!isDone)
                {
                    isDone = true;
                    Done();
                }
            }

            bool hasBegun = false;
            Guard.Run(
                () =>
                {
                    FunctionUnlockMgr.Instance.BeginWhenMet(each.ActivityType, each.Refresh, DoneOnce);
                    hasBegun = true;
                },
                $"{each.ActivityType}"
            );
            if (!hasBegun)
            {
                DoneOnce();
            }
        }

        Done();
    }

    public T Get<T>()
        where T : ActivityBase => m_All.OfType<T>().First();

    public ActivityBase? GetActivity(GameFunctionType type) => m_All.Find(each => each.ActivityType == type && each.IsUnlock);

    /// <summary>The open activities behind an entrance.</summary>
    public List<ActivityBase> GetActivities(GameFunctionType entrance) =>
        [
            .. m_All
                .Where(each => each.IsUnlock && each.EntranceId == entrance)
                .OrderBy(static each => each.DRActivity?.LabelID)
                .ThenBy(static each => each.ActivityType),
        ];

    /// <summary>Handles items that an activity has dropped on the island.</summary>
    internal static void ApplyDrop(CommonMap.RESOURCE gains, CommonMap.COORD? place, int count, ActivityDropType type)
    {
        AnalysisServerMgr.SyncAnalysisServerResourceData(gains, 0);
        if (place is { X: { } x, Y: { } y })
        {
            var start = GameUtility.GetTileV3PosByCoord(x, y, needPrecise: true);
            for (int i = 0; i < Math.Min(count, c_MaxDrops); i++)
            {
                GameEntry.Event.Fire(Instance, ActivityDropEventArgs.Create(start, type, i * c_SecondsBetweenDrops));
            }
        }
    }

    private void RefreshOpen() => m_All.FindAll(static each => each.IsUnlock).ForEach(static each => each.Refresh());

    // Opens and closes activities when their time has come.
    private void Tick()
    {
        Scope.Delay(1, Tick);
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        foreach (var each in m_All)
        {
            // An exception in one activity must not stop the others.
            Guard.Run((each, now), static it => Tick(it.each, it.now), nameof(ActivityMgr));
        }
    }

    private static void Tick(ActivityBase each, int now)
    {
        if (each.Info is not { } info)
        {
            return;
        }

        if (each.IsUnlock && each.NeedCheckActivityClose && info.EndTime > 0 && info.EndTime <= now)
        {
            each.Close();
            // The activity may run again later, so its data is requested.
            each.Refresh();
        }
        // Compares with past times too, since the program may have been suspended when the activity began. The last request lies in the
        // future if the clock was set back.
        else if (
            !each.IsUnlock
            && info.StartTime > 0
            && info.StartTime <= now
            && Math.Abs(now - each.LastAskedAt) >= c_MinSecondsBetweenRequests
        )
        {
            each.LastAskedAt = now;
            each.Refresh();
        }
        else if (each.IsUnlock)
        {
            each.Update(now);
        }
    }
}

internal sealed class ActivitiesFeature : Feature
{
    public ActivitiesFeature()
    {
        OnLogin(nameof(ActivityMgr), static done => ActivityMgr.Instance.Initialization(done));
        ConditionMgr.IsActivityOn = static type => ActivityMgr.Instance.GetActivity(type) != null;
        // A link passes the function whose page it opens.
        AddFormOpener(
            UIFormId.ActivityRegularContainerForm,
            static (data, open) =>
                open(
                    UIFormId.ActivityRegularContainerForm,
                    data is int function ? new ActivityBaseViewParam((GameFunctionType)function) : data
                )
        );
    }
}
