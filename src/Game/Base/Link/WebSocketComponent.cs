using Google.Protobuf;

namespace Vantry.Game;

/// <summary>
/// The connection to the game server. Each message starts with its id in four bytes, big-endian, followed by the protobuf data. A request
/// and its reply have the same id.
/// </summary>
public sealed class WebSocketComponent : FrameworkComponent
{
    public const int Heartbeat = ProtoDef.USER_HEARTBEAT;

    private static readonly int[] s_SerialProtocols =
    [
        ProtoDef.HOME_ITEM_MOVE,
        ProtoDef.STAGE_ITEM_WAIT_FOR_PLACE,
        ProtoDef.MAP_OPEN_BUBBLE,
        ProtoDef.MAP_MERGE_ITEM,
        ProtoDef.ITEM_NEARBY_CREATE,
        ProtoDef.ITEM_DIE_TIME,
    ];

    private WebSocketClient? m_Socket;

    public override FrameStep Step => FrameStep.Arrivals;

    /// <summary>Raised with the id of each request that is sent.</summary>
    public event Action<int>? Sent;

    /// <summary>The server's address, which ends with "ws/".</summary>
    public string m_address { get; set; } = "";

    /// <summary>Raised when the server has refused a request, which is <see cref="Request.NextReplyId"/>.</summary>
    public event Action? Refused;

    public bool IsConnected { get; private set; }
    public bool IsConnecting => m_Socket is { IsConnecting: true };
    public bool WebSocketIsConnected => IsConnected;

    /// <summary>Why the present attempt to connect has failed; "" if it hasn't.</summary>
    internal string ConnectError { get; private set; } = "";

    public void ChangeConnected(bool isConnected) => IsConnected = isConnected;

    public void OnConnected()
    {
        // An earlier attempt may still be running, and must not have any effect.
        m_Socket?.Dispose();
        var socket = new WebSocketClient();
        m_Socket = socket;
        ConnectError = "";
        socket.Opened += Socket_OnOpen;
        socket.Received += Socket_OnMessage;
        socket.TextReceived += text => Log.Info($"Receive: {text}");
        socket.Failed += message =>
        {
            Log.Error($"Error: {message}");
            ConnectError = message;
        };
        socket.Closed += Socket_OnClose;
        Log.Info("Connecting...");
        Log.Info($"---address---->>> {m_address}");
        socket.Connect($"{m_address}/ws/?token={Uri.EscapeDataString(AccountCtrl.Instance.Token)}");
    }

    public void OnClose()
    {
        Log.Info("Closing...");
        m_Socket?.Close();
    }

    /// <summary>Ends a silent connection at once. A closing handshake would get no answer, and messages that are sent meanwhile would be lost.</summary>
    public void Abort()
    {
        m_Socket?.Dispose();
        Socket_OnClose(WebSocketClient.Abnormal, "The server is silent.");
    }

    /// <summary>Sends a request. The check type says what happens if no message with its id arrives within ten seconds.</summary>
    public void SendAsync(IMessage message, ProtoCheckType m_Prototype = ProtoCheckType.None, Action? CheckCallBack = null)
    {
        int id = MessageTypes.IdOf(message.GetType());
        Request.FillToken(message);
        if (ProtocolQueueManager.Instance.IsSerialProtocol(id))
        {
            ProtocolQueueManager.Instance.EnqueueSend(id, message, m_Prototype, CheckCallBack);
        }
        else
        {
            DirectSend(id, message, m_Prototype, CheckCallBack);
        }
    }

    public void DirectSend(int id, IMessage message, ProtoCheckType m_Prototype, Action? CheckCallBack)
    {
        byte[] frame = new byte[4 + message.CalculateSize()];
        ProtoTools.IntToBytes(id).CopyTo(frame, 0);
        message.WriteTo(frame.AsSpan(4));
        m_Socket?.Send(frame);
        Request.OnSent(id, message);
        Sent?.Invoke(id);
        if (id != Heartbeat)
        {
            long now = TimeUtility.GetClientEpochTimestamp();
            CheckProtosManager.Instance.AddProtoCheckData(new ProtoCheckData(id, message, now, m_Prototype, CheckCallBack));
        }
    }

    protected override void OnStart()
    {
        ProtocolQueueManager.Instance.Initialize(this, s_SerialProtocols);
        HeartbeatManager.Instance.OnHeartInit();
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (IsConnected)
        {
            HeartbeatManager.Instance.HeartbeatUpdate(elapseSeconds);
        }
        else
        {
            HeartbeatManager.Instance.ToConnectedUpdate(elapseSeconds);
        }

        CheckProtosManager.Instance.CheckUpdate();
    }

    protected override void OnShutdown()
    {
        m_Socket?.Dispose();
        IsConnected = false;
        Request.OnClosed();
        ProtocolQueueManager.Release();
        HeartbeatManager.Release();
        CheckProtosManager.Release();
    }

    private void Socket_OnOpen()
    {
        Log.Info($"Connected: {m_address}");
        GameEntry.Event.Fire(this, WebSocketConnectSuccessEventArgs.Create());
        IsConnected = true;
        // Requests that were sent without a connection get no answer, so they are sent now, or fail and can be repeated.
        Request.OnClosed(CheckProtosManager.Instance.TakeRepeated());
        HeartbeatManager.Instance.OnHeartbeatResponse();
    }

    private void Socket_OnMessage(byte[] frame)
    {
        if (frame.Length < 4)
        {
            Log.Warning($"A message of {frame.Length} bytes has no id.");
            return;
        }

        int id = ProtoTools.bytesToInt(frame, 0);
        byte[] body = frame[4..];
        HeartbeatManager.Instance.OnHeartbeatResponse();
        if (id != Heartbeat)
        {
            CheckProtosManager.Instance.RemoveCheckData(id);
        }

        // The next request of the queue is sent now.
        if (ProtocolQueueManager.Instance.IsSerialProtocol(id))
        {
            ProtocolQueueManager.Instance.OnResponseReceived(id);
        }

        if (id == ProtoDef.MESSAGE_ERROR_CODE)
        {
            var error = ProtoTools.DeSerialize<Base.S_ERROR>(body);
            if (!Request.IsNextRepetition)
            {
                GameEntry.SystemPrompt.ShowSystemPrompt(error.Code, true, error.Msg);
            }

            Refused?.Invoke();
            Request.OnRefused();
            return;
        }

        SocketDispatcher.Instance.Dispatch(id, body);
        Request.OnReply(id, body);
    }

    private void Socket_OnClose(int statusCode, string reason)
    {
        Log.Info($"Closed: StatusCode: {statusCode}, Reason: {reason}");
        IsConnected = false;
        Log.Info($"Socket_OnClose = {HeartbeatManager.Instance.Is_Remind}closestatuscode = {statusCode}");
        if (!HeartbeatManager.Instance.Is_Remind && AccountCtrl.IsLoginSuccess)
        {
            GameEntry.Event.Fire(this, ToGFShutDownEventArgs.Create());
        }

        ProtocolQueueManager.Instance.ClearQueue();
        Request.OnClosed();
    }
}
