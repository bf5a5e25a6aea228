namespace Vantry.Engine;

public delegate void GameEventHandler(object? sender, GameEventArgs args);

/// <summary>
/// Carries events from senders to subscribers. <see cref="Fire"/> only queues an event, because some senders complete their state
/// after the call, and handlers must not run before that.
/// </summary>
public sealed class EventPool : FrameworkComponent
{
    private readonly Dictionary<int, Handlers> m_Handlers = [];
    private readonly Queue<(object? Sender, GameEventArgs Args)> m_Queue = [];
    private readonly Lock m_Lock = new();

    public override FrameStep Step => FrameStep.Events;

    public void Subscribe(int id, GameEventHandler handler)
    {
        if (!m_Handlers.TryGetValue(id, out var handlers))
        {
            handlers = new Handlers();
            m_Handlers.Add(id, handlers);
        }

        if (handlers.List.Contains(handler))
        {
            throw new InvalidOperationException($"{Describe(handler)} is already subscribed to event {id}.");
        }

        handlers.List = [.. handlers.List, handler];
    }

    public void Unsubscribe(int id, GameEventHandler handler)
    {
        if (!Check(id, handler))
        {
            throw new InvalidOperationException($"{Describe(handler)} is not subscribed to event {id}.");
        }

        var handlers = m_Handlers[id];
        handlers.List = Array.FindAll(handlers.List, other => other != handler);
    }

    public bool Check(int id, GameEventHandler handler) => m_Handlers.TryGetValue(id, out var handlers) && handlers.List.Contains(handler);

    /// <summary>Delivers the event at the next update, after those that already wait.</summary>
    public void Fire(object? sender, GameEventArgs args)
    {
        lock (m_Lock)
        {
            m_Queue.Enqueue((sender, args));
        }
    }

    /// <summary>Delivers the event before it returns.</summary>
    public void FireNow(object? sender, GameEventArgs args)
    {
        if (m_Handlers.TryGetValue(args.Id, out var handlers))
        {
            // Handler lists are replaced and never changed, so a handler may unsubscribe any other while this loop runs.
            foreach (var handler in handlers.List)
            {
                if (!Array.Exists(handlers.List, current => ReferenceEquals(current, handler)))
                {
                    continue;
                }

                try
                {
                    handler(sender, args);
                }
                catch (Exception error)
                {
                    Log.Error(error, Describe(handler));
                }
            }
        }

        ReferencePool.Release(args);
    }

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        // Events that handlers fire are delivered in the same update, after those that already waited.
        while (true)
        {
            (object? Sender, GameEventArgs Args) next;
            lock (m_Lock)
            {
                if (!m_Queue.TryDequeue(out next))
                {
                    return;
                }
            }

            FireNow(next.Sender, next.Args);
        }
    }

    protected internal override void OnShutdown()
    {
        m_Handlers.Clear();
        lock (m_Lock)
        {
            m_Queue.Clear();
        }
    }

    private static string Describe(GameEventHandler handler) => $"{handler.Method.DeclaringType?.Name}.{handler.Method.Name}";

    private sealed class Handlers
    {
        public GameEventHandler[] List = [];
    }
}
