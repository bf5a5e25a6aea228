using User;

namespace Vantry.Game;

/// <summary>
/// The island's clock. The server sends the hour once, and from then on the clock runs faster than real time. On a friend's map it only
/// counts on.
/// </summary>
public sealed class GameTimeMgr : MonoSingLeton<GameTimeMgr>
{
    // If the clock goes back by no more than this, it was only corrected, and not set back.
    private const int c_ClockToleranceSeconds = 60;

    private bool m_IsPause = true;

    // Whether the clock was set back, and the features still have to ask the server again.
    private bool m_IsSetBack;
    private int m_StarGameTime;
    private int m_StarUpdateTime;
    private int m_LastTimestamp;

    /// <summary>The hour, from 0 to 23.</summary>
    public int CurrentTime { get; set; }

    /// <summary>When the weather changes next; on a friend's map, when the next hour begins.</summary>
    public int NextUpdateWeatherTime { get; private set; }

    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();
    private static List<int> DayTime => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DayTime;

    // The real seconds of an hour; 0 stops the clock.
    private static int HourLength
    {
        get
        {
            int ratio = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.TimeRatio;
            return ratio > 0 ? 3600 / ratio : 0;
        }
    }

    public bool IsDay => CurrentTime >= DayTime[0] && CurrentTime <= DayTime[1];

    /// <summary>For how many seconds a weather would stay that is called now. It begins with the next hour.</summary>
    public int SecondsOfCall => WeatherRules.HoursOfCall(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data, CurrentTime + 1) * HourLength;

    public override void Init() => Scope.EachFrame(Update);

    /// <summary>Asks for the hour if the player has unlocked the clock. The login waits for it.</summary>
    public void Initialization(Action onComplete) =>
        FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.GameTime, RequestSync, onComplete);

    public void ForcedSyncNextUpdateTime(int nextUpdateTime) => NextUpdateWeatherTime = nextUpdateTime;

    /// <summary>Whether it will be night in the next hour.</summary>
    public bool NextTimeIsNight() => CurrentTime < DayTime[0] - 1 || CurrentTime >= DayTime[1];

    private void RequestSync(Action onComplete) =>
        Scope.Ask(
            new C_INIT_GAME_TIME(),
            (S_INIT_GAME_TIME reply) =>
            {
                CurrentTime = reply.GameTime;
                m_StarGameTime = reply.GameTime;
                m_StarUpdateTime = reply.SystemTime;
                NextUpdateWeatherTime = reply.SystemTime + HourLength;
                onComplete();
                m_IsPause = false;
                FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.GameTime);
                OnHourChanged(CurrentTime);
            },
            check: ProtoCheckType.Retry
        );

    private void Update()
    {
        int now = Now;
        int last = m_LastTimestamp;
        m_LastTimestamp = now;
        if (now < last - c_ClockToleranceSeconds)
        {
            OnSetBack();
        }

        // Not during a visit or between two maps, because the player's own houses aren't updated then.
        if (m_IsSetBack && MapMgr.Instance is { IsInStageMap: true } or { isFriendMap: false, MapDataLoadComplete: true })
        {
            m_IsSetBack = false;

            // All features ask the server again, as after a lost connection.
            GameEntry.Event.Fire(this, WebSocketConnectSuccessEventArgs.Create());
        }

        if (MapMgr.Instance.isFriendMap)
        {
            if (NextUpdateWeatherTime > 0 && now >= NextUpdateWeatherTime)
            {
                NextUpdateWeatherTime += HourLength;
                OnHourChanged((CurrentTime + 1) % WeatherRules.GameHours);
            }

            return;
        }

        if (m_IsPause || now == last)
        {
            return;
        }

        int elapsed = HourLength == 0 ? 0 : (now - m_StarUpdateTime) / HourLength;

        // If the player's clock was set back, the number of hours is negative.
        int hour = ((m_StarGameTime + elapsed) % WeatherRules.GameHours + WeatherRules.GameHours) % WeatherRules.GameHours;
        if (hour != CurrentTime)
        {
            OnHourChanged(hour);
        }
    }

    // Otherwise everything would wait until the old time comes again, while the server already uses the new one.
    private void OnSetBack()
    {
        m_IsSetBack = true;
        if (!m_IsPause)
        {
            // The new weather brings other things that drift by.
            FlotageMgr.Instance.RemoveAllFlotage();
            RequestSync(WeatherMgr.Instance.NotifyServerGetWeather);
        }
    }

    private void OnHourChanged(int hour)
    {
        CurrentTime = hour;
        GameEntry.Event.Fire(this, GameTimeUpdateEventArgs.Create(hour));
    }
}
