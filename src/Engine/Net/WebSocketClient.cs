using System.Net.WebSockets;
using System.Threading.Channels;

namespace Vantry.Engine;

/// <summary>
/// One connection that carries whole messages. Everything it has to tell comes on the main thread, in the order in which it happened; after
/// <see cref="Close"/> it tells nothing more.
/// </summary>
public sealed class WebSocketClient
{
    /// <summary>The close code of a connection that broke, or never came about.</summary>
    public const int Abnormal = 1006;

    private const int c_LargestMessage = 16 << 20;

    private readonly ClientWebSocket m_Socket = new();
    private readonly CancellationTokenSource m_End = new();
    private readonly Channel<ReadOnlyMemory<byte>> m_Outgoing = Channel.CreateUnbounded<ReadOnlyMemory<byte>>(new UnboundedChannelOptions { SingleReader = true });
    private volatile bool m_IsOpen;

    public event Action? Opened;
    public event Action<byte[]>? Received;
    public event Action<string>? TextReceived;
    public event Action<string>? Failed;

    /// <summary>The connection is over; the code tells how.</summary>
    public event Action<int>? Closed;

    public bool IsOpen => m_IsOpen && !m_End.IsCancellationRequested;

    public void Connect(string address) => Task.Run(() => Run(address));

    /// <summary>Sends a message after those before it; while the connection isn't open it is dropped, and false returned.</summary>
    public bool Send(ReadOnlyMemory<byte> message) => IsOpen && m_Outgoing.Writer.TryWrite(message);

    public void Close()
    {
        if (!m_End.IsCancellationRequested)
        {
            m_End.Cancel();
            m_Outgoing.Writer.TryComplete();
        }
    }

    private async Task Run(string address)
    {
        int code = Abnormal;
        try
        {
            m_Socket.Options.KeepAliveInterval = TimeSpan.Zero;
            await m_Socket.ConnectAsync(new Uri(address), m_End.Token).ConfigureAwait(false);
            m_IsOpen = true;
            Tell(() => Opened?.Invoke());
            _ = Task.Run(SendAll);
            code = await ReceiveAll().ConfigureAwait(false);
        }
        catch (Exception error)
        {
            // The address ends with the login token, and some errors quote the address.
            string message = error.Message.Replace(address, "the game server", StringComparison.Ordinal);
            Tell(() => Failed?.Invoke(message));
        }
        m_IsOpen = false;
        m_Outgoing.Writer.TryComplete();
        Tell(() => Closed?.Invoke(code));
        MainThread.Post(m_Socket.Dispose);
    }

    private async Task SendAll()
    {
        try
        {
            await foreach (var message in m_Outgoing.Reader.ReadAllAsync(m_End.Token).ConfigureAwait(false))
            {
                await m_Socket.SendAsync(message, WebSocketMessageType.Binary, true, m_End.Token).ConfigureAwait(false);
            }
        }
        catch (Exception error) when (error is WebSocketException or OperationCanceledException or ObjectDisposedException)
        {
            // The receiving side notices the same end and tells it.
        }
    }

    private async Task<int> ReceiveAll()
    {
        byte[] buffer = new byte[64 << 10];
        using var message = new MemoryStream();
        while (true)
        {
            var part = await m_Socket.ReceiveAsync(buffer.AsMemory(), m_End.Token).ConfigureAwait(false);
            if (part.MessageType == WebSocketMessageType.Close)
            {
                return (int?)m_Socket.CloseStatus ?? Abnormal;
            }
            message.Write(buffer, 0, part.Count);
            if (message.Length > c_LargestMessage)
            {
                throw new WebSocketException("A message is larger than any that the server sends.");
            }
            if (!part.EndOfMessage)
            {
                continue;
            }
            byte[] whole = message.ToArray();
            message.SetLength(0);
            if (part.MessageType == WebSocketMessageType.Binary)
            {
                Tell(() => Received?.Invoke(whole));
            }
            else
            {
                Tell(() => TextReceived?.Invoke(System.Text.Encoding.UTF8.GetString(whole)));
            }
        }
    }

    private void Tell(Action what) => MainThread.Post(() =>
    {
        if (!m_End.IsCancellationRequested)
        {
            what();
        }
    });
}
