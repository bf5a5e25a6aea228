using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Vantry.Protocol;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Stands between the game and its server, and makes the way there as bad as a test wants it.</summary>
internal sealed class Proxy : IDisposable
{
    // A frame begins with two bytes, and four that mask it. Then comes the message's number.
    private const int c_Mask = 2, c_Head = 6;

    private readonly TcpListener m_Listener = new(IPAddress.Loopback, 0);
    private readonly CancellationTokenSource m_End = new();
    private readonly int m_ServerPort;

    public Proxy(int serverPort)
    {
        m_ServerPort = serverPort;
        m_Listener.Start();
        _ = Accept();
    }

    public int Port => ((IPEndPoint)m_Listener.LocalEndpoint).Port;

    /// <summary>How long each answer takes.</summary>
    public TimeSpan Delay
    {
        get;
        set => Hand.IsDelayed = (field = value) > TimeSpan.Zero;
    }

    /// <summary>Requests never arrive.</summary>
    public bool SwallowsRequests
    {
        get;
        set => Hand.IsUnheard = (field = value) || KeepsAnswers;
    }

    /// <summary>The server won't know what the next request asks, and refuses. Heartbeats, which come at any time, arrive.</summary>
    public bool GarblesNextRequest { get; set; }

    /// <summary>Nobody beyond hears that a WebSocket is wanted.</summary>
    public bool DropsWebSockets { get; set; }

    /// <summary>Answers wait until this is over.</summary>
    public bool KeepsAnswers
    {
        get;
        set => Hand.IsUnheard = (field = value) || SwallowsRequests;
    }

    public void Dispose()
    {
        Hand.IsUnheard = Hand.IsDelayed = false;
        m_End.Cancel();
        m_Listener.Dispose();
        m_End.Dispose();
    }

    private async Task Accept()
    {
        while (!m_End.IsCancellationRequested)
        {
            var client = await m_Listener.AcceptTcpClientAsync(m_End.Token);
            var server = new TcpClient();
            await server.ConnectAsync(IPAddress.Loopback, m_ServerPort, m_End.Token);
            _ = Pump(client, server, true);
            _ = Pump(server, client, false);
        }
    }

    // What arrives at once are whole messages: they are small, and each is sent in one piece.
    private async Task Pump(TcpClient from, TcpClient to, bool isRequest)
    {
        byte[] buffer = new byte[1 << 20];
        try
        {
            while (await from.GetStream().ReadAsync(buffer, m_End.Token) is > 0 and var length)
            {
                if (isRequest && SwallowsRequests)
                {
                    continue;
                }
                if (isRequest && GarblesNextRequest && NumberIn(buffer) != ProtoDef.USER_HEARTBEAT)
                {
                    GarblesNextRequest = false;
                    buffer[c_Head] ^= 1;
                }
                if (isRequest && DropsWebSockets && buffer.AsSpan(0, length).IndexOf("websocket"u8) is > 0 and var wish)
                {
                    buffer[wish] = (byte)'x';
                }
                await Task.Delay(isRequest ? TimeSpan.Zero : Delay, m_End.Token);
                while (!isRequest && KeepsAnswers)
                {
                    await Task.Delay(5, m_End.Token);
                }
                await to.GetStream().WriteAsync(buffer.AsMemory(0, length), m_End.Token);
            }
        }
        catch (Exception error) when (error is IOException or OperationCanceledException or ObjectDisposedException)
        {
            // One of the two has gone.
        }
        from.Dispose();
        to.Dispose();
    }

    private static int NumberIn(byte[] frame) => BinaryPrimitives.ReadInt32BigEndian(frame.AsSpan(c_Head)) ^ BinaryPrimitives.ReadInt32BigEndian(frame.AsSpan(c_Mask));
}
