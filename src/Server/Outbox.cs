using System.Runtime.CompilerServices;

namespace Vantry.Server;

/// <summary>Messages that wait to be sent to a client, in their order. Connections may be slow, and some clients never read.</summary>
internal sealed class Outbox
{
    private const int c_MaxFrames = 1000;
    private const int c_MaxBytes = 1 << 20;
    private readonly LinkedList<Waiting> m_Waiting = [];
    private readonly Dictionary<object, LinkedListNode<Waiting>> m_Replaceable = [];
    private readonly SemaphoreSlim m_Changed = new(0);
    private bool m_IsComplete;

    /// <summary>Whether the client has left too much unread. Frames that newer ones replace can't become many.</summary>
    public bool IsFull
    {
        get
        {
            lock (m_Waiting)
            {
                // The first may have any size. It may be a whole island, for instance.
                return m_Waiting.Count - m_Replaceable.Count > c_MaxFrames || m_Waiting.Skip(1).Sum(static each => each.Size) > c_MaxBytes;
            }
        }
    }

    /// <param name="frame">Null if there is nothing to send after all.</param>
    /// <param name="about">The frame replaces an earlier one about the same that still waits.</param>
    public void Add(Task<byte[]?> frame, object? about = null)
    {
        lock (m_Waiting)
        {
            var added = m_Waiting.AddLast(new Waiting(frame, about));
            if (about != null)
            {
                if (m_Replaceable.Remove(about, out var earlier))
                {
                    m_Waiting.Remove(earlier);
                }

                m_Replaceable.Add(about, added);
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
            // This is also released for frames that were replaced, so there may be none left.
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
        lock (m_Waiting)
        {
            if (m_Waiting.First?.Value is not { } next)
            {
                return null;
            }

            m_Waiting.RemoveFirst();
            if (next.About != null)
            {
                m_Replaceable.Remove(next.About);
            }

            return next;
        }
    }

    private sealed record Waiting(Task<byte[]?> Frame, object? About)
    {
        public int Size => Frame is { IsCompletedSuccessfully: true, Result: { } frame } ? frame.Length : 0;
    }
}
