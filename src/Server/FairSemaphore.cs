namespace Vantry.Server;

/// <summary>Lets a few in at once. Next is whoever has come least often since nobody was there, so nobody waits for a crowd that comes again and again.</summary>
internal sealed class FairSemaphore(int places)
{
    private readonly PriorityQueue<TaskCompletionSource, (int Times, long Number)> m_Waiting = new();
    private readonly Dictionary<int, int> m_Times = [];
    private int m_Inside;
    private long m_Count;

    public Task WaitAsync(int id)
    {
        var turn = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (m_Waiting)
        {
            m_Waiting.Enqueue(turn, (m_Times[id] = m_Times.GetValueOrDefault(id) + 1, m_Count++));
            LetIn();
        }

        return turn.Task;
    }

    public void Release()
    {
        lock (m_Waiting)
        {
            m_Inside--;
            LetIn();
            if (m_Inside == 0)
            {
                m_Times.Clear();
            }
        }
    }

    private void LetIn()
    {
        if (m_Inside < places && m_Waiting.TryDequeue(out var next, out _))
        {
            m_Inside++;
            next.SetResult();
        }
    }
}
