using Google.Protobuf;

namespace Vantry.Game;

/// <summary>Passes each message on to the handlers of its id, in the order in which they were registered.</summary>
public sealed class SocketDispatcher
{
    public delegate void OnActionHandler(byte[] data);

    private static SocketDispatcher? s_Instance;

    private readonly Dictionary<int, OnActionHandler[]> m_Handlers = [];

    public static SocketDispatcher Instance => s_Instance ??= new SocketDispatcher();

    public static void Release() => s_Instance = null;

    public void AddEventListener(int protoCode, OnActionHandler handler) =>
        m_Handlers[protoCode] = [.. m_Handlers.GetValueOrDefault(protoCode, []), handler];

    public void RemoveEventListener(int protoCode, OnActionHandler handler)
    {
        if (!m_Handlers.TryGetValue(protoCode, out var handlers))
        {
            return;
        }

        int index = Array.IndexOf(handlers, handler);
        if (index >= 0)
        {
            m_Handlers[protoCode] = [.. handlers[..index], .. handlers[(index + 1)..]];
        }
    }

    public bool HasEventListener(int protoCode, OnActionHandler handler) =>
        m_Handlers.TryGetValue(protoCode, out var handlers) && handlers.Contains(handler);

    public void Dispatch(int protoCode) => Dispatch(protoCode, []);

    public void Dispatch(int protoCode, byte[] data)
    {
        // Handlers can be added and removed during this loop, because each change creates a new list.
        foreach (var handler in m_Handlers.GetValueOrDefault(protoCode, []))
        {
            Guard.Run((handler, data), static call => call.handler(call.data), handler.Method.Name);
        }
    }
}

public static class SocketDispatcherExtension
{
    /// <summary>Handles all messages of a type until the scope ends.</summary>
    public static void Handle<T>(this Scope scope, Action<T> handler)
        where T : IMessage<T>, new() => scope.Handle(MessageTypes.IdOf<T>(), handler);

    /// <summary>Handles messages of a type that come with another id than usual.</summary>
    public static void Handle<T>(this Scope scope, int protoCode, Action<T> handler)
        where T : IMessage<T>, new()
    {
        void OnMessage(byte[] data) => handler(ProtoTools.DeSerialize<T>(data));
        SocketDispatcher.Instance.AddEventListener(protoCode, OnMessage);
        scope.OnEnd(() => SocketDispatcher.Instance.RemoveEventListener(protoCode, OnMessage));
    }

    /// <summary>Handles an event until the scope ends.</summary>
    public static void Subscribe<T>(this Scope scope, Action<T> handler)
        where T : GameEvent<T>, new() => scope.Subscribe(GameEvent<T>.EventId, (_, args) => handler((T)args));

    /// <summary>Calls <paramref name="show"/> after each event of a type, but waits while a finger is down, because it may be on what changes.</summary>
    /// <param name="concerns">Whether an event matters; null if all do.</param>
    public static void Follow<T>(this Scope scope, Action show, Func<T, bool>? concerns = null)
        where T : GameEvent<T>, new()
    {
        var onChanged = scope.OnceReleased(show);
        scope.Subscribe<T>(e =>
        {
            if (concerns?.Invoke(e) != false)
            {
                onChanged();
            }
        });
    }

    /// <summary>Does the same for a C# event: <c>Follow(handler => Board.Changed += handler, handler => Board.Changed -= handler, Show)</c>.</summary>
    public static void Follow(this Scope scope, Action<Action> subscribe, Action<Action> unsubscribe, Action show)
    {
        var onChanged = scope.OnceReleased(show);
        subscribe(onChanged);
        scope.OnEnd(() => unsubscribe(onChanged));
    }

    public static void Subscribe(this Scope scope, int eventId, GameEventHandler handler)
    {
        GameEntry.Event.Subscribe(eventId, handler);
        scope.OnEnd(() =>
        {
            // At the end of the program the handlers have already been removed.
            if (GameEntry.Event.Check(eventId, handler))
            {
                GameEntry.Event.Unsubscribe(eventId, handler);
            }
        });
    }

    private static Action OnceReleased(this Scope scope, Action show)
    {
        Owned? waiting = null;
        return () =>
        {
            if (waiting is not { IsAlive: true })
            {
                waiting = scope.EachFrame(() =>
                {
                    if (!Input.IsDown && !Input.WasReleasedThisFrame)
                    {
                        waiting!.End();
                        show();
                    }
                });
            }
        };
    }
}
