using System.Net;
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Vantry.Engine;

/// <summary>A connection that carries whole messages. All its events are raised on the main thread, in the order in which they happened.</summary>
public sealed class WebSocketClient : IDisposable
{
    /// <summary>The close codes of a connection that either side ended, and of one that broke or was never established.</summary>
    public const int Normal = 1000;
    public const int Abnormal = 1006;

    /// <summary>The reason if the server doesn't know the login any more.</summary>
    public const string LoggedOut = "The server doesn't know this login.";

    private static readonly TimeSpan s_ConnectLimit = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan s_CloseLimit = TimeSpan.FromSeconds(2);

    private readonly ClientWebSocket m_Socket = new();
    private readonly CancellationTokenSource m_End = new();
    private readonly Channel<ReadOnlyMemory<byte>> m_Outgoing = Channel.CreateUnbounded<ReadOnlyMemory<byte>>(
        new UnboundedChannelOptions { SingleReader = true }
    );
    private volatile State m_State;
    private volatile bool m_IsClosing;
    private volatile bool m_IsSilent;

    public event Action? Opened;
    public event Action<byte[]>? Received;
    public event Action<string>? TextReceived;

    /// <summary>Raised when the connection broke or couldn't be established. <see cref="Closed"/> follows.</summary>
    public event Action<string>? Failed;

    /// <summary>Raised when the connection is over, with its close code and the reason.</summary>
    public event Action<int, string>? Closed;

    private enum State : byte
    {
        Connecting,
        Open,
        Over,
    }

    public bool IsConnecting => m_State == State.Connecting;
    public bool IsOpen => m_State == State.Open && !m_IsClosing;

    public void Connect(string address) => Task.Run(() => Run(address));

    /// <summary>Queues a message behind earlier ones. While the connection isn't open, the message is dropped and the result is false.</summary>
    public bool Send(ReadOnlyMemory<byte> message) => IsOpen && m_Outgoing.Writer.TryWrite(message);

    /// <summary>Ends an open connection properly. Messages that weren't sent yet are dropped, and only <see cref="Closed"/> is still raised.</summary>
    public void Close()
    {
        if (m_State == State.Connecting)
        {
            Dispose();
        }
        else if (IsOpen)
        {
            m_IsClosing = true;
            m_Outgoing.Writer.TryComplete();
            m_End.CancelAfter(s_CloseLimit);
        }
    }

    /// <summary>Ends the connection in any state and raises no more events.</summary>
    public void Dispose()
    {
        m_IsSilent = true;
        if (m_State == State.Connecting)
        {
            m_End.Cancel();
        }
        else
        {
            Close();
        }
    }

    private async Task Run(string address)
    {
        int code = Abnormal;
        string reason = "";
        var sending = Task.CompletedTask;
        try
        {
            await Connect(new Uri(address)).ConfigureAwait(false);
            m_State = State.Open;
            PostEvent(() => Opened?.Invoke());
            sending = Task.Run(SendAll);
            await ReceiveAll().ConfigureAwait(false);
            code = (int?)m_Socket.CloseStatus ?? Abnormal;
            reason = m_Socket.CloseStatusDescription ?? "";
        }
        catch (Exception) when (m_IsClosing)
        {
            // The other side didn't answer the close message, which isn't a failure.
            code = Normal;
        }
        catch (Exception error)
        {
            reason = DescribeFailure(error, address);
            PostEvent(() => Failed?.Invoke(reason));
        }

        m_State = State.Over;
        m_Outgoing.Writer.TryComplete();
        PostEvent(() => Closed?.Invoke(code, reason));
        m_End.CancelAfter(s_CloseLimit);
        await sending.ConfigureAwait(false);
        m_Socket.Dispose();
    }

    private string DescribeFailure(Exception error, string address)
    {
        if (error is OperationCanceledException)
        {
            return "The server doesn't answer.";
        }

        // The address ends with the login token, and some errors quote the address.
        return m_Socket.HttpStatusCode == HttpStatusCode.Unauthorized
            ? LoggedOut
            : error.Message.Replace(address, "the server", StringComparison.Ordinal);
    }

    private async Task Connect(Uri address)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(m_End.Token);
        limit.CancelAfter(s_ConnectLimit);
        m_Socket.Options.KeepAliveInterval = TimeSpan.Zero;
        m_Socket.Options.CollectHttpResponseDetails = true;
        await m_Socket.ConnectAsync(address, limit.Token).ConfigureAwait(false);
    }

    private async Task SendAll()
    {
        try
        {
            await foreach (var message in m_Outgoing.Reader.ReadAllAsync(m_End.Token).ConfigureAwait(false))
            {
                if (IsOpen)
                {
                    await m_Socket.SendAsync(message, WebSocketMessageType.Binary, endOfMessage: true, m_End.Token).ConfigureAwait(false);
                }
            }

            await m_Socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, m_End.Token).ConfigureAwait(false);
        }
        catch (Exception error) when (error is WebSocketException or OperationCanceledException or ObjectDisposedException)
        {
            // The receiving loop notices the same end and reports it.
        }
    }

    private async Task ReceiveAll()
    {
        byte[] buffer = new byte[64 << 10];
        using var message = new MemoryStream();
        while (true)
        {
            var part = await m_Socket.ReceiveAsync(buffer.AsMemory(), m_End.Token).ConfigureAwait(false);
            if (part.MessageType == WebSocketMessageType.Close)
            {
                return;
            }

            message.Write(buffer, 0, part.Count);
            if (part.EndOfMessage)
            {
                byte[] whole = message.ToArray();
                message.SetLength(0);
                PostMessage(whole, part.MessageType == WebSocketMessageType.Text);
            }
        }
    }

    private void PostMessage(byte[] message, bool isText) =>
        PostEvent(() =>
        {
            if (m_IsClosing)
            {
                return;
            }

            if (isText)
            {
                TextReceived?.Invoke(Encoding.UTF8.GetString(message));
            }
            else
            {
                Received?.Invoke(message);
            }
        });

    private void PostEvent(Action action) =>
        MainThread.Post(() =>
        {
            if (!m_IsSilent)
            {
                action();
            }
        });
}
