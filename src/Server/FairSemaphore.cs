namespace Vantry.Server;

/// <summary>
/// Limits how many callers are inside at once. Of those who wait, the one who has come least often since it was last empty is next, so that nobody waits
/// behind others who come again and again.
/// </summary>
internal sealed class FairSemaphore(int places)
{
    private readonly PriorityQueue<TaskCompletionSource, (int Times, long Number)> m_Waiting = new();
    private readonly Dictionary<int, int> m_VisitCounts = [];
    private int m_Inside;
    private long m_ArrivalCount;

    public Task WaitAsync(int id)
    {
        var turn = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (m_Waiting)
        {
            m_Waiting.Enqueue(turn, (m_VisitCounts[id] = m_VisitCounts.GetValueOrDefault(id) + 1, m_ArrivalCount++));
            AdmitNext();
        }

        return turn.Task;
    }

    public void Release()
    {
        lock (m_Waiting)
        {
            m_Inside--;
            AdmitNext();
            if (m_Inside == 0)
            {
                m_VisitCounts.Clear();
            }
        }
    }

    private void AdmitNext()
    {
        if (m_Inside < places && m_Waiting.TryDequeue(out var next, out _))
        {
            m_Inside++;
            next.SetResult();
        }
    }
}
