using System.Runtime.CompilerServices;

namespace Vantry.Server;

/// <summary>What waits to be sent to a client, in its order. A slow line takes its time, and some clients never read.</summary>
internal sealed class Outbox
{
    private const int c_MaxFrames = 1000;
    private const int c_MaxBytes = 1 << 20;
    private readonly LinkedList<Waiting> m_All = [];
    private readonly Dictionary<object, LinkedListNode<Waiting>> m_Renewed = [];
    private readonly SemaphoreSlim m_Changed = new(0);
    private bool m_IsComplete;

    /// <summary>Whether the client has left too much unread. Frames that newer ones replace can't become many.</summary>
    public bool IsFull
    {
        get
        {
            lock (m_All)
            {
                // The first may be as large as it likes: a whole island, for instance.
                return m_All.Count - m_Renewed.Count > c_MaxFrames || m_All.Skip(1).Sum(static each => each.Size) > c_MaxBytes;
            }
        }
    }

    /// <param name="frame">Null if there is nothing to send after all.</param>
    /// <param name="about">The frame replaces an earlier one about the same that still waits.</param>
    public void Add(Task<byte[]?> frame, object? about = null)
    {
        lock (m_All)
        {
            var added = m_All.AddLast(new Waiting(frame, about));
            if (about != null)
            {
                if (m_Renewed.Remove(about, out var earlier))
                {
                    m_All.Remove(earlier);
                }

                m_Renewed.Add(about, added);
            }
        }

        m_Changed.Release();
    }

    /// <summary>Nothing more will be added.</summary>
    public void Complete()
    {
        m_IsComplete = true;
        m_Changed.Release();
    }

    public async IAsyncEnumerable<byte[]> ReadAllAsync([EnumeratorCancellation] CancellationToken end)
    {
        while (true)
        {
            // Frames that were replaced have announced themselves, too.
            await m_Changed.WaitAsync(end);
            if (Next() is { } next)
            {
                if (await next.Frame is { } frame)
                {
                    yield return frame;
                }
            }
            else if (m_IsComplete)
            {
                yield break;
            }
        }
    }

    private Waiting? Next()
    {
        lock (m_All)
        {
            if (m_All.First?.Value is not { } next)
            {
                return null;
            }

            m_All.RemoveFirst();
            if (next.About != null)
            {
                m_Renewed.Remove(next.About);
            }

            return next;
        }
    }

    private sealed record Waiting(Task<byte[]?> Frame, object? About)
    {
        public int Size => Frame is { IsCompletedSuccessfully: true, Result: { } frame } ? frame.Length : 0;
    }
}
