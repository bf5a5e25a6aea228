namespace Vantry.Game;

/// <summary>Calls once when the server's clock has come to a second.</summary>
public sealed class AlarmClockMgr : MonoSingLeton<AlarmClockMgr>
{
    private readonly Dictionary<int, (long Time, Action? OnAlarm)> m_AlarmClockDic = [];
    private int m_Id;

    public override void Init() => Scope.EachFrame(Ring);

    /// <param name="time">Seconds since 1970. What is past already rings in the next frame.</param>
    /// <returns>The alarm's id.</returns>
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
        foreach (var (id, alarm) in m_AlarmClockDic.Where(each => each.Value.Time <= now).ToArray())
        {
            // One that rang before it may have taken it away.
            if (m_AlarmClockDic.Remove(id) && alarm.OnAlarm != null)
            {
                Guard.Run(alarm.OnAlarm, nameof(AlarmClockMgr));
            }
        }
    }
}
