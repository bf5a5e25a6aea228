using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Vantry.Protocol;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Stands between the game and its server, and makes the way there as bad as a test wants it.</summary>
internal sealed class Proxy : IDisposable
{
    // What the game asks by the clock, and not because somebody has tapped.
    private static readonly int[] s_TimedRequests = [ProtoDef.USER_HEARTBEAT, ProtoDef.USER_RED_POINT, ProtoDef.GET_FLOTAGET];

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
        set => Hand.IsAnswerDelayed = (field = value) > TimeSpan.Zero;
    }

    /// <summary>Requests never arrive.</summary>
    public bool SwallowsRequests
    {
        get;
        set => Hand.IsAnswerWithheld = (field = value) || KeepsAnswers;
    }

    /// <summary>The server won't know what the next request asks, and refuses. Heartbeats and others that come at any time arrive.</summary>
    public bool GarblesNextRequest { get; set; }

    /// <summary>Answers wait until this is over.</summary>
    public bool KeepsAnswers
    {
        get;
        set => Hand.IsAnswerWithheld = (field = value) || SwallowsRequests;
    }

    public void Dispose()
    {
        Hand.IsAnswerWithheld = Hand.IsAnswerDelayed = false;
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
            _ = Pump(client, server, isRequest: true);
            _ = Pump(server, client, isRequest: false);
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

                if (isRequest && GarblesNextRequest)
                {
                    Garble(buffer.AsSpan(0, length));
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

    // On a busy machine several messages arrive at once. Each begins with its length, and with four bytes that mask the rest: its number and what it says.
    private void Garble(Span<byte> messages)
    {
        while (GarblesNextRequest && messages.Length > 0)
        {
            bool isLong = (messages[1] & 127) == 126;
            int length = isLong ? BinaryPrimitives.ReadUInt16BigEndian(messages[2..]) : messages[1] & 127;
            messages = messages[(isLong ? 4 : 2)..];
            if (
                length >= 4
                && !s_TimedRequests.Contains(
                    BinaryPrimitives.ReadInt32BigEndian(messages) ^ BinaryPrimitives.ReadInt32BigEndian(messages[4..])
                )
            )
            {
                GarblesNextRequest = false;
                messages[4] ^= 1;
            }

            messages = messages[(4 + length)..];
        }
    }
}
