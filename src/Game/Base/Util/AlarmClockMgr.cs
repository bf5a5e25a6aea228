namespace Vantry.Game;

/// <summary>Runs actions once, at a given time of the server's clock.</summary>
public sealed class AlarmClockMgr : MonoSingLeton<AlarmClockMgr>
{
    private readonly Dictionary<int, (long Time, Action? OnAlarm)> m_AlarmClockDic = [];
    private int m_Id;

    public override void Init() => Scope.EachFrame(Ring);

    /// <param name="time">In seconds since 1970. If it is over, the action runs in the next frame.</param>
    /// <returns>The id of the alarm.</returns>
    public int AddAlarmClock(long time, Action? onAlarm)
    {
        m_AlarmClockDic.Add(++m_Id, (time, onAlarm));
        return m_Id;
    }

    public void RemoveAlarmClock(int id) => m_AlarmClockDic.Remove(id);

    private void Ring()
    {
        if (m_AlarmClockDic.Count == 0)
        {
            return;
        }

        long now = TimeUtility.GetClientEpochTimestamp();
        foreach (var (id, alarm) in m_AlarmClockDic.Where(entry => entry.Value.Time <= now).ToArray())
        {
            // An earlier action may have removed this alarm.
            if (m_AlarmClockDic.Remove(id) && alarm.OnAlarm != null)
            {
                Guard.Run(alarm.OnAlarm, nameof(AlarmClockMgr));
            }
        }
    }
}
