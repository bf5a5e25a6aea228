/*
 * Tests three things that wait for the clock: server timers, alarms and the watch over unanswered
 * requests. Pass moves the wall clock without waiting, and then frames or CheckUpdate let the
 * managers notice it. Whatever rings writes its name into m_Rung, so the list shows both what rang
 * and in which order.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>What waits for the server's clock.</summary>
public sealed class TimersTest : Engine.EngineTest
{
    private readonly SyncServerTimeMgr m_Clock;
    private readonly List<string> m_Rung = [];
    /// <summary>
    /// The sum of all skips, which Dispose takes back so that the clock isn't left shifted for
    /// other tests.
    /// </summary>
    private TimeSpan m_Away;

    public TimersTest() => m_Clock = Framework.Register(new SyncServerTimeMgr(Events));

    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();

    public override void Dispose()
    {
        WallClock.Skip(-m_Away);
        base.Dispose();
    }

    [Fact]
    public void Timers_ring_in_order_and_one_a_frame()
    {
        int now = Now;
        AddTimer("late", now + 30);
        AddTimer("second", now + 20);
        AddTimer("first", now + 10);
        // The same id with a later time. "first" still rings at 21 seconds, so the earlier time
        // holds.
        AddTimer("first", now + 40);
        AddTimer("also second", now + 20);
        AddTimer("never", now + 15);
        m_Clock.RemoveTimer("never");
        // An id is refused while its timer waits and is free again once that timer is removed.
        Assert.Equal((false, true), (m_Clock.CanAddTimer("late"), m_Clock.CanAddTimer("never")));
        Pass(5);
        RunFrames(3);
        Assert.Empty(m_Rung);
        // Now 21 seconds have passed and three timers are due, but a single frame lets only the
        // earliest ring.
        Pass(16);
        RunFrames(1);
        Assert.Equal(["first"], m_Rung);
        RunFrames(5);
        Assert.Equal(["first", "second", "also second"], m_Rung);
        Pass(10);
        RunFrames(5);
        Assert.Equal(["first", "second", "also second", "late"], m_Rung);
    }

    [Fact]
    public void Alarms_ring_once_and_all_that_are_due()
    {
        var alarms = new AlarmClockMgr();
        alarms.Init();
        int now = Now;
        int third = 0;
        alarms.AddAlarmClock(now - 5, () => m_Rung.Add("past"));
        alarms.AddAlarmClock(
            now + 10,
            () =>
            {
                m_Rung.Add("first");
                // Takes away an alarm that is due at the same moment. The variable is read when
                // this rings, and by then it holds the real id.
                alarms.RemoveAlarmClock(third);
            }
        );
        // An alarm that throws must not keep the later ones from ringing.
        alarms.AddAlarmClock(now + 10, () => throw new InvalidOperationException("broken"));
        third = alarms.AddAlarmClock(now + 10, () => m_Rung.Add("taken away"));
        alarms.AddAlarmClock(now + 11, () => m_Rung.Add("second"));
        RunFrames(1);
        Assert.Equal(["past"], m_Rung);
        Pass(12);
        RunFrames(1);
        Assert.Equal(["past", "first", "second"], m_Rung);
        RunFrames(3);
        Assert.Equal(3, m_Rung.Count);
    }

    [Fact]
    public void Requests_without_an_answer_are_given_up_after_ten_seconds()
    {
        var watch = new CheckProtosManager();
        foreach (int id in (int[])[1, 2, 3, 2])
        {
            watch.AddProtoCheckData(
                new ProtoCheckData(id, new MergeItem.C_ITEM_DIE_TIME(), Now, ProtoCheckType.CallBackType, () => m_Rung.Add($"{id}"))
            );
        }

        Assert.True(watch.RemoveCheckData(2));
        // Request 2 was added twice, yet one removal clears it, which leaves 1 and 3.
        Assert.False(watch.RemoveCheckData(2));
        Pass(8);
        watch.CheckUpdate();
        Assert.Equal(2, watch.ActiveProtoCount);
        Pass(3);
        watch.CheckUpdate();
        // After 11 seconds both are overdue, but each CheckUpdate gives up only one.
        Assert.Equal(["1"], m_Rung);
        watch.CheckUpdate();
        watch.CheckUpdate();
        Assert.Equal(["1", "3"], m_Rung);
        // Nor does anybody wait for the old time after the clock was set back.
        watch.AddProtoCheckData(
            new ProtoCheckData(4, new MergeItem.C_ITEM_DIE_TIME(), Now, ProtoCheckType.CallBackType, () => m_Rung.Add("4"))
        );
        // The clock goes back an hour. The check right after lets the watch notice it, so that 11
        // seconds from there are enough.
        Pass(-3600);
        watch.CheckUpdate();
        Pass(11);
        watch.CheckUpdate();
        Assert.Equal("4", m_Rung[^1]);
    }

    private void AddTimer(string id, int time) => m_Clock.AddTimer(new TimerData(id, time, () => m_Rung.Add(id)));

    private void Pass(int seconds)
    {
        WallClock.Skip(TimeSpan.FromSeconds(seconds));
        m_Away += TimeSpan.FromSeconds(seconds);
    }
}
