/*
 * Plays the part of a game client in tests: it logs in over HTTP, then talks to the server over a
 * WebSocket. Login must come before Connect, since the address of the socket carries the token
 * that Login stored. Each message is one binary frame, a big-endian 32-bit message id followed by
 * the protobuf body. Ask and WaitForPush both read through Receive until the id fits. They share
 * one socket and one buffer, so only one of them may run at a time.
 */
using System.Buffers.Binary;
using System.Net.WebSockets;
using System.Text.Json.Nodes;
using Google.Protobuf;
using Vantry.Protocol;

namespace Vantry.Tests;

/// <summary>A client of the game server without the game.</summary>
internal sealed class TestPlayer(string serverUrl, string channel, string secret = TestPlayer.Secret) : IDisposable
{
    public const string Secret = "a secret of some length";

    private static readonly HttpClient s_Http = new();
    /// <summary>
    /// Holds one part of a message, up to 16384 bytes. Receive puts longer messages together part
    /// by part.
    /// </summary>
    private readonly byte[] m_Buffer = new byte[1 << 14];
    private ClientWebSocket m_Socket = new();

    public string Token { get; private set; } = "";
    public int UserId { get; private set; }

    public async Task<int> Login()
    {
        var form = new Dictionary<string, string>
        {
            ["channelUid"] = channel,
            ["token"] = secret,
            ["gameId"] = "3",
        };
        using var reply = await s_Http.PostAsync(serverUrl + "v1/user/login", new FormUrlEncodedContent(form));
        var json = JsonNode.Parse(await reply.Content.ReadAsStringAsync())!;
        // A reply without data leaves an empty token and user 0, so the caller has to check the
        // returned code.
        Token = (string?)json["data"]?["token"] ?? "";
        UserId = (int?)json["data"]?["userId"] ?? 0;
        return (int)json["code"]!;
    }

    /// <summary>The same player on another connection, with the same token.</summary>
    public TestPlayer CreateSecondClient() => new(serverUrl, channel, secret) { Token = Token, UserId = UserId };

    public async Task Connect()
    {
        // A ClientWebSocket can connect only once, so each connection needs a new one.
        m_Socket = new ClientWebSocket();
        // Replacing http by ws also turns https into wss.
        await m_Socket.ConnectAsync(new Uri(serverUrl.Replace("http", "ws") + "ws//ws/?token=" + Token), default);
    }

    /// <summary>Returns the reply or an error code. Other messages that arrive before it are ignored.</summary>
    public async Task<(TReply? Reply, int Error)> Ask<TReply>(IMessage request)
        where TReply : class, IMessage<TReply>, new()
    {
        int id = MessageTypes.IdOf(request.GetType());
        byte[] frame = new byte[4 + request.CalculateSize()];
        BinaryPrimitives.WriteInt32BigEndian(frame, id);
        request.WriteTo(frame.AsSpan(4));
        await Send(frame);
        // A push that is read here is gone, so a later WaitForPush can't find it.
        while (true)
        {
            byte[] answer = await Receive() ?? throw new IOException("The server ended the connection.");
            int answered = BinaryPrimitives.ReadInt32BigEndian(answer);
            // An error isn't matched to a request. Whichever comes first is taken as the answer to
            // this one.
            if (answered == ProtoDef.MESSAGE_ERROR_CODE)
            {
                return (null, global::Base.S_ERROR.Parser.ParseFrom(answer, 4, answer.Length - 4).Code);
            }

            // A reply carries the same id as its request.
            if (answered == id)
            {
                var reply = new TReply();
                reply.MergeFrom(answer.AsSpan(4).ToArray());
                return (reply, 0);
            }
        }
    }

    /// <summary>Waits for a message that the server sends by itself.</summary>
    public async Task<T> WaitForPush<T>()
        where T : IMessage<T>, new()
    {
        while (await Receive() is { } message)
        {
            if (BinaryPrimitives.ReadInt32BigEndian(message) == MessageTypes.IdOf(typeof(T)))
            {
                var push = new T();
                push.MergeFrom(message.AsSpan(4).ToArray());
                return push;
            }
        }

        throw new IOException("The server ended the connection.");
    }

    public Task Send(byte[] frame) => m_Socket.SendAsync(frame, WebSocketMessageType.Binary, endOfMessage: true, default);

    /// <summary>Returns the next message, or null if the server has closed the connection.</summary>
    public async Task<byte[]?> Receive()
    {
        using var message = new MemoryStream();
        // The minute is for the whole message, not for each part. When it is over, ReceiveAsync
        // throws an OperationCanceledException, which isn't caught here, so a silent server fails
        // the test instead of hanging it.
        using var patience = new CancellationTokenSource(TimeSpan.FromMinutes(1));
        WebSocketReceiveResult part;
        do
        {
            try
            {
                part = await m_Socket.ReceiveAsync(m_Buffer, patience.Token);
            }
            catch (WebSocketException)
            {
                return null;
            }

            message.Write(m_Buffer, 0, part.Count);
        } while (!part.EndOfMessage);

        return part.MessageType == WebSocketMessageType.Close ? null : message.ToArray();
    }

    public void Dispose() => m_Socket.Dispose();
}
