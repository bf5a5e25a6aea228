using Google.Protobuf;

namespace Vantry.Game;

/// <summary>Sends requests about items one at a time: the next one follows when an answer has arrived, or after five seconds.</summary>
public sealed class ProtocolQueueManager : MonoSingLeton<ProtocolQueueManager>
{
    private const float _defaultTimeout = 5;

    private readonly Queue<QueueItem> _queue = [];
    private readonly HashSet<int> _serialProtocols = [];
    private WebSocketComponent? _webSocket;
    private QueueItem? _currentRequest;
    private Owned? _timeout;

    public void Initialize(WebSocketComponent webSocket, params ReadOnlySpan<int> serialProtocols)
    {
        _webSocket = webSocket;
        _serialProtocols.Clear();
        foreach (int id in serialProtocols)
        {
            _serialProtocols.Add(id);
        }
    }

    public bool IsSerialProtocol(int protoId) => _serialProtocols.Contains(protoId);

    public void EnqueueSend(int protoId, IMessage message, ProtoCheckType checkType, Action? checkCallback)
    {
        Log.Info($"add queue item protoid = {MessageTypes.Describe(protoId)}");
        _queue.Enqueue(new QueueItem(protoId, message, checkType, checkCallback));
        TryProcessQueue();
    }

    /// <summary>Called for the answer to any request of the queue.</summary>
    public void OnResponseReceived(int protoId)
    {
        if (_currentRequest != null)
        {
            Log.Info($"Response protoid = {MessageTypes.Describe(protoId)}");
            SendNext();
        }
    }

    public void TryProcessQueue()
    {
        if (_currentRequest != null || !_queue.TryDequeue(out var item))
        {
            return;
        }

        _currentRequest = item;
        Log.Info($"Send protoid = {MessageTypes.Describe(item.ProtoId)}");
        _webSocket!.DirectSend(item.ProtoId, item.Message, item.CheckType, item.CheckCallback);
        _timeout = Scope.Delay(
            _defaultTimeout,
            () =>
            {
                Log.Warning($"协议 {MessageTypes.Describe(item.ProtoId)} 发送超时，继续下一个");
                SendNext();
            }
        );
    }

    /// <summary>Empties the queue, because the connection is broken. Senders of waiting requests undo what they have shown.</summary>
    public void ClearQueue()
    {
        _timeout?.End();
        _currentRequest = null;
        while (_queue.TryDequeue(out var item))
        {
            if (item is { CheckType: ProtoCheckType.CallBackType, CheckCallback: { } undo })
            {
                Guard.Run(undo, nameof(ClearQueue));
            }
        }
    }

    private void SendNext()
    {
        _timeout?.End();
        _currentRequest = null;
        TryProcessQueue();
    }

    private sealed record QueueItem(int ProtoId, IMessage Message, ProtoCheckType CheckType, Action? CheckCallback);
}
