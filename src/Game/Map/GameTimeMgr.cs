/*
 * Works out the island's hour from one answer of the server and the client's clock. Initialization
 * requests that answer, at once or when the function is unlocked; from then on every timer tick
 * calls Refresh, which computes the hour afresh from the stored start and fires an event when it
 * changes. Nothing is added up between ticks, so missed ticks do no harm.
 */
using User;

namespace Vantry.Game;

/// <summary>The island's own clock: the server tells the hour once, and from there it runs faster than ours.</summary>
public sealed class GameTimeMgr : MonoSingLeton<GameTimeMgr>
{
    /// <summary>
    /// A pair from the same answer: the island's hour, and the server's time at which it was that
    /// hour.
    /// </summary>
    private int m_StarGameTime, m_StarUpdateTime;

    /// <summary>The hour, from 0 to 23.</summary>
    public int CurrentTime { get; private set; }

    /// <summary>
    /// Both ends belong to the day. A setting without exactly two numbers makes it night all the
    /// time.
    /// </summary>
    public bool IsDay => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DayTime is [var from, var to] && CurrentTime >= from && CurrentTime <= to;

    /// <summary>
    /// Real seconds in one island hour: a ratio of 6 gives 600.
    /// </summary>
    private static int HourLength => 3600 / Math.Max(1, GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.TimeRatio);

    public void Initialization(Action onComplete)
    {
        if (!FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.GameTime))
        {
            // The caller goes on without a clock, so a locked function doesn't hold it up; the
            // later request has nobody left to tell.
            onComplete();
            FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.GameTime, () => Request(static () => { }));
            return;
        }
        Request(onComplete);
    }

    private void Request(Action onComplete)
    {
        var waiting = new Scope(nameof(GameTimeMgr));
        waiting.Handle<S_INIT_GAME_TIME>(ProtoDef.INIT_GAME_TIME, reply =>
        {
            // Ends the handler first, so that one request is answered once.
            waiting.End();
            (m_StarGameTime, m_StarUpdateTime) = (reply.GameTime, reply.SystemTime);
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.GameTime);
            Scope.Subscribe<GameTimerTickingEventArgs>(_ => Refresh(false));
            // Forced, because CurrentTime starts at 0 and a true hour of 0 would otherwise go
            // unannounced.
            Refresh(true);
            onComplete();
        });
        GameEntry.WebSocket.SendAsync(ProtoDef.INIT_GAME_TIME, new C_INIT_GAME_TIME { Token = UserDataManager.Instance.GetToken() });
    }

    private void Refresh(bool isForced)
    {
        int elapsed = (int)((TimeUtility.GetClientEpochTimestamp() - m_StarUpdateTime) / HourLength);
        // The second remainder keeps the hour in range if the client's clock is behind: 1 - 3
        // gives -2, then 22. Forwards, 22 + 5 gives 3.
        int hour = ((m_StarGameTime + elapsed) % 24 + 24) % 24;
        if (hour == CurrentTime && !isForced)
        {
            return;
        }
        CurrentTime = hour;
        GameEntry.Event.Fire(this, GameTimeUpdateEventArgs.Create(hour));
    }
}
