using System.Text.Json;

namespace Vantry.Game;

public sealed record TimerData(string timerId, int timeStamp, Action? timerAction);

/// <param name="data">The server's time.</param>
public sealed record ServerTimeInfo(int code, int data);

/// <summary>The server's time, and timers that use it.</summary>
public sealed class SyncServerTimeMgr(EventPool events) : FrameworkComponent
{
    // The server's day may begin this much later than the clock here says.
    private const int c_NewDayDelaySeconds = 2;
    private const int c_ClockToleranceSeconds = 10;

    private readonly List<TimerData> m_TimerTickingLists = [];
    private Action? m_RequestSyncTimeCompleteAction;
    private DateTime m_Today;

    public override FrameStep Step => FrameStep.Timers;

    /// <summary>How many seconds the server's clock is ahead of this device's.</summary>
    public static int RemoteLocalTimeDelta { get; private set; }

    public static DateTime Now => WallClock.ToLocal(UtcNow);
    public static DateTime UtcNow => WallClock.UtcNow.AddSeconds(RemoteLocalTimeDelta);

    public int RemoteLastUpdatedTime { get; private set; }
    public DateTime RemoteLastUpdatedLocalTime { get; private set; }

    public void RequestSyncTime(Action _action)
    {
        m_RequestSyncTimeCompleteAction = _action;
        Http.Post(
            "v1/user/getSystemTime",
            new()
            {
                ["gameId"] = $"{AccountCtrl.Instance.gameId}",
                ["type"] = $"{AccountCtrl.Instance.Type}",
                ["deviceId"] = AccountCtrl.DeviceId,
                ["userId"] = $"{AccountCtrl.Instance.UserId}",
            },
            OnReply,
            _ => Log.Error("LogOn Error")
        );
    }

    /// <summary>
    /// Corrects the time after a change of this device's clock. It may be a little late, but never early, or the client would ask for things before they
    /// begin. A server time between the request and its reply needs no correction, because either may take long, and the device may have slept meanwhile.
    /// </summary>
    /// <param name="askedAt">The time here when the request was sent.</param>
    public void Correct(int serverTime, long askedAt)
    {
        long now = TimeUtility.GetClientEpochTimestamp();
        if (serverTime > 0 && (serverTime < Math.Min(askedAt, now) || serverTime > Math.Max(askedAt, now) + c_ClockToleranceSeconds))
        {
            Apply(serverTime);
        }
    }

    public bool CanAddTimer(TimerData timerData) => CanAddTimer(timerData.timerId);

    public bool CanAddTimer(string key) => !m_TimerTickingLists.Exists(timer => timer.timerId == key);

    /// <summary>Adds a timer, unless there is one with this id.</summary>
    public void AddTimer(TimerData timerData)
    {
        if (CanAddTimer(timerData))
        {
            int next = m_TimerTickingLists.FindIndex(timer => timer.timeStamp > timerData.timeStamp);
            m_TimerTickingLists.Insert(next < 0 ? m_TimerTickingLists.Count : next, timerData);
        }
    }

    public void RemoveTimer(string timerId) => m_TimerTickingLists.RemoveAll(timer => timer.timerId == timerId);

    protected override void OnStart()
    {
        SetTicking();
        Scope.Program.Repeat(1, SetTicking);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (m_TimerTickingLists.Count > 0 && TimeUtility.GetClientEpochTimestamp() >= m_TimerTickingLists[0].timeStamp)
        {
            var timer = m_TimerTickingLists[0];
            m_TimerTickingLists.RemoveAt(0);
            timer.timerAction?.Invoke();
        }
    }

    private void OnReply(string text)
    {
        // Without a valid answer the time would be set to 1970.
        if (JsonSerializer.Deserialize<ServerTimeInfo>(text) is not { code: 200 } reply)
        {
            Log.Error("同步时间失败导致无法登录游戏");
            HeartbeatManager.Instance.ShowShutdownDialog(ShutdownType.Restart);
            return;
        }

        Apply(reply.data);
        var action = m_RequestSyncTimeCompleteAction;
        m_RequestSyncTimeCompleteAction = null;
        action?.Invoke();
    }

    private void Apply(int serverTime)
    {
        RemoteLastUpdatedLocalTime = WallClock.Now;
        RemoteLastUpdatedTime = serverTime;
        long localTime = TimeUtility.ToEpochSeconds(RemoteLastUpdatedLocalTime);
        RemoteLocalTimeDelta = (int)(serverTime - localTime - 1);
        Log.Info($"服务器时间戳: {serverTime}, 本地时间戳: {localTime}, 差值: {RemoteLocalTimeDelta}");
    }

    private void SetTicking()
    {
        var today = Now.AddSeconds(-c_NewDayDelaySeconds).Date;
        if (m_Today == default)
        {
            m_Today = today;
        }
        else if (m_Today != today)
        {
            m_Today = today;
            events.Fire(this, GameTimerNewDayEventArgs.Create());
        }

        events.Fire(this, GameTimerTickingEventArgs.Create());
    }
}
